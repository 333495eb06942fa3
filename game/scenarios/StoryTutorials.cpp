/*
 * Brings two story figures on stage and takes them off again. A step looks up the place in the
 * loaded city and calls it; when the city has none, the step counts as done at once. The place
 * does the work in a coroutine or by a walk to its second point. Both coroutines keep a Handle to
 * their own object and test it after each wait, since the city may be gone by then. The opossum is
 * itself the object in the scene, while the prophet is fetched from a source and has to be
 * released to it.
 */
#include "engine/graphics/ParticleSystem.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/tasks/Task.h"
#include "framework/movement/AnimHashes.h"
#include "framework/movement/MoveStates.h"
#include "framework/movement/MovementBehaviour.h"
#include "framework/presentation/AnimationCommands.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/modules/Center.h"
#include "game/scenarios/GameScenarios.h"

// Two who are no survivors: the opossum of the bunker, and the prophet who comes to the last city. Each stands in the
// scene of his city, and a step lets him play his part.
namespace dawn {

namespace {

// Finds the first object of that class in the loaded city.
template <class T>
T* FindInCity() {
    SceneObject* city = ICenter::Current() ? ICenter::Current()->CenterObject() : nullptr;
    return city ? city->GetHereOrBelow<T>(true) : nullptr;
}

// Base of both places: a start and an end point, which are also offered as navigation destinations
// under the owner's name. Both points are required in content, because the code below reads them
// without a test.
struct StoryPlace : Behaviour, INavigationSource {
    Handle<SceneObject> spawnPoint, awayPoint;

    void Describe(Fields& fields) override {
        Behaviour::Describe(fields);
        FIELD(spawnPoint, Required());
        FIELD(awayPoint, Required());
    }
    std::string NavigationName() const override { return Owner().Name(); }
    std::vector<Destination> Destinations() const override {
        return {Destination::Of(spawnPoint), Destination::Of(awayPoint)};
    }
};

// ---- the opossum ----

// Stands on the opossum's figure.
struct BunkerOpossumTutorial : StoryPlace {
    Handle<ParticleSystem> particle;

    void Describe(Fields& fields) override {
        StoryPlace::Describe(fields);
        FIELDS(particle);
    }
    void Rejoice(bool withoutEnd) const {
        if (auto* figure = Owner().GetHereOrBelow<FigureModel>()) figure->Play("Happy", withoutEnd);
    }
    // Without a MovementBehaviour nothing moves and onArrival is dropped, so nobody may rely on it
    // being called.
    void GoAway(float speed, Callback<void()> onArrival) {
        if (auto* movement = Owner().Get<MovementBehaviour>())
            movement->MoveTo(awayPoint->Position(), speed, std::move(onArrival));
    }
    // Lets the opossum show what it can, run, and come to be petted.
    Task<> Activate(CancellationToken cancel, Callback<void()> onPetted) {
        // The object can be destroyed during a wait, so members may be touched after a co_await
        // only once this Handle has been tested.
        const Handle<BunkerOpossumTutorial> self = this;
        Owner().SetActive(true);
        Rejoice(false);
        co_await Seconds(2.5, cancel);
        if (!self) co_return;
        GoAway(3, {});
        co_await Seconds(3.5, cancel);
        if (!self) co_return;
        // Stops the run wherever it has got to after 3.5 seconds; otherwise he would go on to
        // awayPoint while the endless animation plays.
        if (auto* movement = Owner().Get<MovementBehaviour>()) movement->InterruptMovement();
        Rejoice(true);
        if (particle) particle->Play();
        // Reached about 6 seconds after the start (2.5 + 3.5), as soon as the endless animation
        // has begun.
        onPetted();
    }
};

struct BunkerOpossumStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        auto* opossum = FindInCity<BunkerOpossumTutorial>();
        if (!opossum) return machine.StateCompleted(*this);
        (void)opossum->Activate(running, [this, &machine] { machine.StateCompleted(*this); });
    }
};

// ---- the prophet ----

struct City05ProphetTutorial : StoryPlace {
    GameObjectSource source;
    Handle<SceneObject> prophet;

    void Describe(Fields& fields) override {
        StoryPlace::Describe(fields);
        FIELD(source, Required());
    }
    // Does nothing while there is no prophet or he has no Animator, so callers needn't check.
    void Play(int32_t state, bool randomTime) const {
        if (auto* animator = prophet ? prophet->GetHereOrBelow<Animator>() : nullptr)
            AnimationCommandBuffer::Get().PlayState(animator, state, randomTime);
    }
    Task<> Activate(CancellationToken cancel) {
        const Handle<City05ProphetTutorial> self = this;
        // There is one prophet at most: an earlier one goes back to the source before the next is
        // asked for.
        if (prophet) Leave();
        const Handle<SceneObject> made = co_await source.GetGameObjectAsync(spawnPoint, cancel);
        if (!self) co_return;
        prophet = made;
        if (prophet) prophet->SetActive(true);
        Play(AnimHashes::IdleState, false);
    }
    void GoAway(float speed) {
        auto* movement = prophet ? prophet->Get<MovementBehaviour>() : nullptr;
        // One who can't walk is released on the spot. The same call is harmless when there is no
        // prophet at all.
        if (!movement) return Leave();
        Play(AnimHashes::RunState, true);
        // The walk may outlast this object, so the callback holds a Handle instead of a bare
        // pointer.
        movement->MoveTo(awayPoint->Position(), speed, [self = Handle(this)] {
            if (self) self->Leave();
        });
    }
    // Clearing the handle makes a second call do nothing, so an early end and an arrival can both
    // come here.
    void Leave() {
        if (prophet) source.Release(prophet.Get());
        prophet = nullptr;
    }
};

struct City05ProphetStep : ScenarioStep {
    bool activate = true;  // false: he goes
    float speed = 2;

    void Describe(Fields& fields) override { FIELDS(activate, speed); }
    void PerformState(IStackStateMachine& machine) override {
        auto* place = FindInCity<City05ProphetTutorial>();
        if (!place) return machine.StateCompleted(*this);
        if (activate) {
            // Registered before the loading starts, so that an early end is covered from the first
            // moment.
            WhenCutShort(machine, [place = Handle(place)] {
                if (place) place->Leave();
            });
            return (void)Bring(machine, place);
        }
        // The step is completed without waiting for the arrival; he walks on while the scenario
        // continues.
        place->GoAway(speed);
        machine.StateCompleted(*this);
    }
    Task<> Bring(IStackStateMachine& machine, Handle<City05ProphetTutorial> place) {
        // A copy of the token lives in the coroutine itself. After a cancellation the step no
        // longer reports to the machine, neither success nor failure.
        const CancellationToken here(running);
        try {
            co_await place->Activate(here);
        } catch (const Cancelled&) {
            co_return;
        } catch (...) {
            LogCurrentException("scenario");
            if (!here.IsCancelled()) machine.StateFailed(*this);
            co_return;
        }
        if (!here.IsCancelled()) machine.StateCompleted(*this);
    }
};

}  // namespace

void RegisterStoryTutorials(Types& types) {
    types.Add<BunkerOpossumTutorial>();
    types.Add<BunkerOpossumStep>();
    types.Add<City05ProphetTutorial>();
    types.Add<City05ProphetStep>();
}

}  // namespace dawn
