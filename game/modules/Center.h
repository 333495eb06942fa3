#pragma once

#include <optional>
#include <vector>

#include "engine/base/Enums.h"
#include "engine/reactive/Property.h"
#include "engine/system/DateTime.h"
#include "engine/tasks/Task.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityReferences.h"
#include "game/resources/EventID.h"

namespace dawn {

class IntradayTimeController;
class ModuleController;
class WorkModuleController;
class SceneObject;

// All who live in a city.
class ISurvivors {
public:
    virtual ~ISurvivors() = default;
    virtual int Count() const = 0;
    virtual int ComplainingCount() const = 0;
    virtual int HeatstrokesCount() const = 0;
    // Changes each of their needs by chance, up or down by that share of the whole at most.
    virtual void ShakeNeeds(float range) = 0;
};

// The loaded city, as its modules and survivors know it. There is one at most:
//
//     if (ICenter* center = ICenter::Current()) ...
class ICenter {
public:
    static Found<ICenter> Current() { return ServicesRegistry::Get<ICenter>(); }
    static bool IsRoguelite() { return Current() && Current()->EventId() == EventID::Roguelite; }

    virtual ~ICenter() = default;

    // The city's place in the list of cities or of events, from 0.
    virtual int Index() const = 0;
    int Number() const { return Index() + 1; }
    // Gives none for a regular city.
    virtual std::optional<EventID> EventId() const = 0;

    virtual Entity& CenterEntity() const = 0;
    virtual SceneObject* CenterObject() const = 0;
    virtual IntradayTimeController& TimeController() const = 0;

    // Gives none where the city has no such module.
    virtual ModuleController* FindModule(RefContext context) const = 0;
    // All modules that the city has, built or not.
    virtual std::vector<ModuleController*> Modules() const = 0;
    // Gives none before the survivors are there.
    virtual ISurvivors* Survivors() const = 0;
    // Whether the city is played to its end, and only visited.
    virtual bool IsCompleted() const = 0;
    // For what goes by how far the player has come: the last city that he has reached. While he is elsewhere it is not
    // loaded, so it has no modules.
    virtual const ICenter& Farthest() const { return *this; }
};

// A feature of the city: a controller on its entity, which the city makes for its alias (CenterController.h), or one of
// the account, which is then told of each city. All parts do each of these before any does the next one. Leaving goes
// the other way round.
class ICenterPart {
public:
    virtual ~ICenterPart() = default;
    // Comes when there are no modules yet: the place to register services that they need.
    virtual void PrepareLoad(Lifetime& whileLoaded) {}
    // Comes when the modules are there, and the day stands still.
    virtual Task<> Load(bool isFirstLoad) { return Task<>::From(); }
    // Comes when the city begins to live.
    virtual void Activate() {}
    virtual void Deactivate() {}
    // Comes when the player leaves. A completed city keeps nothing that it will not need again.
    virtual void Unload(bool isCompleted) {}
};

// The player sees the city, after each load.
struct CenterOpenedMessage {};

// Where the city has them, these make its modules take more from the generator.
class ISandStorm {
public:
    virtual ~ISandStorm() = default;
    virtual const Property<float>& OilConsumptionMultiplier() const = 0;
};
class INight {
public:
    virtual ~INight() = default;
    virtual const Property<float>& ConsumptionMultiplier() const = 0;
};

}  // namespace dawn
