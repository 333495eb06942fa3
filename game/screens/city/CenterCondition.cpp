/*
 * Decides whether a part of the view belongs in the current city. The checks run in order, and the
 * first that fails tells false and ends the call. Only an unfinished scenario leaves a
 * subscription behind; any other answer stands until Follow is called again.
 */
#include "game/screens/city/CenterCondition.h"

#include "framework/scenarios/Tutorial.h"
#include "game/city/CenterController.h"

namespace dawn {

void CenterCondition::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    const auto* center = As<CenterController>(ICenter::Current());
    if (!center) return tell(false);
    const std::optional<EventID> event = center->EventId();
    if (showType != UIElementShowType::Always && event.has_value() != (showType == UIElementShowType::Event))
        return tell(false);
    // An ordinary city has no event, so it fails here as well.
    if (eventID && event != eventID) return tell(false);

    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const ICenter& farthest = center->Farthest();
    if (scenario && tutorial && HasScenario(farthest.CenterEntity(), *scenario) && !tutorial->IsCompleted(*scenario)) {
        tell(false);
        Message::Receive<ScenarioCompletedMessage>().Subscribe(showing, [tell, type = *scenario](const auto& message) {
            if (message.info.type == type) tell(true);
        });
        return;
    }
    // An event city passes whatever its progress. Elsewhere, with minCenterIndex 3, a farthest
    // index of 2 fails.
    const bool isFar = event || farthest.Index() >= minCenterIndex;
    tell(isFar && (event || showInCompletedCenter || !center->IsCompleted()));
}

void CenterCondition::Describe(Fields& fields) {
    FIELDS(showType, eventID, minCenterIndex, showInCompletedCenter, scenario);
}

}  // namespace dawn
