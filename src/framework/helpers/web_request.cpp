/*
 * Sends HTTP requests from tasks, turns query strings into maps and back, and gives the retry
 * helper its log line and final error. Parsing splits the text before it unescapes names and
 * values, so an escaped "&" or "=" stays inside its value. Writing escapes both sides, so the text
 * parses back to the same map.
 */
#include "framework/helpers/web_request.h"

#include <cxxabi.h>

#include <charconv>

Task<HttpAnswer> sendWebRequest(HttpRequest request, Cancellation cancellation) {
    const HttpCall call(std::move(request));
    co_await Wait::until([&] { return call.isDone(); }, cancellation);
    co_return call.answer();
}

// A "%" without two digits stands for itself.
static std::string unescaped(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const std::string_view digits = text.substr(i + 1, 2);
        unsigned char code = 0;
        // "%4" is too short and "%4g" stops the parser early, so both keep their "%"; "%20" gives
        // code 32, a space.
        const bool isEscape = text[i] == '%' && digits.size() == 2 &&
                              std::from_chars(digits.begin(), digits.end(), code, 16).ptr == digits.end();
        plain += isEscape ? char(code) : text[i];
        if (isEscape) i += 2;
    }
    return plain;
}

std::string percentEncoded(std::string_view text) {
    std::string safe;
    for (const unsigned char byte : text) {
        const bool isPlain = std::isalnum(byte) || std::string_view("-._~").find(char(byte)) != text.npos;
        safe += isPlain ? std::string(1, char(byte)) : format("%{0:X2}", int(byte));
    }
    return safe;
}

Query ParseQueryString(std::string_view text) {
    text = text.substr(0, text.find('#'));
    // Without a "?" find gives npos, and npos + 1 wraps to 0, so nothing is cut. The fragment went
    // first, so a "?" behind "#" doesn't count.
    text.remove_prefix(text.find('?') + 1);
    Query query;
    while (!text.empty()) {
        const std::string_view piece = text.substr(0, text.find('&'));
        text.remove_prefix(std::min(piece.size() + 1, text.size()));
        if (std::count(piece.begin(), piece.end(), '=') != 1) continue;
        const std::size_t equals = piece.find('=');
        // Names are compared unescaped: "a=1&%61=2" throws.
        if (!query.emplace(unescaped(piece.substr(0, equals)), unescaped(piece.substr(equals + 1))).second)
            throw std::invalid_argument("A query names " + std::string(piece.substr(0, equals)) + " twice");
    }
    return query;
}

std::string toQueryString(const Query& query) {
    std::string text;
    for (const auto& [name, value] : query)
        text += (text.empty() ? "" : "&") + percentEncoded(name) + "=" + percentEncoded(value);
    return text;
}

RetryException::RetryException(std::vector<std::exception_ptr> all)
    : std::runtime_error(format("Error after {0} tries.", all.size())), failures(std::move(all)) {}

void logFailedAttempt(const std::exception& failure, int attempt, int maxRetries) {
    // The demangled name comes from malloc, hence free; it is null when demangling fails.
    const std::unique_ptr<char, void (*)(void*)> type(
        abi::__cxa_demangle(typeid(failure).name(), nullptr, nullptr, nullptr), &std::free);
    logWarning("RetryOnException",
               format("Exception of type {0} caught while running the method. Current try: {1}. "
                      "Will retry until: {2}",
                      type ? type.get() : "unknown", attempt, maxRetries));
}
