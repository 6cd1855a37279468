// Boosts that are assets. One button shows them in turn, and the one that it shows offers itself when its
// trigger has come often enough.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/systems.h"
#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"
#include "taptobuild/boosts/timed_boost.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

class IGenericBoostConfig : public DataAsset {
public:
    std::string Id;  // in stored keys and reports
    int UnlockLevel = 0;
    int Cost = 0;  // hard currency
    int DurationSeconds = 0;
    std::string TitleLoca;
    std::shared_ptr<Sprite> Icon, OfferPopupBanner;
    bool ShowUiEffectOnActivation = true;
    int TriggerCountForOfferInitial = 0, TriggerCountForOffer = 0;
    bool TriggerOnCurrencyChange = false;  // of the shared wallet
    FIELDS(DataAsset, Id, UnlockLevel, Cost, DurationSeconds, TitleLoca, Icon, OfferPopupBanner,
           ShowUiEffectOnActivation, TriggerCountForOfferInitial, TriggerCountForOffer,
           TriggerOnCurrencyChange)

    virtual std::string GetDescription() const = 0;
    virtual void Activate() const {}  // once for each purchase
    virtual bool Available() const;
    virtual const Matcher<TapToBuildEntity>& OfferTriggerMatcher() const = 0;
    virtual bool OfferTriggerFilter(const TapToBuildEntity&) const { return true; }
};

// Coins at once, for a player who is short of them.
class CoinBooster final : public IGenericBoostConfig {
public:
    int CoinRewardAmount = 0, CoinThresholdForOffer = 0;
    FIELDS(IGenericBoostConfig, CoinRewardAmount, CoinThresholdForOffer)

    std::string GetDescription() const override;
    void Activate() const override;
    bool Available() const override;
    const Matcher<TapToBuildEntity>& OfferTriggerMatcher() const override {
        return TapToBuildMatcher::Currency();
    }
};

// Raises a chance by so much of itself, and so is not on offer where there is none.
class ValueBooster : public IGenericBoostConfig {
public:
    float BoostFactor = 0;
    FIELDS(IGenericBoostConfig, BoostFactor)
};

class XpMultiplierChanceBooster final : public ValueBooster {
public:
    FIELDS(ValueBooster)

    std::string GetDescription() const override;
    bool Available() const override;
    const Matcher<TapToBuildEntity>& OfferTriggerMatcher() const override {
        return TapToBuildMatcher::Evolved();
    }
};

class BetterResourceSpawnChanceBooster final : public ValueBooster {
public:
    FIELDS(ValueBooster)

    std::string GetDescription() const override;
    bool Available() const override;
    const Matcher<TapToBuildEntity>& OfferTriggerMatcher() const override {
        return TapToBuildMatcher::ActivatedBoardObject();
    }
    bool OfferTriggerFilter(const TapToBuildEntity& tapped) const override;
};

struct ScriptableTapToBuildGenericBoostersConfig : Config, CheckedContent {
    std::vector<std::shared_ptr<IGenericBoostConfig>> Boosters;  // their turns; one may have several
    int ButtonVisibilitySeconds = 0;                             // of a turn
    FIELDS(Config, Boosters, ButtonVisibilitySeconds)

    std::vector<std::string> faults() const override;
};

// A chance, raised by all running boosts of that kind.
float boostedXpMultiplierChance(float chance);
float boostedHigherLevelSpawnChance(float chance);

class GenericBoostFeature final : public Feature {
public:
    GenericBoostFeature();
};

// Stands for the boost whose turn it is.
class GenericBoostButtonView final : public HeadUpButton {
public:
    Ref<UiImage> Icon;
    FIELDS(HeadUpButton, Icon)

protected:
    bool isShown() const override;
    void refresh() override;
    void OnClick() override;
};

class GenericBoostOfferPopupView final : public TimedBoostPopupView {
public:
    Ref<UiLabel> TitleLabel, DescriptionLabel;
    Ref<UiImage> Banner;
    FIELDS(TimedBoostPopupView, TitleLabel, DescriptionLabel, Banner)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    RunningBoost running() const override;
    int Cost() const override { return config().Cost; }
    std::string AdEvent() const override { return config().Id; }
    std::string CurrencyDetail() const override { return config().Id; }
    std::function<void()> reward() const override;

private:
    TapToBuildEntity& boost() const { return *LinkedEntity()->tapToBuildGenericBoostOfferedBoost().Value; }
    const IGenericBoostConfig& config() const { return *boost().tapToBuildGenericBoostConfig().Value; }
};

}  // namespace TapToBuild

namespace Configs {
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildGenericBoostersConfig>
    TapToBuildGenericBoosters{};
}
