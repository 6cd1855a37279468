/*
 * Offers timed and instant boosts and applies them. Each configured boost gets an entity; the
 * clock picks which one is visible, and game events counted for that one lead to an offer popup.
 * Accepting sets an activation flag, upon which the boost's time is prolonged and its immediate
 * reward given. While the active component stays on the entity, the functions for chances include
 * the boost; once the time is over, the component is brought back in line with the stored time.
 * The list of turns must exist before visibility is worked out, so initialization comes first.
 */
#include "taptobuild/boosts/generic_boosts.h"

#include "components/app.h"
#include "framework/helpers/sequences.h"
#include "framework/saving/wallet.h"
#include "framework/text/localization.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/fault_list.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/ui/overlay_effects.h"
#include "ui/modal/modal_service.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

bool IGenericBoostConfig::Available() const { return playerLevel() >= UnlockLevel; }

std::string CoinBooster::GetDescription() const {
    return Localization::TapToBuildGenericBoosterCoinDescription(ToAA(BigInteger(CoinRewardAmount), 1));
}

void CoinBooster::Activate() const {
    ReceiveCurrency(TapToBuildCurrencyType::SoftCurrency, "booster", "", CoinRewardAmount);
    flyAfterPopup(TapToBuildCurrencyType::SoftCurrency, CoinRewardAmount);
}

bool CoinBooster::Available() const {
    // Meant for players who are short of coins: with a threshold of 500, someone holding 300
    // qualifies and someone holding 800 doesn't.
    return IGenericBoostConfig::Available() &&
           !CanAfford(TapToBuildCurrencyType::SoftCurrency, CoinThresholdForOffer);
}

std::string XpMultiplierChanceBooster::GetDescription() const {
    // The factor is a fraction, so 0.5 is shown as 50.
    return Localization::TapToBuildGenericBoosterXpMultiplierChanceDescription(toDecimal(BoostFactor * 100));
}

bool XpMultiplierChanceBooster::Available() const {
    // The chance can come from either of two sources. At least one is required because the boost
    // multiplies an existing chance, and a chance of zero would stay zero.
    const bool hasCityHall = mode().hasEvolutionXpMultiplier() && mode().evolutionXpMultiplier().Chance > 0;
    return ValueBooster::Available() && CanGainXp() &&
           (hasCityHall || mode().GetGroup(M::XpMultiplierChance()).count() > 0);
}

bool BetterResourceSpawnChanceBooster::Available() const {
    return ValueBooster::Available() && mode().hasHigherLevelSpawnChance() &&
           mode().higherLevelSpawnChance().Chance > 0;
}

std::string BetterResourceSpawnChanceBooster::GetDescription() const {
    return Localization::TapToBuildGenericBoosterHigherLevelResourceSpawnChanceDescription();
}

bool BetterResourceSpawnChanceBooster::OfferTriggerFilter(const TapToBuildEntity& tapped) const {
    // Must be in lower case, as only the tapped object's id is lowered before the comparison.
    // "Crate_2" matches; an id shorter than the word fails on length.
    constexpr std::string_view Crate = "crate";
    // The cast to an unsigned type is needed because std::tolower is undefined for negative char
    // values.
    const auto lowered = [](char letter) { return char(std::tolower(std::uint8_t(letter))); };
    return tapped.hasObjectId() &&
           std::ranges::equal(tapped.objectId().Value.substr(0, Crate.size()), Crate, {}, lowered);
}

std::vector<std::string> ScriptableTapToBuildGenericBoostersConfig::faults() const {
    FaultList found;
    std::map<std::string, const IGenericBoostConfig*> byId;
    for (const auto& boost : Boosters) {
        if (!boost) continue;
        // emplace keeps the first boost seen under an Id. The same object listed twice therefore
        // passes, which allows it several turns, while a different object with the same Id is
        // reported.
        const bool isUnique = byId.emplace(boost->Id, boost.get()).first->second == boost.get();
        found.expect(!boost->Id.empty() && isUnique, boost->name() + " has no Id of its own");
        found.expect(boost->Cost > 0, boost->name() + " costs nothing");
        found.expect(boost->Icon && boost->OfferPopupBanner, boost->name() + " lacks a picture");
    }
    return found;
}

static const IGenericBoostConfig& boostConfigOf(const TapToBuildEntity& boost) {
    return *boost.tapToBuildGenericBoostConfig().Value;
}

// Empty means that the component is absent. A value doesn't mean that the boost still runs; that
// takes isRunning().
static RunningBoost timeOf(const TapToBuildEntity& boost) {
    if (!boost.hasTapToBuildGenericBoostActive()) return {};
    return BoostTime::of(boost.tapToBuildGenericBoostActive());
}

// With the Id "coins" and a game named "Demo" this gives
// "Demo.TapToBuildIdle.GenericBoost.coins.Active"; without an active game the prefix is left out.
// A changed Id or format would no longer find the times already stored.
static std::string keyOf(const TapToBuildEntity& boost) {
    const AppEntity* active = app().activeGameEntity();
    const std::string prefix = active && active->hasGame() ? active->game().GameName + "." : "";
    return prefix + "TapToBuildIdle.GenericBoost." + boostConfigOf(boost).Id + ".Active";
}

// Makes the component match the stored time in both directions: set if there is one, removed if
// there isn't. It serves both the start and the end of a boost.
static void readTime(TapToBuildEntity& boost) {
    if (const RunningBoost time = storedBoost(keyOf(boost)))
        boost.ReplaceTapToBuildGenericBoostActive(time->Start, time->End);
    else if (boost.hasTapToBuildGenericBoostActive())
        boost.RemoveTapToBuildGenericBoostActive();
}

// Relies on VisibilitySystem to flag one boost at most. The result is null when none is available.
static TapToBuildEntity* visibleBoost() {
    return mode().GetGroup(M::TapToBuildGenericBoostVisible()).GetSingleEntity();
}

static void OfferBooster(TapToBuildEntity& boost) {
    CreateGamePopup("TapToBuild GenericBoosterOfferPopup").AddTapToBuildGenericBoostOfferedBoost(&boost);
}

template <class Kind>
static float boosted(float chance) {
    for (const TapToBuildEntity& boost : mode().GetEntities(M::TapToBuildGenericBoostActive())) {
        // Several boosts of a kind compound, since each adds its share of the value so far: 0.2
        // with two factors of 0.5 becomes 0.3 and then 0.45. Nothing caps the result here.
        if (const auto* booster = dynamic_cast<const Kind*>(&boostConfigOf(boost)))
            chance += chance * booster->BoostFactor;
    }
    return chance;
}

float boostedXpMultiplierChance(float chance) { return boosted<XpMultiplierChanceBooster>(chance); }

float boostedHigherLevelSpawnChance(float chance) {
    return boosted<BetterResourceSpawnChanceBooster>(chance);
}

namespace GenericBoost {

namespace {

// An entity for each boost, with the time that it had left.
struct InitializeSystem final : IInitializeSystem {
    void Initialize() override {
        std::map<const IGenericBoostConfig*, TapToBuildEntity*> made;
        const auto turns = std::make_shared<std::vector<TapToBuildEntity*>>();
        for (const auto& config : Configs::TapToBuildGenericBoosters->Boosters) {
            if (!config) continue;
            // A reference into the map, null at first sight of a config. A boost listed as A, B, A
            // thus gets one entity but two of the three turns.
            TapToBuildEntity*& boost = made[config.get()];
            if (!boost) boost = &create(config);
            turns->push_back(boost);
        }
        mode().ReplaceTapToBuildGenericBoostVisibilityOrder(turns);
    }

private:
    TapToBuildEntity& create(const std::shared_ptr<IGenericBoostConfig>& config) {
        TapToBuildEntity& boost = mode().CreateEntity();
        boost.AddTapToBuildGenericBoostConfig(config);
        // Picks up a boost that was still running when the game was last left.
        readTime(boost);
        return boost;
    }
};

struct ActivateSystem final : ReactiveSystem<TapToBuildEntity> {
    ActivateSystem() : ReactiveSystem(mode(), {M::TapToBuildGenericBoostActivate().Added()}) {}

    bool Filter(TapToBuildEntity& boost) override { return boost.hasTapToBuildGenericBoostConfig(); }
    void Execute(Entities bought) override {
        for (TapToBuildEntity& boost : bought) {
            // Uses the same key as readTime, so the component set below and a later reading speak
            // of the same boost.
            const BoostTime time = prolongBoost(keyOf(boost), boostConfigOf(boost).DurationSeconds);
            boost.ReplaceTapToBuildGenericBoostActive(time.Start, time.End);
            // Comes after the component is set. CoinBooster hands out its coins here, whereas the
            // two chance boosters work through boosted() for as long as they are active.
            boostConfigOf(boost).Activate();
        }
    }
};

struct EndSystem final : IExecuteSystem {
    EndSystem() : running_(mode().GetGroup(M::TapToBuildGenericBoostActive())) {}

    void Execute() override {
        for (TapToBuildEntity& boost : running_.GetEntities()) {
            // The group guarantees the component, so timeOf has a value. The stored time is read
            // again instead of removing the component outright, and so it has the last word.
            if (!timeOf(boost)->isRunning()) readTime(boost);
        }
    }

private:
    const Group<TapToBuildEntity>& running_;
};

// Turns go by the clock; a boost that isn't available leaves its turn to the next.
struct VisibilitySystem final : IExecuteSystem {
    void Execute() override {
        // Does the work once per second of the clock, not at each step. The starting value of -1
        // lets the first call through.
        if (std::exchange(seenSecond_, TotalSeconds()) == TotalSeconds()) return;
        const TapToBuildEntity* chosen = whoseTurnItIs();
        for (TapToBuildEntity* boost : turns()) boost->isTapToBuildGenericBoostVisible(boost == chosen);
    }

private:
    const std::vector<TapToBuildEntity*>& turns() const {
        return *mode().tapToBuildGenericBoostVisibilityOrder().Value;
    }

    const TapToBuildEntity* whoseTurnItIs() const {
        const int secondsOfTurn = Configs::TapToBuildGenericBoosters->ButtonVisibilitySeconds;
        // With turns of 30 seconds, second 95 falls in turn 3, which in a list of three is entry 0
        // again. A length of zero or less would break the division, so the search then starts from
        // the first entry.
        const auto first = std::size_t(secondsOfTurn > 0 ? TotalSeconds() / secondsOfTurn : 0);
        for (std::size_t i = 0; i < turns().size(); ++i) {
            // The remainder is taken inside the loop, which an empty list never enters, so there
            // is no division by zero.
            const TapToBuildEntity* boost = turns()[(first + i) % turns().size()];
            if (boostConfigOf(*boost).Available()) return boost;
        }
        // With nobody chosen, the caller clears the flag on every boost.
        return nullptr;
    }

    std::int64_t seenSecond_ = -1;
};

struct OfferSystem final : IInitializeSystem, IExecuteSystem, ITearDownSystem {
    void Initialize() override {
        for (TapToBuildEntity& boost : mode().GetEntities(M::TapToBuildGenericBoostConfig())) {
            const Collector::Watched trigger{&mode().GetGroup(boostConfigOf(boost).OfferTriggerMatcher()),
                                             GroupEvent::Added};
            // Each boost collects its own trigger events, since the matcher comes from its config.
            // The count starts at zero with each initialization and isn't stored.
            boost.AddTapToBuildGenericBoostOfferTriggerCollector(
                std::make_shared<Collector>(std::vector{trigger}));
            boost.AddTapToBuildGenericBoostOfferTriggerCount(0);
        }
        if (mode().isTapToBuildUsingOskCurrency())
            Wallet::Instance().OnBalanceChanged += {this, &OfferSystem::OnWalletChanged};
    }

    void TearDown() override {
        // An active collector stays subscribed to its group, so each must be switched off when the
        // mode ends.
        for (const TapToBuildEntity& boost :
             mode().GetEntities(M::TapToBuildGenericBoostOfferTriggerCollector()))
            boost.tapToBuildGenericBoostOfferTriggerCollector().Value->Deactivate();
        Wallet::Instance().OnBalanceChanged -= {this, &OfferSystem::OnWalletChanged};
    }

    void Execute() override {
        if (TapToBuildEntity* boost = visibleBoost()) {
            // Taken before the early return so that events under an open popup or on an event
            // board are used up and not counted later. A wallet change is treated differently: its
            // flag survives that return and can count once the way is clear.
            const bool isTriggered = takeTrigger(*boost);
            if (ModalService::Instance().HasAnyModalUi() || isOnEventBoard()) return;
            if (isTriggered || (hasWalletChanged_ && boostConfigOf(*boost).TriggerOnCurrencyChange))
                count(*boost);
        }
        hasWalletChanged_ = false;
    }

private:
    void OnWalletChanged(const std::string&, std::int32_t) { hasWalletChanged_ = true; }

    static bool takeTrigger(const TapToBuildEntity& boost) {
        Collector& collector = *boost.tapToBuildGenericBoostOfferTriggerCollector().Value;
        // However many events were collected, they make a single trigger. Those gathered while
        // another boost was visible wait in the collector until this one's turn.
        const bool isTriggered = std::ranges::any_of(collector.collectedEntities(), [&](const Entity* each) {
            return boostConfigOf(boost).OfferTriggerFilter(static_cast<const TapToBuildEntity&>(*each));
        });
        // Clears the events that the filter rejected too, or they would be tested again at every
        // step.
        collector.ClearCollectedEntities();
        return isTriggered;
    }

    static bool offersItself(const TapToBuildEntity& boost) {
        // One running boost of any sort, including those for idle speed and workers, holds back
        // offers of all the others.
        const bool isAnyRunning = isAnyGenericBoostRunning() || mode().hasActivateIdleSpeedBoost() ||
                                  mode().hasActivateWorkersBoost();
        return !isAnyRunning && !isOnEventBoard() && boostConfigOf(boost).Available();
    }

    void count(TapToBuildEntity& boost) {
        const IGenericBoostConfig& config = boostConfigOf(boost);
        const int triggers = boost.tapToBuildGenericBoostOfferTriggerCount().Value + 1;
        // The first offer has its own threshold. With an initial threshold of 3, the third trigger
        // makes the offer and resets the count; from then on TriggerCountForOffer applies.
        const int needed = boost.isTapToBuildGenericBoostOfferSeen() ? config.TriggerCountForOffer
                                                                     : config.TriggerCountForOfferInitial;
        const bool offers = triggers >= needed && offersItself(boost);
        // A count that is reached while offers are held back isn't lost. It keeps growing, and the
        // first trigger after the obstacle has gone makes the offer.
        boost.ReplaceTapToBuildGenericBoostOfferTriggerCount(offers ? 0 : triggers);
        if (!offers) return;
        boost.isTapToBuildGenericBoostOfferSeen(true);
        // The window may open later, when another boost runs or this one is no longer available,
        // so the condition is tested again. An offer dropped at that point has already reset the
        // count and needs a full set of new triggers.
        announcements().window([&boost] {
            if (offersItself(boost)) OfferBooster(boost);
        });
    }

    bool hasWalletChanged_ = false;
};

}  // namespace

}  // namespace GenericBoost

template <class Kind>
static void offerOfKind() {
    for (TapToBuildEntity& boost : mode().GetEntities(M::TapToBuildGenericBoostConfig())) {
        // Stops at the first boost of the kind. It skips availability and counts, so a cheat can
        // open the popup at any time.
        if (dynamic_cast<const Kind*>(&boostConfigOf(boost))) return OfferBooster(boost);
    }
}

GenericBoostFeature::GenericBoostFeature() {
    Add<GenericBoost::InitializeSystem>();
    Add<GenericBoost::ActivateSystem>();
    Add<GenericBoost::EndSystem>();
    Add<GenericBoost::VisibilitySystem>();
    Add<GenericBoost::OfferSystem>();
    addCheat("Boosts", "OfferCoinBooster", offerOfKind<CoinBooster>);
    addCheat("Boosts", "OfferXpBooster", offerOfKind<XpMultiplierChanceBooster>);
    addCheat("Boosts", "OfferResourceBooster", offerOfKind<BetterResourceSpawnChanceBooster>);
}

bool GenericBoostButtonView::isShown() const { return visibleBoost(); }
// Dereferences the visible boost without a check and so may only run while isShown() is true.
void GenericBoostButtonView::refresh() { Icon->sprite(boostConfigOf(*visibleBoost()).Icon); }

void GenericBoostButtonView::OnClick() {
    if (TapToBuildEntity* boost = visibleBoost()) OfferBooster(*boost);
}

void GenericBoostOfferPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    TimedBoostPopupView::Link(contexts, entity);
    TitleLabel->SetLocalizedText(config().TitleLoca);
    DescriptionLabel->SetStaticText(config().GetDescription());
    Banner->sprite(config().OfferPopupBanner);
    // A boost without a duration works at once, so the label gets no text about time.
    if (const int seconds = config().DurationSeconds; seconds > 0)
        ExplanationLabel->Text(
            Localization::TapToBuildGenericBoosterOfferPopupDurationDescription(ToPrettyLongTimer(seconds)));
}

RunningBoost GenericBoostOfferPopupView::running() const { return timeOf(boost()); }

std::function<void()> GenericBoostOfferPopupView::reward() const {
    // Captures a handle to the boost and nothing of the popup, so the function can run after the
    // popup has closed. If the entity has gone by then, nothing happens.
    return [bought = EntityHandle(boost())] {
        if (!bought) return;
        // The flag is what ActivateSystem reacts to; the time and the reward are dealt with there.
        bought->isTapToBuildGenericBoostActivate(true);
        if (boostConfigOf(*bought).ShowUiEffectOnActivation) requestUiEffect(UiEffectType::BoostActive);
    };
}

}  // namespace TapToBuild
