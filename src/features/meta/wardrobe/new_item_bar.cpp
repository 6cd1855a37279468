/*
 * Shows progress towards the next item of a level set and animates one step of it. whenEnabled
 * makes the bar transparent and starts show, which waits for the layout, asks the config for the
 * current stretch and builds one tween sequence. showStep adds the counting to that sequence,
 * while showComingSoon sets its texts and pictures at once. The number of completed levels decides
 * both whether the bar appears and what it counts.
 */
#include "features/meta/wardrobe/new_item_bar.h"

#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/core/asset_library.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/text/localization.h"

std::shared_ptr<NewItemsUnlockConfig> NewItemsUnlockConfig::Load() {
    return AssetLibrary::load<NewItemsUnlockConfig>("NewItemsUnlockConfig");
}

bool NewItemsUnlockConfig::Save() const {
    return Files::write("_Coilvane/Features/UnlockItems/Resources/NewItemsUnlockConfig.json",
                        write(*this).text(true));
}

// The stretch runs from the level of the item before, or 0, to the first item above currentLevel.
// With items at 5 and 12, level 7 gives 5 to 12, and so does level 5; level 12 gives nothing, as
// does an unknown set.
std::optional<NewItemUnlockProgress> NewItemsUnlockConfig::GetUnlockProgress(
    std::int32_t levelSet, std::int32_t currentLevel) const {
    const auto set = std::ranges::find(sets, levelSet, &LevelSetNewItems::levelSet);
    if (set == sets.end()) return {};
    std::int32_t start = 0;
    for (const ItemUnlockInfo& next : set->items) {
        if (currentLevel < next.level) return NewItemUnlockProgress{next.item, start, next.level};
        start = next.level;
    }
    return {};
}

std::vector<std::string> NewItemsUnlockConfig::faults() const {
    std::vector<std::string> found;
    for (const LevelSetNewItems& set : sets) {
        // Equal levels count as a fault too: of two items at the same level GetUnlockProgress can
        // only reach the first.
        if (std::ranges::adjacent_find(set.items, std::greater_equal(), &ItemUnlockInfo::level) !=
            set.items.end())
            found.push_back(format("the items of level set {0} don't rise by level", set.levelSet));
    }
    return found;
}

bool NewItemBar::BarUnlocked() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    return config.NewItemBarEnabled && LevelService::CompletedLevels() + 1 >= config.NewItemBarUnlockLevel;
}

void NewItemBar::whenEnabled() {
    root->active(BarUnlocked());
    canvasGroup->alpha(0);
    if (root->active()) start(show());
}

// Without a LayoutItem above there is nothing to wait for.
bool NewItemBar::hasRoom() const {
    const LayoutItem* room = object().getAbove<LayoutItem>();
    return !room || (room->enabled() && !room->ignored() && room->preferred().x >= 100);
}

Routine NewItemBar::show() {
    co_await Wait::frame();
    co_await Wait::until([this] { return hasRoom(); });
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const std::int32_t levelSet = config.OverrideLevelSetEnabled ? config.OverrideLevelSet : 0;
    // Empty for a missing table, an unknown set or a finished one; all three take the hidden or
    // coming-soon way below.
    const auto progress =
        config_ ? config_->GetUnlockProgress(levelSet, LevelService::CompletedLevels()) : std::nullopt;

    TweenSequence sequence(this);
    sequence.interval(showDelay).append(Tween::fade(canvasGroup, 1, 0.3f));
    itemBackground->color(normal);
    ribbon->active(progress.has_value());
    if (progress)
        showStep(*progress, sequence);
    else if (config.NewItemBarHideWhenAllUnlock)
        root->active(false);
    else
        showComingSoon();
    showing_ = sequence;
}

void NewItemBar::showStep(const NewItemUnlockProgress& progress, TweenSequence& sequence) {
    const std::int32_t range = progress.levelUnlock - progress.levelStart;
    // With 7 completed and a stretch from 5 to 12, range is 7 and passed is 7 - 5 + 1 = 3: the
    // label goes from 2/7 to 3/7.
    const std::int32_t passed = LevelService::CompletedLevels() - progress.levelStart + 1;
    const auto count = [this, range](std::int32_t levels) {
        counterLabel->text(format("{0}/{1}", levels, range));
    };
    const auto fill = [this, range](float levels) { progressBar->fill(levels / float(range)); };
    count(passed - 1);
    fill(float(passed - 1));
    const auto look = std::ranges::find(icons, progress.item, &UnlockItemIconInfo::item);
    if (look == icons.end())
        showIcon(nullptr, 0);
    else
        showIcon(look->icon, look->angle);

    sequence.interval(0.3f)
        .append(Tween::value<float>(this, float(passed - 1), float(passed), 0.5f, fill))
        .call([count, passed] { count(passed); })
        .append(Tween::punchScale(counterLabel, One * 0.1f, 0.1f));
    // Only the step that reaches the item goes on; in a stretch from 5 to 12 that is at 11
    // completed, where passed is 7.
    if (passed != range) return;
    sequence.call([this] { itemBackground->color(filled); })
        .append(Tween::punchScale(itemIcon, One * 0.3f, 0.1f));
}

void NewItemBar::showIcon(std::shared_ptr<Sprite> icon, float angle) {
    itemIcon->enabled(icon != nullptr);
    itemIcon->sprite(std::move(icon));
    itemIcon->object().localAngles({0, 0, angle});
}

void NewItemBar::showComingSoon() {
    showIcon(ComingSoonSprite, 0);
    counterLabel->text(Localization::ProgressBarComingSoon());
    progressBar->fill(0);
}
