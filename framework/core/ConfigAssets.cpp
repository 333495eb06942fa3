/*
 * Tells the engine which fields of these assets content can fill, and enters the types in the
 * registry.
 */
#include "framework/core/ConfigAssets.h"

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/system/Device.h"
#include "framework/core/JsonSerializableBehaviour.h"
#include "framework/core/Messages.h"
#include "framework/core/SceneExtensions.h"

namespace dawn {

void AnimationCurveSource::Describe(Fields& fields) { FIELDS(curve); }

// Built from the package id that the device reports; appStoreId has no part in it.
std::string CredentialsConfig::StoreURL() { return "market://details?id=" + Device::Get().packageId; }
void CredentialsConfig::Describe(Fields& fields) { FIELDS(appStoreId); }

void RegisterConfigAssets(Types& types) {
    types.Add<AnimationCurveSource>();
    types.Add<CredentialsConfig>();
    types.Add<JsonSerializableBehaviour>();
    types.Add<GameObjectRequestHandler>();
    types.Add<DestroyedMessageSender>();
    types.Add<DontDestroyOnLoad>();
}

}  // namespace dawn
