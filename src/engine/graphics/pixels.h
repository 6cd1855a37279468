// A picture in memory: four bytes a pixel (red, green, blue, opacity), rows from the top.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/base/math.h"

struct Pixels {
    Vector2Int size;
    std::vector<std::uint8_t> bytes;

    Pixels() = default;
    explicit Pixels(Vector2Int size) : size(size), bytes(std::size_t(size.x) * std::size_t(size.y) * 4) {}
    explicit operator bool() const { return !bytes.empty(); }
    const std::uint8_t* at(int x, int y) const { return const_cast<Pixels*>(this)->at(x, y); }
    std::uint8_t* at(int x, int y) {
        return &bytes[(std::size_t(y) * std::size_t(size.x) + std::size_t(x)) * 4];
    }

    // At another size: each pixel is the nearest one of these, or a blend of the four around its middle.
    enum class Filter { Point, Bilinear };
    Pixels scaled(Vector2Int to, Filter filter = Filter::Bilinear) const;
    Pixels halved() const;  // each pixel is the mean of four

    // Empty when it is no picture. PNG and JPEG are known, up to 4096 pixels a side.
    static Pixels read(std::span<const std::uint8_t> file);
    static Pixels readFile(const std::string& path);
    std::vector<std::uint8_t> png() const;
    bool writeFile(const std::string& path) const;
};
