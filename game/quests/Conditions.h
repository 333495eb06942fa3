#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/base/Types.h"
#include "framework/scenarios/ScenarioData.h"

// What designers let something depend on, such as whether a quest may come:
//
//     creationCondition: { class: "MinCenterIndexCondition", compareType: "GreaterOrEqual", centerIndex: 2 }
//
// Another kind is a class with its fields, and a processor that says whether it is met:
//
//     ConditionsFacade::Add<RainCondition>(types, [](const RainCondition& condition) { return Weather::IsRaining(); });
namespace dawn {

#define TYPE_COMPARES(X) \
    X(GreaterThan, 1) X(GreaterOrEqual, 2) X(LessThan, 3) X(LessOrEqual, 4) X(Equal, 5) X(NotEqual, 6)
NAMED_ENUM(TypeCompare, int32_t, TYPE_COMPARES)
// Compares whole numbers, which differ by one at least. What is nearer than that is the same.
bool CheckCompareIsTrue(float current, TypeCompare comparisonType, float target);

class ScriptableCondition : public Object {};

class ConditionsFacade {
public:
    // Checks also the conditions within others. One whose class has no processor is an error.
    static bool Check(const ScriptableCondition& condition);

    template <class TCondition>
    static void Add(Types& types, bool (*check)(const TCondition&)) {
        types.Add<TCondition>();
        Processors()[typeid(TCondition)] = [check](const ScriptableCondition& condition) {
            return check(static_cast<const TCondition&>(condition));
        };
    }

private:
    static std::unordered_map<std::type_index, Callback<bool(const ScriptableCondition&)>>& Processors();
};

#define COLLECTION_TYPES(X) X(And, 0) X(Or, 1)
NAMED_ENUM(TypeCollection, int32_t, COLLECTION_TYPES)

// Is met when all of its conditions are, or any. They are looked at in order, and no further than needed.
struct ConditionCollection : ScriptableCondition {
    TypeCollection typeCollection = TypeCollection::And;
    std::vector<std::shared_ptr<ScriptableCondition>> conditions;

    void Describe(Fields& fields) override;
};

// Compares the index of the farthest city that the player has reached.
struct MinCenterIndexCondition : ScriptableCondition {
    TypeCompare compareType = TypeCompare::GreaterOrEqual;
    int centerIndex = 0;

    void Describe(Fields& fields) override;
};

// Is met when the player has been through the scenario, or can't come by it, as the farthest city doesn't have it.
struct AuxiliaryTutorialTypeCondition : ScriptableCondition {
    AuxiliaryTutorialType requiredScenario = AuxiliaryTutorialType::None;

    void Describe(Fields& fields) override;
};

void RegisterConditions(Types& types);

}  // namespace dawn
