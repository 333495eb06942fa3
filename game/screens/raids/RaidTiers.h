#pragma once

#include "engine/input/Handlers.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/screens/raids/RaidParts.h"
#include "game/screens/rewards/RewardPanel.h"

// The tiers of raids: how far the player is, and what comes next.
namespace dawn {

// Its bar fills with each victory. When a tier is done, it shows the next one and what that brings.
class RaidsTierPanel : public UIElement<>, public IPointerClickHandler {
public:
    Handle<ProgressBar> progress;
    Handle<Label> raidsLevelText, progressText;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void UpdateCurrentTierProgress(bool isFinal, int completed, int total);
    Task<> ShowNewTier(int index, CancellationToken cancel);
    Lifetime levelUp;
};

// How many raids of a kind a tier has.
struct TierRarity {
    RaidRarity rarity;
    int now, next;
};
class RaidsTierRarityPanel : public UIElement<TierRarity> {
public:
    Handle<Label> nameText, nowText, nextText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TierRarity& shown) override;
};

class RaidsTierInfoPopup : public UIElement<> {
public:
    Handle<Label> levelText, nextLevelText, progressLabel;
    Handle<PanelsLayout<RaidsTierRarityPanel>> rarityPanel;
    Handle<Label> rewardsTitle;
    Handle<RewardLayout> rewards;
    LocalizableText level{"{raids.tierLevel}"}, nextLevel{"{raids.tierNext}"}, finalLevel{"{raids.tierFinal}"},
        progressText{"{raids.tierProgress}"};
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// The colour of a raid's rarity.
Color ColorOf(RaidRarity rarity);

}  // namespace dawn
