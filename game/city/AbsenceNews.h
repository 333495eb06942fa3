#pragma once

#include <string>
#include <vector>

#include "framework/assets/SpriteLoader.h"
#include "game/rewards/RewardDisplay.h"

namespace dawn {

// Somebody did something while the player was away.
struct AbsenceNews {
    std::vector<SpriteSource> who;  // three at most
    std::string what;
    RewardInfos brings;
    Callback<void()> take;  // gives him that, when he goes on
};

// The player comes back to his city, and one window tells him everything. Whoever has news adds them:
//
//     Message::Receive<WelcomeBackMessage>().Subscribe(life, [this](const WelcomeBackMessage& message) {
//         if (IsWon()) message.news.push_back({.what = "{back.raidWon}", ...});
//     });
struct WelcomeBackMessage {
    std::vector<AbsenceNews>& news;
};

}  // namespace dawn
