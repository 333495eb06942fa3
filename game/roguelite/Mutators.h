#pragma once

#include <optional>

#include "engine/content/Asset.h"
#include "framework/time/IntradayTime.h"
#include "game/events/EventSkills.h"

// Mutators are the rules of a run that are not as usual: each difficulty has a set of them. They write what they change
// into MutatorEffects, which are there as long as the run's city is loaded. So nothing of them can stay behind.
namespace dawn {

class RogueliteEventController;

// Adds up changes by what they are for.
template <class Key>
class MutatorModifiers {
public:
    void Add(Key key, int delta) { sums[key] += delta; }
    int Get(Key key) const { return sums.GetOr(key, 0); }

private:
    OrderedMap<Key, int> sums;
};

// A factor that counts for a part of the city's day.
struct TimeRangeModifier {
    std::optional<TimeRangeInfo> timeRange;
    int percent = 0;  // how much more, or below 0 less

    float GetModifier() const;  // the factor at this time of day
};

struct MutatorEffects {
    bool instantConstruction = false, allWorkSlotsAvailable = false;
    MutatorModifiers<SkillType> skillCostModifiers;
    MutatorModifiers<RefContext> moduleProductionModifiers;  // percent
    TimeRangeModifier daytimeProductionDurationModifier, nighttimeProductionAmountModifier;
};

class RogueliteMutatorConfig : public Asset {
public:
    SpriteSource icon;
    // [amount] is how much it changes. Some kinds know a [module], a [source] or a [resource] too.
    LocalizableText name, description;

    virtual bool IsPositive() const = 0;
    virtual void Activate(MutatorEffects& effects) const {}
    // Comes once, when the run begins.
    virtual void OnEventStarted(RogueliteEventController& run) const {}
    // How many minutes it adds to the run.
    virtual int MinutesDelta() const { return 0; }

    std::string Name() const { return name.Localize(Subject()); }
    std::string Description(bool needColorize = false, int multiplier = 1) const;
    void Describe(Fields& fields) override;

protected:
    virtual TokenList Subject() const { return {}; }
    virtual std::string Amount(int multiplier) const { return ""; }
};

class MutatorSetConfig : public Asset {
public:
    LocalizableText name, description;
    SpriteSource icon;
    std::vector<Handle<const RogueliteMutatorConfig>> positive, negative;

    // All mutators of the set, the positive ones first.
    std::vector<const RogueliteMutatorConfig*> All() const;
    void Describe(Fields& fields) override;
};

void RegisterMutators(Types& types);

}  // namespace dawn
