// The base of every control that takes its look from the theme.
//
// A control dresses itself in one operation, UpdateState: when it becomes active, when it or the element
// right above it is switched on or off, and when another theme arrives.
//
// Switched off isn't inactive: the control stays on the screen and looks the part. An element answers touches
// while it is enabled with the unbroken chain of elements above it; a plain object in between ends the chain.
// An element of no special kind makes a group that is switched together.
#pragma once

#include "engine/scene/behaviour.h"

struct Config;

class UiElement : public Behaviour {
public:
    bool IsThemeable = true;  // false: it keeps the look that its template gives it

    bool IsEnabled() const { return isEnabled_; }
    void IsEnabled(bool isEnabled);
    bool IsEnabledInHierarchy() const;

    virtual void UpdateState() {}

    FIELDS(Behaviour, IsThemeable, isEnabled_)

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    void OnConfigUpdated(Config& config);

    bool isEnabled_ = true;
};
