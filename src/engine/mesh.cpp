/*
 * Keeps a mesh's bounds and its copy on the GPU in step with its vertices. changed() measures the
 * box at once and marks the copy as stale; onGpu() sends the data when it is next asked for.
 */
#include "engine/mesh.h"

std::array<std::uint8_t, 4> bytesOf(Color color) {
    // 0.5 gives 127.5, which rounds to 128.
    const auto byte = [](float part) { return std::uint8_t(std::lround(clamp01(part) * 255)); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

void Mesh::changed() {
    isSent_ = false;
    if (vertices.empty()) return void(bounds_ = {});
    Vector3 low = vertices[0].position, high = low;
    for (const MeshVertex& vertex : vertices) {
        const Vector3 p = vertex.position;
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    bounds_ = Box::between(low, high);
}

const GpuMesh& Mesh::onGpu() {
    if (!isSent_) {
        gpu_.vertices(vertices.data(), vertices.size() * sizeof(MeshVertex));
        gpu_.triangles(triangles);
        isSent_ = true;
    }
    return gpu_;
}
