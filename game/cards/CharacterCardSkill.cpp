/*
 * Tells beforehand what a hero's skill would bring the city and then does it. Each effect works
 * out its strength from the skill's level through GetValue and looks up the city's service or the
 * hero's module afresh in every call, so it keeps no pointer to them. Brings only looks and
 * answers with a Gain, while Use acts; effects that need a service or a module do nothing in Use
 * where it is missing. CharacterCardSkill joins one effect to its price, its cooldown and the
 * rewards for growing.
 */
#include "game/cards/CharacterCardSkill.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/values/UIHelper.h"
#include "game/cards/CharacterCard.h"

namespace dawn {

void SkillEffect::Describe(Fields& fields) { FIELD(value, Required()); }
TokenList SkillEffect::DescriptionToken(int level) const { return {Tokens::Amount(GetValue(level))}; }

// Values hold shares and players read percents: 0.25 becomes 25.
static int Percent(BigNumber value) { return BigNumber(value * 100).AsInt(); }

Gain CureSkillEffect::Brings(const CharacterCard&, int level) const {
    auto* victims = ServicesRegistry::Get<IHeatstrokeVictims>();
    const int ill = victims ? static_cast<int>(victims->Cures().size()) : 0;
    if (ill == 0) return Gain::Nothing("{gain.nobodyIll}");
    // With a value of 3, five ill give a full gain, while two ill give a part that names the 2 who
    // can be cured.
    return ill < GetValue(level).AsInt() ? Gain::Part("{gain.ill}", {Tokens::Amount(ill)}) : Gain();
}
void CureSkillEffect::Use(CharacterCard&, int level) const {
    auto* victims = ServicesRegistry::Get<IHeatstrokeVictims>();
    if (!victims) return;
    std::vector<Callback<void()>> cures = victims->Cures();
    // Without this the cures would go by the order of the victims' list whenever there are more
    // ill than the skill can cure.
    Shuffle(cures);
    // Keeps the loop inside the list: a value of 3 cures 3 of 5, but only 2 of 2, and nobody when
    // the list is empty.
    const int count = std::clamp(GetValue(level).AsInt(), 0, static_cast<int>(cures.size()));
    for (int i = 0; i < count; ++i) cures[i]();
}

TokenList DecreaseAngerSkillEffect::DescriptionToken(int level) const {
    return {Tokens::Amount(Percent(GetValue(level)))};
}
Gain DecreaseAngerSkillEffect::Brings(const CharacterCard&, int) const {
    const auto* moods = ServicesRegistry::Get<ISurvivorMoods>();
    // A city without moods counts as one where all are calm.
    return moods && moods->IsAnybodyInNeed() ? Gain() : Gain::Nothing("{heroes.allCalm}");
}
void DecreaseAngerSkillEffect::Use(CharacterCard&, int level) const {
    if (auto* moods = ServicesRegistry::Get<ISurvivorMoods>()) moods->Calm(GetValue(level).AsFloat());
}

// Pays out as a reward, for module production and exchange alike. The claim has to come before the
// step that follows a claim.
static void GrantWithFlyOut(SingleCurrencyInstance amount) {
    ResourceReward reward(std::move(amount));
    reward.Claim();
    reward.OnAfterClaimed();
}

SingleCurrencyInstance ProduceModuleResourceSkillEffect::Made(const IWorkModule& module, int level) const {
    const int minutes = GetValue(level).AsInt();
    // The least amount grows with the level: with 50 per level, level 0 passes 50 and level 1
    // passes 100.
    return ManagedCurrencyInfo::Timed(module.ProductionCurrency(), minutes, AbsoluteMinAmount(level)).GetValue();
}
Gain ProduceModuleResourceSkillEffect::Brings(const CharacterCard& card, int level) const {
    // The hero knows his module only as an IManagedModule; one that makes nothing is no
    // IWorkModule and ends in the same answer as none.
    const auto* module = As<IWorkModule>(card.CurrentModule());
    return module ? Made(*module, level).Brings() : Gain::Nothing("{gain.notHere}");
}
void ProduceModuleResourceSkillEffect::Use(CharacterCard& card, int level) const {
    if (const auto* module = As<IWorkModule>(card.CurrentModule())) GrantWithFlyOut(Made(*module, level));
}
void ProduceModuleResourceSkillEffect::Describe(Fields& fields) {
    SkillEffect::Describe(fields);
    FIELDS(minValuePerLevel);
}

TokenList PropertyModifierSkillEffect::DescriptionToken(int level) const {
    return {Tokens::Amount(std::to_string(Percent(GetValue(level))) + "%"),
            Tokens::Time(TwoSectionsTime(TimeSpan::FromSeconds(duration), false))};
}
Gain PropertyModifierSkillEffect::Brings(const CharacterCard& card, int) const {
    const auto* effects = ServicesRegistry::Get<ITemporaryEffects>();
    const IManagedModule* module = card.CurrentModule();
    return effects && module ? effects->Brings(module->RefContext(), target) : Gain::Nothing("{gain.notHere}");
}
void PropertyModifierSkillEffect::Use(CharacterCard& card, int level) const {
    auto* effects = ServicesRegistry::Get<ITemporaryEffects>();
    const IManagedModule* module = card.CurrentModule();
    if (!effects || !module) return;
    // The effect gets the module's id, not its pointer, and the plain share: 0.25 stays 0.25 here,
    // though the description shows 25%.
    effects->CreateEffect(card.ID(), module->RefContext(), target, GetValue(level).AsFloat(), duration);
}
void PropertyModifierSkillEffect::Describe(Fields& fields) {
    SkillEffect::Describe(fields);
    FIELD(target, Required());
    FIELD(duration, Required());
}

Gain ResourceExchangeSkillEffect::Brings(const CharacterCard&, int level) const {
    return SingleCurrencyInstance(to, GetValue(level)).Brings();
}
void ResourceExchangeSkillEffect::Use(CharacterCard&, int level) const { GrantWithFlyOut({to, GetValue(level)}); }
void ResourceExchangeSkillEffect::Describe(Fields& fields) {
    SkillEffect::Describe(fields);
    FIELD(to, Required());
}

// ---- the skill ----

void CharacterCardSkill::SkillLevelUpData::Describe(Fields& fields) {
    FIELD(exchangesForUp, AtLeast(1));
    FIELDS(rewardForUp);
}

void CharacterCardSkill::Describe(Fields& fields) {
    FIELDS(name, description, icon);
    FIELD(cooldownInSeconds, AtLeast(0));
    FIELD(priceCurrency, Required());
    FIELD(priceProgression, Required());
    // LevelUpData relies on at least one entry.
    FIELD(levels, FieldRule{.least = 1, .required = true});
    FIELD(effect, Required());
}

const CharacterCardSkill::SkillLevelUpData& CharacterCardSkill::LevelUpData(int currentLevel) const {
    // With three entries, levels 2 and 7 both read the last one, and a negative level reads the
    // first. An empty list would leave the clamp with an upper bound below its lower one.
    return levels[std::clamp(currentLevel, 0, static_cast<int>(levels.size()) - 1)];
}

// A new effect has to be added here too. SkillEffect itself is abstract and so is not in the list.
void RegisterCardSkills(Types& types) {
    types.Add<CharacterCardSkill>();
    types.Add<CureSkillEffect>();
    types.Add<DecreaseAngerSkillEffect>();
    types.Add<ProduceModuleResourceSkillEffect>();
    types.Add<PropertyModifierSkillEffect>();
    types.Add<ResourceExchangeSkillEffect>();
}

}  // namespace dawn
