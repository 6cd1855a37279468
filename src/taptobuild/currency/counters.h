// The counters of the four balances. A loss is counted down at once; a gain is counted up when its icons have
// flown in.
#pragma once

#include "taptobuild/shell/kinds.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

// Icons that hop out of a point of the screen and then fly to this object.
class FlyingCurrencyView final : public Behaviour {
public:
    Ref<SceneObject> ParticleObject;  // inactive; the icons are its copies
    float CurveDistance = 0.5f;       // how far a flight may swerve, as a share of its length
    float SpawnInterval = 0, SpawnDuration = 1, Delay = 0.5f, Duration = 1.5f;
    float AmountInstanceDivider = 1;  // the amount that one icon stands for
    int MaxAmount = 20;
    // Ranges of what the screen's width is divided by.
    Vector2 SpawnXDistance{8, 30}, SpawnYDistance{10, 20}, SpawnYOffset{30, 100};
    FIELDS(Behaviour, ParticleObject, CurveDistance, Delay, Duration, AmountInstanceDivider, MaxAmount,
           SpawnInterval, SpawnDuration, SpawnXDistance, SpawnYDistance, SpawnYOffset)

    void Play(Vector2 from, const BigInteger& amount);
    float secondsToArrive() const { return SpawnDuration + Delay + Duration; }

private:
    void launch(Vector2 from, float delay);
    SceneObject& takeIcon();

    std::vector<Ref<SceneObject>> freeIcons_;
};

class CurrencyView : public IndependentView,
                     public IAnyCurrencyListener,
                     public IAnyCurrencyAnimationListener {
public:
    Ref<UiLabel> Label;
    RefOrNone<UiButtonBase> Button;
    RefOrNone<FlyingCurrencyView> FlyingCurrency;
    FIELDS(IndependentView, Label, Button, FlyingCurrency)

    void OnAnyCurrency(TapToBuildEntity&, TapToBuildCurrencyType type, const BigInteger& value) override;
    void OnAnyCurrencyAnimation(TapToBuildEntity&, TapToBuildCurrencyType type, const BigInteger& amount,
                                const Vector3& source, bool animate) override;

protected:
    virtual TapToBuildCurrencyType Type() const = 0;
    virtual std::string textOf(const BigInteger& value) const;
    virtual void OnClick();
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override;
    void follow(const BigInteger& balance);

private:
    void SetLabel(const BigInteger& value);
    void countToBalance();

    ListenerEntity<TapToBuildEntity> listener_;
    BigInteger shown_;
    Tween count_, punch_;
};

class SoftCurrencyView final : public CurrencyView {
public:
    FIELDS(CurrencyView)

protected:
    TapToBuildCurrencyType Type() const override { return TapToBuildCurrencyType::SoftCurrency; }
    void whenEnabled() override;
    void whenDisabled() override;

private:
    void OnWalletChanged(const std::string& id, std::int32_t balance);
};

class HardCurrencyView final : public CurrencyView {
public:
    FIELDS(CurrencyView)

protected:
    TapToBuildCurrencyType Type() const override { return TapToBuildCurrencyType::HardCurrency; }
};

class TicketCurrencyView final : public CurrencyView {
public:
    FIELDS(CurrencyView)

protected:
    TapToBuildCurrencyType Type() const override { return TapToBuildCurrencyType::Ticket; }
    void whenCreated() override;
};

class StaminaCurrencyView final : public CurrencyView {
public:
    Ref<UiLabel> RefillTimer;
    FIELDS(CurrencyView, RefillTimer)

protected:
    TapToBuildCurrencyType Type() const override { return TapToBuildCurrencyType::Stamina; }
    std::string textOf(const BigInteger& value) const override;
    void OnClick() override;
    void eachStep() override;
};

// Shows the coins that are in use: the mode's own, or those of the snake game where it shares them.
class CoinIcon final : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    void whenCreated() override;
};

// Any button that leads to the store's offers.
class CurrencyWalletView final : public IndependentView {
public:
    Ref<UiButtonBase> Button;
    FIELDS(IndependentView, Button)

protected:
    void whenCreated() override;
};

}  // namespace TapToBuild
