/*
 * Pays what was earned when something ends, and keeps the news of it until a screen tells the
 * player. PayAtTheEnd claims the rewards at once and adds a piece of news to the Untold that the
 * Frame owns. The first piece starts ShowWhenFree for the NewsPopup, and later ones join it.
 * TakeUntoldNews hands the list over and ends the waiting.
 */
#include "game/city/AbsenceNews.h"

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/Unasked.h"
#include "framework/ui/Screens.h"
#include "game/rewards/RewardSummary.h"

namespace dawn {

namespace {

struct Untold {
    std::vector<AbsenceNews> news;
    Lifetime waiting;  // for a moment when the player is free
};

}  // namespace

void ShowWhenFree(Lifetime& life, const std::string& screen, const Value& context, UiCommand command) {
    const auto waiting = std::make_shared<Lifetime>();
    waiting->EndWith(life);
    command.cancel = CancellationToken(*waiting);
    // The waiting ends only when the screen really appeared. If it comes back null, the next
    // frames try again.
    command.callback = [waiting, tell = std::move(command.callback)](UIElementBase* shown) {
        if (!shown) return;
        waiting->End();
        IgnoreFirstTaps(*shown);
        if (tell) tell(shown);
    };
    // Waits for a city, without a battle over it. No request waits meanwhile, for the way home would refuse it.
    Frame::Get().On(FrameStep::Late).Subscribe(*waiting, [screen, context, command] {
        UiManager& ui = UiManager::Get();
        if (ui.IsShowing(Screens::GameView) && IsPlayerFree())
            ui.ShowUiElement(UiElementInfo::Named(screen), context, command);
    });
}

void PayAtTheEnd(Lifetime& whileLoaded, const EndOf& end, const std::vector<RewardInfo>& earned,
                 const CurrencyAddContext& context, Rewards paid) {
    for (const RewardInfo& info : earned) {
        Guarded(end.text, [&] {
            const auto reward = info.CreateReward();
            const bool isOfCity = info.IsCurrency() && IsCenterResource(info.type);
            reward->Claim(isOfCity ? CurrencyAddContext::Ignore() : context);
            // Reached only after Claim has returned, so a reward that throws is not announced as
            // paid.
            paid.push_back(reward);
        });
    }
    if (paid.empty()) return;
    auto& untold = Frame::Get().Own<Untold>();
    // One window is enough for all news, so only the first piece starts the waiting.
    if (untold.news.empty()) {
        whileLoaded.Add(Subscription([] { TakeUntoldNews(); }));
        ShowWhenFree(untold.waiting, "NewsPopup", {}, {.priority = UiPriorities::Highest});
    }
    untold.news.push_back({.who = {{{.guid = end.sign}}},
                           .what = LocalizableText{end.text}.Localize(),
                           .brings = ListTogether(paid),
                           .take = [paid] {
                               for (const auto& reward : paid) reward->OnAfterClaimed();
                           }});
}

std::vector<AbsenceNews> TakeUntoldNews() {
    auto& untold = Frame::Get().Own<Untold>();
    // Ends the waiting too, or the popup would still open with nothing left to tell.
    untold.waiting.Renew();
    return std::exchange(untold.news, {});
}

}  // namespace dawn
