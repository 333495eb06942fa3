#pragma once

#include "engine/motion/Tween.h"
#include "framework/presentation/Sounds.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/offers/Offers.h"
#include "game/screens/seasons/BattlePassPanels.h"
#include "game/screens/store/ChestDropRateScreen.h"
#include "game/seasons/Gambling.h"
#include "game/ui/PriceButton.h"

// The season's board: a light runs around a ring of rewards and stops at the one that was won.
namespace dawn {

class GamblingSlotPanel : public UIElement<SlotModel> {
public:
    Handle<RewardPanel> rewardPanel;
    Handle<SkinSwitcher> skinSwitcher;  // 1: it is won already
    Handle<Image> selected;
    AudioClipPlayback selectSound;

    std::shared_ptr<SlotModel> Model() const { return Context().GetShared<SlotModel>(); }
    void SetClaimed(bool isClaimed) { skinSwitcher->ActivateSkin(isClaimed ? 1 : 0); }
    void TriggerSelection(float seconds, bool playSound);
    void Describe(Fields& fields) override;

protected:
    void OnShow(SlotModel& slot) override;
};
// Puts the slots into a ring, as far apart as there is room.
class GamblingSlotPanelsLayout : public PanelsLayout<GamblingSlotPanel> {
protected:
    void OnShow(const ItemsToShow& shown) override;
};

// Shows the next main reward, and how much of the season's resource there is for it.
class GamblingRewardPanel : public UIElement<GamblingModel> {
public:
    Handle<RewardPanel> reward;
    Handle<ProgressBar> progressBar;
    Handle<Label> resourceText;
    Handle<PriceButton> claimButton;
    Handle<Button> dropRateButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(GamblingModel& board) override;

private:
    void Refresh(const GamblingModel& board);
};

// Shows what may be in the chest that comes next.
class GamblingChestDropRateScreen : public UIElement<ChestConfig> {
public:
    Handle<ChestDropRateSectionPanel> chestSection;
    void Describe(Fields& fields) override { FIELDS(chestSection); }

protected:
    void OnShow(ChestConfig&) override { chestSection->Show(Context()); }
};

class GamblingPanel : public UIElement<> {
public:
    Handle<BattlePassProgressPanel> battlePassProgress;
    Handle<GamblingSlotPanelsLayout> slotPanelsLayout;
    Handle<GamblingRewardPanel> rewardPanel;
    Handle<PriceButton> playButton, rerollButton;
    Handle<Button> offerButton;
    Handle<OfferConfig> offerConfig;
    AudioClipPlayback resultSound, rerollSound;
    float rerollDuration = 0.5f, startInterval = 0.1f, intervalIncrement = 0.1f;
    int minIterations = 1, addCycles = 2;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void ShowSlots(bool isRedrawn);
    void ShowOffer();
    void Play();
    void Block(bool isBlocked);

    std::shared_ptr<GamblingModel> board;
    Sequence sequence;  // lasts as long as the light runs
};

}  // namespace dawn
