/*
 * Shows a hero's raid skill as a large picture, and in a bubble that a tap on it opens. Both take
 * the hero's level from HeroLevel and let IsMaxLevel turn it into a skill level, so picture and
 * bubble agree.
 */
#include "game/screens/heroes/RaidSkillPanels.h"

#include <algorithm>

#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "game/raids/RaidSkill.h"

namespace dawn {

// The level that is shown. Of a hero whom the player doesn't have, he sees what that one can become.
static int HeroLevel(const CharacterCard& card) {
    // At least 1 for an unlocked hero, even if his stored level is 0. For others it is the highest
    // level that the most stars allow.
    return card.IsUnlocked() ? std::max(card.Level().Get(), 1) : card.MaxLevel(CharacterCard::MaxStarLevel);
}

void RaidSkillBigPanel::OnShow(CharacterCard& card) {
    const RaidSkillInfo* skill = RaidSkillInfo::Of(card);
    if (!skill) return Hide(TransitionMode::Inner3);
    icon.LoadImmediate(skill->icon);
    int reached = 0;
    skill->IsMaxLevel(HeroLevel(card), reached);
    // Skill levels count from zero, so a reached level of 2 is shown as 3.
    level->SetText(Format("{0} {1}", levelPrefix.Localize(), reached + 1));
}
void RaidSkillBigPanel::OnPointerClick(PointerEvent&) {
    if (!IsShowing()) return;
    UiManager::Get().ShowUiElement(UiElementInfo::Of<RaidSkillInfoBubble>({.allowOther = true, .closesOnBack = true}),
                                   Context(), {.force = true, .align = AlignSettings(*this)});
}
void RaidSkillBigPanel::Describe(Fields& fields) { FIELDS(icon, level, levelPrefix); }

void RaidSkillInfoBubble::OnShow(CharacterCard& card) {
    // Needs a card with a raid skill; RaidSkillBigPanel hides itself for others and ignores taps
    // then.
    const RaidSkillInfo& skill = *RaidSkillInfo::Of(card);
    const int heroLevel = HeroLevel(card);
    icon.LoadImmediate(skill.icon);
    titleText->SetText(skill.Title());
    descriptionText->SetText(skill.Description(heroLevel, RaidSkillInfo::BUBBLE_STAT_COLOR));
    int level = 0;
    // A hero who isn't unlocked is already described at his highest level, so no next step is
    // promised for him.
    const bool isMost = skill.IsMaxLevel(heroLevel, level) || !card.IsUnlocked();
    nextText->SetText(isMost ? most.Localize()
                             : next.Localize({Tokens::Amount(skill.EffectDescription(level + 1)),
                                              Tokens::Level(skill.RequiredHeroLevel(level + 1))}));
}
void RaidSkillInfoBubble::Describe(Fields& fields) { FIELDS(icon, titleText, descriptionText, nextText, next, most); }

}  // namespace dawn
