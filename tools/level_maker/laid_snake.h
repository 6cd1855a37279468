// A snake as it lies on a board that is being made.
#pragma once

#include "ground.h"

struct LaidSnake {
    struct Crossing {
        int node;              // of this snake, which lies on top
        int under, underNode;  // whom it crosses, and where; that may be itself
    };

    Path nodes;  // from the head to the tail, a stride apart
    std::vector<Crossing> crossings;
    Ground::Way way;
    int color = 0;

    int size() const { return int(nodes.size()); }
    Vector2 at(int node) const { return nodes[std::size_t(node)]; }

    // Above the ground: it arches over what it crosses.
    float heightAt(int node) const {
        constexpr float Height = 1.15f, Crown = 0.9f, Foot = 2.2f;
        float height = 0;
        for (const Crossing& crossing : crossings) {
            const float away = float(std::abs(node - crossing.node)) * Stride;
            height = std::max(height, Height * std::clamp((Foot - away) / (Foot - Crown), 0.0f, 1.0f));
        }
        return height;
    }
};
