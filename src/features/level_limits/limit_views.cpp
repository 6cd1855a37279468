/*
 * Shows what is left of a level's limits and animates each change. The shared part asks limit()
 * for a value, hides the view when there is none and hands the number to show(). A level start
 * counts up from 0 to the limit, and while that runs follow() leaves the number alone. The lives
 * view has its own whenCreated() and works with hearts instead, where lives_ remembers how many
 * are drawn as full.
 */
#include "features/level_limits/limit_views.h"

#include "app/localization.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/clock.h"
#include "engine/template.h"
#include "features/level_limits/level_lives_settings.h"

GameContext& LimitView::game() const { return Contexts::sharedInstance().game; }

void LimitView::whenCreated() {
    GameEntity& listener = listener_.create(game());
    listener.AddAnyStartLevelListener(*this);
    listen(listener);
    // Listeners only hear of later changes, so the present value is fetched once here.
    follow();
}

void LimitView::OnAnyStartLevel(GameEntity&, std::int32_t) {
    const std::optional<float> all = limit();
    object().active(all.has_value());
    if (!all) return;
    // The count waits 0.2 seconds, and without this the old number would stand there meanwhile.
    show(0);
    counting_.kill();
    // The floor keeps fractions out of the text: 12.7 on the way up is shown as 12.
    counting_ = Tween::value<float>(this, 0, *all, 0.4f, [this](float value) { show(std::floor(value)); })
                    .delay(0.2f)
                    .realTime()
                    .whenCompleted([this] {
                        // Changes during the count were held back by the check in follow(), hence
                        // this call at its end.
                        follow();
                        knock();
                    });
}

void LimitView::follow() {
    const std::optional<float> value = limit();
    // This comes before the check for a running count, so a limit that is removed meanwhile still
    // hides the view.
    object().active(value.has_value());
    if (!value || counting_.isActive()) return;
    show(*value);
    if (isWorthAKnock(*value)) knock();
}

void LimitView::knock() {
    // The last punch is brought to its end first, so that the new one starts from the resting
    // scale.
    knocking_.complete();
    knocking_ = Tween::punchScale(Amount, One * -0.2f, 0.2f, 1, 0);
}

// --- moves ---

void LevelMovesView::listen(GameEntity& listener) {
    listener.AddAnyLevelMovesListener(*this);
    listener.AddAnyLevelMovesRemovedListener(*this);
}
std::optional<float> LevelMovesView::limit() const {
    return game().hasLevelMoves() ? std::optional(float(game().levelMoves().Value)) : std::nullopt;
}
std::string LevelMovesView::textOf(float value) const {
    return Localization::LevelMovesMovesLeft(toText(std::int32_t(value)));
}

// --- time ---

void LevelTimeView::listen(GameEntity& listener) {
    listener.AddAnyLevelTimeListener(*this);
    listener.AddAnyLevelTimeRemovedListener(*this);
    listener.AddAnyTimeStopListener(*this);
    listener.AddAnyTimeStopRemovedListener(*this);
    // The ice has no size until a time stop begins.
    Ice->object().localScale({});
}
std::optional<float> LevelTimeView::limit() const {
    return game().hasLevelTime() ? std::optional(game().levelTime().Value) : std::nullopt;
}
std::string LevelTimeView::textOf(float value) const {
    // Rounding up lets 0.4 seconds read 00:01, so 00:00 appears only when the time is up.
    return toText(TimeSpan::ofSeconds(std::ceil(value)), "mm\\:ss");
}
bool LevelTimeView::isWorthAKnock(float value) {
    // Knocks once for each whole second below ten: 9.8 stores 9, 9.1 then stays quiet, and 8.9
    // knocks again. At ten and above lastSecond_ isn't touched.
    return value < 10 && std::exchange(lastSecond_, int(value)) != int(value);
}

void LevelTimeView::OnAnyTimeStop(GameEntity&, float seconds) {
    // An earlier melting would go on draining the ice that is filled up again here.
    melting_.kill();
    Ice->fill(1);
    melting_ = TweenSequence(this)
                   .append(Tween::scale(Ice, 1, 0.1f))
                   .append(Tween::fill(Ice, 0, seconds).ease(Ease::Linear))
                   .realTime();
}
void LevelTimeView::OnAnyTimeStopRemoved(GameEntity&) {
    melting_.kill();
    melting_ = Tween::scale(Ice, 0, 0.1f).ease(Ease::InBack);
}

// --- lives ---

static constexpr std::string_view Fill = "Fill";

void LevelLivesView::whenCreated() {
    GameContext& game = Contexts::sharedInstance().game;
    GameEntity& listener = listener_.create(game);
    listener.AddAnyLevelLivesListener(*this);
    listener.AddAnyLevelLivesRemovedListener(*this);
    listener.AddAnyCurrentLevelLivesCountListener(*this);
    // The heart from the scene is both the first in the row and the template for the copies, so
    // three lives need two copies.
    hearts_.push_back(Heart);
    object().active(game.hasCurrentLevelLivesCount());
    if (game.hasCurrentLevelLivesCount()) setUp(game.currentLevelLivesCount().Value);
}

void LevelLivesView::setUp(std::int32_t count) {
    const ScriptableLevelLivesConfig& config = *Configs::LevelLives;
    object().active(true);
    const Vector2 size = Heart->rect()->size();
    // It is a divisor below, so a setting of 0 has to become 1.
    const std::int32_t inRow = std::max(config.LivesPerRow, 1);
    while (std::int32_t(hearts_.size()) < count) hearts_.push_back(&copyOf(*Heart, &object()));
    for (std::int32_t i = 0; i < std::int32_t(hearts_.size()); ++i) {
        // Hearts beyond the count are hidden and kept, ready for a later level with more lives.
        hearts_[std::size_t(i)]->active(i < count);
        if (i >= count) continue;
        // Each row is centred by its own length. With 7 lives and 5 in a row, the second row holds
        // min(5, 7 - 5) = 2 hearts, half a width to the left and right of the middle.
        const std::int32_t row = i / inRow, rowLength = std::min(inRow, count - row * inRow);
        hearts_[std::size_t(i)]->rect()->anchoredPosition(
            {size.x * (float(i % inRow) - float(rowLength - 1) / 2), -size.y * float(row)});
        SceneObject& fill = *hearts_[std::size_t(i)]->child(Fill);
        Tween::killAll(fill);
        fill.localScale({});
        Tween::scale(fill, 1, config.LiveInScaleTime)
            .ease(Ease::OutBack)
            .delay(config.LiveInDelayCadence * float(i));
    }
    // All hearts of the count are filling now, which is what show() compares with next.
    lives_ = count;
}

void LevelLivesView::show(std::int32_t lives) {
    const ScriptableLevelLivesConfig& config = *Configs::LevelLives;
    for (std::int32_t i = 0; i < std::int32_t(hearts_.size()); ++i) {
        // Only hearts that change sides move: from 3 lives to 1, those with index 1 and 2 shrink
        // and the first is left alone.
        const bool was = i < lives_, is = i < lives;
        if (was == is) continue;
        SceneObject& fill = *hearts_[std::size_t(i)]->child(Fill);
        Tween::killAll(fill);
        Tween::scale(fill, is, is ? config.LiveRecoverScaleTime : config.LiveSpendScaleTime)
            .ease(is ? Ease::OutBack : Ease::InBack);
    }
    lives_ = lives;
}
