#pragma once

#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

class ChestDropRateItemPanel : public UIElement<ChestDropRate> {
public:
    Handle<RewardPanel> rewardPanel;
    Handle<Label> rateText;
    SpriteLoader factionIcon, roleIcon;  // only for a hero

    void Describe(Fields& fields) override;

protected:
    void OnShow(const ChestDropRate& item) override;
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

// Lists how likely everything is. Opened for a chest, it begins with that one in view.
class ChestDropRateScreen : public UIElement<> {
public:
    Handle<PanelsLayout<ChestDropRateSectionPanel>> sections;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
