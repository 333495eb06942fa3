#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/core/MessageService.h"
#include "framework/core/SequenceSSM.h"

// The messages of the framework itself.
namespace dawn {

// A state of a loading sequence found no connection. To try again, put the states in place of the one that waits.
struct NoInternetMessage {
    std::shared_ptr<IStackStateMachine> loadingStateMachine;
    StackStates retryStates;
};

struct SelectedMessage {
    Handle<SceneObject> gameObject;
};
struct DestroyedMessage {
    Handle<SceneObject> gameObject;
};
// Tells when its object is destroyed.
class DestroyedMessageSender : public Behaviour {
    void OnDestroy() override { Message::Publish(DestroyedMessage{&Owner()}); }
};

// ---- services that others wait for: call PublishRegistered after ServicesRegistry::Register ----

template <class T>
struct ServiceRegisteredMessage {
    T* service;
};

template <class T>
void PublishRegistered(T& service) {
    Message::Publish(ServiceRegisteredMessage<T>{&service});
}

// The service that is there, or the next one. Never more than one.
template <class T>
Stream<T*> OnRegistered() {
    if (T* service = ServicesRegistry::Get<T>()) return Stream<T*>().StartWith(service).First();
    auto* messages = ServicesRegistry::Get<MessageService>();
    if (!messages) return {};
    return messages->Receive<ServiceRegisteredMessage<T>>()
        .Select([](auto& message) { return message.service; })
        .First();
}

}  // namespace dawn
