// A body made of triangles.
//
// Meshes are read from content/meshes/ (see model.h), or filled by code: write the vertices and triangles,
// then call changed().
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/core/asset.h"
#include "engine/graphics/gpu.h"

struct MeshVertex {
    Vector3 position, normal;
    // On tubes: once around from the underside (0 to 1), and the distance along in units of the space.
    Vector2 uv;
    // Covers the material's colour as far as its opacity says.
    std::array<std::uint8_t, 4> color{255, 255, 255, 0};
    float radius = 0;  // of a round body: how far its core lies behind the vertex, against the normal
};

// Corners of a tube's rings. Who draws a tube from all sides counts on their number.
constexpr int TubeSides = 8;

constexpr std::initializer_list<int> MeshVertexLayout = {3, 3, 2, GpuMesh::Bytes, 1};
std::array<std::uint8_t, 4> bytesOf(Color color);

class Mesh : public Asset {
public:
    std::vector<MeshVertex> vertices;
    // Three corners each, clockwise as seen from outside: (b − a) × (c − a) points outward.
    std::vector<std::uint32_t> triangles;
    // Fewer of them that look the same from straight above, unless the mesh is lit. May stay empty.
    std::vector<std::uint32_t> trianglesFromAbove;

    bool isRound = false;  // drawn to be seen from all sides, when it is inked

    void changed();
    const Box& bounds() const { return bounds_; }
    // How far along a ray its surface begins.
    std::optional<float> hitBy(const Ray& ray) const;

    // The same on the graphics card; sent when it is drawn after a change. The triangles from above
    // follow the others there.
    const GpuMesh& onGpu();

    FIELDS(Asset)

private:
    Box bounds_;
    GpuMesh gpu_{MeshVertexLayout};
    bool isSent_ = false;
};
