#pragma once

#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/popups/Confirmation.h"
#include "game/merge/MergeTwoService.h"
#include "game/ui/PriceButton.h"
#include "game/ui/ResourcePanels.h"

// The orders over the board, and who wants what.
namespace dawn {

// Shows one thing that is asked for. A tap explains it.
class GoalItemPanel : public UIElement<OrderGoalModel> {
public:
    SpriteLoader icon;
    Handle<SceneObject> reachedMark, storeMarker;
    Handle<Button> goalButton;
    Handle<SkinSwitcher> skinSwitcher;  // 0: it lies on the board, 1: not yet

    void Describe(Fields& fields) override;

protected:
    void OnShow(const OrderGoalModel& goal) override;
};

// Shows a client with his present wish.
class MergeTwoClientOrderPanel : public UIElement<OrdersChainModel> {
public:
    SpriteLoader clientIcon;
    Handle<PanelsLayout<GoalItemPanel>> goals;
    Handle<FigurePanel> reward;
    Handle<SceneObject> puzzleItem;  // shown when it is only a piece of somebody's card
    Handle<Button> claimButton;
    Handle<PriceButton> skipButton;
    Handle<SkinSwitcher> skinSwitcher;  // 0: everything is there, 1: not yet
    StylizableConfirmationContext confirmationScreenInfo, lastOrderScreenInfo;
    bool isClaimed = false;  // the client has what he wanted, and goes

    // The player gives what was asked for.
    struct Claim {
        MergeTwoClientOrderPanel* panel;
    };
    // He has paid for another wish, or for none.
    struct Skipped {};
    void Describe(Fields& fields) override;

protected:
    void OnShow(OrdersChainModel& chain) override;
};

// Shows a building that needs something of the board. A tap leads there.
class MergeTwoConstructionOrderPanel : public UIElement<ConstructionOrderModel> {
public:
    SpriteLoader facilityIcon;
    Handle<Button> redirectButton;
    Handle<GoalItemPanel> goalItem;
    Handle<SkinSwitcher> skinSwitcher;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const ConstructionOrderModel& order) override;
};

// Lists all orders, those that can be met first.
class MergeTwoOrdersSection : public UIElement<MergeTwoService>,
                              public IHierarchyHandler<MergeTwoClientOrderPanel::Claim>,
                              public IHierarchyHandler<MergeTwoClientOrderPanel::Skipped> {
public:
    Handle<PanelsLayout<MergeTwoConstructionOrderPanel>> constructionOrdersLayout;
    Handle<PanelsLayout<MergeTwoClientOrderPanel>> clientOrdersLayout;
    Handle<Label> nobodyText;
    AudioClipPlayback orderSound, claimSound;
    float claimTime = 0.7f;  // so many seconds until the next order shows

    void OnMessage(const MergeTwoClientOrderPanel::Claim& claim) override;
    void OnMessage(const MergeTwoClientOrderPanel::Skipped&) override { RefreshSoon(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(MergeTwoService& service) override;

private:
    void RefreshSoon();
    void Refresh();
    void RefreshClients();

    Handle<MergeTwoService> service;
    bool isWaiting = false;
};

}  // namespace dawn
