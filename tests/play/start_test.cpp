#include "play/player.h"

TEST(Start, AnEmptyGameComesAndGoes) {
    Profile profile;
    play(profile, [](Player& player) { player.wait(1); });
}
