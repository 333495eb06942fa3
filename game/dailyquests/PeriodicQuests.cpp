/*
 * Draws quests for a period, pays what was earned when it ends, and begins the next. Two sources,
 * common and special, hold the active quests and share one saved status with the coins and opened
 * boxes. Activate takes up the saved quests through SetupQuests, then calls ResetQuests if a
 * period has passed since the last visit; later a timer ends the period. EndPeriod must pay before
 * it unloads and wipes, because payment reads the quests, coins and boxes that are cleared next.
 * The daily and weekly services supply the period, the status and the kind of box.
 */
#include "game/dailyquests/PeriodicQuests.h"

#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/random/Picks.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/saves/AllSavesController.h"
#include "framework/time/ServerTimeController.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/city/AbsenceNews.h"
#include "game/modes/GameMode.h"
#include "game/modules/Center.h"

namespace dawn {

// ---- what designers set ----

void PeriodicQuestsList::Describe(Fields& fields) {
    FIELD(maxActiveQuests, AtLeast(0));
    FIELDS(quests);
}
std::string PeriodicQuestsList::Mistake() const {
    for (const auto& quest : quests) {
        if (quest && quest->BelongsToCity())
            return quest->Name() + " belongs to a city, so it can't be asked for each day or week";
    }
    return "";
}
void PeriodicQuestsConfig::QuestsConfig::Describe(Fields& fields) {
    FIELDS(commonQuestsList, specialQuestsList, rewards);
}
void PeriodicQuestsConfig::QuestsEntry::Describe(Fields& fields) { FIELDS(eventType, questsConfig); }
void PeriodicQuestsConfig::Describe(Fields& fields) { FIELDS(defaultNonEventQuests, defaultEventQuests, overrides); }
void PeriodicQuestsSettings::Describe(Fields& fields) { FIELDS(dailyQuestsConfig, weeklyQuestsConfig); }

const PeriodicQuestsConfig::QuestsConfig& PeriodicQuestsConfig::For(SkinableEventType type) const {
    // The first override for the type wins, even one for None. Without one, None gets the
    // non-event default and other types share the event default.
    const auto own = std::ranges::find(overrides, type, &QuestsEntry::eventType);
    if (own != overrides.end()) return own->questsConfig;
    return type == SkinableEventType::None ? defaultNonEventQuests : defaultEventQuests;
}

// ---- what is saved ----

void PeriodicQuestsStatus::ResetRewards() {
    coins.Spend(coins.Amount(), CurrencySpendContext::Ignore());
    rewards.Clear();
}

bool PeriodicQuestsStatus::Get(Currency id, ICurrencyData*& data) {
    // For another currency the result is false and data stays as it was, so the caller must look
    // at the result first.
    if (id != CoinCurrency()) return false;
    data = &coins;
    return true;
}

void PeriodicQuestsStatus::Save(SaveStream& s) {
    QuestsStatus::Save(s);
    coins.Save(s);
    s.Map<uint8_t>(rewards);
}

// From before 0.30.0: three numbers in a list, and two dates.
void EverQuestStatusComponent::Save(SaveStream& s) {
    if (s.Since(3000)) return;
    // The values are read into locals and dropped. Reading them moves the stream past them, so
    // that what follows in an old save is still found.
    std::vector<int32_t> values;
    DateTime dates[2];
    s.List(values);
    s(dates[0], dates[1]);
}

// ---- when the player was last here ----

// The first save after loading changes nothing here: others compare with this moment at that time.
Task<bool> PeriodicQuestsOfflineController::Initialize(CancellationToken) {
    status->everLoaded = true;
    Message::Receive<BeforeSaveMessage>().Skip(1).Subscribe(saving, [this] { UpdateLastSeen(); });
    return Task<bool>::From(true);
}

void PeriodicQuestsOfflineController::Disable() {
    // Ends the subscription to saves before the moment is noted for the last time.
    saving.Renew();
    UpdateLastSeen();
}

// ---- the quests of one list ----

Quests PeriodicQuestSource::MakeAll() {
    if (!list) return {};
    Quests all;
    for (const auto& info : list->quests) {
        if (info && !info->BelongsToCity())
            all.push_back(std::make_shared<Quest>(*info, 0, Quest::Owner{status, *this, claimer}));
    }
    return all;
}

void PeriodicQuestSource::Load(const PeriodicQuestsList* from) {
    list = from;
    Quests drawn = MakeAll();
    // A quest counts as drawn before if the status holds a value for its ID. Begin appends to the
    // list, so a source must be new or unloaded when it is loaded, or the same quests would be in
    // it twice.
    std::erase_if(drawn, [this](const auto& quest) { return !status.GetValue(quest->ID); });
    Begin(drawn);
}

void PeriodicQuestSource::Draw(const Quests& others, TimeSpan timeLeft) {
    // Makes repeated calls harmless: a source that has quests keeps them until it is unloaded.
    if (!quests.empty()) return;
    Quests all = MakeAll();
    std::erase_if(all, [timeLeft](const auto& quest) { return !quest->Info().IsPossibleWithin(timeLeft); });
    for (const auto& other : others)
        std::erase_if(all, [&](const auto& quest) { return quest->Info().UiEntry() == other->Info().UiEntry(); });
    // The check also covers a source without a list: MakeAll then returns nothing, and the null
    // list is not read.
    if (!all.empty()) Begin(ChooseRandomElements(all, list->maxActiveQuests));
}

void PeriodicQuestSource::Begin(const Quests& chosen) {
    for (const auto& quest : chosen) {
        quests.push_back(quest);
        quest->Resume();
    }
}

void PeriodicQuestSource::Unload() {
    // The list is emptied before the quests are deactivated. The status is not touched, so after a
    // plain Disable the next Load finds the same quests again.
    for (const auto& quest : std::exchange(quests, {})) quest->Deactivate();
}

int PeriodicQuestSource::Count(QuestState state) const {
    return static_cast<int>(
        std::ranges::count_if(quests, [state](const auto& quest) { return quest->State() == state; }));
}

// ---- the service ----

void PeriodicQuestsService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    const auto* settings = e.GetStaticComponent<PeriodicQuestsSettings>();
    // Without settings the config is null. Initialize then registers the service and its currency
    // but makes no sources, so code that can run in that state checks common first.
    config = settings ? ConfigOf(*settings) : nullptr;
    status = &StatusOf(e);
    offline = &e.GetOrCreateController<PeriodicQuestsOfflineController>();
}

Task<bool> PeriodicQuestsService::Initialize(CancellationToken) {
    RegisterService(active);
    CurrencyProvider::Get().Register(active, *status);
    if (!config) return Task<bool>::From(true);
    Frame::Get().Next(active, [this] { Activate(); });
    Message::Receive<LoadGameModeMessage>().Subscribe(active, [this] { Draw(); });
    return Task<bool>::From(true);
}

void PeriodicQuestsService::Activate() {
    common = std::make_unique<PeriodicQuestSource>(*status, ParentId(), *this);
    special = std::make_unique<PeriodicQuestSource>(*status, ParentId(), *this);
    SetupQuests();
    // The old quests are set up before this check, so that ResetQuests can pay for them. Last seen
    // on Sunday at 23:00 and back on Monday at 8:00, the player gets both a new day and a new
    // week. A default moment brings no reset.
    const DateTime seen = offline->LastSeen();
    // A clock that goes back brings no new ones.
    if (seen != DateTime() && PeriodOf(seen) < PeriodOf(ServerTimeController::Now())) ResetQuests();
    status->coins.Amount().Subscribe(active, [this] { CountUnclaimed(); });
}

void PeriodicQuestsService::SetupQuests() {
    const PeriodicQuestsConfig::QuestsConfig& now = config->Current();
    // Saved quests are taken up before Draw, which then fills only a source that has none.
    common->Load(now.commonQuestsList.Get());
    special->Load(now.specialQuestsList.Get());
    Draw();
    waiting.Renew();
    // Before the clock is read again: the timer may fire a moment after midnight, and never before.
    const TimeSpan left = GetResetTime();
    // If 10 s were left and the clock is read 1 ms later, the timer is due 1 ms into the new
    // period, so GetResetTime then measures to the following end and not to this one.
    timer = TimeSystem::Get().AddTimer(waiting, ServerTimeController::Now() + left, [this] {
        EndPeriod();
        Frame::Get().Next(waiting, [this] { SetupQuests(); });  // a season may end at the same moment
    });
    rewards.clear();
    if (const auto* boxes = now.rewards.Get()) {
        for (const PeriodicQuestsReward& reward : boxes->rewards) {
            // The size before the push is the number of the box: 0, 1, 2 and so on. The status
            // keeps opened boxes under it, so another order in the config would move the marks to
            // other boxes.
            rewards.push_back(CreateRewardModel(reward, static_cast<int>(rewards.size())));
            rewards.back()->OnClaim().Subscribe(waiting, [this] { CountUnclaimed(); });
        }
    }
    CountUnclaimed();
    changed.Emit();
}

// What the player can do shows in his city, so quests that are due elsewhere are drawn when he is back.
void PeriodicQuestsService::Draw() {
    if (!common || !ICenter::Current()) return;
    // The order matters: the common list avoids what the special one already asks for, then the
    // special list avoids what was just drawn here.
    common->Draw(special->ActiveQuests(), GetResetTime());
    special->Draw(common->ActiveQuests(), GetResetTime());
}

void PeriodicQuestsService::ResetQuests() {
    EndPeriod();
    SetupQuests();
}

void PeriodicQuestsService::EndPeriod() {
    PayWhatWasEarned();
    common->Unload();
    special->Unload();
    status->ResetRewards();
    status->Wipe();
}

// Nobody loses what he has done because the clock struck twelve.
void PeriodicQuestsService::PayWhatWasEarned() {
    dawn::Rewards paid;  // but for the coins, which open boxes
    const auto pay = [&](Quest& quest) {
        if (quest.State() != QuestState::AwaitingForClaim) return;
        // Quests that pay the coins of the period are claimed at once, so that the coins count
        // when the boxes are opened below. With 80 coins, a waiting quest worth 20 still opens a
        // box that needs 100.
        if (quest.Info().reward.HasCurrency(QuestCurrency())) return quest.Claim();
        paid.push_back(quest.CreateReward());
        status->Complete(quest.ID);
        paid.back()->Claim();
    };
    for (const auto& quest : All()) pay(*quest);
    // A season that ended overnight has taken its list along.
    for (const QuestID id : std::vector(status->AwaitingClaim())) {
        // Looked up among all assets, since the current lists may no longer name it. The loop
        // walks a copy of the IDs because paying completes quests in the same status.
        const auto* info = Assets::Get().Find<QuestInfo>(id.id);
        if (!info || info->BelongsToCity()) continue;
        // The special source serves only as the parent here; the quest does not join its list.
        const auto quest = std::make_shared<Quest>(*info, id.index, Quest::Owner{*status, *special, *this});
        quest->Resume();
        pay(*quest);
    }
    // Runs after both loops, when the coins are in. All boxes of one service give the same
    // context, so the first can speak for them.
    PayAtTheEnd(active, {.sign = "📋", .text = "{daily.kept}"}, TakeOpenBoxes(rewards),
                rewards.empty() ? CurrencyAddContext() : rewards.front()->GetCurrencyAddContext(), std::move(paid));
}

void PeriodicQuestsService::Claim(Quest& quest, SceneObject* sender) {
    // Holds the quest until the end, even if completing it or paying lets go of the last other
    // reference.
    const auto keep = quest.shared_from_this();
    const std::shared_ptr<IReward> reward = quest.CreateReward();
    status->Complete(quest.ID);
    reward->Claim();
    reward->OnAfterClaimed(sender);
}

Quests PeriodicQuestsService::All() const {
    if (!common) return {};
    Quests all = SpecialQuests();
    all.insert(all.end(), CurrentQuests().begin(), CurrentQuests().end());
    return all;
}

void PeriodicQuestsService::CountUnclaimed() {
    const int now = static_cast<int>(std::ranges::count_if(rewards, [](const auto& box) { return box->CanClaim(); }));
    // Coins and claims both lead here, often without a change in the count, and then no message is
    // sent.
    if (now == unclaimedRewards) return;
    unclaimedRewards = now;
    Message::Publish(QuestIndicatorMessage{});
}

void PeriodicQuestsService::Disable() {
    // Subscriptions and the timer end first, so that unloading can't set off a recount or a new
    // draw.
    active.Renew();
    waiting.Renew();
    timer = nullptr;
    if (common) common->Unload();
    if (special) special->Unload();
}

// ---- both of them ----

namespace {

struct DailyQuestsRewardsModel : PeriodicQuestsRewardsModel {
    using PeriodicQuestsRewardsModel::PeriodicQuestsRewardsModel;
    CurrencyAddContext GetCurrencyAddContext() const override { return CurrencyAddContext("daily_quest_rewards"); }
    void SendAnalytics() const override {
        Message::Publish(AnalyticsEvent("daily_quest_rewards", {{"box_id", index}}));
    }
};
struct WeeklyQuestsRewardsModel : PeriodicQuestsRewardsModel {
    using PeriodicQuestsRewardsModel::PeriodicQuestsRewardsModel;
    CurrencyAddContext GetCurrencyAddContext() const override { return CurrencyAddContext("weekly_quest_rewards"); }
    void SendAnalytics() const override {
        Message::Publish(AnalyticsEvent("weekly_quest_rewards", {{"box_id", index}}));
    }
};

}  // namespace

TimeSpan DailyQuestsService::GetResetTime() const {
    return ServicesRegistry::Get<ServerTimeController>()->TimeTillMidnight();
}
TimeSpan WeeklyQuestsService::GetResetTime() const {
    const DateTime now = ServerTimeController::Now();
    // On Wednesday at 15:00 the period began on Monday at 0:00, so 4 days and 9 hours are left.
    return PeriodOf(now) + TimeSpan::FromDays(7) - now;
}

std::shared_ptr<PeriodicQuestsRewardsModel> DailyQuestsService::CreateRewardModel(const PeriodicQuestsReward& reward,
                                                                                  int index) const {
    return std::make_shared<DailyQuestsRewardsModel>(reward, *status, QuestCurrency(), index);
}
std::shared_ptr<PeriodicQuestsRewardsModel> WeeklyQuestsService::CreateRewardModel(const PeriodicQuestsReward& reward,
                                                                                   int index) const {
    return std::make_shared<WeeklyQuestsRewardsModel>(reward, *status, QuestCurrency(), index);
}

std::vector<PeriodicQuestsService*> AllPeriodicQuests() {
    std::vector<PeriodicQuestsService*> all{ServicesRegistry::Get<DailyQuestsService>(),
                                            ServicesRegistry::Get<WeeklyQuestsService>()};
    // A service that is not registered comes back as null and is dropped here, so callers need no
    // check.
    std::erase(all, nullptr);
    return all;
}

void RegisterQuestsAboutQuests(Types& types);

void RegisterDailyQuests(Types& types) {
    RegisterQuestsAboutQuests(types);
    types.Add<PeriodicQuestsList>();
    types.Add<PeriodicQuestsRewardsConfig>();
    types.Add<PeriodicQuestsConfig>();
    types.Add<PeriodicQuestsSettings>(35013);
    types.Add<DailyQuestsStatus>(35014);
    types.Add<WeeklyQuestsStatus>(35027);
    types.Add<DailyQuestsService>(35012);
    types.Add<WeeklyQuestsService>(35026);
    types.Add<PeriodicQuestsOfflineController>(35028);
    types.Add<EverQuest>(30014);
    types.Add<EverQuestStatusComponent>(30015);
}

}  // namespace dawn
