#include "game/events/ChipEvents.h"
#include "game/events/EventSkills.h"
#include "game/events/EventStore.h"

namespace dawn {

void RegisterEvents(Types& types) {
    types.Add<EventTimeSettings>(TypeAlias::EventTimeSettings);
    types.Add<EventSettingsComponent>(TypeAlias::EventSettingsComponent);
    types.Add<EventObjectivesSettings>(TypeAlias::EventObjectivesSettings);
    types.Add<EventInstanceComponent>(TypeAlias::EventInstanceComponent);
    types.Add<EventStatisticsComponent>(TypeAlias::EventStatisticsComponent);
    types.Add<EventCurrencyStatus>(TypeAlias::EventCurrencyStatus);
    types.Add<EventSkillConfig>();
    types.Add<EventSkillSettings>(TypeAlias::EventSkillSettings);
    types.Add<EventSkillStatus>(TypeAlias::EventSkillStatus);
    types.Add<EventSkillController>(TypeAlias::EventSkillController);
    types.Add<EventStoreSettings>(TypeAlias::EventStoreSettings);
    types.Add<EventStoreStatus>(TypeAlias::EventStoreStatus);
    types.Add<EventStoreController>(TypeAlias::EventStoreController);
    types.Add<RanchEventController>(TypeAlias::RanchEventController);
    types.Add<BulletEventController>(TypeAlias::BulletEventController);
}

}  // namespace dawn
