#pragma once

#include <string>
#include <vector>

#include "framework/assets/SpriteLoader.h"
#include "framework/ui/UiManager.h"
#include "game/rewards/RewardInfo.h"

namespace dawn {

// Somebody did something while the player was away.
struct AbsenceNews {
    std::vector<SpriteSource> who;  // three at most
    std::string what;
    RewardInfos brings;
    Callback<void()> take = [] {};  // gives him what this news brings, when he goes on
};

// The player comes back to his city, and one window tells him everything. Whoever has news adds them:
//
//     Message::Receive<WelcomeBackMessage>().Subscribe(life, [this](const WelcomeBackMessage& message) {
//         if (IsOver()) message.news.push_back({.what = "{back.raidWaits}", ...});
//     });
struct WelcomeBackMessage {
    std::vector<AbsenceNews>& news;
};

// Whatever ends (a season, the first seven days, a subscription) first pays what the player has earned in it, and says
// so. He has it at once, and `paid` already. He hears of it when he is free; whoever was away hears of it with all
// else:
//
//     PayAtTheEnd(UntilDisabled(e), {.sign = "🎖️", .text = "{season.over}"}, earned, CurrencyAddContext("season"));
struct EndOf {
    const char *sign, *text;
};
void PayAtTheEnd(Lifetime& whileLoaded, const EndOf& end, const std::vector<RewardInfo>& earned,
                 const CurrencyAddContext& context, Rewards paid = {});
// Opens a screen once the player is free in a city, however many places he goes to until then.
void ShowWhenFree(Lifetime& life, const std::string& screen, const Value& context, UiCommand command = {});
// What nobody has told him yet. For the screens that do.
std::vector<AbsenceNews> TakeUntoldNews();

}  // namespace dawn
