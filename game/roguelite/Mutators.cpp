/*
 * Defines the kinds of mutators and how their changes are put into words. A kind either writes a
 * lasting change into MutatorEffects through Activate, or acts on the run when it starts through
 * OnEventStarted. For the texts, Description joins what a kind gives as Subject and Amount. The
 * kinds are local to this file and become known to the rest of the program as types through
 * RegisterMutators.
 */
#include "game/roguelite/Mutators.h"

#include "framework/clock/IntradayTimeController.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/ModuleSettings.h"
#include "game/resources/CurrencyInstance.h"
#include "game/roguelite/RogueliteCards.h"
#include "game/roguelite/RogueliteEvent.h"

namespace dawn {

// Gives the neutral factor 1 when no range was set, no clock runs or the time lies outside the
// range. Within the range, a percent of -25 gives 0.75 and one of 50 gives 1.5.
float TimeRangeModifier::GetModifier() const {
    const auto* clock = IntradayTimeController::Current();
    if (!timeRange || !clock) return 1;
    const TimeSpan now = clock->CenterTimeOfDay();
    return timeRange->IsValidTime({now.Hours(), now.Minutes()}) ? 1 + static_cast<float>(percent) / 100 : 1;
}

// The multiplier scales only the number shown, not the effect itself. The colour follows
// IsPositive, not the sign of the number, so a shorter duration can still be shown as good.
std::string RogueliteMutatorConfig::Description(bool needColorize, int multiplier) const {
    TokenList tokens = Subject();
    tokens.push_back(Tokens::Amount(UIHelper::Colorize(Amount(multiplier), !needColorize  ? ""
                                                                           : IsPositive() ? "#5BFF52"
                                                                                          : "#F6FFC1")));
    return description.Localize(tokens);
}

void RogueliteMutatorConfig::Describe(Fields& fields) { FIELDS(icon, name, description); }

std::vector<const RogueliteMutatorConfig*> MutatorSetConfig::All() const {
    std::vector<const RogueliteMutatorConfig*> all;
    for (const auto* some : {&positive, &negative}) {
        for (const auto& mutator : *some) {
            // Unset handles are skipped, so callers can use each pointer without a check.
            if (mutator) all.push_back(mutator.Get());
        }
    }
    return all;
}

void MutatorSetConfig::Describe(Fields& fields) { FIELDS(name, description, icon, positive, negative); }

// ---- the kinds ----

namespace {

class PercentMutatorConfig : public RogueliteMutatorConfig {
public:
    int percent = 0;
    // Zero counts as positive. Kinds where less is better must turn this round.
    bool IsPositive() const override { return percent >= 0; }
    void Describe(Fields& fields) override {
        RogueliteMutatorConfig::Describe(fields);
        FIELDS(percent);
    }

protected:
    // The sign is dropped, so the localized text has to say whether it is more or less. A percent
    // of -20 with a multiplier of 2 is shown as 40 percent.
    std::string Amount(int multiplier) const override { return UIHelper::AsIntPercent(std::abs(percent * multiplier)); }
};

// Shared base of the kinds that hold for a part of the day; it adds the range to the percent.
class TimeOfDayMutatorConfig : public PercentMutatorConfig {
public:
    TimeRangeInfo time;
    void Describe(Fields& fields) override {
        PercentMutatorConfig::Describe(fields);
        FIELDS(time);
    }
};
class DaytimeProductionDurationMutatorConfig : public TimeOfDayMutatorConfig {
    // A shorter duration is the better one, so the test is turned round: -20 is positive and leads
    // to a factor of 0.8.
    bool IsPositive() const override { return percent <= 0; }
    void Activate(MutatorEffects& effects) const override {
        // This assigns and does not add up: when several such mutators are activated, the last one
        // counts.
        effects.daytimeProductionDurationModifier = {time, percent};
    }
};
class NighttimeProductionAmountMutatorConfig : public TimeOfDayMutatorConfig {
    void Activate(MutatorEffects& effects) const override {
        // Replaces an earlier value too, as the daytime kind does.
        effects.nighttimeProductionAmountModifier = {time, percent};
    }
};

// Changes the production of one module by a percentage. These changes add up by module: 10 and 20
// for the same one make 30.
class ModuleProductionMutatorConfig : public PercentMutatorConfig {
public:
    AssetId moduleConfig;  // its blueprint, for its name
    // The effect is stored under this key, while the text takes its name from moduleConfig. Both
    // have to mean the same module, or the text names another one than is changed.
    RefContext module = RefContext::None;
    void Activate(MutatorEffects& effects) const override { effects.moduleProductionModifiers.Add(module, percent); }
    void Describe(Fields& fields) override {
        PercentMutatorConfig::Describe(fields);
        FIELDS(moduleConfig, module);
    }

protected:
    TokenList Subject() const override {
        const EntityBuilder* blueprint = EntityBuilder::Find(moduleConfig);
        const auto* common = blueprint ? blueprint->GetComponent<ModuleCommonSettings>() : nullptr;
        // A missing blueprint or missing settings give an empty name instead of a failure.
        return {Tokens::Module(common ? common->Name(*blueprint) : "")};
    }
};

class SkillCostMutatorConfig : public RogueliteMutatorConfig {
public:
    Handle<const EventSkillConfig> config;
    int delta = 0;
    // A lower cost helps the player, so a delta below 0 is positive.
    bool IsPositive() const override { return delta <= 0; }
    void Activate(MutatorEffects& effects) const override {
        // The delta is summed by the type of the skill, so several mutators for one type work
        // together. Without a config nothing is changed.
        if (config) effects.skillCostModifiers.Add(config->skillType, delta);
    }
    void Describe(Fields& fields) override {
        RogueliteMutatorConfig::Describe(fields);
        FIELD(config, Required());
        FIELDS(delta);
    }

protected:
    TokenList Subject() const override { return {Tokens::Source(config ? config->Name() : "")}; }
    std::string Amount(int multiplier) const override { return std::to_string(std::abs(delta * multiplier)); }
};

// A plain switch: activating it twice has the same effect as once, and it has no amount to show.
class InstantConstructionMutatorConfig : public RogueliteMutatorConfig {
    bool IsPositive() const override { return true; }
    void Activate(MutatorEffects& effects) const override { effects.instantConstruction = true; }
};
class WorkSlotsMutatorConfig : public RogueliteMutatorConfig {
    bool IsPositive() const override { return true; }
    void Activate(MutatorEffects& effects) const override { effects.allWorkSlotsAvailable = true; }
};

// Changes the length of the run once, at its start, and writes nothing into MutatorEffects.
// MinutesDelta gives the same number to callers who want to know it without changing a run.
class EventDurationMutatorConfig : public RogueliteMutatorConfig {
public:
    int minutes = 0;
    bool IsPositive() const override { return minutes >= 0; }
    int MinutesDelta() const override { return minutes; }
    void OnEventStarted(RogueliteEventController& run) const override { run.ChangeEventTime(minutes); }
    void Describe(Fields& fields) override {
        RogueliteMutatorConfig::Describe(fields);
        FIELDS(minutes);
    }

protected:
    std::string Amount(int multiplier) const override { return std::to_string(std::abs(minutes * multiplier)); }
};

class ExtraCurrencyMutatorConfig : public RogueliteMutatorConfig {
public:
    SingleCurrencyInstance currency;
    bool IsPositive() const override { return true; }
    void OnEventStarted(RogueliteEventController&) const override {
        // Nothing is added when there is no store for this type of currency.
        if (ICurrencyData* store = Data(currency.type)) store->Add(currency.amount);
    }
    void Describe(Fields& fields) override {
        RogueliteMutatorConfig::Describe(fields);
        FIELDS(currency);
    }

protected:
    TokenList Subject() const override {
        // The resource is named by the skin that the event gives it, and stays unnamed if there is
        // none.
        const ResourceSkin* skin = RogueliteEventController::Get()->SkinOf(currency.type);
        return {Tokens::Resource(skin ? skin->Name() : "")};
    }
    std::string Amount(int multiplier) const override { return (currency.amount * multiplier).ToString(); }
};

class FreshHeroesMutatorConfig : public RogueliteMutatorConfig {
    bool IsPositive() const override { return false; }
    void OnEventStarted(RogueliteEventController&) const override {
        // Only the heroes of the run are set back. Current() gives none when another collection is
        // in use, and then nothing happens.
        if (auto* heroes = RogueliteCardCollectionController::Current()) heroes->ResetLevels();
    }
};

}  // namespace

// The shared bases PercentMutatorConfig and TimeOfDayMutatorConfig are left out. A new kind needs
// a line of its own here.
void RegisterMutators(Types& types) {
    types.Add<MutatorSetConfig>();
    types.Add<DaytimeProductionDurationMutatorConfig>();
    types.Add<NighttimeProductionAmountMutatorConfig>();
    types.Add<ModuleProductionMutatorConfig>();
    types.Add<SkillCostMutatorConfig>();
    types.Add<InstantConstructionMutatorConfig>();
    types.Add<WorkSlotsMutatorConfig>();
    types.Add<EventDurationMutatorConfig>();
    types.Add<ExtraCurrencyMutatorConfig>();
    types.Add<FreshHeroesMutatorConfig>();
}

}  // namespace dawn
