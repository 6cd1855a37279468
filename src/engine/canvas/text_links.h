// Tells which link in the text beside it was tapped.
#pragma once

#include "engine/canvas/pointer.h"
#include "engine/core/event.h"

class TextLinks final : public Behaviour, public PointerClickHandler {
public:
    Event<const std::string&> followed;  // with the link's id

    // Words that look like a link and are one.
    static std::string markup(std::string_view id, std::string_view words);

    FIELDS(Behaviour)

    void OnPointerClick(const PointerEvent& event) override;
    Stake stake() const override { return Stake::Much; }
};
