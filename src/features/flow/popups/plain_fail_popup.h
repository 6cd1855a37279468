// The popups of a lost level where neither moves nor time are counted: begin anew, or go on for a video or
// for coins.
#pragma once

#include "features/flow/popups/choice_popup.h"

// Where a snake has died, a video brings it back.
class LevelFailPopupView : public ChoicePopupView {
public:
    Ref<UiLabel> Title;
    Ref<UiButtonBase> ContinueButton;  // gives up
    Ref<SceneObject> Offers;           // all that sells a way to go on
    Ref<UiButton> RvButton;
    FIELDS(ChoicePopupView, Title, ContinueButton, Offers, RvButton)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    // Under these names it asks for advertisements and reports coins.
    struct Places {
        const char *giveUp, *video, *spending;
    };
    virtual Places places() const { return {"level_fail", "level_fail_revive", "revive"}; }
    virtual bool hasOffer() const;
    virtual void grantForVideo();
    void goOn();

private:
    void giveUp();
};

// Sells the same for coins as well, which cost more each time.
class PaidLevelFailPopupView : public LevelFailPopupView {
public:
    Ref<UiButton> CoinsButton;
    Ref<TextBox> CoinsLabel;
    FIELDS(LevelFailPopupView, CoinsButton, CoinsLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    virtual void grant(std::int32_t amount) = 0;
    virtual std::string nameOf(std::int32_t amount) const = 0;

private:
    void grantForVideo() final;
    void sell(std::int32_t amount);
};

class CoilvaneLevelFailPopupView final : public PaidLevelFailPopupView {
public:
    FIELDS(PaidLevelFailPopupView)

protected:
    void grant(std::int32_t) override;
    std::string nameOf(std::int32_t) const override;
};

class LevelFailMovesPopupView final : public PaidLevelFailPopupView {
public:
    FIELDS(PaidLevelFailPopupView)
    void Link(Contexts& contexts, GameEntity& entity) override;

protected:
    Places places() const override { return {"level_fail_moves", "level_fail_add_moves", "add_moves"}; }
    bool hasOffer() const override;
    void grant(std::int32_t moves) override;
    std::string nameOf(std::int32_t moves) const override;
};

class LevelFailLivesPopupView final : public PaidLevelFailPopupView {
public:
    FIELDS(PaidLevelFailPopupView)
    void Link(Contexts& contexts, GameEntity& entity) override;

protected:
    Places places() const override { return {"level_fail_lives", "level_fail_add_lives", "lives"}; }
    bool hasOffer() const override;
    void grant(std::int32_t lives) override;
    std::string nameOf(std::int32_t lives) const override;
};
