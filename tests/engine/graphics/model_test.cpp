/*
 * Builds heads from pillow and egg recipes and checks the signed volume of their meshes, which
 * shows both their size and which way their triangles face.
 */
#include "engine/graphics/model.h"

// A head must turn its outside to the viewer, or it is drawn inside out.
TEST(Model, FacesOutward) {
    for (const char* recipe : {R"({"roundness": 1.3, "pillow": [[0, -2], [2, 0], [0, 2]]})",
                               R"({"roundness": 1.3, "pillow": [[0.7, -2], [2, 0], [0, 2]]})",
                               R"({"egg": [[-2, 0.8, 0.8, 0], [0, 1.5, 1.2, 0], [2, 0, 0, 0]]})"}) {
        const auto mesh = buildModel(Json::parse(recipe));
        double volume = 0;
        for (std::size_t i = 0; i < mesh->triangles.size(); i += 3) {
            const auto at = [&](std::size_t corner) {
                return mesh->vertices[mesh->triangles[i + corner]].position;
            };
            // Adds the signed volume of the tetrahedron between the triangle and the origin. The
            // corners (1,0,0), (0,1,0), (0,0,1) give 1/6; in reverse order they give -1/6, so a
            // mesh turned inside out sums to a negative number.
            volume += dot(cross(at(1) - at(0), at(2) - at(0)), at(0)) / 6;
        }
        EXPECT_GT(volume, 5) << recipe;
        EXPECT_LT(volume, 16) << recipe;
    }
    EXPECT_THROW(buildModel(Json::parse(R"({"pillow": [[0, 0], [1, 1]]})")), JsonError);
}
