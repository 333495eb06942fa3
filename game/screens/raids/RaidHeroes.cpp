/*
 * Shows the hero places of a raid and lets the player fill them from a sheet. The places and the
 * sheet share the picked property: the sheet writes its place's index there when it opens and -1
 * when it hides, and the places redraw on each change. A tap on a card travels up the hierarchy as
 * RaidHeroPicked and only selects it; the confirm button puts it into the raid. The place then
 * follows the new card and sends RaidArmyChanged upwards.
 */
#include "game/screens/raids/RaidHeroes.h"

#include "framework/core/HierarchyMessage.h"
#include "framework/ui/UiManager.h"
#include "game/raids/RaidSkill.h"

namespace dawn {

// ---- the places ----

void RaidHeroPanel::OnShow(RaidInstance& raid) {
    factionIcon.LoadImmediate(raid.Faction(heroIndex).icon);
    raid.PlayerArmy().OnCardUpdated(heroIndex).Subscribe(showing, [this, &raid] {
        FollowHero(raid);
        SendHierarchy(*this, RaidArmyChanged{});
    });
    // The owner must set picked and heroIndex before it shows the panel, as both are used here
    // unchecked.
    picked->Changes().Subscribe(showing, [this, &raid] { UpdateHeroInfo(raid); });
    removeHeroButton->Clicks().Subscribe(showing, [this, &raid] { raid.SetHero(heroIndex, nullptr); });
    FollowHero(raid);
}

void RaidHeroPanel::FollowHero(const RaidInstance& raid) {
    // Ends the subscription to the previous card, whose level would otherwise go on redrawing a
    // place it has left. An empty place subscribes to nothing, but is still drawn below.
    hero.Renew();
    hero.EndWith(showing);
    if (const CharacterCard* card = raid.GetHero(heroIndex)) {
        card->Level().Changes().Subscribe(hero, [this, &raid] {
            UpdateHeroInfo(raid);
            SendHierarchy(*this, RaidArmyChanged{});
        });
    }
    UpdateHeroInfo(raid);
}

void RaidHeroPanel::UpdateHeroInfo(const RaidInstance& raid) {
    CharacterCard* card = raid.GetHero(heroIndex);
    const int taken = !card ? 0 : card->Rarity() == CardRarity::Epic ? 4 : 1;
    // Picking goes before the hero's rarity. For place 1 with a hero who isn't epic, picked = 1
    // gives skin 2, picked = 0 gives 3, and picked = -1 gives 1.
    emptyStateSkinSwitcher->ActivateSkin(*picked == heroIndex ? 2 : *picked >= 0 ? 3 : taken);
    removeHeroButton->Owner().SetActive(card != nullptr);
    picture.LoadImmediate(card ? card->Config().picture : raid.Faction(heroIndex).icon);
    nameText->SetText(card ? card->Config().name.Localize() : raid.Faction(heroIndex).label.Localize());
    if (card) skillPanel->Show(card);
    else skillPanel->Hide(TransitionMode::Inner3);
}

void RaidHeroPanel::OnPointerClick(PointerEvent&) {
    // The context is read only while the panel is showing, and heroes can be picked only while the
    // raid is Available.
    const auto raid = IsShowing() ? Context().GetShared<RaidInstance>() : nullptr;
    if (!raid || raid->Status() != RaidStatus::Available) return;
    UiManager::Get().ShowUiElement(UiElementInfo::Of<RaidHeroPickSheet>(), RaidHeroPlace{raid, heroIndex, picked},
                                   {.force = true});
}

void RaidHeroPanel::Describe(Fields& fields) {
    FIELDS(picture, factionIcon, nameText, skillPanel, emptyStateSkinSwitcher, removeHeroButton);
}

// ---- picking ----

void RaidHeroPickPanel::OnShow(CharacterCard& card) {
    skin->ActivateSkin(static_cast<int>(card.Rarity()));
    picture.LoadImmediate(card.Config().portrait);
    faction.LoadImmediate(card.Config().faction->icon);
    raidState->SetActive(RaidMechanic::Get()->IsInRaid(card));
    nameText->SetText(card.Config().name.Localize());
    skillPanel->Show(&card);
}
void RaidHeroPickPanel::OnPointerClick(PointerEvent&) {
    if (IsShowing()) SendHierarchy(*this, RaidHeroPicked{Context().Get<CharacterCard>()});
}
void RaidHeroPickPanel::Describe(Fields& fields) {
    FIELDS(picture, nameText, faction, skillPanel, skin, selected, assignedState, raidState);
}

// Marks the place as being picked for, then fills the sheet. A change of the raid's status closes
// it, since the army is chosen before the raid leaves that state.
void RaidHeroPickSheet::OnShow(const RaidHeroPlace& place) {
    *place.picked = place.index;
    place.raid->StatusChanges().Subscribe(showing, [this] { Hide(); });
    const auto all = place.raid->SuggestedHeroes(place.index, true);
    heroes->ShowAll(all);
    CharacterCard* present = place.raid->GetHero(place.index);
    confirmButton->SetText((present ? replaceText : assignText).Localize());
    confirmButton->Clicks().Subscribe(showing, [this, place] {
        // Until this point the selection lives in the sheet alone, so closing it in another way
        // leaves the army as it was.
        if (chosen) place.raid->SetHero(place.index, chosen.Get());
        Hide();
    });
    // Comes after ShowAll, because Select marks the panels that it made. It starts with the hero
    // in the place, else the first suggestion; with neither, null disables the confirm button.
    Select(present ? present : all.empty() ? nullptr : all[0]);
}
void RaidHeroPickSheet::OnHide() {
    // Runs however the sheet closes, so the places leave their picking skins 2 and 3.
    if (const auto place = Context().Get<RaidHeroPlace>(); place.picked) *place.picked = -1;
}

void RaidHeroPickSheet::Select(CharacterCard* card) {
    chosen = card;
    const auto place = Context().Get<RaidHeroPlace>();
    for (RaidHeroPickPanel* panel : heroes->Panels()) {
        auto* shown = panel->Context().Get<CharacterCard>();
        panel->selected->SetActive(shown == card);
        // Compares with the hero who holds the place in the raid, so this mark stays put while the
        // selection moves.
        panel->assignedState->SetActive(shown == place.raid->GetHero(place.index));
    }
    // A hero away on a raid can be selected, but not confirmed, and the busy text replaces his
    // skill.
    const bool isBusy = card && RaidMechanic::Get()->IsInRaid(*card);
    confirmButton->SetInteractable(card && !isBusy);
    const RaidSkillInfo* skill = card ? RaidSkillInfo::Of(*card) : nullptr;
    skillText->SetText(isBusy  ? busyText.Localize()
                       : skill ? "<b>" + skill->Title() + "</b>\n" + skill->Description(card->Level(), "#8BD65C")
                               : "");
}

void RaidHeroPickSheet::Describe(Fields& fields) {
    FIELDS(heroes, skillText, confirmButton, assignText, replaceText, busyText);
}

}  // namespace dawn
