// How the parts of a popup come in, as its template tells:
//
//     "PopupEntrance": {"Steps": [{"Part": "Title", "At": 0.4}, {"Part": "Prize", "At": 1, "Punch": 0.1}]}
//
// A part fades in, rises to its place, and answers touches once it is there. One that is switched off is left
// out.
#pragma once

#include "engine/canvas/ui_group.h"
#include "engine/scene/tween.h"

struct EntranceStep : Record {
    Ref<UiGroup> Part;
    float At = 0, Duration = 0.5f;  // seconds
    std::optional<float> UsableAt;  // unless that is when it has arrived
    bool Rises = true;
    float Punch = 0;  // how much it swells as it comes
    FIELDS(Record, Part, At, Duration, UsableAt, Rises, Punch)
};

class PopupEntrance final : public Behaviour {
public:
    std::vector<EntranceStep> Steps;
    FIELDS(Behaviour, Steps)

    // From the start. More may be put into the sequence in the same go.
    TweenSequence Play();
    // For a part whose time isn't the template's to tell.
    void Add(TweenSequence& sequence, const EntranceStep& step);

private:
    std::unordered_map<Ref<UiGroup>, Vector2> places_;
    Tween motion_;
};
