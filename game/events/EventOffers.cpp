#include "game/events/EventOffers.h"

#include "game/events/BaseEventController.h"
#include "game/events/EventMessages.h"
#include "game/events/EventStore.h"

namespace dawn {

RewardInfos EventX2OfferConfig::GetRewardInfos() const {
    RewardInfos infos;
    for (const auto& skin : effectSkins) {
        // The asset outlives what shows it.
        const std::shared_ptr<const IResourceSkin> shown(std::shared_ptr<void>(), skin.Get());
        infos.push_back(std::make_shared<FakeRewardInfo>(shown, "×" + std::to_string(EVENT_EFFECT_MULTIPLIER)));
    }
    return infos;
}

// The store of that event; none before the player has come there, and when it is over.
static EventStoreController* StoreOf(EventID id) {
    const BaseEventController* event = BaseEventController::Find(id);
    return event && event->Status() == EventStatus::Active ? event->StoreController() : nullptr;
}

// Where the player gets what he has paid for: there, or at any event of that kind once this one never comes back.
static EventID ReceiverFor(EventID id) {
    const BaseEventController *event = BaseEventController::Find(id), *here = BaseEventController::Current();
    const bool isGone = event && event->Status() == EventStatus::Finished;
    return isGone && here && here->StoreController() && here->StoreController()->X2Offer() ? here->ID() : id;
}

static Gain DoublingBrings(EventID id) {
    const auto* store = StoreOf(id);
    return !store ? Gain::Nothing("{gain.over}") : store->HasEventOffer() ? Gain::Nothing("{gain.owned}") : Gain();
}
Gain EventX2OfferConfig::Brings() const { return DoublingBrings(id); }

// An offer that is paid for too late waits until the player goes to the next event.
bool EventX2OfferConfig::InnerTryApplyPurchase() {
    const EventID receiver = ReceiverFor(id);
    if (DoublingBrings(receiver).IsNothing()) return false;
    StoreOf(receiver)->ApplyX2Offer();
    return true;
}

void EventX2OfferConfig::OnAfterPurchased() {
    OfferConfig::OnAfterPurchased();
    Message::Publish(EventOfferPurchasedMessage{id});
}

void EventX2OfferConfig::Describe(Fields& fields) {
    OfferConfig::Describe(fields);
    FIELDS(id, effectSkins);
}

static bool IsThere(EventID id) {
    return StoreOf(id) && BaseEventController::Current() == BaseEventController::Find(id);
}
Gain SimpleOfferConfig::Brings() const { return IsThere(id) ? Gain() : Gain::Nothing("{gain.over}"); }

bool SimpleOfferConfig::InnerTryApplyPurchase() {
    return IsThere(ReceiverFor(id)) && OfferConfig::InnerTryApplyPurchase();
}

void SimpleOfferConfig::Describe(Fields& fields) {
    OfferConfig::Describe(fields);
    FIELDS(id);
}

TimeSpan EventOfferInstance::Duration() const { return event.TimeLeft(); }

namespace offers {

// An event can be entered from now on.
struct EventStartTimerTrigger : OfferTrigger {
    EventID eventID = EventID::Ranch;
    Stream<Unit> TriggerImplementation() const override {
        return Message::Receive<EventStartTimerMessage>()
            .Where([this](const auto& message) { return message.eventID == eventID; })
            .AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(eventID);
    }
};

}  // namespace offers

void RegisterEventOffers(Types& types) {
    types.Add<EventX2OfferConfig>();
    types.Add<SimpleOfferConfig>();
    types.Add<offers::EventStartTimerTrigger>();
}

}  // namespace dawn
