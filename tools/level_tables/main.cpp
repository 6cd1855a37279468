// Exchanges a table of the levels with a spreadsheet, through standard input and output.
//
//     level_tables content/data/config/ScriptableLevelMovesConfig.json import < moves.tsv
//
// The file is written only when all of the text could be used; the comment at its top stays.

#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "engine/base/json.h"
#include "features/modes/challenges/challenge_table_text.h"
#include "features/modes/special_levels/special_table_text.h"

namespace {

constexpr const char* Usage = R"(level_tables FILE COMMAND
  import                 replaces all rows of a table of names, moves, times, lives, nodes or special levels
  export                 prints a table of names, lives, nodes or special levels
  import-normal, import-hard, export-normal, export-hard    the same for one of the lists of challenges
  override               writes over the first names or moves
  override-difficulty    writes over the first difficulties of a table of moves
)";

// Reads from where the stream stands to its end, so a caller can take lines off the top first. An
// empty stream gives an empty text.
std::string textOf(std::istream& stream) {
    std::ostringstream text;
    text << stream.rdbuf();
    return text.str();
}

// Works on its own copy of the row. Numbers of the two enums become their names; a Type that isn't
// a number stays as it was.
std::string rowText(Json row) {
    if (row.has("Difficulty"))
        row.set("Difficulty", enumName(enumNames(LevelDifficulty{}), row["Difficulty"].asInteger()));
    if (row["Type"].isNumber())
        row.set("Type", enumName(enumNames(LevelTypeEnum{}), row["Type"].asInteger()));
    return row.text();
}

// A line a row, so that a change to the table is a change to its lines.
std::string fileText(const std::string& type, const Json& table) {
    std::string text = "{\n    \"type\": \"" + type + "\"";
    for (const auto& [name, rows] : table.members()) {
        text += ",\n    \"" + name + "\": [";
        // The first row follows the bracket directly and later ones bring their own comma, so an
        // empty list becomes just the two brackets on two lines.
        for (std::size_t i = 0; i < rows.size(); ++i)
            text += (i ? ",\n        " : "\n        ") + rowText(rows[i]);
        text += "\n    ]";
    }
    return text + "\n}\n";
}

class TableFile {
public:
    explicit TableFile(std::string path) : path_(std::move(path)) {
        std::ifstream stream(path_);
        if (!stream) throw std::runtime_error("it can't be read");
        // Looks at the next character before it takes a line, so the first line that doesn't begin
        // with a slash is left for the parser. Only the lines at the top are kept this way.
        for (std::string line; stream.peek() == '/' && std::getline(stream, line);) comment_ += line + '\n';
        values_ = Json::parse(textOf(stream));
        type_ = values_["type"].asText();
        // fileText() writes the type itself, so it mustn't remain among the members, which are all
        // written as lists of rows.
        values_.remove("type");
    }

    // Both answer false when the file holds another kind of table.
    template <class Table>
    bool print(std::string (*text)(const Table&) = ToTsv) const {
        if (type_ != className<Table>()) return false;
        std::cout << text(rows<Table>()) << '\n';
        return true;
    }
    template <class Table>
    bool change(void (*command)(Table&, std::string_view)) const {
        // Standard input is read only after the type matches. That is what lets run() try one kind
        // of table after another without using up the text.
        if (type_ != className<Table>()) return false;
        Table table = rows<Table>();
        // An exception from the command leaves before save(), with the file untouched.
        command(table, textOf(std::cin));
        save(comment_ + fileText(type_, write(table)));
        return true;
    }

private:
    template <class Table>
    Table rows() const {
        Table table;
        read(table, values_);
        return table;
    }

    void save(const std::string& text) const {
        const std::string beside = path_ + ".new";
        // The flush brings a failed write to light before the old file is replaced, and the stream
        // is closed by the end of the condition. Since the new file lies in the same folder, the
        // rename puts it in place in one go.
        if (!(std::ofstream(beside) << text << std::flush)) throw std::runtime_error("it can't be written");
        std::filesystem::rename(beside, path_);
    }

    std::string path_, comment_, type_;
    Json values_;
};

using Challenges = ScriptableChallengeLevelsConfig;

// The list is a template argument because the lambdas are passed as plain function pointers and so
// can't capture anything; "normal" makes the commands import-normal and export-normal.
template <std::vector<ChallengeConfig> Challenges::* List>
bool exchangeChallenges(const TableFile& file, std::string_view command, const std::string& list) {
    if (command == "import-" + list)
        return file.change<Challenges>(
            [](Challenges& table, std::string_view text) { FromTsv(table.*List, text); });
    return command == "export-" + list &&
           file.print<Challenges>([](const Challenges& table) { return ToTsv(table.*List); });
}

bool run(const TableFile& file, std::string_view command) {
    using Names = ScriptableBaseLevelsConfig;
    using Moves = ScriptableLevelMovesConfig;
    using Times = ScriptableLevelTimesConfig;
    using Lives = ScriptableLevelLivesCountConfig;
    using Nodes = ScriptableSagaLevelsConfig;
    using Bonus = ScriptableBonusLevelsConfig;
    using Bosses = ScriptableBossLevelsConfig;
    using Space = ScriptablePlexen3DLevelsConfig;
    // A file has one type, so at most one of these calls does any work and the others answer
    // false. If all do, main() prints the usage.
    if (command == "import")
        return file.change<Names>(FromTsv) || file.change<Moves>(FromTsv) || file.change<Times>(FromTsv) ||
               file.change<Lives>(FromTsv) || file.change<Nodes>(FromTsv) || file.change<Bonus>(FromTsv) ||
               file.change<Bosses>(FromTsv) || file.change<Space>(FromTsv);
    if (command == "export")
        return file.print<Names>() || file.print<Lives>() || file.print<Nodes>() || file.print<Bonus>() ||
               file.print<Bosses>() || file.print<Space>();
    if (exchangeChallenges<&Challenges::Levels>(file, command, "normal") ||
        exchangeChallenges<&Challenges::HardLevels>(file, command, "hard"))
        return true;
    // Here the kind of table is deduced from the parameter of the function, while the overloaded
    // FromTsv needs it spelled out.
    if (command == "override") return file.change(OverrideFromTSV) || file.change(OverrideMovesFromTSV);
    return command == "override-difficulty" && file.change(OverrideDifficultyFromTSV);
}

}  // namespace

int main(int count, char** arguments) {
    try {
        // Only a call with both arguments gets as far as throwing, so the handler can rely on
        // arguments[1]. Wrong usage and failure both end in 1.
        if (count == 3 && run(TableFile(arguments[1]), arguments[2])) return 0;
        std::cerr << Usage;
    } catch (const std::exception& error) {
        std::cerr << arguments[1] << " stays as it is: " << error.what() << '\n';
    }
    return 1;
}
