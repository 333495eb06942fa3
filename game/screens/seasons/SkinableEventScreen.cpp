#include "game/screens/seasons/SkinableEventScreen.h"

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/effects/RewardFlight.h"
#include "game/screens/seasons/BattlePassPanels.h"
#include "game/screens/seasons/GamblingPanels.h"
#include "game/seasons/SeasonScreenIds.h"
#include "game/seasons/SeasonSkins.h"
#include "game/seasons/SkinableEvent.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

// ---- the screen ----

static bool HasTokens() {
    const ICurrencyData* tokens = Data(Currency::EventGamblingToken);
    return tokens && tokens->Amount() > BigNumber(0);
}
static bool HasPass() { return BattlePassService::Get() && BattlePassService::Get()->IsAvailable(); }
static bool HasUnclaimed() { return HasPass() && BattlePassService::Get()->Model().Get()->HasUnclaimed(); }
static bool HasBoard() { return EventGamblingService::Get() && EventGamblingService::Get()->IsAvailable(); }

int SkinableEventScreen::PriorityTab() { return !HasPass() || (!HasUnclaimed() && HasBoard() && HasTokens()) ? 1 : 0; }

void SkinableEventScreen::OnShow() {
    const auto* season = SkinableEventService::Get();
    if (!season || season->CurrentEventType() == SkinableEventType::None) return Hide();
    DressForSeason(Owner(), showing);
    // The next one has a pass and a board of its own.
    season->CurrentEventType().Changes().Subscribe(showing, [this] { Frame::Get().Next(showing, [this] { Show(); }); });
    tokensPanel->Show(Currency::EventGamblingToken);
    resourcePanel->Show(Currency::EventGamblingResource);
    Data(Currency::EventGamblingToken)->Amount().Changes().Subscribe(showing, [this] { NameTabs(); });
    if (const auto pass = BattlePassService::Get()->Model().Get())
        pass->HasUnclaimed().Changes().Subscribe(showing, [this] { NameTabs(); });
    tabs->Owner().SetActive(HasBoard() && HasPass());
    tabs->OnRadioButtonSelected().Subscribe(showing, [this](int tab) { ShowTab(tab); });
    NameTabs();
    if (const SeasonTabs* looks = tabLooks.Find(season->CurrentEventType())) tabs->SetLooks(looks->on, looks->off);
    ShowTab(PriorityTab());
}

void SkinableEventScreen::OnHide() {
    gamblingPanel->Hide(TransitionMode::Force);
    battlePassPanel->Hide(TransitionMode::Force);
}

void SkinableEventScreen::NameTabs() {
    const auto caption = [](Currency currency, const char* name) {
        return Icon(currency).guid + " " + LocalizableText{name}.Localize();
    };
    tabs->SetCaptions({caption(Currency::BattlePassPoints, "{season.pass}"),
                       caption(Currency::EventGamblingToken, "{season.board}")});
    tabs->SetBadges({HasUnclaimed(), HasBoard() && HasTokens()});
}

void SkinableEventScreen::ShowTab(int tab) {
    tabs->SetActiveButton(tab);
    if (tab == 1) {
        battlePassPanel->Hide(TransitionMode::Force);
        gamblingPanel->Show({}, TransitionMode::Inner3);
    } else {
        gamblingPanel->Hide(TransitionMode::Force);
        battlePassPanel->Show({}, TransitionMode::Inner3);
    }
}

void SeasonTabs::Describe(Fields& fields) { FIELDS(on, off); }

void SkinableEventScreen::Describe(Fields& fields) {
    FIELDS(titleText, aboutText, tokensPanel, resourcePanel, tabs, tabLooks, battlePassPanel, gamblingPanel);
}

// ---- the ways to it ----

void SkinableEventButton::OnShow() {
    const auto* season = SkinableEventService::Get();
    if (!season) return Owner().SetActive(false);
    ScreenButton::OnShow();
    DressForSeason(Owner(), showing);
    timerText->Follow(showing, [season] { return season->CurrentEventTimer(); });
    season->CurrentEventType().Subscribe(showing, [this] { Refresh(); });
}

void SkinableEventButton::Describe(Fields& fields) {
    ScreenButton::Describe(fields);
    FIELDS(timerText);
}

void BattlePassIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    const auto* pass = BattlePassService::Get();
    if (!pass || !pass->IsAvailable()) return tell(false);
    pass->Model().Get()->HasUnclaimed().Subscribe(showing, tell);
}

void CanDailyGamblingIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    if (!Data(Currency::EventGamblingToken)) return tell(false);
    Data(Currency::EventGamblingToken)->Amount().Subscribe(showing, [tell] { tell(HasBoard() && HasTokens()); });
}

void SeasonIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    const Callback<void(bool)> either = [tell](bool) { tell(HasUnclaimed() || (HasBoard() && HasTokens())); };
    BattlePassIndicator().Follow(showing, either);
    CanDailyGamblingIndicator().Follow(showing, either);
}

void SkinableEventChainOfOffersViewPanel::OnShow() {
    ChainOfOffersViewPanel::OnShow();
    DressForSeason(Owner(), showing);
}

void SeasonChainPopup::OnShow(const ChainOfOffersPopupParams& params) {
    ChainOfOffersPopup::OnShow(params);
    DressForSeason(Owner(), showing);
}

ChainOfferScope* SkinableEventChainOfOffersViewPanel::GetChainOfferScope() const {
    const auto* season = SkinableEventService::Get();
    const auto* chains = ChainOfOffersController::Current();
    const auto* config = season ? season->CurrentConfig() : nullptr;
    return chains && config && config->chainOfferConfig ? chains->GetChainOfferScope(config->chainOfferConfig->Name())
                                                        : nullptr;
}

void RegisterSeasonScreens(Types& types) {
    types.Add<BattlePassBuyPremiumPopup>();
    types.Add<GamblingChestDropRateScreen>();
    types.Add<BattlePassIndicator>();
    types.Add<CanDailyGamblingIndicator>();
    types.Add<SeasonIndicator>();
    AddScreen<SkinableEventScreen>(types, Screens::SkinableEventScreen);
    AddScreen<SeasonChainPopup>(types, Screens::SeasonChainPopup);
    AddGameViewPanel<SkinableEventButton>(types, GameViewPlace::Token, GameViewPriorities::Event);
    AddGameViewPanel<SkinableEventChainOfOffersViewPanel>(types, GameViewPlace::Token, GameViewPriorities::Offer);
}

}  // namespace dawn
