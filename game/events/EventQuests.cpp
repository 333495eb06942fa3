/*
 * Ties quests to what happens in events. Follow connects a quest with its source of progress:
 * messages for visits, milestones and spent chips, and live properties of the present storehouse
 * for gates and trucks. The other methods supply texts, icons, the way to the place and whether
 * the quest makes sense now. Events and gates are looked up by id or index when needed, so a
 * missing one gives an empty text or no progress instead of a failure.
 */
#include "game/events/EventQuests.h"

#include "framework/ui/UiManager.h"
#include "game/events/BaseEventController.h"
#include "game/events/EventMessages.h"
#include "game/events/EventScreenIds.h"
#include "game/events/Storehouse.h"
#include "game/modules/Places.h"
#include "game/quests/QuestAutopilot.h"
#include "game/quests/QuestHelper.h"

namespace dawn {

// ---- events ----

TokenList OneEventQuestInfo::DescriptionTokens(const Quest& quest) const {
    const BaseEventController* event = BaseEventController::Find(eventID);
    TokenList tokens = QuestInfo::DescriptionTokens(quest);
    tokens.push_back(Tokens::Event(event ? event->Name() : ""));
    tokens.push_back(Tokens::Chips(event && event->ChipsResource() ? event->ChipsResource()->Name() : ""));
    return tokens;
}
void OneEventQuestInfo::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    FIELDS(eventID);
}

// The filter holds a pointer to this info, so the info has to outlive the subscription.
void EnterEventQuestInfo::Follow(Quest& quest) const {
    quest.Count(Message::Receive<EventRelocationMessage>().Where(
        [this](const auto& message) { return message.eventID == eventID; }));
}

// It never goes back, also when the event begins anew.
void ReachEventMilestoneQuestInfo::Follow(Quest& quest) const {
    const BaseEventController* event = BaseEventController::Find(eventID);
    // A saved count wins over the event's own, which may have been reset since. With 4 saved and
    // the event anew at 1, the quest stays at 4 until milestone 5 is reported. Without a saved
    // count it starts from what is already completed.
    if (const auto saved = quest.SavedValue()) quest.SetSavedValue(*saved);
    else if (event) quest.SetSavedValue(event->MilestonesCompleted().Get());
    Message::Receive<EventMilestoneReachedMessage>().Subscribe(
        quest.WhileActive(), [this, &quest](const EventMilestoneReachedMessage& message) {
            if (message.eventID == eventID && quest.CurrentValue().Get() < message.milestone)
                quest.SetSavedValue(message.milestone);
        });
}

// The list is moved into the filter, so the stream owns it and a caller may pass a temporary such
// as {eventID}. A message counts with its chips, not as one.
static Stream<BigNumber> ChipsSpentAt(std::vector<EventID> events) {
    return Message::Receive<EventChipsSpentMessage>()
        .Where([events = std::move(events)](const auto& message) {
            return std::ranges::find(events, message.eventID) != events.end();
        })
        .Select([](const EventChipsSpentMessage& message) { return BigNumber(message.chips); });
}

void SpendEventChipsQuestInfo::Follow(Quest& quest) const { quest.Count(ChipsSpentAt({eventID})); }
// Some events have other chips.
SpriteSource SpendEventChipsQuestInfo::Icon() const {
    const BaseEventController* event = BaseEventController::Find(eventID);
    return event && event->ChipsResource() ? event->ChipsResource()->Icon() : SpriteSource();
}
void SpendChipsAtEventsQuestInfo::Follow(Quest& quest) const { quest.Count(ChipsSpentAt(events)); }
Callback<void()> SpendChipsAtEventsQuestInfo::HelperAction() const {
    return [] {
        PointAt(QuestContext::WeekendEvent);
        UiManager::Get().ShowUiElement(Screens::EventHubScreen);
    };
}
// A visible, unlocked event other than the Roguelite one is enough here; whether a listed event
// opens in time is for IsPossibleWithin to say.
bool SpendChipsAtEventsQuestInfo::CreationConditionMet() const {
    return std::ranges::any_of(BaseEventController::All(), [](const BaseEventController* event) {
        return event->ID() != EventID::Roguelite && event->IsVisible() && !event->IsLocked();
    });
}
bool SpendChipsAtEventsQuestInfo::IsPossibleWithin(TimeSpan time) const {
    return std::ranges::any_of(events, [time](EventID id) {
        const BaseEventController* event = BaseEventController::Find(id);
        return event && event->IsOpenWithin(time);
    });
}
void SpendChipsAtEventsQuestInfo::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    FIELDS(events);
}

// ---- the storehouse ----

static StorehouseGate* GateOf(int index) {
    // Gives null where there is no storehouse and for an index beyond its gates, so callers check
    // before use.
    const auto* storehouse = StorehouseModuleController::Current();
    return storehouse && index >= 0 && index < static_cast<int>(storehouse->Gates().size())
               ? storehouse->Gates()[static_cast<size_t>(index)].get()
               : nullptr;
}

// Each event has a storehouse of its own kind.
static std::string OfPresentEvent(const std::string& entry) {
    // Any other event, and no city at all, gets the Ranch entry, as in "StorehouseGateRanch".
    const bool isBullet = ICenter::Current() && ICenter::Current()->EventId() == EventID::Bullet;
    return entry + (isBullet ? "Bullet" : "Ranch");
}
std::string StorehouseGateQuestInfo::UiEntry() const { return OfPresentEvent("StorehouseGate"); }
std::string StorehouseBuyTrucksQuestInfo::UiEntry() const { return OfPresentEvent("StorehouseTrucks"); }

void StorehouseGateQuestInfo::Follow(Quest& quest) const {
    if (const StorehouseGate* gate = GateOf(gateIndex)) quest.Measure(gate->Level().Stream());
}
TokenList StorehouseGateQuestInfo::DescriptionTokens(const Quest& quest) const {
    const StorehouseGate* gate = GateOf(gateIndex);
    return Tokens::Append(QuestInfo::DescriptionTokens(quest), Tokens::Resource(gate ? gate->Name() : ""));
}
Callback<void()> StorehouseGateQuestInfo::HelperAction() const {
    // Gate 3 maps to the value three after StorehouseGate0, so the contexts of the gates must stay
    // consecutive in QuestContext.
    return WayToModule(Places::Module_Storehouse,
                       static_cast<QuestContext>(static_cast<int>(QuestContext::StorehouseGate0) + gateIndex));
}
void StorehouseGateQuestInfo::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    // The upper bound also limits how far HelperAction can count on from StorehouseGate0.
    FIELD(gateIndex, Between(0, 6));
}

void StorehouseBuyTrucksQuestInfo::Follow(Quest& quest) const {
    if (const auto* storehouse = StorehouseModuleController::Current()) quest.Measure(storehouse->Trucks().Stream());
}
Callback<void()> StorehouseBuyTrucksQuestInfo::HelperAction() const {
    return WayToModule(Places::Module_Storehouse, QuestContext::StorehouseTruck);
}

// Each type stands twice, once for Types and once for FulfilByPlaying. OneEventQuestInfo is in
// neither list, as it serves here as a base.
void RegisterEventQuests(Types& types) {
    types.Add<EnterEventQuestInfo>();
    types.Add<ReachEventMilestoneQuestInfo>();
    types.Add<SpendEventChipsQuestInfo>();
    types.Add<SpendChipsAtEventsQuestInfo>();
    types.Add<StorehouseGateQuestInfo>();
    types.Add<StorehouseBuyTrucksQuestInfo>();
    FulfilByPlaying<EnterEventQuestInfo, ReachEventMilestoneQuestInfo, SpendEventChipsQuestInfo,
                    SpendChipsAtEventsQuestInfo, StorehouseGateQuestInfo, StorehouseBuyTrucksQuestInfo>();
}

}  // namespace dawn
