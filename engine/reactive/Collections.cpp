/*
 * Makes the subjects of a collection on demand, and tells of a change before the number of
 * members.
 */
#include "engine/reactive/Collections.h"

namespace dawn::detail {

CollectionStreams::CollectionStreams(int count) : streams(std::make_shared<Streams>(count)) {}

const std::shared_ptr<SubjectSource>& CollectionStreams::Of(Change change) const {
    auto& subject = streams->subjects[static_cast<size_t>(change)];
    if (!subject) subject = std::make_shared<SubjectSource>();
    return subject;
}

bool CollectionStreams::HasSubscribers(Change change) const {
    const auto& subject = streams->subjects[static_cast<size_t>(change)];
    return subject && subject->HasSubscribers();
}

void CollectionStreams::Tell(Change change, int count, const void* item) const {
    auto keep = streams;
    keep->currentCount = count;
    if (HasSubscribers(change)) keep->subjects[static_cast<size_t>(change)]->Emit(item);
    // Read again, for a subscriber may have changed the collection: when an Add from 2 to 3 sets
    // off a Remove, count stays 2 and the 3 is never published.
    keep->count = keep->currentCount;
}

}  // namespace dawn::detail
