/*
 * Supplies conditions and triggers that tie offers to the state of the city. A condition is asked
 * through IsTrue and keeps nothing between calls, while a trigger hands out a stream from
 * TriggerImplementation. All the triggers but the interval one filter a source, a message or the
 * progress of the mood, by the fields that Describe reads. Those filters capture this, so a
 * trigger must outlive the subscriptions to its stream. AgentsStat holds the comparison that one
 * condition and one trigger share.
 */
#include "engine/frame/Timing.h"
#include "framework/core/MessageService.h"
#include "game/modules/MainModule.h"
#include "game/offers/Compare.h"
#include "game/offers/OfferTriggers.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Happiness.h"

// Offers that begin with how the city fares. Only content names these classes.
namespace dawn::offers {

// A condition on how well a need of all survivors is met, in percent.
struct AgentsStat {
    StatType stat = StatType::Temperature;
    float amount = 0;
    CompareType compare = CompareType::Less;

    bool IsTrue() const {
        const auto agents = AgentsController::Current();
        // The average is a fraction and amount a percentage: 0.35 becomes 35, which is Less than
        // an amount of 40. Without a controller the answer is false, whichever comparison is
        // chosen.
        return agents && Compare(agents->AveragePercent(stat) * 100, compare, amount);
    }
    void Describe(Fields& fields) { FIELDS(stat, amount, compare); }
};

struct AgentsStatCondition : OfferTriggerCondition {
    AgentsStat wanted;
    bool IsTrue() const override { return wanted.IsTrue(); }
    void Describe(Fields& fields) override { wanted.Describe(fields); }
};

// Fires whenever the condition becomes true.
struct AgentsStatTrigger : OfferTrigger {
    AgentsStat wanted;
    Stream<Unit> TriggerImplementation() const override {
        const auto* mood = HappyController::Current();
        if (!mood) return {};
        // Shared, so that copies of the filter keep one memory. It begins as false, so a condition
        // that already holds at the first value fires too.
        auto wasTrue = std::make_shared<bool>(false);
        return mood->HappyProgress()
            .Stream()
            .Where([this, wasTrue](float) {
                const bool isTrue = wanted.IsTrue();
                // The exchange must stand on the left, where it runs for every value. Behind the
                // && it would be skipped when the condition turns false, and the trigger could not
                // fire a second time.
                return !std::exchange(*wasTrue, isTrue) && isTrue;
            })
            .AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        wanted.Describe(fields);
    }
};

// True while the generator runs, or while it doesn't.
struct MainModuleCondition : OfferTriggerCondition {
    bool value = true;
    bool IsTrue() const override {
        // Without a controller this is false even when value is false.
        return MainModuleController::Current() && MainModuleController::Current()->Active() == value;
    }
    void Describe(Fields& fields) override { FIELDS(value); }
};
struct MainModuleTrigger : OfferTrigger {
    bool value = true;
    Stream<Unit> TriggerImplementation() const override {
        return Message::Receive<MainModuleAnalyticMessage>()
            .Where([this](const auto& message) { return message.active == value; })
            .AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(value);
    }
};

struct PhaseFinishedTrigger : OfferTrigger {
    PhaseType phase = PhaseType::Work;
    Stream<Unit> TriggerImplementation() const override {
        return Message::Receive<PhaseFinishedMessage>()
            .Where([this](const auto& message) { return message.Type == phase; })
            .AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(phase);
    }
};

// Fires again and again, after so many seconds.
struct IntervalAutoTrigger : OfferTrigger {
    int value = 600, delay = 0;
    // With value 600 and delay 30 the first wait is 630 seconds and the later ones 600.
    Stream<Unit> TriggerImplementation() const override { return AfterAndEvery(value + delay, value).AsUnit(); }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELD(value, AtLeast(1));
        FIELD(delay, AtLeast(0));
    }
};

}  // namespace dawn::offers

namespace dawn {

void RegisterCityTriggers(Types& types) {
    using namespace offers;
    types.Add<AgentsStatCondition>();
    types.Add<AgentsStatTrigger>();
    types.Add<MainModuleCondition>();
    types.Add<MainModuleTrigger>();
    types.Add<PhaseFinishedTrigger>();
    types.Add<IntervalAutoTrigger>();
}

}  // namespace dawn
