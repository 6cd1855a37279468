/*
 * Builds the list of systems that runs each frame and ties it to the main loop. The constructor
 * fixes the order and puts both barriers into the app context, where games find them.
 * createAppSystems publishes the finished list there, so it must run before initAppSystems, which
 * reads the list back, initializes its members and subscribes it to the service's updates. From
 * then on each update executes the systems and cleans up after them, until the service's end
 * unsubscribes the list and tears it down.
 */
#include "app/app_systems.h"

#include "components/app.h"
#include "components/features.h"
#include "device/debug_console.h"
#include "ecs/in_flight.h"
#include "engine/base/files.h"
#include "engine/base/inbox.h"
#include "engine/engine.h"
#include "framework/audio/audio.h"
#include "framework/config/framework_configs.h"
#include "framework/services/oskeln_service.h"
#include "publisher/social/social_cheats.h"
#include "ui/screens/ui_feature.h"

void MainThreadDispatcher::Queue(std::function<void()> work) const { onMainThread(std::move(work)); }

namespace {

struct QueueOnMainThreadSystem final : IInitializeSystem, ITearDownSystem {
    explicit QueueOnMainThreadSystem(Contexts& contexts) : app_(contexts.app) {}

    void Initialize() override { app_.SetMainThreadDispatcher(std::make_shared<MainThreadDispatcher>()); }
    void TearDown() override {
        // A teardown that finds no dispatcher passes quietly, so this system may be torn down
        // without having been initialized.
        if (app_.hasMainThreadDispatcher()) app_.RemoveMainThreadDispatcher();
    }

private:
    AppContext& app_;
};

}  // namespace

// Requests come first, then the rules, then what shows their results, then the events that tell of them; the
// cleanups run in a phase of their own.
AppSystems::AppSystems(Contexts& contexts) {
    // The context and the list share the same two objects: a feature added to a barrier through
    // the context thereby runs at that barrier's place in this order.
    const auto viewBarrier = std::make_shared<ViewBarrier>();
    const auto afterEventsBarrier = std::make_shared<AfterEventsBarrier>();
    contexts.app.SetAppSystemsViewBarrier(viewBarrier);
    contexts.app.SetAppSystemsAfterEventsBarrier(afterEventsBarrier);

    Add<TimeFeature>();
    Add<QueueOnMainThreadSystem>(contexts);
    Add<UiRequestsFeature>(contexts);
    Add(viewBarrier);
    Add<AudioVeskFeature>(contexts);
    Add<UiViewsFeature>(contexts);

    Add<AppEventSystems>(contexts);
    Add<InputEventSystems>(contexts);
    Add<GameStateEventSystems>(contexts);
    Add<AudioEventSystems>(contexts);
    Add<TapToBuildEventSystems>(contexts);
    Add<GameEventSystems>(contexts);
    Add<BattlePassEventSystems>(contexts);

    Add<AppCleanupSystems>(contexts);
    Add<InputCleanupSystems>(contexts);
    Add<TapToBuildCleanupSystems>(contexts);
    Add<GameCleanupSystems>(contexts);
    Add<GameStateCleanupSystems>(contexts);
    Add<AudioCleanupSystems>(contexts);
    Add<BattlePassCleanupSystems>(contexts);

    Add(afterEventsBarrier);
}

void AppSystems::joinMainLoop() {
    OskelnService::Instance().Updated += {this, &AppSystems::OnUpdate};
    OskelnService::Instance().Deinited += {this, &AppSystems::OnDeinited};
}

// A rule that fails costs the rest of its pass. The cleanup runs all the same, or this frame's signals would
// be seen again in the next one.
void AppSystems::OnUpdate() {
    guarded("AppSystems", [&] { Execute(); });
    Cleanup();
}

// Unsubscribes before the teardown, so that no later update executes systems that have already
// been torn down.
void AppSystems::OnDeinited() {
    OskelnService::Instance().Updated -= {this, &AppSystems::OnUpdate};
    OskelnService::Instance().Deinited -= {this, &AppSystems::OnDeinited};
    TearDown();
}

void createAppSystems(Contexts& contexts) {
    const auto systems = std::make_shared<AppSystems>(contexts);
    systems->CommitChanges();
    contexts.app.SetAppSystems(systems);
}

void initAppSystems(Contexts& contexts) {
    // The frame rate comes from the configuration, which is why the loader of this step waits for
    // ConfigLoader.
    Engine::targetFrameRate(Configs::App->TargetFrameRate);
    AppSystems& systems = *contexts.app.appSystems().value;
    initializeMembers(systems);
    // Joins only after the members are initialized, or an update could execute systems that aren't
    // ready yet.
    systems.joinMainLoop();
    DebugConsole::option({"Application", "Write down the order of all systems",
                          [&systems] { AppSystemsSpy::Print(systems, "systems.txt"); }});
    addSocialCheats();
}

// By position: a member may bring a new order about.
void initializeMembers(Systems& systems) {
    const InFlight running;
    const std::vector<IInitializeSystem*>& members = systems.initializeSystems();
    // Size and element are read anew at each step. An iterator would not survive a vector that
    // grows while a member initializes.
    for (std::size_t i = 0; i < members.size(); ++i) {
        guarded(members[i]->systemClass().name(), [&] { members[i]->Initialize(); });
    }
}

// Writes one phase as a tree. The member pointer chooses the phase and is handed down, so nested
// lists are asked for the same one. Each level adds a tab: the whole list stands at depth 0, a
// barrier in it at depth 1 and a game's feature inside that barrier at depth 2. A list without
// members in this phase shows its name alone.
template <class Phase>
static void report(std::string& text, const ISystem& system,
                   const std::vector<Phase*>& (Systems::*members)() const, int depth) {
    const auto* list = dynamic_cast<const Systems*>(&system);
    const std::size_t count = list ? (list->*members)().size() : 0;
    text += std::string(std::size_t(depth), '\t') + system.systemClass().name();
    if (count > 0) text += ", children count: " + std::to_string(count);
    text += "\n";
    if (!list) return;
    for (const Phase* member : (list->*members)()) report(text, *member, members, depth + 1);
}

void AppSystemsSpy::Print(const Systems& systems, std::string_view file) {
    std::string text = "Initialize Systems order:\n";
    report(text, systems, &Systems::initializeSystems, 0);
    text += "Execute Systems order:\n";
    report(text, systems, &Systems::executeSystems, 0);
    text += "Cleanup Systems order:\n";
    report(text, systems, &Systems::cleanupSystems, 0);
    text += "TearDown Systems order:\n";
    report(text, systems, &Systems::tearDownSystems, 0);
    if (Files::write(file, text)) logInfo("AppSystems", "See result in " + Files::path(file));
}
