/*
 * Shows balances on labels and animates their changes. News of a balance goes through follow,
 * which counts at once or leaves a gain to the animation event; that event sends icons off and
 * starts the count when the first is due. The number on the label is kept in shown_, so a count
 * begins at what the player sees and ends at the balance read at that moment. Icons return to a
 * pool after their flight and are used again.
 */
#include "taptobuild/currency/counters.h"

#include "engine/canvas/picture.h"
#include "engine/scene/template.h"
#include "framework/helpers/numbers.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/scene_helpers.h"
#include "framework/saving/wallet.h"
#include "framework/text/localization.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/shell/amounts.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

static constexpr float CountSeconds = 0.5f;

// An amount of 45 with a divider of 10 gives 4.5, rounded up to 5 icons; 1000 would give 100 and
// is cut to MaxAmount, 20 by default. A divider of 0 or less gives one icon. The cut is made
// before the cast to int, so a large quotient can't overflow it.
void FlyingCurrencyView::Play(Vector2 from, const BigInteger& amount) {
    const double wanted =
        AmountInstanceDivider > 0 ? std::ceil(AsInt(amount) / double(AmountInstanceDivider)) : 1;
    const int icons = int(std::min(wanted, double(MaxAmount)));
    for (int i = 0; i < icons; ++i) launch(from, SpawnInterval * float(i));
}

// Prefers an icon that has finished its flight; a copy is made just when none is free, so the pool
// grows to the largest number in the air at once.
SceneObject& FlyingCurrencyView::takeIcon() {
    if (freeIcons_.empty()) {
        SceneObject& made = copyOf(*ParticleObject, &object());
        made.name("FlyingIcon");
        return made;
    }
    SceneObject& icon = *freeIcons_.back();
    freeIcons_.pop_back();
    return icon;
}

// A cubic curve whose two inner points are one.
static Vector2 pointOfFlight(Vector2 start, Vector2 control, Vector2 end, float part) {
    // With both inner points equal, their weights add up to 3 * rest * part. Halfway the three
    // weights are 0.125, 0.75 and 0.125, which still sum to 1.
    const float rest = 1 - part;
    return start * (rest * rest * rest) + control * (3 * rest * part) + end * (part * part * part);
}

void FlyingCurrencyView::launch(Vector2 from, float delay) {
    Random& random = RandomService::View;
    // The drawn number is a divisor, so a larger one means a shorter way: on a width of 1080, the
    // range 8 to 30 gives 135 down to 36 pixels.
    const auto shareOfWidth = [&](Vector2 range) { return screenSize().x / random.real(range.x, range.y); };
    const Vector2 start = from + Vector2{0, shareOfWidth(SpawnYOffset)};
    // For a flight of 400 pixels and a CurveDistance of 0.5, the control point lies up to 200
    // pixels from the start on each axis.
    const Vector2 swerve = Vector2{1, 1} * length(object().position().xy() - start) * CurveDistance;
    const Vector2 control = randomBetween(random, start - swerve, start + swerve);
    const float sideways = shareOfWidth(SpawnXDistance) * float(randomSign(random));
    const float height = shareOfWidth(SpawnYDistance);

    const Ref<SceneObject> icon = &takeIcon();
    const auto hop = [=](float part) {
        // The absolute sine over a full turn makes two hops, and the last factor lowers the
        // second: the peaks are near 0.75 and 0.25 of the height. It ends at 0, just where fly
        // begins.
        const float bounce = std::abs(std::sin(part * 360 * DegreesToRadians)) * (1 - part);
        icon->position(start + Vector2{part * sideways, bounce * height});
    };
    const auto fly = [=, this](float part) {
        // The goal is read at each step, so the icon still arrives if the counter moves meanwhile.
        icon->position(pointOfFlight(start + Vector2{sideways, 0}, control, object().position().xy(), part));
    };
    TweenSequence(this)
        .interval(delay)
        .call([=] {
            icon->active(true);
            // A reused icon still stands where its last flight ended; this puts it back at the
            // start.
            hop(0);
        })
        .append(Tween::value<float>(this, 0, 1, SpawnDuration, hop).ease(Ease::Linear))
        .interval(Delay)
        .append(Tween::value<float>(this, 0, 1, Duration, fly).ease(Ease::InQuad))
        .call([=, this] {
            icon->active(false);
            // Done last, since an icon given back earlier could be taken for a second flight while
            // this one still moves it.
            freeIcons_.push_back(icon);
        });
}

void CurrencyView::whenCreated() {
    if (!Button) return;
    Button->AddClickListener([this](UiButtonBase&) {
        if (isModeRunning()) OnClick();
    });
}

void CurrencyView::whenEnabled() {
    if (!isModeRunning()) return;
    listener_.create(mode()).AddAnyCurrencyListener(*this);
    listener_->AddAnyCurrencyAnimationListener(*this);
    // Changes made while the view was disabled weren't heard, so the label jumps to the balance
    // without counting.
    SetLabel(GetCurrency(Type()));
}

void CurrencyView::whenDisabled() {
    listener_.destroy();
    count_.kill();
}

void CurrencyView::OnAnyCurrency(TapToBuildEntity&, TapToBuildCurrencyType type, const BigInteger&) {
    // The balance is asked for instead of taken from the event, because shared coins are kept in
    // the wallet.
    if (type == Type()) follow(GetCurrency(type));
}

// With 100 shown, a balance of 80 is counted down at once, while 120 waits for the icons if there
// are any. A count already under way is started anew, as its target is out of date.
void CurrencyView::follow(const BigInteger& balance) {
    if (!FlyingCurrency || shown_ > balance || count_) countToBalance();
}

void CurrencyView::OnAnyCurrencyAnimation(TapToBuildEntity&, TapToBuildCurrencyType type,
                                          const BigInteger& amount, const Vector3& source, bool animate) {
    if (type != Type()) return;
    if (!animate) return countToBalance();
    playSound(GetCurrencyConfig(type).GainAudio);
    if (!FlyingCurrency) return;
    // A counter that has appeared since the gain shows it already, and would have nothing to count.
    const BigInteger balance = GetCurrency(type);
    // With 120 shown and a gain of 20, the label goes back to 100, so that the icons have
    // something to count up.
    if (!count_ && shown_ == balance) SetLabel(std::max(balance - amount, BigInteger(0)));
    FlyingCurrency->Play(source.xy(), amount);
    punch_.complete();
    // The delay is 1 + 0.5 + 1.5 = 3 seconds by default. It leaves out SpawnInterval, so the count
    // starts as the first icon lands, while later ones may still be flying.
    punch_ = Tween::punchScale(Label, One * 0.3f, 0.3f)
                 .delay(FlyingCurrency->secondsToArrive())
                 .whenCompleted([this] { countToBalance(); });
}

void CurrencyView::countToBalance() {
    // A delayed punch can end after the view or the mode has stopped.
    if (!isModeRunning() || !isRunning()) return;
    // Comes before shown_ is read, so that the new count starts from the old one's target and not
    // from a number midway.
    count_.complete();
    const BigInteger from = shown_, to = GetCurrency(Type());
    if (from == to) return;
    count_ = Tween::value<double>(this, 0, 1, CountSeconds,
                                  [=, this](double part) { SetLabel(from + Multiply(to - from, part)); })
                 .ease(Ease::OutCirc)
                 .whenCompleted([=, this] { SetLabel(to); });
}

void CurrencyView::SetLabel(const BigInteger& value) {
    shown_ = value;
    Label->Text(textOf(value));
}

std::string CurrencyView::textOf(const BigInteger& value) const { return ToAA(value, 1); }
void CurrencyView::OnClick() { openStore(StoreUiTab::Offers); }

void SoftCurrencyView::whenEnabled() {
    CurrencyView::whenEnabled();
    // Wallet changes don't arrive as currency events of the mode, so shared coins need this second
    // source.
    if (mode().isTapToBuildUsingOskCurrency())
        Wallet::Instance().OnBalanceChanged += {this, &SoftCurrencyView::OnWalletChanged};
}

void SoftCurrencyView::whenDisabled() {
    CurrencyView::whenDisabled();
    Wallet::Instance().OnBalanceChanged -= {this, &SoftCurrencyView::OnWalletChanged};
}

void SoftCurrencyView::OnWalletChanged(const std::string& id, std::int32_t balance) {
    if (id == SharedCoinsId) follow(balance);
}

void TicketCurrencyView::whenCreated() {
    CurrencyView::whenCreated();
    if (!Configs::TapToBuild->TicketFeatureEnabled) object().active(false);
}

std::string StaminaCurrencyView::textOf(const BigInteger& value) const {
    return format("{0}/{1}", ToAA(value, 1), Configs::TapToBuild->MaxStaminaAmount);
}

void StaminaCurrencyView::OnClick() { CreateGamePopup("StaminaRefillPopup"); }

// At the maximum or above, a fixed text replaces the time. Below it the seconds are rounded up, so
// 0.2 still reads as 1; without a timer the old text stays.
void StaminaCurrencyView::eachStep() {
    if (!isModeRunning()) return;
    if (GetCurrency(Type()) >= Configs::TapToBuild->MaxStaminaAmount)
        RefillTimer->Text(Localization::find("TapToBuild.Stamina.Max"));
    else if (mode().hasStaminaTimer())
        RefillTimer->Text(ToLongTimer(CeilToInt(mode().staminaTimer().Value)));
}

void CoinIcon::whenCreated() {
    if (isModeRunning()) get<Picture>()->sprite(GetCurrencyConfig(TapToBuildCurrencyType::SoftCurrency).Icon);
}

void CurrencyWalletView::whenCreated() {
    Button->AddClickListener([](UiButtonBase&) {
        if (isModeRunning()) openStore(StoreUiTab::Offers);
    });
}

}  // namespace TapToBuild
