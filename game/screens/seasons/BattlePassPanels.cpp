/*
 * Draws the season's pass and the popup that sells its premium, and follows the model through
 * subscriptions tied to `showing`. BattlePassPanel shows the progress panel and a panel for each
 * level; a level panel hands its level to two side panels, and these claim the rewards. The pass
 * itself is looked up through Pass() where it is needed, so a panel has to cope with there being
 * none.
 */
#include "game/screens/seasons/BattlePassPanels.h"

#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/lists/Scrolling.h"
#include "game/effects/RewardFlight.h"
#include "game/seasons/SeasonSkins.h"
#include "game/seasons/SkinableEvent.h"

namespace dawn {

// Null both where there is no service and where the service holds no model, so callers check the
// result before they use it.
static std::shared_ptr<BattlePassModel> Pass() {
    return BattlePassService::Get() ? BattlePassService::Get()->Model().Get() : nullptr;
}

// ---- one level ----

void BattlePassSidePanel::OnShow(const BattlePassSide& side) {
    // Copied, because the side is a temporary made by the level panel. The click handler below
    // holds this pointer and so keeps the level alive.
    const auto level = side.level;
    rewards->ShowAll(AsRewardInfos(side.isPremium ? level->Config().premiumRewards : level->Config().commonRewards));
    (side.isPremium ? level->PremiumRewardState() : level->CommonRewardState())
        .Subscribe(showing, [this](RewardState now) {
            // The state's number is the skin's index, so the order of RewardState has to match the
            // order of the skins.
            skin->ActivateSkin(static_cast<int>(now));
            claimButton->Owner().SetActive(now == RewardState::Unclaimed);
        });
    claimButton->Clicks().Subscribe(showing, [this, level, isPremium = side.isPremium] {
        if (isPremium) level->ClaimPremium(&rewards->Owner());
        else level->ClaimCommon(&rewards->Owner());
    });
}
void BattlePassSidePanel::Describe(Fields& fields) { FIELDS(rewards, claimButton, skin); }

void BattlePassLevelPanel::OnShow(BattlePassLevel& level) {
    // Index counts from 0 and the label from 1: the level with index 0 reads "1".
    levelText->SetText(std::to_string(level.Index + 1));
    prevProgress->Owner().SetActive(level.Index == 0);
    common->Show(BattlePassSide{level.shared_from_this(), false});
    premium->Show(BattlePassSide{level.shared_from_this(), true});
    // Progress below 0 means that the level is still ahead. At -0.25 the main bar is held at 0,
    // the bar before it gets 0.75 and the skin is 1. At 0.5 the main bar gets 0.5 and the skin is
    // 0, or 2 with the premium.
    const auto refresh = [this, &level] {
        progress->SetValue(std::max(level.Progress().Get(), 0.0f));
        prevProgress->SetValue(level.Progress() + 1);
        levelSwitcher->ActivateSkin(level.Progress() < 0 ? 1 : Pass() && Pass()->IsPremium() ? 2 : 0);
    };
    level.Progress().Subscribe(showing, refresh);
    // The skin depends on the premium as well, so a change in the premium reward's state redraws
    // the level even while the progress stands still.
    level.PremiumRewardState().Changes().Subscribe(showing, refresh);
}

void BattlePassLevelPanel::Describe(Fields& fields) {
    FIELDS(levelText, prevProgress, progress, common, premium, levelSwitcher);
}

// ---- how far he is ----

void BattlePassProgressPanel::OnShow() {
    const auto pass = Pass();
    // Set both ways, so a panel that was switched off for want of a pass is switched on again once
    // OnShow finds one.
    Owner().SetActive(pass != nullptr);
    if (!pass) return;
    FlyRewardsTo(showing, TargetType::BattlePassExp, icon->Owner());
    DressForSeason(Owner(), showing);
    resourceBubbleInvoker->Show(ResourceBubble(Skin(Currency::BattlePassPoints)));
    timerText->Follow(showing, [] { return SkinableEventService::Get()->CurrentEventTimer(); });
    pass->IsPremium().Subscribe(showing, [this](bool isPremium) { skinSwitcher->ActivateSkin(isPremium ? 1 : 0); });
    Data(Currency::BattlePassPoints)->Amount().Subscribe(showing, [this] { Refresh(); });
    pass->CurrentLevel().Changes().Subscribe(showing, [this] { Refresh(); });
}

void BattlePassProgressPanel::Refresh() {
    // Looked up anew rather than captured, so a change of points that comes after the pass has
    // gone does nothing.
    const auto pass = Pass();
    if (!pass) return;
    const auto level = pass->CurrentLevel().Get();
    levelText->SetText(std::to_string(level->Index + 1));
    const bool isAtTheTop = level->LastLevel() && level->Progress() > 0;
    // The currency counts from the start of the pass, so the points of earlier levels are taken
    // off. With 250 owned, PrevPoints 200 and RequiredPoints 300, the label reads 50/100.
    const BigNumber points = Data(Currency::BattlePassPoints)->Amount().Get() - BigNumber(level->PrevPoints());
    pointsText->SetText(
        isAtTheTop ? "" : Format("{0}/{1}", points, BigNumber(level->RequiredPoints() - level->PrevPoints())));
    const float progress = level->Progress();
    // A progress of 0 or less is shown as the way up to this level: -0.3 fills the bar to 0.7, and
    // exactly 0 shows it full, not empty.
    progressBar->SetValue(progress > 0 ? progress : progress + 1, progressBar->Value() > 0);
}

void BattlePassProgressPanel::Describe(Fields& fields) {
    FIELDS(icon, levelText, pointsText, progressBar, timerText, resourceBubbleInvoker, skinSwitcher);
}

// ---- the ladder ----

void BattlePassPanel::OnShow() {
    const auto pass = Pass();
    if (!pass) return Hide();
    progressPanel->Show();
    levelsLayout->ShowAll(pass->Levels());
    pass->IsPremium().Subscribe(showing, [this](bool isPremium) { buyPremiumButton->Owner().SetActive(!isPremium); });
    buyPremiumButton->Clicks().Subscribe(showing, [] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<BattlePassBuyPremiumPopup>(), {}, {.force = true});
    });
    Message::Receive<BattlePassBremiumBoughtMessage>().Subscribe(showing, [this] { ScrollToItem(*levelsLayout, 0); });
    // Opens at the first level with something to claim, or else at the current one. The level's
    // Index is used as its place in the layout, so the two have to agree.
    const auto first = std::ranges::find_if(pass->Levels(), [](const auto& level) { return level->CanClaim(); });
    const auto shown = first == pass->Levels().end() ? pass->CurrentLevel().Get()->Index : (*first)->Index;
    // The target is captured by value: what is claimed before the next frame doesn't move it.
    Frame::Get().Next(showing, [this, shown] { ScrollToItem(*levelsLayout, static_cast<size_t>(shown)); });
}

void BattlePassPanel::OnHide() {
    progressPanel->Hide();
    levelsLayout->Hide();
}

void BattlePassPanel::Describe(Fields& fields) { FIELDS(progressPanel, buyPremiumButton, levelsLayout); }

// ---- the premium ----

void BattlePassRewardPanel::OnShow(const SummedReward& summed) {
    rewardPanel->Show(summed.reward);
    rewardPanel->label->Owner().SetActive(false);  // that of one level
    amountText->SetText(summed.amount.ToString());
}
void BattlePassRewardPanel::Describe(Fields& fields) { FIELDS(rewardPanel, amountText); }

void BattlePassBuyPremiumPopup::OnShow() {
    const auto pass = Pass();
    if (!pass) return Hide();
    std::vector<SummedReward> all;
    for (const auto& [reward, amount] : pass->GetSummaryPremiumRewards()) all.push_back({reward, amount});
    rewardLayout->ShowAll(all);
    timerText->Follow(showing, [] { return SkinableEventService::Get()->CurrentEventTimer(); });
    buyButton->Show(buyConfig.Get());
    Message::Receive<BattlePassBremiumBoughtMessage>().Subscribe(showing, [this] { Hide(); });
    // The rewards are summed once, on opening, so the popup goes as soon as another event takes
    // over and the sums no longer belong to it.
    SkinableEventService::Get()->CurrentEventType().Changes().Subscribe(showing, [this] { Hide(); });
}
void BattlePassBuyPremiumPopup::Describe(Fields& fields) { FIELDS(rewardLayout, timerText, buyButton, buyConfig); }

}  // namespace dawn
