#pragma once

#include "framework/ui/motions/Curtain.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/city/StatusPanels.h"
#include "game/screens/merge/ElementPopups.h"
#include "game/screens/merge/OrderPanels.h"
#include "game/screens/merge/StorePopups.h"

namespace dawn {

// Shows how much energy there is, and when there will be more. A tap asks for some.
class MergeTwoEnergyPanel : public UIElement<MergeTwoService> {
public:
    Handle<Label> energyText, timerText;
    Handle<Button> moreButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(MergeTwoService& service) override;
};

// The merge board with all that belongs to it.
class MergeTwoScreen : public UIElement<>, public IBackButtonHandler, public IQuestHelper, public IPointerDownHandler {
public:
    Handle<Button> closeButton;
    Handle<MergeTwoEnergyPanel> energy;
    Handle<CurrencyInfoPanel> gems;
    Handle<MergeTwoOrdersSection> orders;
    Handle<BoardBehaviour> board;
    Handle<MergeTwoInfoPanel> infoPanel;
    Handle<MergeTwoRewardPanel> rewardPanel;
    Handle<MergeTwoStorageButton> storage;
    Handle<MergeTwoStoreButton> store;

    // Gives none while the screen is closed.
    static MergeTwoScreen* Current();
    void ForceUnlockStorage();

    void OnPointerDown(PointerEvent& event) override;
    void OnBackButton() override;
    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    Curtain curtain;  // closes between the city and the board
    bool isLeaving = false;
};

}  // namespace dawn
