/*
 * Numbers each message type when it is first used, and keeps that type's subject at that place in
 * a list.
 */
#include "framework/core/MessageService.h"

#include "engine/base/Errors.h"

namespace dawn {

size_t MessageService::NextIndex() {
    // Shared by all services, so a type has the same index in each of them.
    static size_t next = 0;
    return next++;
}

const std::shared_ptr<detail::SubjectSource>& MessageService::SubjectAt(size_t index) {
    // Growing can leave empty places for types that nobody has asked to receive; Publish checks
    // for them.
    if (index >= subjects.size()) subjects.resize(index + 1);
    if (!subjects[index]) subjects[index] = std::make_shared<detail::SubjectSource>();
    return subjects[index];
}

MessageService& Message::Service() {
    auto* service = ServicesRegistry::Get<MessageService>();
    if (!service) throw InvalidOperation("there is no message service");
    return *service;
}

}  // namespace dawn
