#pragma once

#include <memory>
#include <vector>

#include "framework/scenarios/ScenarioData.h"

// What designers let something depend on, such as whether a quest may come:
//
//     creationCondition: { class: "MinCenterIndexCondition", compareType: "GreaterOrEqual", centerIndex: 2 }
//
// Another kind is a class with its own IsMet.
namespace dawn {

class Types;

#define TYPE_COMPARES(X) \
    X(GreaterThan, 1) X(GreaterOrEqual, 2) X(LessThan, 3) X(LessOrEqual, 4) X(Equal, 5) X(NotEqual, 6)
NAMED_ENUM(TypeCompare, int32_t, TYPE_COMPARES)
// Whole numbers differ by one at least; what is nearer than that is the same.
bool CheckCompareIsTrue(float current, TypeCompare comparisonType, float target);

class ScriptableCondition : public Object {
public:
    virtual bool IsMet() const = 0;
};

#define COLLECTION_TYPES(X) X(And, 0) X(Or, 1)
NAMED_ENUM(TypeCollection, int32_t, COLLECTION_TYPES)

// All of them, or any. They are looked at in order, and no further than needed.
struct ConditionCollection : ScriptableCondition {
    TypeCollection typeCollection = TypeCollection::And;
    std::vector<std::shared_ptr<ScriptableCondition>> conditions;

    bool IsMet() const override;
    void Describe(Fields& fields) override;
};

// Of the loaded city.
struct MinCenterIndexCondition : ScriptableCondition {
    TypeCompare compareType = TypeCompare::GreaterOrEqual;
    int centerIndex = 0;

    bool IsMet() const override;
    void Describe(Fields& fields) override;
};

// The player has been through it, or will not come by it: the loaded city doesn't have it, or is completed.
struct AuxiliaryTutorialTypeCondition : ScriptableCondition {
    AuxiliaryTutorialType requiredScenario = AuxiliaryTutorialType::None;

    bool IsMet() const override;
    void Describe(Fields& fields) override;
};

void RegisterConditions(Types& types);

}  // namespace dawn
