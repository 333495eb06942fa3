#include "framework/entities/EntityBuilder.h"

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/text/Format.h"
#include "framework/entities/Components.h"

namespace dawn {

void EntityBuilder::Describe(Fields& fields) {
    fields.Add("ancestor", ancestor);
    fields.Add("components", components);
}

const EntityBuilder* EntityBuilder::Find(int id) {
    auto* found = Assets::Get().Find<EntityBuilder>(id);
    if (!found) LogError(Format("Нет ассета {0} в базе ассетов", id));
    return found;
}

std::shared_ptr<Entity> EntityBuilder::CreateEntity() const {
    auto entity = ancestor ? ancestor->CreateEntity() : std::make_shared<Entity>();
    for (const auto& component : components) {
        if (!component->IsReadOnly()) entity->AddOrReplace(CopyOfComponent(*component));
    }
    entity->GetOrAddComponent<BlueprintComponent>().blueprintHash = Id();
    return entity;
}

const Component* EntityBuilder::GetComponent(TypeAlias alias) const {
    for (const auto& component : components) {
        if (TypeAliasOf(*component) == alias) return component.get();
    }
    return ancestor ? ancestor->GetComponent(alias) : nullptr;
}

void EntityCreationInfo::Describe(Fields& fields) {
    fields.Add("config", config);
    fields.Add("dimensionName", dimensionName);
}

}  // namespace dawn
