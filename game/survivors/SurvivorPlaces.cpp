/*
 * Finds the points where survivors stand, queue, deliver food or use decor around a module. Points
 * set in the scene come first; where there are none, a place is worked out from the module's
 * entrance and the direction away from the building. HangAroundState is the way in for tasks with
 * nothing better to do: it asks the module's places for a decor to use or a spot to stand, and
 * they remember what each agent used last.
 */
#include "game/survivors/SurvivorPlaces.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/random/Picks.h"
#include "framework/movement/InteractionPositions.h"
#include "framework/time/WaitStates.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/InteractionHosts.h"

namespace dawn {

namespace {

Vector3 EntranceOf(const SceneObject& scene) {
    const auto* module = scene.GetHereOrAbove<ModuleBehaviour>();
    return module ? module->Entrance() : scene.Position();
}

// The direction away from the building.
Vector3 OutwardsOf(const SceneObject& scene) {
    Vector3 way = EntranceOf(scene) - scene.Position();
    way.y = 0;
    // The limit is for the squared length, so an entrance less than 0.1 from the middle gives no
    // direction, and the object's own forward is used.
    return Dot(way, way) > 0.01f ? way.Normalized() : scene.Forward();
}

// A point somewhere near that can be reached.
Vector3 RandomPointAround(Vector3 middle, float distance) {
    // Picks from a square, not a circle: a distance of 3 allows 3 to each side along x and z.
    // After ten misses it gives the middle itself, without a check.
    Random& random = Random::Engine();
    for (int tries = 0; tries < 10; ++tries) {
        const Vector3 shift{random.Float(-distance, distance), 0, random.Float(-distance, distance)};
        if (NavMesh::Get().Contains(middle + shift)) return middle + shift;
    }
    return middle;
}

// Keeps the place for him as long as he stands there.
struct StandState : WaitState {
    using WaitState::WaitState;
    // Ends with the state, and the reservation made in FindSomethingToDo ends with it.
    Lifetime place;
};

}  // namespace

// ---- nothing to do ----

void HangAroundBehaviour::DecorInteractionSettings::Describe(Fields& fields) { FIELDS(decor, time); }

void HangAroundBehaviour::Describe(Fields& fields) {
    FIELDS(decor, square, nothingToDoAtAllPoint, rectAreas, nothingToDoTime);
}

Vector3 HangAroundBehaviour::NothingToDoPoint() const {
    if (rectAreas) {
        // The limit keeps areas that lie wholly off the walkable ground from looping for ever; the
        // points below then serve instead.
        for (int tries = 0; tries < 1000; ++tries) {
            const Vector3 point = rectAreas->RandomPointInsideAnyRect();
            if (NavMesh::Get().Contains(point)) return point;
        }
    }
    if (nothingToDoAtAllPoint) return nothingToDoAtAllPoint->Position();
    if (square) return RandomPointAround(square->Position(), 5);
    return RandomPointAround(EntranceOf(Owner()) + OutwardsOf(Owner()) * 2, 3);
}

Vector3 HangAroundBehaviour::ArrivalPoint() const {
    // Unlike FindSomethingToDo, picks among all spots whoever used them last; one without a free
    // point falls back to standing somewhere.
    const Handle<InteractionRoot> spot = RandomElement(Spots()).decor;
    InteractionInfo* point = spot ? spot->FindPoint() : nullptr;
    return point ? point->ApproachPoint()->Position() : NothingToDoPoint();
}

std::vector<INavigationSource::Destination> HangAroundBehaviour::Destinations() const {
    if (rectAreas) return {rectAreas->Destinations(0.8f)};
    return nothingToDoAtAllPoint ? std::vector{Destination::Of(nothingToDoAtAllPoint)} : std::vector<Destination>();
}

Handle<InteractionRoot>& HangAroundBehaviour::PreviousDecorOf(IAgent& agent) {
    for (auto& [who, previous] : previousDecor) {
        if (who == &agent) return previous;
    }
    // Entries of agents that are gone are cleared when a new one is added. Both may move the
    // others, so a reference given earlier must not be kept beyond that.
    std::erase_if(previousDecor, [](const auto& each) { return !each.first; });
    return previousDecor.emplace_back(&agent, nullptr).second;
}

std::vector<HangAroundBehaviour::DecorInteractionSettings> HangAroundBehaviour::Spots() const {
    std::vector<DecorInteractionSettings> spots = decor;
    if (!square) return spots;
    for (DecorInteractionHost* host : square->GetAllHereAndBelow<DecorInteractionHost>()) {
        spots.push_back({&host->Owner().GetOrAdd<InteractionRoot>(), host->time});
    }
    return spots;
}

StackState HangAroundBehaviour::FindSomethingToDo(IAgent& agent, MoveMode mode) {
    Handle<InteractionRoot>& previous = PreviousDecorOf(agent);
    // Leaves out the decor he used last, so he does not use the same one twice in a row.
    const DecorInteractionSettings spot = RandomElement(Spots(), [&](const DecorInteractionSettings& each) {
        return each.decor && each.decor != previous && each.decor->IsInteractionAvailable(agent);
    });
    // Stored even when nothing was found, which lifts the ban. With a single decor he uses it,
    // then stands for a while, then may use it again.
    previous = spot.decor;
    if (spot.decor) {
        return std::make_shared<InteractionState>(*spot.decor->FindPoint(), agent,
                                                  InteractionOptions{.seconds = spot.time, .moveMode = mode});
    }
    auto standing = std::make_shared<StandState>(nothingToDoTime);
    auto* around = square && agent.GameObject() ? square->Get<InteractionPositions>() : nullptr;
    // Reserved before he walks there, so that nobody else gets the place meanwhile.
    const auto place = around ? around->Reserve(standing->place, *agent.GameObject()) : std::nullopt;
    return StackStates{
        std::make_shared<MoveState>(&agent, place ? *place : NothingToDoPoint(), MoveOptions{.mode = mode}), standing};
}

void CamelHangAroundBehaviour::Describe(Fields& fields) {
    HangAroundBehaviour::Describe(fields);
    FIELDS(withWater, withoutWater);
}

std::vector<HangAroundBehaviour::DecorInteractionSettings> CamelHangAroundBehaviour::Spots() const {
    const MainModuleController* generator = MainModuleController::Current();
    std::vector<DecorInteractionSettings> spots = HangAroundBehaviour::Spots();
    // Adds one spot to the usual ones, chosen at each call by whether the generator is active at
    // that moment.
    spots.push_back(generator && generator->Active() ? withWater : withoutWater);
    return spots;
}

StackState HangAroundState(VirodaAgentController& agent, const ModuleController* module) {
    if (auto* places = module ? PlacesOf<HangAroundBehaviour>(*module) : nullptr)
        return places->FindSomethingToDo(agent);
    // Without a module or places he just waits where he is, and whoever asked can decide anew
    // after that.
    return std::make_shared<WaitState>(5.0f);
}

// ---- the canteen ----

void CanteenPlaces::Describe(Fields& fields) { FIELDS(waitingSpots, foodDispenser); }

Vector3 CanteenPlaces::WaitingSpot(int indexInQueue) const {
    if (waitingSpots.empty()) {
        // The sideways direction is the outward one turned by a quarter, so the queue runs along
        // the front of the building. Index 3 stands 2.4 from its start; from index 9 on all share
        // the place at 7.2.
        const Vector3 outwards = OutwardsOf(Owner()), sideways{outwards.z, 0, -outwards.x};
        return EntranceOf(Owner()) + outwards + sideways * (0.8f * static_cast<float>(std::clamp(indexInQueue, 0, 9)));
    }
    // Those beyond the last spot share it: with four spots, index 6 gets the one at index 3.
    const auto& spot = waitingSpots[std::min(static_cast<size_t>(std::max(indexInQueue, 0)), waitingSpots.size() - 1)];
    return spot ? spot->Position() : EntranceOf(Owner());
}

InteractionRoot& CanteenPlaces::FoodDispenser() {
    // Made at the entrance on first use and then kept, so that everybody shares one dispenser and
    // its being occupied counts for all.
    if (!foodDispenser) {
        SceneObject& made = SceneObject::Create("FoodDispenser", &Owner());
        made.SetPosition(EntranceOf(Owner()));
        foodDispenser = &made.Add<InteractionRoot>();
    }
    return *foodDispenser;
}

std::vector<INavigationSource::Destination> CanteenPlaces::Destinations() const {
    std::vector<Destination> all;
    for (const auto& spot : waitingSpots) all.push_back(Destination::Of(spot));
    return all;
}

// ---- the food module ----

void FoodModulePlaces::Describe(Fields& fields) { FIELDS(foodDeliveryPoint); }

// Prefers the point set in the scene, then the canteen's entrance if it is in the scene, then the
// module's own.
Vector3 FoodModulePlaces::FoodDeliveryPoint() const {
    if (foodDeliveryPoint) return foodDeliveryPoint->Position();
    const AgentsController* agents = AgentsController::Current();
    const CanteenModuleController* canteen = agents ? agents->Canteen() : nullptr;
    return canteen && canteen->InScene() ? canteen->InScene()->Entrance() : EntranceOf(Owner());
}

}  // namespace dawn
