#include "taptobuild/progress/worlds.h"

#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/stored.h"

namespace TapToBuild {

static constexpr const char* WorldKey = "WorldIndex";

class WorldUserDataSystem final : public IInitializeSystem {
public:
    explicit WorldUserDataSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Initialize() override {
        const int last = int(Configs::TapToBuildWorld->Worlds.size()) - 1;
        game_.ReplaceSelectedWorld(std::max(std::min(PlayerPrefs::GetInt(WorldKey), last), 0));
        PlayerPrefs::SetInt(WorldKey, game_.selectedWorld().Value);
    }

private:
    TapToBuildContext& game_;
};

WorldFeature::WorldFeature(Contexts& contexts) { Add<WorldUserDataSystem>(contexts); }

}  // namespace TapToBuild
