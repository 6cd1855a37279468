// The clouds over a locked area, and vines.
#pragma once

#include "engine/render/scene_text.h"
#include "engine/render/sprite_view.h"
#include "engine/scene/delayed_call.h"
#include "engine/scene/template.h"
#include "taptobuild/ui/mode_views.h"
#include "ui/controls/ui_label.h"

namespace TapToBuild {

// Gives typed access to the label inside an instantiated node, since LevelPrefab and PointsPrefab
// both use this type as their template.
class LockedAreaLevelNode final : public Behaviour {
public:
    Ref<UiLabel> Label;
    FIELDS(Behaviour, Label)
};

// Tells what it takes to lift the clouds, or that a tap will.
class LockedAreaObjectView final : public ZunderView,
                                   public IAnimatedActivationListener,
                                   public ILockedAreaLevelDisplayedListener,
                                   public IAnyPlayerLevelListener,
                                   public IAnyPlayerEventPointsListener {
public:
    Ref<SceneObject> Clouds, ReadyToUnlockParent, LevelParent;
    TemplateOf<SpriteView> Cloud;  // covers a cell
    TemplateOf<SceneObject> ReadyToUnlockPrefab;
    TemplateOf<LockedAreaLevelNode> LevelPrefab, PointsPrefab;
    // The base class comes first, then every public reference declared above by name. Private
    // state such as usesXp_ stays out of the list.
    FIELDS(ZunderView, Clouds, ReadyToUnlockParent, LevelParent, Cloud, ReadyToUnlockPrefab, LevelPrefab,
           PointsPrefab)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnAnimatedActivation(TapToBuildEntity&) override;
    // This and the two callbacks below ignore their arguments and share one refresh(). A change of
    // level, of points or of the area itself therefore takes the same path, and the view can't
    // follow one and miss another.
    void OnLockedAreaLevelDisplayed(TapToBuildEntity&) override { refresh(); }
    void OnAnyPlayerLevel(TapToBuildEntity&, std::int32_t) override { refresh(); }
    void OnAnyPlayerEventPoints(TapToBuildEntity&, std::int32_t) override { refresh(); }

protected:
    void eachLateStep() override;
    void Cleanup(bool isPooled) override;

private:
    void cover(RectInt area);
    void refresh();

    bool usesXp_ = true;
};

class VineAreaObjectView final : public ZunderView,
                                 public IVineAreaListener,
                                 public IAnimatedActivationListener {
public:
    Ref<SceneText> Label;
    // The order matters: entries run from the untouched vine to the one almost cleared, so a new
    // stage belongs at its place in that sequence.
    std::vector<Ref<SceneObject>> Stages;  // whole, damaged, nearly gone
    FIELDS(ZunderView, Label, Stages)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    // Receives both the initial number of hits and the current one, so progress can be judged as a
    // share and not just as a bare count.
    void OnVineArea(TapToBuildEntity&, const Vector2Int&, std::int32_t initialHit, std::int32_t hit) override;
    void OnAnimatedActivation(TapToBuildEntity& vine) override;

private:
    void expandAndCollapse();
    void showWhereToEvolve(Vector2Int cell);

    // Held by the view because the timer outlives the call that starts it.
    TimerHandle collapse_;
};

}  // namespace TapToBuild
