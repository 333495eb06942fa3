#include "game/city/AbsenceNews.h"

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"
#include "game/rewards/RewardSummary.h"

namespace dawn {

namespace {

struct Untold {
    std::vector<AbsenceNews> news;
    Lifetime waiting;  // for a moment when the player is free
};

// Adds up rewards of one kind. Chests are shown as they are, for he opens them himself.
RewardInfos Together(const std::vector<RewardInfo>& infos, const Rewards& rewards) {
    RewardSummary summary;
    for (const auto& reward : rewards) summary.Add(*reward);
    RewardInfos all = summary.GetAll(nullptr);
    OrderedMap<const IRewardItem*, int> chests;
    for (const RewardInfo& info : infos) {
        if (info.RewardType() == RewardType::Chest) chests[info.item.Get()] += info.amount;
    }
    for (const auto& [chest, amount] : chests) all.push_back(chest->AsRewardInfo(amount));
    return all;
}

}  // namespace

void PayAtTheEnd(Lifetime& whileLoaded, const EndOf& end, const std::vector<RewardInfo>& earned,
                 const CurrencyAddContext& context) {
    Rewards paid;
    for (const RewardInfo& info : earned) {
        Guarded(end.text, [&] {
            const auto reward = info.CreateReward();
            const bool isOfCity = info.IsCurrency() && IsCenterResource(info.type);
            reward->Claim(isOfCity ? CurrencyAddContext::Ignore() : context);
            paid.push_back(reward);
        });
    }
    if (paid.empty()) return;
    auto& untold = Frame::Get().Own<Untold>();
    if (untold.news.empty()) {
        whileLoaded.Add(Subscription([] { TakeUntoldNews(); }));
        // Waits for a city, without a battle over it. No request waits meanwhile, for the way home would refuse it.
        Frame::Get().On(FrameStep::Late).Subscribe(untold.waiting, [&untold] {
            UiManager& ui = UiManager::Get();
            if (!ui.IsShowing(Screens::GameView) || !IsPlayerFree()) return;
            ui.ShowUiElement(UiElementInfo::Named("NewsPopup"), {},
                             {.priority = UiPriorities::Highest, .cancel = CancellationToken(untold.waiting)});
        });
    }
    untold.news.push_back({.who = {{{.guid = end.sign}}},
                           .what = LocalizableText{end.text}.Localize(),
                           .brings = Together(earned, paid),
                           .take = [paid] {
                               for (const auto& reward : paid) reward->OnAfterClaimed();
                           }});
}

std::vector<AbsenceNews> TakeUntoldNews() {
    auto& untold = Frame::Get().Own<Untold>();
    untold.waiting.Renew();
    return std::exchange(untold.news, {});
}

}  // namespace dawn
