// Turns a drawing into the picture that the game loads, at the width and height that the drawing names, and
// into one of half that size for small windows:
//
//     drawing_maker coin.svg coin.png coin.half
#include <SDL_image.h>

#include <filesystem>
#include <iostream>

// At half the size that the drawing names. The library reads the source but leaves it open.
static SDL_Surface* loadHalf(const char* drawing, const SDL_Surface& whole) {
    SDL_RWops* const source = SDL_RWFromFile(drawing, "rb");
    if (!source) return nullptr;
    SDL_Surface* const half = IMG_LoadSizedSVG_RW(source, (whole.w + 1) / 2, (whole.h + 1) / 2);
    SDL_RWclose(source);
    return half;
}

static bool write(SDL_Surface* pixels, const std::filesystem::path& picture) {
    const std::string unfinished = picture.string() + ".part";
    const bool isWritten = pixels && IMG_SavePNG(pixels, unfinished.c_str()) == 0;
    SDL_FreeSurface(pixels);
    if (!isWritten) return false;
    std::filesystem::rename(unfinished, picture);
    return true;
}

int main(int count, char** arguments) {
    if (count != 4) {
        std::cerr << "drawing_maker DRAWING.svg PICTURE.png PICTURE.half\n";
        return 2;
    }
    std::filesystem::create_directories(std::filesystem::path(arguments[2]).parent_path());
    SDL_Surface* const whole = IMG_Load(arguments[1]);
    SDL_Surface* const half = whole ? loadHalf(arguments[1], *whole) : nullptr;
    if (!write(whole, arguments[2]) || !write(half, arguments[3])) {
        std::cerr << arguments[1] << ": " << IMG_GetError() << "\n";
        return 1;
    }
}
