/*
 * Fills the parts of the interface that belong to the running event: the panels and buttons over
 * the city, the indicators, the skills, the store offers and the storehouse. When shown, an
 * element typically looks up its controller or service, hides or stops if there is none, and
 * subscribes to the values it draws for as long as it is showing. Taps go the other way: they call
 * the controller, whose changed values come back through those subscriptions and redraw the
 * element. Prices are therefore built anew in the redraw and not adjusted in place.
 */
#include "game/screens/events/EventCity.h"

#include "engine/frame/Timing.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Bubble.h"
#include "framework/ui/values/UIHelper.h"
#include "game/events/ChipGames.h"
#include "game/events/EventScreenIds.h"
#include "game/events/Leaderboard.h"
#include "game/purchases/GamePurchases.h"
#include "game/roguelite/RogueliteScreenIds.h"
#include "game/screens/store/StoreTabs.h"
#include "game/ui/Pointer.h"

namespace dawn {

// ---- over the city ----

void LeaderboardInfoPanel::OnShow() {
    const BaseEventController* event = BaseEventController::Current();
    LeaderboardController* table = event ? event->Leaderboard() : nullptr;
    Owner().SetActive(table && table->Loaded());
    // The owner is active only if there is a loaded table, and a table exists only with an event,
    // so neither pointer needs a check below.
    if (!Owner().IsActiveSelf()) return;
    button->Clicks().Subscribe(showing, [this] { OpenTable(); });
    // The place changes the text and the milestones change the skin, so either stream redraws
    // both.
    Merge(table->Player().place.Stream(), event->MilestonesCompleted().Stream())
        .Subscribe(showing, [this, event, table] {
            position->SetText(UIHelper::FormatRaiting(table->Player().place));
            skin->ActivateSkin(event->IsAnyMilestoneReached() ? 0 : 1);
        });
}

void LeaderboardInfoPanel::OpenTable() const {
    // Until the first milestone is reached, a tap only explains itself in a bubble. This is the
    // same condition that gives the panel skin 1.
    if (!BaseEventController::Current()->IsAnyMilestoneReached())
        return ShowBubble(BubbleData::MessageOnly(bubbleText.Localize()), AlignSettings(*this));
    UiManager::Get().ShowUiElement(Screens::EventProgressPopup, ProgressPopupData{0, ProgressPopupOpenPlace::GameView});
}

void LeaderboardInfoPanel::Describe(Fields& fields) { FIELDS(button, position, skin, bubbleText); }

bool EventGameViewProgressPanel::CanBeShown() const {
    const BaseEventController* event = BaseEventController::Current();
    // The panel stays away in the roguelite event too, not just when no event runs.
    return event && event->ID() != EventID::Roguelite;
}

std::string EventGameViewProgressPanel::GetRequirementTextFormat(BigNumber amount, BigNumber requirement) const {
    return amount.ToString() + "/" + requirement.ToString();
}

void EventGameViewProgressPanel::OnShow() {
    Owner().SetActive(CanBeShown());
    BaseEventController* event = BaseEventController::Current();
    if (!CanBeShown()) return;
    // The time left is polled, as nothing here announces its change. An event without a timer gets
    // an empty text.
    NowAndEveryFrames(5).Subscribe(
        showing, [this, event](int) { timeLeft->SetText(event->Timer() ? TwoSectionsTime(event->TimeLeft()) : ""); });
    event->EventProgress().Subscribe(showing, [this] { ShowProgress(); });
    button->Clicks().Subscribe(showing, [this] { OpenProgress(); });
    leaderboardInfo->Show();
}

void EventGameViewProgressPanel::OpenProgress() const {
    // Before the first milestone the popup opens on tab 1, afterwards on tab 0, the one that the
    // leaderboard button opens as well.
    const int tab = BaseEventController::Current()->IsAnyMilestoneReached() ? 0 : 1;
    UiManager::Get().ShowUiElement(Screens::EventProgressPopup,
                                   ProgressPopupData{tab, ProgressPopupOpenPlace::GameView});
}

void EventGameViewProgressPanel::ShowProgress() {
    const BaseEventController* event = BaseEventController::Current();
    if (!event) return;
    const BigNumber collected = event->EventProgress();
    const ObjectiveInfo* next = event->CurrentObjective();
    // After the last objective there is no next one. The last one then stands in, so that the
    // icons and the reward below still have something to show.
    const ObjectiveInfo& shown = next ? *next : event->LastObjective();
    objectiveRequirement->SetText(next ? GetRequirementTextFormat(collected, next->requirement.amount)
                                       : allCompletedText.Localize());
    // The loader isn't among the described fields, so it has to be given its image here, before it
    // loads.
    objectiveLoader.image = objectiveIcon.Get();
    objectiveLoader.LoadImmediate(Icon(shown.requirement.type));
    objectiveIcon->Owner().SetActive(next);
    rewardsEarnedCheckmark->SetActive(!next);
    // With 30 collected of 120 the bar stands at 0.25. When all objectives are done it is full,
    // whatever was collected.
    objectiveProgress->SetValue(next ? (collected / next->requirement.amount).AsFloat() : 1);
    alertIndicator->SetActive(std::ranges::any_of(event->MilestoneControllers(),
                                                  [](const auto& milestone) { return milestone->HasReward(); }));
    const auto info = shown.reward.AsRewardInfo();
    rewardIcon.LoadImmediate(info->Icon());
    rewardAmount->SetText(info->Amount());
}

void EventGameViewProgressPanel::Describe(Fields& fields) {
    FIELDS(timeLeft, objectiveProgress, objectiveIcon, objectiveRequirement, rewardIcon, rewardAmount);
    // Added by hand, because the name of the field differs from that of the member.
    fields.Add("rewardsEarnedState", rewardsEarnedCheckmark);
    FIELDS(leaderboardInfo, button);
    fields.Add("alertState", alertIndicator);
    FIELDS(allCompletedText);
}

void EventHomeButton::OnShow() {
    Owner().SetActive(BaseEventController::Current() != nullptr);
    button->Clicks().Subscribe(showing, [] { Game::LoadGameMode(*VirodaMode::Get()); });
}

void EventHomeButton::Describe(Fields& fields) { FIELDS(button, icon, text); }

void EventScreenButton::OnShow() {
    const bool isThere = BaseEventController::Current();
    Owner().SetActive(isThere);
    if (isThere) ScreenButton::OnShow();
}

// In a run, skills are drawn too, and stand beside its rules.
void EventSkillsButton::OnShow() {
    // Chosen at each showing, before the base class runs, so the same button serves both modes.
    screen = ICenter::IsRoguelite() ? Screens::RogueliteEventSkillsScreen : Screens::EventSkills;
    EventScreenButton::OnShow();
}

void EventGamblingButton::OnShow() {
    const auto* game = ServicesRegistry::Get<IChipMechanic>();
    if (!game) return Owner().SetActive(false);
    screen = game->Screen();
    EventScreenButton::OnShow();
}

// Asks once a second, as several things can change the answer.
static void Watch(Lifetime& showing, Callback<void(bool)> tell, bool (*hasNews)()) {
    // A plain function pointer can't carry captures, so the checks passed in have to look up their
    // services at every tick. An indicator thus never holds on to a service from an event that is
    // over.
    NowAndEvery(1).Subscribe(showing, [tell, hasNews](int) { tell(hasNews()); });
}

void EventSkillResourceIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    Watch(showing, tell, [] {
        const auto* skills = ServicesRegistry::Get<IEventSkillController>();
        // A skill counts only if its next level still brings something and can be paid for now.
        // Affordable but useless upgrades don't light the indicator.
        return skills && std::ranges::any_of(skills->Skills(), [](const auto& skill) {
                   return !skill->Brings().IsNothing() && skill->LevelUpCost().CanSpend();
               });
    });
}

void EventChipMechanicIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    Watch(showing, tell, [] {
        const auto* game = ServicesRegistry::Get<IChipMechanic>();
        const ICurrencyData* chips = Data(Currency::EventChipResource);
        // Compares with the current cost of a game, so a raised bet can put the indicator out.
        return game && chips && chips->CanSpend(game->ChipCost());
    });
}

void FreeChipsIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    Watch(showing, tell, [] {
        const auto* store = ServicesRegistry::Get<EventStoreController>();
        // Both conditions are needed: with 2 left and the timer still running there is nothing to
        // take yet, and with none left a finished timer doesn't help.
        return store && store->GetInfo(EventOfferType::FreeChips).limit > 0 && !store->FreeChipsTimer().Get();
    });
}

// ---- skills ----

void EventSkillUpgradeButton::ShowFor(bool isUpgrade, PriceInfo price) {
    Show(std::move(price));
    if (button->label) button->label->SetText((isUpgrade ? upgradeTitle : unlockTitle).Localize());
}

void EventSkillUpgradeButton::ShowFor(SkillController& skill) {
    // A skill at its highest level has no next cost to ask for, so this has to come before the
    // price is built.
    if (skill.IsMaxLevel()) return Hide();
    const SingleCurrencyInstance cost = skill.LevelUpCost();
    // The cost is fixed at this moment, and EventSkillPanel calls again after each change of level
    // to get the next one. The callbacks hold the skill by reference, so it has to outlive the
    // button's use of them.
    ShowFor(skill.Unlocked(),
            PriceInfo(cost, [&skill] {
                skill.LevelUpAndTell(1);
            }).WithGain([&skill] {
                  return skill.Brings();
              }).WithNotEnoughAction([cost] { Message::Publish(NotEnoughResourceMessage{cost.type, cost.amount}); }));
}

void EventSkillUpgradeButton::Describe(Fields& fields) {
    PriceButton::Describe(fields);
    FIELDS(unlockTitle, upgradeTitle);
}

void EventSkillPanel::OnShow(int index) {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    if (!skills) return;
    // The index has to be a valid position in the list of skills, as at() throws for any other.
    // EventSkillsScreen passes 0 up to the size less one.
    SkillController& skill = *skills->Skills().at(static_cast<size_t>(index));
    icon.LoadImmediate(skill.Icon());
    nameText->SetText(skill.Name());
    skill.Level().Subscribe(showing, [this, &skill] { Refresh(skill); });
}

void EventSkillPanel::Refresh(SkillController& skill) {
    skin->ActivateSkin(skill.Unlocked() ? 1 : 0);
    const LocalizableText levelText{skill.Unlocked() ? "{event.skillLevel}" : "{event.skillFirst}"};
    // A locked skill has level 0 but is shown with the level it would start at: max(0, 1) is 1.
    level->SetText(levelText.Localize({Tokens::Level(std::max(skill.Level().Get(), 1))}));
    description->SetText(skill.DescriptionProgress(1));
    upgradeButton->ShowFor(skill);
}

void EventSkillPanel::Describe(Fields& fields) { FIELDS(icon, nameText, level, description, upgradeButton, skin); }

void EventSkillsScreen::OnShow() {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    // Without the skills service the list is empty, and no panel is asked for an index that
    // doesn't exist.
    std::vector<int> all(skills ? skills->Skills().size() : 0);
    for (size_t i = 0; i < all.size(); ++i) all[i] = static_cast<int>(i);
    panels->ShowAll(all);
    offer->Show();
}

void EventSkillsScreen::Describe(Fields& fields) { FIELDS(aboutText, offer, panels); }

// ---- the store ----

void EventStoreButton::OnTap() { UiManager::Get().ShowUiElement(screen, StoreTab::Resources); }

void EventOfferPanel::OnShow(EventOfferType type) {
    auto* store = ServicesRegistry::Get<EventStoreController>();
    const StoreCurrencyConfig* config = store ? store->GetConfig(type) : nullptr;
    Owner().SetActive(config != nullptr);
    if (!config) return;
    openButton->Clicks().Subscribe(
        showing, [type] { UiManager::Get().ShowUiElement(Screens::StoreCurrencyPopup, type, {.force = true}); });
    // An offer may be presented as another one, so the limit of the ads offer is watched beside
    // its own. Purchases count because Refresh also asks whether videos are needed. AsUnit drops
    // the values, which gives all streams one type to merge, and Refresh reads the current state
    // itself.
    Merge(store->GetInfo(type).limit.Stream().AsUnit(),
          store->GetInfo(EventOfferType::AdsChips).limit.Stream().AsUnit(), store->FreeChipsTimer().Stream().AsUnit(),
          Message::Receive<AnyInAppPurchaseCompleted>().AsUnit())
        .Subscribe(showing, [this, type] { Refresh(type); });
}

void EventOfferPanel::Refresh(EventOfferType type) {
    const auto& store = *ServicesRegistry::Get<EventStoreController>();
    const EventOfferType offered = store.OfferedAs(type);
    const StoreCurrencyConfig& config = *store.GetConfig(offered);
    const bool isAvailable = store.IsAvailable(type), needsAd = offered != type;
    const int left = store.GetInfo(offered).limit;
    titleText->SetText(config.title.Localize());
    reward->Show(config.reward.AsRewardInfo());
    // The free ones are ready again after a while, as long as there are any today.
    const auto timer = type == EventOfferType::FreeChips ? store.FreeChipsTimer().Get() : nullptr;
    // Tells waiting from sold out. With the timer running and 2 left the offer comes back, but
    // with 0 left it doesn't, even if the timer still runs.
    const bool isOnTheWay = !isAvailable && timer && left > 0;
    // A player who needs no videos gets the ads offer too, but the button then says claim and the
    // limit doesn't speak of videos.
    const bool needsVideo = needsAd && !NeedsNoVideos();
    const LocalizableText howMany{needsVideo ? "{event.videosLeft}" : "{event.left}"};
    limitText->SetText(config.isLimited && left > 0 ? howMany.Localize({Tokens::Amount(left)}) : "");
    timerLeft->Follow(showing, [timer = isOnTheWay ? timer : nullptr] { return timer; });
    // An offer that needs an ad isn't available as such, yet it has to open, since the popup is
    // where the ad is started.
    openButton->SetInteractable(isAvailable || needsAd);
    // The order matters: the ad cases come first because such an offer may also be unavailable,
    // and would otherwise read as later or sold out. An available offer without an ad that costs
    // 50 falls through to the last case and shows 50 gems.
    const char* price = needsVideo         ? "{event.forVideo}"
                        : needsAd          ? "{ui.claim}"
                        : isOnTheWay       ? "{event.later}"
                        : !isAvailable     ? "{event.soldOut}"
                        : config.cost == 0 ? "{ministore.free}"
                                           : "{price.gems}";
    (config.cost == 0 && isAvailable && !needsAd ? freeButton : priceButton).Apply(openButton->Owner());
    openButton->SetText(LocalizableText{price}.Localize({Tokens::Amount(config.cost)}));
}

void EventOfferPanel::Describe(Fields& fields) {
    FIELDS(reward, titleText, limitText, timerLeft, openButton, priceButton, freeButton);
}

namespace {

class StoreResourceAdsHandler : public IRewardedAdHandler {
public:
    explicit StoreResourceAdsHandler(StoreCurrencyPopup& popup) : popup(&popup) {}
    // The method hides the type of the same name inside this class, so the return type has to be
    // qualified. In the body, a name before :: is looked up only among types and namespaces, and
    // needs no prefix.
    dawn::AdSource AdSource() const override { return AdSource::FreeChips; }
    Gain Brings() const override {
        const auto* store = ServicesRegistry::Get<EventStoreController>();
        return store ? store->Brings(EventOfferType::FreeChips) : Gain::Nothing("{gain.over}");
    }
    void OnSuccess() override {
        // The store is looked up again, as the event may have ended while the video was running.
        if (auto* store = ServicesRegistry::Get<EventStoreController>()) store->OnPurchased(EventOfferType::AdsChips);
        if (popup) popup->Hide();
    }

private:
    // The handler is shared with the ads button and may outlive the popup, so it keeps a handle
    // that is checked before use.
    const Handle<StoreCurrencyPopup> popup;
};

}  // namespace

void StoreCurrencyPopup::OnShow(EventOfferType type) {
    const auto* store = ServicesRegistry::Get<EventStoreController>();
    const StoreCurrencyConfig* config = store ? store->GetConfig(store->OfferedAs(type)) : nullptr;
    if (!config) return Hide();
    rewardPanel->Show(config->reward.AsRewardInfo());
    // Decides which one of three buttons is offered: the ads button if an ad is needed, else the
    // free button at cost 0, else the price in gems. A cost of 0 with an ad needed therefore shows
    // only the ads button.
    const bool needsAd = store->IsAdsRequired(type);
    freeButton->Owner().SetActive(config->cost == 0 && !needsAd);
    freeButton->Clicks().Subscribe(showing, [this, type] { Purchase(type); });
    for (UIElementBase* part :
         std::initializer_list<UIElementBase*>{cumulativeAdsPanel.Get(), subscriptionPanel.Get()}) {
        if (needsAd) part->Show();
        else part->Hide(TransitionMode::Force);
    }
    // Linked before the button is shown, so that it has its panel from the start.
    adsButton->cumulativeAdsPanel = cumulativeAdsPanel.Get();
    if (needsAd) adsButton->Show(std::make_shared<StoreResourceAdsHandler>(*this));
    else adsButton->Hide(TransitionMode::Force);
    if (needsAd || config->cost == 0) return priceButton->Hide(TransitionMode::Force);
    priceButton->Show(PriceInfo(SingleCurrencyInstance(Currency::Gems, config->cost), [this, type] {
                          Purchase(type);
                      }).WithGain([store, type] {
                            return store->Brings(type);
                        }).WithSpendContext(CurrencySpendContext::Store(config->id)));
}

void StoreCurrencyPopup::Purchase(EventOfferType type) {
    auto* store = ServicesRegistry::Get<EventStoreController>();
    // Asked again, because the offer may have run out while the popup was open. The popup closes
    // in either case.
    if (store && store->IsAvailable(type)) store->OnPurchased(type, &rewardPanel->Owner());
    Hide();
}

void StoreCurrencyPopup::Describe(Fields& fields) {
    FIELDS(rewardPanel, freeButton, priceButton, adsButton, cumulativeAdsPanel, subscriptionPanel);
}

// ---- the storehouse ----

void GatePanel::OnShow(StorehouseGate& gate) {
    icon.LoadImmediate(Icon(gate.Resource()));
    incomeIcon.LoadImmediate(Icon(gate.ProducedCurrency()));
    incomeBubbleInvoker->Show(ResourceBubble(ProductionOrResourceSkin(gate.ProducedCurrency())));
    nameText->SetText(gate.Name());
    // Set silently and before the subscription, so that showing the panel isn't taken for a switch
    // made by the player.
    toggle->SetSilently(gate.Active());
    toggle->Changes().Subscribe(showing, [&gate](bool isOn) { gate.SetActive(isOn); });
    gate.Level().Subscribe(showing, [this, &gate] { Refresh(gate); });
    FollowStore(showing, gate.Resource(), *resourceAmount);
}

void GatePanel::Refresh(StorehouseGate& gate) {
    // Level 0 means that the gate isn't opened yet, so there is nothing to switch on or off.
    const bool isOpen = gate.Level() > 0;
    skin->ActivateSkin(isOpen ? 1 : 0);
    toggle->Owner().SetActive(isOpen);
    // Who hasn't opened it yet sees what the first level brings.
    const auto grown = [isOpen](BigNumber now, BigNumber more) {
        // With a size of 100 that grows by 20, an open gate shows 100 and the growth in colour
        // behind it. A closed one with size 0 and the same growth shows just 20.
        return isOpen ? now.ToString() + " " + UIHelper::FormatColor(UIHelper::FormatNumberDelta(more), true)
                      : (now + more).ToString();
    };
    const LocalizableText size{"{event.load}"}, income{"{event.loadPays}"};
    sizeText->SetText(size.Localize({Tokens::Amount(grown(gate.Size(), gate.DeltaSize()))}));
    // Income is the load times the price, for the growth as well: at a price of 3, a load of 100
    // growing by 20 pays 300 and 60 more.
    incomeText->SetText(
        income.Localize({Tokens::Amount(grown(gate.Size() * gate.Price(), gate.DeltaSize() * gate.Price()))}));
    // An open gate gets the upgrade title, a closed one the unlock title. The cost belongs to the
    // present level, and the subscription to the level brings a new price after each upgrade.
    upgradeButton->ShowFor(isOpen, PriceInfo(gate.Cost(), [&gate] { gate.Upgrade(); }));
}

void GatePanel::Describe(Fields& fields) {
    FIELDS(icon, nameText, resourceAmount, sizeText, incomeIcon, incomeText, incomeBubbleInvoker, toggle, upgradeButton,
           skin);
}

void StorehouseScreen::OnShow(StorehouseModuleController& storehouse) {
    // Quests can ask this screen to point at its controls only while it is showing, as the
    // registration is tied to that lifetime.
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    if (storehouse.CommonSettings().playSoundWhenScreenOpened) storehouse.CommonSettings().moduleSound.Play();
    picture.LoadImmediate(storehouse.TruckPicture());
    gates->ShowAll(storehouse.Gates());
    storehouse.Trucks().Subscribe(showing, [this, &storehouse](int trucks) {
        trucksText->SetText(Format("{0}/{1}", trucks, storehouse.MaxTrucks()));
        // At the maximum there is no further truck to price. Below it, each purchase changes the
        // count and so brings the cost of the next truck.
        if (trucks >= storehouse.MaxTrucks()) return truckButton->Hide();
        truckButton->Show(PriceInfo(storehouse.TruckCost(), [&storehouse] { storehouse.BuyTruck(); }));
    });
}

void StorehouseScreen::ShowHelper(QuestContext context) {
    if (context == QuestContext::StorehouseTruck) return PointAtControl(truckButton.Get());
    // The contexts of the gates have to follow each other in the enum, in the order of the panels:
    // two after StorehouseGate0 gives 2, the third panel. Any context that lands below 0 or beyond
    // the last panel is ignored.
    const int gate = static_cast<int>(context) - static_cast<int>(QuestContext::StorehouseGate0);
    const auto panels = gates->Panels();
    if (gate >= 0 && gate < static_cast<int>(panels.size()))
        PointAtControl(panels[static_cast<size_t>(gate)]->upgradeButton.Get());
}

void StorehouseScreen::Describe(Fields& fields) { FIELDS(picture, trucksText, truckButton, gates); }

}  // namespace dawn
