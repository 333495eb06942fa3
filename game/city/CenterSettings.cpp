#include "game/city/CenterSettings.h"

namespace dawn {

void CenterCommonSettings::Describe(Fields& fields) {
    fields.Add("name", name, Required());
    fields.Add("description", description);
    fields.Add("render", render);
    fields.Add("lockedPicture", lockedPicture);
    fields.Add("unlockedPicture", unlockedPicture);
    fields.Add("infiniteResourceAfterCompletion", infiniteResourceAfterCompletion);
    fields.Add("currencies", currencies);
    fields.Add("titleAfterCompletion", titleAfterCompletion);
    fields.Add("descriptionAfterCompletion", descriptionAfterCompletion);
}

void CenterModulesSettings::ModuleInfo::Describe(Fields& fields) {
    fields.Add("config", config, Required());
    fields.Add("isBuilt", isBuilt);
}

void CenterCameraInitialSettings::Describe(Fields& fields) {
    fields.Add("focusModule", focusModule);
    fields.Add("startZoom", startZoom);
    fields.Add("endZoom", endZoom);
    fields.Add("duration", duration);
    fields.Add("delay", delay);
}

}  // namespace dawn
