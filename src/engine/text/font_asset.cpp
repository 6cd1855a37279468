/*
 * Turns text into placed glyphs, and glyphs into distance fields on shared texture pages. shape()
 * cuts a text into runs that one font or one picture can show, and shapeRun() lets HarfBuzz place
 * the letters of a run. face() is asked glyph by glyph: FreeType renders the letter,
 * distanceField() measures how far each pixel is from the outline, and placeOnPage() finds room
 * for the result. The pages and the shaping buffer are shared by all fonts without a lock, so
 * calls must not overlap.
 */
#include "engine/text/font_asset.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>

#include <stdexcept>

#include "engine/core/asset_library.h"

static constexpr int Em = 64;  // pixels in which the fields are kept
// 10 pixels at this size. The field reaches 0 or 1 at that distance, so each letter needs as much
// room around it.
static constexpr int Margin = int(FontAsset::Reach * Em);

// --- distance fields ---

namespace {

// For each place the least of (distance to a source)² + value there, along one row or column.
void spreadLine(float* values, int count, int step) {
    thread_local std::vector<float> from, bounds;
    thread_local std::vector<int> sources;
    from.resize(std::size_t(count));
    bounds.resize(std::size_t(count) + 1);
    sources.resize(std::size_t(count));
    for (int i = 0; i < count; ++i) from[std::size_t(i)] = values[i * step];
    // Where source b becomes nearer than a. With equal values at 0 and 4 that is 16 / 8 = 2.
    const auto meets = [&](int a, int b) {
        return (from[std::size_t(b)] + float(b * b) - from[std::size_t(a)] - float(a * a)) /
               float(2 * (b - a));
    };
    std::size_t last = 0;
    sources[0] = 0;
    bounds[0] = -1e9f;
    // Keeps only sources that win somewhere; bounds says from where on. A newcomer that would win
    // before the last one's range begins hides that one, which is dropped. The first bound lies
    // lower than values up to Far can lead, so the search ends there.
    for (int i = 1; i < count; ++i) {
        float bound = meets(sources[last], i);
        while (bound <= bounds[last]) bound = meets(sources[--last], i);
        sources[++last] = i;
        bounds[last] = bound;
    }
    std::size_t nearest = 0;
    for (int i = 0; i < count; ++i) {
        while (nearest < last && bounds[nearest + 1] < float(i)) ++nearest;
        const int source = sources[nearest];
        values[i * step] = float((i - source) * (i - source)) + from[std::size_t(source)];
    }
}

// Squared distances add up per axis, so one pass along the columns and one along the rows suffice:
// a source 3 across and 4 down leaves 16 after the first and 16 + 9 = 25 after the second.
void spread(std::vector<float>& values, Vector2Int size) {
    for (int x = 0; x < size.x; ++x) spreadLine(&values[std::size_t(x)], size.y, size.x);
    for (int y = 0; y < size.y; ++y) spreadLine(&values[std::size_t(y * size.x)], size.x, 1);
}

// How far each pixel is from the outline. A pixel that the letter covers in part knows by how much.
std::vector<std::uint8_t> distanceField(const FT_Bitmap& bitmap, Vector2Int size) {
    constexpr float Far = 1e6f;
    const std::size_t count = std::size_t(size.x * size.y);
    // Squared distances to the letter and to what surrounds it. The loop below skips the margin,
    // so the starting values must already mean outside.
    std::vector<float> outside(count, Far), inside(count, 0);
    for (int y = 0; y < int(bitmap.rows); ++y) {
        for (int x = 0; x < int(bitmap.width); ++x) {
            const float covered = float(bitmap.buffer[y * bitmap.pitch + x]) / 255;
            if (covered <= 0) continue;
            const std::size_t at = std::size_t((y + Margin) * size.x + x + Margin);
            // A coverage of 0.25 puts the outline a quarter pixel away: outside gets 0.0625 and
            // inside 0. At 0.75 it is the other way round.
            const float toEdge = 0.5f - covered;
            outside[at] = covered >= 1 ? 0 : toEdge > 0 ? toEdge * toEdge : 0;
            inside[at] = covered >= 1 ? Far : toEdge < 0 ? toEdge * toEdge : 0;
        }
    }
    spread(outside, size);
    spread(inside, size);
    std::vector<std::uint8_t> field(count);
    for (std::size_t i = 0; i < count; ++i) {
        const float distance = std::sqrt(inside[i]) - std::sqrt(outside[i]);
        // 5 pixels inside the outline give 0.5 + 5 / 20 = 0.75, stored as 191.
        field[i] = std::uint8_t(clamp01(0.5f + distance / float(2 * Margin)) * 255 + 0.5f);
    }
    return field;
}

// Textures that letters share, filled row by row.
struct PagePlace {
    const GpuTexture* page;
    Vector2Int at;
};
PagePlace placeOnPage(Vector2Int size, const std::uint8_t* field) {
    constexpr int Side = 1024;
    // Pages are never destroyed and each has its own allocation, so the pointers kept in a Face
    // hold while the vector grows.
    static auto& pages = *new std::vector<std::unique_ptr<GpuTexture>>;
    static Vector2Int next;
    static int rowHeight = 0;
    if (next.x + size.x > Side) {
        next = {0, next.y + rowHeight};
        rowHeight = 0;
    }
    // Also makes the first page. Earlier pages are not filled any further.
    if (pages.empty() || next.y + size.y > Side) {
        pages.push_back(std::make_unique<GpuTexture>(Vector2Int{Side, Side}, GpuTexture::Gray));
        next = {};
        rowHeight = 0;
    }
    pages.back()->write(next, size, field);
    const PagePlace place{pages.back().get(), next};
    next.x += size.x;
    rowHeight = std::max(rowHeight, size.y);
    return place;
}

}  // namespace

// --- the font ---

struct FontAsset::Engine {
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    // Growing an unordered_map doesn't move its entries, so face() can hand out references.
    std::unordered_map<std::uint32_t, Face> faces;
};

FontAsset::FontAsset(const std::string& file) : engine_(std::make_unique<Engine>()) {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    FT_Face& face = engine_->face;
    if (FT_New_Face(library, file.c_str(), 0, &face) != 0 ||
        (FT_IS_SCALABLE(face) ? FT_Set_Pixel_Sizes(face, 0, Em) : FT_Select_Size(face, 0)) != 0)
        throw std::runtime_error("No font can be read from " + file);
    // Holds its own reference to the face. It measures without hinting, as face() renders, so that
    // advances match the drawn letters.
    engine_->shaper = hb_ft_font_create_referenced(face);
    hb_ft_font_set_load_flags(engine_->shaper, FT_LOAD_NO_HINTING);
    lineHeight_ = float(face->height) / float(face->units_per_EM);
    // Metrics come in 1/64 pixel: 2880 is 45 pixels, or 0.703 em. If H doesn't load, the header's
    // default stays.
    if (FT_Load_Char(face, 'H', FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) == 0 &&
        face->glyph->metrics.horiBearingY > 0)
        capitals_ = float(face->glyph->metrics.horiBearingY) / 64 / Em;
}

FontAsset::~FontAsset() {
    hb_font_destroy(engine_->shaper);
    FT_Done_Face(engine_->face);
}

bool FontAsset::has(char32_t character) const { return FT_Get_Char_Index(engine_->face, character) != 0; }

const FontAsset::Face& FontAsset::face(std::uint32_t glyph) const {
    // The entry exists before loading is tried, so a glyph that fails or shows nothing stays an
    // empty Face and is not rendered again.
    const auto [place, isNew] = engine_->faces.try_emplace(glyph);
    Face& face = place->second;
    if (!isNew || FT_Load_Glyph(engine_->face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_RENDER) != 0) return face;
    const FT_GlyphSlot slot = engine_->face->glyph;
    if (slot->bitmap.width == 0 || slot->bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) return face;
    const Vector2Int size{int(slot->bitmap.width) + 2 * Margin, int(slot->bitmap.rows) + 2 * Margin};
    const PagePlace kept = placeOnPage(size, distanceField(slot->bitmap, size).data());
    const auto inEms = [](int pixels) { return float(pixels) / Em; };
    // bitmap_top counts upwards from the base line, and box.y is the lower edge. A letter 45
    // pixels high that stands on the line gives 45 + 10 - 65 = -10 pixels, or -0.156 em.
    face.box = {inEms(slot->bitmap_left - Margin), inEms(slot->bitmap_top + Margin - size.y), inEms(size.x),
                inEms(size.y)};
    face.page = kept.page;
    const Vector2 page{float(kept.page->size().x), float(kept.page->size().y)};
    face.part = {float(kept.at.x) / page.x, float(kept.at.y) / page.y, float(size.x) / page.x,
                 float(size.y) / page.y};
    return face;
}

// --- shaping ---

namespace {

// Takes the next character off a UTF-8 text; a broken one reads as the replacement character.
char32_t nextCharacter(std::string_view& text) {
    // Past the end it reads 0, which continues no character, so a sequence cut off there counts as
    // broken. The text itself must not be empty.
    const auto byte = [&](std::size_t i) { return i < text.size() ? std::uint8_t(text[i]) : 0u; };
    const unsigned first = byte(0);
    const std::size_t length = first < 0x80    ? 1
                               : first >= 0xf0 ? 4
                               : first >= 0xe0 ? 3
                               : first >= 0xc0 ? 2
                                               : 0;
    // Masks the length bits off the first byte: e2 82 ac gives 2, then 0x82, then 0x20ac.
    char32_t character = length == 1 ? first : first & (0x7fu >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xc0) != 0x80) {
            text.remove_prefix(1);
            return 0xfffd;
        }
        character = character << 6 | (byte(i) & 0x3f);
    }
    // A stray continuation byte has length 0, yet one byte must go or shape() would never end.
    text.remove_prefix(std::max<std::size_t>(length, 1));
    return length ? character : 0xfffd;
}

constexpr char32_t Joiner = 0x200d, EmojiStyle = 0xfe0f, KeyCap = 0x20e3;

// Belongs to the character before it, whatever font that came from.
bool continues(char32_t c) {
    return c == Joiner || c == EmojiStyle || c == KeyCap || (c >= 0x300 && c < 0x370) ||
           (c >= 0x1f3fb && c <= 0x1f3ff) || (c >= 0xe0020 && c <= 0xe007f);
}
bool isFlagLetter(char32_t c) { return c >= 0x1f1e6 && c <= 0x1f1ff; }

std::shared_ptr<FontAsset> loadFont(const char* name) {
    return AssetLibrary::exists("FontAsset", name) ? AssetLibrary::load<FontAsset>(name) : nullptr;
}

// The font to show a character with; none: a picture, if there is one.
const FontAsset* fontFor(char32_t character, const FontAsset& wanted) {
    if (character <= ' ' || wanted.has(character)) return &wanted;
    static const std::shared_ptr<FontAsset> emoji = loadFont("NotoColorEmoji");
    static const std::shared_ptr<FontAsset> others[] = {loadFont("NotoSans"), loadFont("NotoSansArabic"),
                                                        loadFont("NotoSansHebrew"), loadFont("NotoSansThai"),
                                                        loadFont("NotoSansDevanagari")};
    for (const auto& font : others) {
        if (font && font->has(character)) return font.get();
    }
    // Text fonts come before pictures, and the CJK font is loaded only for a character that all
    // the others lack. If that lacks it too, the wanted font has to show it as missing.
    if (emoji && emoji->has(character)) return nullptr;
    static const std::shared_ptr<FontAsset> eastern = loadFont("NotoSansCJK");
    return eastern && eastern->has(character) ? eastern.get() : &wanted;
}

}  // namespace

void FontAsset::shape(std::string_view text, std::vector<ShapedGlyph>& glyphs) const {
    std::string_view rest = text;
    const auto place = [&] { return std::size_t(rest.data() - text.data()); };
    while (!rest.empty()) {
        const std::size_t start = place();
        const char32_t first = nextCharacter(rest);
        const FontAsset* font = fontFor(first, *this);
        char32_t last = first;
        while (!rest.empty()) {
            std::string_view after = rest;
            const char32_t next = nextCharacter(after);
            // place() is still before the selector, so this matches a first sign of three bytes,
            // such as U+2600.
            if (next == EmojiStyle && place() == start + 3)
                font = nullptr;  // a sign that asks to be a picture
            // Two flag letters of four bytes each make one flag; a third, at start + 8, begins the
            // next.
            const bool joins =
                continues(next) || last == Joiner ||
                (!font && isFlagLetter(first) && last == first && isFlagLetter(next) && place() == start + 4);
            // A picture takes only what joins it, so two emoji in a row are two runs, while
            // letters go on as long as the same font serves them.
            if (!joins && (!font || fontFor(next, *this) != font)) break;
            last = next;
            rest = after;
        }
        const std::string_view run = text.substr(start, place() - start);
        if (font) {
            font->shapeRun(run, std::uint32_t(start), glyphs);
        } else if (const auto picture = Sprite::emoji(std::string(run))) {
            glyphs.push_back({.picture = picture.get(), .start = std::uint32_t(start), .advance = 1.25f});
        }
    }
}

void FontAsset::shapeRun(std::string_view text, std::uint32_t start, std::vector<ShapedGlyph>& glyphs) const {
    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_reset(buffer);
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), 0, int(text.size()));
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(engine_->shaper, buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer, &count);
    const bool isBackward = hb_buffer_get_direction(buffer) == HB_DIRECTION_RTL;
    // Positions are in 1/64 pixel at 64 pixels to the em, so 2048 units are half an em.
    constexpr float Unit = 1.0f / 64 / Em;
    for (unsigned i = 0; i < count; ++i) {
        // HarfBuzz returns a run from right to left in the order seen, so of 3 glyphs the last is
        // read first. TextLayout::endLine() turns them back into their places.
        const unsigned at = isBackward ? count - 1 - i : i;
        glyphs.push_back({.font = this,
                          .glyph = infos[at].codepoint,
                          .start = start + infos[at].cluster,
                          .advance = float(places[at].x_advance) * Unit,
                          .offset = Vector2{float(places[at].x_offset), float(places[at].y_offset)} * Unit,
                          .isRightToLeft = isBackward});
    }
}

static const bool isKnown = (AssetLibrary::add("FontAsset", {"fonts",
                                                             {".ttf", ".otf", ".ttc"},
                                                             [](const std::string& file, std::string_view) {
                                                                 return std::make_shared<FontAsset>(file);
                                                             }}),
                             true);
