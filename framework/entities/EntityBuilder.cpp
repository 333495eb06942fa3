/*
 * Makes entities from a blueprint and looks up the components it holds, its own and its
 * ancestors'. An entity receives copies of the components that are not read-only; the read-only
 * ones stay behind and are reached through the blueprint, whose id the entity keeps. Copying and
 * lookup by alias follow the same precedence: own components, then ancestors in list order, each
 * with its own ancestors before the next.
 */
#include "framework/entities/EntityBuilder.h"

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/content/FieldsJson.h"
#include "engine/text/Format.h"
#include "framework/entities/Components.h"

namespace dawn {

void EntityBuilder::Describe(Fields& fields) { FIELDS(ancestors, components); }

const EntityBuilder* EntityBuilder::Find(int id) {
    auto* found = Assets::Get().Find<EntityBuilder>(id);
    if (!found) LogError(Format("Нет ассета {0} в базе ассетов", id));
    return found;
}

std::shared_ptr<Entity> EntityBuilder::CreateEntity() const {
    auto entity = std::make_shared<Entity>();
    AddStatuses(*entity);
    entity->GetOrAddComponent<BlueprintComponent>().blueprintHash = Id();
    return entity;
}

void EntityBuilder::AddStatuses(Entity& entity) const {
    // Runs backwards because a later AddOrReplace wins: with ancestors {A, B} the copies go in as
    // B, A, then the own components, so A overrides B and this blueprint overrides both.
    for (size_t i = ancestors.size(); i-- > 0;) {
        if (ancestors[i]) ancestors[i]->AddStatuses(entity);
    }
    for (const auto& component : components) {
        if (!component->IsReadOnly()) entity.AddOrReplace(CopyOfComponent(*component));
    }
}

const Component* EntityBuilder::GetComponent(TypeAlias alias) const {
    for (const auto& component : components) {
        if (TypeAliasOf(*component) == alias) return component.get();
    }
    for (const auto& ancestor : ancestors) {
        const Component* found = ancestor ? ancestor->GetComponent(alias) : nullptr;
        if (found) return found;
    }
    return nullptr;
}

void EntityBuilder::RaiseNoSettings(const std::type_info& wanted) const {
    throw UnusableBlueprint(Assets::Get().ReportAbout(Name(), "it has no " + Types::NameFor(wanted)));
}

std::string EntityBuilder::ToJson() const {
    Json all = Json::List();
    for (const auto& component : components) {
        if (!component->IsJsonComponent()) continue;
        const Json value = dawn::ToJson<Object>(*component);
        all.Add(Json::Object().Add("component", NameOf(TypeAliasOf(*component))).Add("value", value));
    }
    return all.Write();
}

void EntityBuilder::FromJson(std::string_view json) {
    // Entries are applied as they are met, so an unknown name in the third throws with the first
    // two already read in. Values go into the blueprint's own component, not into the copies that
    // existing entities hold.
    for (const Json& one : Json::Parse(json)) {
        const std::string& text = one["component"].AsText();
        const std::optional<TypeAlias> alias = ParseEnum<TypeAlias>(text);
        if (!alias) throw SerializationError(text + " – не удается десериализовать в TypeAlias");
        const auto found = std::ranges::find(components, *alias, [](auto& own) { return TypeAliasOf(*own); });
        if (found == components.end()) LogError(Format("{0} не содержит компонента {1}", Name(), *alias));
        else if (!(*found)->IsJsonComponent()) LogError(Format("Компонент {0} не является json-сериализуемым", *alias));
        else dawn::FromJson<Object>(one["value"], **found);
    }
}

void EntityCreationInfo::Describe(Fields& fields) { FIELDS(config, dimensionName); }

}  // namespace dawn
