#pragma once

#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

struct ChestDropRateItem {
    RewardInfo reward;
    float rate = 0;  // how many there are in a chest on average
};

class ChestDropRateItemPanel : public UIElement<ChestDropRateItem> {
public:
    Handle<RewardPanel> rewardPanel;
    Handle<Label> rateText;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const ChestDropRateItem& item) override;
};

// All that can be in one kind of chest: heroes first, the rare ones last.
class ChestDropRateSectionPanel : public UIElement<ChestConfig> {
public:
    Handle<Label> header;
    Handle<PanelsGrid<ChestDropRateItemPanel>> layout;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ChestConfig& chest) override;
};

// How likely it all is.
class ChestDropRateScreen : public UIElement<> {
public:
    Handle<PanelsLayout<ChestDropRateSectionPanel>> sections;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
