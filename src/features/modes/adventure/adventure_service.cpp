/*
 * Runs the cycle of adventures: measures the current one's time, ends it, sets up the next, and
 * builds the strip of entities that is its map. LevelService says which adventure and level are
 * current, while the start time and the notes about an ending live on the game context.
 * endAdventure ties the parts together, and a visit goes through TravelToAdventureMode, which
 * builds the map if none is loaded. The code needs at least one configured adventure, with at
 * least one level.
 */
#include "features/modes/adventure/adventure_service.h"

#include "components/game.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/adventure/adventure_map_views.h"
#include "features/modes/adventure/adventure_reports.h"
#include "features/modes/adventure/adventure_snake_view.h"
#include "features/puzzle/board/camera_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/unlock_service.h"
#include "framework/helpers/random_service.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"
#include "framework/text/time_formatter.h"
#include "ui/modal/opening_views.h"

static ScriptableAdventureModeConfig& config() { return *Configs::AdventureMode; }
// Signed, so that index + count - 1 stays in one signed type. Must not be 0, since the cycle
// divides by it.
static std::int32_t adventureCount() { return std::int32_t(config().Adventures.size()); }

static const AdventureData& currentAdventure() {
    return *config().Adventures.at(std::size_t(LevelService::CurrentAdventureIndex()));
}

static LevelService::Name currentName() {
    return LevelService::SplitLevelName(config().nameOf(LevelService::CurrentAdventureIndex()));
}

bool AdventureModeService::IsAdventureModeUnlocked() {
    return UnlockService::UnlockLevel() >= config().LevelsUntilAdventureMode;
}

const AdventureTheme& AdventureModeService::GetCurrentTheme() { return *currentAdventure().AdventureTheme; }

// Without a start time the whole lifetime is left. With a counted start at 1000 and a lifetime of
// 600, a clock at 1450 gives 150 and one at 1700 gives -100; nothing holds the result at 0.
std::int64_t AdventureModeService::GetTimeDelta() {
    if (!game().hasAdventureStartTime()) return config().lifetime();
    const std::int64_t start = countedFrom(game().adventureStartTime().Value, AdventureKeys::StartSeenAhead);
    return start + config().lifetime() - GetNowTimestamp();
}

std::int32_t AdventureModeService::GetCurrentAdventureID() { return currentName().level; }
std::int32_t AdventureModeService::currentVariant() { return currentName().variant; }

std::int32_t AdventureModeService::levelReward() {
    const bool isHard = LevelService::GetLastPlayedAdventureLevelData().isHard();
    // A negative reward in the configuration counts as 0 before the multiplier is applied.
    return CoinMultiplier::Apply(
        std::max(isHard ? config().AdventureHardReward : config().AdventureNormalReward, 0));
}

// --- its end ---

void AdventureModeService::startClock() {
    game().ReplaceAdventureStartTime(GetNowTimestamp());
    // This key is handed to countedFrom along with the start time, so a note about the old start
    // must not be applied to the new one.
    UserData::Instance().DeleteKey(AdventureKeys::StartSeenAhead);
}

// The order matters: the reports and the level count speak of the adventure that is ending, so
// both are taken before the index and the level are replaced. The clock and the new map come
// afterwards, for the next one. The ending's flag stays up until forgetEnding.
void AdventureModeService::endAdventure(Ending ending) {
    if (ending == Ending::Completed) {
        game().isAdventureCompleted(true);
        AdventureTracking::TrackAdventureComplete();
    } else {
        game().isAdventureExpired(true);
        game().ReplaceAdventureLevelsCompletedWhenExpired(LevelService::CurrentAdventureLevelIndex());
        AdventureTracking::TrackAdventureExpire();
    }
    // The adventures go round: with three of them, index 1 leads to 2, and index 2 back to 0.
    game().ReplaceAdventuresCompleted((LevelService::CurrentAdventureIndex() + 1) % adventureCount());
    game().ReplaceAdventureLevelsCompleted(0);
    startClock();
    ClearAdventure();
    CreateAdventureMode();
}

// Of what nobody began there is nothing to tell.
bool AdventureModeService::hasUnpaidEnding() {
    return game().isAdventureCompleted() ||
           (game().isAdventureExpired() && game().adventureLevelsCompletedWhenExpired().Value > 0);
}

// endAdventure has already moved the index on, so the ended one is a step back. Adding the count
// first keeps the remainder from going negative: with three adventures, index 0 gives (0 + 3 - 1)
// % 3 = 2.
const AdventureData& AdventureModeService::endedAdventure() {
    const std::int32_t before =
        (LevelService::CurrentAdventureIndex() + adventureCount() - 1) % adventureCount();
    return *config().Adventures.at(std::size_t(before));
}

// Leaves the ending's flags alone: hasUnpaidEnding stays true until forgetEnding is called.
void AdventureModeService::showEnding() {
    game().isFirstPopUpShown(true);
    CreateGamePopup(game(), "AdventureCompletedAdventurePopup");
}

void AdventureModeService::forgetEnding() {
    game().isAdventureCompleted(false);
    game().isAdventureExpired(false);
}

void AdventureModeService::showOffer() {
    game().isAdventurePopupShown(true);
    game().isFirstPopUpShown(true);
    CreateGamePopup(game(), GetCurrentTheme().PresentationPopUpReference.address());
}

// --- building the map ---

namespace {

using Places = std::shared_ptr<std::vector<Vector3>>;

GameEntity& createPiece(const std::string& view) {
    GameEntity& piece = game().CreateEntity();
    piece.AddAssetReference(AssetReference(view), false);
    return piece;
}

// The nodes alternate sides, each one step further on. With a step of 2 the first lies at (2, 0,
// 2) from the base and the second at (-2, 0, 4). The list is shared with the snake, so its path
// bends around exactly these places.
Places createNodes(const AdventureData& adventure) {
    const float step = config().NodePositionIncrement;
    const auto places = std::make_shared<std::vector<Vector3>>();
    for (const AdventureLevelConfig& level : adventure.AdventureLevels) {
        const auto index = std::int32_t(places->size());
        places->push_back(config().BasePosition +
                          Vector3{index % 2 == 0 ? step : -step, 0, step * float(index + 1)});
        GameEntity& node = createPiece(adventure.AdventureTheme->NodeReference.address());
        node.AddAdventureNode(index);
        node.AddAdventureNodeState(NodeState::Idle);
        node.AddAdventureNodeDifficulty(level.Difficulty);
        node.AddPosition3(places->back());
    }
    return places;
}

void createSnake(const Places& nodes) {
    GameEntity& snake = createPiece("AdventureSnake");
    snake.isAdventureSnake(true);
    snake.AddAdventureNodePositions(nodes);
    snake.AddAdventureSnakeColor(config().SnakeColorEnum);
    snake.AddAdventureDestinyNodeIndex(LevelService::CurrentAdventureLevelIndex());
    snake.AddPosition3(config().BasePosition);
}

void createGoal(const AdventureTheme& theme, Vector3 lastNode) {
    GameEntity& goal = createPiece(theme.GoalAssetReference.address());
    goal.isAdventureGoal(true);
    goal.AddPosition3(
        {config().BasePosition.x, config().BasePosition.y, lastNode.z + theme.GoalPositionOffset});
}

void createBackground(const AdventureTheme& theme, float length) {
    const float step = config().NodePositionIncrement;
    GameEntity& panel = createPiece("AdventureBackground");
    panel.isAdventureNavigationBackground(true);
    panel.AddPosition3(config().BasePosition +
                       Vector3{0, -theme.BackgroundHeightOffset, (length - step) / 2});
    panel.AddScale3({step * 4, 1, length});
    if (config().IsAdventurePanelDecorated) panel.AddMaterial(theme.BackgroundMaterial);
}

struct DecoratorRow {
    const std::vector<AdventureTheme::Decorator>& choice;
    const AdventureTheme::Decorator& reference;
    float height;
    std::vector<PathDecoratorSide> sides;
    int spare;  // stretches beyond the length of the map
};

// Only the reference is measured, and its length spaces whichever pieces are picked, so a piece of
// another length would overlap or leave a gap. A length of 20 with stretches of 6 takes ceil(3.33)
// = 4 and, with 1 spare, 5 on each side.
void createDecorators(const DecoratorRow& row, float length) {
    if (row.choice.empty()) return;
    const float stretch = row.reference->get<AdventurePathDecoratorView>()->GetSizeReference().z;
    const int stretches = int(std::ceil(length / stretch)) + row.spare;
    for (int i = 0; i < stretches; ++i) {
        for (const PathDecoratorSide side : row.sides) {
            GameEntity& decorator = createPiece(RandomService::View.pick(row.choice).asset()->address());
            decorator.isPathDecorator(true);
            decorator.AddPathDecoratorPlacement(side, stretch * float(i), row.height);
        }
    }
}

void decorate(const AdventureTheme& theme, float length) {
    using enum PathDecoratorSide;
    const DecoratorRow rows[] = {
        {theme.SideDecorators,
         theme.SideDecoratorReference,
         theme.SideDecoratorHeightOffset,
         {Right, Left},
         1},
        {theme.BackgroundDecorators,
         theme.BackgroundDecoratorReference,
         theme.BackgroundDecoratorHeightOffset,
         {Center},
         2},
        {theme.WalkwayDecorators,
         theme.WalkwayDecoratorReference,
         theme.WalkwayDecoratorHeightOffset,
         {Center},
         2},
    };
    for (const DecoratorRow& row : rows) createDecorators(row, length);
}

void createMusic(const AdventureTheme& theme) {
    GameEntity& music = createPiece("AmbientMusicView");
    music.AddAmbientMusicClip(theme.AmbientSound);
    music.AddAmbientMusicVolume(config().Volume);
    music.AddAmbientMusicPitch(config().Pitch);
}

}  // namespace

// The nodes come first, because the snake takes their list and the goal stands beyond the last
// one. The loaded flags go up at the end; TravelToAdventureMode reads the first and then builds no
// second map.
void AdventureModeService::CreateAdventureMode() {
    const AdventureTheme& theme = GetCurrentTheme();
    const Places nodes = createNodes(currentAdventure());
    const float length = config().NodePositionIncrement * float(nodes->size());
    createSnake(nodes);
    if (config().IsAdventurePanelDecorated) createGoal(theme, nodes->back());
    createBackground(theme, length);
    if (config().IsAdventurePanelDecorated) decorate(theme, length);
    createMusic(theme);
    game().isAdventureLoaded(true);
    game().isAdventureModeLoaded(true);
}

// The old pieces live until the end of the frame, so they give up at once what only one entity may have.
void AdventureModeService::ClearAdventure() {
    game().isAdventureLoaded(false);
    if (game().hasAdventureNodeOrigin()) game().RemoveAdventureNodeOrigin();
    for (GameEntity& piece : game().GetEntities(GameMatcher::AnyOf(
             GameMatcher::AdventureNode(), GameMatcher::AdventureSnake(), GameMatcher::AdventureGoal(),
             GameMatcher::PathDecorator(), GameMatcher::AdventureNavigationBackground(),
             GameMatcher::AmbientMusicClip()))) {
        // endAdventure builds the next map right after this, so node 0 would otherwise exist twice
        // until the frame ends.
        if (piece.hasAdventureNode()) piece.RemoveAdventureNode();
        if (piece.hasAmbientMusicClip()) piece.RemoveAmbientMusicClip();
        piece.isAdventureSnake(false);
        piece.isAdventureGoal(false);
        piece.isAdventureNavigationBackground(false);
        piece.isDestroyed(true);
    }
}

SceneObject& AdventureModeService::GetContainer() {
    return game().adventureContainerEntity()->view().Value->object();
}

AdventureSnakeView* AdventureModeService::snakeView() {
    const GameEntity* snake = game().adventureSnakeEntity();
    return snake && snake->hasView() ? snake->view().Value->object().get<AdventureSnakeView>() : nullptr;
}

// --- there and back ---

void AdventureModeService::openMap() {
    game().isMainMenu(false);
    game().isAdventureNavigationMenu(true);
}

// The camera's angles are set before its position, since GetAdventureCameraPosition reads the
// tilt. The snake is clipped last, because it asks the camera which nodes are in sight. While the
// snake has no view, the camera looks at the base.
void AdventureModeService::TravelToAdventureMode() {
    if (!game().isAdventureLoaded()) CreateAdventureMode();
    ViewCamera& camera = *game().camera().Value;
    Tween::completeAll(camera.object());  // a tremble would end above the board
    game().cameraContainer().Value->rotation({});
    camera.object().angles(config().CameraInitialRotation);
    game().adventureSnakeEntity()->ReplaceAdventureDestinyNodeIndex(
        LevelService::CurrentAdventureLevelIndex());
    AdventureSnakeView* snake = snakeView();
    camera.object().position(
        GetAdventureCameraPosition(camera, snake ? snake->headPosition().z : config().BasePosition.z));
    if (snake) snake->UpdateClipValues();
}

// The width to show is the 2 steps between the columns of nodes plus the margin, which counts
// double on a decorated panel: a step of 2 and a margin of 1 give 6, or 5 undecorated. With
// OverrideHide the height follows from that width, otherwise it is the configured one. The camera
// then stands back from z to allow for its tilt.
Vector3 AdventureModeService::GetAdventureCameraPosition(const ViewCamera& camera, float z) {
    const float margin = config().SideDecoratorMargin * (config().IsAdventurePanelDecorated ? 2.0f : 1.0f);
    const float width = margin + 2 * config().NodePositionIncrement;
    const float height = config().OverrideHide ? CameraExtension::GetDistanceFromFrustumWidth(camera, width)
                                               : config().CameraInitialPosition.y;
    const float behind =
        CameraExtension::GetDistanceOffsetWithAngleAndHeight(camera, camera.object().angles().x, height);
    return {config().CameraInitialPosition.x, height, z - behind};
}

// Without an origin the snake's next way starts from its destination, not from the node noted for
// this visit.
void AdventureModeService::goHome() {
    if (game().hasAdventureNodeOrigin()) game().RemoveAdventureNodeOrigin();
    game().isAdventureNavigationMenu(false);
    SagaMapService::GoToMainMenu();
}
