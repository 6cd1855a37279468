/*
 * Shows the gold balance and lets it count up when the wallet announces a change. While enabled,
 * the counter offers its icon as a target for flying coins and listens for their arrival. The
 * number on display is kept apart from the wallet's balance, so each count starts from what the
 * player sees. Fades go through one method, which also remembers whether the counter is meant to
 * be visible.
 */
#include "features/economy/coins/currency_ui_view.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/economy/coins/currency.h"
#include "framework/saving/wallet.h"

// In groups of three: "1 234 567".
static std::string figures(std::int32_t coins) {
    std::string text = toText(coins, "N0");
    std::ranges::replace(text, ',', ' ');
    return text;
}

void CurrencyUiView::whenCreated() { Hide(0, 0); }

void CurrencyUiView::whenEnabled() {
    show(CurrencyService::GetGoldCurrencyBalance());
    GameEntity& listener = listener_.create(game());
    listener.AddAnyFlyingParticleEndedListener(*this);
    // The place is asked for through a callback, so a flight gets the icon's position at that
    // moment; a view that is gone yields a zero point.
    listener.AddTargetFlyingParticles(
        {"Currency"}, [self = Ref<CurrencyUiView>(this)] { return self ? self->place() : Vector2{}; });
    Wallet::Instance().OnBalanceChanged += {this, &CurrencyUiView::OnBalanceChanged};
}

void CurrencyUiView::whenDisabled() {
    Wallet::Instance().OnBalanceChanged -= {this, &CurrencyUiView::OnBalanceChanged};
    listener_.destroy();
    counting_.kill();
    fading_.complete();  // or it would come back half faded
}

Vector2 CurrencyUiView::place() const {
    const Vector3 icon = Icon->object().position();
    return {icon.x, icon.y};
}

void CurrencyUiView::show(std::int32_t value) {
    shown_ = value;
    Amount->text(figures(value));
}

// A gain that flies is counted while it does; a single coin arrives sooner than the last of many.
float CurrencyUiView::countingTime(std::int32_t balance) const {
    // CollectCurrencySystem creates the flight before it adds the coins, so a flying gain is
    // already in this group.
    if (game().GetGroup(GameMatcher::StartFlyingParticles()).count() == 0) return 0.5f;
    const PrefabCurrencyConfig& config = *Configs::Currency;
    // By the default values a single coin is counted in 1.3 - 2 * 0.45 = 0.4 seconds, a larger
    // gain in 1.3.
    const float sooner = balance - 1 == shown_ ? 2 * config.FlyingMoneyDelay : 0;
    return std::max(config.FlyingMoneyDuration - sooner, 0.0f);
}

void CurrencyUiView::OnBalanceChanged(const std::string& id, std::int32_t balance) {
    if (id != CurrencyService::GoldCurrencyId) return;
    Visible(true);
    // A new gain takes over from a running count: at 110 on the way to 125, a balance of 150 is
    // counted from 110.
    counting_.kill();
    // A double holds every 32-bit balance exactly; a float would skip coins beyond 16777216.
    const auto count = [this](double value) { show(std::int32_t(value)); };
    counting_ = Tween::value<double>(this, shown_, balance, countingTime(balance), count);
    counting_.whenCompleted([this, balance] {
        show(balance);
        Visible(StaysVisibleAfterGain);
    });
}

void CurrencyUiView::Visible(bool visible) {
    if (isVisible_ == visible) return;
    const PrefabCurrencyConfig& config = *Configs::Currency;
    // By default the fade in waits 1.3 - 0.9 - 0.3 = 0.1 seconds.
    if (visible)
        Show(0.3f, std::max(config.FlyingMoneyDuration - 2 * config.FlyingMoneyDelay - 0.3f, 0.0f));
    else
        Hide(0.3f, 0.5f);
}

void CurrencyUiView::fade(bool visible, float duration, float delay) {
    // Set even without a group, so that Visible can tell repeated calls apart.
    isVisible_ = visible;
    fading_.kill();
    if (!Group) return;
    if (duration + delay > 0)
        fading_ = Tween::fade(*Group, visible, duration).delay(delay);
    else
        Group->alpha(visible);
}

void CurrencyUiView::OnAnyFlyingParticleEnded(GameEntity&) {
    // Back to full size first, or coins arriving in quick succession would each punch a scale left
    // over from the last.
    Tween::killAll(Icon->object());
    Icon->object().localScale(One);
    Tween::punchScale(Icon, One * 0.2f, 0.05f);
}
