/*
 * Wraps calls to the session services as sequence steps, which look the service up only when they
 * run, so it has to be registered by then.
 */
#include "framework/core/ServicesRegistry.h"
#include "framework/session/IGameCycle.h"
#include "framework/session/IGameInstance.h"

namespace dawn {

StackState ForbidSave() {
    return [] { ServicesRegistry::Get<IGameCycle>()->ForbidSave(); };
}
StackState AllowSave() {
    return [] { ServicesRegistry::Get<IGameCycle>()->AllowSave(); };
}

StackState SetSessionState(SessionState state) {
    return [state] { ServicesRegistry::Get<IGameInstance>()->SetSessionState(state); };
}

}  // namespace dawn
