/*
 * Stores components in arrays, lists, parallel vectors or a table keyed by class, behind one
 * interface. Adding goes through the virtual Put, which overwrites what it finds in the same
 * place; only the Add overloads ask Find first and refuse an alias that is taken. The array and
 * the list recognise a component by the alias of its own class, whereas the double arrays keep the
 * given alias at the same index as its component, so both vectors must change together.
 */
#include "framework/entities/ComponentStructures.h"

#include <algorithm>
#include <span>

namespace dawn {

namespace {

using Items = std::span<const IComponentStructure::Item>;

template <class Fits>
Component* FirstOf(Items items, Fits fits) {
    for (const auto& item : items) {
        if (fits(*item)) return item.get();
    }
    return nullptr;
}
Component* WithAlias(Items items, TypeAlias alias) {
    return FirstOf(items, [alias](const Component& one) { return TypeAliasOf(one) == alias; });
}
// Gives the end for none.
size_t PlaceOfClass(Items items, const Component& like) {
    const auto isAlike = [&like](const auto& item) { return TypeAliasOf(*item) == TypeAliasOf(like); };
    return static_cast<size_t>(std::ranges::find_if(items, isAlike) - items.begin());
}
template <class List>
void Visit(const List& items, const IComponentStructure::Action& action) {
    for (const auto& item : items) action(*item);
}

}  // namespace

Component& IComponentStructure::Add(TypeAlias alias, Item component) {
    if (Find(alias)) throw ArgumentOutOfRange("alias", NameOf(alias) + " is there already");
    return Put(alias, std::move(component));
}

// The pointer is copied, not moved: the order in which arguments are evaluated is open, so a move
// could empty it before its alias is read.
Component& IComponentStructure::Add(Item component) { return Add(TypeAliasOf(*component), component); }
Component& IComponentStructure::AddOrReplace(Item component) { return Put(TypeAliasOf(*component), component); }
Component& IComponentStructure::Add(TypeAlias alias) { return Add(alias, MakeComponent(alias)); }

// ---- components alone ----

void ArrayStructure::PerformOnAllComponents(const Action& action) const { Visit(Items(array).first(length), action); }
// Only the first length slots are filled. The others hold null pointers, which the search would
// dereference.
Component* ArrayStructure::Find(TypeAlias alias) const { return WithAlias(Items(array).first(length), alias); }

Component& ArrayStructure::Put(TypeAlias, Item component) {
    // A known class gives its own slot, a new one gives length. With 3 stored, a new class lands
    // in slot 3 and length becomes 4, while replacing slot 1 leaves length at 3. A full array
    // still replaces, and raises the error only for a 21st class.
    const size_t place = PlaceOfClass(Items(array).first(length), *component);
    if (place == array.size()) throw IndexError("there is no room for another component");
    length = std::max(length, place + 1);
    return *(array[place] = std::move(component));
}

void ListStructure::PerformOnAllComponents(const Action& action) const { Visit(list, action); }
Component* ListStructure::Find(TypeAlias alias) const { return WithAlias(list, alias); }

Component& ListStructure::Put(TypeAlias, Item component) {
    const size_t place = PlaceOfClass(list, *component);
    // An empty slot is appended for a new class, so that the assignment below serves both cases.
    if (place == list.size()) list.emplace_back();
    return *(list[place] = std::move(component));
}

// Tests each component instead of comparing aliases, so the earliest one in the list that is a T
// or derived from it wins. Get casts the result statically and relies on this test.
Component* ListIsTypeStructure::FindKind(TypeAlias (*)(), IsOfKind isOne) const { return FirstOf(list, isOne); }

// ---- aliases beside them ----

void DoubleArrayStructure::PerformOnAllComponents(const Action& action) const { Visit(components, action); }

size_t DoubleArrayStructure::PlaceOf(TypeAlias alias) const {
    return static_cast<size_t>(std::ranges::find(typeAliases, alias) - typeAliases.begin());
}

Component* DoubleArrayStructure::Find(TypeAlias alias) const {
    const size_t place = PlaceOf(alias);
    // An unknown alias gives the size of typeAliases, which equals that of components, and so ends
    // up as null here.
    return place < components.size() ? components[place].get() : nullptr;
}

Component& DoubleArrayStructure::Put(TypeAlias alias, Item component) {
    const size_t place = PlaceOf(alias);
    if (place < components.size()) return *(components[place] = std::move(component));
    typeAliases.push_back(alias);
    return *components.emplace_back(std::move(component));
}

Component* DoubleArrayList::FindKind(TypeAlias (*)(), IsOfKind isOne) const { return FirstOf(components, isOne); }

// The upper bound is exclusive. Insert passes one place more than the others: with 3 components,
// index 3 appends there but raises the error in RemoveAt.
size_t DoubleArrayList::Checked(int index, int places) {
    if (index < 0 || index >= places) throw IndexError("there is no place " + std::to_string(index));
    return static_cast<size_t>(index);
}

// Compares aliases, not addresses, so another instance of the same class is found too, and Remove
// takes out the one that is held.
int DoubleArrayList::IndexOf(const Component& component) const {
    const int place = static_cast<int>(PlaceOf(TypeAliasOf(component)));
    return place < Count() ? place : -1;
}

void DoubleArrayList::Set(int index, Item component) {
    const size_t place = Checked(index, Count());
    // The alias has to be read before the next line moves the component away.
    typeAliases[place] = TypeAliasOf(*component);
    components[place] = std::move(component);
}

void DoubleArrayList::Insert(int index, Item component) {
    // Comes before the range check, so inserting nothing is accepted at whatever index.
    if (!component) return;
    Checked(index, Count() + 1);
    typeAliases.insert(typeAliases.begin() + index, TypeAliasOf(*component));
    components.insert(components.begin() + index, std::move(component));
}

bool DoubleArrayList::Remove(const Component& component) {
    const int index = IndexOf(component);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
}

void DoubleArrayList::RemoveAt(int index) {
    Checked(index, Count());
    typeAliases.erase(typeAliases.begin() + index);
    components.erase(components.begin() + index);
}

void DoubleArrayList::Clear() {
    typeAliases.clear();
    components.clear();
}

void SortedCustomStructure::PerformOnAllComponents(const Action& action) const { Visit(sorted, action); }

// ---- by class ----

void TypeDictionaryStructure::PerformOnAllComponents(const Action& action) const {
    for (const auto& [type, component] : typedDictionary) action(*component);
}

Component* TypeDictionaryStructure::Find(TypeAlias alias) const {
    // An alias without a registered class has no type to look up and gives null.
    const Type* type = TypeOf(alias);
    auto found = type ? typedDictionary.find(type->info) : typedDictionary.end();
    return found == typedDictionary.end() ? nullptr : found->second.get();
}

Component& TypeDictionaryStructure::Put(TypeAlias, Item component) {
    const Component& added = *component;
    // Applied to a polymorphic object, typeid gives its actual class, so a component is filed
    // under that and not under Component.
    return *(typedDictionary[typeid(added)] = std::move(component));
}

}  // namespace dawn
