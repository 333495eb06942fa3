/*
 * Works out from the server's time which theme is on, and starts and ends it. ActivateCurrentEvent
 * runs a frame after Initialize and again when the season's timer fires; it sets the theme and
 * goes on to Activate, which lists what was left untaken, resets the pass and the board, and then
 * pays. The lifetimes `active`, `running` and `dressed` end apart: with the service, with the
 * season's timer and with each new dressing of the city.
 */
#include "game/seasons/SkinableEvent.h"

#include "engine/frame/Frame.h"
#include "engine/models/SolidModel.h"
#include "engine/templates/Template.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeInterval.h"
#include "framework/time/TimeSystem.h"
#include "game/city/AbsenceNews.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/seasons/BattlePass.h"
#include "game/seasons/Gambling.h"

namespace dawn {

// ---- the calendar ----

void SkinableEventDate::Describe(Fields& fields) {
    // The fields are read first and judged together, as a day like the 30th is wrong for some
    // months only. February 30 leaves the earlier date in place.
    const SkinableEventDate before = *this;
    FIELDS(month, day, year);
    if (!fields.Expect(Date{std::max(year, 1), month, day}.Exists(), Date::Expected)) *this = before;
}
void SkinableEventConfig::Describe(Fields& fields) {
    FIELDS(type, battlePassConfig, gamblingConfig, chainOfferConfig, atBuildings, inCity);
}
void SkinableEventSettings::Describe(Fields& fields) {
    FIELDS(startDate);
    FIELD(eventDurationInDays, AtLeast(1));
    FIELD(eventConfigs, AtLeast(1));
}

// Counts calendar months and leaves out the day. From January 2024 to March 2025 it is 12 + 2 =
// 14, which with three configs picks the one at 14 % 3 = 2. A time before the start gives 0, so
// the index is never negative.
int SkinableEventSettings::CalculateCycleIndex(DateTime time) const {
    const DateTime first = startDate.ToDateTime();
    return time < first ? 0 : (time.Year() - first.Year()) * 12 + time.Month() - first.Month();
}

const SkinableEventConfig* SkinableEventSettings::Find(SkinableEventType type) const {
    const auto found = std::ranges::find_if(eventConfigs, [type](const auto& config) { return config->type == type; });
    return found == eventConfigs.end() ? nullptr : found->Get();
}

// ---- the service ----

void SkinableEventService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<SkinableEventSettings>();
    status = &e.GetOrAddComponent<SkinableEventStatus>();
    offline = &e.GetOrCreateController<PeriodicQuestsOfflineController>();
}

Task<bool> SkinableEventService::Initialize(CancellationToken) {
    ServicesRegistry::Register(active, *this);
    ServicesRegistry::Register<ISeason>(active, *this);
    // Without settings others can still find the service, but the theme stays None.
    if (!settings) return Task<bool>::From(true);
    Frame::Get().Next(active, [this] { ActivateCurrentEvent(false); });
    Message::Receive<LoadGameModeMessage>().Subscribe(active, [this] {
        ResetEndedChainOffer();
        DressCity();
    });
    currentEventType.Changes().Subscribe(active, [this] { DressCity(); });
    return Task<bool>::From(true);
}

void SkinableEventService::Disable() {
    dressed.Renew();
    running.Renew();
    active.Renew();
}

void SkinableEventService::ActivateCurrentEvent(bool hasJustEnded) {
    const DateTime now = ServerTimeController::Now(), previousFinish = status->finishTime;
    const int cycle = settings->CalculateCycleIndex(now);
    const DateTime start = settings->GetStartTime(cycle), end = settings->GetEndTime(cycle);
    const SkinableEventConfig* last = nullptr;
    if (previousFinish != DateTime()) {
        // The finish may lie in the month after the start, so the length is taken off first. A
        // season of 21 days from March 15 ends on April 5, and is looked up by March 15 again.
        last = &settings->GetConfig(
            settings->CalculateCycleIndex(previousFinish - TimeSpan(settings->eventDurationInDays, 0, 0, 0)));
    }
    running.Renew();
    timer = nullptr;
    // The timer calls with true at the very end. If that moment still counted as part of the
    // season, the same season would start over with a timer that is already due.
    if (start <= now && (now < end || (now == end && !hasJustEnded))) {
        status->finishTime = end;
        timer = TimeSystem::Get().AddTimer(running, end, [this] { ActivateCurrentEvent(true); });
        currentEventType = settings->GetConfig(cycle).type;
        // A restart in mid-season finds its finish still ahead and resets nothing. A finish that
        // has passed, or none at all, means that this season is new to the player.
        return Activate(previousFinish <= now, last);
    }
    currentEventType = SkinableEventType::None;
    // Between seasons, the reset is for those last seen during one: with a season from March 1 to
    // 22, somebody seen on the 20th who is back on the 25th. `last` was read above, so clearing
    // the finish time doesn't touch this payment, but keeps the next season from making it again.
    const DateTime seen = offline->LastSeen();
    const int seenCycle = settings->CalculateCycleIndex(seen);
    const bool hasJustMissedIt = seen >= settings->GetStartTime(seenCycle) && seen <= settings->GetEndTime(seenCycle);
    if (hasJustMissedIt) status->finishTime = DateTime();  // what comes in from here on belongs to the next one
    Activate(hasJustMissedIt, last);
}

void SkinableEventService::Activate(bool needReset, const SkinableEventConfig* last) {
    auto* pass = BattlePassService::Get();
    auto* board = EventGamblingService::Get();
    std::vector<RewardInfo> earned;
    // Listed before the two calls to Activate below, as the reset starts the pass and the board
    // afresh.
    if (needReset && last && pass && last->battlePassConfig) earned = pass->Untaken(*last->battlePassConfig);
    if (needReset && last && board && last->gamblingConfig) {
        const auto chests = board->Untaken(*last->gamblingConfig);
        earned.insert(earned.end(), chests.begin(), chests.end());
    }
    if (pass) pass->Activate(needReset);
    if (board) board->Activate(needReset, !last);
    // After the reset: tokens and points that it brings are for the next season.
    PayAtTheEnd(active, {.sign = "🎖️", .text = "{season.over}"}, earned, CurrencyAddContext("battlepass_rewards"));
    chainOfferNeedReset = needReset;
    ResetEndedChainOffer();
}

// The chains of the cities are only there while the player is in one of them.
void SkinableEventService::ResetEndedChainOffer() {
    auto* chains = ChainOfOffersController::Current();
    const auto* container = CurrentConfig() ? CurrentConfig()->chainOfferConfig.Get() : nullptr;
    // The need stays noted until the chains, the theme's container and its scope are all there.
    // Each loaded game mode tries again, and the first success clears the flag, so the chains are
    // reset once.
    if (!chainOfferNeedReset || !chains || !container || !chains->GetChainOfferScope(container->Name())) return;
    chainOfferNeedReset = false;
    for (const auto& config : container->configs) chains->Reset(*config);
}

void SkinableEventService::DressCity() {
    // Ends the subscriptions of the last dressing, which destroy what it put up. So the city can
    // be dressed again at will, and stays bare if the check below fails.
    dressed.Renew();
    const ICenter* city = ICenter::Current();
    const SkinableEventConfig* season = CurrentConfig();
    if (!season || !city || city->EventId() || !city->CenterObject()) return;
    const auto put = [this](const Handle<Template>& thing, SceneObject& parent, Vector3 place) {
        const Handle<SceneObject> made = &thing->Instantiate(&parent);
        made->SetLocalPosition(made->LocalPosition() + place);
        dressed.Add(Subscription([made] {
            // The object may be gone before its subscription ends.
            if (made) Destroy(made.Get());
        }));
    };
    for (const auto& thing : season->inCity) put(thing, *city->CenterObject(), {});
    // The turn goes on from building to building: of three things, the first building gets 0 and
    // 1, the next 2 and 0. Modules without a building model use up no turn.
    size_t next = 0;
    for (const ModuleController* module : city->Modules()) {
        const auto* building = module->InScene() ? module->InScene()->Owner().Get<BuildingModel>() : nullptr;
        for (const float side : {-0.5f, 0.5f}) {
            if (!building || season->atBuildings.empty()) break;
            // A building 4 wide and 6 deep gets its things at x = -2.8 and 2.8 and z = -3.8, which
            // is 0.8 beyond its edges.
            put(season->atBuildings[next++ % season->atBuildings.size()], building->Owner(),
                {side * (building->size.x + 1.6f), 0, -building->size.z / 2 - 0.8f});
        }
    }
}

EventParameters SeasonParameters(std::initializer_list<std::string_view> names) {
    const auto* pass = BattlePassService::Get();
    const auto* board = EventGamblingService::Get();
    EventParameters parameters{{"eid", NameOf(ISeason::Current())}};
    for (std::string_view name : names) {
        if (name == "bp_level") {
            // A value whose service isn't there is left out, and not sent as 0.
            if (pass && pass->IsAvailable()) parameters.Add(name, pass->Model().Get()->CurrentLevel().Get()->Index);
        } else if (board) {
            parameters.Add(name, name == "chest_index"  ? board->Status().chestIndex
                                 : name == "spin_index" ? board->Status().spinIndex
                                                        : board->Status().resetIndex);
        }
    }
    return parameters;
}

void RegisterSeasons(Types& types) {
    types.Add<SkinableEventConfig>();
    types.Add<SkinableEventSettings>(35019);
    types.Add<SkinableEventStatus>(35020);
    types.Add<SkinableEventService>(35018);
    RegisterBattlePass(types);
    RegisterGambling(types);
    RegisterSeasonQuests(types);
    RegisterSeasonSkins(types);
    RegisterSeasonOffers(types);
    RegisterSeasonAutopilot(types);
}

}  // namespace dawn
