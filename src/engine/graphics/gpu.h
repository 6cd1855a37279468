// Drawing with the graphics card: textures, shaders, triangles and the targets that they are drawn on.
//
// The context comes up with the first thing that is made, so things that draw make what they need when they
// first draw, never when they are built: most tests never draw. Everything may be made, moved and dropped
// freely on the main thread.
//
// Colours leave a shader multiplied by their own alpha, and textures hold them that way. One blend mode then
// does for everything: a colour with its alpha covers, the same colour with alpha 0 adds light.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/graphics/pixels.h"

// The name under which the graphics card knows something; a moved one forgets it.
struct GpuName {
    unsigned value = 0;

    GpuName() = default;
    GpuName(GpuName&& other) noexcept : value(std::exchange(other.value, 0)) {}
    GpuName& operator=(GpuName&& other) noexcept {
        std::swap(value, other.value);
        return *this;
    }
};

class GpuTexture {
public:
    enum Format : std::uint8_t { Color, Gray, Depth };

    GpuTexture() = default;
    GpuTexture(Vector2Int size, Format format);
    // Its upper edge has texture coordinate v = 0. Multiplies the colours by their alpha and looks good at
    // any smaller size.
    explicit GpuTexture(Pixels pixels);
    GpuTexture(GpuTexture&&) = default;
    GpuTexture& operator=(GpuTexture&&) = default;
    ~GpuTexture();

    explicit operator bool() const { return name_.value != 0; }
    Vector2Int size() const { return size_; }
    // Replaces a part of a grey texture, whose pixels are single bytes.
    void write(Vector2Int at, Vector2Int size, const void* pixels);
    // Beyond its left and right edges it begins again, from now on.
    void repeatSideways() const;
    bool isOpaque() const { return isOpaque_; }  // known of pictures only

private:
    friend class Gpu;
    friend class GpuTarget;
    friend class GpuShader;
    GpuName name_;
    Vector2Int size_;
    Format format_ = Color;
    bool isOpaque_ = false;
    mutable bool repeats_ = false;
    mutable std::uint64_t edition_ = 0;  // another one for each content that any texture or mesh has had
};

// Both halves are GLSL ES 3.00 without the version line; attributes take their locations from the text.
class GpuShader {
public:
    GpuShader() = default;
    GpuShader(std::string_view vertex, std::string_view fragment);
    GpuShader(GpuShader&&) = default;
    GpuShader& operator=(GpuShader&&) = default;
    ~GpuShader();

    explicit operator bool() const { return name_.value != 0; }
    // Where a value goes, −1 when the shader has no use for it; setting that does nothing.
    int place(std::string_view name) const;
    void set(int place, float value);
    void set(int place, Vector2 value);
    void set(int place, Vector3 value);
    void set(int place, Color value);
    void set(int place, const Matrix4& value);
    // A picture has smaller copies, each half as large as the one before. Which one fits is sought anew for
    // each pixel, unless it is told here.
    void set(int place, const GpuTexture& texture, std::optional<int> copy = {});
    template <class T>
    void set(std::string_view name, const T& value) {
        set(place(name), value);
    }

private:
    friend class Gpu;
    struct Value {
        std::string name;
        int location;
        int unit;  // of a texture
    };
    int locationOf(int place) const;

    GpuName name_;
    std::vector<Value> values_;
};

// Vertices in a row, and triangles between them by index.
class GpuMesh {
public:
    // One number a location, in the order of the vertex: how many floats, or Bytes for a colour of four
    // bytes.
    static constexpr int Bytes = -4;

    GpuMesh() = default;
    explicit GpuMesh(std::initializer_list<int> layout) : layout_(layout) {}
    GpuMesh(GpuMesh&&) = default;
    GpuMesh& operator=(GpuMesh&&) = default;
    ~GpuMesh();

    void vertices(const void* data, std::size_t bytes);
    void triangles(std::span<const std::uint32_t> indices);
    std::size_t indexCount() const { return indexCount_; }

private:
    friend class Gpu;
    void make();

    std::vector<int> layout_;
    GpuName array_, vertices_, indices_;
    std::size_t vertexRoom_ = 0, indexRoom_ = 0, indexCount_ = 0;
    std::uint64_t edition_ = 0;
};

// Something to draw on other than the window.
class GpuTarget {
public:
    struct Kind {
        bool color = true;
        bool depth = false;  // with stencil when there is colour; a readable texture when there is none
    };

    GpuTarget() = default;
    GpuTarget(Vector2Int size, Kind kind);
    GpuTarget(GpuTarget&&) = default;
    GpuTarget& operator=(GpuTarget&&) = default;
    ~GpuTarget();

    explicit operator bool() const { return name_.value != 0; }
    Vector2Int size() const { return size_; }
    // As a texture its first row is the lowest one.
    const GpuTexture& texture() const { return texture_; }
    void copyTo(const GpuTarget& target) const;
    void copyToWindow() const;
    Pixels read() const;

private:
    friend class Gpu;
    GpuName name_, flatName_, depth_;
    GpuTexture texture_;
    Vector2Int size_;
};

struct GpuState {
    enum Depth : std::uint8_t { Ignore, Test, TestAndWrite };
    enum Sides : std::uint8_t { Both, Front, Back };
    // How the stencil's number decides what is seen, and what the drawing does to it.
    // Raise and Lower draw no colour; Mark draws everywhere and leaves the level there.
    enum Stencil : std::uint8_t { Off, Inside, Outside, Raise, Lower, Mark };

    bool blend = true;
    Depth depth = Ignore;
    Sides sides = Both;  // a front shows its corners clockwise
    Stencil stencil = Off;
    std::uint8_t level = 0;  // where the stencil has this number; Outside: where it hasn't
};

class Gpu {
public:
    // Flat drawings do without the target's depths: software is several times as fast then.
    static void drawOn(const GpuTarget& target, bool isFlat = false);
    // Pixels from the bottom left; what lies outside is cut off.
    static void area(Rect pixels);
    static void wholeArea();
    static void clear(Color color);  // and depth and stencil, within the area
    static void clearDepth();        // and stencil
    static void draw(const GpuMesh& mesh, GpuShader& shader, const GpuState& state);
    static void draw(const GpuMesh& mesh, GpuShader& shader, const GpuState& state, std::size_t firstIndex,
                     std::size_t indexCount);
    static void finish();  // waits until all is drawn

    // Goes through a drawing without touching a pixel. Two drawings with the same answer look the same.
    static std::uint64_t rehearse(const std::function<void()>& drawing);

    // Since the program began.
    static int drawCalls();
    static std::int64_t triangles();
};
