#pragma once

#include <cstdint>

#include "engine/base/Enums.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

#define GAME_CYCLE_STATES(X) X(None, 0) X(SessionClosed, 1) X(SessionActive, 2)
NAMED_ENUM(GameCycleState, int32_t, GAME_CYCLE_STATES)

// Decides when the game is saved and when it begins anew. A registered service.
//
//     ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
class IGameCycle {
public:
    virtual ~IGameCycle() = default;

    virtual dawn::GameCycleState GameCycleState() const = 0;

    // Saving is forbidden while something loads, or must not be saved half done. It is one flag: one allow lifts any
    // number of forbids. What waits to be saved is saved before.
    virtual bool IsSaveForbidden() const = 0;
    virtual void ForbidSave() = 0;
    virtual void AllowSave() = 0;

    // Saves at the end of the frame, once, whoever else asks: what was paid for is there then. Nobody has to ask after
    // payments and rewards, and nothing happens while no session runs or saving is forbidden. The cloud gets a copy
    // every 40 seconds at most, unless it is to have it at once: when the player leaves, or has paid for something.
    virtual bool TryCreateAutoSave(bool toCloudAtOnce = false) = 0;
    // Saves for somebody who has to know that it is on the disk.
    virtual bool TrySaveNow() = 0;

    // Writes one more save, which stays until the player deletes it.
    virtual void CreateManualSave() = 0;

    // The player is about to be sent out of the program, to a shop or an advertisement: the next return goes on with
    // the game as it stands, however long it takes.
    virtual void DontLoadOnFocus() = 0;

    // Begins the whole game anew from its best save, or a new one where there is none. Also the answer to every flow
    // that failed half-way.
    virtual void Continue() = 0;
    virtual void NewGame(bool startWithTutorial) = 0;
    virtual void HotLoadGame(const std::string& savePath) = 0;

    // Whether the game is a new one that began without its scenarios.
    virtual bool SkipScenarios() const = 0;

    virtual Stream<Unit> OnSessionStart() const = 0;
    virtual Stream<Unit> OnSessionClosed() const = 0;
    // The player turns to another window, or closes the program; and comes back so soon that the game goes on.
    virtual Stream<Unit> OnApplicationDisable() const = 0;
    virtual Stream<Unit> OnApplicationReturn() const = 0;
    // The program ends. What the player still has to get is given now, for then the game is saved for the last time.
    virtual Stream<Unit> OnApplicationQuit() const = 0;
    // A new game has begun, also in place of one that failed to start.
    virtual Stream<Unit> OnNewGameStarted() const = 0;
};

// Steps of a sequence.
StackState ForbidSave();
StackState AllowSave();

}  // namespace dawn
