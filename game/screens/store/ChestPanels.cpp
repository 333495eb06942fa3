/*
 * Offers chests in the store and in a popup about a single chest, and opens them. Claims, finished
 * videos and purchases all end in OpenChests, which gathers what was in the chests and hands it to
 * ChestResults to be shown. ChestClaimPanel and ChestPricesPanel serve both places; they follow
 * the chest timers and currencies while shown and choose their buttons anew on each change. The
 * panels and callbacks keep references to the chest configs, so those must outlive them.
 */
#include "game/screens/store/ChestPanels.h"

#include "engine/base/Fields.h"
#include "framework/core/MessageService.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "game/chests/ChestScreenIds.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/screens/rewards/ChestContents.h"
#include "game/screens/store/OfferPanels.h"
#include "game/totems/TotemsMechanic.h"

namespace dawn {

static ChestMechanicController& Chests() { return *ServicesRegistry::Get<ChestMechanicController>(); }

std::vector<StoreChestConfig*> ChestsForSale() {
    const ChestSettings& settings = Chests().Settings();
    // Chests that are not StoreChestConfig are dropped below, so the result can be shorter than
    // this list.
    std::vector<ChestConfig*> all{settings.GetFreeChest(), settings.GetChest(ChestType::Epic),
                                  settings.GetChest(ChestType::Legendary)};
    // Once the player knows what totems are for.
    if (TotemsMechanic::Get() && TotemsMechanic::Get()->IsAvailable()) {
        all.push_back(settings.GetChest(ChestType::TotemRare));
        all.push_back(settings.GetChest(ChestType::TotemEpic));
    }
    std::vector<StoreChestConfig*> sold;
    for (ChestConfig* chest : all) {
        if (auto* one = As<StoreChestConfig>(chest)) sold.push_back(one);
    }
    return sold;
}

void ShowAllAbout(StoreChestConfig& config) {
    UiManager::Get().ShowUiElement(UiElementInfo::Of<ChestPopup>({.allowOther = true, .closesOnBack = true}), &config,
                                   {.force = true});
}

void OpenChests(const StoreChestConfig& config, int count) {
    // One result collects all chests, so that five bought together are shown as a single opening.
    const auto all = std::make_shared<ChestOpeningResult>(config);
    for (int i = 0; i < count; ++i) {
        // Read before Open, so that the name cannot reflect what the opening changes.
        const std::string name = Chests().AnalyticsName(config);
        const auto result = Chests().Open(config, ChestSource::store);
        all->Add(result);
        // Sent once per chest, after its result is known. StoreChestPanel listens to this message
        // too, to renew its text about the remaining openings.
        Message::Publish(ChestObtainingAnalyticMessage(result, ChestObtainingContext::Store, name));
    }
    ChestResults::Get().Show(all);
}

// ---- for nothing, or for a video ----

namespace {

// Good for one video: after a success it reports itself unavailable. UpdateInfo makes a new
// handler each time it offers a video.
class OpenChestAdsHandler : public IRewardedAdHandler {
public:
    explicit OpenChestAdsHandler(const StoreChestConfig& config) : config(config) {}

    dawn::AdSource AdSource() const override {
        return IsTotem(config.Type()) ? AdSource::TotemChest : AdSource::FreeChest;
    }
    bool IsAvailable() const override { return !isUsed; }
    void OnSuccess() override {
        isUsed = true;
        OpenChests(config, 1);
    }

private:
    const StoreChestConfig& config;
    bool isUsed = false;
};

}  // namespace

static bool IsForVideos(const StoreChestConfig& config) {
    return config.isFree || config.Type() == ChestType::TotemRare;
}

void ChestClaimPanel::OnShow(StoreChestConfig& config) {
    if (!IsForVideos(config)) return Hide(TransitionMode::Force);
    claimButton->Clicks().Subscribe(showing, [&config] { OpenChests(config, 1); });
    // The same timer is worded as a wait for a free chest or for a video. The free wording also
    // goes to players who need no videos.
    timerLeft->pattern = {config.isFree || NeedsNoVideos() ? "{store.freeIn}" : "{store.videoIn}"};
    // Follows a getter and not one timer, so a timer that is replaced later is picked up as well.
    timerLeft->Follow(showing, [type = config.Type()] { return Chests().ChestTimer(type).Get(); });
    // Nothing else calls UpdateInfo, so both the first look of the buttons and every later change
    // come from these two streams.
    Merge(Chests().AdsChestsAvailable().Stream().AsUnit(), Chests().ChestTimer(config.Type()).Stream().AsUnit())
        .Subscribe(showing, [this, &config] { UpdateInfo(config); });
}

void ChestClaimPanel::UpdateInfo(StoreChestConfig& config) {
    const bool isFree = Chests().IsFreeAvailable(config.Type());
    // A free chest goes before a video, so the two buttons are not offered together.
    const bool isForAds = !isFree && Chests().IsAdsAvailable(config.Type());
    claimButton->Owner().SetActive(isFree);
    if (isForAds) adsButton->Show(std::make_shared<OpenChestAdsHandler>(config));
    else adsButton->Hide(TransitionMode::Force);
    timerLeft->Owner().SetActive(Chests().ChestTimer(config.Type()).Get() != nullptr);
}

void ChestClaimPanel::Describe(Fields& fields) { FIELDS(timerLeft, claimButton, adsButton); }

// ---- for keys or gems ----

void ChestPricesPanel::OnShow(StoreChestConfig& config) {
    const ChestPrices* prices = Chests().Settings().GetPrices(config);
    // A negative gemsCost means that there is no price in gems. A chest without a price list still
    // stays if gemsCost is zero or more, and UpdateView then asks for its gem price.
    if (!prices && config.gemsCost < 0) return Hide(TransitionMode::Force);
    // The timer matters for prices too, because the rare totem chest is not sold while its video
    // is available.
    Merge(Data(Currency::Gems)->Amount().Stream().AsUnit(), Chests().ChestTimer(config.Type()).Stream().AsUnit())
        .Subscribe(showing, [this, &config] { UpdateView(config); });
    if (!prices) return;
    for (const auto* list : {&prices->x1PriceList, &prices->x5PriceList}) {
        for (const SingleCurrencyInstance& price : *list) {
            // What can be paid decides which price is shown, so each listed currency has to
            // trigger a new choice.
            price.CurrencyChangedSub().Subscribe(showing, [this, &config] { UpdateView(config); });
        }
    }
}

void ChestPricesPanel::UpdateView(StoreChestConfig& config) {
    // Whoever paid would lose the video of the next hours, which brings the same.
    if (config.Type() == ChestType::TotemRare && Chests().IsAdsAvailable(config.Type())) {
        for (const auto& button : {buyButton, buyFiveButton}) button->Hide(TransitionMode::Force);
        return;
    }
    // Stands in for a missing list, so the searches below find nothing instead of needing a null
    // check each. It is static because the reference has to stay valid.
    static const ChestPrices none;
    const ChestPrices* listed = Chests().Settings().GetPrices(config);
    const ChestPrices& prices = listed ? *listed : none;
    // Returns a pointer into the config's own list, or null when nothing fits.
    auto find = [](const std::vector<SingleCurrencyInstance>& list, auto fits) {
        const auto found = std::ranges::find_if(list, fits);
        return found == list.end() ? nullptr : &*found;
    };
    auto isInGems = [](const SingleCurrencyInstance& price) { return price.type == Currency::Gems; };
    // The first button prefers five chests for keys, then one. If five cost 5 keys and one costs
    // 1, a player with 6 keys is offered five, one with 3 keys is offered one, and one with none
    // gets the gem price.
    const auto* five =
        find(prices.x5PriceList, [&](const auto& price) { return !isInGems(price) && price.CanSpend(); });
    // The first entry that fits wins, and gems fit even when the player lacks them. The order of
    // the list therefore matters: a gem price ahead of the keys would hide them.
    const auto* one = find(prices.x1PriceList, [&](const auto& price) { return isInGems(price) || price.CanSpend(); });
    // Held in a local variable because the pointer below refers to it until both buttons are set.
    const std::optional<SingleCurrencyInstance> own = one ? std::nullopt : Chests().GetGemPrice(config);
    if (own) one = &*own;
    ShowPrice(*buyButton, config, five ? five : one, five ? 5 : 1);
    // Five for keys are already on the first button, so this one takes gems only and hides when
    // the list has no such price.
    ShowPrice(*buyFiveButton, config, find(prices.x5PriceList, isInGems), 5);
}

void ChestPricesPanel::ShowPrice(PriceButton& view, StoreChestConfig& config, const SingleCurrencyInstance* price,
                                 int count) {
    // Null means that there is nothing to sell on this button.
    if (!price) return view.Hide(TransitionMode::Force);
    view.button->label->SetText(LocalizableText{"{store.open}"}.Localize({Tokens::Amount(count)}));
    // Copies the price, since the pointer may refer to a local variable of UpdateView that is gone
    // by the time of the tap. No chest is opened unless TrySpend succeeds.
    auto buy = [&config, price = *price, count] {
        if (Chests().TrySpend(config, price)) OpenChests(config, count);
    };
    // Gems are spent only after a confirmation that names the amount. Keys skip this step and go
    // straight to buy.
    auto ask = [this, buy, amount = price->amount] {
        costGemsConfirmationInfo.Show(buy, {}, {Tokens::Amount(amount.ToString())});
    };
    if (price->type != Currency::Gems) {
        // Without the action it would look as the price in gems has left it.
        view.Show(PriceInfo(*price, buy, PaidByController).WithNotEnoughAction([] {}));
        // Keys are nowhere else to be seen here.
        const std::string owned = Data(price->type)->Amount()->ToString();
        // Has to come after Show, which fills in the plain price. With 3 keys owned and a price of
        // 5 the text becomes "3/5".
        for (PricePanel* panel : view.prices->Panels())
            panel->amount->SetText(Format("{0}/{1}", owned, price->amount.ToString()));
        return;
    }
    // Too few gems send a request up the hierarchy for the gems tab. In the popup,
    // ChestPopup::OnMessage answers it by closing and opening the store there.
    view.Show(PriceInfo(*price, ask, PaidByController).WithNotEnoughAction([this] {
        SendHierarchy(*this, StoreScrollToTab{StoreTab::Gems});
    }));
}

void ChestPricesPanel::Describe(Fields& fields) { FIELDS(buyButton, buyFiveButton, costGemsConfirmationInfo); }

// ---- in the store ----

void StoreChestPanel::OnShow(StoreChestConfig& config) {
    chest->Show(std::make_shared<ChestRewardInfo>(config, ""));
    chest->onTap = [&config] { ShowAllAbout(config); };
    label->SetText(config.Name());
    // The empty first value sets the text right away; after that it is renewed whenever a chest
    // has been obtained, from this panel or elsewhere.
    Message::Receive<ChestObtainingAnalyticMessage>().AsUnit().StartWith({}).Subscribe(
        showing, [this, &config] { openRemainingText->SetText(config.GetRemainingOpenForRewardText()); });
    claims->Show(&config);
    prices->Show(&config);
}

void StoreChestPanel::Describe(Fields& fields) { FIELDS(chest, label, openRemainingText, claims, prices); }

// ---- all about one ----

void ChestPopup::OnShow(StoreChestConfig& config) {
    titleText->SetText(config.Name());
    const ChestContents contents = ChestContents::Of(config);
    ShowInFullRows(*content, contents.always);
    // Without rewards that come only sometimes, their heading would stand over an empty grid.
    possibleLabel->Owner().SetActive(!contents.sometimes.empty());
    ShowInFullRows(*possibleContent, contents.sometimes);

    const bool isForVideos = IsForVideos(config);
    // Only the free chest has this line. The rare totem chest can be had for videos too, but gets
    // an empty text here.
    labelText->SetText(config.isFree ? LocalizableText{"{store.freeEvery}"}.Localize(
                                           {Tokens::Amount(Chests().Settings().freeChestCooldownInHours)})
                                     : "");
    cumulativeAdsPanel->Owner().SetActive(isForVideos);
    // Set before claims is shown, because that may show the ads button at once. Other chests reset
    // it to null, so that the button does not keep the panel of the chest shown before.
    claims->adsButton->cumulativeAdsPanel = isForVideos ? cumulativeAdsPanel.Get() : nullptr;
    if (isForVideos) {
        cumulativeAdsPanel->Show();
        subscriptionPanel->Show();
    } else {
        subscriptionPanel->Hide(TransitionMode::Force);
    }
    claims->Show(&config);
    prices->Show(&config);
    dropRateButton->Clicks().Subscribe(
        showing, [&config] { UiManager::Get().ShowUiElement(Screens::ChestDropRateScreen, &config, {.force = true}); });

    chest->Show(&config);
    chest->ShowPopupAnimate();
    // The next one stands there when the player has seen what was in this one.
    UiManager::Get().OnAfterHide().Subscribe(showing, [this](const auto& element) {
        if (element->Type() == Screens::ChestOpenScreen) chest->ShowPopupAnimate();
    });
}

void ChestPopup::OnHide() {
    claims->Hide();
    cumulativeAdsPanel->Hide();
}

// The popup closes first, so that the store comes up in its place with the wanted tab.
void ChestPopup::OnMessage(const StoreScrollToTab& tab) {
    Hide();
    UiManager::Get().ShowUiElement(Screens::Store, tab.tab, {.force = true});
}

void ChestPopup::Describe(Fields& fields) {
    FIELDS(titleText, chest, content, possibleLabel, possibleContent, labelText, cumulativeAdsPanel, claims, prices,
           dropRateButton, subscriptionPanel);
}

// ---- all of them ----

void ChestCollectionPanel::OnShow() {
    const auto sold = ChestsForSale();
    // Ties each panel to a chest type. The free chest has its panel under Rare, so it is found
    // only if its config is of that type.
    const std::pair<Handle<StoreChestPanel>, ChestType> panels[] = {{freeChestPanel, ChestType::Rare},
                                                                    {epicChestPanel, ChestType::Epic},
                                                                    {legendaryChestPanel, ChestType::Legendary},
                                                                    {totemRareChestPanel, ChestType::TotemRare},
                                                                    {totemEpicChestPanel, ChestType::TotemEpic}};
    for (const auto& [panel, type] : panels) {
        const auto found =
            std::ranges::find_if(sold, [type = type](const auto* chest) { return chest->Type() == type; });
        // Types that are not sold now, such as both totem chests before totems are available, hide
        // their panels.
        if (found != sold.end()) panel->Show(*found);
        else panel->Hide(TransitionMode::Force);
    }
    // No chest is passed here, unlike in ChestPopup, so the drop rates open without scrolling to
    // one.
    dropRateButton->Clicks().Subscribe(
        showing, [] { UiManager::Get().ShowUiElement(Screens::ChestDropRateScreen, {}, {.force = true}); });
}

void ChestCollectionPanel::Describe(Fields& fields) {
    FIELDS(freeChestPanel, epicChestPanel, legendaryChestPanel, totemRareChestPanel, totemEpicChestPanel,
           dropRateButton);
}

}  // namespace dawn
