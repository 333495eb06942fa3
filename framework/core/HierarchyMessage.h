#pragma once

#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

// A panel tells the screen that it lies in what happened, without knowing which screen that is.
//
//     SendHierarchy(*this, ElementChosen{element});
//
//     class MergeScreen : public UIElement, public IHierarchyHandler<ElementChosen> {
//         void OnMessage(const ElementChosen& message) override { ... }
template <class T>
class IHierarchyHandler {
public:
    virtual ~IHierarchyHandler() = default;
    virtual void OnMessage(const T& message) = 0;
};

// Sends a message to the nearest object that handles such ones, from that one upwards, and no further.
template <class T>
void SendHierarchyFrom(const SceneObject* first, const T& message) {
    for (const SceneObject* object = first; object; object = object->Parent()) {
        bool isHandled = false;
        for (const Handle<Behaviour>& behaviour : object->Behaviours()) {
            auto* handler = As<IHierarchyHandler<T>>(behaviour.Get());
            if (!handler || !behaviour->IsActiveAndEnabled()) continue;
            isHandled = true;
            Guarded("message to a parent", [&] { handler->OnMessage(message); });
        }
        if (isHandled) return;
    }
}
// Sends a message upwards, but never to a handler on the sender's own object.
template <class T>
void SendHierarchy(const Behaviour& sender, const T& message) {
    SendHierarchyFrom(sender.Owner().Parent(), message);
}

}  // namespace dawn
