// The ways from the map to everything else: round buttons at its sides, tabs at its foot.
//
// A feature derives its entry from MapEntry and hangs it into one of the slots' templates. The slot asks its
// entries as the menu appears and twice a second, the hidden ones too, so they need listen to nothing.
#pragma once

#include "ui/controls/ui_button.h"

class MapEntry : public Behaviour {
public:
    Ref<UiButtonBase> Button;
    Ref<UiImage> Icon;
    Ref<UiLabel> Badge, Caption;
    RefOrNone<SceneObject> Timer;  // what the caption of a round button stands on
    FIELDS(Behaviour, Button, Icon, Badge, Caption, Timer)

    void refresh();

protected:
    virtual bool isShown() const { return true; }
    virtual void update() {}  // while it is shown
    virtual void open() = 0;

    // An empty text hides each.
    void badge(const std::string& text);
    void caption(const std::string& text);
    void timer(std::int64_t seconds);  // as the caption

    void whenCreated() override;
};

class MapSlot final : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    void whenEnabled() override { untilRefresh_ = 0; }
    void eachLateStep() override;

private:
    float untilRefresh_ = 0;  // seconds
};

// The store is there from the map's first day.
class StoreEntry final : public MapEntry {
public:
    FIELDS(MapEntry)

protected:
    bool isShown() const override;
    void open() override;
};
