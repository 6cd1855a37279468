/*
 * Shows the elements of a town, sells their upgrades and guides the first purchase. A click on a
 * button goes through TryToUpgrade to the city service; the element hears of its new level as a
 * listener and cross-fades its stages, while the button redraws its price and pips. The level
 * lives in the game's entities, and views read it from there. A view is started either with
 * beginBuilding, which subscribes to changes, or with showFinished, which shows the end state. The
 * tutorial listens to the same level changes and ends at the first upgrade.
 */
#include "features/meta/city/city_elements.h"

#include "components/game.h"
#include "features/economy/coins/currency.h"
#include "features/economy/store/store.h"
#include "features/meta/city/city_config.h"
#include "features/meta/city/city_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/helpers/random_service.h"
#include "framework/saving/wallet.h"
#include "framework/text/localization.h"
#include "ui/modal/opening_views.h"

using City = CityBuildingService;

static constexpr float FadeSeconds = 0.5f;

// Null for a level outside the list, so callers may pass level - 1 at level 0, or -1 for an
// element without stages.
static SceneObject* stageAt(const GenericCityElement::Objects& stages, std::int32_t level) {
    return level >= 0 && level < std::ssize(stages) ? stages[std::size_t(level)].get() : nullptr;
}

// The flag is raised anew, so that a town that was stored with all its stages is noticed as finished.
void GenericCityElement::beginBuilding() {
    GameEntity& entity = City::element(ElementIndex);
    entity.isCityElementMaxLevel(false);
    entity.isCityElementMaxLevel(IsMaxLevel());
    entity.AddCityElementLevelListener(*this);
    // Tells whenDestroyed that there is a listener to remove; an element that was only shown as
    // finished never added one.
    isListening_ = true;
    showStage(Level());
}

void GenericCityElement::showFinished() {
    // The longer list decides: with 4 stages and 2 extra ones, level 3 is shown.
    showStage(std::int32_t(std::max(Stages.size(), ExtraStages.size())) - 1);
}

void GenericCityElement::whenDestroyed() {
    // The entity is looked up again because it may be gone before the view is.
    GameEntity* entity = isListening_ ? GetEntityWithCityElement(game(), ElementIndex) : nullptr;
    if (entity && entity->hasCityElementLevelListener()) entity->RemoveCityElementLevelListener(*this);
}

std::int32_t GenericCityElement::Level() const {
    const GameEntity* entity = GetEntityWithCityElement(game(), ElementIndex);
    // An element without an entity counts as not built yet.
    return entity ? entity->cityElementLevel().Value : 0;
}

// An upgrade that comes while the last one still fades is shown at once.
void GenericCityElement::OnCityElementLevel(GameEntity&, std::int32_t level) {
    if (level == shownLevel_) return;
    // Must be read before the next line completes the fades, after which none would be active.
    const bool isFading = std::ranges::any_of(fades_, &Tween::isActive);
    // Completing comes before showStage because a finished fade hides its old stage and brings the
    // new one to full alpha. With 1 to 2 still fading when 3 arrives, stage 1 is hidden first and
    // then only stage 3 is switched on.
    for (Tween& fade : std::exchange(fades_, {})) fade.complete();
    showStage(level);
    if (isFading) return;
    AnimateStage(Stages, level);
    AnimateStage(ExtraStages, level);
}

void GenericCityElement::showStage(std::int32_t level) {
    shownLevel_ = level;
    for (const Objects* stages : {&Stages, &ExtraStages}) {
        for (const Ref<SceneObject>& stage : *stages) {
            // An entry may be null; that level then simply shows nothing from this list.
            if (stage) stage->active(stage.get() == stageAt(*stages, level));
        }
    }
}

void GenericCityElement::AnimateStage(const Objects& stages, std::int32_t level) {
    const auto pictureAt = [&](std::int32_t at) {
        const SceneObject* stage = stageAt(stages, at);
        return stage ? stage->get<Picture>() : nullptr;
    };
    if (Picture* old = pictureAt(level - 1)) {
        // showStage has just hidden the previous stage, so it is switched on again for its fade
        // and off at the end. It is taken from level - 1, which assumes upgrades go one step at a
        // time.
        old->object().active(true);
        fades_.push_back(
            Tween::fade(*old, 0, FadeSeconds).whenCompleted([old] { old->object().active(false); }));
    }
    if (Picture* fresh = pictureAt(level)) fades_.push_back(Tween::fade(*fresh, 1, FadeSeconds).from(0.0));
}

// --- the button ---

void GenericCityButton::beginBuilding() {
    Button->AddClickListener({this, &GenericCityButton::TryToUpgrade});
    Wallet::Instance().OnBalanceChanged += {this, &GenericCityButton::OnBalanceChanged};
    CheckButtonState(false);
}

void GenericCityButton::freeze() {
    Button->IsInteractable = false;
    // From here on a change of coins no longer reaches CheckButtonState. Otherwise that could make
    // a button visible again that showFinished has hidden, as it sets the alpha at the highest
    // level.
    Wallet::Instance().OnBalanceChanged -= {this, &GenericCityButton::OnBalanceChanged};
}

void GenericCityButton::showFinished() {
    freeze();
    CanvasGroup->alpha(0);
}

void GenericCityButton::whenEnabled() {
    // The old bounce ends before the scale is zeroed, or it would overwrite it. The random delay
    // of up to 0.2 seconds keeps the buttons from popping up all at once.
    bounce_.kill();
    object().localScale({});
    bounce_ = Tween::scale(*this, restingScale_, 0.5f)
                  .ease(Ease::OutBounce)
                  .delay(RandomService::Game.real(0, 0.2f));
}

void GenericCityButton::whenDestroyed() {
    Wallet::Instance().OnBalanceChanged -= {this, &GenericCityButton::OnBalanceChanged};
}

void GenericCityButton::OnBalanceChanged(const std::string& currency, std::int32_t) {
    // The amount isn't needed, since CheckButtonState reads the balance itself.
    if (currency == CurrencyService::GoldCurrencyId) CheckButtonState(false);
}

static void offerCoins() {
    if (Configs::Coilvane->StoreEnabled)
        OpenStore();
    else
        CreateGamePopup(game(), "CityBuildingNoMoney", true);
}

void GenericCityButton::TryToUpgrade(UiButtonBase&) {
    const bool isFirst = !game().isCityTutorialCompleted();
    // While the tutorial has a target, other buttons ignore clicks. Without a target any button
    // works.
    if (isFirst && game().hasCityTutorialTarget() && game().cityTutorialTarget().Value.get() != this) return;
    const std::optional<std::int32_t> cost = City::costOf(Target->ElementIndex, Target->Level());
    if (!cost) return;
    // Checked before the upgrade is tried, so that a shortage leads to an offer. A balance equal
    // to the price is enough.
    if (CurrencyService::GetGoldCurrencyBalance() < *cost) return offerCoins();
    if (isFirst) CityTrackingExtension::TrackCityStarted(City::GetNormalizedCityIndex());
    if (!City::TryToUpgradeCityElement(Target->ElementIndex)) return;
    if (UpgradeParticles) UpgradeParticles->play();
    CheckButtonState(true);
}

void GenericCityButton::CheckButtonState(bool animate) {
    showPips(animate);
    const std::optional<std::int32_t> cost = City::costOf(Target->ElementIndex, Target->Level());
    Coin->active(cost.has_value());
    if (cost) {
        const bool isAffordable = *cost <= CurrencyService::GetGoldCurrencyBalance();
        // Whoever builds in haste doesn't ask for more coins.
        Button->Stakes = isAffordable ? Stake::Coins : Stake::Much;
        // A button that is too dear stays clickable, because the click is what brings up the offer
        // of coins.
        return wear(isAffordable ? Affordable : TooDear, Localization::CityBuildingButtonCost(toText(*cost)));
    }
    Button->IsInteractable = false;
    wear(Finished, "MAX");
    const float alpha = Configs::CityBuilding->CityMaxButtonAlpha;
    // A fade may still be waiting out its one-second delay; left running, it would go on changing
    // an alpha that is set directly below.
    fade_.kill();
    if (animate)
        fade_ = Tween::fade(CanvasGroup, alpha, 2).delay(1);
    else
        CanvasGroup->alpha(alpha);
}

void GenericCityButton::showPips(bool animate) {
    constexpr Color Lit{1, 1, 1, 1}, Dark{0, 0, 0, 0.8f};
    for (std::int32_t i = 0; i < std::ssize(LevelIcons); ++i) {
        UiImage& pip = *LevelIcons[std::size_t(i)];
        const Color color = i < Target->Level() ? Lit : Dark;
        // Lit and dark differ by 0.2 in alpha, so a gap of up to 0.1 means the pip is already
        // right. On reaching level 2 of 3, the first pip stays at 1, the second goes from 0.8 to 1
        // with animation, and the third stays at 0.8.
        if (!animate || std::abs(pip.alpha() - color.a) <= 0.1f) {
            pip.color(color);
            continue;
        }
        Tween::completeAll(pip.object());
        Tween::color(pip, color, 0.5f).ease(UpgradeAnimationColorCurve);
        Tween::punchScale(pip, One * 0.5f, 1);
        // Completed first, so that the punch starts from the full scale and not from the middle of
        // an earlier bounce.
        bounce_.complete();
        bounce_ = Tween::punchScale(*this, One * 0.3f, 0.3f, 0, 0.5f).ease(Ease::InOutCirc);
    }
}

void GenericCityButton::wear(const Look& look, std::string text) {
    Button->Image->sprite(look.Face);
    Button->Label->Label->style(look.Text);
    Button->Label->SetStaticText(std::move(text));
}

// --- the tutorial ---

void CityBuildingTutorial::begin() {
    // Both listeners sit on one entity of their own and hear the changes of all elements, not just
    // of the target.
    GameEntity& listener = listener_.create(game());
    listener.AddAnyCityElementLevelListener(*this);
    listener.AddAnyCityViewModeListener(*this);
    // From now on TryToUpgrade accepts only this button, until the target is removed after the
    // first upgrade.
    game().ReplaceCityTutorialTarget(TargetElement);
    Pointer->anchoredPosition(TargetElement->rect().anchoredPosition());
    fadeIn_ = Tween::fade(CanvasGroup, 1, FadeSeconds).from(0.0);
}

void CityBuildingTutorial::OnAnyCityElementLevel(GameEntity&, std::int32_t level) {
    // Level 0 is no upgrade, and later upgrades find the tutorial already completed.
    if (level <= 0 || game().isCityTutorialCompleted()) return;
    game().isCityTutorialCompleted(true);
    game().shouldSaveCity(true);
    game().RemoveCityTutorialTarget();
    // Otherwise the fade-in could still run against the fade-out below, after which the tutorial
    // destroys itself.
    fadeIn_.kill();
    Tween::fade(CanvasGroup, 0, FadeSeconds).whenCompleted([this] { object().destroy(); });
}

// The town can't be left before the first upgrade, so the gift comes again whenever the coins are short.
void CityBuildingTutorial::OnAnyCityViewMode(GameEntity&, CityViewMode mode, std::int32_t) {
    if (game().isCityTutorialCompleted() || mode != CityViewMode::Build) return;
    // The price of the target's first step; without one the gift is 0.
    const std::int32_t cost = City::costOf(TargetElement->Target->ElementIndex, 0).value_or(0);
    // The first gift comes whatever the balance is; later ones only if it is below the price. The
    // full price is added, not the difference: 40 coins and a price of 100 make 140.
    if (game().isCityTutorialGoldAwarded() && CurrencyService::GetGoldCurrencyBalance() >= cost) return;
    CurrencyService::AddGoldCurrency(cost);
    game().isCityTutorialGoldAwarded(true);
    game().shouldSaveCity(true);
}

void CityHandTutorialAnimation::whenStarted() {
    // The scale set in the scene is kept as the base, so the hand swells to one and a half times
    // its own size. A round lasts TutorialTime plus 0.25 seconds plus TutorialPause.
    const Vector3 rest = Hand->object().localScale();
    TweenSequence(this)
        .append(Tween::scale(Hand, rest * 1.5f, TutorialTime / 2))
        .interval(0.25f)
        .append(Tween::scale(Hand, rest, TutorialTime / 2))
        .interval(TutorialPause)
        .loops();
}
