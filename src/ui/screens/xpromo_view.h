// A tile that plays films of the maker's other games, one after another; a tap leads to the game's page in
// the store.
//
// It stays away when there is no other game to show, and for players who have paid for a game without
// advertisements. In the very first session it doesn't appear either.
#pragma once

#include "engine/canvas/film.h"
#include "engine/canvas/pointer.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/ui_group.h"
#include "engine/scene/tween.h"
#include "framework/config/config.h"
#include "framework/config/config_catalog.h"

struct XpromoEntry : Record {
    std::string Name, GooglePlayAppId;
    std::string AndroidTracker;  // the token of its link at the attribution service
    std::shared_ptr<Film> VideoClip;
    FIELDS(Record, Name, GooglePlayAppId, AndroidTracker, VideoClip)
};

struct ScriptableXpromoConfig : Config {
    std::vector<XpromoEntry> XpromoEntries;
    std::string TrackerHost;  // none: taps are told to analytics only
    FIELDS(Config, XpromoEntries, TrackerHost)
};

namespace Configs {
inline constexpr ConfigOf<ScriptableXpromoConfig> Xpromo{};
}

// The link by which the attribution service learns who was sent where, and by whom.
std::string BuildAttributedXpromoUrl(std::string_view tracker);

class XpromoView final : public Behaviour,
                         public PointerDownHandler,
                         public PointerUpHandler,
                         public PointerClickHandler {
public:
    Ref<MovingPicture> VideoPlayer;
    Ref<TextBox> Title;
    Ref<UiGroup> Group;
    // From where it flies in, how it is turned there, and after how many seconds.
    Vector2 ShowAnimationPositionOffset{600, -400};
    Vector3 ShowAnimationRotationOffset{0, 0, -180};
    float ShowDelay = 0;
    FIELDS(Behaviour, VideoPlayer, Title, Group, ShowAnimationPositionOffset, ShowAnimationRotationOffset,
           ShowDelay)

    void OnPointerDown(const PointerEvent&) override { object().localScale(scale_ * 0.95f); }
    void OnPointerUp(const PointerEvent&) override { object().localScale(scale_); }
    void OnPointerClick(const PointerEvent&) override;
    Stake stake() const override { return Stake::Much; }

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override;

private:
    void Show(std::size_t index);
    void showNext() { Show((current_ + 1) % entries_.size()); }
    void Appear();

    std::vector<XpromoEntry> entries_;
    std::size_t current_ = 0;
    Vector2 place_;
    Vector3 angles_, scale_;
    Tween appearing_;
};
