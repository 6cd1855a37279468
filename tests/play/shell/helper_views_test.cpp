/*
 * Checks that an image, a sound source and a stopwatch follow the requests, the mute flag and the
 * entity they are tied to.
 */
#include "components/audio.h"
#include "components/game.h"
#include "engine/scene/ui_rect.h"
#include "framework/services/timers.h"
#include "play/player.h"
#include "ui/views/addressable_views.h"
#include "ui/views/listener_views.h"

TEST(HelperViews, FollowTheGame) {
    play(Profile(), [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        // Built offstage so that the views have their references before the object enters the
        // scene.
        SceneObject& thing = SceneObject::offstage("thing");
        auto& music = thing.add<MuteableAudioSourceView>();
        music.AudioSource = &thing.add<SoundSource>();
        thing.add<UiRect>();
        auto& icon = thing.add<AddressableImage>();
        icon.Image = &thing.add<Picture>();
        thing.enter(nullptr);

        icon.Load(AssetReference("coin"));
        // The named sprite doesn't exist, so the fallback "star" must appear, and "coin" must not
        // replace it when it arrives late.
        icon.Load(AssetReference("no such sprite"), AssetLibrary::load<Sprite>("star"));
        audio().isMuted(true);
        player.wait(0.1);
        EXPECT_EQ(icon.Image->sprite()->name(), "star");  // the last wish, though the first took longer
        EXPECT_TRUE(music.AudioSource->muted());

        GameEntity& entity = game().CreateEntity();
        TimerService::Instance().CreateStopwatch("watch")->AutoDestroyWithEntity(entity);
        entity.isDestroyed(true);
        // No frame passes in between: the timer must go as soon as the entity is marked as
        // destroyed.
        EXPECT_FALSE(TimerService::Instance().FindTimerById("watch"));
    });
}
