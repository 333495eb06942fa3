#include "game/city/SupplyQuests.h"

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/city/CityScreenIds.h"
#include "game/city/Supplies.h"
#include "game/quests/QuestHelper.h"

namespace dawn {

void GatherSuppliesQuestInfo::Follow(Quest& quest) const {
    const auto isMine = [this](const auto& message) { return message.id == supply; };
    quest.Measure(Merge(Message::Receive<SupplyGatheredMessage>().Where(isMine).AsUnit(),
                        Message::Receive<SupplyLeftMessage>().Where(isMine).AsUnit())
                      .Select([&quest](Unit) { return quest.RequiredValue(); }));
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
