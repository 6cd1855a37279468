/*
 * Plays the game for someone to look at and asserts nothing; what comes out is pictures and
 * printed lines. One run photographs offers, losses and a win on the map, one opens levels in
 * space after different counts of played ones. The last walks from a fresh profile until 33 map
 * levels are behind it, and in each step it either answers a popup, leaves the map or sends off a
 * snake.
 */
#include "features/shared/settings/level_settings.h"
#include "framework/text/localization.h"
#include "play/map.h"
using namespace results;
#define LANGUAGE "German"
TEST(Scratch, Pictures) {
    play(Profile({"SagaMap", "SpecialLevels", "BuildReminder"}), [](Player& player) {
        Configs::Level->MinLevelForAds = 1000;
        int n = 10;
        saga::goHome(player, 6);
        if (getenv("LANG_T") || true) LocalizationService::Instance().Language(LANGUAGE);
        for (int node : {11, 21, 31}) {
            saga::goHome(player, node);
            saga::playNext(player);
            pic();
            player.tap("PlayButton");
            player.wait(2.5);
            pic();
            lose(player);
            player.wait(2);
            pic();
        }
        saga::goHome(player, 21);
        saga::playNext(player);
        player.tap("PlayButton");
        player.wait(1);
        win(player);
        player.wait(2);
        pic();
        saga::goHome(player, 32);
        pic();
        player.tap("CancelButton");
        saga::goHome(player, 40);
        pic();
        saga::playNext(player);
        pic();
    });
}

#include "engine/render/camera.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "ui/modal/modal_service.h"
TEST(Scratch, Space) {
    play(Profile({"SagaMap", "SpecialLevels"}), [](Player& player) {
        saga::goHome(player, 31);
        for (int n : {1, 5, 12, 19}) {
            // The count is replaced before the start, so each pass begins with a different number
            // of levels already played.
            game().ReplacePlexen3DPlayedLevels(n);
            LevelService::StartPlexen3DLevel();
            player.wait(2);
        }
    });
}
TEST(Walk, Fresh) {
    play(Profile(Extras::all()), [](Player& player) {
        std::string last;
        // Each step waits 0.35 s, so a walk that gets stuck ends after about 1400 s of play. The
        // continues below use up a step as well.
        for (int step = 0; step < 4000 && SagaMapService::CurrentLevel() < 33; ++step) {
            player.wait(0.35);
            if (ModalService::Instance().HasAnyModalUi()) {
                for (GameEntity& modal : game().GetEntities(GameMatcher::TopModal())) {
                    if (!modal.hasView()) continue;
                    SceneObject& o = modal.view().Value->object();
                    // A popup is printed once for as long as it stays on top; last is cleared when
                    // none is open, so the same one coming back is printed again.
                    if (o.name() != last)
                        std::printf("W %d %s\n", SagaMapService::CurrentLevel() + 1,
                                    (last = o.name()).c_str());
                    std::vector<SceneObject*> can;
                    for (const char* n : {"AcceptButton", "PlayButton", "PlainContinueButton", "CancelButton",
                                          "ContinueButton", "ClaimButton", "OkButton", "BackButton",
                                          "CloseButton", "NoThanksButton", "SkipButton"})
                        if (SceneObject* b = o.below(n); b && b->activeInHierarchy()) can.push_back(b);
                    // The first button found is tapped for 24 steps, then 12 steps go round all of
                    // them, to get out of popups that the first one doesn't close. At step 30 with
                    // four buttons, 30 / 12 % 3 is 2 and 30 % 4 picks the third. An empty list
                    // would divide by zero here.
                    if (!can.empty())
                        player.tap(
                            can[step / 12 % 3 == 2 ? step % can.size() : 0]->rect()->screenRect().center());
                }
                continue;
            }
            last = "";
            if (saga::isHome()) {
                if (player.sees("PlayLevelButton")) player.tap("PlayLevelButton");
                continue;
            }
            // The loop stops at the first snake that sets off, so the next step judges anew who is
            // blocked.
            for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
                SnakeController& snake = *entity.snake().SnakeController;
                RayHit hit;
                if (snake.IsMoving() || entity.isFrozenSnake() || entity.hasLockAttached() ||
                    snake.CheckBlockedSnake(hit))
                    continue;
                player.tap(game().camera().Value->worldToScreen(snake.HeadTransform().position()).xy());
                if (LevelService::CurrentLevelType() == "Plexen3D") player.drag({100, 400}, {200, 450});
                if (snake.IsMoving()) break;
            }
        }
        // This level counts from zero, while the popup lines above print one more.
        std::printf("W end %d coins %d\n", SagaMapService::CurrentLevel(), coins());
    });
}
