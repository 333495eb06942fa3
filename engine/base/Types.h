#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <typeinfo>
#include <vector>

#include "engine/base/Object.h"

namespace dawn {

// Chosen by a constructor that makes a blank object: every field zero or empty, none of the class's own defaults.
// Objects read from saves start that way, so a field that an old save lacks stays zero. A class without such a
// constructor has no defaults of its own.
struct Blank {};

// A class that content or saves can name.
struct Type {
    std::string name;         // full and unique: "Reward", "battler.InGameTrigger"
    uint16_t alias = 0;       // its number in saves, where it has one...
    std::string aliasName{};  // ...and by which name that is known
    std::type_index info = typeid(void);
    // Both give nothing for a class that is no Object.
    std::shared_ptr<Object> (*make)() = nullptr;
    std::shared_ptr<Object> (*makeBlank)() = nullptr;

    // The name without its namespace: "InGameTrigger". Several classes may share it.
    std::string_view BareName() const;
};

// The one table of those classes. Each library fills in its own by a plain function called at start:
//
//     void RegisterQuests(Types& types) {
//         types.Add<BuildModuleQuest>();
//         types.Add<QuestsStatus>(21045);
//     }
class Types {
public:
    // The table of the whole program.
    static Types& Get();

    // Raises an error when another class has that number. It is known by the class's bare name, unless one is given.
    template <class T>
    void Add(uint16_t alias = 0, std::string_view aliasName = {}) {
        Add({NameFor(typeid(T)), alias, std::string(aliasName), typeid(T), &Make<T>, &Make<T, Blank>});
    }

    // All answer nullptr for what is not in the table.
    const Type* Find(std::string_view name) const;
    const Type* Find(uint16_t alias) const;
    const Type* Find(std::type_index info) const;
    template <class T>
    const Type* Of() const {
        return Find(std::type_index(typeid(T)));
    }
    const Type* Of(const Object& object) const { return Find(std::type_index(typeid(object))); }

    const std::vector<std::unique_ptr<Type>>& All() const;
    void Clear();
    // A number that grows with each change of the table: whoever remembers what he found looks again then.
    int Changes() const { return changes; }

    Types();
    ~Types();

    static std::string NameFor(const std::type_info& info);

private:
    template <class T, class... Arguments>
    static std::shared_ptr<Object> Make() {
        if constexpr (!std::is_base_of_v<Object, T>) return nullptr;
        else if constexpr (std::is_constructible_v<T, Arguments...>) return std::make_shared<T>(Arguments{}...);
        else return std::make_shared<T>();
    }
    void Add(Type type);

    struct Tables;
    std::unique_ptr<Tables> tables;
    int changes = 0;
};

// "Vector3" for what the compiler calls N4dawn7Vector3E.
std::string ReadableName(const char* compilerName);

}  // namespace dawn
