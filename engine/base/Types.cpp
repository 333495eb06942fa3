/*
 * Keeps the table of classes that can be looked up by readable name, save number or type info. Add
 * turns the compiler's name into the readable one, refuses a number already claimed, and then
 * enters the class in all the indexes that apply; the Find methods only read them.
 */
#include "engine/base/Types.h"

#include <cxxabi.h>

#include <cstdlib>
#include <unordered_map>

#include "engine/base/Errors.h"

namespace dawn {

std::string ReadableName(const char* compilerName) {
    int status = 0;
    char* demangled = abi::__cxa_demangle(compilerName, nullptr, nullptr, &status);
    // A name that can't be demangled is kept as it came.
    std::string name = status == 0 ? demangled : compilerName;
    std::free(demangled);
    for (size_t at; (at = name.find("(anonymous namespace)::")) != std::string::npos;) name.erase(at, 23);
    // This must come before "::" turns into dots: "dawn::battler::InGameTrigger" becomes
    // "battler::InGameTrigger", then "battler.InGameTrigger".
    for (size_t at; (at = name.find("dawn::")) != std::string::npos;) name.erase(at, 6);
    for (size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
    return name;
}

std::string_view Type::BareName() const {
    std::string_view text = name;
    // Without a dot, rfind gives npos, and adding 1 wraps to 0: the whole name.
    return text.substr(text.rfind('.') + 1);
}

struct Types::Tables {
    std::vector<std::unique_ptr<Type>> all;
    // The keys are views into the names of the stored types, which therefore live on the heap,
    // where a growing list doesn't move them.
    std::unordered_map<std::string_view, const Type*> byName;
    // By where the compiler's name lies, of which there is one for each class: reading it would take much longer.
    std::unordered_map<const char*, const Type*> byInfo;
    std::unordered_map<uint16_t, const Type*> byAlias;
};

Types::Types() : tables(std::make_unique<Tables>()) {}
Types::~Types() = default;

Types& Types::Get() {
    static Types types;
    return types;
}

std::string Types::NameFor(const std::type_info& info) { return ReadableName(info.name()); }

void Types::Add(Type type) {
    // Adding a class again changes nothing, even with another number.
    if (tables->byInfo.contains(type.info.name())) return;
    if (type.aliasName.empty()) type.aliasName = type.BareName();
    // The number 0 means none and is never entered below, so classes without a number don't clash
    // here.
    if (const Type* other = Find(type.alias)) {
        throw InvalidOperation(type.name + " and " + other->name + " both claim the number " +
                               std::to_string(type.alias));
    }
    ++changes;
    auto& stored = tables->all.emplace_back(std::make_unique<Type>(std::move(type)));
    tables->byName[stored->name] = stored.get();
    tables->byInfo[stored->info.name()] = stored.get();
    if (stored->alias != 0) tables->byAlias[stored->alias] = stored.get();
}

namespace {
template <class Map, class Key>
const Type* FindIn(const Map& map, const Key& key) {
    auto found = map.find(key);
    return found == map.end() ? nullptr : found->second;
}
}  // namespace

const Type* Types::Find(std::string_view name) const { return FindIn(tables->byName, name); }
const Type* Types::Find(uint16_t alias) const { return FindIn(tables->byAlias, alias); }
const Type* Types::Find(std::type_index info) const { return FindIn(tables->byInfo, info.name()); }
const std::vector<std::unique_ptr<Type>>& Types::All() const { return tables->all; }
void Types::Clear() {
    // The types are freed below, so pointers from earlier lookups must not be used again.
    ++changes;
    tables = std::make_unique<Tables>();
}

}  // namespace dawn
