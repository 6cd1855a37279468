/*
 * Builds the journal from the configured chains and the set of discovered ids. On opening, the
 * main screen works out each chain's progress and makes a page and a toggle for it; the page keeps
 * the ids and makes its cells when it becomes visible. The cells are placed in a winding order
 * with two lines through them, one for the whole chain and one as far as the progress goes.
 */
#include "taptobuild/discovery/journal.h"

#include "framework/helpers/numbers.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

static bool isDiscovered(const std::string& id) { return mode().discoveredObjects().Value->contains(id); }

// Counts members wherever they stand in the chain: with the first and third of six discovered it
// is 2.
static int progressOf(const DisplayedMergeChainConfig& chain) {
    return int(std::ranges::count_if(chain.ObjectIds, &isDiscovered));
}

bool DiscoveryButtonView::isShown() const {
    return playerLevel() >= Configs::TapToBuild->DiscoveryMenuUnlockLevel;
}

void DiscoveryButtonView::OnClick() { CreateGameScreen("DiscoveryMainScreen"); }

void DiscoveryMainCellView::Setup(std::shared_ptr<Sprite> sprite, bool isDiscovered) {
    Image->sprite(std::move(sprite));
    Image->material(isDiscovered ? nullptr : SilhouetteMaterial);
}

void DiscoveryPageView::Setup(const DisplayedMergeChainConfig& chain, int progress) {
    const int count = int(chain.ObjectIds.size());
    TitleLabel->SetLocalizedText(chain.DisplayName);
    TitleLabel->object().active(progress > 0);
    UnknownTitleObject->active(progress == 0);
    Label->Text(format("{0} / {1}", progress, count));
    Progress->fill(GetNormalizedFactor(progress, count));
    unplacedIds_ = chain.ObjectIds;
    progress_ = progress;
}

void DiscoveryPageView::OnVisible() {
    BaseSwipableScreen::OnVisible();
    // addCells() empties the list, so later visits stop here. While the mode isn't running, the
    // ids are kept for a later call.
    if (unplacedIds_.empty() || !isModeRunning()) return;
    drawLines(addCells());
    // A long chain becomes smaller.
    const float needed = CellParent->preferredSize(CellParent->rect().size().x).y;
    // With 900 units of room and 1200 needed the scale is 0.75; the limit of 1 keeps short chains
    // from growing.
    CellParent->object().localScale(One * std::min(CellParent->rect().size().y / needed, 1.f));
}

// Every second row runs from right to left.
std::vector<SceneObject*> DiscoveryPageView::addCells() {
    std::vector<SceneObject*> cells;
    for (const std::string& id : std::exchange(unplacedIds_, {})) {
        const BoardObjectConfig* config = findObject(id);
        if (!config) continue;
        DiscoveryMainCellView& cell = CellTemplate.instantiate(&CellParent->object());
        cell.Setup(config->sprite(), isDiscovered(id));
        // The grid fills its two columns in sibling order. The fourth of every four cells takes
        // the index of the third and pushes it one on, so the rows read 0 1, 3 2, 4 5, 7 6. The
        // returned vector keeps the chain's order, which drawLines() follows.
        if (cells.size() % 4 == 3) cell.object().siblingIndex(cells.back()->siblingIndex());
        cells.push_back(&cell.object());
    }
    return cells;
}

void DiscoveryPageView::drawLines(const std::vector<SceneObject*>& cells) {
    // From the end of one row outwards and down to the beginning of the next, in cells.
    constexpr Vector2 Bend[] = {{0.2f, -0.1f}, {0.3f, -0.2f}, {0.5f, -0.5f},
                                {0.3f, -0.8f}, {0.2f, -0.9f}, {0.1f, -1}};
    // The cells are new, so the grid has to be arranged before their positions are read.
    CellParent->rect().arrange();
    const Vector2 pitch = CellParent->cellSize() + CellParent->spacing();
    std::vector<Vector2> whole, done;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const Vector2 middle = cells[i]->localPosition().xy();
        const Vector2 outwards{middle.x >= 0 ? pitch.x : -pitch.x, pitch.y};
        whole.push_back(middle + Vector2{0.1f, 0} * outwards);
        if (i % 2 == 1 && i + 1 < cells.size()) {
            // With a pitch of 200 by 200 and a cell at (100, 300), the bend reaches out to (200,
            // 200) and ends at (120, 100), just where the cell below adds its own point.
            for (const Vector2 step : Bend) whole.push_back(middle + step * outwards);
        }
        // Copied after the bend was added, so at progress 2 of 4 the line already reaches the
        // third cell.
        if (int(i) < progress_) done = whole;
    }
    Line->points(std::move(whole));
    ProgressLine->points(std::move(done));
}

void DiscoveryPageToggleView::show(const std::shared_ptr<Sprite>& sprite, bool isDiscovered) {
    for (const Ref<UiImage>& icon : IconImages) {
        icon->sprite(sprite);
        icon->material(isDiscovered ? nullptr : SilhouetteMaterial);
    }
}

void DiscoveryMainScreenView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    const auto& chains = Configs::TapToBuildBoardObject->DisplayedMergeChains;
    int initial = 0;
    for (int index = 0; const DisplayedMergeChainConfig& chain : chains) {
        // An undiscovered beacon chain moves the start to the second page. It has to come before
        // the chain that the entity names, or it would overwrite that choice.
        if (entity.hasVisualAsset() && entity.visualAsset().Value == chain.Type)
            initial = index;
        else if (chain.Type == "beacon" && progressOf(chain) == 0)
            initial = 1;
        ++index;
    }
    for (int index = 0; index < int(chains.size()); ++index)
        addPage(chains[std::size_t(index)], index, index == initial);
    Tabs->Refresh(initial);
}

// The toggle shows the furthest that the player has come.
void DiscoveryMainScreenView::addPage(const DisplayedMergeChainConfig& chain, int index, bool isInitial) {
    const int progress = progressOf(chain);
    const BoardObjectConfig* shown = nullptr;
    for (const std::string& id : chain.ObjectIds) {
        // Of A, B, C and D with A and C discovered, this ends at C. With none discovered it stays
        // at A, which the toggle then shows as a silhouette.
        if (!shown || isDiscovered(id)) shown = findObject(id);
    }
    DiscoveryPageView& page = PageTemplate.instantiate(&Tabs->Content->object());
    page.Setup(chain, progress);
    DiscoveryPageToggleView& toggle = ToggleTemplate.instantiate(&Tabs->Pagination->object());
    toggle.show(shown ? shown->sprite() : nullptr, progress > 0);
    toggle.Setup(isInitial, index, {this, &DiscoveryMainScreenView::OnPagePicked});
    Tabs->AddScreen(page, toggle);
}

void DiscoveryMainScreenView::OnPagePicked(int index) {
    if (!isModeRunning()) return;
    Tabs->SetScreen(index, false);
    playSound(Configs::TapToBuildEffects->DiscoveryJournalObjectSelectAudio);
}

}  // namespace TapToBuild
