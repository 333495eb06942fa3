/*
 * Collects which service classes have an asset and where it is, then loads and registers them in
 * one pass. AddService has to come before InitializeServices, which first offers the server's time
 * and then goes through the marked classes.
 */
#include "framework/legacy/Services.h"

#include "engine/content/Assets.h"
#include "engine/text/Format.h"
#include "framework/legacy/AddressablesManager.h"
#include "framework/legacy/DateTimer.h"
#include "framework/time/ServerTimeController.h"

namespace dawn::utilities {

IAssetService* ServiceAttribute::Load() const {
    switch (mode) {
        case ServiceLoadingMode::Resources: return Assets::Get().Find<IAssetService>(loadPath);
        case ServiceLoadingMode::Addressables: return AddressablesManager::Get().Load<IAssetService>(loadPath);
    }
    LogError(Format("неподдерживаемый режим загрузки сервиса {0}!", mode));
    return nullptr;
}

static OrderedMap<std::type_index, ServiceAttribute>& MarkedClasses() {
    // Made on first use, so marking works even while other static objects are still being set up.
    static OrderedMap<std::type_index, ServiceAttribute> marked;
    return marked;
}

void AddService(const std::type_info& type, ServiceAttribute where) { MarkedClasses().Set(type, std::move(where)); }

void InitializeServices(Lifetime& life) {
    struct ServerTime : ITimeService {
        DateTime Now() const override { return ServerTimeController::Now(); }
    };
    // Static, because the registration is tied to life and can last beyond the end of this call.
    static ServerTime time;
    ServicesRegistry::Register<ITimeService>(life, time);

    LogMessage("[ServiceInitializer] loading services");
    for (const auto& [marked, where] : MarkedClasses()) {
        const Type* type = Types::Get().Find(marked);
        // Marks outlast a cleared table of types, so a marked class that is not in it now is
        // passed over without a warning.
        if (!type) continue;
        if (IAssetService* service = where.Load()) service->Register(life);
        else LogWarning(Format("не удалось загрузить экземпляр сервиса {0}!", type->BareName()));
    }
    LogMessage("[ServiceInitializer] services loaded");
}

}  // namespace dawn::utilities
