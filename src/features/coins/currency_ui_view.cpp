/*
 * Shows the gold balance as a number that counts up or down to each new value and fades in while
 * it does. While enabled it listens to the wallet for changes, offers its icon as the target for
 * flying coins and hears when one lands. A change of balance shows the counter and starts the
 * count, and the end of the count sets whether it stays. whenDisabled undoes all this, so the two
 * must come in pairs.
 */
#include "features/coins/currency_ui_view.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/coins/currency.h"
#include "framework/wallet.h"

void CurrencyUiView::whenEnabled() {
    show(CurrencyService::GetGoldCurrencyBalance());
    GameEntity& listener = listener_.create(Contexts::sharedInstance().game);
    listener.AddAnyFlyingParticleEndedListener(*this);
    // The place is read when it is asked for, so it follows an icon that moves. The reference is
    // tested first, because the question may come after the view has gone.
    listener.AddTargetFlyingParticles(
        {"Currency"}, [self = Ref<CurrencyUiView>(this)] { return self ? self->place() : Vector2{}; });
    Wallet::Instance().OnBalanceChanged += {this, &CurrencyUiView::OnBalanceChanged};
}

void CurrencyUiView::whenDisabled() {
    Wallet::Instance().OnBalanceChanged -= {this, &CurrencyUiView::OnBalanceChanged};
    listener_.destroy();
    counting_.kill();
    fading_.kill();
}

Vector2 CurrencyUiView::place() const {
    const Vector3 icon = Icon->object().position();
    return {icon.x, icon.y};
}

void CurrencyUiView::show(std::int32_t value) {
    // This is kept up to date during a count as well, so a change that comes halfway goes on from
    // the number the player sees.
    shown_ = value;
    Amount->text(toText(value, value < 1000 ? "0" : "# ##0"));
}

// Coins on their way tell a gain that the player watches from any other change.
void CurrencyUiView::OnBalanceChanged(const std::string& id, std::int32_t balance) {
    if (id != CurrencyService::GoldCurrencyId) return;
    const PrefabCurrencyConfig& config = *Configs::Currency;
    float duration = 0.5f;
    GameContext& game = Contexts::sharedInstance().game;
    if (game.GetGroup(GameMatcher::StartFlyingParticles()).count() > 0) {
        duration = config.FlyingMoneyDuration;
        // A single coin has a shorter count: with the default times, 1.1 - 2 * 0.4 leaves 0.3
        // seconds. The lower bound matters for configured delays longer than half the flight.
        if (balance == shown_ + 1) duration = std::max(duration - 2 * config.FlyingMoneyDelay, 0.0f);
    }
    Visible(true);
    counting_.kill();
    counting_ = Tween::value<std::int32_t>(this, shown_, balance, duration, [this](std::int32_t value) {
                    show(value);
                }).whenCompleted([this] { Visible(StaysVisibleAfterGain); });
}

void CurrencyUiView::Visible(bool visible) {
    if (isVisible_ == visible) return;
    const PrefabCurrencyConfig& config = *Configs::Currency;
    if (visible)
        Show(0.3f, std::max(config.FlyingMoneyDuration - 2 * config.FlyingMoneyDelay - 0.3f, 0.0f));
    else
        Hide(0.3f, 0.5f);
}

void CurrencyUiView::fade(bool visible, float duration, float delay) {
    // The flag holds the goal and not the present alpha, so Visible does nothing when a fade to
    // the same state is already under way.
    isVisible_ = visible;
    fading_.kill();
    if (!Group) return;
    if (duration + delay > 0)
        fading_ = Tween::fade(*Group, visible, duration).delay(delay);
    else
        Group->alpha(visible);
}

void CurrencyUiView::OnAnyFlyingParticleEnded(GameEntity&) {
    // Coins can land faster than a punch ends. Without the stop and the reset, a new punch would
    // start from a swollen icon, and the icon could stay that way.
    Tween::killAll(Icon->object());
    Icon->object().localScale(One);
    Tween::punchScale(Icon, One * 0.2f, 0.1f);
}
