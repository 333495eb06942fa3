#pragma once

#include "game/screens/city/CenterCondition.h"
#include "game/screens/clans/ClanSupportScreens.h"

namespace dawn {

// The way to clans from the city. It also tells when the player has lost his clan, or leads it.
class ClansGameViewPanel : public UIElement<> {
public:
    Handle<Button> button;
    Handle<SkinSwitcher> skinSwitcher;  // 0: open, 1: not open yet
    Handle<Image> icon;
    Handle<Label> text;
    CenterCondition condition;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void FollowRewards();
    void UpdateBadge();
    Lifetime following;
};

}  // namespace dawn
