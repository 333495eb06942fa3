/*
 * Registers the clock first and then the asset services found in the content, which must be loaded
 * by then.
 */
#include "framework/utilities/Services.h"

#include "engine/content/Assets.h"
#include "framework/time/ServerTimeController.h"
#include "framework/utilities/DateTimer.h"

namespace dawn::utilities {

void InitializeServices(Lifetime& life) {
    struct ServerTime : ITimeService {
        DateTime Now() const override { return ServerTimeController::Now(); }
    };
    // Static, because the registration outlasts this call.
    static ServerTime time;
    ServicesRegistry::Register<ITimeService>(life, time);
    for (IAssetService* service : Assets::Get().FindAll<IAssetService>()) service->Register(life);
}

}  // namespace dawn::utilities
