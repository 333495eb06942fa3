#include "engine/reactive/Property.h"

namespace dawn::detail {

struct PropertySource::Current : StreamSource {
    const void* value;  // none once the property is gone
    HandOut handOut;
    std::shared_ptr<SubjectSource> changes = std::make_shared<SubjectSource>();

    Current(const void* value, HandOut handOut) : value(value), handOut(handOut) {}

    Subscription Subscribe(Observer observer) override {
        if (!value) return {};
        // First, so that a change made by the callback reaches it.
        Subscription subscription = changes->Subscribe(observer);
        try {
            handOut(value, [](const void* copy, void* to) { static_cast<Observer*>(to)->next(copy); }, &observer);
        } catch (...) {
            subscription.End();
            throw;
        }
        return subscription;
    }
};

PropertySource::PropertySource(const void* value, HandOut handOut)
    : current(std::make_shared<Current>(value, handOut)) {}
PropertySource::~PropertySource() { current->value = nullptr; }

Source PropertySource::Stream() const { return current; }
Source PropertySource::Changes() const { return current->changes; }

// A subscriber may destroy the property: nothing of it is touched after the call.
void PropertySource::Publish() const {
    SubjectSource& changes = *current->changes;
    if (!changes.HasSubscribers()) return;
    const auto emit = [](const void* copy, void* to) { static_cast<SubjectSource*>(to)->Emit(copy); };
    current->handOut(current->value, emit, &changes);
}

}  // namespace dawn::detail
