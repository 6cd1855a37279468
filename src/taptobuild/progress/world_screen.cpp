/*
 * Builds the map of the selected world, and the popups and the button that lead to it or on from
 * it. WorldMainScreenView::Link takes from its entity a discovered board and an offer of prestige,
 * lays out islands and bridges, and sets the pointer. A tap ends in OnClick, which loads the board
 * if another one is loaded, and closes the map. Prestige is only requested here, by an entity of
 * its own. Whoever opens the map must put both components on its entity before Link reads them.
 */
#include "taptobuild/progress/world_screen.h"

#include "engine/scene/delayed_call.h"
#include "framework/helpers/assets.h"
#include "framework/text/localization.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/texts.h"

namespace TapToBuild {

// Null if findObject does not find the quest's target.
static std::shared_ptr<Sprite> wonderOf(const BoardMapData& board) {
    const BoardObjectConfig* wonder = findObject(board.Quest.TargetId);
    return wonder ? wonder->sprite() : nullptr;
}

// Apart from the first, odd islands lie at the right and even ones at the left. With last = 4,
// islands 0 to 4 show First, Right, Left, Right and nothing.
void WorldLinkView::SetIndex(int index, int last) {
    First->active(index != last && index == 0);
    Left->active(index != last && index > 0 && index % 2 == 0);
    Right->active(index != last && index % 2 == 1);
}

void WorldUiView::Setup(const BoardMapData& board, bool isJustDiscovered,
                        std::function<void()> whenUnlocked) {
    const OrderStatus status = board.GetOrderStatus();
    const float progress = board.GetProgress();
    // The board just discovered counts as reached even if IsBoardUnlocked does not say so yet.
    const bool isReached = isJustDiscovered || board.IsBoardUnlocked();
    canBeEntered_ = isReached && status != OrderStatus::Collected;

    Island->sprite(Assets::Load<Sprite>(board.Island.address()));
    IconImage->sprite(wonderOf(board));
    IconImage->object().active(isReached);
    // The tint is laid on but not taken off again, so Setup needs a fresh island, as addIslands
    // makes.
    if (!isReached) Island->color(InactiveTint);
    InactiveParent->active(!isReached);
    ActiveParent->active(isReached && status != OrderStatus::Completed);
    CompletedParent->active(progress >= 1);
    CollectedParent->active(status == OrderStatus::Collected);
    ProgressImage->fill(progress);
    // Cut, not rounded: 0.996 shows as 99.
    ProgressLabel->Text(format(Localization::find("Number.Percent"), int(progress * 100)));
    JustUnlockedParent->active(isJustDiscovered && progress == 0);
    // If the effect does not play, whenUnlocked is dropped, so the pointer must stand on the right
    // island from the start.
    if (JustUnlockedParent->active()) playUnlock(std::move(whenUnlocked));
}

void WorldUiView::playUnlock(std::function<void()> whenDone) {
    FlareImage->localScale({});
    NewLabel->localScale({});
    playSound(Configs::TapToBuildEffects->BoardUnlockedSFX);
    // Grows for 0.6 s, stays for 1 s and shrinks for 0.3 s, so whenDone comes after about 1.9 s,
    // once the parent is hidden.
    TweenSequence(this)
        .append(Tween::scale(NewLabel, 1, 0.6f).ease(Ease::OutBack))
        .join(Tween::scale(FlareImage, 1, 0.6f))
        .interval(1)
        .append(Tween::scale(NewLabel, 0, 0.3f))
        .join(Tween::scale(FlareImage, 0, 0.3f))
        .call([this] { JustUnlockedParent->active(false); })
        .call(std::move(whenDone));
}

void CurrentBoardPointerView::eachStep() {
    LabelRectTransform->localAngles({0, 0, 2.5f * float(std::sin(Clock::time() * 5))});
}

void WorldMainScreenView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    const WorldData& world = selectedWorld();
    if (entity.hasDiscoveredBoardIndex()) discovered_ = entity.discoveredBoardIndex().Value;
    const int current = discovered_.value_or(BoardService::LastBoardIndex());
    WorldLabel->Text(
        filledText("TapToBuild.World.Title", "number", ToRoman(mode().selectedWorld().Value + 1)));
    BackgroundGradient->color(world.WorldTopColor);
    const Color top = world.WorldTopColor, bottom = world.WorldBottomColor;
    // The part of the top colour that gives the bottom one: 0.2 below 0.8 gives 0.25. A channel
    // that is 0 at the top would divide by zero, and takes 1 instead.
    const auto ratio = [](float lower, float upper) { return upper > 0 ? lower / upper : 1; };
    BackgroundGradient->lowerTint({ratio(bottom.r, top.r), ratio(bottom.g, top.g), ratio(bottom.b, top.b)});
    Sea->sprite(Assets::Load<Sprite>(world.Sea.address()));

    BackButton->object().active(!discovered_);
    TapToPlayButton->object().active(discovered_.has_value());
    on(*TapToPlayButton, [this, current] { OnClick(current); });
    Tween::scale(TapToPlayButton, 1.07f, 0.6f).ease(Ease::InOutSine).yoyo();

    addIslands(current);
    // The same test as for the effect in Setup: for a new board 3 the pointer waits on island 2
    // until the effect is over and calls pointAt. Board 0 has none before it, so the pointer
    // starts there.
    const bool isOnTheWay = discovered_ && world.GetBoard(current)->GetProgress() == 0;
    pointAt(isOnTheWay ? std::max(current - 1, 0) : current);
    if (entity.isPrestigeOffer() && !Configs::TapToBuildWorld->IsLastWorld(mode().selectedWorld().Value)) {
        // The screen may close or the mode end within this second, so both are checked when the
        // call comes. The handle is kept for OnClick, which can bring the call forward.
        offer_ = callLater(this, 1, [this] {
            if (LinkedEntity() && isModeRunning()) CreateGamePopup("WorldCompletedPopup");
        });
    }
}

// From the middle of the content's lower edge.
Vector2 WorldMainScreenView::placeOf(int index) const {
    // With the default Step and Margin, islands 0, 1 and 2 stand at (0, 520), (210, 940) and
    // (-210, 1360).
    const float side = index == 0 ? 0 : index % 2 == 1 ? 1 : -1;
    return {side * Step.x, Margin + float(index) * Step.y};
}

// Nearer islands lie over further ones, the bridges over both, and the pointer over all.
void WorldMainScreenView::addIslands(int current) {
    const WorldData& world = selectedWorld();
    const int last = world.boardCount() - 1;
    SceneObject& content = ContentParent->object();
    // At least as high as the visible area, even if the world has few boards.
    ContentParent->sizeDelta({0, std::max(placeOf(last).y + Margin, ScrollRect->rect().size().y)});
    for (int index = last; index >= 0; --index) {
        WorldUiView& island = WorldTemplate.instantiate(&content);
        island.object().name(format("Board{0}", index + 1));
        island.rect().anchoredPosition(placeOf(index));
        island.Setup(*world.GetBoard(index), discovered_ == index, [this, index] { pointAt(index); });
        // Without a discovery, locked and collected islands do not answer taps. With one, all do,
        // since OnClick then ignores their index.
        if (island.canBeEntered() || discovered_) on(*island.Button, [this, index] { OnClick(index); });
        if (index == current) ScrollRect->show(island.rect(), 0.55f);
    }
    // The last island gets a bridge too, but SetIndex shows no part of it.
    for (int index = 0; index <= last; ++index) {
        WorldLinkView& bridge = LinkTemplate.instantiate(&content);
        bridge.rect().anchoredPosition(placeOf(index));
        bridge.SetIndex(index, last);
    }
    BoardPointerView->object().makeLastSibling();
}

// Who taps on before the next world has been offered is asked first.
void WorldMainScreenView::OnClick(int index) {
    if (offer_.isActive()) return offer_.complete();
    const BoardMapData& board = *selectedWorld().GetBoard(discovered_.value_or(index));
    // For the board that is already loaded, closing the map is enough.
    if (!mode().hasLoadedBoard() || loadedBoard().SaveKey != board.SaveKey) {
        mode().ReplaceSelectedBoard(board.SaveKey, BoardType::World);
        BoardService::LoadSelectedBoardWithClouds();
    }
    Close();
}

void WorldCompletedPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    on(*PrestigeButton, [this] {
        // PrestigeSystem answers this, and closes the map behind the popup as well.
        mode().CreateEntity().isRequestPrestige(true);
        Close();
    });
}

void BoardCompletedPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    WonderImage->sprite(wonderOf(loadedBoard()));
    on(*OpenButton, [this] {
        const TapToBuildEntity& own = *LinkedEntity();
        TapToBuildEntity& screen = CreateGameScreen("WorldMainScreen");
        // Without an index the map opens as an ordinary one, with its way back.
        if (own.hasDiscoveredBoardIndex()) screen.AddDiscoveredBoardIndex(own.discoveredBoardIndex().Value);
        screen.isPrestigeOffer(own.isPrestigeOffer());
        Close();
    });
}

bool WorldMapButtonView::isShown() const {
    // Hidden on the first board, which is 0, and on one outside the selected world, which is -1.
    return mode().hasLoadedBoard() && selectedWorld().GetBoardIndex(loadedBoard().SaveKey) > 0;
}

// The voyage to the next world waits here for a player who has put it off.
static bool isVoyageOpen() {
    return selectedWorld().IsLastBoard(BoardService::LastBoardIndex()) &&
           loadedBoard().GetOrderStatus() == OrderStatus::Collected &&
           !Configs::TapToBuildWorld->IsLastWorld(mode().selectedWorld().Value);
}

void WorldMapButtonView::refresh() { Marker->active(isVoyageOpen()); }

void WorldMapButtonView::OnClick() { CreateGameScreen("WorldMainScreen").isPrestigeOffer(isVoyageOpen()); }

}  // namespace TapToBuild
