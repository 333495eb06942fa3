#include "game/city/CenterSettings.h"

namespace dawn {

void CenterCommonSettings::Describe(Fields& fields) {
    FIELD(name, Required());
    FIELDS(description, render, lockedPicture, unlockedPicture, infiniteResourceAfterCompletion, currencies,
           titleAfterCompletion, descriptionAfterCompletion);
}

void CenterModulesSettings::ModuleInfo::Describe(Fields& fields) {
    FIELD(config, Required());
    FIELDS(isBuilt);
}

void CenterCameraInitialSettings::Describe(Fields& fields) { FIELDS(focusModule, startZoom, endZoom, duration, delay); }

}  // namespace dawn
