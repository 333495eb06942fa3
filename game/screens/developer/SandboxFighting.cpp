/*
 * Stages a fight between two sandbox figures without a battle around them. A tapped hero becomes
 * the striker; after the select button is clicked, the next tap on another figure names the
 * target, and a battle figure driven by an update each frame takes the hero's place. Forget undoes
 * all this, before a new choice as well as when the panel shows or hides.
 */
#include "game/screens/developer/SandboxFighting.h"

#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/templates/Template.h"
#include "game/battles/scene/BattlerFigure.h"
#include "game/cards/CharacterCard.h"

namespace dawn {

static constexpr int BlowsBeforeSkill = 3;

// The settings of the hero whom the figure shows. Only heroes can fight.
static const CharacterCardConfig* CardOf(const FigureModel& figure) {
    for (const CharacterCardConfig* card : Assets::Get().FindAll<CharacterCardConfig>()) {
        if (figure.picture && card->picture.guid == figure.picture->Name()) return card;
    }
    return nullptr;
}

void SandboxFightingTargetPanel::OnShow() {
    Forget();
    select->Clicks().Subscribe(showing, [this] {
        selectTargetMode = true;
        tooltip->SetText("Click on target...");
    });
}

void SandboxFightingTargetPanel::Forget() {
    // The update uses fighter and victim, so it is ended before they are let go.
    fighting.Renew();
    if (figure) Destroy(figure);
    if (hero) hero->SetEnabled(true);
    fighter = victim = nullptr;
    figure = nullptr;
    hero = nullptr;
    selectTargetMode = false;
    tooltip->SetText("Click on agent...");
    select->SetInteractable(false);
}

void SandboxFightingTargetPanel::OnSelected(FigureModel& chosen) {
    // A tap on the hero himself is no target: it falls through and chooses him anew.
    if (selectTargetMode && hero && &chosen != hero.Get()) return Fight(chosen);
    if (!CardOf(chosen)) return;
    Forget();
    hero = &chosen;
    tooltip->SetText(chosen.picture->Name());
    select->SetInteractable(true);
}

void SandboxFightingTargetPanel::Fight(FigureModel& target) {
    selectTargetMode = false;
    tooltip->SetText("Target is set!");
    const CharacterCardConfig& card = *CardOf(*hero);
    const Vector3 from = hero->Owner().Position(), to = target.Owner().Position();
    // The victim is built from the hero's own card, so the target needn't be a hero. Only its
    // position is used.
    victim = std::make_shared<BattlerAgent>(std::make_shared<BattlerUnitInfo>(card, 1, 1, BattleSide::Enemy));
    victim->PlaceAt(to, from - to);
    fighter = std::make_shared<BattlerAgent>(std::make_shared<BattlerUnitInfo>(card, 1, 1, BattleSide::Player));
    fighter->PlaceAt(from, to - from);
    fighter->SetTarget(victim.get());
    if (figure) Destroy(figure);
    figure = &unit->Instantiate(hero->Owner().Parent());
    figure->GetHereOrBelow<BattlerFigure>()->Setup(fighter);
    hero->SetEnabled(false);
    // Ends the update of an earlier target, or the fighter would advance twice a frame.
    fighting.Renew();
    Frame::Get().On(FrameStep::Update).Subscribe(fighting, [this] {
        if (!fighter->IsAttacking() && !fighter->IsUsingSkill()) {
            // Counts 1 to 3 are attacks and 4 is the skill, then 8 and so on. For a hero without a
            // skill the count stands still.
            const bool isSkill = fighter->Info().Skill() && ++blows % (BlowsBeforeSkill + 1) == 0;
            isSkill ? fighter->StartSkill(victim->Position()) : fighter->StartAttack();
        }
        fighter->Advance(Frame::Get().Step());
    });
}

void SandboxFightingTargetPanel::Describe(Fields& fields) { FIELDS(tooltip, select, unit); }

}  // namespace dawn
