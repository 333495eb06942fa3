#pragma once

#include "framework/core/MessageRouting.h"
#include "framework/ui/values/TimerText.h"
#include "game/screens/clans/ClanSupportScreens.h"
#include "game/screens/raids/RaidParts.h"

// The bar, where those sit who would go on a raid.
namespace dawn {

// Shows that the next level of those troops can be paid.
class TroopsUpgradeIndicator : public UIElement<TroopsProduction> {
    void OnShow(TroopsProduction& production) override;
    Lifetime currencies;
};

// Shows a raid that waits for the player. Only in cities.
class RaidFinishedIndicator : public UIElement<bool> {
    void OnShow(bool isWanted) override;
};

// Shows one kind of troops: idle, in training, or ready to be taken.
class BarTroopsPanel : public UIElement<> {
public:
    TroopsType type = TroopsType::Moto;
    Handle<TroopsMiniPanel> icon;
    Handle<Label> nameText, amountText;
    Handle<TimerText> timer;
    Handle<Button> button, claimButton;
    Handle<TroopsUpgradeIndicator> upgradeIndicator;
    Handle<ClanSupportRequestPanel> supportRequestPanel;
    Handle<SkinSwitcher> skinSwitcher;  // by the state's number; 3: locked
    LocalizableText lockedNotificationText{"{raids.troopsLocked}"}, idleText{"{raids.troopsIdle}"},
        trainingText{"{raids.troopsTraining}"};

    void SetAvailable(bool available);
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void OnState(TroopsProduction& production);
    bool isAvailable = true;
};

class BarScreen : public UIElement<> {
public:
    std::vector<Handle<BarTroopsPanel>> troopsButtons;  // one for each kind
    Handle<RaidFinishedIndicator> raidIndicator;
    Handle<SkinSwitcher> raidButton;  // 1: there are no raids yet
    Handle<Button> toRaidsButton;
    LocalizableText raidsLockedNotificationText{"{raids.locked}"};
    Handle<Channel> unlockTroopsChannel;  // tells that the lesson about troops is over
    void Describe(Fields& fields) override;

protected:
    void OnWake() override { raidIndicator->Owner().SetParent(&toRaidsButton->Owner(), false); }
    void OnShow() override;
};

void RegisterBarScreens(Types& types);
void RegisterBarInCity(Types& types);

}  // namespace dawn
