// What the application brings to the start: its systems, its shared services and its games.
#pragma once

#include "app/game_switcher.h"
#include "framework/loading/feature_service.h"

class GameFeature final : public IFeature {
public:
    explicit GameFeature(Games games) : games_(std::move(games)) {}
    std::vector<std::unique_ptr<Loader>> GetLoaders() override;

private:
    const Games games_;
};
