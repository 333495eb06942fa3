#pragma once

#include "game/ads/RewardedAds.h"
#include "game/drifters/Bargains.h"
#include "game/screens/events/RouletteScreen.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/ui/AdsButton.h"

// How the player trades with a drifter: one panel for each way.
namespace dawn {

// Offers a present.
class FreeDrifterExchangeModePanel : public UIElement<FreeDrifterExchange> {
public:
    Handle<RewardPanel> reward;
    Handle<Button> takeButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(FreeDrifterExchange& exchange) override;
};

// ---- trades with one or several options ----

class DrifterExchangeOptionPanel : public UIElement<ExchangeOption> {
public:
    Handle<PricePanel> cost;
    Handle<RewardPanel> reward;
    Handle<Label> nameText;
    Handle<Button> button;
    Handle<SkinSwitcher> skinSwitcher;  // 1 chosen
    void Describe(Fields& fields) override;

protected:
    void OnShow(ExchangeOption& option) override;
};
struct DrifterOptionChosen {
    DrifterExchangeOptionPanel* panel;
};

class TradeDrifterModePanel : public UIElement<DrifterController>, public IHierarchyHandler<DrifterOptionChosen> {
public:
    Handle<PanelsLayout<DrifterExchangeOptionPanel>> options;
    Handle<PriceButton> tradeButton;
    Handle<AdsButton> adsButton;
    Handle<Label> chooseText;  // asks him to choose; after that it says why there may be less
    Handle<Label> doubleText;  // says what there is for a video

    // The object from which the reward flies.
    SceneObject* ExchangeTarget() const;
    void OnMessage(const DrifterOptionChosen& chosen) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(DrifterController& drifter) override;
    void OnHide() override;

private:
    void Select(int index);
    void Trade(int index, bool isDoubled);
    std::shared_ptr<TradeDrifterExchange> exchange;
    bool hasAds = false, isTraded = false;
    int selected = -1;
};

// ---- the wheel of fortune ----

// The prize is given as soon as the turn was paid for. Then the wheel turns.
class RouletteExchangeDrifterModePanel : public UIElement<RouletteDrifterExchange> {
public:
    Handle<RouletteCylinderPanel> cylinder;
    Handle<PriceButton> rollButton;

    bool IsHideBlocked() const { return isSpinning; }
    Stream<Unit> OnStopped() const { return stopped.Stream(); }
    SceneObject* ExchangeTarget() const;
    void Describe(Fields& fields) override;

protected:
    void OnShow(RouletteDrifterExchange& exchange) override;
    void OnHide() override { isSpinning = false; }

private:
    void ShowCylinder(int shot);
    void Roll(RouletteDrifterExchange& exchange);
    RewardInfos rewards;
    int target = 0;
    bool isSpinning = false;
    Subject<Unit> stopped;
};

}  // namespace dawn
