/*
 * Makes entities from blueprints, restores them from saves and ends their controllers. Both ways
 * fill the components first and create the controller last, from the blueprint found by its id.
 * The controller itself is not saved, so state that must last belongs in a component.
 */
#include "framework/legacy/LegacyEntity.h"

#include "engine/base/CopyFields.h"
#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "framework/legacy/AddressablesManager.h"
#include "framework/legacy/Bubbles.h"
#include "framework/legacy/LegacyBattlePass.h"

namespace dawn::utilities {

std::shared_ptr<Entity> EntityBlueprint::Generate() const {
    auto entity = std::make_shared<Entity>();
    entity->blueprintId = Id();
    for (const std::shared_ptr<Component>& component : components) {
        // Each entity gets copies of the state, so changing one leaves the blueprint and its other
        // entities alone.
        if (auto* state = As<EntityComponent>(component.get())) entity->components.push_back(CopyOf(*state));
    }
    entity->CreateController();
    return entity;
}

void EntityBlueprint::Describe(Fields& fields) {
    FIELDS(components);
    FIELD(controller, Required());
}

// An entity whose blueprint is gone keeps its state, and has no controller.
void Entity::CreateController() {
    blueprint = Assets::Get().Find<EntityBlueprint>(blueprintId);
    if (!blueprint) return;
    controller = Make<EntityController>(blueprint->controller);
    // OnCreate reaches the entity through this pointer, so it is set before the call.
    controller->entity = this;
    controller->OnCreate();
}

void Entity::Destroy() {
    // Emptied before OnDestroy runs, so a second call, such as the destructor's after an explicit
    // Destroy, does nothing.
    if (auto ended = std::exchange(controller, nullptr)) ended->OnDestroy();
}

void Entity::Save(SaveStream& s) {
    s(blueprintId);
    s.List(components, [&s](std::shared_ptr<EntityComponent>& component) { SaveObject(s, component); });
    if (s.IsLoading()) CreateController();
}

}  // namespace dawn::utilities

namespace dawn {

void RegisterLegacy(Types& types) {
    utilities::AddClass<utilities::Entity>(types, utilities::ClassID::Entity);
    types.Add<utilities::EntityBlueprint>();
    // The controller has a number though it is not saved, because blueprints name their
    // controllers by ClassID.
    utilities::AddClass<utilities::BattlePassController>(types, utilities::ClassID::BattlePassController);
    utilities::AddClass<utilities::BattlePassStatus>(types, utilities::ClassID::BattlePassStatus);
    types.Add<utilities::BattlePassSettings>();
    types.Add<utilities::AddressablesVariables>();
    utilities::RegisterBubbles(types);
}

}  // namespace dawn
