/*
 * Keeps the player's id in the device settings and makes a new one where none is stored.
 */
#include "framework/session/UserIdService.h"

#include "engine/frame/Frame.h"
#include "engine/random/Random.h"
#include "engine/system/Device.h"

namespace dawn {

namespace {
constexpr const char* Key = "UserIdCache";
}

UserIdService& UserIdService::Get() { return Frame::Get().Own<UserIdService>(); }

UserIdService::UserIdService() {
    userId = Device::Get().settings.Get(Key, "");
    // A new id is only in memory until MarkUserIdSet stores it; a run that ends before that leaves
    // the next start to make another.
    if (userId->empty()) userId = NewGuid();
}

void UserIdService::MarkUserIdSet() const { Device::Get().settings.Set(Key, userId.Get()); }

void UserIdService::UpdateUserId(std::string id) {
    userId = std::move(id);
    MarkUserIdSet();
}

}  // namespace dawn
