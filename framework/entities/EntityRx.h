#pragma once

#include "framework/core/MessageService.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityController.h"

// Following an entity without asking it again and again.
//
//     OnChanged<LockComponent>(module).Subscribe(UntilDisabled(module), [](Changed<LockComponent> change) { ... });
//     PublishChanged(lock, module);
namespace dawn {

template <class T>
struct Changed {
    Entity* entity;
    T* component;
};

// The entity's controllers are about to go. All of them still work.
struct PreDestroy {
    Entity* entity;
    dawn::MainController* destroyable;  // none for an entity without one
};

template <class T>
struct Initialized {
    T* inited;
};

// Passes on the messages that concern one entity. It is there from the first subscription on.
class RxController : public EntityController {
public:
    int DisablePriority() const override { return 0; }
    void Disable() override;

    detail::Source Receive(TypeAlias alias);
    void Publish(TypeAlias alias, const void* message);

private:
    TypeAliasCollection<std::shared_ptr<detail::SubjectSource>> notifiers{20};
    bool isDisposed = false;
};

// Keeps what ends when the entity's controllers are disabled, before any of them.
class DisposableController : public EntityController {
public:
    int DisablePriority() const override { return 100; }
    void Disable() override { life.End(); }
    Lifetime life;
};

// Ends when the entity's controllers are disabled.
inline Lifetime& UntilDisabled(Entity& entity) { return entity.GetOrCreateController<DisposableController>().life; }

namespace detail {
Stream<Changed<Component>> OnChanged(Entity& entity, TypeAlias alias, bool notifyCurrent);
void PublishAny(const Entity& entity, TypeAlias alias, const void* message);
}  // namespace detail

// With `notifyCurrent`, every subscriber first gets the component that is there when it subscribes.
template <class T>
Stream<Changed<T>> OnChanged(Entity& entity, bool notifyCurrent = false) {
    return detail::OnChanged(entity, TypeAliasOf<T>(), notifyCurrent).Select([](const Changed<Component>& change) {
        return Changed<T>{change.entity, static_cast<T*>(change.component)};
    });
}
inline void PublishChanged(Component& component, Entity& entity) {
    Changed<Component> change{&entity, &component};
    detail::PublishAny(entity, TypeAliasOf(component), &change);
}

// Gives any other message with an alias, for those who follow this entity.
template <class T>
Stream<T> OnMessage(Entity& entity) {
    return Stream<T>(entity.GetOrCreateController<RxController>().Receive(TypeAliasOf<T>()));
}
template <class T>
void PublishMessage(const Entity& entity, const T& message) {
    detail::PublishAny(entity, TypeAliasOf<T>(), &message);
}

void PublishPreDestroy(Entity& entity, MainController* destroyable = nullptr);
// Tells once, before the entity's controllers go.
Stream<PreDestroy> OnPreDestroy(Entity& entity);

// Gives each controller of that class as soon as it is ready.
template <class T>
Stream<T*> OnInitialized(MessageService* service = nullptr) {
    if (!service) service = ServicesRegistry::Get<MessageService>();
    return service->Receive<Initialized<T>>().Select([](const Initialized<T>& message) { return message.inited; });
}
template <class T>
void EntityController::PublishInitialized(T& inited) {
    if (MessageService* service = DimensionsUtility::GetDimensionBroker(*entity))
        service->Publish(Initialized<T>{&inited});
}

}  // namespace dawn
