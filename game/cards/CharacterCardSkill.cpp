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

static int Percent(BigNumber value) { return BigNumber(value * 100).AsInt(); }

void CureSkillEffect::Use(CharacterCard&, int level) const {
    auto* victims = ServicesRegistry::Get<IHeatstrokeVictims>();
    if (!victims) return;
    std::vector<Callback<void()>> cures = victims->Cures();
    Shuffle(cures);
    const int count = std::clamp(GetValue(level).AsInt(), 0, static_cast<int>(cures.size()));
    for (int i = 0; i < count; ++i) cures[i]();
}

TokenList DecreaseAngerSkillEffect::DescriptionToken(int level) const {
    return {Tokens::Amount(Percent(GetValue(level)))};
}
void DecreaseAngerSkillEffect::Use(CharacterCard&, int level) const {
    if (auto* moods = ServicesRegistry::Get<ISurvivorMoods>()) moods->Calm(GetValue(level).AsFloat());
}

static void GrantWithFlyOut(SingleCurrencyInstance amount) {
    ResourceReward reward(std::move(amount));
    reward.Claim();
    reward.OnAfterClaimed();
}

void ProduceModuleResourceSkillEffect::Use(CharacterCard& card, int level) const {
    const auto* module = As<IWorkModule>(card.CurrentModule());
    if (!module) return;
    const int minutes = GetValue(level).AsInt();
    GrantWithFlyOut(
        ManagedCurrencyInfo::Timed(module->ProductionCurrency(), minutes, AbsoluteMinAmount(level)).GetValue());
}
void ProduceModuleResourceSkillEffect::Describe(Fields& fields) {
    SkillEffect::Describe(fields);
    FIELDS(minValuePerLevel);
}

TokenList PropertyModifierSkillEffect::DescriptionToken(int level) const {
    return {Tokens::Amount(std::to_string(Percent(GetValue(level))) + "%"),
            Tokens::Time(TwoSectionsTime(TimeSpan::FromSeconds(duration), false))};
}
void PropertyModifierSkillEffect::Use(CharacterCard& card, int level) const {
    auto* effects = ServicesRegistry::Get<ITemporaryEffects>();
    const IManagedModule* module = card.CurrentModule();
    if (!effects || !module) return;
    effects->CreateEffect(card.ID(), module->RefContext(), target, GetValue(level).AsFloat(), duration);
}
void PropertyModifierSkillEffect::Describe(Fields& fields) {
    SkillEffect::Describe(fields);
    FIELD(target, Required());
    FIELD(duration, Required());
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
    FIELD(levels, FieldRule{.least = 1, .required = true});
    FIELD(effect, Required());
}

const CharacterCardSkill::SkillLevelUpData& CharacterCardSkill::LevelUpData(int currentLevel) const {
    return levels[std::clamp(currentLevel, 0, static_cast<int>(levels.size()) - 1)];
}

void RegisterCardSkills(Types& types) {
    types.Add<CharacterCardSkill>();
    types.Add<CureSkillEffect>();
    types.Add<DecreaseAngerSkillEffect>();
    types.Add<ProduceModuleResourceSkillEffect>();
    types.Add<PropertyModifierSkillEffect>();
    types.Add<ResourceExchangeSkillEffect>();
}

}  // namespace dawn
