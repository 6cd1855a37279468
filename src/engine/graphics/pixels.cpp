/*
 * Brings pictures from files and memory into plain RGBA rows, writes them out again and resizes
 * them. Whatever SDL loads goes through take(), which owns the surface from then on and answers a
 * failure with empty Pixels; on the way out surfaceOf() lends the bytes to SDL without a copy.
 * read() looks at the announced size before it decodes anything, while readFile() goes straight to
 * the library.
 */
#include "engine/graphics/pixels.h"

#include <SDL_image.h>

#include <memory>
#include <utility>

#include "engine/graphics/moving_pixels.h"

namespace {

// At four bytes a pixel, a full square of this side takes 64 MiB.
constexpr int LongestSide = 4096;  // of a picture from outside

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// Takes ownership, also when it fails. The conversion is finished before reset() frees the old
// surface, and a null from loading or converting ends as empty Pixels.
Pixels take(SDL_Surface* picture) {
    Surface plain(picture);
    if (picture && picture->format->format != SDL_PIXELFORMAT_RGBA32)
        plain.reset(SDL_ConvertSurfaceFormat(picture, SDL_PIXELFORMAT_RGBA32, 0));
    if (!plain) return {};
    Pixels result;
    result.size = {plain->w, plain->h};
    result.bytes.reserve(std::size_t(plain->w) * std::size_t(plain->h) * 4);
    // Row by row, because SDL may pad its rows: the pitch can be more than four bytes times the
    // width.
    for (int y = 0; y < plain->h; ++y) {
        const auto* row = static_cast<const std::uint8_t*>(plain->pixels) + y * plain->pitch;
        result.bytes.insert(result.bytes.end(), row, row + plain->w * 4);
    }
    return result;
}

// The surface only borrows the bytes, and freeing it leaves them alone. The pixels must outlive it
// and keep their size meanwhile.
Surface surfaceOf(const Pixels& pixels) {
    return Surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(pixels.bytes.data()),
                                                      pixels.size.x, pixels.size.y, 32, pixels.size.x * 4,
                                                      SDL_PIXELFORMAT_RGBA32));
}

// What a PNG or a JPEG says of its size before its pixels begin; nothing for any other file.
Vector2Int announcedSize(std::span<const std::uint8_t> file) {
    // Two bytes, the higher first. Past the end it gives 0, which also ends the walk through a
    // JPEG below.
    const auto number = [&](std::size_t at) {
        return at + 1 < file.size() ? file[at] << 8 | file[at + 1] : 0;
    };
    // A PNG has four bytes for each side. If an upper half is set, the side is 65536 or more and
    // counts as unknown.
    if (number(0) == 0x8950)
        return number(16) || number(20) ? Vector2Int{} : Vector2Int{number(18), number(22)};
    if (number(0) != 0xffd8) return {};
    // A segment's length counts its own two bytes but not the marker's, hence the 2: one at 2 with
    // length 16 leads to 20. Even a length of 0 moves on, so the loop ends.
    for (std::size_t at = 2; number(at) >> 8 == 0xff; at += 2 + std::size_t(number(at + 2))) {
        // The frame header: after marker, length and one byte of precision comes the height, then
        // the width.
        if (number(at) >= 0xffc0 && number(at) <= 0xffc2) return {number(at + 7), number(at + 5)};
        const bool isTableOrNote = number(at) == 0xffc4 || (number(at) >= 0xffdb && number(at) < 0xffff);
        if (!isTableOrNote) break;
    }
    return {};
}

}  // namespace

Pixels Pixels::read(std::span<const std::uint8_t> file) {
    const Vector2Int size = announcedSize(file);
    // An unknown size is 0 by 0 and fails here too, before any memory is taken for the pixels.
    if (std::min(size.x, size.y) < 1 || std::max(size.x, size.y) > LongestSide) return {};
    return take(IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1));
}

// Any thread may read one, so the library isn't left to start itself with the first.
Pixels Pixels::readFile(const std::string& path) {
    [[maybe_unused]] static const int formats = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
    return take(IMG_Load(path.c_str()));
}

std::vector<std::uint8_t> Pixels::png() const {
    // The stream can't grow this buffer, so it has to be large enough beforehand.
    std::vector<std::uint8_t> file(2 * bytes.size() + 4096);  // noise grows a little
    SDL_RWops* const memory = SDL_RWFromMem(file.data(), int(file.size()));
    // The 0 keeps the stream open, for its position afterwards is the file's length. A failure
    // gives an empty result.
    const bool written = IMG_SavePNG_RW(surfaceOf(*this).get(), memory, 0) == 0;
    file.resize(written ? std::size_t(SDL_RWtell(memory)) : 0);
    SDL_RWclose(memory);
    return file;
}

bool Pixels::writeFile(const std::string& path) const {
    return IMG_SavePNG(surfaceOf(*this).get(), path.c_str()) == 0;
}

std::vector<MovingPixels> MovingPixels::readFile(const std::string& path) {
    const std::unique_ptr<IMG_Animation, void (*)(IMG_Animation*)> file(IMG_LoadAnimation(path.c_str()),
                                                                        IMG_FreeAnimation);
    std::vector<MovingPixels> result;
    for (int i = 0; file && i < file->count; ++i) {
        constexpr int Usual = 100;  // milliseconds, where the file names none
        const int time = file->delays[i] > 0 ? file->delays[i] : Usual;
        // take() frees the frame, so the animation must forget it or it would be freed twice. A
        // frame that can't be converted is left out.
        if (Pixels pixels = take(std::exchange(file->frames[i], nullptr)))
            result.push_back({std::move(pixels), float(time) / 1000});
    }
    return result;
}

// The two columns or rows that a new one lies between, and how near it is to the second.
namespace {
struct Between {
    int first, second;
    float share;
};
}  // namespace

// Bilinear compares the middles of pixels: from 4 to 2, place 0 lies at 0.5, halfway between 0 and
// 1. Beyond the outermost middles the edge pixel is repeated. Point lands on whole numbers, so its
// share is 0.
static Between sourceOf(int place, int count, int sourceCount, Pixels::Filter filter) {
    const float ratio = float(sourceCount) / float(count);
    const float at = filter == Pixels::Filter::Point ? std::floor(float(place) * ratio)
                                                     : std::max(0.0f, (float(place) + 0.5f) * ratio - 0.5f);
    const int first = std::min(int(at), sourceCount - 1);
    return {first, std::min(first + 1, sourceCount - 1), at - float(first)};
}

Pixels Pixels::scaled(Vector2Int to, Filter filter) const {
    Pixels result(to);
    // Nothing to scale gives a transparent picture of the size asked for.
    if (!*this) return result;
    const auto mix = [](float a, float b, float share) { return a + (b - a) * share; };
    for (int y = 0; y < to.y; ++y) {
        const Between rows = sourceOf(y, to.y, size.y, filter);
        for (int x = 0; x < to.x; ++x) {
            const Between columns = sourceOf(x, to.x, size.x, filter);
            for (int c = 0; c < 4; ++c) {
                const auto in = [&](int row) {
                    return mix(at(columns.first, row)[c], at(columns.second, row)[c], columns.share);
                };
                result.at(x, y)[c] = std::uint8_t(mix(in(rows.first), in(rows.second), rows.share) + 0.5f);
            }
        }
    }
    return result;
}

Pixels Pixels::halved() const {
    Pixels result({std::max(1, size.x / 2), std::max(1, size.y / 2)});
    // The step in bytes to the right neighbour; a single column is its own neighbour.
    const int right = size.x > 1 ? 4 : 0;
    for (int y = 0; y < result.size.y; ++y) {
        // An odd row or column is left out in the middle, where that moves the picture least.
        const int row = 2 * y + (size.y > 1 && 2 * y >= result.size.y ? size.y % 2 : 0);
        const std::uint8_t *upper = at(0, row), *lower = at(0, std::min(row + 1, size.y - 1));
        std::uint8_t* to = result.at(0, y);
        for (int x = 0; x < result.size.x; ++x) {
            // Of 5 columns, 0 and 1 make the first pixel, 3 and 4 the second, and column 2 is left
            // out.
            const int first = 4 * (2 * x + (size.x > 1 && 2 * x >= result.size.x ? size.x % 2 : 0));
            for (int i = first; i < first + 4; ++i)
                *to++ = std::uint8_t((upper[i] + upper[i + right] + lower[i] + lower[i + right] + 2) / 4);
        }
    }
    return result;
}
