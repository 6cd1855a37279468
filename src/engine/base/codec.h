// Bytes into other bytes: compression, text forms of binary data, signatures and fresh identifiers.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

std::string gzip(std::string_view data);
// None when the data isn't whole, or would grow beyond the limit.
std::optional<std::string> gunzip(std::string_view data, std::size_t limit = std::size_t(64) << 20);

std::string toBase64(std::string_view data);
// The form for addresses and file names: "-" and "_" for "+" and "/", and no "=" at the end.
std::string toBase64Url(std::string_view data);
std::optional<std::string> fromBase64(std::string_view text);  // reads both forms

std::string toHex(std::string_view data);                             // small letters
std::string hmacSha256(std::string_view key, std::string_view data);  // 32 bytes
std::string sha256(std::string_view data);

std::string newGuid();  // "0f8fad5b-d9cb-469f-a165-70867728950e"
std::string newUlid();  // 26 characters that sort by the time of their making
