#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "framework/entities/Component.h"

// Other ways to keep the components of an entity, to be measured against the one in use: see ComponentsStructure.h and
// ./bench. All answer alike; they differ in what is quick.
namespace dawn {

class IComponentStructure {
public:
    virtual ~IComponentStructure() = default;
    // None where there is none.
    virtual Component* Get(TypeAlias alias) const = 0;
    // Raises an error when there is one of its class.
    Component& Add(std::shared_ptr<Component> component) {
        const TypeAlias alias = TypeAliasOf(*component);
        if (Get(alias)) throw ArgumentOutOfRange("alias", NameOf(alias) + " is there already");
        return AddOrReplace(std::move(component));
    }
    virtual Component& AddOrReplace(std::shared_ptr<Component> component) = 0;
    template <class T>
    T* Get() const {
        return static_cast<T*>(Get(TypeAliasOf<T>()));
    }
};

// Looks through the components, each of which knows its alias.
class ListStructure : public IComponentStructure {
public:
    using IComponentStructure::Get;
    Component* Get(TypeAlias alias) const override {
        for (const auto& component : list) {
            if (TypeAliasOf(*component) == alias) return component.get();
        }
        return nullptr;
    }
    Component& AddOrReplace(std::shared_ptr<Component> component) override {
        for (auto& present : list) {
            if (typeid(*present) == typeid(*component)) return *(present = std::move(component));
        }
        return *list.emplace_back(std::move(component));
    }

private:
    std::vector<std::shared_ptr<Component>> list;
};

// Looks through the aliases, which lie beside each other.
class DoubleArrayStructure : public IComponentStructure {
public:
    using IComponentStructure::Get;
    Component* Get(TypeAlias alias) const override {
        const size_t index = IndexOf(alias);
        return index < components.size() ? components[index].get() : nullptr;
    }
    Component& AddOrReplace(std::shared_ptr<Component> component) override {
        const TypeAlias alias = TypeAliasOf(*component);
        const size_t index = IndexOf(alias);
        if (index < components.size()) return *(components[index] = std::move(component));
        typeAliases.push_back(alias);
        return *components.emplace_back(std::move(component));
    }

private:
    size_t IndexOf(TypeAlias alias) const {
        return static_cast<size_t>(std::find(typeAliases.begin(), typeAliases.end(), alias) - typeAliases.begin());
    }
    std::vector<TypeAlias> typeAliases;
    std::vector<std::shared_ptr<Component>> components;
};

// By alias in a tree or a hash table.
template <class Map>
class MapStructure : public IComponentStructure {
public:
    using IComponentStructure::Get;
    Component* Get(TypeAlias alias) const override {
        auto found = map.find(alias);
        return found == map.end() ? nullptr : found->second.get();
    }
    Component& AddOrReplace(std::shared_ptr<Component> component) override {
        const TypeAlias alias = TypeAliasOf(*component);
        return *(map[alias] = std::move(component));
    }

private:
    Map map;
};
using SortedListStructure = MapStructure<std::map<TypeAlias, std::shared_ptr<Component>>>;
using AliasDictionaryStructure = MapStructure<std::unordered_map<TypeAlias, std::shared_ptr<Component>>>;

// By class.
class TypeDictionaryStructure : public IComponentStructure {
public:
    using IComponentStructure::Get;
    Component* Get(TypeAlias alias) const override {
        const Type* type = TypeOf(alias);
        auto found = type ? typedDictionary.find(type->info) : typedDictionary.end();
        return found == typedDictionary.end() ? nullptr : found->second.get();
    }
    Component& AddOrReplace(std::shared_ptr<Component> component) override {
        const std::type_index type = typeid(*component);
        return *(typedDictionary[type] = std::move(component));
    }

private:
    std::unordered_map<std::type_index, std::shared_ptr<Component>> typedDictionary;
};

}  // namespace dawn
