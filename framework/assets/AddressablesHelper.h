#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/content/AssetReference.h"
#include "engine/content/Assets.h"

namespace dawn {

// An asset that stays loaded for as long as somebody keeps this or a copy of it.
template <class T>
class Loaded {
public:
    Loaded() = default;
    explicit Loaded(std::shared_ptr<const LoadHandle> hold) : hold(std::move(hold)) {}

    T* Get() const { return hold ? hold->Result<T>() : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

private:
    std::shared_ptr<const LoadHandle> hold;
};

// Loads what is needed only for a while: pictures, sounds, templates. Whoever asks for the same asset shares one load,
// and one that is there already is handed out inside the call.
//
//     Loaded<Sprite> portrait = co_await AddressablesHelper::Get().GetAssetAsync<Sprite>(reference, cancel);
class AddressablesHelper {
public:
    static AddressablesHelper& Get();  // of the running game

    // Raises what went wrong. Being cancelled ends this wait; the load goes on for those who share it.
    template <class T>
    Task<Loaded<T>> GetAssetAsync(AssetReference reference, CancellationToken cancel = {}) {
        Hold hold = Load<T>(reference);
        co_await WaitFor(hold->Done(), cancel);
        co_return Loaded<T>(hold);
    }
    // Loads an asset inside the call, however long it takes. Gives none when it fails.
    template <class T>
    Loaded<T> GetAssetSync(const AssetReference& reference) {
        Hold hold = Load<T>(reference);
        hold->FinishNow();
        return Loaded<T>(hold);
    }

    // Loads an asset for whoever will soon ask for it. It stays until then, or until UnloadUnusedAssets.
    template <class T>
    void PreloadAsset(const AssetReference& reference) {
        preloaded[reference.RuntimeKey()] = Load<T>(reference);
    }
    void UnloadUnusedAssets() { preloaded.clear(); }

private:
    using Hold = std::shared_ptr<const LoadHandle>;

    template <class T>
    Hold Load(const AssetReference& reference) {
        return Load(reference.RuntimeKey(), [](const std::string& key) { return Assets::Get().Load<T>(key); });
    }
    Hold Load(const std::string& key, LoadHandle (*start)(const std::string& key));

    std::map<std::string, std::weak_ptr<const LoadHandle>> loads;
    std::map<std::string, Hold> preloaded;
};

}  // namespace dawn
