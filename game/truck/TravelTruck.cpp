#include "game/truck/TravelTruck.h"

#include <algorithm>
#include <utility>

#include "framework/core/MessageService.h"
#include "framework/core/SavedNumbers.h"
#include "framework/scenarios/Tutorial.h"
#include "game/modes/VirodaMode.h"
#include "game/quests/QuestsController.h"
#include "game/resources/CurrencyInstance.h"
#include "game/resources/CurrencyProviders.h"
#include "game/truck/TruckInScene.h"

namespace dawn {

#define TRAVEL_TRUCK_TUTORIALS(X) X(C4_Opossum_End, 204)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, TRAVEL_TRUCK_TUTORIALS)

void CenterTravelTruckSettings::Describe(Fields& fields) {
    FIELD(startingVisualLevel, AtLeast(1));
    FIELD(upgradeRewards, AtLeast(1));
}

void CenterTravelTruckStatus::Save(SaveStream& s) {
    s(level);
    if (s.Since(3100)) s(owedRewards);
    if (!s.IsLoading()) return;
    LimitSaved(level, 0, 1'000'000);  // how many there are changes with the quests
    LimitSaved(owedRewards, 0, level);
}

void CenterTravelTruckController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<CenterTravelTruckSettings>();
    status = &e.GetOrAddComponent<CenterTravelTruckStatus>();
}

int CenterTravelTruckController::LookAtHome() {
    const VirodaMode* cities = VirodaMode::Get();
    const auto* home = cities ? dynamic_cast<const EntityController*>(&cities->Home()) : nullptr;
    const auto* truck = home ? home->GetEntity().GetExistingController<CenterTravelTruckController>() : nullptr;
    return truck ? truck->VisualLevel() : 4;
}

// ---- levels and what they cost ----

int CenterTravelTruckController::QuestsTotal() {
    const auto quests = QuestsController::Current();
    return quests ? quests->Quests().Total() : 0;
}

int CenterTravelTruckController::UpgradeCost(int index, int quests) {
    const int left = quests - index * GEARS_FOR_UPGRADE, rest = quests % GEARS_FOR_UPGRADE;
    return left > GEARS_FOR_UPGRADE || rest == 0 ? GEARS_FOR_UPGRADE : rest;
}

bool CenterTravelTruckController::IsReadyToLeave() const {
    return IsFinalLevel() && VirodaMode::Get()->CanCompleteCurrentCenter();
}

bool CenterTravelTruckController::CanUpgrade() const {
    return !IsFinalLevel() && Data(Currency::Gears)->CanSpend(NextUpgradeCost());
}

bool CenterTravelTruckController::CanUpgradeToLevel(int level) const {
    int cost = 0;
    for (int i = Level(); i < std::min(maxLevel, level); ++i) cost += GetUpgradeCost(i);
    return Data(Currency::Gears)->CanSpend(cost);
}

const RewardInfo& CenterTravelTruckController::GetRewardEntry(int index) const {
    const auto& rewards = settings->upgradeRewards;
    return rewards.at(static_cast<size_t>(std::clamp(index, 0, static_cast<int>(rewards.size()) - 1)));
}

bool CenterTravelTruckController::HasOpossum() const {
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    return ICenter::Current()->Number() > 3 && tutorial && tutorial->IsCompleted(Tutorials::C4_Opossum_End);
}

bool CenterTravelTruckController::TryUpgrade() {
    if (IsFinalLevel() || !Data(Currency::Gears)->TrySpend(NextUpgradeCost(), CurrencySpendContext::Ignore()))
        return false;
    ++status->owedRewards;
    status->level = status->level + 1;
    return true;
}

void CenterTravelTruckController::OnAfterUpgrade() {
    for (int owed = std::exchange(status->owedRewards, 0); owed > 0; --owed) {
        if (const auto reward = GetRewardEntry(Level() - owed).CreateReward()) {
            reward->Claim(CurrencyAddContext("prometheus_upgrade"));
            reward->OnAfterClaimed();
        }
        Message::Publish(CenterTravelTruckMessage{});
    }
}

// ---- while the city is loaded ----

void CenterTravelTruckController::Activate() {
    active.Renew();
    ServicesRegistry::Register(active, *this);
    maxLevel = (QuestsTotal() + GEARS_FOR_UPGRADE - 1) / GEARS_FOR_UPGRADE;
    CorrectGears();
    if (auto* inScene = ServicesRegistry::Get<CenterTravelTruckBehaviour>()) inScene->Activate(*this);
    Message::Receive<QuestClaimedMessage>().Subscribe(active, [this] { OnQuestClaimed(); });
    Message::Receive<CenterOpenedMessage>().Subscribe(active, [this] { OnAfterUpgrade(); });
}

void CenterTravelTruckController::Deactivate() {
    OnAfterUpgrade();
    active.Renew();
}

// Quests may have come and gone with a new version.
void CenterTravelTruckController::CorrectGears() {
    const auto quests = QuestsController::Current();
    claimedQuests = quests ? quests->Quests().Claimed() : 0;
    ICurrencyData& gears = *Data(Currency::Gears);
    const BigNumber due = std::max(0, claimedQuests - GEARS_FOR_UPGRADE * Level());
    if (gears.Amount() < due) gears.Add(due - gears.Amount());
    else if (gears.Amount() > due) gears.Spend(gears.Amount() - due, CurrencySpendContext::Ignore());
}

void CenterTravelTruckController::OnQuestClaimed() {
    // Quests that come again and again bring none.
    const int claimed = QuestsController::Current()->Quests().Claimed();
    if (std::exchange(claimedQuests, claimed) == claimed) return;
    if (claimed <= GEARS_FOR_UPGRADE * Level()) return;  // the truck is ahead: the next load would take it away
    const SingleCurrencyInstance gear(Currency::Gears, 1);
    Data(Currency::Gears)->Add(1);
    Message::Publish(RewardsClaimedMessage(nullptr, {ClaimedSkinOf(gear)}));
}

}  // namespace dawn
