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
inline void PublishSelected(const Behaviour& sender) { Message::Publish(SelectedMessage{&sender.Owner()}); }
inline void PublishDestroyed(const Behaviour& sender) { Message::Publish(DestroyedMessage{&sender.Owner()}); }

// Tells when its object is destroyed.
class DestroyedMessageSender : public Behaviour {
    void OnDestroy() override { PublishDestroyed(*this); }
};

// ---- services that others wait for: call PublishRegistered after ServicesRegistry::Register ----

template <class T>
struct ServiceRegisteredMessage {
    T* service;
};
template <class T>
struct ServiceUnregisteredMessage {
    T* service;
};

template <class T>
void PublishRegistered(T& service) {
    Message::Publish(ServiceRegisteredMessage<T>{&service});
}
template <class T>
void PublishUnregistered(T& service) {
    Message::Publish(ServiceUnregisteredMessage<T>{&service});
}

namespace detail {
template <class News, class T>
Stream<T*> NextServiceOf() {
    auto* messages = ServicesRegistry::Get<MessageService>();
    if (!messages) return {};
    return messages->Receive<News>().Select([](auto& message) { return message.service; }).First();
}
}  // namespace detail

// Gives the service that is there, or the next one, and then ends.
template <class T>
Stream<T*> OnRegistered() {
    if (T* service = ServicesRegistry::Get<T>()) return Stream<T*>().StartWith(service).First();
    return detail::NextServiceOf<ServiceRegisteredMessage<T>, T>();
}
// Gives the next service that says that it goes, whether or not one is there now.
template <class T>
Stream<T*> OnUnregistered() {
    return detail::NextServiceOf<ServiceUnregisteredMessage<T>, T>();
}

}  // namespace dawn
