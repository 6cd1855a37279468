// The league's entry on the map, its ladder of six leagues, the cup of a promotion and the end of a week.
//
// A promotion is a chain of four views, each opened above the one before and closing it as it goes itself:
// the rank view, the cup, the leagues with the marker moving up, the reward.
#pragma once

#include "engine/scene/addressables.h"
#include "engine/scene/template.h"
#include "features/meta/league/contest_popup.h"
#include "features/modes/saga_map/map_entry.h"

enum class LeaderboardLeagueType : std::int32_t;
struct LeaderboardLeagueSpesification;

// Its badge counts the week's moves, in the colour of the league.
class LeaderboardEntryButtonView final : public MapEntry {
public:
    Ref<UiImage> BadgeImage;
    FIELDS(MapEntry, BadgeImage)

protected:
    bool isShown() const override;
    void update() override;
    void open() override;
};

// What is left of the week.
class LeaderboardTimer final : public Behaviour {
public:
    RefOrNone<UiImage> Background;
    Ref<UiLabel> Timer;
    std::shared_ptr<Sprite> GreenBg, RedBg;
    FIELDS(Behaviour, Background, Timer, GreenBg, RedBg)

protected:
    void whenEnabled() override { show(); }
    void eachStep() override { show(); }

private:
    void show();
};

class LeaderboardLeagueElementView final : public Behaviour {
public:
    Ref<SceneObject> PlayerHolder, CompletedImage, LockImage;
    Ref<UiImage> CupImage, GiftImage;
    Ref<UiLabel> LeagueText;
    std::vector<Ref<SceneObject>> StrongerShines;
    FIELDS(Behaviour, PlayerHolder, CompletedImage, LockImage, CupImage, GiftImage, LeagueText,
           StrongerShines)

    void Initialize(const LeaderboardLeagueSpesification& specification, std::int32_t leagueIdx,
                    std::int32_t playerIdx, std::shared_ptr<Sprite> giftSprite);
    void Unlock() { LockImage->active(false); }
    void ActivateShine();
};

class LeaderboardLeaguesPopupView final : public ContestPopupView,
                                          public IAnyLeaderboardCloseActivePanelsListener,
                                          public IAnyLeaderboardPlayerFlagIdListener {
public:
    Ref<UiButtonBase> ProfileButton;
    Ref<UiRect> PlayerPointer;
    Ref<UiImage> ProgressBar, PlayerFlag;
    Ref<SceneObject> LeagueElementHolder;
    TemplateOf<LeaderboardLeagueElementView> LeagueTemplate;
    Ref<UiLabel> PercentagePlayersLabel;
    std::shared_ptr<Sprite> BasicGiftSprite, SpecialGiftSprite;
    float LeagueUpDuration = 1;  // seconds
    FIELDS(ContestPopupView, ProfileButton, PlayerPointer, ProgressBar, PlayerFlag, LeagueElementHolder,
           LeagueTemplate, PercentagePlayersLabel, BasicGiftSprite, SpecialGiftSprite, LeagueUpDuration)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void OnAnyLeaderboardCloseActivePanels(GameEntity&) override { goBack(); }
    void OnAnyLeaderboardPlayerFlagId(GameEntity& entity, const std::string& value) override;

protected:
    void enter(TweenSequence& entrance) override;
    void OnBackButtonClicked(UiButtonBase&) override { goBack(); }

private:
    void buildLadder();
    void putMarker(std::int32_t league, Vector2 place);
    void showPercentage();
    void goBack();

    std::vector<Ref<LeaderboardLeagueElementView>> entries_;
    std::int32_t league_ = 0;  // as it opened
    bool isPromotion_ = false;
};

// The old cup empties and the new one fills.
class LeaderboardLeagueRankUpPopupView final : public ContestPopupView {
public:
    Ref<UiImage> PrevLeagueCupImage, NextLeagueCupImage;
    float AnimationDuration = 1;  // seconds
    FIELDS(ContestPopupView, PrevLeagueCupImage, NextLeagueCupImage, AnimationDuration)

protected:
    void enter(TweenSequence& entrance) override;
};

class LeaderboardNumberedRewardView final : public Behaviour {
public:
    Ref<UiLabel> RewardLabel;
    Ref<UiImage> RewardImage;
    FIELDS(Behaviour, RewardLabel, RewardImage)

    void Setup(std::shared_ptr<Sprite> sprite, std::string text);
};

class LeaderboardSkinRewardView final : public Behaviour {
public:
    Ref<UiImage> Icon;
    Ref<SceneObject> Tooltip;
    FIELDS(Behaviour, Icon, Tooltip)

    void Setup(std::shared_ptr<Sprite> icon, bool showSkinTooltip);
    void Setup(const AssetReference& icon, bool showSkinTooltip);
};

// Sums up what the week has paid. The next one begins with its button.
class LeaderboardLeagueWeekEndPopupView final : public ContestPopupView {
public:
    Ref<UiLabel> LeagueLabel;
    Ref<UiImage> CupImage;
    Ref<SceneObject> RewardsContainer, RewardsCaption;
    Ref<UiButtonBase> ContinueButton;
    TemplateOf<LeaderboardNumberedRewardView> NumberedRewardTemplate;
    TemplateOf<LeaderboardSkinRewardView> SkinRewardTemplate;
    std::shared_ptr<Sprite> CoinSprite, PuzzleSprite;
    FIELDS(ContestPopupView, LeagueLabel, CupImage, RewardsContainer, RewardsCaption, ContinueButton,
           NumberedRewardTemplate, SkinRewardTemplate, CoinSprite, PuzzleSprite)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

private:
    void addAmount(const std::shared_ptr<Sprite>& sprite, std::int32_t amount);
    void addSkin(const std::string& id);
};
