/*
 * Builds the untyped operators that join values of several streams or several moments. The state
 * of each subscriber is captured by the callbacks on its link, and values are kept as copies,
 * since the emitted pointer may not outlast the call.
 */
#include "engine/reactive/Combine.h"

#include <algorithm>

#include "engine/base/Errors.h"

namespace dawn {

namespace detail {

Source CombineLatest(std::vector<Source> sources, std::vector<KeepValue> keep, Join join) {
    return Operator([=](Link& link) {
        auto latest = std::make_shared<KeptValues>(sources.size());
        Receiver next = [&link](const void* combined) { link.Next(combined); };
        // Otherwise a source that ends inside Attach would finish the link before the others are
        // attached.
        link.Hold();
        for (size_t i = 0; i < sources.size(); ++i) {
            link.Attach(sources[i], [=, keep = keep[i]](const void* value) {
                (*latest)[i] = keep(value);
                if (std::find(latest->begin(), latest->end(), nullptr) != latest->end()) return;
                // A copy, for the subscriber may set off another source, which writes to latest
                // during the join.
                const KeptValues values = *latest;
                join(values, next);
            });
        }
        link.Release();
    });
}

Source WhenAllEnded(std::vector<Source> sources) {
    return Operator([=](Link& link) {
        // The extra one stands for the loop below: three streams start at 4, and none at all gives
        // the value at once.
        auto open = std::make_shared<size_t>(sources.size() + 1);
        Callback<void()> ended = [&link, open] {
            Unit unit;
            if (--*open == 0) link.FinishWith(&unit);
        };
        for (const Source& source : sources) link.Attach(source, [](const void*) {}, ended);
        ended();
    });
}

Source Groups(Source source, int count, KeepValue keep, Join join) {
    if (count < 1) throw ArgumentOutOfRange("count");
    return Operator([=](Link& link) {
        Receiver next = [&link](const void* joined) { link.Next(joined); };
        link.Attach(source, [=, group = KeptValues()](const void* value) mutable {
            group.push_back(keep(value));
            // Emptied before the join, so a value that comes meanwhile starts a new group. With a
            // count of 3, the seventh of seven values is never handed on.
            if (group.size() == static_cast<size_t>(count)) join(std::exchange(group, {}), next);
        });
    });
}

}  // namespace detail

}  // namespace dawn
