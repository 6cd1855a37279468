/*
 * Keeps the map's buttons up to date by asking them instead of having them listen. Twice a second
 * a slot goes through the entries below it; each decides whether it is shown, and only a shown one
 * updates its badge and caption. A click leads to the entry's own open, which for the store opens
 * the store.
 */
#include "features/modes/saga_map/map_entry.h"

#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "engine/base/clock.h"
#include "features/economy/store/store.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/text/time_formatter.h"

void MapEntry::whenCreated() {
    Button->AddClickListener([this](UiButtonBase&) { open(); });
}

void MapEntry::refresh() {
    object().active(isShown());
    if (object().active()) update();
}

void MapEntry::badge(const std::string& text) {
    Badge->object().active(!text.empty());
    Badge->SetStaticText(text);
}

void MapEntry::caption(const std::string& text) {
    if (Timer) Timer->active(!text.empty());
    Caption->SetStaticText(text);
}

void MapEntry::timer(std::int64_t seconds) { caption(TimeFormatter::FormatTimeDynamic2Elements(seconds)); }

void MapSlot::eachLateStep() {
    // At a switch of games the map outlives its features by a frame.
    if (!board().hasGameFeaturesAfterLoadingMainScene()) return;
    untilRefresh_ -= Clock::delta();
    if (untilRefresh_ > 0) return;
    // Set, not added to, so a long frame is followed by one refresh and not by several.
    untilRefresh_ = 0.5f;
    // The hidden entries are included; otherwise one that had hidden itself could never come back.
    for (MapEntry* entry : object().allBelow<MapEntry>(true))
        guarded(entry->type().name, [entry] { entry->refresh(); });
}

bool StoreEntry::isShown() const { return Configs::Coilvane->StoreEnabled; }
void StoreEntry::open() { OpenStore(); }
