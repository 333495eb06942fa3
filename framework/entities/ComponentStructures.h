#pragma once

#include <array>
#include <map>
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "framework/entities/ComponentsStructure.h"

// Other ways to keep the components of an entity, to be measured against the one in use: see ComponentsStructure.h and
// ./bench. All answer alike; they differ in what is quick.
namespace dawn {

#define COMPONENT_STRUCTURE_TYPES(X)                                                                          \
    X(DoubleArrayGenericList, 0) X(DoubleArrayList, 1) X(DoubleArray, 2) X(Array, 3) X(List, 4)               \
    X(AliasDictionary, 5) X(AliasReflection, 6) X(TypeDictionary, 7) X(SortedList, 8) X(SortedCustom, 9)
NAMED_ENUM(ComponentStructureType, int32_t, COMPONENT_STRUCTURE_TYPES)

// A component stands under its own alias unless another is given. Those that keep no aliases always take its own.
class IComponentStructure {
public:
    using Item = std::shared_ptr<Component>;
    using Action = Callback<void(Component&)>;

    virtual ~IComponentStructure() = default;

    // Gives none where there is no such component.
    Component* Get(TypeAlias alias) const { return Find(alias); }
    template <class T>
    T* Get(TypeAlias alias) const {
        return As<T>(Find(alias));
    }
    template <class T>
    T* Get() const {
        return static_cast<T*>(FindKind(&TypeAliasOf<T>, [](Component& one) { return As<T>(&one) != nullptr; }));
    }

    // These raise an error when the alias is taken.
    Component& Add(TypeAlias alias, Item component);
    Component& Add(Item component);
    Component& Add(TypeAlias alias);  // a new one of that class
    template <class T>
    T& Add(TypeAlias alias = TypeAliasOf<T>()) {
        return static_cast<T&>(Add(alias, std::make_shared<T>()));
    }
    Component& AddOrReplace(TypeAlias alias, Item component) { return Put(alias, std::move(component)); }
    Component& AddOrReplace(Item component);

    virtual void PerformOnAllComponents(const Action& action) const = 0;

protected:
    using IsOfKind = bool (*)(Component&);
    virtual Component* Find(TypeAlias alias) const = 0;
    virtual Component* FindKind(TypeAlias (*aliasOf)(), IsOfKind) const { return Find(aliasOf()); }
    virtual Component& Put(TypeAlias alias, Item component) = 0;
};

// Looks through the components, each of which knows its alias. There is room for 20.
class ArrayStructure : public IComponentStructure {
public:
    void PerformOnAllComponents(const Action& action) const override;

private:
    Component* Find(TypeAlias alias) const override;
    Component& Put(TypeAlias alias, Item component) override;
    std::array<Item, 20> array;
    size_t length = 0;
};

// Looks through any number of components, each of which knows its alias.
class ListStructure : public IComponentStructure {
public:
    void PerformOnAllComponents(const Action& action) const override;

protected:
    Component* Find(TypeAlias alias) const override;
    Component& Put(TypeAlias alias, Item component) override;
    std::vector<Item> list;
};

// Asked for a class, it also finds what is derived from that.
class ListIsTypeStructure : public ListStructure {
    Component* FindKind(TypeAlias (*)(), IsOfKind isOne) const override;
};

// Looks through the aliases, which lie beside each other.
class DoubleArrayStructure : public IComponentStructure {
public:
    void PerformOnAllComponents(const Action& action) const override;

protected:
    Component* Find(TypeAlias alias) const override;
    Component& Put(TypeAlias alias, Item component) override;
    size_t PlaceOf(TypeAlias alias) const;  // the end for none
    std::vector<TypeAlias> typeAliases;
    std::vector<Item> components;
};

// Is a list, too, in which a component is known by its alias. A place that it doesn't have raises IndexError.
class DoubleArrayList : public DoubleArrayStructure {
public:
    int Count() const { return static_cast<int>(components.size()); }
    Component& operator[](int index) const { return *components[Checked(index, Count())]; }
    int IndexOf(const Component& component) const;  // -1 for none
    bool Contains(const Component& component) const { return IndexOf(component) >= 0; }
    auto begin() const { return components.begin(); }
    auto end() const { return components.end(); }

    void Set(int index, Item component);
    void Insert(int index, Item component);  // nothing for none
    bool Remove(const Component& component);
    void RemoveAt(int index);
    void Clear();

private:
    Component* FindKind(TypeAlias (*)(), IsOfKind isOne) const override;
    static size_t Checked(int index, int places);
};

// Finds components by halving, as the one in use does.
class SortedCustomStructure : public IComponentStructure {
public:
    void PerformOnAllComponents(const Action& action) const override;

private:
    Component* Find(TypeAlias alias) const override { return sorted.Get(alias); }
    Component& Put(TypeAlias alias, Item component) override {
        return *sorted.AddOrReplace(alias, std::move(component));
    }
    ComponentsStructure sorted;
};

// Finds components by alias in a tree or a hash table.
template <class Map>
class MapStructure : public IComponentStructure {
public:
    void PerformOnAllComponents(const Action& action) const override {
        for (const auto& [key, component] : map) action(*component);
    }

private:
    using Key = typename Map::key_type;
    Component* Find(TypeAlias alias) const override {
        auto found = map.find(static_cast<Key>(alias));
        return found == map.end() ? nullptr : found->second.get();
    }
    Component& Put(TypeAlias alias, Item component) override {
        return *(map[static_cast<Key>(alias)] = std::move(component));
    }
    Map map;
};
using SortedListStructure = MapStructure<std::map<TypeAlias, std::shared_ptr<Component>>>;
using AliasDictionaryStructure = MapStructure<std::unordered_map<TypeAlias, std::shared_ptr<Component>>>;
using UshortDictionaryStructure = MapStructure<std::unordered_map<uint16_t, std::shared_ptr<Component>>>;

// Finds components by their class.
class TypeDictionaryStructure : public IComponentStructure {
public:
    void PerformOnAllComponents(const Action& action) const override;

private:
    Component* Find(TypeAlias alias) const override;
    Component& Put(TypeAlias alias, Item component) override;
    std::unordered_map<std::type_index, Item> typedDictionary;
};

}  // namespace dawn
