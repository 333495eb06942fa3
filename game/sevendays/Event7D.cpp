/*
 * Takes an event of several days from None through Running to Finished and pays what is left at
 * its end. SetEntity ties the saved status to the configuration and builds quests, milestones and
 * packs, so it comes before all else. Initialize then makes the service known, and the load step
 * calls Update, which begins, continues or stops the event by its status. What is tied to active,
 * such as timers and subscriptions, ends with Disable.
 */
#include "game/sevendays/Event7D.h"

#include "engine/reactive/Combine.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeSystem.h"
#include "game/city/AbsenceNews.h"
#include "game/modules/Center.h"
#include "game/quests/StoryTutorials.h"
#include "game/sevendays/OpenGameQuests.h"

namespace dawn {

void Event7DConfig::Describe(Fields& fields) {
    // At least one list is needed for more than content: GetEventDayIndex clamps to the number of
    // lists less one, and an upper limit of -1 would be undefined behaviour.
    FIELD(questLists, AtLeast(1));
    FIELD(eventDurationInDays, AtLeast(1));
    FIELD(rewardsConfig, Required());
    FIELD(packsConfig, AtLeast(1));
}

void Event7DStatus::Save(SaveStream& s) {
    quests.Save(s);
    milestones.Save(s);
    packs.Save(s);
    s(status, startDate, endDate, lastShowDate, lastDayOpenGameDate);
    // Update acts on None and Running alone, so a number such as 5 would leave the event stuck
    // without a sign. It throws instead.
    if (status < TypeStatus::None || status > TypeStatus::Finished)
        throw SerializationError("no status of the first seven days");
}

static DateTime Today() { return ServerTimeController::Now().Date(); }

// ---- what screens ask ----

int Event7DService::GetEventDayIndex() const {
    // With three lists and a start on the 6th, the 8th gives 2, and so does the 12th. A date
    // before the start gives 0.
    return std::clamp((Today() - status->startDate).Days(), 0, GetRewardDaysCount() - 1);
}
TimeSpan Event7DService::GetTimeLeft() const { return status->endDate - ServerTimeController::Now(); }
bool Event7DService::IsShowToday() const { return status->lastShowDate >= Today(); }
void Event7DService::SetShow() { status->lastShowDate = Today(); }

bool Event7DService::HasSomethingToTake() const {
    const int today = GetEventDayIndex();
    return quests->GetAwaitingForTheClaim(today) > 0 || packs->GetFreePackCount(today) > 0 ||
           milestones->UnclaimedRewards() > 0;
}
Stream<Unit> Event7DService::OnSomethingToTakeChanged() const {
    // An element only means that asking again is worthwhile, as it carries no value and the answer
    // may be the same as before.
    return Merge(Message::Receive<QuestIndicatorMessage>().AsUnit(), packs->OnPackPurchased().AsUnit(),
                 milestones->UnclaimedRewards().Changes().AsUnit());
}

// ---- its course ----

StackState Event7DService::UpdateEvent7dState() {
    // The service is looked up when the step runs. Without a configuration it was never
    // registered, and the step does nothing.
    return [] {
        if (auto* service = Get()) service->Update();
    };
}

// An event not yet begun starts at once or waits for the tutorial. A running one must load its
// quests before CheckEndEvent can ask whether they are completed.
void Event7DService::Update() {
    const TypeStatus found = EventStatus();
    if (found == TypeStatus::None) {
        if (IsEarlyTutorialDone()) Run();
        else
            ServicesRegistry::Get<Tutorial>()->OnScenarioCompleted(Tutorials::C2_FtueEvent).Subscribe(active, [this] {
                Run();
            });
    } else if (found == TypeStatus::Running) {
        LoadQuests();
        if (CheckEndEvent()) Stop();
    }
    // This stands outside the branches, so the daily login is also told before the event begins
    // and after it is over.
    GreetOncePerDay();
}

// Whether the player is far enough: in the second city, where that has a scenario for it; always from the third on.
bool Event7DService::IsEarlyTutorialDone() const {
    constexpr AuxiliaryTutorialType type = Tutorials::C2_FtueEvent;
    // The farthest city counts, not the one being visited. Without a city the index is 0, and only
    // the completed tutorial can start the event.
    const ICenter* city = ICenter::Current() ? &ICenter::Current()->Farthest() : nullptr;
    const int index = city ? city->Index() : 0;
    // Indices start at 0, so 2 is the third city. An index of 1 implies that there is a city, so
    // the pointer isn't null in the last condition.
    return index >= 2 || ServicesRegistry::Get<Tutorial>()->IsCompleted(type) ||
           (index == 1 && !HasScenario(city->CenterEntity(), type));
}

void Event7DService::Run() {
    // The start may be asked for more than once, and a second one would move the dates of a
    // running event.
    if (IsEventRunning()) return;
    LoadQuests();
    status->startDate = Today();
    // The end is a midnight and no longer belongs to the event: 15 days from 6 January end as 21
    // January begins.
    status->endDate = Today() + TimeSpan(config->eventDurationInDays, 0, 0, 0);
    // The status comes last, so whoever watches it finds quests and dates ready.
    status->status = TypeStatus::Running;
}

void Event7DService::LoadQuests() {
    quests->Load();
    milestones->Load();
}

bool Event7DService::CheckEndEvent() const {
    // The event ends early once all quests are completed, but not while a milestone reward is
    // unclaimed, so the player can still take it himself.
    return Today() >= status->endDate || (quests->IsAllCompleted() && milestones->UnclaimedRewards() == 0);
}

// The order matters: quest rewards are taken first, likes among them are credited, and only then
// are the open boxes collected, including those these likes have just opened. Unloading has to
// wait until both have been read.
void Event7DService::Stop() {
    std::vector<RewardInfo> earned = quests->TakeAll();
    // Likes open boxes, and are of no use after that.
    std::erase_if(earned, [this](const RewardInfo& reward) {
        const bool isLike = reward.HasCurrency(milestones->QuestCurrency());
        // Likes are claimed here and leave the list, so they are not paid a second time with the
        // rest.
        if (isLike) reward.CreateReward()->Claim(CurrencyAddContext("weekly_quest_rewards"));
        return isLike;
    });
    const std::vector<RewardInfo> boxes = TakeOpenBoxes(milestones->Rewards());
    earned.insert(earned.end(), boxes.begin(), boxes.end());
    PayAtTheEnd(active, {.sign = "📅", .text = "{event7D.over}"}, earned, CurrencyAddContext("weekly_quest_rewards"));
    quests->Unload();
    milestones->Unload();
    status->status = TypeStatus::Finished;
}

void Event7DService::Reset() {
    // A running event pays out first, since the wiping below would lose what was earned.
    if (IsEventRunning()) Stop();
    status->quests.Wipe();
    status->milestones.Reset();
    status->packs.purchasedCount.Clear();
    status->status = TypeStatus::None;
}

void Event7DService::GreetOncePerDay() {
    // The timer is set before the early return, so a player who stays past midnight is greeted
    // again even if today's greeting is done.
    TimeSystem::Get().AddTimer(active, Today() + TimeSpan::FromDays(1), [this] { GreetOncePerDay(); });
    if (status->lastDayOpenGameDate >= Today()) return;
    // The day is noted before the message goes out, so a receiver that leads back here causes no
    // second greeting.
    status->lastDayOpenGameDate = Today();
    Message::Publish(DailyLoginEvent{});
}

// ---- the account's feature ----

void Event7DService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<Event7DStatus>();
    const auto* settings = e.GetStaticComponent<Event7DSettings>();
    // Without settings config stays null and nothing is built, which is why Initialize and Disable
    // check for it.
    if (!settings) return;
    config = settings->config.Get();
    for (DateTime* day : {&status->startDate, &status->lastShowDate, &status->lastDayOpenGameDate}) {
        LimitPast(*day);
        *day = day->Date();
    }
    // A saved end can't lie further off than a full event from today: on 6 January with 15 days,
    // 30 January becomes the 21st.
    status->endDate = std::min(status->endDate, Today() + TimeSpan(config->eventDurationInDays, 0, 0, 0));
    quests = std::make_unique<MultiRewardsQuestsAggregator>(config->questLists, status->quests);
    milestones = std::make_shared<MilestoneRewardsController>(*config->rewardsConfig, status->milestones);
    packs = std::make_unique<PackController>(status->packs, config->packsConfig);
    // Likes are credited through the milestones' own coins, so this must be in place before quests
    // or Stop pay any.
    CurrencyProvider::Get().Register(active, *milestones);
    TieSoldPacks();
}

Task<bool> Event7DService::Initialize(CancellationToken) {
    if (config) ServicesRegistry::Register(active, *this);
    return Task<bool>::From(true);
}

void Event7DService::Disable() {
    if (quests) quests->Unload();
    active.Renew();
}

// Whoever paid gets his pack, also when the game was closed before the store answered.
void Event7DService::TieSoldPacks() {
    // Hands over one pack when its payment is confirmed. It holds references, so the
    // PackController and the configuration must outlive it.
    struct Sale : ITryBuy {
        Sale(PackController& packs, const PackConfig& pack) : packs(packs), pack(pack) {}
        bool TryBuy() override {
            packs.ProcessPurchase(pack);
            return true;
        }
        PackController& packs;
        const PackConfig& pack;
    };
    for (const auto& day : config->packsConfig) {
        for (const auto& pack : day->packs) {
            // The cast gives null for packs that aren't sold for money, and those need no sale.
            const auto* price = dynamic_cast<const InAppPrice*>(pack->price.get());
            if (price) price->purchaseConfig->offerInstance = sales.emplace_back(std::make_shared<Sale>(*packs, *pack));
        }
    }
}

void RegisterSevenDays(Types& types) {
    types.Add<MultiRewardsQuestList>();
    types.Add<Event7DConfig>();
    types.Add<Event7DSettings>(45509);
    types.Add<Event7DStatus>(45510);
    types.Add<Event7DService>(45511);
    RegisterOpenGameQuests(types);
    RegisterSevenDaysAutopilot(types);
}

}  // namespace dawn
