#pragma once

#include <map>

#include "engine/content/AssetReference.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"

namespace dawn::utilities {

// Counts the uses of assets that are loaded by their address. Newer code has AddressablesHelper, which needs no
// counting.
//
//     auto* sound = AddressablesManager::Get().Load<AudioClip>(reference);
//     AddressablesManager::Get().Release(reference);
class AddressablesManager {
public:
    static AddressablesManager& Get() { return Frame::Get().Own<AddressablesManager>(); }  // of the running game

    // Begins to load it, without using it.
    template <class T>
    void Prepare(const AssetReference& reference) {
        Entry<T>(reference);
    }
    // Inside the call, however long it takes.
    template <class T>
    T* Load(const AssetReference& reference) {
        LoadedAssetData& data = Entry<T>(reference);
        ++data.usages;
        data.handle.FinishNow();
        return data.handle.template Result<T>();
    }
    template <class T>
    Task<T*> LoadAsync(AssetReference reference, CancellationToken cancel = {}) {
        LoadedAssetData& data = Entry<T>(reference);
        ++data.usages;
        const LoadHandle handle = data.handle;
        co_await WaitFor(handle.Done(), cancel);
        co_return handle.template Result<T>();
    }
    // One use less. With the last one the asset goes.
    void Release(const AssetReference& reference) {
        const auto found = assets.find(reference.RuntimeKey());
        if (found == assets.end() || --found->second.usages > 0) return;
        found->second.handle.Release();
        assets.erase(found);
    }

private:
    struct LoadedAssetData {
        LoadHandle handle;
        int usages = 0;
    };
    template <class T>
    LoadedAssetData& Entry(const AssetReference& reference) {
        const std::string key = reference.RuntimeKey();
        const auto found = assets.find(key);
        return found != assets.end() ? found->second
                                     : assets.emplace(key, LoadedAssetData{Assets::Get().Load<T>(key)}).first->second;
    }
    std::map<std::string, LoadedAssetData> assets;
};

}  // namespace dawn::utilities
