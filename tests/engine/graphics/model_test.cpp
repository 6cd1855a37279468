#include "engine/graphics/model.h"

// Every shape must turn its outside to the viewer, or it is drawn inside out.
TEST(Model, ShapesFaceOutward) {
    for (const char* shape :
         {"ball", "cylinder", "cone", "capsule", "ring", "box", "plate", "star", "heart", "gear"}) {
        Json part = Json::object({{"shape", shape}, {"bevel", 0.05}, {"radius", 0.1}});
        const auto mesh = buildModel(Json::object({{"parts", Json::list({part})}}));
        double volume = 0;
        for (std::size_t i = 0; i < mesh->triangles.size(); i += 3) {
            const auto at = [&](std::size_t corner) { return mesh->vertices[mesh->triangles[i + corner]]; };
            const Vector3 across = cross(at(1).position - at(0).position, at(2).position - at(0).position);
            volume += dot(across, at(0).position) / 6;
            EXPECT_GT(dot(across, at(0).normal), 0) << shape;
        }
        EXPECT_GT(volume, 0.01) << shape;
        EXPECT_LT(volume, 1.7) << shape;
    }
}

TEST(Model, NamesAnUnknownShape) {
    EXPECT_THROW(buildModel(Json::parse(R"({"parts": [{"shape": "blob"}]})")), JsonError);
}
