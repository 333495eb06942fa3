/*
 * Asks the game cycle for an autosave ten frames after the element has hidden, and does nothing if
 * no cycle is registered by then.
 */
#include "framework/saves/SaveGameHideHandler.h"

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/session/IGameCycle.h"

namespace dawn {

// What else follows the hiding is saved too.
void SaveGameHideHandler::OnElementHidden(UIElementBase&, TransitionMode) {
    // The wait is not bound to the handler, so the lambda captures nothing of it.
    Frame::Get().AfterFrames(Lifetime::Forever(), 10, [] {
        if (auto* cycle = ServicesRegistry::Get<IGameCycle>()) cycle->TryCreateAutoSave();
    });
}

void SaveGameHideHandler::Describe(Fields& fields) { FIELDS(mode); }

}  // namespace dawn
