#pragma once

#include <string>

#include "engine/reactive/Property.h"

namespace dawn {

// The anonymous id by which outside services know the player. It is made at the first start, and moves to other devices
// with the saved game.
class UserIdService {
public:
    static UserIdService& Get();  // of the running game

    UserIdService();
    const Property<std::string>& UserId() const { return userId; }
    // Keeps a new id for later starts, once all services have begun with it.
    void MarkUserIdSet() const;
    void UpdateUserId(std::string id);

private:
    Property<std::string> userId;
};

}  // namespace dawn
