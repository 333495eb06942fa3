#pragma once

#include "game/screens/clans/ClanSupportScreens.h"

namespace dawn {

// The way to clans from the city. It also tells when the player has lost his clan, or leads it.
class ClansGameViewPanel : public UIElement<> {
public:
    Handle<Button> button;
    Handle<SkinSwitcher> skinSwitcher;  // 0 open, 1 not yet
    Handle<Image> icon;
    Handle<Label> text;
    // Clans come with this one; without it in the second city.
    AuxiliaryTutorialType scenario = AuxiliaryTutorialType::C2_FtueEvent;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    bool FTUECompleted() const;
    void FollowRewards();
    void UpdateBadge();
    Lifetime following;
};

}  // namespace dawn
