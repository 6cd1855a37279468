// Builds levels and answers their end.
//
// The rules only say that a level is won or lost. What the player then sees is decided here: the confetti,
// and after a moment the popup that fits the kind of level and the way in which it ended. A level that begins
// in the meantime takes both back.
#pragma once

#include <string>

#include "components/types.h"
#include "engine/scene/delayed_call.h"

class ILevelProvider {
public:
    virtual ~ILevelProvider() = default;
    virtual void Initialize() = 0;
    virtual void CreateLevel() = 0;  // the normal one that is due
    virtual void CleanUp() = 0;
    virtual void OnLevelStart() = 0;
    virtual void OnLevelComplete() = 0;
    virtual void OnLevelFailed() = 0;
};

class CustomLevelProvider : public ILevelProvider {
public:
    CustomLevelProvider();

    void Initialize() override;
    void CreateLevel() override;
    // A level of any kind by the name of its file; the type is set before. False when it can't be played.
    bool CreateLevel(const std::string& name, std::int32_t variant, std::int32_t iteration);
    bool createAsNamed(const std::string& name);  // in that variant, neither turned nor in other colours
    GameEntity& CreateGameEntity();               // one that goes with the level
    void CleanUp() override;
    void OnLevelStart() override;
    void OnLevelComplete() override;
    void OnLevelFailed() override;

    static CustomLevelProvider& current();  // the one that the game has

protected:
    void playConfetti();

    TimerHandle popup_;  // the one that is waiting to open

private:
    void offerSpecialLevel() const;
    void reportQuitOfLastLevel() const;
    void resetTry() const;
    void showLossAtRest();
    std::string popupOfWonLevel() const;
    bool hasBombExploded() const;
    std::string popupOfLostLevel() const;
    void openPopupLater(std::string popup, bool isGood);
    void open(const std::string& popup, bool isGood);
    void cancel();

    TimerHandle confetti_;
};
