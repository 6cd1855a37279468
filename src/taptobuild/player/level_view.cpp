#include "taptobuild/player/level_view.h"

#include "components/tap_to_build.h"
#include "engine/scene/template.h"
#include "framework/helpers/numbers.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/scene_helpers.h"
#include "framework/text/localization.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/effects_config.h"
#include "ui/tweens/bezier.h"

namespace TapToBuild {

static float partOfScreen(Vector2 dividers) {
    return screenSize().x / RandomService::View.real(dividers.x, dividers.y);
}

// Along a curve that bends a different way each time, faster and smaller as it goes.
static Tween flight(UiLabel& number, Vector2 from, Vector2 to, float bend, float seconds, float endScale) {
    const Vector2 reach = Vector2{1, 1} * length(to - from) * bend;
    const Vector2 tangent = randomBetween(RandomService::View, from - reach, from + reach);
    return Tween::value<float>(&number, 0, 1, seconds,
                               [=, &number](float t) {
                                   number.object().position(Bezier::GetPoint(from, tangent, tangent, to, t));
                                   number.object().localScale(One * lerp(1.f, endScale, t));
                               })
        .ease(Ease::InQuad);
}

UiLabel& FlyingXpView::takeNumber() {
    if (unused_.empty()) return copyOf(*ParticleObject, &object());
    UiLabel& number = *unused_.back();
    unused_.pop_back();
    return number;
}

void FlyingXpView::Play(Vector2 from, Vector2 to, int amount) {
    from.y += partOfScreen(SpawnYOffset);
    const float aside = partOfScreen(SpawnXDistance) * float(randomSign(RandomService::View));
    const float height = partOfScreen(SpawnYDistance);
    UiLabel& number = takeNumber();
    number.object().active(true);
    number.object().localScale(One);
    number.object().position(from);
    number.Text(format("<voffset=0.1em><size=60%>+</voffset><size=100%>{0}", amount));

    const auto hop = [=, &number](float t) {
        number.object().position(from +
                                 Vector2{aside * t, height * (1 - t) * std::abs(std::sin(2 * Pi * t))});
    };
    TweenSequence(this)
        .append(Tween::value<float>(&number, 0, 1, SpawnDuration, hop))
        .interval(Delay)
        .append(flight(number, from + Vector2{aside, 0}, to, CurveDistance, Duration, 0.5f))
        .call([this, &number] {
            number.object().active(false);
            unused_.push_back(&number);
        });
}

void FlyingLevelView::Play(Vector2 from, Vector2 to, int level, std::function<void()> whenLanded) {
    from.y += partOfScreen(SpawnYOffset);
    SceneObject& number = ParticleObject->object();
    number.active(false);
    number.localScale(One);
    motion_ = TweenSequence(this)
                  .interval(Delay)
                  .call([=, this, &number] {
                      number.active(true);
                      number.position(from);
                      ParticleObject->Text(toText(level - 1));
                  })
                  .append(Tween::punchScale(number, One * 0.125f, 0.5f))
                  .call([=, this] {
                      ParticleObject->Text(toText(level));
                      if (isModeRunning()) playSound(Configs::TapToBuildEffects->TriggerAudio);
                  })
                  .interval(Delay)
                  .append(flight(*ParticleObject, from, to, CurveDistance, Duration, 0.25f))
                  .call([&number, whenLanded = std::move(whenLanded)] {
                      number.active(false);
                      whenLanded();
                  });
}

void PlayerLevelView::whenCreated() {
    IndependentGameListenerView::whenCreated();
    Listener->AddAnyPlayerXpAnimationListener(*this);
    Listener->AddAnyPlayerLevelAnimationListener(*this);
    Listener->AddAnyLoadedBoardListener(*this);
    Listener->AddAnyBeaconOrderListener(*this);
}

void PlayerLevelView::OnAnyLoadedBoard(TapToBuildEntity&, const std::shared_ptr<BoardMapData>&, BoardType) {
    refresh();
}

void PlayerLevelView::OnAnyBeaconOrder(TapToBuildEntity&, const std::string&, OrderStatus status,
                                       const std::shared_ptr<std::vector<std::string>>&) {
    if (status == OrderStatus::Active || status == OrderStatus::Collected) refresh();
}

void PlayerLevelView::refresh() {
    if (!isModeRunning() || !mode().hasLoadedBoard()) return;
    Content->active(mode().loadedBoard().Type == BoardType::World);
    bar_.kill();
    Progress->fill(fill());
    showLevel();
    showXp();
}

static int requiredXp() { return Configs::TapToBuild->GetXpRequiredToLevelUp(playerLevel()); }

float PlayerLevelView::fill() {
    return CanGainXp() ? GetNormalizedFactor(mode().playerXp().Value, requiredXp()) : 1;
}

// While the clouds close over a world that is left, the new world's level isn't given away yet.
void PlayerLevelView::showLevel() {
    if (!isModeRunning() || mode().isPrestigeUiUpdateBlocker()) return;
    LevelLabel->Text(toText(playerLevel()));
}

void PlayerLevelView::showXp() {
    if (!isModeRunning() || mode().isPrestigeUiUpdateBlocker()) return;
    const bool waitsForOrder = !CanGainXp() && !Configs::TapToBuild->IsMaxLevel(playerLevel());
    if (waitsForOrder) return XpLabel->Text(Localization::find("TapToBuild.PlayerLevel.OrderOpen"));
    XpLabel->Text(CanGainXp() ? Localization::TapToBuildPlayerLevelXp(toText(mode().playerXp().Value),
                                                                      toText(requiredXp()))
                              : Localization::TapToBuildPlayerLevelXpMax());
}

void PlayerLevelView::moveBar() {
    if (!isModeRunning()) return;
    if (bar_.isActive()) showXp();
    bar_ = Tween::fill(Progress, fill(), 0.25f).whenCompleted([this] { showXp(); });
}

void PlayerLevelView::OnAnyPlayerXpAnimation(TapToBuildEntity&, std::int32_t amount, const Vector3& source,
                                             XpAnimationType type) {
    FlyingXpView& flying = type == XpAnimationType::Standard ? *FlyingXp : *FlyingXpBoosted;
    flying.Play(source.xy(), LevelLabel->object().position().xy(), amount);
    callLater(this, flying.secondsToArrive(), [this] {
        punch_.complete();
        punch_ = Tween::punchScale(LevelNode, One * 0.25f, 0.3f);
        moveBar();
    });
}

void PlayerLevelView::OnAnyPlayerLevelAnimation(TapToBuildEntity&, const Vector3& source) {
    if (!isModeRunning()) return;
    FlyingLevel->Play(source.xy(), LevelLabel->object().position().xy(), playerLevel(), [this] {
        showLevel();
        moveBar();
    });
}

}  // namespace TapToBuild
