#include "game/cards/CharacterCardSkill.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UIHelper.h"
#include "game/cards/CharacterCard.h"

namespace dawn {

void SkillEffect::Describe(Fields& fields) { fields.Add("value", value, Required()); }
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
    fields.Add("minValuePerLevel", minValuePerLevel);
}

TokenList PropertyModifierSkillEffect::DescriptionToken(int level) const {
    return {Tokens::Amount(std::to_string(Percent(GetValue(level))) + "%"),
            Tokens::Time(UIHelper::FormatTime(duration))};
}
void PropertyModifierSkillEffect::Use(CharacterCard& card, int level) const {
    auto* effects = ServicesRegistry::Get<ITemporaryEffects>();
    const IManagedModule* module = card.CurrentModule();
    if (!effects || !module) return;
    effects->CreateEffect(card.ID(), module->RefContext(), target, GetValue(level).AsFloat(), duration);
}
void PropertyModifierSkillEffect::Describe(Fields& fields) {
    SkillEffect::Describe(fields);
    fields.Add("target", target, Required());
    fields.Add("duration", duration, Required());
}

void ResourceExchangeSkillEffect::Use(CharacterCard&, int level) const { GrantWithFlyOut({to, GetValue(level)}); }
void ResourceExchangeSkillEffect::Describe(Fields& fields) {
    SkillEffect::Describe(fields);
    fields.Add("to", to, Required());
}

// ---- the skill ----

void CharacterCardSkill::SkillLevelUpData::Describe(Fields& fields) {
    fields.Add("exchangesForUp", exchangesForUp, AtLeast(1));
    fields.Add("rewardForUp", rewardForUp);
}

void CharacterCardSkill::Describe(Fields& fields) {
    fields.Add("name", name);
    fields.Add("description", description);
    fields.Add("icon", icon);
    fields.Add("cooldownInSeconds", cooldownInSeconds, AtLeast(0));
    fields.Add("priceCurrency", priceCurrency, Required());
    fields.Add("priceProgression", priceProgression, Required());
    fields.Add("levels", levels, FieldRule{.least = 1, .required = true});
    fields.Add("effect", effect, Required());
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
