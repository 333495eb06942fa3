/*
 * Shows how the people of the current centre are employed: totals at the top, and below them
 * either the modules with their workers or those with extra work. OnShow gathers the built work
 * modules into two lists, and ShowPanels draws one of them, so the lists must be filled before a
 * tab is shown. The totals are counted anew when agents come, go or change their status. The
 * indicator at the end needs no open screen and compares workers with places and agents by itself.
 */
#include "game/screens/modules/CenterManagementScreen.h"

#include <algorithm>

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/modules/Center.h"
#include "game/purchases/GamePurchases.h"
#include "game/resources/CurrencyProviders.h"
#include "game/subscriptions/Subscriptions.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

// ---- one module ----

void ModuleManagementPanel::OnShow(WorkModuleController& module) {
    previewIcon.LoadImmediate(module.GetPreviewPicture(module.Level()));
    productionIcon.LoadImmediate(Icon(module.ProductionCurrency()));
    nameText->SetText(module.Name());
    workerNameText->SetText(module.WorkerName());
}

void ModuleManagementPanel::Describe(Fields& fields) { FIELDS(previewIcon, productionIcon, nameText, workerNameText); }

void ModuleWorkerManagementPanel::OnShow(WorkModuleController& module) {
    ModuleManagementPanel::OnShow(module);
    // Nothing else fills this label, so it relies on CountStream giving the present count at once
    // and not only later changes.
    module.Workers().CountStream().Subscribe(showing, [this, &module](int count) {
        workersAmountText->SetText(Format("{0}/{1}", count, module.AvailableWorkSlots()));
    });
}

void ModuleWorkerManagementPanel::Describe(Fields& fields) {
    ModuleManagementPanel::Describe(fields);
    FIELDS(workersAmountText, workersPanel);
}

void ModuleExtraWorkManagementPanel::Describe(Fields& fields) {
    ModuleManagementPanel::Describe(fields);
    FIELDS(extraWorkPanel);
}

// ---- all of them ----

void CenterManagementScreen::OnShow() {
    UpdateLayout();
    // A purchase may start a subscription while the screen is open, so the text about its effect
    // is checked again.
    Message::Receive<AnyInAppPurchaseCompleted>().Subscribe(showing, [this] { UpdateLayout(); });
    // The lists outlive a showing. Without clearing, opening the screen again would list each
    // module twice.
    workModules.clear();
    extraWorkModules.clear();
    for (ModuleController* module : ICenter::Current()->Modules()) {
        auto* work = dynamic_cast<WorkModuleController*>(module);
        // Leaves out modules that employ nobody by their type and those still below level 1.
        if (!work || work->Level() < 1) continue;
        workModules.push_back(work);
        if (ModuleExtraWorkPanel::IsFor(*work)) extraWorkModules.push_back(work);
    }
    const auto& agents = AgentsController::Current()->Agents();
    // A new agent has no subscription of its own yet, so a change in number runs the whole of
    // CountWorkers and not just the sum.
    agents.CountStream().Subscribe(showing, [this] { CountWorkers(); });
    // Nobody lacks hands while some have nothing to do, so the offer of more is not shown then. It neither comes nor
    // goes later, for that would move the buttons below it from under the player's finger.
    const bool isSomebodyFree = std::ranges::any_of(
        agents.Items(), [](const auto& agent) { return agent->WorkStatus() == WorkStatus::Unassigned; });
    if (isSomebodyFree) premiumAdvPanel->Hide(TransitionMode::Force);
    else premiumAdvPanel->Show();

    tabs->radioButtonsGroup->SetCaptions(
        {LocalizableText{"{management.workers}"}.Localize(), LocalizableText{"{management.nights}"}.Localize()});
    tabs->Show(0);
    // With no extra work there is nothing to switch to, so the tabs go and the list of workers
    // stays alone.
    tabs->Owner().SetActive(!extraWorkModules.empty());
    tabs->OnTabSelected().Subscribe(showing, [this](int index) { ShowPanels(index); });
    // Called by hand, for the first tab was chosen above before anyone listened to OnTabSelected.
    ShowPanels(0);
}

void CenterManagementScreen::CountWorkers() {
    // Drops the subscriptions made for the previous set of agents; otherwise they would pile up
    // with each call and one change of status would be counted many times over. EndWith then makes
    // the new ones end with the screen.
    counting.Renew();
    counting.EndWith(showing);
    const auto& agents = AgentsController::Current()->Agents();
    const auto count = [this, &agents] {
        int working = 0, unassigned = 0;
        for (const auto& agent : agents) {
            working += agent->WorkStatus() == WorkStatus::Working;
            unassigned += agent->WorkStatus() == WorkStatus::Unassigned;
        }
        workingAmount->SetText(std::to_string(working));
        // Pending are all who are neither working nor unassigned: of 10 agents with 6 working and
        // 1 unassigned, 3 are left.
        pendingAmount->SetText(std::to_string(agents.Count() - working - unassigned));
        unassignedAmount->SetText(std::to_string(unassigned));
    };
    // The changes subscribed to next tell only of what happens later, so the first sum is made
    // here.
    count();
    for (const auto& agent : agents) agent->WorkStatus().Changes().Subscribe(counting, count);
}

void CenterManagementScreen::UpdateLayout() {
    const auto* terms = ServicesRegistry::Get<PremiumSubscriptionService>();
    // Without the subscription service the city simply counts as not subscribed.
    const bool isPremium = terms && terms->IsActive();
    premiumEffectText->Owner().SetActive(isPremium);
    if (isPremium) premiumEffectText->SetText(PremiumSubscriptionService::Config().activeWorkersText.Localize());
}

void CenterManagementScreen::ShowPanels(int selectedIndex) {
    const bool isNights = selectedIndex != 0;
    if (isNights) {
        moduleManagement->Hide(TransitionMode::Force);
        extraWork->ShowAll(extraWorkModules);
    } else {
        extraWork->Hide(TransitionMode::Force);
        moduleManagement->ShowAll(workModules);
    }
}

void CenterManagementScreen::Describe(Fields& fields) {
    FIELDS(workingAmount, pendingAmount, unassignedAmount, premiumEffectText, premiumAdvPanel, tabs, moduleManagement,
           extraWork);
}

void CenterManagementIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    std::vector<WorkModuleController*> all;
    // Modules not yet built are kept too. Their level is checked at each update, so one built
    // later joins the sum without a new call of Follow.
    for (ModuleController* module : ICenter::Current()->Modules()) {
        if (auto* work = dynamic_cast<WorkModuleController*>(module)) all.push_back(work);
    }
    // Holds the list and the callback by value, because the subscriptions use them after Follow
    // has returned.
    const auto update = [all, tell] {
        int workers = 0, places = 0;
        for (const WorkModuleController* module : all) {
            if (module->Level() < 1) continue;
            workers += module->Workers().Count();
            places += module->AvailableWorkSlots();
        }
        const auto agents = AgentsController::Current();
        // Both a free place and a free agent are needed. With 8 workers, 10 places and 8 agents
        // the smaller limit is 8 and nothing is reported; with 12 agents it is 10, and the answer
        // is true.
        tell(agents && workers < std::min(places, agents->Count()));
    };
    for (const WorkModuleController* module : all) {
        Merge(module->Workers().CountChanges(), module->WorkSlots().Slots().CountChanges()).Subscribe(showing, update);
    }
    if (const auto agents = AgentsController::Current()) agents->Agents().CountChanges().Subscribe(showing, update);
    // The subscriptions report changes only, so the present state has to be told once here.
    update();
}

}  // namespace dawn
