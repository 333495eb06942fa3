/*
 * A quest that is done by taking one supply of its kind on the map. It listens for the message
 * that SupplyController::Extrude publishes when it took something, is held back while the tank at
 * home is nearly full, and its helper leads to the map.
 */
#include "game/city/SupplyQuests.h"

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/city/CenterOfflineController.h"
#include "game/city/CityScreenIds.h"
#include "game/city/Supplies.h"
#include "game/modes/VirodaMode.h"
#include "game/quests/QuestHelper.h"

namespace dawn {

void GatherSuppliesQuestInfo::Follow(Quest& quest) const {
    // Reports the whole required value at once, so the amount taken doesn't matter.
    quest.Measure(Message::Receive<SupplyGatheredMessage>()
                      .Where([this](const SupplyGatheredMessage& message) { return message.id == supply; })
                      .Select([&quest](const SupplyGatheredMessage&) { return quest.RequiredValue(); }));
}

// Whoever was away takes what that has brought only after this, and it may fill the tank.
bool GatherSuppliesQuestInfo::IsPossibleWithin(TimeSpan) const {
    const ISupplyReceiver* tank = ISupplyReceiver::GetAtHome(supply);
    if (!tank) return true;
    const auto* absence = VirodaMode::Get()->Home().GetEntity().GetExistingController<CenterOfflineController>();
    const BigNumber comes = absence ? absence->Untaken(tank->StoredCurrency()) : BigNumber::Zero;
    // At least a tenth of the tank must stay free. With a cap of 1000, 150 till the cap and 60
    // still to come, 90 * 10 is less than 1000: not possible.
    return (tank->TillCap() - comes) * 10 >= tank->Cap();
}

Callback<void()> GatherSuppliesQuestInfo::HelperAction() const {
    if (!HasScreen(Screens::MapScreen)) return {};
    return [pointAt = supply == SupplyId::Oil ? QuestContext::OilSupply : QuestContext::WaterSupply] {
        PointAt(pointAt);
        UiManager::Get().ShowUiElement(Screens::MapScreen);
    };
}

void GatherSuppliesQuestInfo::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    FIELDS(supply);
}

}  // namespace dawn
