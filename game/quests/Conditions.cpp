#include "game/quests/Conditions.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Types.h"
#include "framework/scenarios/Tutorial.h"
#include "game/modules/Center.h"

namespace dawn {

bool CheckCompareIsTrue(float current, TypeCompare comparisonType, float target) {
    switch (comparisonType) {
        case TypeCompare::GreaterThan: return current > target;
        case TypeCompare::GreaterOrEqual: return current >= target;
        case TypeCompare::LessThan: return current < target;
        case TypeCompare::LessOrEqual: return current <= target;
        case TypeCompare::Equal: return std::abs(current - target) < 0.01f;
        case TypeCompare::NotEqual: return std::abs(current - target) > 0.01f;
    }
    throw ArgumentOutOfRange("comparisonType");
}

bool ConditionCollection::IsMet() const {
    const auto isMet = [](const auto& condition) { return condition->IsMet(); };
    switch (typeCollection) {
        case TypeCollection::And: return std::ranges::all_of(conditions, isMet);
        case TypeCollection::Or: return std::ranges::any_of(conditions, isMet);
    }
    throw ArgumentOutOfRange("typeCollection");
}

void ConditionCollection::Describe(Fields& fields) {
    fields.Add("typeCollection", typeCollection);
    fields.Add("conditions", conditions);
}

bool MinCenterIndexCondition::IsMet() const {
    const ICenter* center = ICenter::Current();
    return center && CheckCompareIsTrue(static_cast<float>(center->Index()), compareType, static_cast<float>(centerIndex));
}

void MinCenterIndexCondition::Describe(Fields& fields) {
    fields.Add("compareType", compareType);
    fields.Add("centerIndex", centerIndex);
}

bool AuxiliaryTutorialTypeCondition::IsMet() const {
    const ICenter* center = ICenter::Current();
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    return !center || center->IsCompleted() || !HasScenario(center->CenterEntity(), requiredScenario) ||
           (tutorial && tutorial->IsCompleted(requiredScenario));
}

void AuxiliaryTutorialTypeCondition::Describe(Fields& fields) { fields.Add("requiredScenario", requiredScenario, Required()); }

void RegisterConditions(Types& types) {
    types.Add<ConditionCollection>();
    types.Add<MinCenterIndexCondition>();
    types.Add<AuxiliaryTutorialTypeCondition>();
}

}  // namespace dawn
