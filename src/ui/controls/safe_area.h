// The part of the screen that no notch and no rounded corner takes away.
//
// It is measured once at the start. Canvases grow by what they must leave free, so that the part in between
// keeps the size that screens are designed for; a canvas then scales until both its width and its height fit.
#pragma once

#include "components/app_listeners.h"
#include "ecs/contexts.h"
#include "ecs/listener_entity.h"
#include "engine/canvas/layouts.h"
#include "engine/render/camera.h"
#include "engine/scene/behaviour.h"
#include "framework/config/config.h"
#include "framework/config/config_catalog.h"

struct ScriptableSafeAreaConfig : Config {
    Vector2 ReferenceResolution{1080, 1920};  // what screens are designed for
    FIELDS(Config, ReferenceResolution)
};

namespace Configs {
inline constexpr ConfigOf<ScriptableSafeAreaConfig> SafeArea{};
}

void measureSafeArea(Contexts& contexts);

struct SafeAreaUtil {
    // What the insets leave of the screen, in pixels.
    static Rect CalculateSafeAreaRect(int top, int bottom, int left, int right);
    // Pixels of the screen in units of a canvas.
    static int CalculatePhysicalHeight(float pixels);
};

// Adapts itself as soon as it is there, and whenever the area is published anew.
class AbstractSafeArea : public Behaviour, public IAnySafeAreaListener {
public:
    FIELDS(Behaviour)

protected:
    void whenCreated() override;
    void whenDestroyed() override;

private:
    ListenerEntity<AppEntity> listener_;
};

// Keeps the picture of an orthographic camera in the middle of the free part.
class SafeAreaCamera final : public AbstractSafeArea {
public:
    float targetAspectRatio = 0.5625f;
    FIELDS(AbstractSafeArea, targetAspectRatio)

    void OnAnySafeArea(AppEntity&, std::int32_t top, std::int32_t bottom, std::int32_t left,
                       std::int32_t right) override;

protected:
    void whenCreated() override;

private:
    float size_ = 0;
    Vector3 position_;
};

// Gives the spacers at the edges of a canvas the height that they must keep free.
class SafeAreaCanvas final : public AbstractSafeArea {
public:
    RefOrNone<LayoutItem> Top, Bottom;
    FIELDS(AbstractSafeArea, Top, Bottom)

    void OnAnySafeArea(AppEntity&, std::int32_t top, std::int32_t bottom, std::int32_t left,
                       std::int32_t right) override;
};
