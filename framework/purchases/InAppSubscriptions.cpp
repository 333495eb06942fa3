/*
 * Asks the platform's store which subscriptions are paid for and lets the configurations act on
 * it. ResolveAllSubscriptions first refreshes each status, then applies one voice per group, or
 * each subscription that has no group.
 */
#include "framework/purchases/InAppSubscriptions.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"

namespace dawn {

void InAppSubscriptionConfig::ResolveStatus() {
    const StoreProductPtr product = Product();
    if (!product) status = SubscriptionStatus::NotReady;
    else if (product->receipt.empty()) status = SubscriptionStatus::NotSubscribed;
    else
        status = Outside::Get().store.IsSubscribed(ProductId()) ? SubscriptionStatus::Subscribed
                                                                : SubscriptionStatus::NotSubscribed;
}

TimeSpan InAppSubscriptionConfig::TimeLeft() const {
    return Outside::Get().store.PaidUntil(ProductId()) - Device::Get().utcTime();
}

// Relies on the order of the enum's values: a week that is NotSubscribed (1) and a month that is
// Subscribed (2) give Subscribed.
SubscriptionStatus InAppSubscriptionGroup::Status() const {
    SubscriptionStatus best = SubscriptionStatus::NotReady;
    for (const auto& each : subscriptions) best = std::max(best, each->Status());
    return best;
}

// Needs at least one subscription, since `back` of an empty list is undefined; Describe demands
// that.
InAppSubscriptionConfig* InAppSubscriptionGroup::Speaker() const {
    const auto found = std::ranges::find_if(subscriptions, [](const auto& each) { return each->IsSubscribed(); });
    return found != subscriptions.end() ? found->Get() : subscriptions.back().Get();
}

void InAppSubscriptionGroup::Describe(Fields& fields) { FIELD(subscriptions, AtLeast(1)); }

void ResolveAllSubscriptions() {
    const auto groups = Assets::Get().FindAll<InAppSubscriptionGroup>();
    const auto all = Assets::Get().FindAll<InAppSubscriptionConfig>();
    // All statuses must be fresh before any is applied, because Speaker compares the members of a
    // group.
    for (InAppSubscriptionConfig* each : all) each->ResolveStatus();
    for (InAppSubscriptionConfig* each : all) {
        auto hasIt = [each](const InAppSubscriptionGroup* group) {
            return std::ranges::count(group->subscriptions, each, &Handle<InAppSubscriptionConfig>::Get) > 0;
        };
        const auto group = std::ranges::find_if(groups, hasIt);
        // Only the speaker acts for its group. Otherwise a week that isn't subscribed could take
        // away what the month has just given.
        if (group == groups.end() || (*group)->Speaker() == each) each->ApplyCurrentStatus();
    }
}

}  // namespace dawn
