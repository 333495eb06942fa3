#pragma once

#include "framework/purchases/PurchaseButton.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/subscriptions/OneTimeSubscriptions.h"

// The screens of subscriptions that are paid for once, and run for some days.
namespace dawn {

class OneTimeSubscriptionScreen : public UIElement<> {
public:
    Handle<Label> descriptionLabel, dailyGemsCount, totalGemsCount, dailyKeysCount, totalKeysCount, buildersLabel,
        offlineIncomeLabel, noAdsLabel;
    Handle<Label> timerText;
    Handle<ProgressBar> progressBar;
    Handle<SceneObject> keys, running;
    Handle<RewardLayout> rewards;
    Handle<Image> claimedImage;  // shown beside them, once they are his
    Handle<PurchaseButton> buyButton;
    Handle<Button> claimButton;
    Handle<SkinSwitcher> skinSwitcher;  // 1 while it runs
    void Describe(Fields& fields) override;

protected:
    bool CanShow(const Value& context) const override;
    void OnShow() override;

private:
    void ShowContent(OneTimeSubscriptionConfig& config);
    void ShowState();
    bool wasActive = false;
};

// The button over the city. It shows what there is to take today, or what is new.
class OneTimeSubscriptionViewPanel : public UIElement<> {
public:
    Handle<Button> button;
    Handle<SceneObject> badge;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

void RegisterSubscriptionScreens(Types& types);

}  // namespace dawn
