// component_generator CATALOGUES OUTPUT
//
// Reads the component catalogues of all contexts and writes the typed layer that the game is written against.
#include <algorithm>
#include <iostream>

#include "writer.h"

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "component_generator CATALOGUES OUTPUT\n";
        return 2;
    }
    try {
        const std::filesystem::path folder = arguments[1];
        std::vector<Catalogue> catalogues;
        for (const auto& file : std::filesystem::directory_iterator(folder))
            if (file.path().extension() == ".txt" && file.path().stem() != "types")
                catalogues.push_back(readCatalogue(file));
        std::ranges::sort(catalogues, {}, &Catalogue::context);
        writeTypedLayer(catalogues, readTypes(folder / "types.txt"), arguments[2]);
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
