// Short cuts for tests of skins.
#pragma once

#include "engine/canvas/scroll_area.h"
#include "engine/platform/phone.h"
#include "features/meta/wardrobe/skin_screen.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_game_service.h"
#include "features/shared/skins/skin_service.h"
#include "play/console.h"
#include "play/results.h"

namespace wardrobe {

inline bool owns(const std::string& id) { return SkinService::find(id)->isSkinUnlocked(); }
inline std::string worn(const std::string& type) { return SkinService::worn(type)->skinId().Value; }

// Before the game has started.
inline SkinData& settingsOf(const std::string& id) {
    // The list holds pointers, so a change made through the result reaches the configuration
    // itself. The id must exist, as the end of the list is not checked for.
    const SkinService::Skins all = Configs::CoilvaneSkins->GetSkins();
    return **std::ranges::find(all, id, [](const auto& skin) { return skin->Id; });
}

inline void open(Player& player, int page = 0) {
    SkinScreenView::open();
    player.wait(0.6);
    // The first page shows on opening and needs no tap.
    if (page == 0) return;
    player.tap(format("Tab {0}", page));
    player.wait(0.6);
}

inline void close(Player& player) {
    player.pressBack();
    player.wait(0.6);
}

inline SceneObject& cell(Player& player, const std::string& id) {
    SceneObject& found = *player.find("SkinScreen")->below(id);
    // A cell may lie outside the visible part of its list, where a tap on its centre would miss
    // it, so it is scrolled into view and given a moment to arrive.
    found.getAbove<ScrollArea>()->show(*found.rect());
    player.wait(0.1);
    return found;
}

inline void tapCell(Player& player, const std::string& id) {
    player.tap(cell(player, id).rect()->screenRect().center());
    player.wait(0.2);
}

}  // namespace wardrobe
