/*
 * Finds where rays hit a mesh and keeps what is derived from its vertices: the box around them and
 * the copy for the graphics card. changed() measures the box at once but only marks the copy as
 * old, so several changes between two drawings cost one transfer in onGpu().
 */
#include "engine/graphics/mesh.h"

std::array<std::uint8_t, 4> bytesOf(Color color) {
    const auto byte = [](float part) { return std::uint8_t(std::lround(clamp01(part) * 255)); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

void Mesh::changed() {
    isSent_ = false;
    bounds_ = {};
    if (vertices.empty()) return;
    Vector3 low = vertices[0].position, high = low;
    for (const MeshVertex& vertex : vertices) {
        low = lowest(low, vertex.position);
        high = highest(high, vertex.position);
    }
    bounds_ = Box::between(low, high);
}

std::optional<float> Mesh::hitBy(const Ray& ray) const {
    std::optional<float> nearest;
    for (std::size_t i = 0; i < triangles.size(); i += 3) {
        const auto corner = [&](std::size_t k) { return vertices[triangles[i + k]].position; };
        // Solves origin + far * direction = a + b * ab + c * ac. The point lies in the triangle
        // when b and c aren't negative and add up to at most 1.
        const Vector3 a = corner(0), ab = corner(1) - a, ac = corner(2) - a, from = ray.origin - a;
        const Vector3 normal = cross(ray.direction, ac), other = cross(from, ab);
        const float size = dot(ab, normal);
        // The ray runs parallel to the triangle, or the triangle has no area. Either sign of size
        // passes, so back faces are hit too.
        if (size == 0) continue;
        const float b = dot(from, normal) / size, c = dot(ray.direction, other) / size;
        if (b < 0 || c < 0 || b + c > 1) continue;
        const float far = dot(ac, other) / size;
        if (far >= 0 && (!nearest || far < *nearest)) nearest = far;
    }
    return nearest;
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
