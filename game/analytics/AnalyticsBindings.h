#pragma once

#include "engine/content/Asset.h"
#include "framework/core/MessageService.h"

// Messages of libraries that know nothing of analytics become events here:
//
//     struct PurchaseCompletedHandler : AnalyticsMessageHandler<InAppValidatedMessage> { ... }
//
// and `bindings: ["PurchaseCompletedHandler"]` in content/analytics.json5.
namespace dawn {

class Types;

class IAnalyticsMessageHandler : public Object {
public:
    virtual void Handle(const AnyMessage& message) const = 0;
};

template <class T>
class AnalyticsMessageHandler : public IAnalyticsMessageHandler {
public:
    void Handle(const AnyMessage& message) const override {
        if (const T* mine = message.As<T>()) InnerHandle(*mine);
    }

protected:
    virtual void InnerHandle(const T& message) const = 0;
};

class AnalyticsMessagesBindings : public Asset {
public:
    std::vector<std::shared_ptr<IAnalyticsMessageHandler>> bindings;  // told in this order
    void Describe(Fields& fields) override;
};

void RegisterAnalytics(Types& types);

}  // namespace dawn
