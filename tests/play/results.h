// Short cuts to the end of a level, for tests of what happens there.
#pragma once

#include "components/game.h"
#include "device/device.h"
#include "device/telemetry.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "features/economy/coins/currency.h"
#include "features/flow/level/level_progress.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "play/player.h"
#include "ui/views/zunder_view.h"

namespace results {

inline std::int32_t coins() { return CurrencyService::GetGoldCurrencyBalance(); }

inline void setCoins(std::int32_t amount) {
    CurrencyService::TryTakeGoldCurrency(coins());
    CurrencyService::AddGoldCurrency(amount);
}

inline void begin(Player& player) {
    ASSERT_TRUE(player.waitUntil([] { return LevelService::IsPlayingLevel(); }));
    player.wait(3);  // until videos and prices are there
}

// Of the explanation on top; others may wait unseen beneath it.
inline SceneObject* acceptButton() {
    for (GameEntity& modal : game().GetEntities(GameMatcher::TopModal())) {
        if (!modal.hasView()) continue;
        if (SceneObject* button = modal.view().Value->object().below("AcceptButton")) return button;
    }
    return nullptr;
}

// Of a level that is about to begin.
inline void passExplanations(Player& player) {
    player.wait(1.5);
    for (int taps = 0; const SceneObject* button = acceptButton(); ++taps) {
        ASSERT_LT(taps, 12) << "An explanation doesn't go away";
        player.tap(button->rect()->screenRect().center());
        player.wait(1.5);
    }
}

// By the number that the player sees; past what it explains.
inline void goTo(Player& player, int level) {
    LevelService::StartLevel(level - 1);
    passExplanations(player);
}

// Both wait until the popup has all its buttons.
inline void win(Player& player) {
    game().isLevelComplete(true);
    player.wait(3);
}
inline void lose(Player& player) {
    game().isLevelFailed(true);
    player.wait(3.2);
}

// Without moves and time the plain popups come.
inline void switchLimitsOff() { Configs::Coilvane->LevelMovesEnabled = false; }

// What the last such event told; null if there was none.
inline Json lastReport(std::string_view event) {
    Json last;
    for (const Report& report : Telemetry::log()) {
        if (report.name == event) last = Json::Members(report.parameters);
    }
    return last;
}

// The same as "location sublocation amount details".
inline std::string reported(std::string_view event) {
    const Json facts = lastReport(event);
    if (facts.isNull()) return "";
    return format("{0} {1} {2} {3}", facts["location"].asText(), facts["sublocation"].asText(),
                  facts["amount"].text(), facts["details"].asText());
}

// These parameters of all such events so far: "a 1; b 2".
inline std::string events(std::string_view name, std::initializer_list<std::string_view> parameters) {
    std::string all;
    for (const Report& report : Telemetry::log()) {
        if (report.name != name) continue;
        const Json facts{Json::Members(report.parameters)};
        if (!all.empty()) all += ";";
        for (const std::string_view key : parameters)
            all += (all.empty() ? "" : " ") + (facts[key].isText() ? facts[key].asText() : facts[key].text());
    }
    return all;
}

}  // namespace results
