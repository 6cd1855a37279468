/*
 * Follows gems from the snake that carries them to the victory they bring. GemView::Setup ties a
 * gem to its snake's entity, and GemsLevelCleanUp counts the level's gems by type as the goal, so
 * the gems must have their types by then. When a snake leaves, freeGemOf sends its gem flying and
 * adds it to the collected counts; once these equal the goal, winAfterFlightOf completes the
 * level.
 */
#include "features/puzzle/obstacles/gem.h"

#include "ecs/contexts.h"
#include "engine/scene/delayed_call.h"
#include "engine/scene/world.h"
#include "features/puzzle/board/level_container_view.h"
#include "features/puzzle/obstacles/gems_ui.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "framework/helpers/random_service.h"

using GemCounts = std::map<GemType, std::int32_t>;

const GemData* ScriptableGemsConfig::find(::GemType type) const {
    // The result points into the catalog itself and is null for a type that isn't listed; Setup
    // then leaves sprite and colors as they are.
    const auto found = std::ranges::find(GemsCatalog, type, &GemData::GemType);
    return found == GemsCatalog.end() ? nullptr : &*found;
}

// --- a gem ---

// A gem that no snake carries lies where the level puts it and can't be freed: only an empty board wins then.
void GemView::Setup(std::shared_ptr<GemConfig> config, const Snakes& snakes) {
    object().position(parsePoint(config->Position));
    object().rotation(parseRotation(config->Rotation));
    SnakeController* snake = findSnake(snakes, config->GemSnakeId);
    CoilvaneEntity* entity = snake ? snake->SnakeEntity() : nullptr;
    if (!entity) return;
    // An entity holds one gem, so a second one for the same snake is destroyed before it is tied
    // to anything.
    if (entity->hasGem()) {
        logError("Gem", snake->object().name() + " carries a gem already");
        return object().destroy();
    }
    GemType = config->GemType;
    if (const GemData* look = Configs::Gems->find(GemType)) {
        Renderer->sprite(look->GemIconSprite);
        if (Ring) Ring->sprite(look->GemIconSprite);
        for (const auto* sparks : {&TrailParticles, &GemExplosionParticles}) {
            if (*sparks) (*sparks)->colors = {look->Color, Color::hex(0xffffff)};
        }
    }
    entity->AddGem(this);
    ride(*snake, config->Percent);
}

void GemView::CollectGem() {
    const ScriptableGemsConfig& config = *Configs::Gems;
    if (TrailParticles) TrailParticles->play();
    if (ExplosionParticles) ExplosionParticles->play();
    if (Ring) Ring->object().active(false);
    // The gem lets go of its snake before the tweens below start to move it.
    dismount();
    const Vector3 above{0, config.GoUpDistance, 0};
    const auto* counters = World::find<GemsUiView>();
    // Without counters on the screen both moves have the same goal: the gem waits up there, and
    // arrive still runs.
    const Vector3 counter = counters ? counters->behindSignOf(GemType, above) : above;
    TweenSequence(this)
        .append(Tween::move(*this, above, config.GoUpTime))
        .join(Tween::punchAngles(*this, config.RotationEmphasisVector * config.RotationEmphasisAmount,
                                 config.GoUpTime, 1))
        .append(Tween::move(*this, counter, config.TravellingToTopTime).ease(config.TravellingToTopCurve))
        .call([this] { arrive(); });
}

void GemView::arrive() {
    const auto within = [](Vector2 range) { return RandomService::View.real(range.x, range.y); };
    const ScriptableGemsConfig& config = *Configs::Gems;
    playEventSound(anyOf(config.CollectedGemClips), within(config.MinMaxVolume), within(config.MinMaxPitch));
    // Hidden rather than destroyed, because its particles still have to play and the delayed
    // victory is bound to this gem.
    Renderer->enabled(false);
    if (TrailParticles) TrailParticles->stop();
    if (GemExplosionParticles) GemExplosionParticles->play();
}

// --- the goal ---

GemsLevelCleanUp::GemsLevelCleanUp() : ReactiveSystem(game(), {GameMatcher::LevelType().Added()}) {}

bool GemsLevelCleanUp::Filter(GameEntity& entity) {
    return entity.hasLevelType() && board().hasCurrentLevelConfig() &&
           !board().currentLevelConfig().Value->Gems.empty();
}

void GemsLevelCleanUp::Execute(Entities) {
    // Counts left from an earlier level would be added to by freeGemOf and keep the two maps from
    // ever matching.
    if (game().hasGemsCollected()) game().RemoveGemsCollected();
    const auto all = std::make_shared<GemCounts>();
    // Counts the gems that stand in the level, not the config's entries. Two of one type and one
    // of another give a map with 2 and 1; types that don't occur have no entry.
    for (const GemView* gem : game().levelContainer().Value->Elements->allBelow<GemView>())
        ++(*all)[gem->GemType];
    game().ReplaceGemsToCollect(all);
}

FreeSnakeWithGemSystem::FreeSnakeWithGemSystem()
    : ReactiveSystem(board(), {CoilvaneMatcher::SnakeLeavingScreen().Added()}) {}

// The gem belongs to its level, so the victory can't come to another one. If that is lost meanwhile, the
// victory waits for a player who goes on: there is no gem left to free.
static void winAfterFlightOf(GemView& gem) {
    // Set at once and not with the victory, so that it covers the whole wait.
    game().isIgnoreNoMovesLeft(true);
    callLater(&gem, Configs::Gems->flightTime() + Configs::Gems->EndLevelDelay, [&gem] {
        // Starts the full wait again. If flight and delay take 2 s together, the level is looked
        // at every 2 s until it is no longer lost.
        if (game().hasSnakeDeadLost() || game().isLevelFailed()) return winAfterFlightOf(gem);
        game().isLevelComplete(true);
    }).realTime();
}

// A snake can be stopped on its way and start again, but it carries its gem only once.
void FreeSnakeWithGemSystem::freeGemOf(CoilvaneEntity& snake) {
    // The caller makes sure that there is a gem component. It is removed before anything else, so
    // a later check of hasGem fails and the gem can't be counted twice.
    const Ref<GemView> gem = snake.gem().Value;
    snake.RemoveGem();
    if (!gem) return;
    gem->CollectGem();

    // The map is shared with the component: the first gem creates it, later ones change it in
    // place.
    const auto collected =
        game().hasGemsCollected() ? game().gemsCollected().CurrentCollected : std::make_shared<GemCounts>();
    ++(*collected)[gem->GemType];
    // Replaced even when it is the same map, since raising a number inside it doesn't tell those
    // who watch the component.
    game().ReplaceGemsCollected(gem->GemType, collected);
    // Maps are equal only if types and numbers all agree, so a goal of 2 and 1 isn't met by 2
    // alone, and a gem that can't be freed keeps this from coming true.
    if (game().hasGemsToCollect() && *game().gemsToCollect().Value == *collected) winAfterFlightOf(*gem);
}
