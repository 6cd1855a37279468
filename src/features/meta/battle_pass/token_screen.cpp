/*
 * Plays token awards on a bar, one step after another. The listener puts the steps of an award
 * into `pending_` and starts `AwardTokens`, unless that routine is already running and will take
 * them from the queue. For each step `play` resets the bar, sends out particles, for which the bar
 * registered targets when it was enabled, and counts the number up.
 */
#include "features/meta/battle_pass/token_screen.h"

#include "components/game.h"
#include "features/economy/coins/currency.h"
#include "framework/text/localization.h"

void BattlePassTokenUiView::whenEnabled() {
    // Holds the icon and not its present position, so each call finds the place where it is by
    // then. Without an icon it gives the zero vector.
    const auto place = [icon = Icon] { return icon ? icon->object().position().xy() : Vector2{}; };
    for (const BattlePassEntity& pass : BattlePassService::GetAllBattlePasses()) {
        GameEntity& target = targets_.emplace_back().create(game());
        target.AddTargetFlyingParticles(pass.battlePassFlyingParticleType().Value, place);
    }
}

void BattlePassTokenUiView::whenDisabled() {
    targets_.clear();
    counting_.kill();
    pulse_.kill();
}

void BattlePassTokenUiView::SetCurrentToken(std::int32_t tokens) {
    shown_ = tokens;
    MoneyText->text(toText(tokens));
}

Tween BattlePassTokenUiView::Pop() {
    pop_.kill();
    return pop_ = DOScale(*this, PopTweenConfiguration);
}

// A single token arrives sooner than the last of many.
Tween BattlePassTokenUiView::UpdateAmount(std::int32_t from, std::int32_t to, std::string level) {
    const PrefabCurrencyConfig& flight = *Configs::Currency;
    const float seconds = to - from == 1 ? flight.FlyingMoneyDelay * 1.5f : flight.FlyingMoneyDuration;
    const auto count = [this](double tokens) {
        // The tween passes fractions, but only a new whole number counts: on the way from 3 to 5,
        // a value of 3.4 is still 3 and does nothing, while 4.2 shows 4 and pulses once.
        if (std::int32_t(tokens) == shown_) return;
        SetCurrentToken(std::int32_t(tokens));
        pulse_.kill();
        pulse_ =
            TweenSequence(this).append(Tween::scale(Icon, 1.1f, 0.2f)).append(Tween::scale(Icon, 1, 0.1f));
    };
    // The old count stops before the number is set back, or it could write over it. Setting it
    // also puts `shown_` at `from`, so the first frames don't pulse.
    counting_.kill();
    SetCurrentToken(from);
    counting_ = Tween::value<double>(this, from, to, seconds, count);
    return counting_.whenCompleted([this, level = std::move(level)] { SetCurrentLevel(level); });
}

void BattlePassTokenScreenView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    listener_.create(battlePass()).AddAnyBattlePassTokensAwardedListener(*this);
    Bar->object().active(false);
}

void BattlePassTokenScreenView::Unlink() {
    ZunderView::Unlink();
    listener_.destroy();
}

void BattlePassTokenScreenView::OnAnyBattlePassTokensAwarded(
    BattlePassEntity& award, const std::shared_ptr<BattlePassAwardSteps>& steps, std::int32_t tokens) {
    if (steps->empty()) return;
    pass_ = &passOf(award);
    pending_.insert(pending_.end(), steps->begin(), steps->end());
    if (!playing_) playing_ = start(AwardTokens(tokens));
}

// Awards join at any point: in their turn while others play, at once while the bar lingers, and with a new
// entrance while it fades.
Routine BattlePassTokenScreenView::AwardTokens(std::int32_t tokens) {
    mostParticles_ = tokens;
    while (!pending_.empty()) {
        object().makeLastSibling();
        CanvasGroup->alpha(0);
        prepare(pending_.front());
        co_await Tween::fade(CanvasGroup, 1, FadeDuration);
        while (!pending_.empty()) {
            co_await play(pending_.front());
            // Removed before the wait, whose condition would otherwise hold at once.
            pending_.pop_front();
            co_await Wait::until([&] { return !pending_.empty(); }, TimeActive);
        }
        co_await Tween::fade(CanvasGroup, 0, FadeDuration);
        Bar->object().active(false);
    }
}

void BattlePassTokenScreenView::prepare(const BattlePassTokenAwardLevelStep& step) {
    Bar->Icon->sprite(themeOf(*pass_).ThemeCurrencySprite);
    Bar->SetCurrentLevel(toText(step.BeforeAwardLevel));
    Bar->SetCurrentToken(step.StartTokenAmount);
    Bar->object().active(true);
}

Routine BattlePassTokenScreenView::play(BattlePassTokenAwardLevelStep step) {
    prepare(step);
    const Tween pop = Bar->Pop();
    const std::int32_t gain = step.EndTokenAmount - step.StartTokenAmount;
    if (gain >= 1) {
        game().CreateEntity().AddStartFlyingParticles(pass_->battlePassFlyingParticleType().Value,
                                                      screenSize() / 2, std::min(mostParticles_, gain));
        // Leaves the rest to the next steps: with 12 tokens and gains of 8 and 4, the first step
        // sends 8 particles and the second 4.
        if (mostParticles_ > gain) mostParticles_ -= gain;
    }
    const bool isTop = step.AfterAwardLevel >= step.MaxLevel;
    const Tween counting =
        Bar->UpdateAmount(step.StartTokenAmount, step.EndTokenAmount,
                          isTop ? Localization::find(MaxLevelText) : toText(step.AfterAwardLevel));
    // Both tweens already run, so waiting for them in turn takes only as long as the longer one.
    co_await counting;
    co_await pop;
}
