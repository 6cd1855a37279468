// The back key belongs to the view that took it last.
//
//     takeBackKey(app(), {this, &X::GoBack});
//     returnBackKey(app(), {this, &X::GoBack});
//
// An operation that does nothing keeps the key from whoever lies beneath. While the loading cover is up
// nobody gets it, not even a view that opens under the cover.
#pragma once

#include "ecs/contexts.h"
#include "ecs/system.h"
#include "engine/core/event.h"

void takeBackKey(AppContext& app, Delegate<> action);
void returnBackKey(AppContext& app, const Delegate<>& action);

class GoBackSystem final : public IInitializeSystem, public IExecuteSystem {
public:
    explicit GoBackSystem(Contexts& contexts) : app_(contexts.app) {}
    void Initialize() override;
    void Execute() override;

private:
    AppContext& app_;
};
