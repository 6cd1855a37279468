/*
 * Fills the list of towns with one card each and leads from there back into a town. Link creates
 * the cards without letting them answer; AddListeners closes the town's screen beneath and lets
 * them be tapped. Each card is locked, completed or current, judged by its index against the city
 * index, and gets its listeners accordingly. A card opens its town first and then calls
 * HideAndDestroy, which brings the current town back only if none is open.
 */
#include "features/meta/city/city_history.h"

#include "components/game.h"
#include "features/meta/city/city_config.h"
#include "features/meta/city/city_service.h"
#include "features/shared/settings/saga_map_config.h"
#include "framework/text/localization.h"

using City = CityBuildingService;

void CityBuildingHistoryUiView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    const std::vector<std::string>& keys = City::CityKeys();
    const auto keyCount = std::int32_t(keys.size());
    const UiRect* current = nullptr;
    // The list is filled up to the configured minimum: with 3 keys and a minimum of 5, cards 3 and
    // 4 are future towns. An empty key gets no card, but the towns after it keep their index and
    // number.
    for (std::int32_t i = 0; i < std::max(keyCount, Configs::CityBuilding->HistoryMinimumCities); ++i) {
        if (i < keyCount && keys[std::size_t(i)].empty()) continue;
        CityBuildingThumbnailUiView& thumbnail =
            ThumbnailTemplate.instantiate(&ScrollRect->Content->object());
        thumbnail.object().name(format("Town {0}", i + 1));
        thumbnail.Initialize(*this, i, i >= keyCount);
        thumbnail.Interactable(false);
        thumbnails_.push_back(&thumbnail);
        if (i == City::GetNormalizedCityIndex()) current = &thumbnail.rect();
    }
    ScrollRect->moved += {this, &CityBuildingHistoryUiView::OnValueChanged};
    ScrollRect->show(*current);
}

// Only now it covers the town.
void CityBuildingHistoryUiView::AddListeners() {
    City::CloseCityBuilder(false);
    for (const auto& thumbnail : thumbnails_) thumbnail->Interactable(true);
    CloseButton->AddClickListener([this](UiButtonBase&) { HideAndDestroy(); });
}

void CityBuildingHistoryUiView::RemoveListeners() {
    for (const auto& thumbnail : thumbnails_) thumbnail->Interactable(false);
    CloseButton->RemoveAllClickListeners();
}

// The back key does nothing while the screen is still arriving.
void CityBuildingHistoryUiView::GoBack() {
    if (hasArrived()) HideAndDestroy();
}

void CityBuildingHistoryUiView::HideAndDestroy() {
    // Cleared on the way out, so the next visit shows the progress bar on the current card rather
    // than the enter button.
    game().isCityEnterEnabled(false);
    Close();
    // A card that was tapped has already opened its town. Without this check the current one would
    // be opened on top of it.
    if (City::IsCityOpen()) return;
    if (Configs::SagaMap->SagaMapAlternativeView && game().isMainMenu())
        City::CreateViewCurrentCity();
    else if (City::IsCityBuildingAvailable())
        City::OpenCityBuilder();
}

void CityBuildingHistoryUiView::OnValueChanged(ScrollArea& area) {
    // The background moves against the list by half of ParalaxDelta to either side: with 200,
    // position 1 gives -100, the middle 0 and position 0 gives 100. Its x stays as it was.
    const float y = -ParalaxDelta * (area.verticalPosition() - 0.5f);
    BackgroundRect->anchoredPosition({BackgroundRect->anchoredPosition().x, y});
}

// --- one town ---

void CityBuildingThumbnailUiView::Initialize(CityBuildingHistoryUiView& screen, std::int32_t index,
                                             bool futureCity) {
    // With the city index at 2, cards 0 and 1 are completed, 2 is current and 3 is locked. A
    // future town stays locked even when the index has reached it, so after the last town there is
    // no current card.
    const bool isLocked = futureCity || index > City::CityIndex();
    const bool isCompleted = !isLocked && index < City::CityIndex();
    const bool isCurrent = !isLocked && !isCompleted;
    CityName->SetStaticText(futureCity ? City::GetFutureCityName(index) : City::GetCityName(index));
    Title->sprite(isCompleted ? CompletedTitle : NormalTitle);
    LockedContainer->active(isLocked);
    UnlockedContainer->active(!isLocked);
    CompletedContainer->active(isCompleted);
    ViewButton->object().active(isCompleted);
    EnterButton->object().active(isCurrent && game().isCityEnterEnabled());
    ProgressBarContainer->active(isCurrent && !game().isCityEnterEnabled());
    if (isLocked) return showLocked();

    const auto& pictures = Configs::CityBuilding->CityThumbnails;
    // There may be fewer pictures than towns; a card without one keeps the sprite it came with.
    if (index < std::ssize(pictures)) Thumbnail->sprite(pictures[std::size_t(index)]);
    if (isCompleted)
        showCompleted(screen, index);
    else
        showCurrent(screen);
}

void CityBuildingThumbnailUiView::Interactable(bool interactable) {
    InteractButton->IsInteractable = EnterButton->IsInteractable = ViewButton->IsInteractable = interactable;
}

void CityBuildingThumbnailUiView::showLocked() {
    Title->ownMaterial().number("_Grayscale", 1);
    CityName->Label->style(LockedName);
}

void CityBuildingThumbnailUiView::showCompleted(CityBuildingHistoryUiView& screen, std::int32_t index) {
    CityName->Label->style(CompletedName);
    // The finished town has to be created before the screen hides, as HideAndDestroy would
    // otherwise bring back the current one.
    ViewButton->AddClickListener([&screen, index](UiButtonBase&) {
        City::CreateViewCompletedCity(index);
        screen.HideAndDestroy();
    });
}

void CityBuildingThumbnailUiView::showCurrent(CityBuildingHistoryUiView& screen) {
    // Closing first makes sure that a fresh screen is opened for the current town, rather than one
    // from before staying up.
    const auto enter = [&screen](UiButtonBase&) {
        City::CloseCityBuilder(false);
        City::OpenCityBuilder();
        screen.HideAndDestroy();
    };
    // In this case only the enter button leads in. The card itself gets no listener, and the
    // progress isn't filled in because its bar is hidden.
    if (game().isCityEnterEnabled()) {
        EnterButton->AddClickListener(enter);
        EnterButton->object().localScale({});
        Tween::scale(EnterButton, 1, 0.5f).ease(EnterInCurve).delay(0.2f);
        return;
    }
    InteractButton->AddClickListener(enter);
    const float progress = City::GetCurrentCityProgress();
    // The cast drops the fraction: 0.666 is shown as 66, and 0.999 still as 99, so 100 appears
    // only once the progress is complete.
    ProgressText->text(format(Localization::find("Number.Percent"), std::int32_t(progress * 100)));
    ProgressFill->fill(progress);
}
