/*
 * Fills the front page of the store with a running offer or, without one, the first chest for
 * sale, together with a short shelf of chests and one of gem packs. The page picks what to show,
 * and the panels draw it. A chest on the shelf asks the chest service again at every event it
 * follows, so that its free button, tag and timer stay in step. Handlers hold references to the
 * chest configs, not copies, so the configs must outlive the panels.
 */
#include "game/screens/store/TodayPanels.h"

#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"

namespace dawn {

static ChestMechanicController& Chests() { return *ServicesRegistry::Get<ChestMechanicController>(); }

void StorekeeperPanel::Describe(Fields& fields) { FIELDS(figure); }

void TodaysOfferPanel::OnShow(IOfferInstance& offer) {
    InAppOfferPanel::OnShow(offer);
    storekeeper->Show();
}
void TodaysOfferPanel::Describe(Fields& fields) {
    InAppOfferPanel::Describe(fields);
    FIELDS(storekeeper);
}

void TodaysGiftPanel::OnShow(StoreChestConfig& config) {
    storekeeper->Show();
    title->SetText(config.Name());
    chest->Show(std::make_shared<ChestRewardInfo>(config, ""));
    chest->onTap = [&config] { ShowAllAbout(config); };
    claims->Show(&config);
}
void TodaysGiftPanel::Describe(Fields& fields) { FIELDS(storekeeper, title, chest, claims); }

// Then he needs no gems: the window behind takes the key.
static bool HasKeyFor(const StoreChestConfig& config) {
    // Gem prices are skipped, however many gems the player has. A chest without a price list gives
    // false.
    const ChestPrices* prices = Chests().Settings().GetPrices(config);
    return prices && std::ranges::any_of(prices->x1PriceList, [](const SingleCurrencyInstance& price) {
               return price.type != Currency::Gems && price.CanSpend();
           });
}

void TodaysChestPanel::OnShow(StoreChestConfig& config) {
    chest->Show(std::make_shared<ChestRewardInfo>(config, ""));
    chest->onTap = [&config] { ShowAllAbout(config); };
    claimButton->Clicks().Subscribe(showing, [&config] { OpenChests(config, 1); });
    tag->Clicks().Subscribe(showing, [&config] { ShowAllAbout(config); });
    timerLeft->Follow(showing, [type = config.Type()] { return Chests().ChestTimer(type).Get(); });
    const auto price = Chests().GetGemPrice(config);
    const auto refresh = [this, &config, price] {
        // A chest whose config isn't free has all three false, so its timer stays hidden. A free
        // one with neither a claim nor a video left waits, and if it has a gem price, its tag
        // appears beside the timer.
        const bool isFree = config.isFree && Chests().IsFreeAvailable(config.Type()),
                   isForVideo = config.isFree && Chests().IsAdsAvailable(config.Type()),
                   waits = config.isFree && !isFree && !isForVideo;
        claimButton->Owner().SetActive(isFree);
        tag->Owner().SetActive(!isFree && (isForVideo || price));
        // The order decides: a video goes before a key, and a key before gems.
        tag->SetText(isForVideo          ? VideoCaption()
                     : HasKeyFor(config) ? LocalizableText{"{ui.open}"}.Localize()
                     : price ? LocalizableText{"{price.gems}"}.Localize({Tokens::Amount(price->amount.ToString())})
                             : "");
        timerLeft->Owner().SetActive(waits);
    };
    Merge(Chests().AdsChestsAvailable().Stream().AsUnit(), Chests().ChestTimer(config.Type()).Stream().AsUnit(),
          Message::Receive<ChestObtainingAnalyticMessage>().AsUnit())
        .Subscribe(showing, refresh);
}
void TodaysChestPanel::Describe(Fields& fields) { FIELDS(chest, claimButton, tag, timerLeft); }

void TodayPanel::OnShow() {
    const auto sold = ChestsForSale();
    const auto refresh = [this, sold] {
        const auto* offers = InAppsController::Current();
        const bool isAny = offers && !offers->StoreOffers().IsEmpty();
        if (isAny) offer->Show(offers->StoreOffers()[0]);
        else offer->Hide(TransitionMode::Force);
        if (!isAny && !sold.empty()) gift->Show(sold.front());
        else gift->Hide(TransitionMode::Force);
    };
    // Without a controller there is no count to follow, so the page is drawn once.
    if (const auto* offers = InAppsController::Current())
        offers->StoreOffers().CountStream().Subscribe(showing, refresh);
    else refresh();
    auto first = sold;
    // The minimum keeps resize from adding empty entries: with mostChests 3, five chests become 3
    // and two stay 2. The gift isn't affected, as refresh has its own copy of the list.
    first.resize(std::min(first.size(), static_cast<size_t>(mostChests)));
    chests->ShowAll(first);
    auto packs = GemPacks();
    packs.resize(std::min(packs.size(), static_cast<size_t>(mostGems)));
    gems->ShowAll(packs);
}
void TodayPanel::Describe(Fields& fields) {
    FIELDS(offer, gift, chests, gems);
    FIELD(mostChests, AtLeast(1));
    FIELD(mostGems, AtLeast(1));
}

}  // namespace dawn
