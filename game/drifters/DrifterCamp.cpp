/*
 * Shows the drifters who are in the city as figures at a camp. The center's mechanic passes itself
 * to Activate; from then on the camp follows the mechanic's list of present drifters, gives a
 * newcomer a random free place, and clears that place when he leaves the list. Deactivate ends
 * this and empties the places. A tap on the camp opens the drifter screen.
 */
#include "game/drifters/DrifterCamp.h"

#include "engine/content/Assets.h"
#include "engine/random/Random.h"
#include "framework/input/Clicks.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/UiManager.h"
#include "game/drifters/DrifterScreenIds.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/quests/StoryTutorials.h"

namespace dawn {

void DrifterPlacementBehaviour::Appear(DrifterController& drifter) {
    // Whoever stood here goes first, so that his figure is destroyed before its handle is
    // overwritten.
    LeaveCenter();
    guest = &drifter;
    figure = &SceneObject::Create("Drifter", &Owner());
    figure->Add<FigureModel>(
        [&](FigureModel& model) { model.picture = Assets::Get().Find<Sprite>(drifter.Config().picture.guid); });
}

void DrifterPlacementBehaviour::LeaveCenter() {
    guest = nullptr;
    if (figure) Destroy(figure);
    figure = nullptr;
}

void DrifterCenterBehaviour::OnWake() {
    if (camp) camp->Instantiate(&Owner());
    MakeSolid(Owner(), size);
    OnClickWithinThresholdAsObservable(&Owner(), 0.02f).Subscribe(UntilDestroyed(), [] {
        const auto* tutorial = ServicesRegistry::Get<Tutorial>();
        // Until this tutorial is completed, a tap does nothing.
        if (!tutorial || !tutorial->IsCompleted(Tutorials::C1_Main)) return;
        GiveWay();
        UiManager::Get().ShowUiElement(Screens::DrifterScreen);
    });
    ServicesRegistry::Register(UntilDestroyed(), *this);
}

std::vector<DrifterPlacementBehaviour*> DrifterCenterBehaviour::Placements() const {
    return Owner().GetAllHereAndBelow<DrifterPlacementBehaviour>(true);
}

DrifterPlacementBehaviour* DrifterCenterBehaviour::GetPlacementForExchangeDrifter() const {
    std::vector<DrifterPlacementBehaviour*> free = Placements();
    std::erase_if(free, [](const auto* place) { return !place->IsFree(); });
    // With no free place the result is null. Activate then shows no figure, though the drifter
    // stays in the mechanic's list.
    return free.empty() ? nullptr : free[static_cast<size_t>(DriftersLuck().Int(0, static_cast<int>(free.size())))];
}

void DrifterCenterBehaviour::Activate(const DrifterCenterMechanic& mechanic) {
    // Ends the subscriptions of an earlier activation, so that a newcomer isn't placed twice.
    following.Renew();
    info = EffectInstance(EffectsDatabase::Get().wanderersInfo, &Owner());
    const auto appear = [this](const Handle<DrifterController>& drifter) {
        DrifterPlacementBehaviour* place = GetPlacementForExchangeDrifter();
        if (place && drifter) place->Appear(*drifter);
    };
    // Those who are present already are placed by this loop; the subscription below serves later
    // arrivals.
    for (const auto& drifter : mechanic.PresentDrifters()) appear(drifter);
    mechanic.PresentDrifters().Added().Subscribe(following, [appear](const auto& added) { appear(added.value); });
    mechanic.PresentDrifters().Removed().Subscribe(following, [this](const auto& removed) {
        for (DrifterPlacementBehaviour* place : Placements()) {
            // One who found no place matches none here, so his leaving changes nothing.
            if (place->Guest() == removed.value.Get()) place->LeaveCenter();
        }
    });
    mechanic.PresentDrifters().CountStream().Subscribe(following, [this](int count) { info.Toggle(count > 0); });
}

void DrifterCenterBehaviour::Deactivate() {
    following.Renew();
    info.Hide();
    for (DrifterPlacementBehaviour* place : Placements()) place->LeaveCenter();
}

void DrifterCenterBehaviour::Describe(Fields& fields) { FIELDS(camp, size); }

void RegisterDrifterCamp(Types& types) {
    types.Add<DrifterCenterBehaviour>();
    types.Add<DrifterPlacementBehaviour>();
}

}  // namespace dawn
