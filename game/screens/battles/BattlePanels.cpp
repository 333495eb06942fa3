/*
 * Shows units around a battle: cards with health or a mark of choice, the strongest faces of a
 * group, the panel for picking a team, and what each unit did. CharacterSelectorPanel turns the
 * account's cards into player units, hands them with the selector to BattlerCardPanels, and draws
 * the team anew when the selection changes. A BattlerCardPanel without a selector only informs.
 * StrongestFirst gives the picker, AutoFill and BestTeam one common order.
 */
#include "game/screens/battles/BattlePanels.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "engine/input/QuickTaps.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/scenarios/Dialogue.h"
#include "framework/ui/popups/Bubble.h"
#include "framework/ui/popups/Notifications.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/cards/BattleRowsUIConfig.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/screens/heroes/HeroSkills.h"

namespace dawn {

// ---- one unit ----

void BattlerCardPanel::OnShow(const BattlerCard& card) {
    const BattlerUnitInfo& unit = *card.unit;
    const BaseCardConfig& config = unit.CardConfig;
    picture.LoadImmediate(config.portrait);
    faction.LoadImmediate(config.faction ? config.faction->icon : SpriteSource());
    role.LoadImmediate(BattleRowsUIConfig::GetBattleRowIcon(config.possibleRow));
    level->SetText(Format("{0} {1}", UnitWords::Current().levelShort, unit.Level));
    // A boss gets skin 2 whatever its rarity.
    skin->ActivateSkin(unit.IsBoss ? 2 : static_cast<int>(config.rarity));
    health->Owner().SetActive(!card.selector);
    // A unit with no health at all gets an empty bar and not a division by zero.
    health->SetValue(unit.Health > 0 ? unit.CurrentHealth / unit.Health : 0);
    selected->SetActive(false);
    // Bounds the hold timer to this showing as well, so it can't go off on a hidden card.
    pressed.EndWith(showing);
    if (!card.selector) {
        // The callback holds the shared unit, so it lives on until the subscription ends.
        button->Clicks().Subscribe(showing,
                                   [this, unit = card.unit] { ShowSkillBubble(*unit, AlignSettings(*button)); });
        return;
    }
    button->State().Subscribe(showing, [this, unit = card.unit](ControlState state) {
        // Drops a hold timer still running from the state before. It has to come before OnPressed,
        // which starts the new timer on the renewed lifetime.
        pressed.Renew();
        if (state == ControlState::Pressed) OnPressed(*unit);
        else if (const auto shown = std::exchange(bubble, nullptr)) shown->Hide();
    });
    card.selector->CharacterCards().Subscribe(
        showing, [this, selector = card.selector, id = config.cardID] { selected->SetActive(selector->IsChosen(id)); });
    button->Clicks().Subscribe(showing, [this, selector = card.selector, id = config.cardID] {
        // Letting go after a long press also gives a click; the press has already shown the skill,
        // so this click mustn't choose the hero. The next press clears the flag.
        if (isHeld) return;
        // SelectCard also sends a chosen hero away, so being unchosen afterwards means a refusal
        // only if the hero wasn't chosen before.
        const bool wasChosen = selector->IsChosen(id);
        selector->SelectCard(id);
        if (!wasChosen && !selector->IsChosen(id)) ShowWarning(noRoom.Localize());
    });
    button->Owner().GetOrAdd<QuickTaps>().areTaken = false;  // the second click would send the hero away again
}

void BattlerCardPanel::OnPressed(const BattlerUnitInfo& unit) {
    isHeld = false;
    // The timer keeps a bare reference to the unit. The State subscription owns the unit, and both
    // end with showing. Unscaled time makes the hold last equally long when the game is slowed or
    // paused.
    Frame::Get().After(
        pressed, HoldTime,
        [this, &unit] {
            isHeld = true;
            ShowSkillBubble(unit, AlignSettings(*button), [this](UIElementBase* shown) { bubble = shown; });
        },
        TimeKind::Unscaled);
}

void BattlerCardPanel::Describe(Fields& fields) {
    FIELDS(picture, faction, role, level, health, selected, button, skin, noRoom);
}

std::string DescribeSkill(const BattlerUnitInfo& unit) {
    if (!unit.Skill()) return "";
    // The tokens are worked out from this unit's attack and skill level, so the same skill can
    // read differently on two units.
    return unit.CardConfig.skillSkin.description.Localize(
        unit.Skill()->GetEffectTokens(unit.Attack, unit.SkillLevel()));
}

void ShowSkillBubble(const BattlerUnitInfo& unit, const AlignSettings& place, Callback<void(UIElementBase*)> callback) {
    // Without a skill the callback isn't called either, so no caller may wait for it.
    if (!unit.Skill()) return;
    ShowBattleSkill({&unit.CardConfig, unit.Attack, unit.SkillLevel()}, place, std::move(callback));
}

// ---- all of them ----

void Lineup::Show(const std::vector<UnitGroup::Unit>& units) {
    // The pointers are borrowed from the group and are good only for this call.
    std::vector<const BattlerUnitInfo*> strongest;
    for (const auto& unit : units) {
        if (unit) strongest.push_back(unit.get());
    }
    // The boss flag is compared before the power: a boss of power 10 stands ahead of a plain unit
    // of 500. Equals keep the order of the group.
    std::ranges::stable_sort(strongest, [](const BattlerUnitInfo* a, const BattlerUnitInfo* b) {
        return std::pair(a->IsBoss, a->Power) > std::pair(b->IsBoss, b->Power);
    });
    size_t next = 0;
    // Units beyond the last place are left out, and places without a unit are emptied, so no face
    // remains from an earlier group.
    for (SpriteLoader* place : All()) {
        const auto* unit = next < strongest.size() ? strongest[next++] : nullptr;
        place->LoadImmediate(unit ? unit->CardConfig.portrait : SpriteSource());
    }
}

void Lineup::AddTo(Fields& fields) { FIELDS(farLeftFighter, farRightFighter, leftFighter, rightFighter, leader); }

std::string NameOf(const BattlerUnitInfo& unit) {
    const auto* hero = As<const CharacterCardConfig>(&unit.CardConfig);
    if (hero) return hero->name.Localize();
    // Enemies who have something to say are introduced by that.
    const auto* speaker = Assets::Get().Find<Character>(unit.CardConfig.Name() + "Speaks");
    return speaker ? speaker->name.Localize() : "";
}

std::string BossOf(const std::vector<UnitGroup::Unit>& units) {
    // Empty entries are passed over before the flag is read, and the first boss found gives the
    // name.
    const auto boss = std::ranges::find_if(units, [](const auto& unit) { return unit && unit->IsBoss; });
    return boss == units.end() ? "" : NameOf(**boss);
}

// ---- whom to take along ----

static std::vector<CharacterCard*> StrongestFirst() {
    const auto* cards = ICardCollection::OfAccount();  // also seen from an event that has its own
    auto all = cards ? cards->GetSortedUnlockedCards() : std::vector<CharacterCard*>();
    // Highest power first; cards of equal power keep the order the collection gave them.
    std::ranges::stable_sort(all, std::greater(), &CharacterCard::Power);
    return all;
}

// Makes a new unit at each call from the card's present stars and level. Two calls for one card
// give two different pointers, so heroes are to be compared by the card's id.
static UnitGroup::Unit AsUnit(const CharacterCard& card) {
    return std::make_shared<BattlerUnitInfo>(card.Config(), card.CurrentStarLevel(), card.CurrentLevel(),
                                             BattleSide::Player);
}

// Only puts the heroes in order; who of them makes up the team is decided by TeamOf.
std::vector<UnitGroup::Unit> BestTeam() {
    std::vector<UnitGroup::Unit> heroes;
    for (const CharacterCard* card : StrongestFirst()) heroes.push_back(AsUnit(*card));
    return BattlerController::TeamOf(heroes);
}

// A place without a unit is a free slot: the picture and power are emptied and a click does
// nothing.
void CharacterInfoPanel::OnShow(const TeamPlace& place) {
    emptySlot->SetActive(!place.unit);
    picture.LoadImmediate(place.unit ? place.unit->CardConfig.portrait : SpriteSource());
    power->SetText(place.unit ? BigNumber(place.unit->Power).ToStatFormat() : "");
    button->Clicks().Subscribe(showing, [this, unit = place.unit] {
        if (unit) ShowSkillBubble(*unit, AlignSettings(*button));
    });
}

void CharacterInfoPanel::Describe(Fields& fields) { FIELDS(picture, power, emptySlot, button); }

void CharacterSelectorPanel::ShowTeam() {
    std::vector<TeamPlace> places;
    for (CharacterCard* card : StrongestFirst()) {
        if (selector->IsChosen(card->ID())) places.push_back({AsUnit(*card)});
    }
    // Fills up with free slots. With 2 heroes chosen and room for 5, three empty places follow;
    // the max keeps chosen heroes from being cut off.
    places.resize(std::max(places.size(), static_cast<size_t>(selector->MostHeroes())));
    team->ShowAll(places);
}

void CharacterSelectorPanel::OnShow(ICharacterSelector& shown) {
    // Set before the subscriptions, as ShowTeam reads it. The selector is only borrowed and has to
    // outlive the showing.
    selector = &shown;
    shown.CharacterCards().Subscribe(showing, [this] { ShowTeam(); });
    // Moves the cards into the scroll view unless they are there already from an earlier showing.
    if (!cards->Owner().IsBelow(*cardsView->content)) cards->Owner().SetParent(cardsView->content.Get(), false);
    std::vector<BattlerCard> units;
    // Passing the selector is what makes these cards choosable and hides their health bars.
    for (const CharacterCard* card : StrongestFirst()) units.push_back({AsUnit(*card), &shown});
    cards->ShowAll(units);
    autoFillButton->Clicks().Subscribe(showing, [this] { AutoFill(); });
    startButton->Clicks().Subscribe(showing, [this] { ConfirmSelection(); });
}

void CharacterSelectorPanel::AutoFill() {
    // The arena's screen calls this directly and not only through the button, so there may be no
    // selector yet.
    if (selector) selector->AutoFill(StrongestFirst());
}

void CharacterSelectorPanel::ConfirmSelection() {
    // The panel closes only when the selector accepts the team; a refusal leaves it open with the
    // choice as it was shown.
    if (selector && selector->ConfirmSelection()) Hide();
    else ShowError(needHeroes.Localize());
}

BattlerCardPanel* CharacterSelectorPanel::GetCardPanel(int index) const {
    const auto panels = cards->Panels();
    // A negative index becomes a huge number in the cast and gives null, just like one past the
    // end.
    return static_cast<size_t>(index) < panels.size() ? panels[static_cast<size_t>(index)] : nullptr;
}

void CharacterSelectorPanel::Describe(Fields& fields) {
    FIELDS(team, cardsView, cards, autoFillButton, startButton, needHeroes);
}

// Where a count of the living is given, it is followed in place of the group's own amount; the
// power comes from the group either way.
void UnitGroupPanel::OnShow(const UnitGroupInfo& shown) {
    (shown.living ? *shown.living : shown.group->Amount()).Subscribe(showing, [this](int amount) {
        unitsAmount->SetText(ToText(amount));
    });
    shown.group->Power().Subscribe(showing,
                                   [this](float power) { unitsPower->SetText(BigNumber(power).ToStatFormat()); });
}

void UnitGroupPanel::Describe(Fields& fields) { FIELDS(unitsAmount, unitsPower); }

// ---- what they did ----

std::vector<UnitDeeds> DeedsOf(const BattlerAgents& agents) {
    std::vector<UnitDeeds> all;
    // Starts at 1 so that the panel can divide by it after a fight without any damage.
    float most = 1;
    for (const auto& agent : agents) {
        if (agent->Side() != BattleSide::Player) continue;
        most = std::max(most, agent->deeds.damage);
        all.push_back({agent});
    }
    // The greatest damage is known only after the loop, hence a second pass. With 200 and 50 the
    // bars stand at 1 and 0.25.
    for (UnitDeeds& each : all) each.most = most;
    // The order counts damage and healing together, the bar damage alone. One who dealt 20 and
    // healed 300 stands above one who dealt 200, though with the shorter bar.
    std::ranges::stable_sort(all, std::greater(),
                             [](const UnitDeeds& each) { return each.agent->deeds.damage + each.agent->deeds.heal; });
    return all;
}

void UnitDeedsPanel::OnShow(const UnitDeeds& shown) {
    const auto& deeds = shown.agent->deeds;
    picture.LoadImmediate(shown.agent->Info().CardConfig.portrait);
    damage->SetValue(deeds.damage / shown.most, true, 0);
    damageText->SetText(BigNumber(std::round(deeds.damage)).ToString());
    // Healing below 1 is left blank, so fighters who don't heal show no 0.
    healText->SetText(deeds.heal >= 1 ? BigNumber(std::round(deeds.heal)).ToString() : "");
    fallen->SetActive(!shown.agent->Alive());
}

void UnitDeedsPanel::Describe(Fields& fields) { FIELDS(picture, damage, damageText, healText, fallen); }

}  // namespace dawn
