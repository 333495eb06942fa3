/*
 * Carries one raid from the gathering of the army to the claim. Heroes and troops set the powers
 * of both armies, GetPrediction turns these into an outcome, and CalculateResults applies the same
 * outcome when the timer runs out. The state that must survive a save lives in the shared
 * RaidInstanceData, while timers and subscriptions hang on the lifetime. OnCreated or OnLoaded has
 * to follow construction, since they begin to watch the heroes and resume the timer. The mechanic
 * is told of the start, the end and the claim after the raid's own state has changed.
 */
#include "game/raids/RaidInstance.h"

#include <algorithm>
#include <cmath>

#include "framework/core/MessageService.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/StorageModules.h"
#include "game/raids/RaidMechanic.h"
#include "game/raids/RaidSkill.h"
#include "game/rewards/Reward.h"

namespace dawn {

void RaidInstanceData::Save(SaveStream& s) {
    s(tierIndex, templateIndex, mapRaidIndex);
    s.Byte(view, status);
    // Older saves hold a finish time in place of the timer. OnLoaded makes a timer of it.
    if (s.Since(2100)) s.ObjectIfExists(timer);
    else s(finishTime);
    s.ObjectIfExists(playerArmy, enemyArmy);
    // The accessors dereference both armies without a check, so one that is absent from the save
    // is replaced by an empty one.
    if (!playerArmy) playerArmy = std::make_shared<RaidPlayerArmy>();
    if (!enemyArmy) enemyArmy = std::make_shared<RaidEnemyArmy>();
}

RaidInstance::RaidInstance(RaidMechanic& mechanic, std::shared_ptr<RaidInstanceData> theData)
    : mechanic(mechanic),
      data(std::move(theData)),
      raidTemplate(&mechanic.Settings().GetTemplate(data->tierIndex, data->templateIndex)),
      view(&mechanic.Settings().GetView(data->view)),
      rewardInfos(raidTemplate->rewards) {
    // Keeps the view that the settings returned, so that the saved data names the view in use.
    data->view = view->view;
    // A factor of practically zero means no oil: the reward list stays as the template has it, and
    // oil keeps its initial value.
    if (std::abs(raidTemplate->oilRewardFactor) < 1e-6f) return;
    // The oil follows the enemy's power, so the enemy army must be filled before the raid is
    // constructed. A power of 400 with a factor of 0.5 gives 200. It goes to the front of the
    // list, where Claim expects it.
    oil = BigNumber(EnemyArmy().RealPower()) * raidTemplate->oilRewardFactor;
    rewardInfos.insert(rewardInfos.begin(), RewardInfo::AbsoluteResource(ToResource(SupplyId::Oil), oil, true));
    oil = rewardInfos.front().GetAmount();  // as it was rounded
}

// The message goes out for all raids, so it is narrowed down to this one by address.
Stream<Unit> RaidInstance::StatusChanges() const {
    return Message::Receive<RaidStatusMessage>()
        .Where([this](const RaidStatusMessage& message) { return message.raidInstance.get() == this; })
        .AsUnit();
}

// Hero skills change the powers, so the modifiers are worked out anew whenever a card is updated.
// The subscription ends when the lifetime is renewed.
void RaidInstance::FollowHeroes() {
    PlayerArmy().OnAnyCardUpdated().Subscribe(life, [this] { ApplyModifiers(); });
}
void RaidInstance::OnCreated() {
    data->status = RaidStatus::Available;
    FollowHeroes();
}

void RaidInstance::OnLoaded() {
    // Heroes who were picked but not sent do not survive a reload.
    if (Status() == RaidStatus::Available) ResetHeroes();
    FollowHeroes();
    if (Status() != RaidStatus::InProgress) return;
    // The modifiers have to be back before any result is calculated, because the outcome is read
    // from the modified powers.
    ApplyModifiers();
    const auto timer = data->timer;
    if (data->finishTime != DateTime()) {
        // The exchange clears the old finish time while handing it to the timer, so the next load
        // takes the timer path.
        data->timer = TimeSystem::Get().AddTimer(life, std::exchange(data->finishTime, DateTime()),
                                                 [this] { CalculateResults(); });
    } else if (!timer || timer->IsExpired()) {
        // The raid ended while the game was closed, or there is no timer to wait for, so the
        // result is settled at once.
        CalculateResults();
    } else {
        timer->Restart(life, [this] { CalculateResults(); });
    }
}

const RewardInfos& RaidInstance::RewardInfos() {
    // Converted on first use and kept, so later calls return the same list.
    if (shownRewards.empty()) shownRewards = AsRewardInfos(rewardInfos);
    return shownRewards;
}
std::shared_ptr<IRewardInfo> RaidInstance::MainReward() {
    const auto& all = RewardInfos();
    // With several rewards the second one is shown, since oil, where there is any, comes first. A
    // single reward is shown itself, and an empty list gives null.
    return all.empty() ? nullptr : all[all.size() > 1 ? 1 : 0];
}

bool RaidInstance::WouldSpillOil() const {
    // Oil is owed only after a victory, so before that, or without an oil reward, nothing can
    // spill.
    if (Status() != RaidStatus::Victory || oil <= 0) return false;
    const auto* tank = ISupplyReceiver::GetAtHome(SupplyId::Oil);
    // With no tank at home there is no room at all.
    if (!tank) return true;
    // One that brings more than the tank can ever hold fills it.
    return RoomFor(std::min(oil, tank->Cap()), &tank->Store()).HowMuch() != Gain::Share::All;
}

// ---- heroes ----

CharacterCard* RaidInstance::GetHero(int index) const {
    const auto* cards = ICardCollection::OfAccount();
    return cards && PlayerArmy().IsCardAssigned(index) ? cards->GetCard(PlayerArmy().GetCard(index)) : nullptr;
}
bool RaidInstance::HasHero(CardID id) const {
    for (int i = 0; i < RaidPlayerArmy::CARDS_REQUIRED; ++i) {
        if (PlayerArmy().GetCard(i) == id) return true;
    }
    return false;
}
// A null card empties the place.
void RaidInstance::SetHero(int index, const CharacterCard* card) {
    PlayerArmy().SetCard(index, card ? card->ID() : CardID::None);
}
void RaidInstance::ResetHeroes() {
    for (int i = 0; i < RaidPlayerArmy::CARDS_REQUIRED; ++i) SetHero(i, nullptr);
}

const FactionConfig& RaidInstance::Faction(int index) const {
    return *mechanic.Settings().heroFactions.at(static_cast<size_t>(index));
}

std::vector<CharacterCard*> RaidInstance::SuggestedHeroes(int index, bool includeBusyHeroes) const {
    std::vector<CharacterCard*> heroes;
    const auto* cards = ICardCollection::OfAccount();
    if (!cards) return heroes;
    for (const auto& card : cards->All()) {
        if (!card->IsUnlocked() || card->Config().faction.Get() != &Faction(index)) continue;
        if (includeBusyHeroes || !mechanic.IsInRaid(*card)) heroes.push_back(card.get());
    }
    // Sorted from high to low. Heroes in a raid get -1 and come last, those with a raid skill
    // count by its level, and the others by their rarity. Equal heroes keep the order of the
    // collection.
    std::ranges::stable_sort(heroes, std::greater(), [this](const CharacterCard* card) {
        if (mechanic.IsInRaid(*card)) return -1;
        return RaidSkillInfo::Of(*card) ? card->CurrentSkillLevel() : static_cast<int>(card->Rarity());
    });
    return heroes;
}

// From half, where the enemy has none of those whom they beat easily, to twice where it has nobody else.
float RaidInstance::GetTroopsModifier(TroopsType type) const {
    // A share of 0 gives 0.5, a third gives 1.0 and a full share gives 2.0.
    return EnemyArmy().GetEnemyModifier(RaidsExtensions::FavoredEnemy(type)) * POWER_RATIO + 0.5f;
}

// Starts from cleared armies each time. It runs on every card update, and without the clearing the
// hero modifiers would pile up.
void RaidInstance::ApplyModifiers() {
    PlayerArmy().ClearModifiers();
    EnemyArmy().ClearModifiers();
    for (TroopsType type : AllTroopsTypes) PlayerArmy().GetTroops(type).SetFormationModifier(GetTroopsModifier(type));
    for (int i = 0; i < RaidPlayerArmy::CARDS_REQUIRED; ++i) {
        CharacterCard* hero = GetHero(i);
        if (hero && RaidSkillInfo::Of(*hero)) ApplySkill(*hero);
    }
}
// The caller has made sure that the card has a raid skill, as the pointer is dereferenced here. A
// strengthening skill works on the player's own troops, a weakening one on the enemy's.
void RaidInstance::ApplySkill(CharacterCard& card) {
    const RaidSkillInfo& skill = *RaidSkillInfo::Of(card);
    switch (skill.skillType) {
        case RaidSkillType::Strengthen: return PlayerArmy().GetTroops(skill.affectedTroops).AddHeroModifier(card);
        case RaidSkillType::Weaken: return EnemyArmy().GetTroops(skill.affectedTroops).AddHeroModifier(card);
    }
    throw ArgumentOutOfRange("skillType");
}

// ---- the way it goes ----

SingleCurrencyInstance RaidInstance::StartPrice() const {
    // The sum over all groups of troops, to be paid in oil.
    int price = 0;
    for (const auto& troops : PlayerArmy().AllTroops()) price += troops->StartRaidPrice();
    return {ToResource(SupplyId::Oil), price, DataAtHome};
}

// Nothing is changed until the oil has been paid, so a refusal leaves the raid available with its
// army as it was chosen.
bool RaidInstance::TryStartRaid() {
    if (Status() != RaidStatus::Available || !AreHeroesAssigned() || PlayerPower() <= 0) return false;
    if (!StartPrice().TrySpend(CurrencySpendContext::Ignore())) return false;
    data->status = RaidStatus::InProgress;
    data->timer =
        TimeSystem::Get().AddTimer(life, TimeSystem::Get().DateTimeNow() + Duration(), [this] { CalculateResults(); });
    // The troops leave the player's stock for the time of the raid. Claim brings back those who
    // are left.
    for (TroopsType type : AllTroopsTypes) {
        SingleCurrencyInstance(RaidsExtensions::ToCurrency(type), PlayerArmy().GetAmount(type))
            .Spend(CurrencySpendContext::Ignore());
    }
    mechanic.OnRaidStarted(*this);
    return true;
}

// Depends on nothing but both powers and m. With m = 0.5 and an enemy of 1000, a player with 500
// or less loses everything. With 800 he wins with medium losses of 0.25 / 0.8 * 1000 = 312.5, and
// with 2000 he wins with light losses of 125. A player without power gets the default, a defeat
// with nothing to lose, which also keeps the ratio above zero for the division.
RaidPrediction RaidInstance::GetPrediction() const {
    const auto player = static_cast<float>(PlayerPower()), enemy = static_cast<float>(EnemyArmy().RealPower());
    if (player <= 0) return {};
    if (enemy <= 0) return {RaidStatus::Victory, Losses::Light, 0, 0};
    const float m = mechanic.Settings().m, ratio = player / enemy;
    if (ratio <= m) return {RaidStatus::Defeat, Losses::Heavy, player, player};
    return {RaidStatus::Victory, ratio > 1 ? Losses::Light : Losses::Medium, std::min(m * m / ratio, m) * enemy, enemy};
}

std::array<int, 3> RaidInstance::RecommendedTroops() const {
    return TroopsFor(mechanic.Settings().recommendedPowerArmyRatio * static_cast<float>(EnemyArmy().RealPower()));
}
// Fills the power with the kinds that are worth most against this enemy, one after the other. For
// a power of 100 and units of 3 each, 34 are needed. If only 20 are there, all 20 go and the
// remaining 40 is left to the next kind. When the stock runs out, the result falls short of the
// power.
std::array<int, 3> RaidInstance::TroopsFor(float power) const {
    std::array<int, 3> amounts{};
    std::vector types(std::begin(AllTroopsTypes), std::end(AllTroopsTypes));
    // Modifiers are compared in whole hundredths, so tiny differences of floating point do not
    // change the order of the kinds.
    std::ranges::stable_sort(types, std::greater(),
                             [this](TroopsType type) { return RoundToInt(100 * GetTroopsModifier(type)); });
    for (TroopsType type : types) {
        const int available = AvailableTroops(type);
        const auto all = static_cast<float>(PlayerArmy().GetTroops(type).RealPower(available));
        if (power <= 0) break;
        if (all <= 0) continue;
        const float each = all / static_cast<float>(available);
        // Limited while still a float, because a huge power such as FLT_MAX would not fit into an
        // int.
        const int needed = static_cast<int>(std::min(std::ceil(power / each), static_cast<float>(available)));
        amounts[static_cast<size_t>(RaidsExtensions::ToIndex(type))] = needed;
        power -= each * static_cast<float>(needed);
    }
    return amounts;
}

void RaidInstance::SetTroops(const std::array<int, 3>& amounts) {
    for (TroopsType type : AllTroopsTypes)
        PlayerArmy().SetAmount(type, amounts[static_cast<size_t>(RaidsExtensions::ToIndex(type))]);
}

void RaidInstance::CalculateResults() {
    // Keeps the raid alive until the end of the method, whatever the listeners to its end do with
    // it.
    const auto self = shared_from_this();
    const RaidPrediction prediction = GetPrediction();
    data->status = prediction.status;
    CalculateLosses(PlayerArmy(), prediction.playerLoseTroopsPower);
    // After a victory the whole enemy army is lost, so its losses need not be drawn.
    if (prediction.status == RaidStatus::Victory) EnemyArmy().SetMaxLosses();
    else CalculateLosses(EnemyArmy(), prediction.enemyLoseTroopsPower);
    // Cleared before the mechanic is told, so that listeners find the raid with its final status
    // and no timer.
    data->timer = nullptr;
    mechanic.OnRaidVictoryOrDefeat(*this);
}

// Each group gets a random share of the power and pays for it in whole units. Take a loss of 100,
// group A with units of 10 and group B with one unit of 20, and shares of 60 and 40. B loses its
// unit and passes 20 on, which costs A two units, and A's own share costs six more. A remainder
// too small for any unit is dropped.
void CalculateLosses(RaidArmy& army, float losePower) {
    struct TroopsLosses {
        TroopsType troopsType;
        int units, unitPower, unitsLeft;
        float weight, powerToLose = 0;

        // Takes as many whole units as the power covers, at most those still left, and returns the
        // rest of the power. Units without power are not lost, which also avoids a division by
        // zero.
        float Lose(float power) {
            const int lost = std::min(unitPower > 0 ? FloorToInt(power) / unitPower : 0, unitsLeft);
            unitsLeft -= lost;
            return power - static_cast<float>(lost * unitPower);
        }
    };
    std::vector<TroopsLosses> all;
    float weights = 0;
    for (const auto& group : army.AllTroops()) {
        const int units = group->GetAmount();
        if (units < 1) continue;
        // The lower limit on the weight keeps the sum above zero for the division below.
        all.push_back(
            {group->troopsType, units, group->UnitRealPower(), units, std::max(Random::Engine().Float(), 0.001f)});
        weights += all.back().weight;
    }
    for (TroopsLosses& each : all) each.powerToLose = losePower / weights * each.weight;
    // What is left of one's share goes on to the others.
    for (auto each = all.rbegin(); each != all.rend(); ++each) {
        float power = each->Lose(each->powerToLose);
        for (auto other = all.rbegin(); other != all.rend(); ++other) {
            if (other != each) power = other->Lose(power);
        }
    }
    for (const TroopsLosses& each : all) army.SetLosses(each.troopsType, each.units - each.unitsLeft);
}

void RaidInstance::StopTimer() {
    if (data->timer) data->timer->Cancel();
    // Renewing the lifetime also ends the watching of the heroes.
    life.Renew();
}

void RaidInstance::Claim() {
    // The mechanic drops the raid from its lists during the claim, so this reference has to keep
    // it alive.
    const auto self = shared_from_this();
    StopTimer();
    if (Status() != RaidStatus::Victory && Status() != RaidStatus::Defeat) return;
    // Noted before the status is overwritten, because OnRaidClaimed still asks how the raid ended.
    // The new status also keeps a second claim from paying again.
    isVictory = Status() == RaidStatus::Victory;
    data->status = RaidStatus::Claimed;
    PlayerArmy().ReturnTroops();
    if (isVictory) {
        Rewards rewards = CreateRewards(rewardInfos);
        // The oil goes home, wherever the player is when he takes it.
        if (const auto* home = As<ICityStores>(&VirodaMode::Get()->Home()); home && oil > 0)
            rewards.front() = std::make_shared<CenterLocalResourceReward>(
                *home, SingleCurrencyInstance(ToResource(SupplyId::Oil), oil));
        // All rewards are claimed before the first follow-up runs, so each follow-up sees the
        // complete gain.
        for (const auto& reward : rewards) reward->Claim();
        for (const auto& reward : rewards) reward->OnAfterClaimed();
    }
    mechanic.OnRaidClaimed(*this);
}

bool RaidInstance::IsNewsOfItsEnd() {
    const bool hasEnded = Status() == RaidStatus::Victory || Status() == RaidStatus::Defeat;
    // The flag is touched only once the raid has ended, so asking during a running raid does not
    // use up the news.
    return hasEnded && !std::exchange(isTold, true);
}

void RaidInstance::Expire() {
    StopTimer();
    data->timer = nullptr;
    data->status = RaidStatus::Expired;
}

SingleCurrencyInstance RaidInstance::SpeedUpCost() const {
    // With less than a minute left, or with no raid under way, speeding up costs nothing.
    const int minutes = Status() == RaidStatus::InProgress ? MinutesLeft(data->timer) : 0;
    return {Currency::Gems, minutes < 1 ? 0 : mechanic.Settings().speedUpRaidProgression->Get(minutes).AsInt()};
}
bool RaidInstance::TrySpeedUp() {
    if (Status() != RaidStatus::InProgress || !data->timer) return false;
    if (!SpeedUpCost().TrySpend(CurrencySpendContext("raid_speed_up"))) return false;
    // Set before the timer is forwarded, so that the mechanic finds no news to announce when the
    // raid ends.
    isTold = true;  // he looks on
    data->timer->FastForward();
    return true;
}
void RaidInstance::FastForwardSeconds(int seconds) {
    if (Status() == RaidStatus::InProgress && data->timer) data->timer->SkipTime(TimeSpan::FromSeconds(seconds));
}

}  // namespace dawn
