// What a player sees of the whole game without knowing any of its screens.
#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"

namespace sight {

// Players who go a long way take longer steps.
constexpr double Frame = 0.05;
void wait(double seconds);

struct Button {
    std::string name, text;
    std::string path;  // the names from its canvas down
    Vector2 place;
    bool costsMoney = false, showsVideo = false, costsCoins = false;
};
// Those that would answer a finger now.
std::vector<Button> buttons();
// How far it leads on: 3 goes on, 2 goes back, 1 is something else.
int appeal(const Button& button);
// Whether the text contains one of the words.
bool has(std::string_view text, std::initializer_list<std::string_view> words);

std::string topView();  // the popup or screen on top; none: ""
bool isOnMap();
bool isOnBoard();  // a level waits for a tap
bool isBuilding();
std::string describe();

// The heads of the snakes that are left, in an order in which they can leave.
std::vector<Vector2> heads();
bool isAnySliding();
// Until a trap, a ball or a propeller has just left the way of the first of them, if one ever comes there.
void letDangerPass();

// With PICTURES=FOLDER in the environment, keeps a picture of the screen under that name, once.
// LANGUAGE_SHOWN and SIZE_SHOWN say in which language and window.
void prepareForPictures();
void photograph(const std::string& name);

// While it lives, an error in the log fails the test.
class NoErrors {
public:
    NoErrors();
    ~NoErrors();

private:
    int sink_;
};

}  // namespace sight
