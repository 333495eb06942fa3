#pragma once

#include <map>

#include "engine/content/AssetReference.h"
#include "engine/content/Assets.h"

namespace dawn::utilities {

// Counts the uses of assets that are loaded by their address. Newer code has AddressablesHelper, which needs no
// counting. Each load is a use, also one that fails or whose wait is cancelled.
//
//     auto* sound = AddressablesManager::Get().Load<AudioClip>(reference);
//     AddressablesManager::Get().Release(reference);
class AddressablesManager {
public:
    struct LoadedAssetData {
        LoadHandle handle;
        int usages = 0;
        bool IsUsed() const { return usages > 0; }
    };

    static AddressablesManager& Get();  // of the running game

    // Begins to load an asset, without using it. Whoever comes first says as which class.
    template <class T>
    LoadedAssetData& Prepare(const AssetReference& reference) {
        const std::string key = reference.RuntimeKey();
        if (!assets.contains(key)) assets.emplace(key, LoadedAssetData{Assets::Get().Load<T>(key)});
        return assets.at(key);
    }
    // Loads an asset inside the call, however long it takes. Gives none when it fails.
    template <class T>
    T* Load(const AssetReference& reference) {
        const LoadHandle handle = Use(Prepare<T>(reference));
        handle.FinishNow();
        return handle.Result<T>();
    }
    template <class T>
    T* Load(const std::string& path) {
        return Load<T>(AssetReference{.guid = path});
    }
    // Raises what went wrong.
    template <class T>
    Task<T*> LoadAsync(AssetReference reference, CancellationToken cancel = {}) {
        const LoadHandle handle = Use(Prepare<T>(reference));
        co_await WaitFor(handle.Done(), cancel);
        co_return handle.Result<T>();
    }
    // Takes back one use. Without any, the asset goes.
    void Release(const AssetReference& reference);

private:
    static LoadHandle Use(LoadedAssetData& data);
    std::map<std::string, LoadedAssetData> assets;
};

#define ENVIRONMENT_MODES(X) X(Development, 0) X(Staging, 1) X(Production, 2)
NAMED_ENUM(EnvironmentMode, int32_t, ENVIRONMENT_MODES)

// Where the content of a build lies, for those who fetch it from afar. On a desktop all of it is beside the program.
class AddressablesVariables : public Asset {
public:
    EnvironmentMode mode = EnvironmentMode::Production;
    std::string host, projectId;
    OrderedMap<EnvironmentMode, std::string> buckets;  // their identifiers

    std::string EnvironmentAndBucket() const;
    // The name under which the program's version was released: "1_23_4".
    static std::string ProductionBadge();
    // Where all content lies: an asset's own address comes behind it.
    std::string RemoteLoadPath() const;
    void Describe(Fields& fields) override;
};

}  // namespace dawn::utilities
