/*
 * Turns what the player does into points for a clan event. MakeClanEvent picks the class by the
 * counter's name, and Run in the base calls its Count, which subscribes to the sources of points.
 * These lead to AddLocalPoints, directly or through OnSpent, until `running` ends. A source that
 * isn't registered as a service is passed over and brings no points.
 */
#include "game/clans/ClanEventKinds.h"

#include "game/clans/ClanRaid.h"
#include "game/clans/RaidsForClans.h"
#include "game/modes/EventsMode.h"
#include "game/server/ServerUserController.h"

namespace dawn {

template <class... Kinds>
static std::shared_ptr<GenericClanEvent> MakeOneOf(const std::string& counter) {
    // The fold tries the kinds in order without stopping, so of two that shared a counter the
    // later one would win.
    std::shared_ptr<GenericClanEvent> made;
    ((counter == Kinds::Counts ? void(made = std::make_shared<Kinds>()) : void()), ...);
    return made;
}
std::shared_ptr<GenericClanEvent> MakeClanEvent(const std::string& counter) {
    return MakeOneOf<MergeTwoClanEvent, GemsClanEvent, GamblingClanEvent, ConsumablesClanEvent, ClashRaidsClanEvent,
                     RaidClanEvent>(counter);
}

void MergeTwoClanEvent::Count() {
    auto* board = ServicesRegistry::Get<IMergeCounter>();
    if (board) board->Merged().Subscribe(running, [this] { AddLocalPoints(PointsPerAction()); });
}

void GamblingClanEvent::Count() {
    // A chip must count once, however often the mode is loaded, so the previous subscription ends
    // before the next is made.
    const auto begin = [this] {
        inEvent.Renew();
        inEvent.EndWith(running);
        OnSpent(Currency::EventChipResource, PointsPerAction(), inEvent);
    };
    // The event may start while the player is already in the mode, with no load message to wait
    // for.
    if (Game::IsIn<EventsMode>()) begin();
    Message::Receive<LoadGameModeMessage>().Subscribe(running, [begin](const LoadGameModeMessage& loaded) {
        if (dynamic_cast<EventsMode*>(loaded.mode)) begin();
    });
    Message::Receive<UnloadGameModeMessage>().Subscribe(running, [this] { inEvent.Renew(); });
}

void ConsumablesClanEventSettings::Describe(Fields& fields) {
    ClanEventSettings::Describe(fields);
    FIELDS(consumablePoints, timeSkipPoints);
}
std::vector<std::string> ConsumablesClanEventSettings::Validate() const {
    for (const auto& [currency, each] : consumablePoints) {
        if (IsTimeSkip(currency))
            return {
                "Нужно удалить все TimeSkip'ы из списка consumablePoints, они настраиваются в списке timeSkipPoints!"};
    }
    return {};
}
void ConsumablesClanEvent::Count() {
    const auto& points = dynamic_cast<const ConsumablesClanEventSettings&>(Settings());
    // With 3 points for a currency and 2 per action, spending 4 of it gives 24.
    for (const auto& [currency, each] : points.consumablePoints) OnSpent(currency, each * PointsPerAction(), running);
    auto* skips = ServicesRegistry::Get<TimeSkipController>();
    if (!skips) return;
    skips->TimeSkipUsed().Subscribe(running, [this, &points](const TimeSkipUsedContext& used) {
        if (const int* each = points.timeSkipPoints.Find(used.type)) {
            AddLocalPoints(int64_t{*each} * PointsPerAction() * used.count);
        }
    });
}

void ClashRaidsClanEventSettings::Describe(Fields& fields) {
    ClanEventSettings::Describe(fields);
    FIELDS(raidTroopsPoints, minutesPerPoint);
}
void ClashRaidsClanEvent::Count() {
    const auto& points = dynamic_cast<const ClashRaidsClanEventSettings&>(Settings());
    auto* raids = ServicesRegistry::Get<IRaidsForClans>();
    if (!raids) return;
    raids->RaidClaimed().Subscribe(running, [this, &points](TimeSpan duration) {
        // A raid of 95 minutes at 30 per point gives 3, and the 5 left over are not carried to the
        // next raid. The check keeps a setting of 0 from dividing.
        if (points.minutesPerPoint > 0)
            AddLocalPoints(static_cast<int>(duration.TotalMinutes()) / points.minutesPerPoint);
    });
    raids->TroopsReceived().Subscribe(running, [this, &points](const IRaidsForClans::Troops& troops) {
        if (const int* each = points.raidTroopsPoints.Find(troops.type)) {
            AddLocalPoints(int64_t{*each} * PointsPerAction() * troops.amount);
        }
    });
}

void RaidClanEvent::Count() {
    ClanRaidController* raid = ClanRaidController::Get();
    if (raid) raid->OnSendToRaid().Subscribe(running, [this](int power) { AddLocalPoints(power); });
}
int RaidClanEvent::Sync(const ClanEventData& data) {
    // The base takes over the server's total and clears the unsynced part, which GetLocalClanValue
    // would otherwise still add on top.
    GenericClanEvent::Sync(data);
    return 0;
}

}  // namespace dawn
