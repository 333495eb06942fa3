/*
 * Keeps the raids on the map, the player's tier and the link to clans. Raids live in two lists
 * that have to match, the saved data in the status and the running instances, and RollRaid and
 * Remove change both. Activate builds the instances from the save once a suitable city is loaded.
 * From then on a reset timer, claimed raids and tier upgrades clear and refill the map. The raids
 * call back on their start, end and claim, and the mechanic passes this on as messages, reports
 * and notifications. Tier rewards wait while a tier panel is open.
 */
#include "game/raids/RaidMechanic.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "framework/core/MessageService.h"
#include "framework/entities/EntityRx.h"
#include "framework/localization/Tokens.h"
#include "framework/saves/AllSavesController.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameInstance.h"
#include "framework/time/SavedMoments.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/city/AbsenceNews.h"
#include "game/city/CenterController.h"
#include "game/clans/ClanSupport.h"
#include "game/raids/RaidTutorials.h"
#include "game/rewards/Reward.h"

namespace dawn {

// True for an empty list as well, in which case RollRaid has nothing to draw from.
bool RaidMechanicStatus::AllCompleted() const { return std::ranges::all_of(templateStatus, std::identity()); }
void RaidMechanicStatus::Save(SaveStream& s) {
    s(tierIndex, raidsCompletedOnTier, resetTime);
    s.ObjectList(raids);
    s(templateStatus);
}

void RaidMechanic::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<RaidMechanicSettings>();
    status = &e.GetOrAddComponent<RaidMechanicStatus>();
    ServicesRegistry::Register<RaidMechanic>(UntilDisabled(e), *this);
    ServicesRegistry::Register<IRaidsForClans>(UntilDisabled(e), *this);
    Message::Receive<CenterLoadedMessage>().Subscribe(
        UntilDisabled(e), [this](const CenterLoadedMessage& loaded) { OnCityLoaded(*loaded.center); });
    // Tiers that are still unpaid are not part of the saved status. Claiming them just before a
    // save keeps their rewards from being lost.
    Message::Receive<BeforeSaveMessage>().Subscribe(UntilDisabled(e), [this] { ClaimTiers(); });
}

// Renewing the mechanic's own lifetime does not reach the raids, as each has one of its own.
void RaidMechanic::Disable() {
    life.Renew();
    for (const auto& raid : raids) raid->Disable();
}

// ---- beginning ----

void RaidMechanic::OnCityLoaded(const ICenter& city) {
    if (isActive || city.EventId() || city.Number() < settings->availableInCity) return;
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const bool isWelcomed = tutorial && tutorial->IsCompleted(Tutorials::C3_RaidWelcome);
    // In the very city where raids begin, the welcome tutorial must be completed first. In any
    // later city this is no longer asked.
    if (city.Number() > settings->availableInCity || isWelcomed) Activate(false);
}

void RaidMechanic::Activate(bool firstTime) {
    if (isActive) return;
    // Done before the instances are built, so that expired raids take up no room on the map.
    std::erase_if(status->raids, [](const auto& data) { return data->status == RaidStatus::Expired; });
    for (const auto& data : status->raids) raids.push_back(std::make_shared<RaidInstance>(*this, data));
    isActive = true;
    // Goes over a copy, because OnLoaded can finish a raid on the spot and publish its end, and a
    // listener might change the list.
    const auto loaded = raids;
    for (auto raid = loaded.rbegin(); raid != loaded.rend(); ++raid) (*raid)->OnLoaded();

    tier = &settings->GetTier(status->tierIndex);
    // Keeps the saved marks and adds empty ones if the tier has more templates than the save knew.
    status->templateStatus.resize(tier->templates.size());
    tierInfo = std::make_unique<RaidsTierInfo>();
    tierInfo->currentTierIndex = status->tierIndex;
    tierInfo->completed = status->raidsCompletedOnTier;
    tierInfo->total = tier->raidsForUp;
    // Indices start at 0, so with five tiers the one with index 4 is final.
    tierInfo->isFinal = status->tierIndex + 1 >= static_cast<int>(settings->tiers.size());

    Message::Receive<WelcomeBackMessage>().Subscribe(
        life, [this](const WelcomeBackMessage& message) { TellNews(message.news); });
    Message::Receive<CenterOpenedMessage>().Subscribe(life, [this] { CallHome(); });
    LimitDue(status->resetTime, TimeSpan::FromHours(settings->rollSackHours));
    // If the reset came due while the player was away, it happens now, and OnResetTimer sets up
    // the next timer itself.
    if (TimeSystem::Get().DateTimeNow() >= status->resetTime) OnResetTimer();
    else refreshTimer = TimeSystem::Get().AddTimer(life, status->resetTime, [this] { OnResetTimer(); });
    RollRaids();
    // Tiers are counted from 1 in the message, from 0 in the status.
    if (firstTime) Message::Publish(RaidTierUpgradeMessage(status->tierIndex + 1));
}

// ---- which raids there are ----

void RaidMechanic::OnResetTimer() {
    // Raids that were not started make room first, then all templates may be drawn again and the
    // map is refilled. Raids under way, or waiting to be claimed, stay through the reset.
    PurgeExpiredRaids();
    status->resetTime = TimeSystem::Get().DateTimeNow() + TimeSpan::FromHours(settings->rollSackHours);
    status->templateStatus.assign(tier->templates.size(), false);
    RollRaids();
    if (refreshTimer.Get()) refreshTimer->get()->Cancel();
    refreshTimer = TimeSystem::Get().AddTimer(life, status->resetTime, [this] { OnResetTimer(); });
}

void RaidMechanic::PurgeExpiredRaids() {
    // A copy, because Remove shortens the list during the loop. It also holds each raid until its
    // message has been published.
    for (const auto& raid : std::vector(raids.rbegin(), raids.rend())) {
        if (raid->Status() != RaidStatus::Available) continue;
        raid->Expire();
        Remove(*raid);
        Message::Publish(RaidStatusMessage{raid});
    }
}
// Takes the raid out of the saved data and out of the running instances. Both are compared by
// address, so equal contents do not matter.
void RaidMechanic::Remove(const RaidInstance& raid) {
    std::erase_if(status->raids, [&](const auto& data) { return data.get() == &raid.Data(); });
    std::erase_if(raids, [&](const auto& each) { return each.get() == &raid; });
}

void RaidMechanic::RollRaids() {
    // The number of free places is taken once, before the loop. If the templates run out earlier,
    // the remaining calls of RollRaid return without effect.
    for (int free = settings->maxMapRaids - static_cast<int>(raids.size()); free > 0; --free) RollRaid();
}

void RaidMechanic::RollRaid() {
    // At least one template must still be undrawn, or there would be no candidates to choose from
    // below.
    if (!isActive || static_cast<int>(raids.size()) >= settings->maxMapRaids || status->AllCompleted()) return;
    std::vector<int> candidates;
    int maxPriority = INT_MIN;
    for (size_t i = 0; i < tier->templates.size(); ++i) {
        if (status->templateStatus[i]) continue;
        const int priority = tier->templates[i]->priority;
        // Collects the undrawn templates with the highest priority. For priorities 1, 3, 3, 2 the
        // first is dropped when the second comes, the third joins it and the fourth is ignored,
        // which leaves indices 1 and 2 to chance.
        if (priority > maxPriority) candidates.clear();
        if (priority >= maxPriority) candidates.push_back(static_cast<int>(i));
        maxPriority = std::max(maxPriority, priority);
    }
    const int chosen = RandomElement(candidates);
    const auto raid = std::make_shared<RaidInstance>(*this, CreateData(chosen));
    raid->OnCreated();
    // Marked when the raid appears, not when it is won, so a template does not return before the
    // next reset or tier upgrade.
    status->templateStatus[static_cast<size_t>(chosen)] = true;
    raids.push_back(raid);
    Message::Publish(RaidStatusMessage{raid});
}

std::shared_ptr<RaidInstanceData> RaidMechanic::CreateData(int templateIndex) {
    const RaidTemplate& config = *tier->templates[static_cast<size_t>(templateIndex)];
    auto data = std::make_shared<RaidInstanceData>();
    data->tierIndex = status->tierIndex;
    data->templateIndex = templateIndex;
    std::vector<int> freePlaces;
    // A place is free if no current raid has it, whatever state that raid is in. When all are
    // taken, the raid gets -1.
    for (int place = 0; place < settings->totalMapRaids; ++place) {
        if (std::ranges::none_of(raids, [place](const auto& raid) { return raid->Data().mapRaidIndex == place; }))
            freePlaces.push_back(place);
    }
    data->mapRaidIndex = freePlaces.empty() ? -1 : RandomElement(freePlaces);
    data->view = config.view;
    // The enemy has to be complete before RollRaid constructs the instance, which works out the
    // oil reward from its power.
    FillEnemyArmy(config, *data->enemyArmy);
    // Adds the saved half of the raid. RollRaid adds the running one.
    status->raids.push_back(data);
    return data;
}

// Divides the configured power among the drawn kinds by random weights. With a power of 1000 and
// weights of 0.6 and 0.2, the shares are 750 and 250. Units of 20 make 37 of the first kind, and
// units of 30 make 8 of the second. Fractions are cut off, but each kind gets at least one unit.
void RaidMechanic::FillEnemyArmy(const RaidTemplate& config, RaidEnemyArmy& army) const {
    const std::vector<TroopsType> types = config.DrawEnemyTypes();
    const auto power = static_cast<float>(config.enemyArmyPower->Get(config.difficulty).AsInt());
    std::vector<float> weights;
    float sum = 0;
    for (size_t i = 0; i < types.size(); ++i) sum += weights.emplace_back(std::max(Random::Engine().Float(), 0.001f));
    for (size_t i = 0; i < types.size(); ++i) {
        // The power of one unit at level 1. It is 0 for a kind without a configuration, and then a
        // single unit is set.
        const int each = RawPower(types[i], 1, 1);
        const float share = weights[i] / sum * power;
        army.SetAmount(types[i], std::max(1, each > 0 ? static_cast<int>(share / static_cast<float>(each)) : 1));
    }
}

// Heroes count as busy from the start of the raid until its claim, including the time when it has
// ended and waits. Those merely picked for an available raid are still free.
bool RaidMechanic::IsInRaid(const CharacterCard& card) const {
    return std::ranges::any_of(
        raids, [&](const auto& raid) { return raid->Status() != RaidStatus::Available && raid->HasHero(card.ID()); });
}
bool RaidMechanic::IsAnyRaidFinished() const {
    return std::ranges::any_of(raids, [](const auto& raid) {
        return raid->Status() == RaidStatus::Victory || raid->Status() == RaidStatus::Defeat;
    });
}

static std::vector<SpriteSource> PortraitsOf(const RaidInstance& raid) {
    std::vector<SpriteSource> portraits;
    for (int i = 0; i < RaidPlayerArmy::CARDS_REQUIRED; ++i) {
        if (const CharacterCard* hero = raid.GetHero(i)) portraits.push_back(hero->Config().portrait);
    }
    // With no hero to show, an emoji stands in, so the list has at least one entry.
    if (portraits.empty()) portraits.push_back({{.guid = "🏍️"}});
    return portraits;
}

// They wait on the map, with all that they have brought.
void RaidMechanic::TellNews(std::vector<AbsenceNews>& news) const {
    std::vector<const RaidInstance*> over;
    for (const auto& raid : raids) {
        // Asking uses up the news, so a raid told here is not announced again by CallHome.
        if (raid->IsNewsOfItsEnd()) over.push_back(raid.get());
    }
    if (over.empty()) return;
    const LocalizableText what{over.size() > 1 ? "{back.raidsWait}" : "{back.raidWaits}"};
    // One item covers all raids that are over. It shows the heroes of the first and gives the
    // number of raids.
    news.push_back(
        {.who = PortraitsOf(*over.front()), .what = what.Localize({Tokens::Amount(static_cast<int>(over.size()))})});
}

// ---- how they go ----

RaidInteractionAnalyticsMessage RaidMechanic::Report(const RaidInstance& raid) const {
    RaidInteractionAnalyticsMessage report;
    report.raidId = raid.Id();
    report.status = raid.Status();
    report.playerArmy = raid.PlayerPower();
    report.enemyArmy = raid.EnemyArmy().RealPower();
    report.duration = raid.Template().durationInMinutes;
    // Counts raids that have been started, including those that have ended and wait to be claimed.
    report.activeRaids = static_cast<int>(
        std::ranges::count_if(raids, [](const auto& each) { return each->Status() != RaidStatus::Available; }));
    report.raidLevel = status->tierIndex + 1;
    return report;
}

void RaidMechanic::OnRaidStarted(RaidInstance& raid) {
    Message::Publish(Report(raid));
    Message::Publish(RaidStatusMessage{raid.shared_from_this()});
}
// Listeners learn of the new status before the player is notified.
void RaidMechanic::OnRaidVictoryOrDefeat(RaidInstance& raid) {
    Message::Publish(RaidStatusMessage{raid.shared_from_this()});
    CallHome();
}

// Tells the player wherever he is, as not every city has a sign for it.
void RaidMechanic::CallHome() const {
    const auto* game = ServicesRegistry::Get<IGameInstance>();
    // Returns before any raid is asked, so the news stays untold until the player is in the game.
    if (!game || game->SessionState() != SessionState::InGame) return;
    const char* news = nullptr;
    for (const auto& raid : raids) {
        // All raids are asked, but a single notification is shown. One victory is enough for the
        // good news, even if others were defeats.
        if (!raid->IsNewsOfItsEnd()) continue;
        if (raid->Status() == RaidStatus::Victory) news = "{raids.cameBack}";
        else if (!news) news = "{raids.cameBackBeaten}";
    }
    if (news) ShowNotification(SpriteSource{{.guid = "🏍️"}}, LocalizableText{news}.Localize());
}

void RaidMechanic::OnRaidClaimed(RaidInstance& raid) {
    // Removed first, so that the report no longer counts it and its place is free for the next
    // raid. The caller holds a reference, which keeps the raid valid here.
    Remove(raid);
    RaidInteractionAnalyticsMessage report = Report(raid);
    // By now the raid's status is Claimed, so the report gets the real outcome from IsVictory.
    report.status = raid.IsVictory() ? RaidStatus::Victory : RaidStatus::Defeat;
    report.casualties = raid.PlayerArmy().LossesPower();
    Message::Publish(report);
    // Only victories count, and none do on the final tier. If five are needed, the first four
    // raise the counter and the fifth upgrades the tier.
    if (raid.IsVictory() && !tierInfo->isFinal) {
        if (++status->raidsCompletedOnTier < tier->raidsForUp) tierInfo->completed = tierInfo->completed + 1;
        else UpgradeTier();
    }
    Message::Publish(RaidStatusMessage{raid.shared_from_this()});
    // After an upgrade the map may be full already, and then this does nothing.
    RollRaid();
}

// A raid is reported when it starts and when it is claimed, which gives the start and the two
// finishes.
void RaidInteractionAnalyticsMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("raid_id", raidId);
    parameters.Add("status", status == RaidStatus::InProgress ? "start"
                             : status == RaidStatus::Victory  ? "finish_win"
                             : status == RaidStatus::Defeat   ? "finish_lose"
                                                              : "other");
    parameters.Add("player_army_all", playerArmy);
    parameters.Add("enemy_army_all", enemyArmy);
    parameters.Add("time", duration);
    parameters.Add("casualties", casualties);
    parameters.Add("raids_current_count", activeRaids);
    parameters.Add("raid_level", raidLevel);
}

// ---- tiers ----

bool RaidMechanic::TryUpgradeTier() {
    // There is no tier information before Activate, so this also refuses while raids are inactive.
    if (!tierInfo || tierInfo->isFinal) return false;
    UpgradeTier();
    return true;
}

void RaidMechanic::UpgradeTier() {
    // Notes the tier that was just completed, as its rewards are due, and then moves on to the
    // next one.
    unpaidTiers.push_back(status->tierIndex++);
    status->raidsCompletedOnTier = 0;
    tier = &settings->GetTier(status->tierIndex);
    status->templateStatus.assign(tier->templates.size(), false);
    tierInfo->isFinal = status->tierIndex + 1 >= static_cast<int>(settings->tiers.size());
    tierInfo->currentTierIndex = status->tierIndex;
    tierInfo->completed = 0;
    tierInfo->total = tier->raidsForUp;
    Message::Publish(RaidTierUpgradeMessage(status->tierIndex + 1));
    // While a tier panel is open, payment waits until the last one closes.
    if (tierPanels.empty()) PayTiers();
    // Raids of the old tier that were not started make room for those of the new one. Started
    // raids stay.
    PurgeExpiredRaids();
    RollRaids();
}

// The panel counts as open for as long as the given lifetime lasts. When that ends, the panel is
// taken off the list, and the last one to go triggers the payment. The handle covers the case that
// the mechanic is gone by then.
void RaidMechanic::ShowTiers(Lifetime& showing, SceneObject& panel) {
    tierPanels.emplace_back(&panel);
    showing.Add(Subscription([self = Handle(this), panel = Handle(&panel)] {
        if (!self) return;
        std::erase(self->tierPanels, panel);
        if (self->tierPanels.empty()) self->PayTiers();
    }));
}

// Emptying the list first keeps a tier from being paid twice. The rewards are claimed here, but
// their follow-up is left to PayTiers, because a save may come while a panel is still open.
void RaidMechanic::ClaimTiers() {
    for (const int index : std::exchange(unpaidTiers, {})) {
        for (const auto& reward : CreateRewards(settings->GetTier(index).rewards)) {
            reward->Claim();
            unseenRewards.push_back(reward);
        }
    }
}
void RaidMechanic::PayTiers() {
    // Claims what is still due, then runs the follow-up for all rewards not yet shown, including
    // those that an earlier save has claimed.
    ClaimTiers();
    SceneObject* sender = tierPanels.empty() ? nullptr : tierPanels.back().Get();
    for (const auto& reward : std::exchange(unseenRewards, {})) reward->OnAfterClaimed(sender);
}

// ---- troops ----

TroopsProduction* RaidMechanic::GetProduction(TroopsType type) const {
    const VirodaMode* cities = VirodaMode::Get();
    // Each kind of troops is produced in a city of its own, found by the kind's index plus one.
    // Without that city the result is null, and callers have to check for it.
    ICenterController* city = cities ? cities->GetCenter(RaidsExtensions::ToIndex(type) + 1) : nullptr;
    return city ? city->GetEntity().GetExistingController<TroopsProduction>() : nullptr;
}
int RaidMechanic::RawPower(TroopsType troopsType, int level, int units) const {
    const RaidTroopsConfig* config = settings->GetConfig(troopsType);
    // Levels start at 1, the settings at 0. An unknown kind has no power.
    return config ? units * config->GetSettings(level - 1).power : 0;
}
void RaidMechanic::AddTroops(TroopsType troopsType, int amount, SceneObject* sender) {
    const SingleCurrencyInstance troops(RaidsExtensions::ToCurrency(troopsType), amount);
    Data(troops.type)->Add(troops.amount);
    Message::Publish(RewardsClaimedMessage(sender, {ClaimedSkinOf(troops)}));
}

// ---- for clans ----

template <class Running>
static HelpTarget TargetOf(Running running) {
    // The timer must exist, which callers check by way of the state. The callback keeps its own
    // copy of the raid's pointer or the production's handle, so it does not depend on the
    // caller's.
    const auto timer = running->FinishTimer();
    return {HelpTarget::InProgress, timer->TimeLeft(),
            [running](int seconds) { running->FastForwardSeconds(seconds); }};
}

HelpTarget RaidMechanic::TroopsInProduction(int troops) const {
    // The number comes from outside, so it is looked up among the known kinds before it is used.
    // An unknown kind is reported as gone, while a production that cannot be reached gives the
    // default target.
    const auto known = std::ranges::find(AllTroopsTypes, static_cast<TroopsType>(troops));
    if (known == std::end(AllTroopsTypes)) return {HelpTarget::Gone};
    TroopsProduction* production = GetProduction(*known);
    if (!production) return {};
    return production->State() == TroopsProductionState::InProgress ? TargetOf(Handle(production))
                                                                    : HelpTarget{HelpTarget::Gone};
}
HelpTarget RaidMechanic::RaidInProgress(int mapRaidIndex) const {
    // As long as raids are not active, the raid cannot be looked up, so the answer is the default
    // target and not that it is gone.
    if (!isActive) return {};
    const auto raid =
        std::ranges::find_if(raids, [&](const auto& each) { return each->Data().mapRaidIndex == mapRaidIndex; });
    const bool isRunning = raid != raids.end() && (*raid)->Status() == RaidStatus::InProgress && (*raid)->FinishTimer();
    return isRunning ? TargetOf(*raid) : HelpTarget{HelpTarget::Gone};
}
bool RaidMechanic::IsTitle(const std::string& key) const {
    return settings && std::ranges::any_of(settings->views, [&](const auto& view) { return view->title.key == key; });
}

// Only for a production under way, as the finish timer is read without a check. The same holds for
// the raid below.
MySupportRequest SupportFor(const TroopsProduction& production) {
    return MySupportRequest::ForTroops(static_cast<int>(production.TroopsType()), production.Level(),
                                       production.TroopsInProduction(), production.FinishTimer()->TimeLeft());
}
MySupportRequest SupportFor(const RaidInstance& raid) {
    return MySupportRequest::ForRaid(raid.Data().mapRaidIndex, raid.Template().difficulty, raid.Template().rarity,
                                     raid.View().title, raid.FinishTimer()->TimeLeft());
}

// The army that is gathered meets nobody.
void RaidMechanic::GatherArmyForClan() {
    // Neither list of raids gets this one, so it is not saved and takes no place on the map.
    auto raid = std::make_shared<RaidInstance>(*this, std::make_shared<RaidInstanceData>());
    raid->OnCreated();
    UiManager::Get().ShowUiElement(UiElementInfo::Named("ClanRaidScreen"), raid, {.force = true});
}

Stream<TimeSpan> RaidMechanic::RaidClaimed() const {
    return Message::Receive<RaidStatusMessage>()
        .Where([](const RaidStatusMessage& message) { return message.raidInstance->Status() == RaidStatus::Claimed; })
        .Select([](const RaidStatusMessage& message) { return message.raidInstance->Duration(); });
}
Stream<IRaidsForClans::Troops> RaidMechanic::TroopsReceived() const {
    return Message::Receive<TroopsProductionActionMessage>()
        .Where([](const TroopsProductionActionMessage& message) {
            return message.type == TroopsProductionActionMessage::ActionType::Received;
        })
        .Select([](const TroopsProductionActionMessage& message) {
            return Troops{static_cast<int>(message.troops), message.amount};
        });
}

}  // namespace dawn
