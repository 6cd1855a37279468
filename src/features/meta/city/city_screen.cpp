/*
 * Runs a town's screen: building the current town, visiting a finished one, or standing in the
 * background behind the menu. Link picks between building and showing by a flag on the entity, and
 * the view mode in the game context decides which controls are seen. Changes of mode and the
 * completion of the town arrive through listeners; the first slides the controls in or out, the
 * second freezes the buttons and starts the celebration. The celebration then leads on to the
 * history, to the next town or out. An additional check compares a town's scene object with its
 * config.
 */
#include "features/meta/city/city_screen.h"

#include "components/audio.h"
#include "components/game.h"
#include "engine/scene/delayed_call.h"
#include "features/meta/city/city_config.h"
#include "features/meta/city/city_service.h"
#include "features/shared/settings/level_settings.h"
#include "framework/audio/audio.h"
#include "framework/services/taptic_feedback_service.h"
#include "framework/text/localization.h"
#include "ui/modal/go_back.h"
#include "ui/modal/modal_zunder_view.h"
#include "ui/modal/popup_background.h"

using City = CityBuildingService;

void GenericCityView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddAnyCityCompletedListener(*this);
    entity.AddAnyCityViewModeListener(*this);
    // The resting places are noted before anything slides, since slideControls moves the parts
    // away and needs to know where to bring them back to.
    topBarPlace_ = TopUiContainer->anchoredPosition();
    closeButtonPlace_ = CloseButton->rect().anchoredPosition();
    standBeneathModalViews();
    if (entity.isCityForceCompleted())
        showFinished();
    else
        beginBuilding();

    CityCompletedUi->Hide();
    CityTitle->SetStaticText(City::GetCityName(game().cityViewMode().Index));
    // The coins are hidden while visiting a finished town, where nothing is for sale. The controls
    // are hidden only in the background.
    Coins->object().active(mode() != CityViewMode::View);
    Controls->object().active(mode() != CityViewMode::BackgroundView);
    showButtons();
    CloseButton->AddClickListener([this](UiButtonBase&) { Leave(); });
    HistoryButton->AddClickListener([this](UiButtonBase&) {
        // The button is also disabled during the first upgrade, but this test covers the
        // celebration too.
        if (mayLeave()) City::OpenCityHistory(false);
    });
}

// The back key is given up before the view is unlinked, so it doesn't go on calling a screen that
// has left.
void GenericCityView::Unlink() {
    answerBackKey(false);
    ZunderView::Unlink();
}

CityViewMode GenericCityView::mode() const { return game().cityViewMode().Value; }

void GenericCityView::beginBuilding() {
    isBuilding_ = true;
    for (GenericCityElement* element : object().allBelow<GenericCityElement>(true)) element->beginBuilding();
    for (GenericCityButton* button : object().allBelow<GenericCityButton>(true)) button->beginBuilding();
    // A town may come without a tutorial. Once it has been completed, its object is removed
    // instead of being started.
    if (!Tutorial) return;
    if (game().isCityTutorialCompleted())
        Tutorial->object().destroy();
    else
        Tutorial->begin();
}

void GenericCityView::showFinished() {
    for (GenericCityElement* element : object().allBelow<GenericCityElement>(true)) element->showFinished();
    for (GenericCityButton* button : object().allBelow<GenericCityButton>(true)) button->showFinished();
    if (Tutorial) Tutorial->object().destroy();
}

// The screen or popup that has led here is still on its way out.
void GenericCityView::standBeneathModalViews() {
    const std::vector<SceneObject*>& siblings = object().parent()->children();
    const auto lowest = std::ranges::find_if(siblings, [](const SceneObject* sibling) {
        return sibling->active() && (sibling->get<ModalZunderView>() || sibling->get<UiPopupBackground>());
    });
    // Later siblings are drawn over earlier ones, so taking the place of the lowest active modal
    // view or popup background puts the town behind it and all that follow. Without such a sibling
    // the town stays where it is.
    if (lowest != siblings.end()) object().siblingIndex((*lowest)->siblingIndex());
}

void GenericCityView::showButtons() {
    const bool isInFront = mode() != CityViewMode::BackgroundView;
    CloseButton->object().active(isInFront);
    HistoryButton->object().active(isInFront && Configs::CityBuilding->CityBuildingHistoryEnabled);
}

void GenericCityView::OnAnyCityViewMode(GameEntity&, CityViewMode mode, std::int32_t index) {
    if (!LinkedEntity() || !LinkedEntity()->isCity()) return;  // the news is for the town that follows
    const bool isInFront = mode != CityViewMode::BackgroundView;
    // As the first sibling it lies behind everything else under the same parent.
    if (!isInFront) object().makeFirstSibling();
    CityTitle->SetStaticText(City::GetCityName(index));  // the language may have changed in the menu
    answerBackKey(isInFront);
    slideControls(isInFront);
}

void GenericCityView::slideControls(bool isComing) {
    constexpr float Seconds = 0.5f;
    // A slide still running is stopped first. Otherwise a fade out that was overtaken by the
    // controls' return could complete later and switch them off again.
    slide_.kill();
    TweenSequence slide(this);
    const auto move = [&](UiRect& part, Vector2 place, Vector2 away) {
        // Each part is set to the end it leaves from: the top bar comes from y 300 and the close
        // button from x -250, and on the way out they start from their resting places.
        part.anchoredPosition(isComing ? away : place);
        slide.insert(0, Tween::moveAnchored(part, isComing ? place : away, Seconds).ease(Ease::OutCubic));
    };
    move(*TopUiContainer, topBarPlace_, {topBarPlace_.x, 300});
    move(CloseButton->rect(), closeButtonPlace_, {-250, closeButtonPlace_.y});
    Controls->interactable(isComing);
    // Coming in, the controls have to be active and opaque before they move. Going out, they stop
    // answering at once but stay active until the fade has ended, or they would vanish without
    // one.
    if (isComing) {
        showButtons();
        Controls->alpha(1);
        Controls->object().active(true);
    } else {
        slide.insert(0, Tween::fade(Controls, 0, Seconds)).whenCompleted([this] {
            Controls->object().active(false);
            showButtons();
        });
    }
    slide_ = slide;
}

void GenericCityView::answerBackKey(bool answers) {
    // Acts only when the answer changes, so taking and returning the key stay in pairs. Two
    // changes to the front take it once, and leaving without ever having held it returns nothing.
    if (std::exchange(hasBackKey_, answers) == answers) return;
    if (answers)
        takeBackKey(app(), {this, &GenericCityView::Leave});
    else
        returnBackKey(app(), {this, &GenericCityView::Leave});
}

// Neither the first upgrade nor the celebration can be skipped. The celebration covers the ways out, which
// wait for the upgrade in full view.
bool GenericCityView::mayLeave() const {
    return !awaitsFirstUpgrade() && !CityCompletedUi->object().active();
}

// A finished town never sets isBuilding_, so a visitor can leave it whatever the state of the
// tutorial.
bool GenericCityView::awaitsFirstUpgrade() const { return isBuilding_ && !game().isCityTutorialCompleted(); }

// Asked in every step because the tutorial can be completed while the screen is open, and the
// buttons have to come alive then.
void GenericCityView::eachStep() {
    CloseButton->IsEnabled(!awaitsFirstUpgrade());
    HistoryButton->IsEnabled(!awaitsFirstUpgrade());
}

// Reached from the close button and from the back key. The key knows nothing of the button being
// disabled, so the test has to be made here as well. A visited town leads back to the history, the
// others simply close.
void GenericCityView::Leave() {
    if (!mayLeave()) return;
    if (mode() == CityViewMode::View)
        City::OpenCityHistory(false);
    else
        City::CloseCityBuilder(false);
}

// From here on the prices are the next town's, so the buttons stop following them first.
void GenericCityView::OnAnyCityCompleted(GameEntity&) {
    // The exchange lets the celebration start once at most, and not at all for a town that was
    // only shown. It stands last, so news for a view without a city entity doesn't use it up.
    if (!LinkedEntity() || !LinkedEntity()->isCity() || !std::exchange(isBuilding_, false)) return;
    if (mode() == CityViewMode::BackgroundView) City::CreateCurrentCity();
    for (GenericCityButton* button : object().allBelow<GenericCityButton>(true)) button->freeze();
    // finishCity runs before Show does and returns the coins that the celebration announces.
    CityCompletedUi->Show(City::finishCity());
}

// Checks a town's scene object against the config of the same key, which is what follows the
// common prefix in its name. An object named otherwise has no faults to report, and without a
// config there is nothing further to compare.
std::vector<std::string> GenericCityView::faults() const {
    const std::string prefix = CityConfig::viewAddress(""), name = object().name();
    if (!name.starts_with(prefix)) return {};
    const std::string address = CityConfig::address(name.substr(prefix.size()));
    const auto config = AssetLibrary::load<CityConfig>(address);
    if (!config) return {"there is no " + address};

    std::vector<std::string> found;
    std::set<std::int32_t> sold;
    for (const GenericCityButton* button : object().allBelow<GenericCityButton>(true)) {
        if (!button->Target) continue;
        const std::int32_t index = button->Target->ElementIndex;
        const std::size_t prices = config->costsOf(index).size();
        // Stages include the empty plot, while pips stand for upgrades: two prices call for three
        // stages and two pips.
        if (button->Target->Stages.size() != prices + 1 || button->LevelIcons.size() != prices)
            found.push_back(format("the stages and pips of element {0} don't fit {1}", index, address));
        sold.insert(index);
    }
    // The set counts an element once even if two buttons sell it. Only the numbers are compared,
    // not which elements they are.
    if (sold.size() != config->ElementConfigs.size())
        found.push_back("not every element of " + address + " has a button");
    return found;
}

// --- the celebration ---

// It stops touches from the first moment, while the finished town is still seen through it.
void GenericCityCompletedUi::Show(std::int32_t reward) {
    // By now the finished town has been counted, so this asks about the one after it. The answer
    // picks the button's text and whether the label for completed content is shown.
    const bool hasNext = City::IsCityBuildingAvailable();
    object().active(true);
    NextCityButton->Label->SetLocalizedText(hasNext ? "CityBuilding.Button.NextCity"
                                                    : "CityBuilding.Button.Back");
    ContentCompletedLabel->object().active(!hasNext);
    GoldRewardLabel->SetStaticText(Localization::CityBuildingCompleteCoinsReward(toText(reward)));
    GoldRewardLabel->alpha(0);
    CanvasGroup->alpha(0);
    // The button gets its listener only when the fade begins after the delay, so a tap on the
    // still invisible screen leads nowhere. The reward follows once the rest is fully seen.
    Tween::fade(CanvasGroup, 1, 0.5f)
        .delay(Configs::CityBuilding->CityCompleteDelay)
        .whenStarted(
            [this] { NextCityButton->AddClickListener({this, &GenericCityCompletedUi::OnNextButton}); })
        .whenCompleted([this] { Tween::fade(GoldRewardLabel, 1, 0.3f); });
    celebrate();
}

void GenericCityCompletedUi::celebrate() {
    TapticFeedbackService::Instance().Impact(ImpactFeedback::Medium);
    CreateGameAudio(audio(), Configs::Level->LevelCompleteConfettiSfx).AddVolume(0.3f);
    // The second sound comes 0.2 seconds after the confetti, counted in real time and so
    // independent of the game's time scale.
    callLater(this, 0.2f, [] { CreateGameAudio(audio(), Configs::Level->LevelCompleteSfx); }).realTime();
    CompletedParticles->play();
}

// Show adds a listener each time, so it is taken off here; otherwise a second celebration would
// answer one tap twice.
void GenericCityCompletedUi::whenDisabled() {
    if (NextCityButton) NextCityButton->RemoveAllClickListeners();
}

void GenericCityCompletedUi::OnNextButton(UiButtonBase&) {
    // Blocks a second tap, which would otherwise open or close the screens again while they are
    // changing.
    NextCityButton->IsInteractable = false;
    if (!City::IsCityBuildingAvailable()) {
        CompletedParticles->stop();
        Hide();
        City::CloseCityBuilder(false);
    } else if (Configs::CityBuilding->CityBuildingHistoryEnabled) {
        City::OpenCityHistory(true);
    } else {
        // The open screen belongs to the finished town, so it is closed before the next one is
        // opened in its place.
        City::CloseCityBuilder(false);
        City::OpenCityBuilder();
    }
}
