#include "features/meta/daily_race/race_popups.h"

#include "components/game.h"
#include "features/meta/daily_race/race_service.h"
#include "framework/text/localization.h"

static std::string goalText() { return toText(Configs::DailyRace->DailyRaceGoalLevels); }

// --- the offer ---

void DailyRaceStartPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ContestPopupView::Link(contexts, entity);
    const ScriptableDailyRaceConfig& config = *Configs::DailyRace;
    game().ReplaceDailyRaceStartTime(Clock::now());
    DescriptionLabel->SetStaticText(Localization::DailyRaceStartPopupDesc(goalText()));
    RewardLabel->SetStaticText(config.rewardText(0));
    FreeButton->object().active(!config.EnableDailyRaceEntryRv);
    RewardVideoButton->object().active(config.EnableDailyRaceEntryRv);
}

void DailyRaceStartPopupView::AddListeners() {
    on(*FreeButton, [this] { OnFreeButtonClicked(); });
    on(*RewardVideoButton,
       [this] { settleForVideo({"daily_race", "daily_race_start", ""}, [this] { OnFreeButtonClicked(); }); });
    on(*CancelButton, [this] {
        settle();
        DailyRaceService::decline();
        Close();
    });
}

void DailyRaceStartPopupView::OnFreeButtonClicked() {
    settle();
    DailyRaceService::accept();
    Tween::fade(ButtonGroup, 0, 0.2f);
    Close();
}

// --- the standings ---

void DailyRaceRankBarView::show(const GameEntity& racer, std::int32_t place) {
    const ScriptableDailyRaceConfig& config = *Configs::DailyRace;
    const bool isPlayer = racer.isDailyRaceSelf();
    const std::int32_t levels = racer.dailyRaceLevelAmount().Value;
    Badge->show(place);
    Racer->sprite(RacerSprites.at(std::size_t(racer.dailyRacePlayerId().Value)));
    SelfArrow->active(isPlayer);
    NameLabel->SetStaticText(isPlayer ? Localization::DailyRaceStartPopupYou()
                                      : racer.dailyRacePlayerName().Value);
    LevelLabel->SetStaticText(toText(levels));
    LevelDescLabel->SetLocalizedText(levels == 1 ? "DailyRace.Level" : "DailyRace.Levels");
    RewardNode->active(place < ScriptableDailyRaceConfig::PaidPlaces);
    RewardLabel->SetStaticText(config.rewardText(place));
    if (isPlayer) RaceLevelSlider->sprite(PlayerFill);
    RaceLevelSlider->fill(0);
    progress_ = float(levels) / float(std::max(config.DailyRaceGoalLevels, 1));
}

void DailyRaceRankBarView::slideIn(TweenSequence& entrance, std::int32_t place) {
    const float start = 0.13f * float(place), y = float(2 - place) * 144;
    rect().anchoredPosition({0, y - 200});
    Group->alpha(0);
    entrance.insert(start, Tween::moveAnchored(*this, {0, y}, 0.4f).ease(Ease::OutBack))
        .insert(start + 0.1f, Tween::fade(Group, 1, 0.3f))
        .insert(start + 0.4f, Tween::fill(RaceLevelSlider, progress_, 0.3f));
}

void DailyRaceDetailPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ContestPopupView::Link(contexts, entity);
    DescLabel->SetStaticText(Localization::DailyRaceRacePopupDesc(goalText()));
    for (std::int32_t place = 0; const GameEntity* racer : DailyRaceService::racersByPlace()) {
        Rows.at(std::size_t(place))->show(*racer, place);
        ++place;
    }
}

void DailyRaceDetailPopupView::enter(TweenSequence& entrance) {
    for (std::int32_t place = 0; const auto& row : Rows) row->slideIn(entrance, place++);
}

void DailyRaceDetailPopupView::AddListeners() {
    on(*ContinueButton, [this] { Close(); });
}

// --- the result ---

void DailyRaceEndPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ContestPopupView::Link(contexts, entity);
    const std::int32_t place = DailyRaceService::playersPlace();
    const bool isPaid = place < ScriptableDailyRaceConfig::PaidPlaces;
    hasPrize_ = Configs::DailyRace->rewardOf(place).has_value();
    GoodRewards->active(isPaid);
    CollectButton->object().active(isPaid);
    BadRewards->active(!isPaid);
    ContinueButton->object().active(!isPaid);
    RewardCanvasGroup->alpha(0);
    if (isPaid) {
        const std::string suffix = Localization::find(Suffix.at(std::size_t(place)));
        DescLabel->SetStaticText(Localization::DailyRaceEndPopupGoodDesc(toText(place + 1) + suffix));
        TrophyImage->show(place);
        RewardLabel->SetStaticText(Configs::DailyRace->rewardText(place));
    } else {
        DescLabel->SetStaticText(Localization::DailyRaceEndPopupBadDesc());
        BadgeImage->show(place);
    }
    DailyRaceService::finish();
}

void DailyRaceEndPopupView::enter(TweenSequence& entrance) {
    if (!hasPrize_) return;
    constexpr float Start = 0.8f;
    LightImage->localScale({});
    entrance.insert(Start, Tween::moveAnchored(TrophyImage, {RewardTargetPos.x, 0}, 0.3f))
        .insert(Start, Tween::moveAnchored(RewardCanvasGroup, {RewardTargetPos.y, 0}, 0.5f))
        .insert(Start + 0.1f, Tween::fade(RewardCanvasGroup, 1, 0.5f))
        .insert(Start + 0.6f, Tween::scale(LightImage, 1, 0.4f).ease(Ease::OutBack));
}

void DailyRaceEndPopupView::AddListeners() {
    on(*CollectButton, [this] { OnCollectButtonClicked(); });
    on(*ContinueButton, [this] { leave(); });
}

// It stays until the coins have landed.
void DailyRaceEndPopupView::OnCollectButtonClicked() {
    settle();
    CollectButton->IsInteractable = false;
    DailyRaceService::collect(CoinIcon->position().xy());
    later(2, [this] { leave(); });
}

void DailyRaceEndPopupView::leave() {
    settle();
    Close();
    DailyRaceService::close();
}
