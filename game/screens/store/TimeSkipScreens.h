#pragma once

#include "framework/ui/lists/PanelsLayout.h"
#include "game/rewards/TimeSkips.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/ui/CountPanel.h"
#include "game/ui/PriceButton.h"

// Sells boxes of supplies for gems.
namespace dawn {

class TimeSkipPanel : public UIElement<TimeSkipType> {
public:
    SpriteLoader picture;
    Handle<Label> title, timer;
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnShow(TimeSkipType type) override;
};

// Lists the time skips of the store.
class TimeSkipCollection : public UIElement<> {
public:
    Handle<Label> header;
    Handle<PanelsGrid<TimeSkipPanel>> panels;
    int minCenterIndex = 0;  // before that city the player has no bag to put them into
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// Asks how many time skips the player wants, and sells them.
class TimeSkipPopup : public UIElement<TimeSkipType> {
public:
    SpriteLoader picture;
    Handle<Label> title, description;
    Handle<RewardLayout> contents;  // what they would bring now
    Handle<CountPanel> quantity;
    Handle<PriceButton> buyButton;
    Handle<Button> moreGemsButton;  // shown in its place to players who can't pay for one
    void Describe(Fields& fields) override;

protected:
    void OnShow(TimeSkipType type) override;

private:
    void ShowContents(const TimeSkipConfig& config, int count);
    void ShowPrice(const TimeSkipConfig& config, int count);
};

class NotEnoughGemsPopup : public UIElement<int> {
public:
    Handle<Label> value;
    Handle<Button> storeButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int required) override;
};

void RegisterTimeSkipScreens(Types& types);

}  // namespace dawn
