// A context small enough to see through.
#pragma once

#include "ecs/common.h"

struct ColorComponent : IComponent {
    int Value = 0;
};
struct SizeComponent : IComponent {
    int Value = 0;
};
// Has no value; being on the entity is all it says.
struct FrozenComponent : IComponent {};

// The numbers are places in PebbleComponents, so both must keep the same order, and the total
// handed to Context must grow with them.
enum PebbleComponent { ColorIndex, SizeIndex, FrozenIndex };

class Pebble final : public Entity {
public:
    void color(int value) { replace<ColorComponent>(ColorIndex, value); }
    void size(int value) { replace<SizeComponent>(SizeIndex, value); }
    int color() const { return GetComponent<ColorComponent>(ColorIndex).Value; }
    int size() const { return GetComponent<SizeComponent>(SizeIndex).Value; }
    // A null component takes the flag off, which is what the Removed trigger hears.
    void frozen(bool value) {
        ReplaceComponent(FrozenIndex, value ? &CreateComponent(FrozenIndex) : nullptr);
    }

private:
    // Also serves an entity that has no such component yet, as in Beach::add. The value is written
    // before the component is put in, so listeners never meet the default 0.
    template <class T>
    void replace(int index, int value) {
        T& component = CreateComponent<T>(index);
        component.Value = value;
        ReplaceComponent(index, &component);
    }
};

inline constexpr ComponentType PebbleComponents[] = {
    componentType<ColorComponent>("Color", "ColorComponent"),
    componentType<SizeComponent>("Size", "SizeComponent"),
    componentType<FrozenComponent>("Frozen", "FrozenComponent"),
};
inline constexpr ContextInfo PebbleInfo{"Beach", PebbleComponents};

struct Beach : Context<Pebble> {
    Beach() : Context(3, 0, PebbleInfo) {}
    // Colouring comes after creation, so a collector of Added colours hears of each new pebble.
    Pebble& add(int color) {
        Pebble& pebble = CreateEntity();
        pebble.color(color);
        return pebble;
    }
};

struct PebbleMatcher : Matchers<Pebble> {
    static Matcher<Pebble> Color() { return Matcher<Pebble>::of(ColorIndex, PebbleInfo); }
    static Matcher<Pebble> Size() { return Matcher<Pebble>::of(SizeIndex, PebbleInfo); }
    static Matcher<Pebble> Frozen() { return Matcher<Pebble>::of(FrozenIndex, PebbleInfo); }
};
