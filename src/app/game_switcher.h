// One application, several games: each brings its lists of systems, and one of them plays at a time.
//
// A request names the game to switch to; an unknown name leaves none playing. It is carried out at the end of
// the frame's rules. What entities the game makes while it plays bear its name, and they go when it goes.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"
#include "framework/helpers/singleton.h"

class IGame {
public:
    virtual ~IGame() = default;
    virtual std::string Name() const = 0;
    // What joins the two barriers, or none.
    virtual std::shared_ptr<Feature> ViewBarrierSystems() = 0;
    virtual std::shared_ptr<Feature> AfterEventsBarrierSystems() = 0;
    virtual void Reset() = 0;  // the next time begins with fresh lists
};

class ILevelBasedGame {
public:
    virtual ~ILevelBasedGame() = default;
    virtual std::shared_ptr<ILevelProvider> LevelProvider() = 0;
};

using Games = std::vector<std::shared_ptr<IGame>>;

// What a game may want to know when it is switched in; there until the game clears them.
struct IGameSwitcherParameter {
    virtual ~IGameSwitcherParameter() = default;
};
struct GameSwitcherStartLevelParameter : IGameSwitcherParameter {
    explicit GameSwitcherStartLevelParameter(int level) : Level(level) {}
    const int Level;
};

class GameSwitcherService : public Singleton<GameSwitcherService> {
public:
    using Parameters = std::vector<std::shared_ptr<IGameSwitcherParameter>>;

    Event<const std::string&> GameSwitched;  // the name asked for

    void Init(Contexts& contexts, const Games& games);
    void SwitchGame(const std::string& name, Parameters parameters = {});
    void ClearParameters() { parameters_.clear(); }
    // All of that class; the first one, or none.
    template <class T>
    std::vector<std::shared_ptr<T>> GetParameters() const {
        std::vector<std::shared_ptr<T>> fitting;
        for (const auto& each : parameters_) {
            if (auto parameter = std::dynamic_pointer_cast<T>(each)) fitting.push_back(std::move(parameter));
        }
        return fitting;
    }
    template <class T>
    std::shared_ptr<T> GetParameter() const {
        const auto fitting = GetParameters<T>();
        return fitting.empty() ? nullptr : fitting.front();
    }

private:
    Contexts* contexts_ = nullptr;
    Parameters parameters_;
};

// The last step of the start: the only game begins to play.
void startGames(Contexts& contexts, const Games& games);
