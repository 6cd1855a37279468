// Turns a drawing into the picture that the game loads, at the width and height that the drawing names:
//
//     drawing_maker coin.svg coin.png
#include <SDL_image.h>

#include <filesystem>
#include <iostream>

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "drawing_maker DRAWING.svg PICTURE.png\n";
        return 2;
    }
    const std::filesystem::path picture = arguments[2], unfinished = picture.string() + ".part";
    std::filesystem::create_directories(picture.parent_path());
    SDL_Surface* const pixels = IMG_Load(arguments[1]);
    if (!pixels || IMG_SavePNG(pixels, unfinished.c_str()) != 0) {
        std::cerr << arguments[1] << ": " << IMG_GetError() << "\n";
        return 1;
    }
    SDL_FreeSurface(pixels);
    std::filesystem::rename(unfinished, picture);
}
