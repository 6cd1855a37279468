#include "engine/graphics/mesh.h"

std::array<std::uint8_t, 4> bytesOf(Color color) {
    const auto byte = [](float part) { return std::uint8_t(std::lround(clamp01(part) * 255)); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

void Mesh::changed() {
    isSent_ = false;
    if (vertices.empty()) return void(bounds_ = {});
    Vector3 low = vertices[0].position, high = low;
    for (const MeshVertex& vertex : vertices) {
        low = lowest(low, vertex.position);
        high = highest(high, vertex.position);
    }
    bounds_ = Box::between(low, high);
}

const GpuMesh& Mesh::onGpu() {
    if (!isSent_) {
        gpu_.vertices(vertices.data(), vertices.size() * sizeof(MeshVertex));
        std::vector<std::uint32_t> all = triangles;
        all.insert(all.end(), trianglesFromAbove.begin(), trianglesFromAbove.end());
        gpu_.triangles(all);
        isSent_ = true;
    }
    return gpu_;
}
