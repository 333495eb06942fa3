/*
 * Fills the small skill pictures of a hero and the bubbles that explain them. A panel's OnShow
 * looks for its skill, hides if there is none, and otherwise passes picture, name and level to
 * ShowSkill. A tap leads from OnPointerClick to the panel's own Explain, which opens a bubble. The
 * bubbles colour the values in the description and have Growth compare them with those of a
 * neighbouring level. City and raid levels count from zero and get one added for display; battle
 * levels are shown as they are.
 */
#include "game/screens/heroes/HeroSkills.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/raids/RaidSkill.h"
#include "game/screens/heroes/RaidSkillPanels.h"

namespace dawn {

// ---- small pictures ----

void HeroSkillPanel::ShowSkill(const CharacterCard& card, const SpriteSource& picture, const std::string& name,
                               int level) {
    icon.LoadImmediate(picture);
    nameText->SetText(name);
    levelText->Owner().SetActive(card.IsUnlocked());
    levelText->SetText(LocalizableText{"{modules.level}"}.Localize({Tokens::Level(level)}));
}
void HeroSkillPanel::OnPointerClick(PointerEvent&) {
    // A hidden panel may belong to a hero without this skill, so its taps must not reach Explain.
    if (IsShowing()) Explain();
}
void HeroSkillPanel::Describe(Fields& fields) { FIELDS(icon, nameText, levelText); }

template <class Bubble>
static void ShowSkillBubble(Value shown, AlignSettings place, Callback<void(UIElementBase*)> callback = {}) {
    UiManager::Get().ShowUiElement(UiElementInfo::Of<Bubble>({.allowOther = true, .closesOnBack = true}),
                                   std::move(shown),
                                   {.force = true, .callback = std::move(callback), .align = std::move(place)});
}
void ShowBattleSkill(const BattleSkill& skill, AlignSettings place, Callback<void(UIElementBase*)> callback) {
    ShowSkillBubble<SkillInfoBubble>(skill, std::move(place), std::move(callback));
}

void CardSkillPanel::OnShow(CharacterCard& card) {
    // Returning here matters: the lines below read a skill that this card doesn't have.
    if (!card.HasVirodaSkill()) return Hide(TransitionMode::Force);
    ShowSkill(card, card.VirodaSkill().icon, card.VirodaSkill().name.Localize(), card.VirodaSkillLevel() + 1);
}
void CardSkillPanel::Explain() { ShowSkillBubble<VirodaSkillInfoBubble>(Context(), AlignSettings(*this)); }

void SkillInfoPanel::OnShow(CharacterCard& card) {
    if (!card.Config().skill) return Hide(TransitionMode::Force);
    ShowSkill(card, card.Config().skillSkin.icon, card.Config().skillSkin.name.Localize(), card.CurrentSkillLevel());
}
void SkillInfoPanel::Explain() {
    const auto& card = *Context().Get<CharacterCard>();
    // Attack and level are taken at the moment of the tap, so an open bubble keeps these numbers
    // even if the hero grows. His config goes along as a pointer and has to outlive the bubble.
    ShowBattleSkill({&card.Config(), card.Attack(), card.CurrentSkillLevel()}, AlignSettings(*this));
}

void RaidSkillPanel::OnShow(CharacterCard& card) {
    const RaidSkillInfo* skill = RaidSkillInfo::Of(card);
    if (!skill) return Hide(TransitionMode::Force);
    int level = 0;
    // Called for the level that it writes into `level`; its answer doesn't matter here.
    skill->IsMaxLevel(card.CurrentLevel(), level);
    ShowSkill(card, skill->icon, skill->Title(), level + 1);
}
void RaidSkillPanel::Explain() { ShowSkillBubble<RaidSkillInfoBubble>(Context(), AlignSettings(*this)); }

void HeroSkillsPanel::Describe(Fields& fields) { FIELDS(skillPanel, skillInfoPanel, raidSkillPanel); }

// ---- what they say ----

static TokenList Coloured(const TokenList& tokens) {
    TokenList coloured;
    for (const Token& token : tokens) {
        // Each value is localized with the whole list at hand and goes back under its old key, so
        // the placeholders in the description still find it.
        coloured.push_back(
            Token(token.Key(), UIHelper::Colorize(token.Localize(tokens), RaidSkillInfo::BUBBLE_STAT_COLOR)));
    }
    return coloured;
}

// Says what the next level does to the first value that it raises, now and then. At the last level there is no
// condition, and what the one before it had shows what has grown.
static std::string Growth(int level, const TokenList& values, const TokenList& nextValues, const std::string& condition,
                          const LocalizableText& words = {}) {
    // Stops at the end of the shorter list, so values that only one of the levels has are not
    // compared.
    for (size_t i = 0; i < values.size() && i < nextValues.size(); ++i) {
        const std::string now = values[i].Localize(values), next = nextValues[i].Localize(nextValues);
        // The finished texts are compared, not the numbers, so a difference that rounding hides
        // counts as none. With 10 and 3 now, and 10 and 4 next, the first pair is skipped and the
        // second is told.
        if (now == next) continue;
        return LocalizableText{condition.empty() ? "{heroes.skillMost}" : "{heroes.skillGrowth}"}.Localize(
            {Tokens::Level(level),
             Tokens::Amount(words.IsEmpty() ? now : words.Localize({{"[value]", now}})),
             {"[next]", next},
             {"[condition]", condition}});
    }
    // Reached when no value differs or there are none. Then just the level is told.
    return LocalizableText{"{heroes.skillLevel}"}.Localize({Tokens::Level(level)});
}

void VirodaSkillInfoBubble::OnShow(CharacterCard& card) {
    const CharacterCardSkill& skill = card.VirodaSkill();
    // What remains until the next level: with 10 uses needed and 4 made, 6.
    const int level = card.VirodaSkillLevel(), uses = card.VirodaSkillUsagesToLevel() - card.VirodaSkillUsages();
    const TokenList values = skill.effect->DescriptionToken(level);
    icon.LoadImmediate(skill.icon);
    titleText->SetText(skill.name.Localize());
    descriptionText->SetText(skill.description.Localize(Coloured(values)));
    // The two `level + 1` mean different things. The first is the present level as players count
    // it, the second the next level as the skill counts it. At level 2 the text says 3 and
    // compares the values of 2 and 3.
    growthText->SetText(Growth(level + 1, values, skill.effect->DescriptionToken(level + 1),
                               LocalizableText{"{heroes.afterUses}"}.Localize({Tokens::Amount(uses)})));
}

void SkillInfoBubble::OnShow(const BattleSkill& shown) {
    const IBattleSkill& skill = *shown.who->skill;
    const SkillInfoSkin& skin = shown.who->skillSkin;
    const int level = shown.level;
    const bool isMost = level == skill.MaxLevel();
    const TokenList values = skill.GetEffectTokens(shown.attack, level);
    icon.LoadImmediate(skin.icon);
    titleText->SetText(skin.name.Localize());
    descriptionText->SetText(skin.description.Localize(Coloured(values)));
    growthText->SetText(Growth(
        level, values, skill.GetEffectTokens(shown.attack, isMost ? std::max(level - 1, 1) : level + 1),
        isMost ? "" : LocalizableText{"{heroes.atLevel}"}.Localize({Tokens::Level(skill.GetRequiredLevel(level + 1))}),
        skill.Growth()));
}

}  // namespace dawn
