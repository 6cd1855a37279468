/*
 * Compares the typed contexts with a text file that lists the components, event systems and
 * cleanup systems each should have, in order. readTables() turns the file into lists by heading,
 * members() commits a feature and reads its systems back as short names, and the first test sets
 * the two against each other. The remaining tests try the typed accessors: unique components,
 * flags, lookups by value and a matcher. Every test builds its own Contexts, so none depends on
 * another, but the file is found by a relative path and needs the right working directory.
 */
#include <fstream>
#include <sstream>

#include "components/app.h"
#include "components/audio.h"
#include "components/battle_pass.h"
#include "components/coilvane.h"
#include "components/config.h"
#include "components/features.h"
#include "components/game.h"
#include "components/game_state.h"
#include "components/input.h"
#include "components/tap_to_build.h"
#include "components/tap_to_build_tutorial.h"
#include "ecs/contexts.h"

using Names = std::vector<std::string>;

// "components Game" and the like, each with the names that follow it.
static std::map<std::string, Names> readTables() {
    std::map<std::string, Names> tables;
    // A file that can't be opened gives no tables at all, which the comparison of sizes in the
    // test then reports.
    std::ifstream file("tests/ecs/typed_layer.txt");
    // Null means that the next line with text is a heading. The pointer stays good while more
    // tables are added, since a std::map doesn't move its elements.
    Names* table = nullptr;
    // An empty line or a comment ends the current table, so a comment between names would turn the
    // next line of names into a heading. A heading with nothing below it still makes an empty
    // table, as a feature without systems needs. The words may be read into line itself because
    // the stream has its own copy of the text.
    for (std::string line; std::getline(file, line);) {
        if (line.empty() || line[0] == '#')
            table = nullptr;
        else if (!table)
            table = &tables[line];
        else
            for (std::istringstream words(line); words >> line;) table->push_back(line);
    }
    return tables;
}

static std::string without(const std::string& ending, std::string name) {
    EXPECT_TRUE(name.ends_with(ending)) << name;
    // For example "FooGameSystem" without "GameSystem" is "Foo". If the name is shorter than the
    // ending, the subtraction wraps round and substr returns the whole name.
    return name.substr(0, name.size() - ending.size());
}

// The members of a feature as a commit orders them, by their class names without the common ending.
template <class F>
static Names members(Contexts& contexts, const std::string& ending) {
    F feature(contexts);
    // Needed before the lists are read, because added systems take their places at a commit.
    feature.CommitChanges();
    Names names;
    // Execute systems come before cleanup systems in the result, whatever their order in the
    // feature, and the text file has to follow that.
    for (IExecuteSystem* system : feature.executeSystems())
        names.push_back(without(ending, system->systemClass().name()));
    for (ICleanupSystem* system : feature.cleanupSystems())
        names.push_back(without(ending, system->systemClass().name()));
    return names;
}

TEST(TypedLayer, HasEveryComponentEventAndCleanupInItsPlace) {
    Contexts contexts;
    std::map<std::string, Names> found;
    for (IContext* context : contexts.allContexts()) {
        const std::string name(context->contextInfo().name);
        // Follows the order of the component indices, so a component that moved is noticed as well
        // as a missing one. A context without components gets no table here.
        for (const ComponentType& component : context->contextInfo().components)
            found["components " + name].emplace_back(component.name);
    }
    found["events App"] = members<AppEventSystems>(contexts, "EventSystem");
    found["events Audio"] = members<AudioEventSystems>(contexts, "EventSystem");
    found["events BattlePass"] = members<BattlePassEventSystems>(contexts, "EventSystem");
    found["events Game"] = members<GameEventSystems>(contexts, "EventSystem");
    found["events GameState"] = members<GameStateEventSystems>(contexts, "EventSystem");
    found["events Input"] = members<InputEventSystems>(contexts, "EventSystem");
    found["events Coilvane"] = members<CoilvaneEventSystems>(contexts, "EventSystem");
    found["events TapToBuild"] = members<TapToBuildEventSystems>(contexts, "EventSystem");
    found["events TapToBuildTutorial"] = members<TapToBuildTutorialEventSystems>(contexts, "EventSystem");
    // Cleanup classes end in the name of their context, so the ending to cut off differs from line
    // to line.
    found["cleanup App"] = members<AppCleanupSystems>(contexts, "AppSystem");
    found["cleanup Audio"] = members<AudioCleanupSystems>(contexts, "AudioSystem");
    found["cleanup BattlePass"] = members<BattlePassCleanupSystems>(contexts, "BattlePassSystem");
    found["cleanup Game"] = members<GameCleanupSystems>(contexts, "GameSystem");
    found["cleanup GameState"] = members<GameStateCleanupSystems>(contexts, "GameStateSystem");
    found["cleanup Input"] = members<InputCleanupSystems>(contexts, "InputSystem");
    found["cleanup Coilvane"] = members<CoilvaneCleanupSystems>(contexts, "CoilvaneSystem");
    found["cleanup TapToBuild"] = members<TapToBuildCleanupSystems>(contexts, "TapToBuildSystem");
    found["cleanup TapToBuildTutorial"] =
        members<TapToBuildTutorialCleanupSystems>(contexts, "TapToBuildTutorialSystem");

    const auto expected = readTables();
    // The loop walks the expected tables alone, so a table that only the code has would go
    // unnoticed without this.
    ASSERT_EQ(expected.size(), found.size());
    for (const auto& [table, names] : expected) {
        const Names& made = found[table];
        // Finds the first place where the lists part. If A, B is expected and A was made, it
        // reports "B" against "nothing", behind A. Equal lists reach both ends and compare
        // "nothing" with "nothing".
        const auto [ours, theirs] = std::ranges::mismatch(names, made);
        EXPECT_EQ(ours == names.end() ? "nothing" : *ours, theirs == made.end() ? "nothing" : *theirs)
            << "in tests/ecs/typed_layer.txt, \"" << table << "\", behind "
            << (ours == names.begin() ? table : ours[-1]);
    }
}

TEST(TypedLayer, UniqueComponentsLiveOnEntitiesOfTheirOwn) {
    Contexts contexts;
    GameContext& game = contexts.game;
    // With no holder, asking whether there is one is fine, but reading or removing the value
    // throws.
    EXPECT_FALSE(game.hasLifeTimer());
    EXPECT_THROW(game.lifeTimer(), VeskException);
    EXPECT_THROW(game.RemoveLifeTimer(), VeskException);

    // Creates the entity that carries the value and returns it.
    GameEntity& holder = game.SetLifeTimer(1.5f);
    EXPECT_EQ(&holder, game.lifeTimerEntity());
    try {
        game.SetLifeTimer(2);
        ADD_FAILURE() << "a second holder";
    } catch (const VeskException& error) {
        EXPECT_STREQ(
            "Could not set LifeTimer!\nGame already has an entity with LifeTimerComponent!\n"
            "You should check if the context already has a lifeTimerEntity before setting it or use "
            "context.ReplaceLifeTimer().",
            error.what());
    }
    // Replacing changes the value on the same holder, where a second Set is refused.
    game.ReplaceLifeTimer(3);
    EXPECT_EQ(&holder, game.lifeTimerEntity());
    EXPECT_EQ(3, game.lifeTimer().Value);
    // The holder goes with its value, so no empty entity stays behind in the context.
    game.RemoveLifeTimer();
    EXPECT_FALSE(holder.isEnabled());

    // Switching a unique flag on creates an entity and switching it off destroys that entity;
    // repeating either does nothing. The life timer's holder is already gone, so the count is the
    // flag's alone.
    game.shouldSaveCity(true);
    game.shouldSaveCity(true);
    EXPECT_EQ(1, game.count());
    game.shouldSaveCity(false);
    game.shouldSaveCity(false);
    EXPECT_EQ(0, game.count());

    // Flags set directly on entities bypass the context, which is how two holders can come about.
    // The question then has no single answer and throws.
    game.CreateEntity().isMainMenu(true);
    EXPECT_TRUE(game.isMainMenu());
    game.CreateEntity().isMainMenu(true);
    EXPECT_THROW(game.isMainMenu(), GroupSingleEntityException);
}

TEST(TypedLayer, FlagsAreOneRecordForAll) {
    Contexts contexts;
    GameEntity& one = contexts.game.CreateEntity();
    GameEntity& other = contexts.game.CreateEntity();
    one.isActivated(true);
    one.isActivated(false);
    one.isActivated(true);
    other.isActivated(true);
    // Compares addresses: a flag has no data of its own, so one component object serves both
    // entities, also after being switched off and on.
    EXPECT_EQ(&one.GetComponent(GameComponentsLookup::Activated),
              &other.GetComponent(GameComponentsLookup::Activated));
}

TEST(TypedLayer, FindsEntitiesByTheirValues) {
    Contexts contexts;
    GameContext& game = contexts.game;
    EXPECT_EQ(nullptr, GetEntityWithSkinId(game, "gold"));
    GameEntity& skin = game.CreateEntity();
    skin.AddSkinId("gold");
    EXPECT_EQ(&skin, GetEntityWithSkinId(game, "gold"));
    // The index has to move the entity from the old key to the new one, or "gold" would still find
    // it.
    skin.ReplaceSkinId("silver");
    EXPECT_EQ(nullptr, GetEntityWithSkinId(game, "gold"));

    // What a lookup gives may be destroyed one by one.
    for (int i = 0; i < 3; ++i) game.CreateEntity().AddGameTag("Snakes");
    // Destroy takes the entity out of the index, so the loop needs a list that doesn't shrink
    // under it.
    for (GameEntity& entity : GetEntitiesWithGameTag(game, "Snakes")) entity.Destroy();
    EXPECT_TRUE(GetEntitiesWithGameTag(game, "Snakes").empty());

    constexpr auto normal = ChallengeDifficulty(0), hard = ChallengeDifficulty(1);
    GameEntity& level = game.CreateEntity();
    level.AddChallengeLevel(3, hard);
    EXPECT_EQ(&level, GetEntityWithChallengeLevel(game, 3, hard));
    EXPECT_EQ(nullptr, GetEntityWithChallengeLevel(game, 3, normal));
    // The flag hides the level from the lookup of a single entity, but the lookup of all entities
    // by level number still counts it.
    level.isDestroyed(true);
    EXPECT_EQ(nullptr, GetEntityWithChallengeLevel(game, 3, hard));
    EXPECT_EQ(1u, GetEntitiesWithChallengeLevel(game, 3).size());
    // Taking the flag off is enough to find it again; level and difficulty needn't be set anew.
    level.isDestroyed(false);
    EXPECT_EQ(&level, GetEntityWithChallengeLevel(game, 3, hard));
}

TEST(TypedLayer, SaysWhichValueIsTakenAlready) {
    Contexts contexts;
    contexts.coilvane.CreateEntity().AddBoosterType(BoosterType::Wings);
    try {
        // The second entity with the same key is refused as the component is added, and the
        // message names the key by its enum name.
        contexts.coilvane.CreateEntity().AddBoosterType(BoosterType::Wings);
        FAIL();
    } catch (const EntityIndexException& problem) {
        EXPECT_THAT(problem.what(), testing::StartsWith("Entity for key 'Wings' already exists!"));
    }
}

TEST(TypedLayer, TellsPassesFromTheirReceipts) {
    Contexts contexts;
    BattlePassEntity& pass = contexts.battlePass.CreateEntity();
    // A null config is enough here: the matcher asks whether the component is there, not what it
    // holds. The config alone doesn't make a pass; the flag below does, until the destroyed flag
    // rules it out.
    pass.AddBattlePassConfig(nullptr);
    EXPECT_FALSE(Contexts::BattlePassesMatcher().Matches(pass));
    pass.isBattlePass(true);
    EXPECT_TRUE(Contexts::BattlePassesMatcher().Matches(pass));
    pass.isBattlePassDestroyed(true);
    EXPECT_FALSE(Contexts::BattlePassesMatcher().Matches(pass));
}
