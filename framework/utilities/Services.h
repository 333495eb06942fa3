#pragma once

#include "engine/content/Asset.h"
#include "engine/reactive/Stream.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/core/ServicesRegistry.h"

// How the older generation's parts find and tell each other. A service of the one generation is none of the other.
namespace dawn::utilities {

using ServicesRegistry = ServicesOf<struct OlderGeneration>;

// An asset that serves everybody from the start of the program:
//
//     class BubbleSettings : public AssetService<BubbleSettings> { ... };
class IAssetService : public Asset {
public:
    virtual void Register(Lifetime& life) = 0;
};
template <class T>
class AssetService : public IAssetService {
public:
    void Register(Lifetime& life) override { ServicesRegistry::Register(life, static_cast<T&>(*this)); }
};
// All of them, before the first scene is loaded.
void InitializeServices(Lifetime& life);

// One bus for each class of messages.
template <class T>
class GlobalMessenger {
public:
    static Stream<T> Listen() { return bus.Stream(); }
    static void Send(const T& message) { bus.Emit(message); }

private:
    static inline Subject<T> bus;
};

// To the nearest object that handles such messages: the one given, or one above it.
template <class T>
void SendHierarchy(const SceneObject& object, const T& message) {
    SendHierarchyFrom(&object, message);
}

}  // namespace dawn::utilities
