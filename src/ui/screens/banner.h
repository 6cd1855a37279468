// What belongs to the advertisement banner at the bottom of the screen.
#pragma once

#include "components/app_listeners.h"
#include "device/ad_mediation.h"
#include "ecs/listener_entity.h"
#include "ecs/systems.h"
#include "engine/canvas/layouts.h"
#include "monetization/ad_service.h"
#include "ui/controls/ui_button.h"
#include "ui/screens/game_ui_view.h"

// Keeps the room beneath the game's own interface where the banner will stand, so that nothing jumps when one
// has loaded.
class UiBanner final : public Behaviour,
                       public IAnyActiveGameListener,
                       public IAnyActiveGameRemovedListener,
                       public IAnySafeAreaListener {
public:
    std::int32_t Height = 150;  // of the banner, in pixels
    FIELDS(Behaviour, Height)

    void OnAnyActiveGame(AppEntity&) override { UpdateVisible(); }
    void OnAnyActiveGameRemoved(AppEntity&) override { UpdateVisible(); }
    void OnAnySafeArea(AppEntity&, std::int32_t, std::int32_t, std::int32_t, std::int32_t) override;

protected:
    void whenCreated() override;
    void whenDestroyed() override;

private:
    void UpdateVisible();
    void followAds();
    void OnAdsDisabledChanged(bool) { UpdateVisible(); }

    ListenerEntity<AppEntity> listener_;
    std::shared_ptr<AdService> ads_;
};

// The game's own offer to get rid of advertisements. It lies beneath the banner, so it is seen where none
// came; who is still spared banners sees neither.
class InteractableBannerView final : public GameUiView {
public:
    Ref<UiButtonBase> Button;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;

    FIELDS(GameUiView, Button)

protected:
    bool IsVisible() const override;

private:
    void OnAdsDisabledChanged(bool) { UpdateVisible(); }
    void OnBannerMissing(const std::string&, const AdFailure&) { Button->object().active(true); }
};

class UiBannerFeature final : public Feature {
public:
    explicit UiBannerFeature(Contexts& contexts);
};
