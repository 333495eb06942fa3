/*
 * Shows the survivors of a dormitory and the patients of the hospital. DormPanel and HospitalPopup
 * turn lists of survivors into panels whenever those lists change, and each RoomerPanel or
 * PatientPanel then follows its own survivor while it is shown. RoomerPanel also sells drinks:
 * Drink asks the water mechanic, and CountDown then plays the price down on the button. The flag
 * isCounting ties these steps together, for it keeps UpdateHydration away from the button until
 * the count is over.
 */
#include "game/screens/modules/ResidentsPanels.h"

#include "engine/frame/Timing.h"
#include "engine/motion/Tween.h"
#include "engine/random/Random.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/StorageModules.h"
#include "game/survivors/Heatstroke.h"
#include "game/survivors/Hospital.h"
#include "game/survivors/Hydration.h"

namespace dawn {

// A drink changes the picture only of somebody at work. A status without a case of its own gets
// the standing figure.
SpriteSource PictureOf(WorkStatus status, bool isHydrated) {
    switch (status) {
        case WorkStatus::Working: return {{.guid = isHydrated ? "💪" : "👷"}};
        case WorkStatus::Pending: return {{.guid = "💤"}};
        case WorkStatus::Protesting: return {{.guid = "😡"}};
        case WorkStatus::Heatstroke: return {{.guid = "🥵"}};
        default: return {{.guid = "🧍"}};
    }
}

static std::string NoWork() { return LocalizableText{"{survivors.noWork}"}.Localize(); }

// ---- a dormitory ----

void RoomerPanel::OnShow(VirodaAgentController& agent) {
    StopCounting();  // the list was filled anew
    portrait.LoadImmediate(agent.Portrait());
    nameText->SetText(agent.Name());
    Merge(agent.WorkStatus().Stream().AsUnit(), agent.Hydration().HydrationStatus().Changes().AsUnit())
        .Subscribe(showing, [this, &agent] {
            const WorkModuleController* work = agent.CurrentWork();
            workStatusIcon.LoadImmediate(PictureOf(agent.WorkStatus(), agent.Hydration().IsSomehowHydrated()));
            workModuleText->SetText(work ? work->Name() : NoWork());
        });
    // The store of water is followed too, since the button marks a price that the store can't pay.
    Merge(agent.Hydration().HydrationStatus().Stream().AsUnit(), Data(Currency::Water)->Amount().Changes().AsUnit())
        .Subscribe(showing, [this, &agent] { UpdateHydration(agent); });
    drinkButton->Clicks().Subscribe(showing, [this, &agent] { Drink(agent); });
}

void RoomerPanel::UpdateHydration(const VirodaAgentController& agent) {
    const auto& hydration = agent.Hydration();
    skinSwitcher->ActivateSkin(hydration.IsSomehowHydrated() ? 1 : 0);
    // The lambda holds the timer that is there now, so a later timer is followed only once this
    // method runs again.
    hydrationTimer->Follow(showing, [timer = hydration.HydrationTimer()] { return timer; });
    const auto* water = HydrationMechanic::Current();
    ShowDrink(hydration.HydrationTimer(), water);
    // During a count the button's text belongs to CountDown, which calls this method at its end.
    // What stands above is brought up to date even so.
    if (isCounting) return;
    drinkButton->Owner().SetActive(water && !hydration.IsFullyHydrated());
    if (!water) return;
    const BigNumber volume = water->GetPossibleDrinkVolume(hydration);
    const bool isEnough = Data(Currency::Water)->CanSpend(volume);
    drinkButton->SetText("💧 " + (isEnough ? volume.ToString() : UIHelper::FormatColor(volume.ToString(), false)));
}

void RoomerPanel::ShowDrink(const std::shared_ptr<SimpleTimer>& timer, const HydrationMechanic* water) {
    // Ends the ticks for the former timer, which would otherwise go on writing to the same bar.
    drinking.Renew();
    drinkProgress->Owner().SetActive(timer && water);
    if (!timer || !water) return;
    NowAndEvery(3, TimeKind::Unscaled).Subscribe(drinking, [this, timer, water] {
        // The bar shows a share of one drink's effect: with 30 minutes left of 60 it stands at
        // 0.5.
        const double left = timer->TimeLeft().TotalSeconds() / water->DrinkEffectTime().TotalSeconds();
        drinkProgress->SetValue(static_cast<float>(left), IsShowing());
    });
}

void RoomerPanel::Drink(VirodaAgentController& agent) {
    auto* water = HydrationMechanic::Current();
    if (!water || agent.Hydration().IsFullyHydrated()) return;
    // Read before the drink, because both the message of a failure and the count need the amount
    // that was asked for.
    const BigNumber volume = water->GetPossibleDrinkVolume(agent.Hydration());
    // TryHydrate may change the water and the hydration, and both lead to UpdateHydration. The
    // flag keeps that from writing a new price or hiding the button before the count has begun.
    isCounting = true;
    const bool drank = static_cast<bool>(water->TryHydrate(agent, HydrationPlacement::RoomerPanel));
    isCounting = false;
    if (!drank) return Message::Publish(NotEnoughResourceMessage{Currency::Water, volume});
    drinkSound.Play();
    CountDown(agent, volume);
}

void RoomerPanel::CountDown(const VirodaAgentController& agent, BigNumber volume) {
    isCounting = true;
    counting.Renew();
    // Ties the count to this showing of the panel. Renew comes first, so that an earlier count
    // can't write beside the new one.
    counting.EndWith(showing);
    // No second tap can start another drink during these 0.7 seconds.
    drinkButton->SetInteractable(false);
    // The value runs from 1 to 0 and scales the volume: for 20 the button says 10 when half the
    // way is done.
    To([] { return 1.0f; },
       [this, volume](float left) { drinkButton->SetText("💧 " + WholePieces(volume * left).ToString()); }, 0, 0.7f)
        .SetTime(TimeKind::Unscaled)
        .OnComplete([this, &agent] {
            // The flag has to fall before UpdateHydration, which would otherwise return before it
            // reaches the button.
            isCounting = false;
            drinkButton->SetInteractable(true);
            UpdateHydration(agent);
        })
        .Play(counting);
}

void RoomerPanel::OnHide() {
    drinking.Renew();
    StopCounting();
}

void RoomerPanel::StopCounting() {
    counting.Renew();
    // Does what a count that is cut short leaves undone. The exchange makes sure that the button
    // is touched only if a count was really running.
    if (std::exchange(isCounting, false)) drinkButton->SetInteractable(true);
}

void RoomerPanel::Describe(Fields& fields) {
    FIELDS(portrait, nameText, workStatusIcon, workModuleText, hydrationTimer, drinkProgress, skinSwitcher, drinkButton,
           drinkSound);
}

void NoRoomerPanel::OnShow(NoRoomerStatus status) {
    // The key is built from the status's name, so a renamed status needs a renamed text.
    explanationText->SetText(LocalizableText{"{survivors." + NameOf(status) + "}"}.Localize());
}

void NoRoomerPanel::Describe(Fields& fields) { FIELDS(explanationText); }

void DormPanel::OnShow(ModuleController& module) {
    auto* dorm = dynamic_cast<LivingModuleController*>(&module);
    if (!dorm) return Hide(TransitionMode::Force);  // with those who live in the one before
    // Beds are followed as well as occupants, since a new bed turns a place that is not there yet
    // into a free one.
    Merge(dorm->Occupants().CountStream(), dorm->Beds().CountChanges()).Subscribe(showing, [this, dorm] {
        Update(*dorm);
    });
}

void DormPanel::Update(const LivingModuleController& dorm) {
    roomers->ShowAll(dorm.Occupants().Items());
    // The number of places follows from the highest level that the dormitory can reach, not from
    // its present one. With four places, two beds and one occupant, place 1 is a free bed, while 2
    // and 3 are for tier two. With every place taken the list is empty.
    const int all = dorm.MaxLevel() < 2 ? 2 : 4;
    std::vector<NoRoomerStatus> free;
    for (int place = dorm.Occupants().Count(); place < all; ++place) {
        const bool hasBed = place < dorm.OccupantSlots();
        free.push_back(hasBed ? NoRoomerStatus::TemporaryUnavailable : NoRoomerStatus::AvailableOnTierTwo);
    }
    noRoomers->ShowAll(free);
}

void DormPanel::Describe(Fields& fields) { FIELDS(roomers, noRoomers); }

// ---- in the hospital ----

void PatientPanel::OnShow(VirodaAgentController& agent) {
    portrait.LoadImmediate(agent.Portrait());
    const auto hospital = HospitalModuleController::Current();
    // Without a hospital only the portrait is set.
    if (!hospital) return;
    NowAndEvery(2, TimeKind::Unscaled).Subscribe(showing, [this, &agent, hospital] { Refresh(agent, *hospital); });
}

void PatientPanel::Refresh(const VirodaAgentController& agent, const HospitalModuleController& hospital) {
    const bool isInHospital = agent.Heatstroke().IsInHospital();
    const WorkModuleController* work = agent.CurrentWork();
    const std::string team = work ? LocalizableText{"{hospital.team}"}.Localize({Tokens::Source(work->WorkerName())})
                                  : hospital.Visuals().unemployedWorkerName.Localize();
    workerText->SetText(Format("{0} ({1})", agent.Name(), team));
    bedIcon.LoadImmediate(isInHospital ? hospital.Visuals().hospitalBedIcon : hospital.Visuals().dormBedIcon);
    const float change = hospital.GetHealthDeltaPerMinute(isInHospital), cap = hospital.Settings().curePointsCap;
    // The change is per minute, so this is where the points will stand a minute from now.
    const float now = agent.Heatstroke().CurePointsLeft(), soon = now + change;
    healthDeltaText->SetText(UIHelper::FormatColor(UIHelper::PerMinute(change, false, "N0"), isInHospital));
    // Whoever waits in a dormitory has no chance of a cure, whatever the hospital's own chance is.
    const std::string chance =
        isInHospital ? UIHelper::AsFloatPercent(hospital.CureChance(), "F1") : UIHelper::AsIntPercent(0);
    const IResourceSkin& skin = hospital.ResourceSkin();
    cureChance->Show(
        Figure{skin.Icon(), UIHelper::FormatColor(chance, isInHospital), ResourceBubble(&skin), skin.Name()});
    // The front bar takes the smaller value and the back bar the greater, so the strip between
    // them is the change. With a cap of 100 and 40 points, +5 gives 0.40 and 0.45, and -5 gives
    // 0.35 and 0.40.
    frontHealth->SetValue(std::min(now, soon) / cap, true);
    backHealth->SetValue(std::max(now, soon) / cap, true);
    backHealth->filled->Get<Image>()->look =
        isInHospital ? hospital.Visuals().positiveHpTile : hospital.Visuals().negativeHpTile;
}

void PatientPanel::Describe(Fields& fields) {
    FIELDS(portrait, bedIcon, workerText, healthDeltaText, backHealth, frontHealth, cureChance);
}

void HospitalPopup::OnShow() {
    const auto hospital = HospitalModuleController::Current();
    if (!hospital) return;
    // The added first value fills the list at once, without waiting for a change.
    hospital->OnGuysListsChange().StartWith({}).Subscribe(showing, [this, hospital] {
        // This is a copy, so adding those from the dormitories leaves the hospital's own list as
        // it was.
        auto patients = hospital->GuysInHospital();
        patients.insert(patients.end(), hospital->GuysInDorms().begin(), hospital->GuysInDorms().end());
        noPatientsState->Owner().SetActive(patients.empty());
        layout->ShowAll(patients);
    });
}

void HospitalPopup::Describe(Fields& fields) { FIELDS(noPatientsState, layout); }

}  // namespace dawn
