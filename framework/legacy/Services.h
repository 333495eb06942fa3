#pragma once

#include "engine/base/Enums.h"
#include "engine/base/Types.h"
#include "engine/content/Asset.h"
#include "engine/reactive/Stream.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/core/ServicesRegistry.h"

// How the older generation's parts find and tell each other. A service of the one generation is none of the other.
namespace dawn::utilities {

using ServicesRegistry = ServicesOf<struct OlderGeneration>;

// An asset that serves everybody from the start of the program:
//
//     class BubbleService : public AssetService<BubbleService> { ... };
//     AddService<BubbleService>(types, {ServiceLoadingMode::Resources, "BubbleService"});
class IAssetService : public Asset {
public:
    virtual void Register(Lifetime& life) = 0;
};
template <class T>
class AssetService : public IAssetService {
public:
    void Register(Lifetime& life) override { ServicesRegistry::Register(life, static_cast<T&>(*this)); }
};

#define SERVICE_LOADING_MODES(X) X(Resources, 0) X(Addressables, 1)
NAMED_ENUM(ServiceLoadingMode, int32_t, SERVICE_LOADING_MODES)

// Where the asset of a service is.
struct ServiceAttribute {
    ServiceLoadingMode mode = ServiceLoadingMode::Resources;
    std::string loadPath;

    // None where there is no service. It stays loaded as long as the game runs.
    IAssetService* Load() const;
};

void AddService(const std::type_info& type, ServiceAttribute where);
template <std::derived_from<IAssetService> T>
void AddService(Types& types, ServiceAttribute where) {
    types.Add<T>();
    AddService(typeid(T), std::move(where));
}

// Loads all services, before the first scene. One that isn't there is left out, with a warning.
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

// Sends a message to the nearest object that handles such ones: the one given, or one above it.
template <class T>
void SendHierarchy(const SceneObject& object, const T& message) {
    SendHierarchyFrom(&object, message);
}

}  // namespace dawn::utilities
