/*
 * Turns files, emoji and shapes into sprites and looks after their textures. readSprite() only
 * notes the size of a PNG; its pixels are read by borrowTexture(), or ahead of time on another
 * thread after expect(). When the last borrower lets go, the texture moves to the resting list,
 * from which it is either borrowed again or pushed out by newer ones. The list and the tables have
 * no lock, so their users must stay on one thread.
 */
#include "engine/graphics/sprite.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>

#include <fstream>
#include <future>
#include <list>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/core/asset_library.h"
#include "engine/graphics/rounded_shape.h"
#include "engine/platform/window.h"

// size_ is declared before pixels_ and so is set before the pixels are moved away.
Sprite::Sprite(Pixels pixels)
    : size_{float(pixels.size.x), float(pixels.size.y)}, pixels_(std::move(pixels)) {}

// The size comes from the member, as the argument has been moved from by then. This relies on
// shape_ being declared first, and on a shape that isn't null.
Sprite::Sprite(std::shared_ptr<const RoundedShape> shape) : shape_(std::move(shape)), size_(shape_->size) {}

Sprite::Sprite(std::string file, Vector2Int size)
    : size_{float(size.x), float(size.y)}, file_(std::move(file)) {}

namespace {

using SharedTexture = std::shared_ptr<const GpuTexture>;

// The textures that nothing shows, the one that was shown last in front.
std::list<SharedTexture>& resting() {
    // Never destroyed, so a handle that ends while the program shuts down still finds the list.
    static auto& textures = *new std::list<SharedTexture>;
    return textures;
}

void layToRest(SharedTexture texture) {
    resting().push_front(std::move(texture));
    std::size_t bytes = 0;
    // The sum runs from the newest to the oldest and never shrinks, so the first texture that goes
    // beyond the room takes all older ones with it. At 4 bytes a pixel, six textures of 1024 x
    // 1024 just fit into the 24 MiB; the seventh goes.
    resting().remove_if([&](const SharedTexture& each) {
        bytes += std::size_t(each->size().x) * std::size_t(each->size().y) * 4;
        return bytes > Sprite::RestingBytes;
    });
}

}  // namespace

const GpuTexture& Sprite::texture() const {
    // Holding the handle keeps the returned reference valid, and keeps the texture from being laid
    // to rest.
    if (!kept_) kept_ = borrowTexture();
    return *kept_;
}

static bool isWindowSmall() { return Window::size().x <= 540; }

static Pixels readPicture(const std::string& file, bool isHalfEnough) {
    Pixels pixels;
    // For coin.png this tries coin.half beside it; if that gives no pixels, the full picture is
    // read after all.
    if (isHalfEnough) pixels = Pixels::readFile(file.substr(0, file.rfind('.')) + ".half");
    return pixels ? pixels : Pixels::readFile(file);
}

// The pictures that other threads are reading, by their files.
static std::map<std::string, std::future<Pixels>>& expected() {
    static auto& pictures = *new std::map<std::string, std::future<Pixels>>;
    return pictures;
}

// The future must be stored, since dropping one from std::async would wait for the reading to
// finish. The window is asked here, before the other thread starts.
void Sprite::expect() const {
    if (Window::isOpen() && !file_.empty() && !hasTexture() && !expected().contains(file_))
        expected()[file_] = std::async(std::launch::async, readPicture, file_, isWindowSmall());
}

GpuTexture Sprite::readTexture() const {
    // The pixels are moved out, so this works only once; borrowTexture() keeps the result for that
    // reason.
    if (file_.empty()) return pixels_ ? GpuTexture(std::move(pixels_)) : GpuTexture();
    // Taking the entry out lets a later expect() start afresh. If the other thread is still
    // reading, get() waits for it.
    auto reading = expected().extract(file_);
    Pixels pixels = reading ? reading.mapped().get() : readPicture(file_, isWindowSmall());
    if (pixels) return GpuTexture(std::move(pixels));
    logError("Sprite", "The picture " + file_ + " is damaged");
    return {};
}

// The window has grown since.
bool Sprite::isTooSmall(const GpuTexture& texture) const {
    // A picture 400 wide that was read at 200 for a small window is read again once the window is
    // wider than 540. An empty texture never counts as too small, so a damaged file isn't tried
    // again on this account.
    return texture && float(texture.size().x) < size_.x && !isWindowSmall();
}

// All borrowers share one handle, whose end lays the texture to rest.
SharedTexture Sprite::borrowTexture() const {
    // borrowed_ watches the handle that is given out, texture_ the texture itself, which outlives
    // the handle while it rests.
    if (SharedTexture borrowed = borrowed_.lock(); borrowed && !isTooSmall(*borrowed)) return borrowed;
    SharedTexture texture = texture_.lock();
    // A texture in use must leave the list, or it would take up room there and be listed twice
    // after its return.
    if (texture) resting().remove(texture);
    if (!texture || isTooSmall(*texture)) texture_ = texture = std::make_shared<GpuTexture>(readTexture());
    if (file_.empty()) {
        borrowed_ = kept_ = texture;  // it could not be read again
        return texture;
    }
    // The handle points at the texture but owns it only through the deleter's capture. When the
    // last copy goes, the deleter moves that ownership to the resting list instead of destroying
    // anything.
    const SharedTexture handle(texture.get(),
                               [texture](const GpuTexture*) mutable { layToRest(std::move(texture)); });
    borrowed_ = handle;
    return handle;
}

namespace {

// The emoji font holds pictures of one size; the shaper joins sequences (a flag, a family) into one of them.
class EmojiFont {
public:
    EmojiFont() {
        const std::string file = AssetLibrary::file("fonts/NotoColorEmoji.ttf");
        // The pictures have a fixed size, so one is selected by its index, 0, rather than scaled.
        // This has to precede the making of the shaper, which takes its scale from the face.
        if (FT_Init_FreeType(&library_) != 0 || FT_New_Face(library_, file.c_str(), 0, &face_) != 0 ||
            FT_Select_Size(face_, 0) != 0) {
            throw std::runtime_error("The emoji font can't be read: " + file);
        }
        shaper_ = hb_ft_font_create_referenced(face_);
    }
    ~EmojiFont() {
        // The library goes last, because the face belongs to it.
        hb_font_destroy(shaper_);
        FT_Done_Face(face_);
        FT_Done_FreeType(library_);
    }

    Pixels draw(const std::string& character) const {
        hb_buffer_t* const text = hb_buffer_create();
        hb_buffer_add_utf8(text, character.data(), int(character.size()), 0, -1);
        hb_buffer_guess_segment_properties(text);
        hb_shape(shaper_, text, nullptr, 0);
        unsigned count = 0;
        const hb_glyph_info_t* const glyphs = hb_buffer_get_glyph_infos(text, &count);
        // After shaping, codepoint holds a glyph's index, and 0 means the font has none. Only the
        // first glyph counts, so a sequence that the font can't join shows just its beginning. The
        // index is copied because the list dies with the buffer.
        const unsigned glyph = count > 0 ? glyphs[0].codepoint : 0;
        hb_buffer_destroy(text);
        if (glyph == 0 || FT_Load_Glyph(face_, glyph, FT_LOAD_COLOR) != 0) return {};
        const FT_Bitmap& bitmap = face_->glyph->bitmap;
        Pixels result({int(bitmap.width), int(bitmap.rows)});
        // Rows are pitch bytes apart, which may be more than the width times 4.
        for (int y = 0; y < result.size.y; ++y) {
            for (int x = 0; x < result.size.x; ++x)
                take(bitmap.buffer + y * bitmap.pitch + x * 4, result.at(x, y));
        }
        return result;
    }

private:
    // From blue, green, red multiplied by the alpha.
    static void take(const std::uint8_t* from, std::uint8_t* to) {
        // Divides the alpha out again and turns the order into red, green, blue: 64 at alpha 128
        // becomes 127. The limit keeps a colour above its alpha from wrapping around.
        for (int c = 0; c < 3; ++c)
            to[c] = from[3] ? std::uint8_t(std::min(255, from[2 - c] * 255 / from[3])) : 0;
        to[3] = from[3];
    }

    FT_Library library_ = nullptr;
    FT_Face face_ = nullptr;
    hb_font_t* shaper_ = nullptr;
};

std::shared_ptr<Sprite> drawEmoji(const std::string& character) {
    // Loaded with the first emoji. If the constructor throws, the next call tries again.
    static const EmojiFont font;
    Pixels pixels = font.draw(character);
    return pixels ? std::make_shared<Sprite>(std::move(pixels)) : nullptr;
}

std::string textOf(const std::string& file) {
    std::ifstream stream(file);
    return {std::istreambuf_iterator<char>(stream), {}};
}

// A PNG file begins with its signature and its size, in big-endian numbers.
std::optional<Vector2Int> sizeOfPng(const std::string& file) {
    char head[24];
    if (!std::ifstream(file, std::ios::binary).read(head, sizeof head) ||
        std::string_view(head + 1, 3) != "PNG")
        return std::nullopt;
    // Width is at byte 16 and height at 20, four bytes each. Only the lower two are read, enough
    // for 65535: the bytes 4 and 56 make 1080.
    const auto numberAt = [&](int at) {
        return std::uint8_t(head[at + 2]) << 8 | std::uint8_t(head[at + 3]);
    };
    return Vector2Int{numberAt(16), numberAt(20)};
}

std::shared_ptr<Asset> readSprite(const std::string& file, std::string_view address) {
    std::shared_ptr<Sprite> sprite;
    if (file.ends_with(".shape")) {
        const auto shape = std::make_shared<RoundedShape>();
        if (!guarded(file, [&] { read(*shape, Json::parse(textOf(file))); })) return nullptr;
        return std::make_shared<Sprite>(shape);
    } else if (file.ends_with(".emoji")) {
        std::string character = textOf(file);
        while (!character.empty() && std::isspace(std::uint8_t(character.back()))) character.pop_back();
        sprite = drawEmoji(character);  // not the shared one: it will bear the file's name
    } else if (const std::optional<Vector2Int> size = sizeOfPng(file)) {
        sprite = std::make_shared<Sprite>(file, *size);
    } else if (Pixels pixels = Pixels::readFile(file)) {
        sprite = std::make_shared<Sprite>(std::move(pixels));
    }
    if (!sprite) logError("Sprite", "\"" + std::string(address) + "\" is no picture");
    return sprite;
}

// The comma expression exists to run add() while the program starts; the value itself is of no
// interest.
const bool isKnown =
    (AssetLibrary::add("Sprite", {"sprites", {".png", ".jpg", ".emoji", ".shape"}, readSprite}), true);

}  // namespace

std::shared_ptr<Sprite> Sprite::emoji(const std::string& character) {
    static auto& known = *new std::map<std::string, std::shared_ptr<Sprite>>;
    const auto [place, isNew] = known.try_emplace(character);
    // A character without a picture is remembered as null, so it is not drawn again at each
    // request.
    if (isNew) place->second = drawEmoji(character);
    return place->second;
}
