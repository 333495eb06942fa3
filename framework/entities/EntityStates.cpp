/*
 * Steps that a state machine runs to choose, fill, initialise and empty dimensions. The instant
 * ones do all their work in Enter and end it with StateCompleted, while the asynchronous ones work
 * in a coroutine and await the controllers. The initialising steps resolve their dimension through
 * Or, which takes the current one for an empty handle and throws if there is none either.
 */
#include "framework/entities/EntityStates.h"

#include "engine/base/Log.h"
#include "engine/text/Format.h"
#include "framework/entities/EntityController.h"

namespace dawn {

namespace {
Dimension& Or(const Handle<Dimension>& dimension) {
    Dimension* chosen = dimension ? dimension.Get() : Dimension::Current();
    if (!chosen) throw InvalidOperation("there is no current dimension");
    return *chosen;
}
}  // namespace

void SetCurrentDimension::Enter(IStackStateMachine& machine) {
    Dimension::SetCurrent(&DimensionsUtility::GetDimension(name));
    machine.StateCompleted(*this);
}

Task<> InitOrCreate::Run(IStackStateMachine&) {
    auto entities = Or(dimension).GetEntitiesByType(type);
    MainController* controller =
        entities.empty() ? ECF::CreateWithNewEntity(type, &Or(dimension)) : entities[0]->MainController();
    if (controller) co_await controller->Initialize();
}

Task<> InitMainControllersForEntityTypes::Run(IStackStateMachine& machine) {
    std::vector<Entity*> entities;
    for (TypeAlias type : types) {
        auto ofType = Or(dimension).GetEntitiesByType(type);
        // All types are checked before a controller is initialised, so a strict failure leaves no
        // initialisation half way.
        if (strict && ofType.empty()) {
            machine.StateFailed(*this, ProjectError{ProjectErrors::NoEntityWithType,
                                                    Format("{0}, {1}", type, Or(dimension).Name()), nullptr});
            co_return;
        }
        entities.insert(entities.end(), ofType.begin(), ofType.end());
    }
    std::vector<Task<bool>> initializing;
    for (Entity* entity : entities) {
        MainController* controller = strict ? entity->MainController() : entity->UsableController<MainController>();
        // Initialize runs up to its first wait when called, so collecting the tasks first lets the
        // entities proceed together.
        if (controller) initializing.push_back(controller->Initialize());
    }
    co_await WhenAll(std::move(initializing));
}

void CreateEntitiesWithEntityBuildersState::Enter(IStackStateMachine& machine) {
    for (int id : entityBuildersIds) {
        if (!Or(nullptr).CreateEntity(id)) LogError(Format("{0} – нет такого EntityBuilder", id));
    }
    machine.StateCompleted(*this);
}

void DisableMainControllersForEntityTypes::Enter(IStackStateMachine& machine) {
    for (TypeAlias type : types) {
        if (!dimension) break;
        auto entities = dimension->GetEntitiesByType(type);
        // Entities go last to first. ExistingMainController is asked so that no controller is
        // created just to be disabled. With an empty handle the step does nothing and still
        // completes.
        for (auto entity = entities.rbegin(); entity != entities.rend(); ++entity) {
            if (auto* controller = (*entity)->ExistingMainController()) controller->Disable();
            if (destroyEntities) dimension->DestroyEntity(**entity);
        }
    }
    machine.StateCompleted(*this);
}

void DisableAllControllersInDimension::Enter(IStackStateMachine& machine) {
    for (MainController* controller : DimensionsUtility::GetDimension(name).GetAllMainControllers()) {
        Guarded("the end of a controller", [&] { controller->Disable(); });
    }
    machine.StateCompleted(*this);
}

}  // namespace dawn
