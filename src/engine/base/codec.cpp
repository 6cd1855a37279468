/*
 * Packs and unpacks with zlib, hashes and draws random bytes with OpenSSL, and writes binary data
 * as text by hand. Every function takes a view of bytes and returns a string of its own, with no
 * state kept between calls. Readers answer bad input with none, while a library that can't start
 * or has no random numbers throws. Both kinds of identifiers are built on randomBytes().
 */
#include "engine/base/codec.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <zlib.h>

#include <array>
#include <chrono>
#include <cstdint>
#include <stdexcept>

static constexpr int GzipFormat = 15 + 16;  // zlib's largest window, wrapped as gzip

static Bytef* bytesOf(std::string_view data) {
    // zlib's stream takes pointers that aren't const. Where the result is written through this,
    // the string must already have its full size.
    return const_cast<Bytef*>(reinterpret_cast<const Bytef*>(data.data()));
}

std::string gzip(std::string_view data) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipFormat, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    // The bound is the most this input can need, so a single deflate() with Z_FINISH gets to the
    // end; the string is cut to the real length afterwards.
    std::string packed(deflateBound(&stream, uLong(data.size())), '\0');
    stream.next_in = bytesOf(data);
    stream.avail_in = uInt(data.size());
    stream.next_out = bytesOf(packed);
    stream.avail_out = uInt(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<std::string> gunzip(std::string_view data, std::size_t limit) {
    z_stream stream{};
    if (inflateInit2(&stream, GzipFormat) != Z_OK) throw std::bad_alloc();
    stream.next_in = bytesOf(data);
    stream.avail_in = uInt(data.size());
    std::string plain;
    std::array<Bytef, 65536> part;
    int state = Z_OK;
    // The limit is checked after each part, so small data that unpacks to something huge stops at
    // most one part beyond it. Data that breaks off makes inflate() report an error once it can't
    // go on, which ends the loop.
    while (state == Z_OK && plain.size() <= limit) {
        stream.next_out = part.data();
        stream.avail_out = part.size();
        state = inflate(&stream, Z_NO_FLUSH);
        plain.append(reinterpret_cast<char*>(part.data()), part.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    // Only the end of the stream proves that the data was whole.
    if (state != Z_STREAM_END || plain.size() > limit) return std::nullopt;
    return plain;
}

static constexpr std::string_view Digits64 =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string toBase64(std::string_view data) {
    std::string text;
    text.reserve((data.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < data.size(); i += 3) {
        std::uint32_t group = 0;
        const std::size_t count = std::min<std::size_t>(3, data.size() - i);
        for (std::size_t k = 0; k < 3; ++k)
            group = group << 8 | (k < count ? static_cast<unsigned char>(data[i + k]) : 0);
        // count bytes fill count + 1 digits, and "=" the rest. "M" is 77, which gives the digits
        // 19 and 16: "TQ==".
        for (std::size_t k = 0; k < 4; ++k) text += k <= count ? Digits64[group >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::string toBase64Url(std::string_view data) {
    std::string text = toBase64(data);
    // Without any "=" the search gives npos, which erase() would refuse with an exception; the
    // size erases nothing.
    text.erase(std::min(text.find('='), text.size()));
    for (char& c : text) c = c == '+' ? '-' : c == '/' ? '_' : c;
    return text;
}

std::optional<std::string> fromBase64(std::string_view text) {
    while (text.ends_with('=')) text.remove_suffix(1);
    // One digit left over carries six bits, too few for a byte.
    if (text.size() % 4 == 1) return std::nullopt;
    std::string data;
    std::uint32_t bits = 0;
    int count = 0;
    for (const char c : text) {
        const std::size_t digit = Digits64.find(c == '-' ? '+' : c == '_' ? '/' : c);
        if (digit == Digits64.npos) return std::nullopt;
        bits = bits << 6 | std::uint32_t(digit);
        count += 6;
        // A byte is taken as soon as eight bits are there, and older bits fall away in the cast.
        // "TQ" brings 12 bits: the upper eight are 77, "M", and the last four are dropped.
        if (count >= 8) data += char(bits >> (count -= 8));
    }
    return data;
}

std::string toHex(std::string_view data) {
    std::string text;
    for (const char c : data) {
        // A char may be negative, and the mask removes the sign bits that the shift brings in.
        text += "0123456789abcdef"[c >> 4 & 15];
        text += "0123456789abcdef"[c & 15];
    }
    return text;
}

std::string hmacSha256(std::string_view key, std::string_view data) {
    std::string result(32, '\0');
    HMAC(EVP_sha256(), key.data(), int(key.size()), bytesOf(data), data.size(), bytesOf(result), nullptr);
    return result;
}

std::string sha256(std::string_view data) {
    std::string result(32, '\0');
    EVP_Digest(data.data(), data.size(), bytesOf(result), nullptr, EVP_sha256(), nullptr);
    return result;
}

static std::string randomBytes(std::size_t count) {
    std::string bytes(count, '\0');
    // Failure throws, as the bytes would otherwise be no more than the zeros they began as.
    if (RAND_bytes(bytesOf(bytes), int(count)) != 1) throw std::runtime_error("No random numbers to be had");
    return bytes;
}

std::string newGuid() {
    std::string bytes = randomBytes(16);
    bytes[6] = char((bytes[6] & 0x0F) | 0x40);  // version 4: random
    // The top two bits become 10, the variant of standard GUIDs, so this digit is 8, 9, a or b.
    bytes[8] = char((bytes[8] & 0x3F) | 0x80);
    std::string text = toHex(bytes);
    // From front to back, so each position already counts the dashes before it.
    for (const std::size_t dash : {8, 13, 18, 23}) text.insert(dash, 1, '-');
    return text;
}

// 48 bits of milliseconds, then 80 random ones, five to a digit.
std::string newUlid() {
    using namespace std::chrono;
    static constexpr std::string_view digits = "0123456789ABCDEFGHJKMNPQRSTVWXYZ";
    auto time = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    std::string text(26, '0');
    // Filled from the last digit backwards, five bits each. The fixed width and the rising order
    // of the digits make text sort by time; within one millisecond the order is random.
    for (std::size_t i = 10; i-- > 0; time >>= 5) text[i] = digits[std::size_t(time & 31)];
    const std::string random = randomBytes(16);
    // Of each byte five bits are used, and 256 is a multiple of 32, so all digits are equally
    // likely.
    for (std::size_t i = 0; i < 16; ++i) text[10 + i] = digits[std::size_t(random[i] & 31)];
    return text;
}
