#pragma once

#include <string>
#include <vector>

namespace dawn {

// The player is about to leave his city for good, and hears first what stays behind. Whoever has something that ends
// with the city adds a sentence:
//
//     Message::Receive<LeavingCityMessage>().Subscribe(life, [this](const LeavingCityMessage& message) {
//         if (IsOn()) message.ends.push_back(LocalizableText{"{bell.stays}"}.Localize());
//     });
struct LeavingCityMessage {
    std::vector<std::string>& ends;
};

}  // namespace dawn
