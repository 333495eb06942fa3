#pragma once

#include "framework/movement/Interactions.h"
#include "framework/movement/Paths.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleBehaviour.h"

// Where survivors stand, wait and carry things in a module's scene. All of it is found on the module's object or below,
// and made when it is first needed, around the entrance, where content says nothing.
namespace dawn {

class ModuleController;
class VirodaAgentController;

// Finds the places in the module's scene, or adds them; none without a scene.
template <class T>
T* PlacesOf(const ModuleController& module) {
    SceneObject* scene = module.InScene() ? &module.InScene()->Owner() : nullptr;
    if (!scene) return nullptr;
    T* found = scene->GetHereOrBelow<T>(true);
    return found ? found : &scene->Add<T>();
}

// Where figures go when there is nothing to do: to a bench or another spot for a while, or else just somewhere near.
class HangAroundBehaviour : public Behaviour, public INavigationSource {
public:
    struct DecorInteractionSettings {
        Handle<InteractionRoot> decor;
        float time = 10;
        void Describe(Fields& fields);
    };
    std::vector<DecorInteractionSettings> decor;  // spots below this object add themselves
    // The spots of this object are for all around it. Those who find none free stand at its InteractionPositions.
    Handle<SceneObject> square;
    Handle<SceneObject> nothingToDoAtAllPoint;
    Handle<RectAreas> rectAreas;  // used instead of the point where it is set
    float nothingToDoTime = 5;

    // Finds one thing to do. Nobody uses the same spot twice in a row.
    StackState FindSomethingToDo(IAgent& agent, MoveMode mode = MoveMode::Walk);
    Vector3 NothingToDoPoint() const;
    // The place where somebody new arrives: at one of the spots, where there are any.
    Vector3 ArrivalPoint() const;

    std::string NavigationName() const override { return Owner().Name(); }
    std::vector<Destination> Destinations() const override;
    void Describe(Fields& fields) override;

protected:
    virtual std::vector<DecorInteractionSettings> Spots() const;

private:
    Handle<InteractionRoot>& PreviousDecorOf(IAgent& agent);
    std::vector<std::pair<Handle<IAgent>, Handle<InteractionRoot>>> previousDecor;
};

// Has one more spot, which depends on whether the generator runs.
class CamelHangAroundBehaviour : public HangAroundBehaviour {
public:
    DecorInteractionSettings withWater, withoutWater;
    void Describe(Fields& fields) override;

protected:
    std::vector<DecorInteractionSettings> Spots() const override;
};

// Finds something to do in a module. When the module has no scene, the figure stays where it is for a while.
StackState HangAroundState(VirodaAgentController& agent, const ModuleController* module);

class CanteenPlaces : public Behaviour, public INavigationSource {
public:
    std::vector<Handle<SceneObject>> waitingSpots;  // in their order, from the head of the queue
    Handle<InteractionRoot> foodDispenser;

    // Finds the spot by the place in the queue. The last one is for all who come after it.
    Vector3 WaitingSpot(int indexInQueue) const;
    InteractionRoot& FoodDispenser();

    std::string NavigationName() const override { return Owner().Name(); }
    std::vector<Destination> Destinations() const override;
    void Describe(Fields& fields) override;
};

// Where the food module's workers carry what they have gathered: to the canteen, unless it says otherwise.
class FoodModulePlaces : public Behaviour {
public:
    Handle<SceneObject> foodDeliveryPoint;

    Vector3 FoodDeliveryPoint() const;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
