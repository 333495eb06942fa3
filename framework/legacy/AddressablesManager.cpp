/*
 * Keeps loaded assets alive by counting their uses, and builds the address from which remote
 * content is fetched. A load adds a use to the asset's entry and Release takes one back, dropping
 * the entry with the last. The address is put together from the environment, its bucket and the
 * program's version.
 */
#include "framework/legacy/AddressablesManager.h"

#include "engine/frame/Frame.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "framework/core/VersionsController.h"

namespace dawn::utilities {

AddressablesManager& AddressablesManager::Get() { return Frame::Get().Own<AddressablesManager>(); }

LoadHandle AddressablesManager::Use(LoadedAssetData& data) {
    ++data.usages;
    return data.handle;
}

// Whoever still waits for it hears of that, and may ask for it anew.
void AddressablesManager::Release(const AssetReference& reference) {
    const auto found = assets.find(reference.RuntimeKey());
    // An unknown asset is ignored. One that was only prepared has no uses, so the first Release
    // lets it go.
    if (found == assets.end() || --found->second.usages > 0) return;
    const LoadHandle handle = found->second.handle;
    // The entry goes before the handle is released: a waiter that asks again during the release
    // then gets a new load, not the one that is ending.
    assets.erase(found);
    handle.Release();
}

std::string AddressablesVariables::EnvironmentAndBucket() const {
    const char* environment = mode == EnvironmentMode::Development ? "dev"
                              : mode == EnvironmentMode::Staging   ? "staging"
                                                                   : "production";
    // A mode without a bucket leaves the end of the path empty and raises nothing.
    return Format("{0}/buckets/{1}", environment, buckets.GetOr(mode, ""));
}

std::string AddressablesVariables::ProductionBadge() {
    return ReplaceAll(VersionsController::BuildVersion(), ".", "_");
}

std::string AddressablesVariables::RemoteLoadPath() const {
    return Format("{0}/{1}/client_api/v1/environments/{2}/release_by_badge/{3}/entry_by_path/content/?path=", host,
                  projectId, EnvironmentAndBucket(), ProductionBadge());
}

void AddressablesVariables::Describe(Fields& fields) { FIELDS(mode, host, projectId, buckets); }

}  // namespace dawn::utilities
