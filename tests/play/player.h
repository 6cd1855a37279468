// Plays the real game as a player would, without a window and on a clock of its own.
//
//     Profile profile;                              // what the phone remembers between two runs
//     play(profile, [](Player& player) {
//         ASSERT_TRUE(player.seesWithin(10, "Level 1"));
//         player.tap("PlayButton");
//     });
//     play(profile, …);                             // the next start finds what the first one left
//
// Every run is a process of its own, so one may also be killed at any moment, and none leaves anything to the
// next but the profile.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"
#include "play/extras.h"

class Profile {
public:
    explicit Profile(Extras::Names extras = {});
    ~Profile();
    Profile(const Profile&) = delete;

    const std::string& folder() const { return folder_; }
    const Extras::Names& extras() const { return extras_; }

private:
    std::string folder_;
    Extras::Names extras_;
};

class Player {
public:
    // Sixty frames a second, of game time; real time hardly passes.
    void wait(double seconds);
    bool waitUntil(const std::function<bool()>& condition, double seconds = 10);

    // By the name of an object that is shown, or by its whole text.
    SceneObject* find(std::string_view nameOrText) const;
    bool sees(std::string_view nameOrText) const { return find(nameOrText); }
    bool seesWithin(double seconds, std::string_view nameOrText);
    // The text of that object, or the first one below it.
    std::string text(std::string_view name) const;

    // As somebody who sees what he taps: what has only just come there is given its moment.
    void tap(Vector2 pixel);
    void tap(std::string_view nameOrText);
    void tapBlindly(Vector2 pixel);
    void tapBlindly(std::string_view nameOrText);
    void drag(Vector2 from, Vector2 to, double seconds = 0.2);
    void pressBack();
    void minimise(double seconds);  // and come back
    void closeLid(double seconds);  // of a laptop, with the game open

    // What is on the screen now, for people.
    void picture(const std::string& file) const;
};

enum class EndOfRun { Quit, Killed };
void play(const Profile& profile, const std::function<void(Player&)>& session, EndOfRun end = EndOfRun::Quit);
