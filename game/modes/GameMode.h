#pragma once

#include "engine/text/Format.h"
#include "framework/entities/Dimension.h"
#include "framework/session/IGameInstance.h"

namespace dawn {

// One of the places where the player can be: the city, a battle, the arena, a timed event. One of them is current, and
// registered as this service. It hands out steps that others run: see Game.h.
class IGameMode : public MainController {
public:
    // Takes the place down.
    virtual StackState Unload() = 0;
    // Brings the place up, scene and all, without showing it.
    virtual StackState Load() = 0;
    // Lets the player see and play the place.
    virtual StackState SwitchTo() = 0;

    // Reads also its cities or events: what one of them cannot read of its save is an error of the whole.
    Task<bool> Initialize(CancellationToken cancel = {}) override;

    // A fight, from which the player comes back to the battle map.
    virtual bool IsBattle() const { return false; }

    void MakeCurrent() {
        whileCurrent.Renew();
        ServicesRegistry::Register<IGameMode>(whileCurrent, *this);
    }

protected:
    // These three handle controllers of its own entity that have a feature, such as its offers. What the game does not
    // have is passed over.
    void CreateController(TypeAlias alias);
    void LoadPart(TypeAlias alias);
    void UnloadPart(TypeAlias alias);
    // Prepares all parts at once, before any of them is loaded.
    void BeforeLoad();
    void AfterUnload() { whileLoaded.Renew(); }

    Lifetime whileLoaded;
    std::vector<Task<bool>> initializing;

private:
    Lifetime whileCurrent;
};

// A controller on a mode's entity that is of use only while the mode is loaded.
class IModePart {
public:
    virtual ~IModePart() = default;
    // Comes before everything else: the place to register for as long as the mode is there.
    virtual void BeforeLoad(Lifetime& whileLoaded) {}
    // Comes when the mode's city is there.
    virtual void Load() {}
    virtual void Unload() {}
};

enum class MusicType : int32_t;
StackState PlayMusic(MusicType type);

// Finds the controller of the entity that was made from that blueprint, or makes it where there is none.
template <class T>
T& GetOrCreate(Dimension& dimension, int blueprintId) {
    Entity* entity = dimension.GetEntityByBlueprint(blueprintId);
    if (!entity) entity = dimension.CreateEntity(blueprintId);
    if (T* controller = entity ? entity->MainController<T>() : nullptr) return *controller;
    throw InvalidCast(Format("{0} in {1} is nothing that can be played", blueprintId, dimension.Name()));
}

// ---- what modes tell. The index is that of the city or the event, -1 for battles ----

struct LoadGameModeMessage {
    IGameMode* mode;
    int index;
};
struct UnloadGameModeMessage {
    IGameMode* mode;
    int index;
};
// A mode begins to unload, and all of it is still there.
struct GameModeUnloadStarted {
    IGameMode* mode;
};
struct ChangeGameModeMessage {
    IGameMode *previousMode, *newMode;
};
// The loaded city is being completed: the moment for all that it owes the player. He may quit before he has left it.
struct CenterCompletingMessage {};
// The player has seen that his city is done, and leaves it for the next one.
struct CenterCompletedMessage {
    int Index;
};
// On the way there: the truck is out on the road, where others chase it, and then the next city is in sight.
struct CenterCompletedRoadChaseMessage {};
struct CenterCompletedPreviewFinishedMessage {};
// The truck that will take the player to his next city got better.
struct CenterTravelTruckMessage {};
// The player is in another city, or back from an event.
struct RelocationMessage {
    int centerIndex;
};

}  // namespace dawn
