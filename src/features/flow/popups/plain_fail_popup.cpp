/*
 * Lets the player of a failed level restart it after an advertisement, or go on for a video or
 * coins. LevelFailPopupView holds the common flow, and its goOn clears the end flags and closes
 * the popup before anything is granted. The paid popups send both the video and the coins through
 * sell, and differ in what grant adds, how nameOf words it and when hasOffer is true.
 */
#include "features/flow/popups/plain_fail_popup.h"

#include "components/game.h"
#include "features/flow/level/game_service.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/limits/lives_recovery.h"
#include "features/shared/levels/level_kind.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "features/shared/settings/level_lives_settings.h"
#include "features/shared/settings/level_settings.h"
#include "framework/text/localization.h"

void LevelFailPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    Title->Text(anyOf(Localization::LevelFailTitle()));
    // hasOffer is virtual, so each popup decides here whether its offers are shown at all.
    Offers->active(hasOffer());
}

bool LevelFailPopupView::hasOffer() const { return Configs::Level->AllowRevive && game().hasSnakeDeadLost(); }

void LevelFailPopupView::AddListeners() {
    on(*ContinueButton, [this] { giveUp(); });
    on(*RvButton, [this] { settleForVideo({"level", places().video, ""}, [this] { grantForVideo(); }); });
}

void LevelFailPopupView::giveUp() {
    settle();
    // The give-up is recorded and the level restarted only in the callback, once the advertisement
    // step is over.
    ShowInterstitial(*ContinueButton, {"level", places().giveUp, ""}, whileOpen([this] {
        game().CreateEntity().isGiveUp(true);
        LevelService::StartCurrentLevel();
        Close();
    }));
}

void LevelFailPopupView::grantForVideo() {
    goOn();
    GameService::Revive();
}

void LevelFailPopupView::goOn() {
    settle();
    game().isLevelComplete(false);
    game().isLevelFailed(false);
    Close();
}

// --- for coins ---

void PaidLevelFailPopupView::Link(Contexts& contexts, GameEntity& entity) {
    LevelFailPopupView::Link(contexts, entity);
    // Video and coins have separate amounts, so the two buttons may promise different numbers.
    RvButton->Text(nameOf(LevelService::GetLivesToRecoverWithRv()));
    CoinsButton->object().active(Configs::LevelLives->RecoverLivesForCoinsEnabled);
    CoinsButton->Text(nameOf(LevelService::GetLivesToRecoverWithCoins()));
    // Only for display: RecoverLivesWithCoins is not given this price.
    CoinsLabel->text(toText(LevelService::GetLivesRecoveryCoinCost()));
}

void PaidLevelFailPopupView::AddListeners() {
    LevelFailPopupView::AddListeners();
    on(*CoinsButton, [this] {
        LevelService::RecoverLivesWithCoins([this] { sell(LevelService::GetLivesToRecoverWithCoins()); },
                                            places().spending, LevelKind::Normal);
    });
}

void PaidLevelFailPopupView::grantForVideo() { sell(LevelService::GetLivesToRecoverWithRv()); }

// The popup is already closed when grant runs, so grant must work on the game alone. Both ways of
// paying count as a used revive, unlike the video of the plain LevelFailPopupView.
void PaidLevelFailPopupView::sell(std::int32_t amount) {
    goOn();
    grant(amount);
    game().ReplaceRevivesUsed(game().revivesUsed().Value + 1);
}

// --- what they sell ---

void CoilvaneLevelFailPopupView::grant(std::int32_t) { GameService::Revive(); }
std::string CoilvaneLevelFailPopupView::nameOf(std::int32_t) const { return Localization::LevelRevive(); }

void LevelFailMovesPopupView::Link(Contexts& contexts, GameEntity& entity) {
    PaidLevelFailPopupView::Link(contexts, entity);
    // Replaces the title that the base Link picked, so it has to come after it.
    Title->Text(Localization::LevelFailPopupTitleMoves());
}

bool LevelFailMovesPopupView::hasOffer() const { return movesLeft().has_value(); }

// Adds to what is left: 0 moves and 5 sold make 5. value() throws where no moves are counted, and
// hasOffer hides the offers there.
void LevelFailMovesPopupView::grant(std::int32_t moves) { setMovesLeft(movesLeft().value() + moves); }

std::string LevelFailMovesPopupView::nameOf(std::int32_t moves) const {
    return moves == 1 ? Localization::LevelFailPopupOneMove()
                      : Localization::LevelFailPopupReviveMoves(toText(moves));
}

void LevelFailLivesPopupView::Link(Contexts& contexts, GameEntity& entity) {
    PaidLevelFailPopupView::Link(contexts, entity);
    Title->Text(Localization::LevelFailPopupTitleLives());
}

bool LevelFailLivesPopupView::hasOffer() const { return game().hasLevelLives(); }

void LevelFailLivesPopupView::grant(std::int32_t lives) {
    // Needs existing level lives, the condition hasOffer checks; 1 life and 2 sold make 3.
    game().ReplaceLevelLives(game().levelLives().Value + lives);
}

std::string LevelFailLivesPopupView::nameOf(std::int32_t lives) const {
    return lives == 1 ? Localization::LevelFailPopupOneLife()
                      : Localization::LevelFailPopupMoreLives(toText(lives));
}
