/*
 * Lets the player take a present, trade for one of several options, or turn a wheel, with one
 * panel for each kind of exchange. The panels start the exchange and lock their buttons once it
 * has succeeded; its rewards are announced by a DrifterExchangeMessage, which the popup around
 * them shows. In the trade panel, Select prepares the buttons for one option and Trade carries it
 * out, by price or for a watched video. A video can end after the choice has changed or the window
 * has closed, so its callback carries its own copy of what was offered.
 */
#include "game/screens/drifters/ExchangePanels.h"

#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"

namespace dawn {

// ---- a present ----

void FreeDrifterExchangeModePanel::OnShow(FreeDrifterExchange& exchange) {
    reward->Show(exchange.RewardInfo());
    // The panel may be shown again after an earlier present was taken, which had switched the
    // button off. A claim that fails leaves it on for another try.
    takeButton->SetInteractable(true);
    takeButton->Clicks().Subscribe(showing, [this, &exchange] {
        if (exchange.Claim()) takeButton->SetInteractable(false);
    });
}
void FreeDrifterExchangeModePanel::Describe(Fields& fields) { FIELDS(reward, takeButton); }

// ---- one or several options ----

void DrifterExchangeOptionPanel::OnShow(ExchangeOption& option) {
    cost->Show(PriceAmount{std::make_shared<const SingleCurrencyInstance>(option.Price())});
    reward->Show(option.RewardInfo());
    nameText->SetText(option.RewardInfo()->Name());
    // The option does not select itself. It sends its own pointer up the hierarchy, where
    // TradeDrifterModePanel looks it up to get the index.
    button->Clicks().Subscribe(showing, [this] { SendHierarchy(*this, DrifterOptionChosen{this}); });
}
void DrifterExchangeOptionPanel::Describe(Fields& fields) { FIELDS(cost, reward, nameText, button, skinSwitcher); }

namespace {

// Makes a trade whose window is gone: the video was watched, and the player has closed it all.
void TradeUnseen(TradeDrifterExchange& exchange, int index) {
    // The subscription lives as long as this local, so it hears what is published while
    // TryExchange runs. It must exist before that call, or the rewards would go by unheard.
    Lifetime trading;
    Message::Receive<DrifterExchangeMessage>().Subscribe(trading, [](const DrifterExchangeMessage& trade) {
        for (const auto& reward : {trade.ExchangeReward, trade.RelationshipReward}) {
            if (reward) reward->OnAfterClaimed();
        }
    });
    exchange.TryExchange(index, true);
}

class ExchangeAdsHandler : public IRewardedAdHandler {
public:
    // Sharing the option keeps it alive for as long as the handler, even if the trade panel has
    // let go of its exchange.
    ExchangeAdsHandler(std::shared_ptr<ExchangeOption> option, Callback<void()> callback)
        : option(std::move(option)), callback(std::move(callback)) {}
    dawn::AdSource AdSource() const override { return AdSource::DrifterExchange; }
    Gain Brings() const override { return option->DoublingBrings(); }
    void OnSuccess() override { callback(); }

private:
    const std::shared_ptr<ExchangeOption> option;
    Callback<void()> callback;
};

}  // namespace

void TradeDrifterModePanel::OnShow(DrifterController& drifter) {
    // The cast gives null for another kind of exchange and the result is used right below, so this
    // panel is to be shown just for drifters with a trade. DrifterPopup checks that beforehand.
    exchange = std::dynamic_pointer_cast<TradeDrifterExchange>(drifter.SharedExchange());
    hasAds = drifter.AdsAvailable();
    isTraded = false;
    const auto offered = exchange->ExchangeOptions();
    options->ShowAll(offered);
    // The picture is what one taps, so it chooses. Of a single thing it tells.
    for (DrifterExchangeOptionPanel* panel : options->Panels()) {
        panel->reward->onTap = offered.size() > 1 ? [panel] { panel->button->Click(); } : Callback<void()>();
    }
    Select(offered.size() == 1 ? 0 : -1);
}

void TradeDrifterModePanel::OnMessage(const DrifterOptionChosen& chosen) {
    adsButton->Hide(TransitionMode::Force);  // which pays a video that was watched
    // This is tested after the hiding, because hiding can pay for a watched video and so run
    // Trade. Once that has happened, there is nothing left to choose.
    if (isTraded) return;
    const auto panels = options->Panels();
    const auto found = std::ranges::find(panels, chosen.panel);
    if (found != panels.end()) Select(static_cast<int>(found - panels.begin()));
}

// Takes the index of an option, or -1 for none. With -1 the option stays null, both ways to pay
// are off and the request to choose is shown.
void TradeDrifterModePanel::Select(int index) {
    selected = index;
    const auto panels = options->Panels();
    for (size_t i = 0; i < panels.size(); ++i)
        panels[i]->skinSwitcher->ActivateSkin(static_cast<int>(i) == index ? 1 : 0);
    const bool isAny = index >= 0;
    tradeButton->Owner().SetActive(isAny);
    const auto option = isAny ? exchange->ExchangeOptions()[static_cast<size_t>(index)] : nullptr;
    const bool isDoubled = isAny && hasAds && !option->DoublingBrings().IsNothing();
    adsButton->Owner().SetActive(isDoubled);
    doubleText->Owner().SetActive(isDoubled);
    // Once an option is chosen, the same label tells why it brings less, and it is hidden if there
    // is no such reason.
    const std::string less = isAny ? option->Brings().Why() : "";
    chooseText->SetText(isAny ? less : LocalizableText{"{drifters.choose}"}.Localize());
    chooseText->Owner().SetActive(!isAny || !less.empty());
    if (!isAny) return;
    // The exchange itself takes the price.
    tradeButton->Show(PriceInfo(
                          option->Price(),
                          [this] { Trade(selected, adsButton->CurrentState() == AdsButton::State::Success); },
                          PaidByController)
                          .WithGain([option] { return option->Brings(); }));
    if (!isDoubled) return;
    doubleText->SetText(LocalizableText{"{drifters.double}"}.Localize({Tokens::Amount(option->DoubleRewardAmount())}));
    // While the video runs he may choose another card, or close the window.
    const auto pay = [self = Handle(this), drifter = Handle(Context().Get<DrifterController>()), offered = exchange,
                      index] {
        // If the panel still holds the same exchange, the trade is made here, for the card the
        // video was started for. If not, it is made unseen as long as the drifter is present, and
        // otherwise nothing happens.
        if (self && self->exchange == offered) self->Trade(index, true);
        else if (drifter && drifter->Status() != DrifterCenterStatus::NotPresent) TradeUnseen(*offered, index);
    };
    adsButton->Show(std::make_shared<ExchangeAdsHandler>(option, pay));
    adsButton->claimText->SetText(LocalizableText{"{drifters.pay}"}.Localize({Tokens::Amount(option->Price().amount)}));
    // The subscription ends with the showing of the button, and blocks it when the price can no
    // longer be paid.
    option->Price().CurrencyChangedSub().Subscribe(
        adsButton->Showing(), [this, option] { adsButton->SetBlocked(isTraded || !option->Price().CanSpend()); });
}

void TradeDrifterModePanel::Trade(int index, bool isDoubled) {
    if (!exchange || isTraded) return;
    // Another card may have been chosen during the video. Selecting the paid one before the
    // exchange makes ExchangeTarget point at the right card when the rewards are shown.
    if (index != selected) Select(index);
    isTraded = exchange->TryExchange(index, isDoubled);
    if (!isTraded) return;
    tradeButton->SetBlocked(true);
    adsButton->SetBlocked(true);
}

// Who has watched a video and closes everything gets what it was for.
void TradeDrifterModePanel::OnHide() {
    // Must come before the button is hidden. Hiding can run the video's callback, which then no
    // longer finds its exchange in this panel and trades unseen rather than in a window that is
    // closing.
    exchange = nullptr;
    adsButton->Hide();
    tradeButton->SetBlocked(false);
}

SceneObject* TradeDrifterModePanel::ExchangeTarget() const {
    const auto panels = options->Panels();
    // Before a choice is made selected is -1, and the caller gets null instead of an object.
    const bool isThere = selected >= 0 && selected < static_cast<int>(panels.size());
    return isThere ? &panels[static_cast<size_t>(selected)]->reward->Owner() : nullptr;
}

void TradeDrifterModePanel::Describe(Fields& fields) {
    FIELDS(options, chooseText, doubleText, adsButton, tradeButton);
}

// ---- the wheel ----

void RouletteExchangeDrifterModePanel::OnShow(RouletteDrifterExchange& exchange) {
    rewards = AsRewardInfos(exchange.Option().AllRewardInfos());
    isSpinning = false;
    ShowCylinder(-1);
    const SingleCurrencyInstance& price = exchange.Option().Price();
    rollButton->SetBlocked(false);
    rollButton->Show(PriceInfo(price, [this, &exchange] { Roll(exchange); }, PaidByController));
}

void RouletteExchangeDrifterModePanel::Roll(RouletteDrifterExchange& exchange) {
    target = exchange.Option().RewardIndex();
    // Set before the exchange, since the popup asks IsHideBlocked as soon as the exchange is
    // announced. Otherwise it would show the prize before the wheel had turned. An exchange that
    // fails takes it back.
    isSpinning = true;
    if (!exchange.TryExchange(false)) {
        isSpinning = false;
        return;
    }
    rollButton->SetBlocked(true);
    constexpr float RollTime = 2.5f;
    Sequence roll;
    cylinder->Roll(roll, target, RollTime);
    roll.AppendCallback([this] {
        ShowCylinder(target);
        // Cleared before the listeners are told, so the popup can be closed again by the time it
        // shows the rewards.
        isSpinning = false;
        stopped.Emit();
    });
    roll.SetTime(TimeKind::Unscaled).Play(showing);
}

void RouletteExchangeDrifterModePanel::ShowCylinder(int shot) {
    std::vector<RouletteReward> chambers;
    // The mark goes to the chamber whose index equals shot: 2 marks the third one, and -1 marks
    // none, as before a roll.
    for (size_t i = 0; i < rewards.size(); ++i) chambers.push_back({rewards[i], static_cast<int>(i) == shot});
    cylinder->ShowAll(chambers);
    cylinder->LoadAll();
}

SceneObject* RouletteExchangeDrifterModePanel::ExchangeTarget() const {
    const auto panels = cylinder->Panels();
    return target < static_cast<int>(panels.size()) ? &panels[static_cast<size_t>(target)]->Owner() : nullptr;
}

void RouletteExchangeDrifterModePanel::Describe(Fields& fields) { FIELDS(cylinder, rollButton); }

}  // namespace dawn
