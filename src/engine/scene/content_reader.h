// Reads values from a file that people wrote. What is wrong is logged with its file and line, and the rest is
// taken: a mistyped colour never keeps a screen from opening. The content check counts these lines.
#pragma once

#include <string>

#include "engine/base/json.h"
#include "engine/core/fields.h"

class ContentReader : public FieldReader {
public:
    explicit ContentReader(std::string file) : file_(std::move(file)) {}

    // The whole file. Where nothing can be taken, parse() and fail() throw.
    Json parse() const;
    [[noreturn]] void fail(int line, const std::string& problem) const;
    void complain(int line, const std::string& problem) const;

    using FieldReader::read;
    void read(const FieldType& type, void* value, const Json& from) override;

protected:
    std::shared_ptr<Asset> findAsset(const FieldType& type, const Json& address) override;
    void onUnknownMember(const Record& record, std::string_view name, const Json& value) override;
    void onWrongValue(const Record& record, std::string_view name, const JsonError& error) override;

private:
    std::string placed(int line, const std::string& problem) const;

    std::string file_;
};
