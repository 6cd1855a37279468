// The interface around the board: it makes way for screens, popups and whoever else wants the board alone.
//
//     blockGameUi(game(), this);              // away with it, as long as this object wants so
//     blockGameUi(game(), this, false);
//
// It is shown again when nobody blocks it any more. Open screens and popups block it by themselves, unless
// their entity is flagged to be ignored in this. The default blockers concern the parts that belong to
// ordinary levels only.
#pragma once

#include "ui/views/zunder_view.h"

void blockGameUi(GameContext& game, Identity who, bool blocks = true);
void blockDefaultGameUi(GameContext& game, Identity who, bool blocks = true);

class GameUiView : public ZunderView, public IAnyGameUiBlockersListener {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyGameUiBlockers(GameEntity&, const std::shared_ptr<std::unordered_set<Identity>>&) override {
        UpdateVisible();
    }

    FIELDS(ZunderView)

protected:
    virtual bool IsVisible() const;
    virtual void UpdateVisible();
};

class DefaultGameUiView : public GameUiView, public IAnyDefaultGameUiBlockersListener {
public:
    bool IsAffectedByDefaultGameUiBlockers = true;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyDefaultGameUiBlockers(GameEntity&,
                                    const std::shared_ptr<std::unordered_set<Identity>>&) override {
        UpdateVisible();
    }

    FIELDS(GameUiView, IsAffectedByDefaultGameUiBlockers)

protected:
    bool IsVisible() const override;
};
