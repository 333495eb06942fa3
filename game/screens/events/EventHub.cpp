/*
 * Filters and orders the events, then shows them as buttons over a regular city and as panels on
 * the hub screen. Both lists come from EventsAggregator and are filled again when Follow reports a
 * change, so a panel may read its texts and lock once, when it is shown. Taps in either place end
 * in OpenEvent, which picks a warning, closing the hub or the event's own screen. The view over
 * the city also prompts events whose rewards wait, once the session is in game.
 */
#include "game/screens/events/EventHub.h"

#include "engine/motion/SceneTweens.h"
#include "framework/localization/Tokens.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/session/IGameInstance.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/events/EventScreenIds.h"
#include "game/modules/ModuleMessages.h"
#include "game/ui/Pointer.h"

namespace dawn {

namespace {
bool IsInEventCity() { return Game::IsIn<EventsMode>(); }
}  // namespace

// Walks the events once, so one that joins All() later isn't followed by this call. It passes on
// changes, which is why both users also fill their lists themselves.
void EventsAggregator::Follow(Lifetime& life, Callback<void()> onAnyEventChange) {
    for (BaseEventController* event : BaseEventController::All())
        Merge(event->Status().Changes().AsUnit(), event->HasAlertIndicator().Changes().AsUnit())
            .Subscribe(life, onAnyEventChange);
}

std::vector<BaseEventController*> EventsAggregator::GetEnabledOrderedEvents() {
    auto events = BaseEventController::All();
    std::erase_if(events, [](const BaseEventController* event) {
        return !event->IsVisible() || (event->Status() != EventStatus::Scheduled && !event->IsActive());
    });
    // False sorts before true, so active events lead. An active event with 5 hours left, a
    // scheduled one with 1 and an active one with 2 come out as 2, 5, 1. Equal keys keep the order
    // of All().
    std::ranges::stable_sort(
        events, {}, [](const BaseEventController* event) { return std::pair(!event->IsActive(), event->TimeLeft()); });
    return events;
}

std::vector<BaseEventController*> EventsAggregator::GetEnabledOrderedEventsWidgets() {
    auto events = BaseEventController::All();
    std::erase_if(events, [](const BaseEventController* event) { return !event->IsVisibleForWidget(); });
    std::ranges::stable_sort(events, {}, [](const BaseEventController* event) { return event->TimeLeft(); });
    return events;
}

static std::string WhyLocked(const BaseEventController& event) {
    return event.Settings().lockedTooltip.Localize({Tokens::Module(event.LockedBy())});
}

void OpenEvent(BaseEventController& event) {
    if (IsInEventCity() || !event.IsVisible()) return;
    if (event.IsLocked()) return ShowWarning(WhyLocked(event));
    // An active event that doesn't ask for its screen just closes the hub. One that isn't active
    // goes on to its screen whatever ShouldOpenEventScreen says.
    if (event.IsActive() && !event.ShouldOpenEventScreen())
        return UiManager::Get().HideUiElement(Screens::EventHubScreen);
    UiManager::Get().ShowUiElement(event.EventScreen(), EventInfoScreenArgs{event.Index()}, {.force = true});
}

// Gives the button a name by which scenarios find it.
static void Tag(Button& button, const std::string& tag) {
    button.Owner().GetOrAdd<ButtonInputObject>().inputObjectTag = tag;
    if (!tag.empty()) button.Owner().SetName(tag);
}

// ---- over the city ----

static bool IsUntried(const BaseEventController& event) {
    return event.Status() == EventStatus::ReadyToStart && event.EventsCompleted() == 0;
}

void EventGameView::OnShow(BaseEventController& event) {
    button->SetText("");  // its picture says it
    picture.LoadImmediate(event.Settings().smallPicture);
    eventStyle->ActivateSkin(event.Index());
    cycleTimerPanel->Show(&event);
    event.HasAlertIndicator().Subscribe(showing, [this](bool isOn) { alertIndicator->SetActive(isOn); });
    button->Clicks().Subscribe(showing, [&event] { OpenEvent(event); });
    // It beats until the player has tried it.
    event.Status().Subscribe(showing, [this, &event](EventStatus) {
        // The former beat has to end before another may begin, or two tweens would pull at the
        // same scale. The scale is reset by hand, as the beat can stop anywhere between 1 and
        // 1.08.
        beating.Renew();
        beating.EndWith(showing);
        Owner().SetLocalScale({1, 1, 1});
        if (!IsUntried(event)) return;
        ScaleTo(&Owner(), 1.08f, 0.45f)
            .SetLoops(Endless, LoopMode::BackAndForth)
            .SetTime(TimeKind::Unscaled)
            .Play(beating);
    });
    Tag(*button, event.Settings().buttonInputTag);
}

void EventGameView::Describe(Fields& fields) {
    FIELDS(picture, cycleTimerPanel, button);
    fields.Add("alertState", alertIndicator);
    FIELDS(eventStyle);
}

std::optional<TimeSpan> GameEventHubViewPanel::TimeLeft() const {
    std::optional<TimeSpan> least;
    for (BaseEventController* event : EventsAggregator::GetEnabledOrderedEventsWidgets()) {
        // The list is ordered by the event's own TimeLeft, while this is the time of its cycle, so
        // all entries are compared. Cycles of 5 and 3 hours give 3; an untried event counts as
        // zero. An empty list gives no value.
        const TimeSpan left = IsUntried(*event) ? TimeSpan() : event->GetEventCycle()->TimeLeft();
        least = std::min(least.value_or(left), left);
    }
    return least;
}

void GameEventHubViewPanel::OnShow() {
    if (IsInEventCity()) return Owner().SetActive(false);
    hubButton->Clicks().Subscribe(showing, [] { UiManager::Get().ShowUiElement(Screens::EventHubScreen); });
    EventsAggregator::Follow(showing, [this] { UpdateView(); });
    // A module can be what locks an event, and Follow watches just the status and the alert.
    Message::Receive<ModuleBuiltMessage>().Subscribe(showing, [this] { UpdateView(); });
    UpdateView();
    // UpdateView may have run before the session was in game, when OfferRewards does nothing, so
    // the offer is repeated here.
    ServicesRegistry::Get<IGameInstance>()->OnSessionState(SessionState::InGame, true).Subscribe(showing, [this] {
        OfferRewards();
    });
}

void GameEventHubViewPanel::UpdateView() {
    // The view depends on the hub's list, not on the buttons' list: it can stay with no event
    // button, as the hub button still leads somewhere.
    Owner().SetActive(!EventsAggregator::GetEnabledOrderedEvents().empty());
    events->ShowAll(EventsAggregator::GetEnabledOrderedEventsWidgets());
    OfferRewards();
}

void GameEventHubViewPanel::OfferRewards() {
    if (ServicesRegistry::Get<IGameInstance>()->SessionState() != SessionState::InGame) return;
    // This runs on every update, so an event can be prompted several times while its rewards wait.
    for (BaseEventController* event : BaseEventController::All()) {
        if (event->IsVisible() && event->Status() == EventStatus::WaitingForComplete)
            event->OnUserReadyToClaimRewards();
    }
}

void GameEventHubViewPanel::Describe(Fields& fields) { FIELDS(events, hubButton); }

// ---- the screen ----

void EventHubElemPanel::OnShow(BaseEventController& event) {
    eventName->SetText(event.Name());
    aboutText->SetText(event.IsLocked() ? WhyLocked(event) : event.CenterSettings().description.Localize());
    picture.LoadImmediate(event.Settings().picture);
    icon.LoadImmediate(event.Settings().icon);
    eventStyle->ActivateSkin(event.Index());
    const bool isOpen = event.IsActive() && !event.IsLocked();
    // A lock outweighs activity: an event that is active but locked gets 0, not 2.
    eventActionSkin->ActivateSkin(isOpen ? 2 : event.IsLocked() ? 0 : 1);
    eventActionButton->SetText(LocalizableText{isOpen ? "{event.go}" : "{event.look}"}.Localize());
    if (event.IsLocked()) cycleTimerPanel->Hide(TransitionMode::Force);  // it begins without him
    else cycleTimerPanel->Show(&event);
    eventActionButton->Owner().SetActive(!event.IsLocked());
    event.HasAlertIndicator().Subscribe(
        showing, [this, &event](bool isOn) { alertIndicator->SetActive(isOn && !event.IsLocked()); });
    eventActionButton->Clicks().Subscribe(showing, [&event] { OpenEvent(event); });
    Tag(*eventActionButton, event.Settings().buttonHubInputTag);
}

void EventHubElemPanel::Describe(Fields& fields) {
    FIELDS(picture, icon, eventName, aboutText, cycleTimerPanel, eventActionButton);
    fields.Add("alertState", alertIndicator);
    FIELDS(eventActionSkin, eventStyle);
}

void EventsHubScreen::OnShow() {
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    const auto fill = [this] { eventsLayout->ShowAll(EventsAggregator::GetEnabledOrderedEvents()); };
    EventsAggregator::Follow(showing, fill);
    fill();
}

void EventsHubScreen::ShowHelper(QuestContext context) {
    if (context != QuestContext::RogueliteEvent && context != QuestContext::WeekendEvent) return;
    for (EventHubElemPanel* panel : eventsLayout->Panels()) {
        const auto* event = panel->Context().Get<BaseEventController>();
        // Both sides are yes or no: the roguelite quest matches the roguelite event, the weekend
        // quest matches an event with any other ID. The first match in the list's order is pointed
        // at.
        if (event && (event->ID() == EventID::Roguelite) == (context == QuestContext::RogueliteEvent)) {
            return PointAtControl(panel->eventActionButton.Get());
        }
    }
}

void EventsHubScreen::Describe(Fields& fields) { FIELDS(eventsLayout); }

}  // namespace dawn
