/*
 * Reads the running game as a player would see it and turns it into plain values: buttons with
 * their places and paths, heads of snakes on the screen, and which kind of screen is open. Nearly
 * everything is looked up anew at each call, so an answer holds just until the next frame. The
 * questions about the screen build on topView(), which is "" when nothing lies over the map or the
 * board. Waiting, letting danger pass and taking pictures run frames themselves, so what was read
 * before them may be out of date afterwards.
 */
#include "play/whole/sight.h"

#include "components/coilvane.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/engine.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "features/meta/city/city_service.h"
#include "features/puzzle/obstacles/hazard.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "framework/text/localization.h"
#include "play/results.h"
#include "taptobuild/shell/service.h"
#include "ui/controls/ui_button.h"
#include "ui/modal/modal_service.h"

// Ends early once the game is quitting. Zero seconds run no frame.
void sight::wait(double seconds) {
    for (; seconds > 0 && !Engine::isQuitting(); seconds -= Frame) Engine::frame(Frame);
}

static bool shows(const SceneObject& object, std::string_view sprite) {
    return std::ranges::any_of(object.allBelow<Picture>(), [&](const Picture* it) {
        return it->sprite() && it->sprite()->name() == sprite;
    });
}

// A button counts if its centre is inside the window and a hit there lands on it or on something
// below it. One whose centre is covered by a popup is left out, even if its edges show.
static std::optional<sight::Button> buttonAt(SceneObject& object) {
    if (!object.rect()) return {};
    const Vector2 place = object.rect()->screenRect().center();
    const SceneObject* hit = UiCanvas::hit(place);
    while (hit && hit != &object) hit = hit->parent();
    if (!hit || !Rect{0, 0, float(Window::size().x), float(Window::size().y)}.contains(place)) return {};

    sight::Button button{.name = object.name(), .place = place};
    for (const SceneObject* above = &object; above; above = above->parent())
        button.path.insert(0, "/" + above->name());
    // The texts of several boxes are joined without a space between them.
    for (const TextBox* text : object.allBelow<TextBox>()) button.text += text->text();
    button.costsMoney = button.text.find('$') != std::string::npos;
    button.showsVideo = shows(object, "video");
    // Both pictures are needed: a coin without the pill isn't taken for a price.
    button.costsCoins = shows(object, "coin") && shows(object, "GoldPill");
    return button;
}

// There are two kinds of buttons, and each has its own way to say that it is ready. Being visible
// and uncovered is checked for both in buttonAt().
std::vector<sight::Button> sight::buttons() {
    std::vector<Button> found;
    const auto note = [&](SceneObject& object) {
        if (const std::optional<Button> button = buttonAt(object)) found.push_back(*button);
    };
    for (UiButtonBase* button : World::findAll<UiButtonBase>()) {
        if (button->RespondsToInteraction()) note(button->object());
    }
    for (PressButton* button : World::findAll<PressButton>()) {
        if (button->answers()) note(button->object());
    }
    return found;
}

bool sight::has(std::string_view text, std::initializer_list<std::string_view> words) {
    // Matches parts of words and minds capitals. Callers who want a whole name of a path put
    // slashes around it.
    return std::ranges::any_of(words, [&](std::string_view word) { return text.find(word) != text.npos; });
}

int sight::appeal(const Button& button) {
    // The order decides where a name fits twice: "ClaimLater" holds both "Claim" and "Later" and
    // gets 3.
    if (has(button.name, {"Accept", "Claim", "Collect", "Continue", "Ok", "Start", "Join"})) return 3;
    if (has(button.path, {"Saga"}) && has(button.name, {"Play"})) return 3;
    if (has(button.name, {"Cancel", "GiveUp", "Back", "Close", "Exit", "No", "Later", "Home"})) return 2;
    return 1;
}

std::string sight::topView() {
    // A modal comes before the city, which counts only when it is more than the background. An
    // entity that has no view yet gives "", as if nothing were on top.
    const GameEntity* top = ModalService::Instance().GetTopModalEntity();
    if (!top && game().isCity() && game().cityViewMode().Value != CityViewMode::BackgroundView)
        top = game().cityEntity();
    return top && top->hasView() ? top->view().Value->object().name() : "";
}

bool sight::isBuilding() { return TapToBuild::TapToBuildService::Instance().isOpen(); }
bool sight::isOnMap() { return game().isMainMenu() && topView().empty() && !isBuilding(); }
bool sight::isOnBoard() {
    return LevelService::isUndecided() && topView().empty() && !game().isMainMenu() && !isBuilding() &&
           board().isInputEnabled();
}

std::string sight::describe() {
    std::string text = format("view \"{0}\", level kind \"{1}\", map {2}, building {3}, buttons:", topView(),
                              LevelService::CurrentLevelType(), game().isMainMenu(), isBuilding());
    for (const Button& button : buttons()) text += " " + button.name;
    return text;
}

// The map sorts by ID, and the order of heads() and the choice of the first snake in
// letDangerPass() rest on that. Snakes on their way out are left out. The pointers belong to the
// entities and mustn't be kept across frames.
static std::map<int, const SnakeController*> snakesByNumber() {
    std::map<int, const SnakeController*> snakes;
    for (CoilvaneEntity& entity : board().GetEntities(CoilvaneMatcher::Snake())) {
        if (!entity.isSnakeOutOfScreen() && !entity.isSnakeLeavingScreen())
            snakes[entity.snake().SnakeController->ID] = entity.snake().SnakeController.get();
    }
    return snakes;
}

std::vector<Vector2> sight::heads() {
    std::vector<Vector2> heads;
    for (const auto& [number, snake] : snakesByNumber())
        heads.push_back(game().camera().Value->worldToScreen(snake->HeadTransform().position()).xy());
    return heads;
}

void sight::letDangerPass() {
    constexpr float Near = 2.5f, Reach = 120, Patience = 12;
    const std::vector<HazardTouch*> hazards = World::findAll<HazardTouch>();
    if (hazards.empty() || snakesByNumber().empty()) return;
    const Ray way = snakesByNumber().begin()->second->forwardRay();
    // Takes the point of the way nearest to the hazard's centre, between 0 and 120 units ahead,
    // and measures from there. A centre 30 ahead and a little to the side is measured from the
    // point at 30, one behind the snake from its start.
    const auto isOnTheWay = [&](const HazardTouch* hazard) {
        const Solid danger = hazard->get<Collider>()->solid();
        return danger.distance(
                   way.at(std::clamp(dot(danger.center - way.origin, way.direction), 0.0f, Reach))) < Near;
    };
    // First waits until a hazard is in the way, then until none is, so that the gap has just
    // opened. If none comes within 12 seconds, the second wait ends at once.
    for (const bool awaited : {true, false}) {
        for (double waited = 0; waited < Patience && std::ranges::any_of(hazards, isOnTheWay) != awaited;
             waited += Frame)
            wait(Frame);
    }
}

bool sight::isAnySliding() { return SnakeService::GetOnScreenMovingSnakes().count() > 0; }

void sight::prepareForPictures() {
    if (const char* language = std::getenv("LANGUAGE_SHOWN"))
        LocalizationService::Instance().Language(language);
    Vector2Int size;
    // Both numbers must be readable, as in "400x800", or the window keeps its size.
    if (const char* text = std::getenv("SIZE_SHOWN");
        text && std::sscanf(text, "%dx%d", &size.x, &size.y) == 2)
        Window::size(Window::pictureIn(size));
}

void sight::photograph(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    if (!folder || name.empty()) return;
    const std::string file = std::string(folder) + "/" + name + ".png";
    // A picture from an earlier run counts too, so the folder must be emptied to get new ones.
    if (std::filesystem::exists(file)) return;
    if (name == topView()) {
        wait(3);  // until its last button has come
        // Another view may have come up during the wait, and the picture would bear the wrong
        // name.
        if (name != topView()) return;
    }
    if (!Engine::isPaused()) Engine::picture(file);  // an advertisement would cover it
}

// The failure is added without leaving the code that logged, so the test runs on until it looks
// for failures itself.
sight::NoErrors::NoErrors()
    : sink_(addLogSink([](LogLevel level, std::string_view source, std::string_view text) {
          if (level == LogLevel::Error) ADD_FAILURE() << "Logged by " << source << ": " << text;
      })) {}

sight::NoErrors::~NoErrors() { removeLogSink(sink_); }
