// What a surface looks like: a way of drawing, a picture, and named values for it.
//
//     {"shader": "Solid", "values": {"_BaseColor": "#5fe08a", "_FresnelPower": 0.5}}
//
// A material is shared by all that wear it, so changing a value changes them all. Whoever wants a change for
// itself alone takes its own copy, or lays values of its own over the shared ones.
//
// The values, with what they are when nobody says: _BaseColor and _ExtraColor (white; the second is the
// colour of the pattern), _Pattern (0 none, 1 rings, 2 lines, 3 dots, 4 diamonds, 5 spiral) and _PatternScale
// (1), _Alpha and _AlphaMultiplier (1), _FresnelPower (0: how much the edges glow) and _FresnelColor (white),
// _Gloss (1: the highlight), _FadeoutEnabled (0: whether it fades beyond the global _FadeoutDistance),
// _Grayscale (0), _ColorOverlay (white) and _OverlayAmount (0), _OffsetX and _OffsetY (0: moves the picture).
//
// What is inked lays its picture over its colour, multiplied by _ExtraColor: along a tube one tile for four
// units. Its outline has _InkColor (none: a dark tone of its own colour), its shadows _Shadow (1) of their
// usual strength; _Halo (0) turns them into a golden light. With _Decal (0) the picture lies once on a model,
// and its red stands for the ink.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "engine/graphics/sprite.h"

// The name of a value, as a number: make it once where it is used often.
class MaterialKey {
public:
    MaterialKey(std::string_view name);
    MaterialKey(const char* name) : MaterialKey(std::string_view(name)) {}

    int id() const { return id_; }
    const std::string& name() const;
    bool operator==(const MaterialKey&) const = default;

private:
    int id_;
};

class MaterialValues {
public:
    bool has(MaterialKey key) const { return find(key) != nullptr; }
    float number(MaterialKey key) const;  // 0 when it isn't there
    Color color(MaterialKey key) const;   // white when it isn't there
    void set(MaterialKey key, float number) { set(key, Color{number, 0, 0, 0}); }
    void set(MaterialKey key, Color color);
    void clear() { values_.clear(); }
    const Color* find(MaterialKey key) const;

    static MaterialValues fromJson(const Json& json);
    Json toJson() const;

private:
    struct Value {
        MaterialKey key;
        Color value;
    };
    std::vector<Value> values_;
};

enum class Shader : std::uint8_t {
    Solid,     // lit, throws and receives shadows
    Flat,      // colours as they are
    Shadow,    // unseen but for the shadows thrown on it
    Particle,  // small signs, each in its own colour
    Inked,     // a round body as it would be drawn by hand: outlined, and with a shadow all around
};
const char* enumNames(Shader);

class Material : public Asset {
public:
    Shader shader = Shader::Solid;
    std::shared_ptr<Sprite> sprite;
    MaterialValues values;

    bool has(MaterialKey key) const { return values.has(key); }
    float number(MaterialKey key) const { return values.number(key); }
    void number(MaterialKey key, float value) { values.set(key, value); }
    Color color(MaterialKey key) const { return values.color(key); }
    void color(MaterialKey key, Color value) { values.set(key, value); }

    // Values that all materials see.
    static MaterialValues& global();

    FIELDS(Asset, shader, sprite, values)
};
