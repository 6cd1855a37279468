// Loads groups of assets during the start, so that the first screens needn't wait for them.
//
// The start waits for the critical ones. When one of them can't be had, the player is told, and what failed
// is loaded again as soon as he wishes; the others are only begun.
#pragma once

#include "engine/scene/addressables.h"
#include "engine/scene/data_asset.h"

struct PreWarmGroup : Record {
    std::string Label;  // a folder's name: all that lies in folders of that name
    FIELDS(Record, Label)

    virtual bool Predicate() const { return true; }  // whether this device needs it at all
    AssetLoad Execute();                             // the load, begun by the first call

private:
    AssetLoad load_;
};

struct AndroidPreWarmGroup : PreWarmGroup {
    FIELDS(PreWarmGroup)
    bool Predicate() const override;
};

struct PreWarmConfig : DataAsset {
    std::vector<std::shared_ptr<PreWarmGroup>> CriticalGroups, NonCriticalGroups;
    FIELDS(DataAsset, CriticalGroups, NonCriticalGroups)
};

class PrewarmService {
public:
    static Task<> Init(std::shared_ptr<PreWarmConfig> config);
};
