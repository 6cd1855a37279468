// The bar that pays a reward: as it is, or for a video times the piece on which the player stops its light.
//
// It stands in a popup, which tells it the amount and waits for it:
//
//     InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(*Bar);      in Link
//     Bar->Location = "daily_gift";
//     Bar->CustomEndCurrency(100);
//     Bar->OnSuccess += …;                           the coins are on their way; likewise OnCancel
//     Bar->FadeIn(0.5f);                             when its moment has come; it is unseen until then
//     Bar->Interactable(true);
//     Bar->Close();                                  in OnDestroyed
#pragma once

#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "ui/controls/ui_button.h"
#include "ui/views/zunder_view.h"

class InteractiveCoinMultiplierPiece final : public Behaviour {
public:
    Ref<Picture> Body, Overlay;  // the overlay darkens it while the light is elsewhere
    Ref<Picture> Edge;           // the shadow of a lit neighbour on the left
    Ref<TextBox> Text;
    Ref<SceneObject> Light;  // marks it while it is the lit one
    FIELDS(Behaviour, Body, Overlay, Edge, Text, Light)

    std::int32_t MultiplierValue() const { return std::int32_t(multiplier_); }
    void setMultiplier(float multiplier);
    void SetOverlayActive(bool isActive);
    void Punch(float scale);

private:
    float multiplier_ = 1;
    Tween shade_, punch_;
};

class InteractiveCoinMultiplierView : public ZunderView,
                                      public IInteractiveCoinMultiplierStateListener,
                                      public IAnyCoinMultiplierEnabledListener,
                                      public IAnyCoinMultiplierUpgradedListener {
public:
    static constexpr std::size_t UpgradedPlace = 3;  // the piece that the upgrade gilds

    Ref<UiGroup> Group;
    Ref<SceneObject> Pieces;
    TemplateOf<InteractiveCoinMultiplierPiece> LeftPiece, MiddlePiece, RightPiece;
    std::vector<Color> Colors;
    Ref<Picture> UpgradedPiece;
    Ref<TextBox> UpgradedPieceText;
    Ref<UiButton> RvButton, CancelButton;
    Ref<TextBox> RvButtonCoinLabel, CancelButtonCoinLabel;
    Ref<UiGroup> CancelGroup;
    RefOrNone<TextBox> CancelButtonMultiplierLabel;  // says that the bought multiplier is in the amount

    FIELDS(ZunderView, Group, Pieces, LeftPiece, MiddlePiece, RightPiece, Colors, UpgradedPiece,
           UpgradedPieceText, RvButton, CancelButton, RvButtonCoinLabel, CancelButtonCoinLabel, CancelGroup,
           CancelButtonMultiplierLabel)

    std::string Location, SubLocation;  // for reports
    Event<> OnSuccess, OnCancel;

    // What it shows and pays; below 1, that is what the won level pays.
    void CustomEndCurrency(std::int32_t coins);
    void FadeIn(float duration);
    bool Interactable() const { return Group->interactable(); }
    void Interactable(bool isInteractable);

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void OnInteractiveCoinMultiplierState(GameEntity& entity, std::int32_t index) override;
    void OnAnyCoinMultiplierEnabled(GameEntity&) override { showBoughtMultiplier(); }
    void OnAnyCoinMultiplierUpgraded(GameEntity&) override { showUpgrade(); }

protected:
    // A mode with a currency of its own has its own of these.
    virtual std::int32_t LevelEndCurrency() const;
    virtual void Collect(Vector2 position, std::int32_t amount);
    virtual void Track(std::int32_t amount, const std::string& location);

private:
    void layOutPieces();
    void showAmounts();
    void showBoughtMultiplier();
    void showUpgrade();
    void lightUpgradedPiece(bool isLit);

    std::int32_t amount() const { return customAmount_ >= 1 ? customAmount_ : LevelEndCurrency(); }
    std::size_t litPiece() const;
    void lock(bool isLocked);
    void OnRvButtonClick(UiButtonBase& button);
    void OnRv(bool isWatched);
    void OnCancelButtonClick(UiButtonBase& button);

    std::vector<Ref<InteractiveCoinMultiplierPiece>> pieces_;
    std::int32_t customAmount_ = 0;
    Tween arrival_, video_;
};
