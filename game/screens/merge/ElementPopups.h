#pragma once

#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/values/TimerText.h"
#include "game/screens/merge/BoardBehaviour.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/ui/AdsButton.h"
#include "game/ui/PriceButton.h"

// What things of the board are, where they come from and what they cost.
namespace dawn {

// Explains the thing, over whatever is open. Does nothing for none.
void ShowElementInfo(ElementModel* element);
// Opens the board's store, at that thing if there is one.
void ShowMergeStore(ElementModel* element = nullptr);

// A thing in a list, and how it is shown.
struct GridItem {
    enum Status { Common, Active /* the one that is explained */, Hidden /* the player hasn't seen it yet */ };
    Status status = Common;
    Handle<ElementModel> element;
};
class MergeTwoElementPanel : public UIElement<GridItem> {
public:
    SpriteLoader icon;
    Handle<Label> gradeText;
    Handle<SkinSwitcher> skinSwitcher;   // by its status
    Handle<Button> infoButton;           // only for spawners
    Handle<PriceButton> purchaseButton;  // shown while the store has it
    Handle<SceneObject> arrow;           // shown when two of the one before make this one
    LocalizableText boughtText;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const GridItem& item) override;
};

class MergeTwoElementInfoPopup : public UIElement<ElementModel> {
public:
    Handle<Label> titleText, descriptionText, sourceText, noSourcesText;
    SpriteLoader icon;
    Handle<PanelsGrid<MergeTwoElementPanel>> groupGrid, sourcesLayout;
    Handle<Button> showStoreButton;
    LocalizableText sourceTitle, produceTitle;  // the titles of where it comes from, and of what comes out of it

    void Describe(Fields& fields) override;

protected:
    void OnShow(ElementModel& element) override;

private:
    void ShowArrows();
    void ShowSources(ElementModel& element);
    void FollowStore(ElementModel& element);

    Handle<ElementModel> soldInStore;  // the thing of its group that the store has
};

// Shows the thing that the player has selected, and what he can do with it.
class MergeTwoInfoPanel : public UIElement<BoardBehaviour> {
public:
    Handle<Label> nameText, mergeText;
    Handle<Button> infoButton, sellButton;
    Handle<Label> sellText;
    SpriteLoader sellIcon;  // what is paid for it
    Handle<PriceButton> skipTimerButton;
    Handle<AdsButton> skipTimerAdsButton;
    LocalizableText nothingText, canMergeText, maxLevelText, blockedText, closedText, timerText, bubbleText, skipText,
        popText, sellForText, removeText;

    void Describe(Fields& fields) override;

protected:
    void OnShow(BoardBehaviour& board) override;

private:
    void ShowTile(BoardBehaviour& board);
    void ShowTimer(const ElementPtr& element);

    Lifetime tile;
};

// Shows what was earned and waits for a place on the board. A tap puts it there.
class MergeTwoRewardPanel : public UIElement<MergeTwoService> {
public:
    SpriteLoader icon;
    Handle<Button> button;
    Handle<Label> counterText, hereText;

    void Describe(Fields& fields) override;

protected:
    void OnShow(MergeTwoService& service) override;
};

}  // namespace dawn
