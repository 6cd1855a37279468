// The pass knows no kind of reward. A plug-in ties a class of reward to two things: how it is given, and what
// its cell shows. A class without a plug-in of its own takes that of its base.
#pragma once

#include "components/types.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/addressables.h"
#include "engine/scene/data_asset.h"
#include "framework/helpers/lookups.h"

enum class RewardState : std::int32_t { Locked, Claimable, Claimed };
enum class BattlePassTrackType : std::int32_t { Free, Premium };

class IBattlePassRewardConfiguration : public Record {
public:
    virtual std::string RewardName() const = 0;  // as it is reported
    FIELDS(Record)
};

// A reward that is drawn by lot is reported by what was drawn.
struct IRandomRewardsContainer {
    virtual std::string GetRewardName(const BattlePassEntity& reward) const = 0;

protected:
    ~IRandomRewardsContainer() = default;
};

struct EmptyBattlePassRewardConfiguration : IBattlePassRewardConfiguration {
    static constexpr const char* Name = "EmptyReward";
    std::string RewardName() const override { return Name; }
    FIELDS(IBattlePassRewardConfiguration)
};
bool isEmptyReward(const IBattlePassRewardConfiguration* reward);

// One reward that several levels share.
struct ScriptableTemplateBattlePassRewardConfiguration final : DataAsset {
    std::shared_ptr<IBattlePassRewardConfiguration> BattlePassRewardConfiguration;
    FIELDS(DataAsset, BattlePassRewardConfiguration)
};
struct TemplateBattlePassRewardConfiguration final : IBattlePassRewardConfiguration {
    std::shared_ptr<ScriptableTemplateBattlePassRewardConfiguration> Template;
    FIELDS(IBattlePassRewardConfiguration, Template)

    std::string RewardName() const override { return "TemplateReward"; }
    const IBattlePassRewardConfiguration* inner() const;
};

struct GrantBattlePassRewardRequest {
    BattlePassEntity& RewardEntity;
    Vector2 Position;  // on the screen, from where coins fly
    bool CanOpenPopup = false;

    bool IsPremium() const;
};

enum class RewardBackgroundDisplayMode : std::int32_t { DefaultUiSetting, Hide, Show };

// What a reward's cell shows.
struct InitializeBattlePassRewardData {
    std::string NameText;
    std::string CountText;  // a format for the quantity
    std::int32_t Quantity = 0;
    std::string Type = {};  // the offer adds up the quantities of one type
    std::shared_ptr<::Sprite> Sprite = {};
    AssetReference SpriteRef = {};  // loaded when there is no sprite
    RewardBackgroundDisplayMode BackgroundDisplayMode = RewardBackgroundDisplayMode::DefaultUiSetting;
    bool HideRewardLabel = false;
    Ref<BattlePassRewardContentView> CustomRewardContentViewInstance = {};
};

// Handlers by the class of a reward. A later one replaces an earlier one of the same class.
template <class Result, class Argument>
class DynamicVisitor {
public:
    using Reward = IBattlePassRewardConfiguration;
    using Handler = std::function<Result(const Reward&, Argument)>;

    template <class Kind>
    void Add(std::function<Result(const Kind&, Argument)> handler) {
        handlers_.template set<Kind>([handler = std::move(handler)](const Reward& reward, Argument argument) {
            return handler(dynamic_cast<const Kind&>(reward), argument);
        });
    }
    const Handler* find(const Reward& reward) { return handlers_.TryGet(reward); }

private:
    ByAssignableTypeStore<Handler> handlers_;
};

// What the plug-ins of a pass have registered.
class BattlePassRewardKinds {
public:
    using Reward = IBattlePassRewardConfiguration;

    DynamicVisitor<void, const GrantBattlePassRewardRequest&> Grants;
    DynamicVisitor<InitializeBattlePassRewardData, BattlePassEntity&> Views;

    // Why a reward can't be given or shown; empty when it can.
    std::string faultOf(const Reward* reward);
    bool grant(const Reward* reward, const GrantBattlePassRewardRequest& request);
    InitializeBattlePassRewardData show(const Reward* reward, BattlePassEntity& entity);  // or throws
};

struct BattlePassPluginInstaller : DataAsset {
    virtual void Install(BattlePassRewardKinds& kinds) const = 0;
    FIELDS(DataAsset)
};

struct BattlePassInstaller final : DataAsset {
    std::vector<std::shared_ptr<BattlePassPluginInstaller>> BattlePassPluginInstallers;
    FIELDS(DataAsset, BattlePassPluginInstallers)

    BattlePassRewardKinds rewardKinds() const;
    void Install() const;  // they serve every pass from then on
};
