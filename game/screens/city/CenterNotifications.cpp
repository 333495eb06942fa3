/*
 * Turns messages of the city into short notices, and flies the camera to a finished building and
 * back. The listener subscribes when shown; each notice takes a free panel or waits in the queue,
 * and a panel that becomes free takes the next one. The camera trip runs beside this with its own
 * lifetime, celebration. QuestNotifications works apart from both and holds its news back while
 * the UI is locked.
 */
#include "game/screens/city/CenterNotifications.h"

#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/camera/CameraController.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/WorkModule.h"
#include "game/quests/Quest.h"
#include "game/resources/CurrencyProviders.h"
#include "game/screens/city/GameView.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Heatstroke.h"
#include "game/survivors/PhaseTasks.h"

namespace dawn {

void NotificationInfo::Describe(Fields& fields) { FIELDS(color, icon, text, sound); }

void CenterNotificationPanel::OnShow(const NotificationInstance& notification) {
    iconBackground->color = notification.info->color;
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(notification.info->icon);
    text->SetText(notification.Text());
    notification.info->sound.Play();
}

void CenterNotificationPanel::Describe(Fields& fields) { FIELDS(iconBackground, icon, text); }

// ---- all of them ----

void CenterNotificationsListener::OnShow() {
    Clear();
    Message::Receive<ConstructionFinishedMessage>().Subscribe(showing, [this](const ConstructionFinishedMessage& news) {
        // The notice goes out at once or queues for a panel, while the celebration waits for the
        // UI; neither holds up the other.
        ShowOrQueue({&construction});
        Celebrate(Handle<ModuleController>(news.Constructable));
    });
    if (const auto agents = AgentsController::Current()) {
        agents->Agents().Added().Subscribe(showing, [this] { ShowOrQueue({&newAgent}); });
    }
    if (const auto* generator = MainModuleController::Current()) {
        generator->Active().Changes().Subscribe(showing, [this, generator](bool isActive) {
            // A generator that stops with fuel left is not reported. An amount of 0.4 counts as
            // run dry, an amount of 1 does not.
            const bool hasRunDry = Data(generator->ConsumedCurrency())->Amount() < BigNumber::One;
            if (!isActive && hasRunDry) ShowOrQueue({&emptyGenerator});
        });
    }
    TellOf<AgentLeavingMessage>(leavingAgent);
    TellOf<AgentDiedMessage>(diedAgent);
    TellOf<AgentCuredMessage>(curedAgent);
    TellOf<HeatstrokeReceivedMessage>(heatstroke);
    TellOf<CantWorkMessage>(pendingAgent);
}

template <class SurvivorNews>
void CenterNotificationsListener::TellOf(const NotificationInfo& info) {
    // The callback keeps a reference to info, so pass only members of this listener, not
    // temporaries. The check below also tells pendingAgent apart by its address.
    Message::Receive<SurvivorNews>().Subscribe(showing, [this, &info](const SurvivorNews& news) {
        const WorkModuleController* work = news.Agent->CurrentWork();
        NotificationInstance told{&info, {Tokens::Agent(work ? work->WorkerName() : unemployedWorkerName.Localize())}};
        // All of one trade run out of work at once, which is told once.
        if (&info != &pendingAgent || !IsBeingTold(told)) ShowOrQueue(std::move(told));
    });
}

bool CenterNotificationsListener::IsBeingTold(const NotificationInstance& notification) const {
    // Compares the finished text, so two survivors of the same trade match. A panel counts until
    // it leaves used, which is after its hide transition.
    const std::string text = notification.Text();
    return std::ranges::any_of(used, [&](const auto* panel) { return panel->text->Text() == text; }) ||
           std::ranges::any_of(queue, [&](const auto& waiting) { return waiting.Text() == text; });
}

void CenterNotificationsListener::Celebrate(const Handle<ModuleController>& module) {
    const UiManager& ui = UiManager::Get();
    // Starts over once the UI is free, with all checks made again. The building may be gone by
    // then, hence the handle and the test below.
    if (ui.LockedOrPreparing()) {
        ui.OnNotLockedOrPreparing().First().Subscribe(showing, [this, module] { Celebrate(module); });
        return;
    }
    const ModuleBehaviour* building = module ? module->InScene() : nullptr;
    if (!building) return;
    fireworks.Show(&building->Owner());
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    auto* camera = ServicesRegistry::Get<ICameraController>();
    const bool isBusy =
        Input::Get().IsPointerDown() || (tutorial && tutorial->IsAnyScenarioActive()) || IAutoPilot::IsActive();
    // The fireworks are shown even if the camera has to stay where it is.
    if (!camera || isBusy || camera->Movement().IsLocked()) return;
    CameraMovementController& rig = camera->Movement();
    rig.StopMovement();
    // If a second building is finished during the trip, the view saved before the first one is
    // kept, so the camera returns to where the player was and not to the first building.
    if (!playersView) playersView = rig.Owner().Position();
    constexpr float Way = 0.7f, Stay = 2;
    rig.FocusDurationBased(building->FocusPosition(), Way, Ease::InOutQuad);
    // Drops the timers of an earlier trip, which would otherwise pull the camera back in the
    // middle of this one.
    celebration.Renew();
    // The extra 0.1 lets the flight end before its resting place is recorded. The way back thus
    // starts about 0.7 + 0.1 + 2 = 2.8 seconds after the start.
    Frame::Get().After(celebration, Way + 0.1f, [this, &rig] {
        Frame::Get().After(celebration, Stay, [this, &rig, there = rig.Owner().Position()] {
            // Needs a saved view: whoever resets playersView must renew celebration too, as Clear
            // does. The view is emptied even if the camera stays, so the next building saves a
            // fresh one.
            const Vector3 back = *std::exchange(playersView, std::nullopt);
            // A camera more than 0.1 from its resting place has been moved since, and is left
            // alone.
            const bool hasPlayerGoneOn = Distance(rig.Owner().Position(), there) > 0.1f || rig.IsLocked() ||
                                         Input::Get().IsPointerDown() || UiManager::Get().LockedOrPreparing();
            if (!hasPlayerGoneOn) rig.FocusDurationBased(back, Way, Ease::InOutQuad);
        });
    });
}

void CenterNotificationsListener::Clear() {
    queue.clear();
    // The timers that free panels are bound to showing. If it ends before they fire, their panels
    // would count as taken in the next showing.
    used.clear();
    celebration.Renew();
    playersView.reset();
    for (const auto& panel : panels) panel->Hide(TransitionMode::Force);
}

// The newest stands on top.
void CenterNotificationsListener::ShowOrQueue(NotificationInstance notification) {
    const auto free = std::ranges::find_if(
        panels, [this](const auto& panel) { return std::ranges::find(used, panel.Get()) == used.end(); });
    if (free == panels.end()) return queue.push_back(std::move(notification));
    CenterNotificationPanel* panel = free->Get();
    used.push_back(panel);
    panel->Owner().SetSiblingIndex(0);
    panel->Show(std::move(notification));
    notificationSound.Play();

    Frame::Get().After(showing, lifetime, [panel] { panel->Hide(); });
    // The panel is freed only after it has slid away: with the defaults it hides after 4 seconds
    // and can be used again after 5.
    Frame::Get().After(showing, lifetime + hideTransition, [this, panel] {
        std::erase(used, panel);
        if (queue.empty()) return;
        // Copied before pop_front destroys it. The panel freed above guarantees a place, so the
        // notice does not go to the back of the queue and the order of arrival holds.
        const NotificationInstance next = queue.front();
        queue.pop_front();
        ShowOrQueue(next);
    });
}

void CenterNotificationsListener::Describe(Fields& fields) {
    FIELDS(lifetime, hideTransition, construction, newAgent, emptyGenerator, leavingAgent, diedAgent, curedAgent,
           heatstroke, pendingAgent, unemployedWorkerName, notificationSound, fireworks);
    FIELD(panels, AtLeast(3));
}

// Whether the player knows where to claim it. Quests of the day count long before he gets to know their list.
static bool CanBeClaimed(const GameView& view, const QuestCompletedAnalyticMessage& quest) {
    return std::ranges::any_of(
        view.Owner().GetAllHereAndBelow<QuestsButton>(true),
        [&quest](const QuestsButton* button) { return button->IsThere() && button->Lists(quest); });
}

void QuestNotifications::OnShow() {
    // The subscription that clears the flag is bound to the showing. A flag left over from an
    // earlier one would silence all later news that meets a locked UI.
    isWaiting = false;
    Message::Receive<QuestCompletedAnalyticMessage>().Subscribe(
        showing, [this](const QuestCompletedAnalyticMessage& message) {
            const auto* view = Owner().GetAbove<GameView>();
            // Without a GameView above, there are no buttons to ask, and the news is told anyway.
            if (message.State == QuestState::AwaitingForClaim && (!view || CanBeClaimed(*view, message))) Tell();
        });
}

// Tells of quests, but never over an opened chest or a new hero. The player is told afterwards, once.
void QuestNotifications::Tell() {
    const UiManager& ui = UiManager::Get();
    if (!ui.LockedOrPreparing()) return ShowSuccess(text.Localize());
    // Three quests completed under a locked UI give one message: the first subscribes, the other
    // two return here.
    if (std::exchange(isWaiting, true)) return;
    ui.OnNotLockedOrPreparing().First().Subscribe(showing, [this] {
        // Cleared before the new try, so that Tell can subscribe again if the UI is locked once
        // more.
        isWaiting = false;
        Tell();
    });
}

}  // namespace dawn
