// Turns a drawing into the picture that the game loads, at the width and height that the drawing names, and
// into one of half that size for small windows:
//
//     drawing_maker coin.svg coin.png coin.half
#include <SDL_image.h>

#include <filesystem>
#include <iostream>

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
    SDL_Surface* const half = whole ? IMG_LoadSizedSVG_RW(SDL_RWFromFile(arguments[1], "rb"),
                                                          (whole->w + 1) / 2, (whole->h + 1) / 2)
                                    : nullptr;
    if (!write(whole, arguments[2]) || !write(half, arguments[3])) {
        std::cerr << arguments[1] << ": " << IMG_GetError() << "\n";
        return 1;
    }
}
