#include "game/screens/store/StoreScreen.h"

#include "engine/canvas/Layout.h"
#include "engine/frame/Timing.h"
#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/effects/RewardFlight.h"
#include "game/offers/Offers.h"
#include "game/purchases/GamePurchases.h"
#include "game/screens/store/AdsOfferScreens.h"
#include "game/screens/store/ChainOfOffersScreens.h"
#include "game/screens/store/ChestDropRateScreen.h"
#include "game/screens/store/ChestOpenScreen.h"
#include "game/screens/store/OfferPanels.h"
#include "game/screens/store/StashScreens.h"
#include "game/screens/store/StorePanels.h"
#include "game/screens/store/SubscriptionScreens.h"
#include "game/screens/store/TimeSkipScreens.h"
#include "game/ui/Pointer.h"

namespace dawn {

std::vector<StoreSection>& StoreSections() {
    static std::vector<StoreSection> sections;
    return sections;
}

namespace {

struct StoreScreenAnalyticMessage : AnalyticsEvent {
    StoreScreenAnalyticMessage(const char* context, double seconds)
        : AnalyticsEvent("store_window", {{"context", context}, {"time", static_cast<int>(seconds)}, {"offers_count", CountOffers()}}) {}
    static int CountOffers() { return InAppsController::Current() ? InAppsController::Current()->StoreOffers().Count() : 0; }
};

}  // namespace

void StoreScreen::OnWake() {
    // Between the header and what scrolls.
    tabs->Owner().SetSiblingIndex(1);
    auto& strip = tabs->Owner().GetOrAdd<LayoutElement>();
    strip.ignored = false;
    strip.least = {0, 112};

    scroll = Owner().GetHereOrBelow<ScrollView>(true);
    auto known = StoreSections();
    std::ranges::stable_sort(known, {}, &StoreSection::tab);
    for (const StoreSection& section : known) all.push_back({section.tab, &BuildPanel(section.make(), *scroll->content)});
}

std::vector<StoreScreen::Section> StoreScreen::Visible() const {
    std::vector<Section> there;
    std::ranges::copy_if(all, std::back_inserter(there), &Section::IsThere);
    return there;
}

void StoreScreen::OnShow() {
    for (const Section& section : all) section.panel->Show();
    gemsPanel->Show(Currency::Gems);
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    if (!InAppStore::Get() || !InAppStore::Get()->IsActivated()) {
        Message::Publish(InAppPurchaseErrorMessage{InitiatePurchaseFailureReason::StoreNotReady});
    }
    if (!openedAt) {
        openedAt = RealTime::Now();
        Message::Publish(StoreScreenAnalyticMessage("open", 0));
    }
    // Sections come and go while the player looks at them.
    captions.clear();
    NowAndEvery(0.25, TimeKind::Unscaled).Subscribe(showing, [this] {
        std::vector<StoreTab> now;
        std::vector<std::string> texts;
        for (const Section& section : Visible()) {
            if (std::ranges::count(now, section.tab)) continue;
            now.push_back(section.tab);
            texts.push_back(LocalizableText{"{store.tab." + NameOf(section.tab) + "}"}.Localize());
        }
        if (std::exchange(captions, now) != now) tabs->SetCaptions(texts);
    });
    tabs->OnRadioButtonSelected().Subscribe(showing, [this](int index) { ScrollToTab(captions.at(static_cast<size_t>(index))); });

    const Value& context = Context();
    const StoreTab first = context.Is<StoreTab>() && context ? context.Get<StoreTab>() : StoreTab::Chest;
    AfterFrames(2).Subscribe(showing, [this, first] { ScrollToTab(first); });
}

void StoreScreen::OnHide() {
    for (const Section& section : all) section.panel->Hide();
    if (openedAt) Message::Publish(StoreScreenAnalyticMessage("closed", RealTime::Now() - *std::exchange(openedAt, {})));
}

void StoreScreen::ScrollToTab(StoreTab tab) {
    const auto there = Visible();
    if (there.empty()) return;
    const auto found = std::ranges::find(there, tab, &Section::tab);
    const Section& section = found == there.end() ? there.front() : *found;
    const auto caption = std::ranges::find(captions, section.tab);
    if (caption != captions.end()) tabs->SetActiveButton(static_cast<int>(caption - captions.begin()));
    scroll->SetNormalizedPosition({0, 0});  // from below, so that it comes to stand at the top
    scroll->Reveal(section.panel->Owner());
}

void StoreScreen::ShowHelper(QuestContext context) {
    if (context != QuestContext::StoreChest) return;
    ScrollToTab(StoreTab::Chest);
    const auto* chests = Owner().GetHereOrBelow<ChestCollectionPanel>();
    const FreeChestPanel& free = *chests->freeChestPanel;
    PointAtControl(free.claimButton->Owner().IsActive() ? free.claimButton.Get() : free.adsButton->button.Get());
}

void StoreScreen::Describe(Fields& fields) {
    fields.Add("tabs", tabs);
    fields.Add("gemsPanel", gemsPanel);
}

void FreeChestAvailableIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    const auto& chests = *ServicesRegistry::Get<ChestMechanicController>();
    chests.ChestTimer(ChestType::Common).Subscribe(showing, [tell](const auto& timer) { tell(!timer); });
}

void RegisterStoreScreens(Types& types) {
    types.Add<FreeChestAvailableIndicator>();
    AddScreen<StoreScreen>(types, UiElementType::Store);
    AddScreen<ChestOpenScreen>(types, UiElementType::ChestOpenScreen);
    AddScreen<ChestDropRateScreen>(types, UiElementType::ChestDropRateScreen);
    AddStoreSection<ChestCollectionPanel>(types, StoreTab::Chest);
    RegisterOfferPanels(types);
    RegisterChainScreens(types);
    RegisterStorePanels(types);
    RegisterTimeSkipScreens(types);
    RegisterSubscriptionScreens(types);
    RegisterStashScreens(types);
    RegisterAdsOfferScreens(types);
}

}  // namespace dawn
