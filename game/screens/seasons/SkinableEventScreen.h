#pragma once

#include "framework/ui/buttons/RadioButtons.h"
#include "framework/ui/values/TimerText.h"
#include "game/resources/Season.h"
#include "game/screens/city/ScreenButton.h"
#include "game/screens/city/StatusPanels.h"
#include "game/screens/seasons/BattlePassPanels.h"
#include "game/screens/seasons/GamblingPanels.h"
#include "game/screens/store/ChainOfOffersScreens.h"

// The screen of the season, and the ways to it.
namespace dawn {

struct SeasonTabs {
    Appearance on, off;
    void Describe(Fields& fields);
};

// The screen of the season. It opens on what needs the player most.
class SkinableEventScreen : public UIElement<> {
public:
    Handle<Label> titleText, aboutText;
    Handle<CurrencyInfoPanel> tokensPanel, resourcePanel;
    Handle<RadioButtonsGroup> tabs;  // for the pass and the board
    OrderedMap<SkinableEventType, SeasonTabs> tabLooks;
    Handle<BattlePassPanel> battlePassPanel;
    Handle<GamblingPanel> gamblingPanel;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    static int PriorityTab();
    void ShowTab(int tab);
    void NameTabs();
};

// The button over the city, as long as there is a season.
class SkinableEventButton : public ScreenButton {
public:
    Handle<TimerText> timerText;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    bool IsOfUse() const override { return ISeason::Current() != SkinableEventType::None; }
};
struct BattlePassIndicator : AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};
struct CanDailyGamblingIndicator : AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};
struct SeasonIndicator : AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

// Leads from the city to the chain of offers that comes with the season.
class SkinableEventChainOfOffersViewPanel : public ChainOfOffersViewPanel {
protected:
    void OnShow() override;
    ChainOfferScope* GetChainOfferScope() const override;
    int GetAutoShowPriority() const override { return UiPriorities::ChainOfOffers - 1; }
};

// Shows the packs of that chain, in the colours of the season.
class SeasonChainPopup : public ChainOfOffersPopup {
protected:
    void OnShow(const ChainOfOffersPopupParams& params) override;
};

}  // namespace dawn
