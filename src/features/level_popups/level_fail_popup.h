// A lost level, and three steps to leave it: the first offers to go on for coins, the second asks whether the
// player really means to give up, the last one begins anew.
//
// Going on costs more each time that it was for the same reason, up to three times as much.
#pragma once

#include "engine/text_box.h"
#include "ui/modal_ui_popup.h"
#include "ui/presentation.h"

enum class LevelFailReason : std::int32_t { OutOfMoves, SnakeTrapped, Timeout };
inline const char* enumNames(LevelFailReason) { return "OutOfMoves, SnakeTrapped, Timeout"; }

struct FailStep : Record {
    std::vector<Ref<SceneObject>> Enabled, Disabled;
    FIELDS(Record, Enabled, Disabled)
};

class CoilvaneLevelFailPopupViewV2 : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiLabel> Title, Description;
    Ref<TextBox> GainLabel, PriceLabel;
    Ref<SceneObject> OutOfMoves, Caught, OutOfTime;  // the picture for each reason
    Ref<UiButtonBase> CloseButton, ReviveButton, TryAgainButton;
    Ref<UiSequentialShowAnimationView> Entrance;
    std::vector<FailStep> Steps;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Show(Completed whenDone = {}) override;
    void AddListeners() override;
    void RemoveListeners() override;

    FIELDS(ModalUiPopup, Title, Description, GainLabel, PriceLabel, OutOfMoves, Caught, OutOfTime,
           CloseButton, ReviveButton, TryAgainButton, Entrance, Steps)

protected:
    virtual std::int32_t GetContinuePrice() const;
    virtual void GrantRetryReward();
    virtual void RestartLevel();

private:
    LevelFailReason reason() const;
    void describe();
    void showStep();
    void OnClose(UiButtonBase& button);
    void OnRevive(UiButtonBase& button);
    void OnTryAgain(UiButtonBase& button);

    LevelFailReason reason_ = LevelFailReason::OutOfMoves;
    std::int32_t price_ = 0;
    std::size_t step_ = 0;
    bool isDone_ = false;  // one way out of it, taken once
};
