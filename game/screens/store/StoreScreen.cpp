#include "game/screens/store/StoreScreen.h"

#include "engine/canvas/Canvas.h"
#include "engine/frame/Timing.h"
#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/chests/ChestScreenIds.h"
#include "game/effects/RewardFlight.h"
#include "game/offers/Offers.h"
#include "game/purchases/GamePurchases.h"
#include "game/resources/ResourceScreenIds.h"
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
        : AnalyticsEvent("store_window",
                         {{"context", context}, {"time", static_cast<int>(seconds)}, {"offers_count", CountOffers()}}) {
    }
    static int CountOffers() {
        return InAppsController::Current() ? InAppsController::Current()->StoreOffers().Count() : 0;
    }
};

}  // namespace

void StoreScreen::OnWake() {
    // Between the header and what scrolls.
    tabs->Owner().SetSiblingIndex(1);
    auto& strip = tabs->Owner().GetOrAdd<LayoutElement>();
    strip.ignored = false;
    strip.least = {0, 112};

    auto& scroll = *Owner().GetHereOrBelow<ScrollView>(true);
    all.push_back({StoreTab::Today, today});
    for (const StoreSection& section : StoreSections())
        all.push_back({section.tab, &BuildPanel(section.make(), *scroll.content)});
    shelvesOnPhone = *scroll.content->Get<LayoutGroup>();
    widthOnPhone = Owner().FindBelow("window")->Get<LayoutElement>()->preferred.x;
    tabScroll = &scroll.Owner().Add<TabScroll>([this](TabScroll& added) {
        added.buttons = tabs;
        added.focusOffset = 24;  // not right below the header
    });
}

void StoreScreen::Arrange() {
    const bool isWide = Screen::Get().IsWide();
    constexpr float Counter = 980;
    SceneObject& content = *tabScroll->Owner().Get<ScrollView>()->content;
    LayoutSettings shelves = shelvesOnPhone;
    if (isWide) {
        shelves.left = Counter;
        shelves.page = 0;
        shelves.folds = false;
    }
    static_cast<LayoutSettings&>(*content.Get<LayoutGroup>()) = shelves;
    Owner().FindBelow("window")->Get<LayoutElement>()->preferred.x =
        isWide ? Screen::Get().Size().x + 28 : widthOnPhone;
    tabs->Owner().Get<LayoutElement>()->preferred.x = isWide ? 1500 : widthOnPhone;

    inOrder = all;
    if (isWide) inOrder.erase(inOrder.begin());  // it is always seen
    std::ranges::stable_sort(inOrder, {}, [isWide](const Section& section) {
        const bool isLast = isWide && section.tab != StoreTab::Chest && section.tab != StoreTab::Gems;
        return std::pair(isLast, section.tab);
    });
    std::vector<Handle<SceneObject>> shelf;
    std::vector<std::string> captions;
    for (const Section& section : inOrder) {
        section.panel->Owner().MoveToFront();
        shelf.emplace_back(&section.panel->Owner());
        const std::string* picture = pictures.Find(section.tab);
        captions.push_back((picture ? *picture + " " : "") +
                           LocalizableText{"{store.tab." + NameOf(section.tab) + "}"}.Localize());
    }
    tabScroll->SetTabs(std::move(shelf));
    tabs->SetCaptions(captions);
}

void StoreScreen::OnShow() {
    for (const Section& section : all) section.panel->Show();
    Arrange();
    Application::Get().windowSize.Changes().Subscribe(showing, [this] {
        const StoreTab seen = inOrder[static_cast<size_t>(tabScroll->VisibleIndex())].tab;
        Frame::Get().Next(showing, [this, seen, before = inOrder.size()] {
            Arrange();
            if (inOrder.size() == before) return;
            // Now the shelves stand otherwise, and it takes two frames until each has its new size.
            AfterFrames(2).Subscribe(showing, [this, seen] { ScrollToTab(seen); });
        });
    });
    gemsPanel->Show(Currency::Gems);
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    if (!InAppStore::Get() || !InAppStore::Get()->IsActivated()) {
        Message::Publish(InAppPurchaseErrorMessage{InitiatePurchaseFailureReason::StoreNotReady});
    }
    if (!openedAt) {
        openedAt = RealTime::Now();
        Message::Publish(StoreScreenAnalyticMessage("open", 0));
    }
    const Value& context = Context();
    const StoreTab first = context.Is<StoreTab>() && context ? context.Get<StoreTab>() : StoreTab::Today;
    AfterFrames(2).Subscribe(showing, [this, first] { ScrollToTab(first); });
}

void StoreScreen::OnHide() {
    for (const Section& section : all) section.panel->Hide();
    if (openedAt)
        Message::Publish(StoreScreenAnalyticMessage("closed", RealTime::Now() - *std::exchange(openedAt, {})));
}

// Or to the first one that has anything.
void StoreScreen::ScrollToTab(StoreTab tab) {
    const auto isThere = [](const Section& section) { return section.panel->Owner().IsActive(); };
    auto found = std::ranges::find(inOrder, tab, &Section::tab);
    if (found == inOrder.end() || !isThere(*found)) found = std::ranges::find_if(inOrder, isThere);
    if (found != inOrder.end()) tabScroll->SetTab(static_cast<int>(found - inOrder.begin()));
}

void StoreScreen::ShowHelper(QuestContext context) {
    if (context != QuestContext::StoreChest) return;
    ScrollToTab(StoreTab::Chest);
    const auto* chests = Owner().GetHereOrBelow<ChestCollectionPanel>();
    const ChestClaimPanel& free = *chests->freeChestPanel->claims;
    PointAtControl(free.claimButton->Owner().IsActive() ? free.claimButton.Get() : free.adsButton->button.Get());
}

void StoreScreen::Describe(Fields& fields) { FIELDS(tabs, gemsPanel, today, pictures); }

void FreeChestAvailableIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    const auto& chests = *ServicesRegistry::Get<ChestMechanicController>();
    chests.ChestTimer(ChestType::Common).Subscribe(showing, [tell](const auto& timer) { tell(!timer); });
}

void RegisterStoreScreens(Types& types) {
    types.Add<FreeChestAvailableIndicator>();
    types.Add<ChestPopup>();
    AddScreen<StoreScreen>(types, Screens::Store);
    AddScreen<ChestOpenScreen>(types, Screens::ChestOpenScreen);
    AddScreen<ChestDropRateScreen>(types, Screens::ChestDropRateScreen);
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
