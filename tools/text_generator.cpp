// Writes a function for every text of the game: text_generator BASE_TABLE HEADER
//
//     Life.Amount = You have ${amount} lives.   ->   static std::string LifeAmount(std::string_view amount);
//
// Texts below a line that begins with "# ===" get none: adding one of those compiles nothing.
#include <algorithm>
#include <cctype>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <string>
#include <vector>

static std::string trimmed(const std::string& text) {
    // The carriage return is for tables with Windows line ends, since getline only removes the
    // newline.
    const std::size_t start = text.find_first_not_of(" \t\r"), end = text.find_last_not_of(" \t\r");
    return start == std::string::npos ? "" : text.substr(start, end + 1 - start);
}

// "Life.Amount" becomes LifeAmount. Keys must still differ once their punctuation is gone, or the
// header declares the same function twice.
static std::string functionName(const std::string& key) {
    std::string name;
    std::copy_if(key.begin(), key.end(), std::back_inserter(name),
                 [](unsigned char c) { return std::isalnum(c); });
    return name;
}

// In the order of their first use.
static std::vector<std::string> placeholders(const std::string& text) {
    std::vector<std::string> names;
    for (std::size_t at = 0; (at = text.find("${", at)) != std::string::npos;) {
        const std::size_t end = text.find('}', at);
        // A "${" that is never closed ends the search and counts as ordinary text.
        if (end == std::string::npos) break;
        const std::string name = text.substr(at + 2, end - at - 2);
        if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
        at = end;
    }
    return names;
}

// The key goes between quotes as it stands, and each placeholder becomes a parameter name, so it
// must be a valid identifier. For amount the call receives {"amount", amount}.
static std::string function(const std::string& key, const std::string& text) {
    const std::string name = functionName(key);
    const std::vector<std::string> arguments = placeholders(text);
    if (arguments.empty()) {
        return "    static constexpr const char* Key" + name + " = \"" + key +
               "\";\n    static std::string " + name + "() { return text(Key" + name + "); }\n";
    }
    std::string parameters, values;
    for (const std::string& each : arguments) {
        const std::string separator = parameters.empty() ? "" : ", ";
        parameters += separator + "std::string_view " + each;
        values += separator + "{\"" + each + "\", " + each + "}";
    }
    return "    static std::string " + name + "(" + parameters + ") { return text(\"" + key + "\", {" +
           values + "}); }\n";
}

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "text_generator BASE_TABLE HEADER\n";
        return 2;
    }
    // Sorted by key, so moving lines within the table leaves the header as it was. A repeated key
    // keeps its last text.
    std::map<std::string, std::string> texts;
    std::ifstream table(arguments[1]);
    std::string line, entry;
    while (std::getline(table, line)) {
        if (line.starts_with("\xEF\xBB\xBF")) line.erase(0, 3);  // some editors' mark for UTF-8
        line = trimmed(line);
        // Has to come before the test for comments, which would skip this line as well.
        if (line.starts_with("# ===")) break;
        if (line.empty() || line.front() == '#') continue;
        entry += line;
        // A backslash joins the next line. Blanks in front of it stay, while the indentation of
        // the next line has been trimmed.
        if (entry.back() == '\\') {
            entry.pop_back();
            continue;
        }
        // The first equals sign divides, so the text may contain more of them.
        const std::size_t equals = entry.find('=');
        if (equals == std::string::npos) {
            std::cerr << "No text in \"" << entry << "\"\n";
            return 1;
        }
        texts[trimmed(entry.substr(0, equals))] = entry.substr(equals + 1);
        entry.clear();
    }

    std::ostringstream header;
    header << "#pragma once\n\n#include <initializer_list>\n#include <string>\n#include <string_view>\n"
              "#include <utility>\n\nstruct LocalizedTexts {\n";
    for (const auto& [key, text] : texts) header << function(key, text);
    // These may follow the functions that use them, because member bodies are compiled with the
    // whole struct known. The header only declares text; its definition has to come from
    // elsewhere.
    header << "\nprotected:\n"
              "    using Arguments = std::initializer_list<std::pair<std::string_view, std::string_view>>;\n"
              "    static std::string text(std::string_view key, Arguments arguments = {});\n};\n";

    std::ostringstream present;
    present << std::ifstream(arguments[2]).rdbuf();
    // An unchanged header isn't written, so its time stays and nothing that includes it is
    // rebuilt. A missing one reads as empty and is created.
    if (present.str() == header.str()) return 0;
    // Flushed before the stream is tested, so that a failed write shows in the exit code.
    return std::ofstream(arguments[2]) << header.str() << std::flush ? 0 : 1;
}
