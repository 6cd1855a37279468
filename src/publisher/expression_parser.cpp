/*
 * Evaluates a condition such as level >= 20 && !newSession over named values, and answers false
 * for what it can't make sense of. Evaluation reads the text once, character by character: take
 * turns words into values, add and close decide when waiting operations act, and act replaces
 * operands by their result. Senseless thrown while an operation is applied spoils only that
 * operation; thrown elsewhere, it ends the whole evaluation.
 */
#include "publisher/expression_parser.h"

#include "framework/helpers/text_helpers.h"

namespace {

// Ends the evaluation: the whole condition is false.
struct Senseless {};

int strength(std::string_view operation) {
    static const std::map<std::string_view, int> strengths{
        {"||", 1}, {"&&", 2}, {"==", 3}, {"!=", 3}, {"<", 4}, {">", 4}, {"<=", 4}, {">=", 4}, {"!", 5}};
    const auto found = strengths.find(operation);
    // Also reached by a lone = or a pair the table lacks, so level = 5 is false as a whole.
    if (found == strengths.end()) throw Senseless();
    return found->second;
}

bool isTrue(const Json& value) {
    if (value.isBool()) return value.asBool();
    if (value.isNumber()) return value.asNumber() != 0;
    const std::string text = lowerCase(value.asText());
    if (text != "true" && text != "false") throw Senseless();
    return text == "true";
}

// Below, equal or above zero, as left is to right. Values of two kinds compare as they are written.
int compare(const Json& left, const Json& right) {
    // Numbers compare by size, so 9 is below 10; quoted, they compare by character, and "9" comes
    // after "10".
    if (left.isNumber() && right.isNumber())
        return (left.asNumber() > right.asNumber()) - (left.asNumber() < right.asNumber());
    const auto written = [](const Json& value) { return value.isText() ? value.asText() : value.text(); };
    return written(left).compare(written(right));
}

bool isEqual(const Json& left, const Json& right) {
    if (left.isNumber() && right.isNumber()) return left.asNumber() == right.asNumber();
    // No conversion between kinds, unlike compare: 1 == "1" and 1 == true are both false, and !=
    // accordingly true.
    return left.isText() == right.isText() && left.isBool() == right.isBool() && left == right;
}

// Values and operations wait on two stacks; a weaker operation lets the stronger ones before it act first.
class Evaluation {
public:
    explicit Evaluation(const ExpressionParser::Context& context) : context_(context) {}

    bool result(std::string_view text) {
        std::string piece;
        bool isQuoted = false;
        for (std::size_t i = 0; i < text.size(); ++i) {
            const char c = text[i];
            if (c == '"') {
                // Quoted text goes straight to the values, past take, so "5" stays a text and
                // isn't read as a number.
                if (isQuoted) values_.emplace_back(std::exchange(piece, {}));
                isQuoted = !isQuoted;
            } else if (isQuoted) {
                piece += c;
            } else if (std::isspace(static_cast<unsigned char>(c))) {
                take(piece);
            } else if (c == '(') {
                take(piece);
                operations_.push_back("(");
            } else if (c == ')') {
                take(piece);
                close();
            } else if (isOperator(c)) {
                take(piece);
                const bool isPair = i + 1 < text.size() && isOperator(text[i + 1]);
                add(std::string(text.substr(i, isPair ? 2 : 1)));
                i += isPair;
            } else {
                piece += c;
            }
        }
        if (isQuoted) throw Senseless();
        take(piece);
        while (!operations_.empty()) act();
        // An empty condition leaves no value and 1 2 leaves two; both are false.
        if (values_.size() != 1) throw Senseless();
        return isTrue(values_[0]);
    }

private:
    static bool isOperator(char c) { return std::string_view("!&<=>|").find(c) != std::string_view::npos; }

    void take(std::string& piece) {
        if (piece.empty()) return;
        const std::string word = std::exchange(piece, {});
        // Literals and numbers come before the context. A name the context lacks ends everything,
        // even in a || b where a is true, since both sides are read before || acts.
        if (word == "true" || word == "false") return void(values_.emplace_back(word == "true"));
        if (const auto number = parseNumber(word)) return void(values_.emplace_back(*number));
        const auto found = context_.find(word);
        if (found == context_.end()) throw Senseless();
        values_.push_back(found->second);
    }

    void add(std::string operation) {
        const int own = strength(operation);
        // In a || b && c the waiting || is weaker than && and stays, so b && c acts first; in a &&
        // b || c the && acts as soon as || arrives. Equal strengths act from left to right.
        while (!operations_.empty() && operations_.back() != "(" && strength(operations_.back()) >= own)
            act();
        operations_.push_back(std::move(operation));
    }

    void close() {
        while (!operations_.empty() && operations_.back() != "(") act();
        if (!operations_.empty()) operations_.pop_back();
    }

    Json pop() {
        if (values_.empty()) throw Senseless();
        Json value = std::move(values_.back());
        values_.pop_back();
        return value;
    }

    void act() {
        const std::string operation = std::move(operations_.back());
        operations_.pop_back();
        if (operation == "(") return;  // never closed
        // The right one was put last, so it comes off first. Both are taken outside the try, so a
        // missing operand ends the evaluation instead of counting as false.
        const Json right = pop();
        const Json left = operation == "!" ? Json() : pop();
        try {
            values_.emplace_back(apply(operation, left, right));
        } catch (const Senseless&) {  // values that don't suit an operation make it false, and nothing else
            values_.emplace_back(false);
        }
    }

    static bool apply(std::string_view operation, const Json& left, const Json& right) {
        if (operation == "!") return !isTrue(right);
        if (operation == "&&") return isTrue(left) && isTrue(right);
        if (operation == "||") return isTrue(left) || isTrue(right);
        if (operation == "==") return isEqual(left, right);
        if (operation == "!=") return !isEqual(left, right);
        const int order = compare(left, right);
        if (operation == "<") return order < 0;
        if (operation == ">") return order > 0;
        return operation == "<=" ? order <= 0 : order >= 0;
    }

    // Only borrowed, so the context must outlive the evaluation.
    const ExpressionParser::Context& context_;
    std::vector<std::string> operations_;
    std::vector<Json> values_;
};

}  // namespace

bool ExpressionParser::EvaluateExpression(const Context& context, std::string_view expression) {
    try {
        return Evaluation(context).result(expression);
    } catch (const Senseless&) {
        return false;
    }
}
