/*
 * Fills the panels that tell how the survivors fare. AgentsPanel leads: when shown, it binds mood
 * and head count to its labels, then shows the complaint panels and the heatstroke panel, and
 * OnHide hides them again. Those children poll on timers and switch their own owners on and off,
 * while the leader follows streams. The subscriptions are tied to showing, so OnShow makes them
 * anew.
 */
#include "game/screens/city/SurvivorPanels.h"

#include "engine/frame/Timing.h"
#include "framework/ui/UiManager.h"
#include "game/modules/LivingModule.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/ModuleTap.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Happiness.h"
#include "game/survivors/Hospital.h"

namespace dawn {

// ---- what they lack ----

void ComplaintPanel::OnShow(StatType need) {
    // The -1 equals no level, so the first pass fills the panel in any case. Later passes touch it
    // only when the level changes.
    NowAndEvery(1).Subscribe(showing, [this, need, known = -1]() mutable {
        const auto* needs = ServicesRegistry::Get<IAverageNeeds>();
        // Without the service the need counts as fully met and the panel hides. An average of 0.39
        // gives level 2, 0.4 gives 1, and 0.7 gives 0.
        const float average = needs ? needs->AveragePercent(need) : 1;
        const int howBad = average < 0.4f ? 2 : average < 0.7f ? 1 : 0;
        if (std::exchange(known, howBad) == howBad) return;
        Owner().SetActive(howBad > 0);
        const StatSkin& lack = StatSkins::Of(need, howBad > 1);
        icon.LoadImmediate(lack.Icon());
        skin->ActivateSkin(howBad > 1 ? 1 : 0);
        bubbleInvoker->Show(BubbleData::TitleMessage(lack.Name(), lack.Description()));
    });
}

void ComplaintPanel::Describe(Fields& fields) { FIELDS(icon, skin, bubbleInvoker); }

// ---- the sick ----

void HeatstrokePanel::OnShow() {
    // The hospital is looked up in each pass, so one that comes or goes in the meantime is
    // noticed.
    NowAndEvery(1.17).Subscribe(showing, [this] {
        const auto hospital = HospitalModuleController::Current();
        const int sick = hospital ? hospital->TotalHeatstrokeGuys() : 0;
        Owner().SetActive(sick > 0);
        amount->SetText(std::to_string(sick));
    });
}

void HeatstrokePanel::OnPointerClick(PointerEvent&) {
    if (auto hospital = HospitalModuleController::Current()) OpenModule(*hospital);
}

void HeatstrokePanel::Describe(Fields& fields) { FIELDS(icon, amount); }

// ---- all of them ----

void AgentsPanel::OnShow() {
    const auto* happiness = HappyController::Current();
    const auto agents = AgentsController::Current();
    if (!happiness || !agents) return Owner().SetActive(false);
    happiness->HappyData().Subscribe(showing, [this](const HappyRangeData* range) {
        if (range) icon.LoadImmediate(range->Icon);
    });
    // Only the first value comes with a third argument of 0.2 below the mood, but not below 0: a
    // mood of 0.7 gives 0.5, and 0.1 gives 0.
    happiness->HappyProgress().Subscribe(showing, [this, happiness, isFirst = true](float mood) mutable {
        agentsText->SetText(Format("{0}%", RoundToInt(happiness->CurrentHappyPercent())));
        agentsMood->SetValue(mood, true, std::exchange(isFirst, false) ? std::max(0.0f, mood - 0.2f) : -1);
    });
    Merge(agents->Agents().CountStream().AsUnit(), agents->MaxAgents().Stream().AsUnit())
        .Subscribe(showing, [this, agents] {
            populationText->SetText(Format("👥 {0}/{1}", agents->Count(), agents->MaxAgents().Get()));
        });
    // Panel i gets the i-th need, so their order in the layout matters, and there must not be more
    // panels than StatType has values.
    for (size_t i = 0; i < complaints.size(); ++i) complaints[i]->Show(ValuesOf<StatType>()[i]);
    heatstrokePanel->Show();
}

void AgentsPanel::OnHide() {
    for (const auto& complaint : complaints) complaint->Hide();
    heatstrokePanel->Hide();
}

void AgentsPanel::OnPointerClick(PointerEvent&) {
    const bool isEvent = ICenter::Current() && ICenter::Current()->EventId();
    UiManager::Get().ShowUiElement(isEvent ? Screens::EventStatInfo : Screens::StatInfo);
}

void AgentsPanel::Describe(Fields& fields) {
    FIELDS(icon, agentsText, agentsMood, populationText);
    FIELD(complaints, AtLeast(3));
    FIELDS(heatstrokePanel);
}

}  // namespace dawn
