#pragma once

#include "engine/motion/SkeletalAnimation.h"
#include "game/screens/events/ChanceScreens.h"

// The cards that are played at the ranch.
namespace dawn {

class BlackjackSoundsConfig : public Asset {
public:
    AudioClipPlayback firstCardAppears, secondCardAppears, thirdCardAppears;
    AudioClipPlayback firstCardReveals, secondCardReveals, thirdCardReveals;
    AudioClipPlayback comboReveals, reward, roundFinished;

    const AudioClipPlayback& GetCardAppears(size_t card) const;
    const AudioClipPlayback& GetCardReveals(size_t card) const;
    void Describe(Fields& fields) override;
};

struct BlackjackCardFace {
    SpriteSource suit, back;
    Vector2 place;  // on the table, from its middle
};
// A card lies on the deck, face down, until it is dealt.
class BlackjackCardView : public UIElement<BlackjackCardFace> {
public:
    SpriteLoader icon;
    Handle<SkinSwitcher> skin;  // 0: face down, 1: open, 2: a card that wins

    Tween Deal();
    Tween Turn(bool isUp);
    Tween Win();
    // Lets a card that stands in for another suit show that one from now on.
    void SetSuit(const SpriteSource& other);
    void Describe(Fields& fields) override;

protected:
    void OnShow(const BlackjackCardFace& face) override;

private:
    Tween Move(float& value, float to);
    void Put();
    void ShowFace(int look);
    SpriteSource suit;
    float way = 0, turned = 0, size = 1;
    int shown = -1;
    bool isWinning = false;
};

// Shows what a combination pays. A suit that doesn't matter is a question mark.
class BlackjackTipPanel : public UIElement<int> {
public:
    SpriteLoader first, second, third;
    Handle<RewardPanel> reward;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int combination) override;
};
// Lists what all combinations pay.
class BlackjackRewardTipsPopup : public UIElement<> {
public:
    Handle<PanelsGrid<BlackjackTipPanel>> panels;
    void Describe(Fields& fields) override { FIELDS(panels); }

protected:
    void OnShow() override;
};

class EventBlackjackScreen : public ChanceScreen {
public:
    Handle<PanelsLayout<BlackjackCardView>> cards;  // the hand, and what is left of the deck
    Handle<PanelsGrid<BlackjackTipPanel>> tips;     // the combinations of three alike
    Handle<Button> tipsButton;
    Handle<SkeletalAnimation> dealer;
    Handle<SkinSwitcher> blackRewardSkin;  // 1: all else lies in the dark while a reward is shown
    Handle<const BlackjackSoundsConfig> sounds;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    Sequence Play() override;
    EventID Event() const override { return EventID::Ranch; }
    void OnFinished() override;

private:
    void Gather(const std::vector<const BlackjackCardInfo*>& hand);
};

}  // namespace dawn
