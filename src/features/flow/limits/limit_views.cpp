/*
 * Shows what is left of a level's moves, time and lives, with views that listen to the Game
 * context through entities of their own. The views of moves and time say by limit() what there is
 * to show; follow() shows it or hides the view, and countUp() runs the number up from 0. For
 * lives, setUp() lays out the hearts, and show() then spends or recovers them one at a time, so
 * setUp() has to come first. Running tweens are kept in members, so that a new one can end the old
 * one before it starts.
 */
#include "features/flow/limits/limit_views.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/clock.h"
#include "engine/scene/template.h"
#include "features/economy/rewards/booster_service.h"
#include "features/shared/levels/level_kind.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/text/localization.h"

void warnOfLastMoves(TextBox& amount, std::int32_t left) {
    constexpr std::int32_t Last = 3;
    // Above 3 the style's own colour returns, so the warning goes away when moves are added.
    amount.color(left <= Last ? Color::hex(0xd9264f) : amount.style()->color);
}

void LimitView::whenCreated() {
    GameEntity& listener = listener_.create(game());
    listener.AddAnyStartLevelListener(*this);
    listen(listener);
    // Listeners hear of changes; a limit that was set before this view existed is picked up here.
    follow();
}

// The level has its limits by the time that the counting begins.
void LimitView::countUp() {
    // The limit is read anew at each step, so a change during the count is taken up. Halfway to 25
    // this shows 12.
    const auto showPart = [this](float part) { show(std::floor(part * limit().value_or(0))); };
    counting_.kill();
    counting_ = Tween::value<float>(this, 0, 1, 0.4f, showPart).delay(0.2f).realTime().whenCompleted([this] {
        show(limit().value_or(0));
        knock(0.2f);
    });
    // The tween waits 0.2 seconds, and without this the old number would stand there until then.
    show(0);
}

void LimitView::follow() {
    const std::optional<double> value = limit();
    object().active(value.has_value());
    // While the count runs it alone writes the number, or the text would jump to the end and back.
    if (!value || counting_.isActive()) return;
    show(*value);
    if (isWorthAKnock(*value)) knock(0.15f);
}

void LimitView::knock(float seconds) {
    // Completed and not killed, so that the text is back at its full size before it is punched
    // again; otherwise quick knocks would leave it smaller and smaller.
    knocking_.complete();
    knocking_ = Tween::punchScale(Amount, One * -0.2f, seconds, 1, 0);
}

// --- moves ---

void LevelMovesView::listen(GameEntity& listener) {
    listener.AddAnyLevelMovesListener(*this);
    listener.AddAnyLevelMovesRemovedListener(*this);
}
std::optional<double> LevelMovesView::limit() const {
    return game().hasLevelMoves() ? std::optional<double>(game().levelMoves().Value) : std::nullopt;
}
std::string LevelMovesView::textOf(double value) const {
    return Localization::LevelMovesMovesLeft(toText(std::int32_t(value)));
}
void LevelMovesView::show(double value) {
    LimitView::show(value);
    // The colour goes by the moves there really are, not by the number shown, so counting up from
    // 0 to 25 doesn't flash the warning.
    warnOfLastMoves(*Amount, game().hasLevelMoves() ? game().levelMoves().Value : 0);
}

void MovesLabel::whenCreated() {
    listener_.create(game()).AddAnyAdventureLevelMovesListener(*this);
    if (game().hasAdventureLevelMoves()) show(game().adventureLevelMoves().Value);
}

void MovesLabel::show(std::int32_t moves) {
    Amount->text(Localization::AdventureGameUiMoves(toText(moves)));
    warnOfLastMoves(*Amount, moves);
}

// --- time ---

void LevelTimeView::listen(GameEntity& listener) {
    listener.AddAnyLevelTimeListener(*this);
    listener.AddAnyLevelTimeRemovedListener(*this);
    listener.AddAnyLevelTypeListener(*this);
    listener.AddAnyTimeStopListener(*this);
    listener.AddAnyTimeStopRemovedListener(*this);
    Ice->object().localScale({});
}
std::optional<double> LevelTimeView::limit() const {
    return game().hasLevelTime() ? std::optional<double>(game().levelTime().Value) : std::nullopt;
}
std::string LevelTimeView::textOf(double value) const {
    // Rounded down, so 65.9 seconds read 01:05.
    return toText(TimeSpan::ofSeconds(std::floor(value)), "mm\\:ss");
}
bool LevelTimeView::isWorthAKnock(double value) {
    // The time changes every frame, but a knock comes once a second: 9.8 knocks, 9.6 doesn't, 8.9
    // does again. From 10 up lastSecond_ isn't touched.
    return value < 10 && std::exchange(lastSecond_, int(value)) != int(value);
}

void LevelTimeView::OnAnyLevelType(GameEntity&, const std::string& type) {
    if (type == LevelKind::Adventure) countUp();
}

// The ice comes with the snowball that brings it. That of a freeze without an end doesn't melt.
void LevelTimeView::OnAnyTimeStop(GameEntity&, float seconds) {
    melting_.kill();
    // An earlier freeze may have left the ice partly melted, so it is filled again.
    Ice->fill(1);
    TweenSequence ice(this);
    ice.append(Tween::scale(Ice, 1, 0.1f).delay(Configs::Boosters->SnowBallTravelTime));
    // TimeStopSystem adds the same travel time to its timer, so the ice is nearly gone when the
    // clock goes on.
    if (seconds > 0) ice.append(Tween::fill(Ice, 0, seconds).ease(Ease::Linear));
    melting_ = ice.realTime();
}
void LevelTimeView::OnAnyTimeStopRemoved(GameEntity&) {
    // The ice may still be whole here, as when a level ends during a freeze, so it shrinks from
    // whatever is left.
    melting_.kill();
    melting_ = Tween::scale(Ice, 0, 0.1f).ease(Ease::InBack);
}

// --- lives ---

// From its present size; the curve says how far the change is at each moment.
static Tween resize(SceneObject& object, float to, float seconds, const Curve& curve) {
    const float from = object.localScale().x;
    const auto step = [&object, from, to, curve](float time) {
        // A curve may overshoot: going from 1 to 0, a curve value of 1.2 would give -0.2 and turn
        // the object inside out, so the size stops at 0.
        object.localScale(One * std::max(from + (to - from) * curve(time), 0.0f));
    };
    return Tween::value<float>(&object, 0, 1, seconds, step).ease(Ease::Linear);
}

void LiveElement::appear(float delay) {
    const ScriptableLevelLivesConfig& config = *Configs::LevelLives;
    changing_.kill();
    appearing_.kill();
    HeartImage->object().localScale(One);
    // Must come before resize(), which takes the present size as its start. The element grows as a
    // whole, while the image inside is put back to full size in case this heart was spent before.
    object().localScale({});
    appearing_ = resize(object(), 1, config.LiveInScaleTime, config.LiveInScaleCurve).delay(delay);
}

void LiveElement::SpendLife() {
    const ScriptableLevelLivesConfig& config = *Configs::LevelLives;
    // A heart lost while it still appears jumps to its full size first, so that the loss can be
    // seen.
    appearing_.complete();
    changing_.kill();
    changing_ = resize(HeartImage->object(), 0, config.LiveSpendScaleTime, config.LiveSpendScaleCurve);
}

void LiveElement::RecoverLife() {
    const ScriptableLevelLivesConfig& config = *Configs::LevelLives;
    changing_.kill();
    changing_ = resize(HeartImage->object(), 1, config.LiveRecoverScaleTime, config.LiveRecoverScaleCurve);
}

void LevelLivesView::whenCreated() {
    GameEntity& listener = listener_.create(game());
    listener.AddAnyLevelLivesListener(*this);
    listener.AddAnyLevelLivesRemovedListener(*this);
    listener.AddAnyCurrentLevelLivesCountListener(*this);
    // The first heart is both shown and the pattern from which setUp() copies the others.
    hearts_.push_back(Heart);
    object().active(game().hasCurrentLevelLivesCount());
    if (game().hasCurrentLevelLivesCount()) setUp(game().currentLevelLivesCount().Value);
    if (game().hasLevelLives()) show(game().levelLives().Value);
}

void LevelLivesView::setUp(std::int32_t count) {
    const ScriptableLevelLivesConfig& config = *Configs::LevelLives;
    const Vector2 cell = Heart->object().rect()->size();
    // At least 1, since the row and column of a heart come from dividing by it.
    const std::int32_t inRow = std::max(config.LivesPerRow, 1);
    object().active(true);
    object().rect()->size({cell.x * float(std::min(count, inRow)), cell.y});
    // Hearts are added but not removed; those beyond the count are hidden below and serve again
    // when a level has more lives.
    while (std::int32_t(hearts_.size()) < count)
        hearts_.push_back(copyOf(Heart->object(), &object()).get<LiveElement>());
    for (std::int32_t i = 0; i < std::int32_t(hearts_.size()); ++i) {
        LiveElement& heart = *hearts_[std::size_t(i)];
        heart.object().active(i < count);
        if (i >= count) continue;
        // With 5 lives and 3 in a row, the first row stands at -1, 0 and 1 cells from the middle.
        // The second has 2 hearts, at -0.5 and 0.5, one cell lower.
        const std::int32_t row = i / inRow, rowLength = std::min(inRow, count - row * inRow);
        heart.object().rect()->anchoredPosition(
            {cell.x * (float(i % inRow) - float(rowLength - 1) / 2), -cell.y * float(row)});
        heart.appear(config.LiveInDelayCadence * float(i));
    }
    // All hearts have just been made full, so show() counts down from here to the lives that are
    // left.
    lives_ = count;
}

void LevelLivesView::show(std::int32_t lives) {
    // Keeps the indices below within hearts_.
    lives = std::clamp(lives, 0, std::int32_t(hearts_.size()));
    // lives_ is the number of full hearts, so the last full one is at lives_ - 1 and the first
    // spent one at lives_. From 3 to 1, hearts 2 and 1 are spent in that order.
    for (; lives_ > lives; --lives_) hearts_[std::size_t(lives_ - 1)]->SpendLife();
    for (; lives_ < lives; ++lives_) hearts_[std::size_t(lives_)]->RecoverLife();
}
