/*
 * Carries messages about one entity from publishers to subscribers through that entity's
 * RxController. Subscribing creates the controller and one source per alias; publishing only looks
 * them up, so a message without a subscriber creates nothing and is dropped. After Disable,
 * Receive throws while Publish finds no source and does nothing.
 */
#include "framework/entities/EntityRx.h"

namespace dawn {

detail::Source RxController::Receive(TypeAlias alias) {
    if (isDisposed) throw Disposed("RxController");
    if (const auto* found = notifiers.Find(alias)) return *found;
    return notifiers.Add(alias, std::make_shared<detail::SubjectSource>());
}

void RxController::Publish(TypeAlias alias, const void* message) {
    if (const auto* found = notifiers.Find(alias)) {
        // A subscriber may disable the controller, which clears notifiers; this copy keeps the
        // source alive until Emit returns.
        auto keep = *found;
        keep->Emit(message);
    }
}

void RxController::Disable() {
    isDisposed = true;
    notifiers.Clear();
}

void detail::PublishAny(const Entity& entity, TypeAlias alias, const void* message) {
    if (auto* rx = entity.GetExistingController<RxController>()) rx->Publish(alias, message);
}

Stream<Changed<Component>> detail::OnChanged(Entity& entity, TypeAlias alias, bool notifyCurrent) {
    Stream<Changed<Component>> changes(entity.GetOrCreateController<RxController>().Receive(alias));
    Component* current = notifyCurrent ? entity.GetInstanceComponent(alias) : nullptr;
    return current ? changes.StartWith(Changed<Component>{&entity, current}) : changes;
}

void PublishPreDestroy(Entity& entity, MainController* destroyable) {
    PublishMessage(entity, PreDestroy{&entity, destroyable});
}

Stream<PreDestroy> OnPreDestroy(Entity& entity) { return OnMessage<PreDestroy>(entity).First(); }

}  // namespace dawn
