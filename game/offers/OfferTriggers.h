#pragma once

#include <memory>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Object.h"
#include "engine/reactive/Stream.h"

// When offers begin. Designers combine triggers, which tell that something happens, with conditions, which are asked at
// that moment:
//
//     triggers: {
//         triggers: ["offers.NotEnoughNitroTrigger", { class: "offers.ScreenClosedTrigger", screen: "CardInfo" }],
//         conditions: [{ class: "offers.TargetCityCondition", centerNumber: 2, passAfter: true }],
//     }
//
// Any of the triggers is enough, and any of the conditions; a GroupCondition is true when all in it are. The kinds
// stand in Triggers.cpp, CityTriggers.cpp and Conditions.cpp. Features add their own by deriving from these classes.
namespace dawn {

class Types;

class OfferTriggerCondition : public Object {
public:
    virtual bool IsTrue() const = 0;
};
using OfferTriggerConditions = std::vector<std::shared_ptr<OfferTriggerCondition>>;

class OfferTrigger : public Object {
public:
    bool useConditions = false;  // its own count only with this
    OfferTriggerConditions conditions;

    // Tells each time that it happens while a condition holds.
    Stream<Unit> Trigger() const;
    bool IsAnyConditionsTrue() const;
    // It tells that the player lacks something for what he is doing: an offer that has it is no interruption.
    virtual bool IsShortage() const { return false; }
    void Describe(Fields& fields) override;

protected:
    // Made anew whenever somebody begins to follow it, in the city that is loaded then.
    virtual Stream<Unit> TriggerImplementation() const = 0;
};

struct ComplexTrigger {
    OfferTriggerConditions conditions;
    std::vector<std::shared_ptr<OfferTrigger>> triggers;

    bool HasTrigger() const { return !triggers.empty(); }
    bool IsShortage() const;
    Stream<Unit> Trigger() const;
    void Describe(Fields& fields);
};

void RegisterOfferTriggers(Types& types);
void RegisterCityTriggers(Types& types);
void RegisterOfferConditions(Types& types);

}  // namespace dawn
