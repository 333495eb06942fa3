#include "framework/utilities/Services.h"

#include "engine/content/Assets.h"

namespace dawn::utilities {

void InitializeServices(Lifetime& life) {
    for (IAssetService* service : Assets::Get().FindAll<IAssetService>()) service->Register(life);
}

}  // namespace dawn::utilities
