#include "engine/text/text_layout.h"

#include <charconv>
#include <numeric>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/core/asset_library.h"

namespace {

constexpr std::size_t LongestText = 30'000;  // in bytes; every letter costs a kilobyte when it is painted

// The look that the tags before a letter give it.
struct TagState {
    std::vector<Color> colors;
    std::vector<float> sizes, rises;
    int bold = 0;
    bool isUnderlined = false, isInLink = false;
    std::vector<std::string> links;  // all so far
};

std::optional<Color> colorFrom(std::string_view text) {
    if (text == "yellow") return Color::hex(0xc97a00);  // it is read on light panels
    std::uint32_t code = 0;
    if (text.size() != 7 && text.size() != 9) return {};
    const char* const end = text.data() + text.size();
    if (text[0] != '#' || std::from_chars(text.data() + 1, end, code, 16).ptr != end) return {};
    return text.size() == 7 ? Color::hex(code) : Color::hex(code >> 8, float(code & 255) / 255);
}

std::string_view unquoted(std::string_view text) {
    if (text.size() >= 2 && text.front() == '"' && text.back() == '"') text = text.substr(1, text.size() - 2);
    return text;
}

template <class T>
void pop(std::vector<T>& all) {
    if (!all.empty()) all.pop_back();
}

// Follows a tag that carries no value. False: it is another one.
bool followPlain(std::string_view tag, TagState& state) {
    if (tag == "b")
        ++state.bold;
    else if (tag == "/b")
        state.bold = std::max(state.bold - 1, 0);
    else if (tag == "u" || tag == "/u")
        state.isUnderlined = tag == "u";
    else if (tag == "/link")
        state.isInLink = false;
    else if (tag == "/color")
        pop(state.colors);
    else if (tag == "/size")
        pop(state.sizes);
    else if (tag == "/voffset")
        pop(state.rises);
    else
        return false;
    return true;
}

// Follows a tag, without its brackets. A sprite's name comes back in `sprite`. False: it is none.
bool follow(std::string_view tag, TagState& state, std::string_view& sprite) {
    if (followPlain(tag, state)) return true;
    if (tag.starts_with("link=")) {
        state.links.emplace_back(unquoted(tag.substr(5)));
        return state.isInLink = true;
    }
    if (tag.starts_with("voffset=") && tag.ends_with("em")) {
        const auto rise = parseNumber(tag.substr(8, tag.size() - 10));
        if (rise) state.rises.push_back(float(*rise));
        return rise.has_value();
    }
    if (tag.starts_with("color=")) {
        const auto color = colorFrom(unquoted(tag.substr(6)));
        if (color) state.colors.push_back(*color);
        return color.has_value();
    }
    if (tag.starts_with("size=") && tag.ends_with('%')) {
        int percent = 0;
        std::from_chars(tag.data() + 5, tag.data() + tag.size(), percent);
        if (percent > 0) state.sizes.push_back(float(percent) / 100);
        return percent > 0;
    }
    if (tag.starts_with("sprite name=") || tag.starts_with("sprite=")) {
        sprite = unquoted(tag.substr(tag.find('=') + 1));
        return AssetLibrary::exists("Sprite", sprite);
    }
    return false;
}

// Chinese and Japanese do without spaces: where it must be, their lines end at any character.
bool standsAlone(std::string_view character) {
    const auto first = std::uint8_t(character[0]);
    return first >= 0xe3 && first <= 0xe9;
}

// But none begins with a closing mark or a small kana: these make a word with the character before them.
bool clingsToTheLast(std::string_view character) {
    constexpr std::string_view Clinging = "、。！？：」）ーっゃゅょッャュョァィゥェォ";
    return std::uint8_t(character[0]) >= 0xe3 && Clinging.find(character) != std::string_view::npos;
}

bool isHiragana(std::string_view character) { return character >= "ぁ" && character <= "ん"; }

// A Japanese phrase ends with a mark or with the hiragana that say what its word does in the sentence. The
// polite "お" and "ご" belong to the word behind them.
bool endsPhrase(std::string_view last, std::string_view next) {
    if (last.empty() || clingsToTheLast(next)) return false;
    if (std::string_view("、。！？：」）").find(last) != std::string_view::npos) return true;
    return isHiragana(last) && !isHiragana(next) && last != "お" && last != "ご";
}

std::string_view characterAt(std::string_view text, std::size_t at) {
    std::size_t end = at + 1;
    while (end < text.size() && (std::uint8_t(text[end]) & 0xc0) == 0x80) ++end;
    return text.substr(at, end - at);
}

bool isJapanese(std::string_view text) {
    for (std::size_t at = 0; at < text.size(); ++at) {
        if (std::uint8_t(text[at]) == 0xe3 && isHiragana(characterAt(text, at))) return true;
    }
    return false;
}

}  // namespace

float TextLayout::Letter::width(const TextSpacing& spacing) const {
    return (glyph.advance + spacing.character + (kind == Space ? spacing.word : 0)) * scale;
}

void TextLayout::read(std::string_view text, const FontAsset& font, const TextSpacing& spacing) {
    spacing_ = spacing;
    lineHeight_ = font.lineHeight() + spacing.line;
    ascent_ = font.ascent();
    letters_.clear();
    pictures_.clear();
    std::size_t length = std::min(text.size(), LongestText);
    while (length < text.size() && (std::uint8_t(text[length]) & 0xc0) == 0x80) --length;
    text = text.substr(0, length);
    TagState state;
    std::vector<ShapedGlyph> glyphs;
    const auto add = [&](const ShapedGlyph& glyph, Letter::Kind kind) {
        Letter& letter = letters_.emplace_back();
        letter.glyph = glyph;
        letter.kind = kind;
        letter.isBold = state.bold > 0;
        letter.isUnderlined = state.isUnderlined;
        if (state.isInLink) letter.link = int(state.links.size()) - 1;
        if (!state.colors.empty()) letter.color = state.colors.back();
        if (!state.sizes.empty()) letter.scale = state.sizes.back();
        if (!state.rises.empty()) letter.glyph.offset.y += state.rises.back() / letter.scale;
    };
    const bool hasPhrases = isJapanese(text);
    std::string_view last;
    const auto addText = [&](std::string_view part) {
        glyphs.clear();
        font.shape(part, glyphs);
        for (const ShapedGlyph& glyph : glyphs) {
            const std::string_view next = characterAt(part, glyph.start);
            if (clingsToTheLast(next) && !letters_.empty()) {
                if (letters_.back().kind == Letter::Whole) letters_.back().kind = Letter::Part;
                add(glyph, Letter::Part);
            } else {
                add(glyph, next == " " ? Letter::Space : standsAlone(next) ? Letter::Whole : Letter::Part);
            }
            letters_.back().beginsPhrase = hasPhrases && endsPhrase(last, next);
            last = next;
        }
    };
    while (!text.empty()) {
        const std::size_t stop = std::min(text.find_first_of("<\n", 1), text.size());
        const std::size_t close = text[0] == '<' ? text.find('>') : std::string_view::npos;
        std::string_view sprite;
        if (text[0] == '\n') {
            add({}, Letter::LineEnd);
            text.remove_prefix(1);
        } else if (close != std::string_view::npos && follow(text.substr(1, close - 1), state, sprite)) {
            if (!sprite.empty()) {
                pictures_.push_back(AssetLibrary::load<Sprite>(sprite));
                if (pictures_.back())
                    add({.picture = pictures_.back().get(), .advance = 1.25f}, Letter::Whole);
            }
            text.remove_prefix(close + 1);
        } else {
            addText(text.substr(0, stop));
            text.remove_prefix(stop);
        }
    }
    links_ = std::move(state.links);
    wrap(Unlimited);
}

// A line ends before the last phrase that it has no room for, or else before the last word. Spaces part
// phrases; what else does is known of Japanese alone.
void TextLayout::wrap(float width) {
    struct Start {
        std::size_t at = 0;
        float width = 0;  // from there to here
    };
    lines_.clear();
    size_ = {};
    breaksWords_ = false;
    const bool hasPhrases = std::ranges::any_of(
        letters_, [](const Letter& letter) { return letter.beginsPhrase || letter.kind == Letter::Space; });
    for (Letter& letter : letters_) letter.line = -1;
    Start line, phrase, word;
    for (std::size_t i = 0; i < letters_.size(); ++i) {
        const Letter& letter = letters_[i];
        if (letter.kind == Letter::LineEnd) {
            endLine(line.at, i);
            size_.y += spacing_.paragraph;
            line = phrase = word = {i + 1, 0};
            continue;
        }
        const Letter::Kind last = i > 0 ? letters_[i - 1].kind : Letter::Part;
        if (letter.kind != Letter::Part || last != Letter::Part || letter.beginsPhrase) word = {i, 0};
        if (!hasPhrases || letter.beginsPhrase || letter.kind == Letter::Space || last == Letter::Space)
            phrase = word;
        const float own = letter.width(spacing_);
        for (Start* start : {&line, &phrase, &word}) start->width += own;
        if (line.width <= width + 0.001f || letter.kind == Letter::Space) continue;
        if (phrase.at == line.at) phrase = word;
        if (phrase.at == line.at) {  // the word alone is too wide
            if (i == line.at) continue;
            breaksWords_ = true;
            phrase = word = {i, own};
        }
        endLine(line.at, phrase.at);
        line = phrase;
    }
    endLine(line.at, letters_.size());
}

// Letters stand in reading order; here they get their places. Words of a script that runs from right to left
// change places with their neighbours of the same kind, and a line that begins with one runs that way as a
// whole.
void TextLayout::endLine(std::size_t first, std::size_t end) {
    while (end > first && letters_[end - 1].kind == Letter::Space) --end;
    std::vector<std::size_t> order(end - first);
    std::iota(order.begin(), order.end(), first);
    const auto isBackward = [&](std::size_t i) { return letters_[i].glyph.isRightToLeft; };
    if (std::any_of(order.begin(), order.end(), isBackward)) {
        const auto firstWord = std::find_if(order.begin(), order.end(),
                                            [&](std::size_t i) { return letters_[i].kind != Letter::Space; });
        const bool lineIsBackward = isBackward(*firstWord);
        if (lineIsBackward) std::reverse(order.begin(), order.end());
        // Words that run against the line are turned round, with the spaces between them.
        for (auto start = order.begin(); start != order.end();) {
            const auto runsAgainst = [&](std::size_t i) { return isBackward(i) != lineIsBackward; };
            const auto isSpace = [&](std::size_t i) { return letters_[i].kind == Letter::Space; };
            start = std::find_if(start, order.end(),
                                 [&](std::size_t i) { return runsAgainst(i) && !isSpace(i); });
            auto stop = std::find_if(start, order.end(),
                                     [&](std::size_t i) { return !runsAgainst(i) && !isSpace(i); });
            while (stop != start && isSpace(*(stop - 1))) --stop;
            std::reverse(start, stop);
            start = stop;
        }
    }
    float x = 0;
    for (const std::size_t i : order) {
        letters_[i].line = int(lines_.size());
        letters_[i].x = x;
        x += letters_[i].width(spacing_);
    }
    if (!order.empty()) x -= spacing_.character;
    lines_.push_back({x, size_.y + ascent_});
    size_ = {std::max(size_.x, x), size_.y + lineHeight_};
}
