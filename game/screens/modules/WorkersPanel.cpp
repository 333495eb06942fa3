/*
 * Shows who works in a module and lets the player assign, resign and plan the night.
 * ModuleWorkersPanel gives each work slot a WorkerInModulePanel and draws them anew when the
 * workers, the slots or the manager change. Its buttons only ask AgentsController, so the panels
 * change when the module's lists do. ModuleExtraWorkPanel writes its toggle into the module's
 * ExtraWorkMode and reads the phase of the day four times a second. Both switch themselves off for
 * a module that they don't suit.
 */
#include "game/screens/modules/WorkersPanel.h"

#include "engine/frame/Timing.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/popups/Notifications.h"
#include "game/screens/modules/ResidentsPanels.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hydration.h"

namespace dawn {

void WorkerInModulePanel::OnShow(const WorkerInModule& place) {
    const bool isOpen = place.slot->IsAvailable();
    requiredLevel->SetText(
        isOpen ? "" : LocalizableText{"{modules.lockedLevel}"}.Localize({Tokens::Level(place.slot->RequiredLevel())}));
    // A locked slot counts as empty, whatever worker comes with it.
    auto* worker = isOpen ? As<VirodaAgentController>(place.worker.Get()) : nullptr;
    icon.loadedColor = Color::White().WithAlpha(isOpen && !worker ? 0.35f : 1);  // a free place waits for somebody
    // A place without a worker follows nothing. ModuleWorkersPanel shows it again when the number
    // of workers changes.
    if (!worker) return icon.LoadImmediate({{.guid = isOpen ? "🧍" : "🔒"}});
    Merge(worker->WorkStatus().Stream().AsUnit(), worker->Hydration().HydrationStatus().Changes().AsUnit())
        .Subscribe(showing, [this, worker] {
            icon.LoadImmediate(PictureOf(worker->WorkStatus(), worker->Hydration().IsSomehowHydrated()));
        });
}

void WorkerInModulePanel::Describe(Fields& fields) { FIELDS(icon, requiredLevel); }

void ModuleWorkersPanel::OnShow(ModuleController& module) {
    auto* work = dynamic_cast<WorkModuleController*>(&module);
    if (!work) return Owner().SetActive(false);
    auto update = [this, work] { UpdateInfo(*work); };
    Merge(work->Workers().CountChanges(), work->WorkSlots().Slots().CountStream()).Subscribe(showing, update);
    // The workstations learn of their hero's level first.
    DelayedFrames(1, work->ManagerInfo().ManagerChanged()).Subscribe(showing, update);

    assignButton->Clicks().Subscribe(showing, [work] {
        const auto agents = AgentsController::Current();
        // Silent after a success, and also when the module can't take anybody. The message is only
        // for an open place that nobody could fill.
        if (agents->TryToAssignTo(*work) || !work->IsAssignAvailable()) return;
        // With 7 survivors of at most 10 the message says that somebody comes; with 10 of 10, that
        // nobody is free.
        const bool isSomebodyComing = agents->Agents().Count() < agents->MaxAgents();
        ShowError(LocalizableText{isSomebodyComing ? "{modules.somebodyComes}" : "{modules.nobodyIsFree}"}.Localize());
    });
    resignButton->Clicks().Subscribe(showing, [work] { AgentsController::Current()->TryToResignFrom(*work); });
}

void ModuleWorkersPanel::UpdateInfo(WorkModuleController& module) {
    titleText->SetText(module.WorkerName());
    const auto& slots = module.WorkSlots().Slots();
    for (int i = 0; i < static_cast<int>(workers.size()); ++i) {
        if (i >= slots.Count()) {
            workers[i]->Hide(TransitionMode::Force);
            continue;
        }
        // Workers fill the slots by index. With three slots and two workers the third gets an
        // empty handle and shows as free, or as locked if it isn't open yet.
        Handle<IVirodaAgent> worker;
        if (i < module.Workers().Count()) worker = module.Workers()[i];
        workers[i]->Show(WorkerInModule{slots[i], worker});
    }
    assignButton->SetInteractable(module.IsAssignAvailable());
    resignButton->SetInteractable(module.Workers().Count() > 0);
}

void ModuleWorkersPanel::Describe(Fields& fields) {
    FIELDS(titleText);
    FIELD(workers, AtLeast(6));
    FIELDS(resignButton, assignButton);
}

// ---- through the night ----

static std::string TimeTo(TimeSpan start) {
    TimeSpan left = start - IntradayTimeController::Current()->CenterTimeOfDay();
    // A start that has passed today means tomorrow's: from 23:30 to 22:00 is -1:30, which becomes
    // 22:30.
    if (left < TimeSpan()) left = left + TimeSpan::FromHours(24);
    return Format("{0:00}:{1:00}", left.Hours(), left.Minutes());
}

// Writes a time as "22:30", or as "6" for a full hour.
static std::string OnClock(IntradayTime time) {
    return time.minutes == 0 ? std::to_string(time.hours) : Format("{0}:{1:00}", time.hours, time.minutes);
}

bool ModuleExtraWorkPanel::IsFor(const WorkModuleController& module) {
    const ICenter* center = ICenter::Current();
    // Outside an event the first center has no night work, even if the module would allow it.
    return module.ExtraWorkModeAvailable() && (center->EventId() || center->Number() > 1);
}

void ModuleExtraWorkPanel::OnShow(ModuleController& module) {
    auto* work = dynamic_cast<WorkModuleController*>(&module);
    auto agents = AgentsController::Current();
    if (!work || !agents || !IsFor(*work)) return Owner().SetActive(false);

    // Set silently, so that a change of the mode doesn't come back through Changes as if the
    // player had tapped.
    work->ExtraWorkMode().Subscribe(showing, [this](bool isOn) { extraWorkToggle->SetSilently(isOn); });
    extraWorkToggle->Changes().Subscribe(showing, [work](bool isOn) { work->ExtraWorkMode() = isOn; });
    NowAndEvery(0.25, TimeKind::Unscaled).Subscribe(showing, [this, work, agents] {
        // In the sleep phase the text tells what happens now, and in other phases what the coming
        // night will bring. The mode picks between work and sleep.
        const bool isNight = agents->CurrentPhase() == PhaseType::Sleep, isOn = work->ExtraWorkMode();
        const LocalizableText state{isNight ? (isOn ? "{modules.worksNow}" : "{modules.sleepsNow}")
                                            : (isOn ? "{modules.willWork}" : "{modules.willSleep}")};
        const auto& night = agents->SleepPhaseInfo();
        stateText->SetText(state.Localize({Tokens::Time(TimeTo(night.startTime.ToTimeSpan())),
                                           {"[startTime]", OnClock(night.startTime)},
                                           {"[finishTime]", OnClock(night.finishTime)}}));
    });
}

void ModuleExtraWorkPanel::Describe(Fields& fields) { FIELDS(extraWorkToggle, stateText); }

}  // namespace dawn
