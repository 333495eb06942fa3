/*
 * Decides whether conditions set in data are met. RegisterConditions pairs each condition class
 * with a processor in one shared table, and Check looks up the processor by the class of the
 * object it gets. A collection calls Check again for its members, so conditions can be nested.
 * Registration must come before the first Check of a class.
 */
#include "game/quests/Conditions.h"

#include <algorithm>
#include <cmath>

#include "framework/scenarios/Tutorial.h"
#include "game/modules/Center.h"

namespace dawn {

bool CheckCompareIsTrue(float current, TypeCompare comparisonType, float target) {
    switch (comparisonType) {
        case TypeCompare::GreaterThan: return current > target;
        case TypeCompare::GreaterOrEqual: return current >= target;
        case TypeCompare::LessThan: return current < target;
        case TypeCompare::LessOrEqual: return current <= target;
        // The tolerance absorbs rounding: 3 against 3 differs by 0 and is equal, 3 against 4
        // differs by 1 and is not.
        case TypeCompare::Equal: return std::abs(current - target) < 0.01f;
        case TypeCompare::NotEqual: return std::abs(current - target) > 0.01f;
    }
    // Reached when the value is none of the named ones.
    throw ArgumentOutOfRange("comparisonType");
}

std::unordered_map<std::type_index, Callback<bool(const ScriptableCondition&)>>& ConditionsFacade::Processors() {
    // Created on first use, so that Add finds the table ready however early it is called.
    static std::unordered_map<std::type_index, Callback<bool(const ScriptableCondition&)>> processors;
    return processors;
}

bool ConditionsFacade::Check(const ScriptableCondition& condition) {
    // Looks for the exact class of the object. One derived from a registered condition needs a
    // processor of its own.
    const auto found = Processors().find(typeid(condition));
    if (found == Processors().end())
        throw ArgumentError("condition", "No processor for condition " + Types::NameFor(typeid(condition)));
    return found->second(condition);
}

void ConditionCollection::Describe(Fields& fields) { FIELDS(typeCollection, conditions); }
void MinCenterIndexCondition::Describe(Fields& fields) { FIELDS(compareType, centerIndex); }
void AuxiliaryTutorialTypeCondition::Describe(Fields& fields) { FIELD(requiredScenario, Required()); }

void RegisterConditions(Types& types) {
    ConditionsFacade::Add<ConditionCollection>(types, [](const ConditionCollection& all) {
        // Members must not be null, as they are dereferenced unchecked.
        const auto isMet = [](const auto& condition) { return ConditionsFacade::Check(*condition); };
        switch (all.typeCollection) {
            // With no conditions inside, And is met and Or is not.
            case TypeCollection::And: return std::ranges::all_of(all.conditions, isMet);
            case TypeCollection::Or: return std::ranges::any_of(all.conditions, isMet);
        }
        throw ArgumentOutOfRange("typeCollection");
    });
    ConditionsFacade::Add<MinCenterIndexCondition>(types, [](const MinCenterIndexCondition& condition) {
        const ICenter* center = ICenter::Current();
        // Without a city the condition isn't met. With GreaterOrEqual and centerIndex 2, a
        // farthest city of 3 passes and one of 1 fails.
        return center && CheckCompareIsTrue(static_cast<float>(center->Farthest().Index()), condition.compareType,
                                            static_cast<float>(condition.centerIndex));
    });
    ConditionsFacade::Add<AuxiliaryTutorialTypeCondition>(types, [](const AuxiliaryTutorialTypeCondition& condition) {
        const ICenter* center = ICenter::Current();
        const auto* tutorial = ServicesRegistry::Get<Tutorial>();
        // Unlike the index condition, this one is met without a city. Where the farthest city has
        // the scenario, it must be completed, and a missing Tutorial service counts as not
        // completed.
        return !center || !HasScenario(center->Farthest().CenterEntity(), condition.requiredScenario) ||
               (tutorial && tutorial->IsCompleted(condition.requiredScenario));
    });
}

}  // namespace dawn
