/*
 * Fills the merge game's element cells, the element info popup, the panel about the selected tile
 * and the panel of waiting rewards. An OnShow reads the models and ties its refreshes to their
 * events under showing, so what is on screen follows the board, the store and the rewards. A
 * selection on the board leads through ShowTile to either selling or ShowTimer, and the info
 * button leads on to ShowElementInfo and the popup, whose cells can open the popup again for a
 * spawner. The selection panel has a second, shorter scope, tile, which is renewed whenever a tile
 * is shown and ends the timer of the one before.
 */
#include "game/screens/merge/ElementPopups.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/frame/Timing.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/UIHelper.h"
#include "game/screens/merge/BoardBehaviour.h"
#include "game/screens/merge/StorePopups.h"

namespace dawn {

// Null is ignored, so a click can pass on whatever its handle still holds.
void ShowElementInfo(ElementModel* element) {
    if (element)
        UiManager::Get().ShowUiElement(UiElementInfo::Of<MergeTwoElementInfoPopup>(), element, {.force = true});
}

// ---- one of many ----

void MergeTwoElementPanel::OnShow(const GridItem& item) {
    ElementModel& element = *item.element;
    const bool isHidden = item.status == GridItem::Hidden;
    // A hidden cell shows a question mark in place of the icon, but its grade is still written
    // below.
    if (isHidden) icon.LoadImmediate({{"❔", ""}});
    else icon.LoadImmediate(element.IconSource());
    // Grades count from zero and are shown from one: grade 0 reads "1".
    gradeText->SetText(std::to_string(element.Grade() + 1));
    skinSwitcher->ActivateSkin(item.status);
    // Off by default; in the popup's group grid, ShowArrows decides about it afterwards.
    arrow->SetActive(false);
    // Only a spawner has something to open here, and not while it is hidden or is the one that the
    // popup is already about.
    infoButton->Owner().SetActive(!isHidden && item.status != GridItem::Active &&
                                  element.Type() == ElementType::Spawner);
    infoButton->Clicks().Subscribe(showing, [shown = item.element] { ShowElementInfo(shown.Get()); });
    // Hidden before the early return, so that a hidden element can't be bought and never reaches
    // the store subscription.
    purchaseButton->Hide();
    if (isHidden) return;
    MergeTwoService::Get()->Level().Store().OnItemAvailable(element).Subscribe(showing, [this](const StoreItem& sold) {
        // The event can carry an empty item, which takes the button away just as one that can't be
        // bought does.
        if (!sold || !sold->CanPurchase()) return purchaseButton->Hide();
        purchaseButton->Show(PriceInfo(
            sold->Price(),
            [this, sold] {
                if (sold->TryPurchase(&Owner()))
                    ShowSuccess(boughtText.Localize({Tokens::Name(sold->Element().Name())}));
                // Asked again after the attempt, because this purchase may have been the last one
                // possible.
                if (!sold->CanPurchase()) purchaseButton->Hide();
            },
            PaidByController));
    });
}

void MergeTwoElementPanel::Describe(Fields& fields) {
    FIELDS(icon, gradeText, skinSwitcher, infoButton, purchaseButton, arrow, boughtText);
}

// ---- one and all of its group ----

void MergeTwoElementInfoPopup::OnShow(ElementModel& element) {
    titleText->SetText(element.Name());
    icon.LoadImmediate(element.IconSource());
    const auto* consumable = As<ConsumableModel>(&element);
    descriptionText->SetText(
        element.Description(consumable ? TokenList{Tokens::Amount(consumable->Amount())} : TokenList{}));

    std::vector<GridItem> group;
    for (const auto& one : element.Group().Elements()) {
        // Being the opened element goes before being reached. With grades 0 and 1 reached and 1
        // opened, a group of four gives Common, Active, Hidden, Hidden.
        group.push_back({one.get() == &element ? GridItem::Active
                         : one->IsReached()    ? GridItem::Common
                                               : GridItem::Hidden,
                         one.get()});
    }
    // A group of one has no chain to show, so the grid goes.
    if (group.size() > 1) groupGrid->ShowAll(group);
    else groupGrid->Hide(TransitionMode::Force);
    Frame::Get().On(FrameStep::Update).Subscribe(showing, [this] { ShowArrows(); });
    // ShowSources must come before FollowStore, whose first refresh reads whether sourceText is
    // active.
    ShowSources(element);
    FollowStore(element);
    showStoreButton->Clicks().Subscribe(showing, [this] {
        Hide();
        ShowMergeStore(soldInStore.Get());
    });
}

// Shows an arrow to the next thing at its side. How many stand there follows from the window's width.
void MergeTwoElementInfoPopup::ShowArrows() {
    const auto panels = groupGrid->Panels();
    const size_t perLine = groupGrid->Owner().Get<LayoutGroup>()->PerLine();
    // The first panel of a line gets no arrow. With four per line and six panels, arrows stand on
    // 1, 2, 3 and 5, but not on 0 and 4. PerLine must be at least one for the remainder.
    for (size_t i = 0; i < panels.size(); ++i) panels[i]->arrow->SetActive(i % perLine != 0);
}

// Shows of each group of spawners the best one that the player has.
void MergeTwoElementInfoPopup::ShowSources(ElementModel& element) {
    std::vector<GridItem> shown;
    // Adds an element once, however often it is named, and calls Reach on it. The popup's group
    // list has been gathered before this, while FollowStore asks IsReached after it.
    const auto add = [&](ElementModel& one) {
        const bool isThere =
            std::ranges::any_of(shown, [&](const GridItem& item) { return item.element.Get() == &one; });
        if (!isThere) shown.push_back({GridItem::Common, &one});
        one.Reach();
    };
    // For a spawner the list holds what it gives; for anything else, where it comes from.
    if (const auto* spawner = As<SpawnerModel>(&element)) {
        for (ElementModel* given : spawner->Elements()) add(*given);
        sourceText->SetText(produceTitle.Localize());
    } else {
        OrderedMap<ElementGroupModel*, ElementModel*> best;
        for (const auto& source : element.Sources()) {
            ElementModel*& known = best[&source->Group()];
            const bool isThere = !source->AvailableInstances().IsEmpty();
            // The first source of a group is taken for want of another, and only one that the
            // player has can replace it: if the known one isn't there, or is of a lower grade. If
            // the player has grades 1 and 2 out of 0 to 3, the choice goes 0, 1, 2 and stays, as 3
            // isn't there. If the player has none, the first one remains.
            if (!known || (isThere && (known->AvailableInstances().IsEmpty() || source->Grade() > known->Grade())))
                known = source.Get();
        }
        for (const auto& [group, source] : best) add(*source);
        sourceText->SetText(sourceTitle.Localize());
    }
    sourceText->Owner().SetActive(!shown.empty());
    if (shown.empty()) sourcesLayout->Hide(TransitionMode::Force);
    else sourcesLayout->ShowAll(shown);
}

// Shows whether the store sells the thing, or else another one of its group.
void MergeTwoElementInfoPopup::FollowStore(ElementModel& element) {
    const StoreModel& store = MergeTwoService::Get()->Level().Store();
    const auto refresh = [this, &element, &store] {
        // Cleared on each refresh, so that something sold out since doesn't linger on the button.
        soldInStore = nullptr;
        for (const auto* items : {&store.SpecialItems(), &store.CommonItems()}) {
            for (const StoreItem& item : *items) {
                ElementModel& sold = item->Element();
                // The element itself replaces whatever was found before, while another of its
                // group counts only as long as nothing was. Special items are searched first, so
                // among mere relatives they win over common ones.
                const bool isMeant = &sold == &element || (!soldInStore && &sold.Group() == &element.Group());
                const bool isKnown = sold.IsReached() || !item->IsLimited();  // what is always there
                if (isMeant && item->CanPurchase() && isKnown) soldInStore = &sold;
            }
        }
        // Shown only when neither the store nor ShowSources has anything to offer.
        noSourcesText->Owner().SetActive(!soldInStore && !sourceText->Owner().IsActiveSelf());
        showStoreButton->Owner().SetActive(soldInStore.Get() != nullptr);
        if (soldInStore)
            showStoreButton->SetText(LocalizableText{"{merge.toStore}"}.Localize({Tokens::Name(soldInStore->Name())}));
    };
    // StartWith runs the refresh once at opening, without waiting for the store to change.
    store.OnRefresh().StartWith({}).Subscribe(showing, refresh);
    for (const StoreItem& item : store.CommonItems()) item->PurchasesLeft().Changes().Subscribe(showing, refresh);
}

void MergeTwoElementInfoPopup::Describe(Fields& fields) {
    FIELDS(titleText, icon, descriptionText, groupGrid, sourceText, sourcesLayout, noSourcesText, showStoreButton,
           sourceTitle, produceTitle);
}

// ---- what is selected ----

// What paying for the time would bring: nothing once it is over, or the thing gone.
static Gain BringsToSkip(const ElementModelInstance& element) {
    // IsThere is asked first. The element must be an ITimerElement, since the cast isn't checked
    // for null.
    const bool isWaiting =
        MergeTwoService::Get()->Board().IsThere(element) && !As<const ITimerElement>(&element)->TimerExpired();
    return isWaiting ? Gain() : Gain::Nothing("{gain.over}");
}

// Pops a bubble for a video. One that bursts while the video runs is paid, too: what was in it comes as a reward.
class TimeSkipAdsHandler : public IRewardedAdHandler {
public:
    // Keeps its own pointer to the element, which is still needed for the reward once the bubble
    // has left the board.
    explicit TimeSkipAdsHandler(ElementPtr element) : element(std::move(element)) {}
    dawn::AdSource AdSource() const override { return AdSource::MergeTwoBubble; }
    bool IsAvailable() const override { return isAvailable; }
    Gain Brings() const override { return BringsToSkip(*element); }
    void OnSuccess() override {
        // Set before the timer is skipped, so whatever that sets off already finds this offer used
        // up.
        isAvailable = false;
        auto* service = MergeTwoService::Get();
        if (service->Board().IsThere(*element)) As<ITimerElement>(element.get())->SkipTimer();
        else service->Level().AddReward(&element->Model());
    }

private:
    const ElementPtr element;
    bool isAvailable = true;
};

void MergeTwoInfoPanel::OnShow(BoardBehaviour& board) {
    const auto refresh = [this, &board] { ShowTile(board); };
    board.SelectedTile().Subscribe(showing, refresh);
    MergeTwoService::Get()->Board().OnPlaced().Subscribe(showing, refresh);
    MergeTwoService::Get()->Board().OnTileChanged().Subscribe(showing, refresh);
    infoButton->Clicks().Subscribe(showing, [&board] {
        // The tile is looked up at the click, so the button speaks of what is selected then, not
        // of what was when the panel opened.
        const TileModel* tile = board.SelectedModel();
        if (tile && tile->Element()) ShowElementInfo(&tile->Element()->Model());
    });
    sellButton->Clicks().Subscribe(showing, [this, &board] {
        if (board.SelectedModel()) MergeTwoService::Get()->Board().Sell(board.SelectedTile(), &sellButton->Owner());
    });
}

void MergeTwoInfoPanel::ShowTile(BoardBehaviour& board) {
    tile.Renew();
    // Must be taken after Renew and before the buttons are hidden. If hiding them leads to another
    // ShowTile, that one renews tile and cancels this token, and the outer call stops instead of
    // drawing over the newer state.
    const CancellationToken thisTime(tile);
    skipTimerButton->Hide();
    skipTimerAdsButton->Hide();
    if (thisTime.IsCancelled()) return;  // a video that was watched has popped the bubble, and all is shown already
    const TileModel* model = board.SelectedModel();
    // An element on a closed tile counts as none, so neither its name nor its info button shows.
    const ElementPtr element = model && model->State() != TileState::Closed ? model->Element() : nullptr;
    infoButton->Owner().SetActive(element != nullptr);
    sellButton->Owner().SetActive(false);
    sellIcon.LoadImmediate({});
    nameText->SetText(element ? element->Model().Name() : "");
    if (!element)
        return mergeText->SetText(model && model->State() == TileState::Closed ? closedText.Localize()
                                                                               : nothingText.Localize());
    // Returning here leaves a blocked element with its name and info, but without selling or a
    // timer.
    if (model->State() == TileState::Blocked) return mergeText->SetText(blockedText.Localize());

    const ElementModel& shown = element->Model();
    const auto* consumable = As<const ConsumableModel>(&shown);
    // Consumables come first because their description needs the amount filled in. Common elements
    // get a text about merging instead of a description.
    if (consumable) mergeText->SetText(shown.Description({Tokens::Amount(consumable->Amount())}));
    else if (shown.Type() != ElementType::Common) mergeText->SetText(shown.Description());
    else mergeText->SetText((shown.IsMaxGrade() ? maxLevelText : canMergeText).Localize());

    const auto* waiting = As<ITimerElement>(element.get());
    // While the timer runs, the sell button stays hidden as set above.
    if (waiting && !waiting->TimerExpired()) return ShowTimer(element);
    const ManagedCurrencyInfo* price = shown.SellPrice();
    sellButton->Owner().SetActive(shown.CanSell());
    // Without a price the element is removed rather than sold, and the icon stays cleared.
    sellText->SetText(price ? sellForText.Localize({Tokens::Amount(price->GetValue().amount)}) : removeText.Localize());
    if (price) sellIcon.LoadImmediate(Icon(price->type));
}

// Shows the time while something goes on. When that is over, there is nothing to pay for.
void MergeTwoInfoPanel::ShowTimer(const ElementPtr& element) {
    const bool isBubble = element->Type() == ElementType::Bubble;
    // Throws for an element without a timer; ShowTile has checked that before calling.
    auto& waiting = dynamic_cast<ITimerElement&>(*element);
    const char* sink = isBubble                                         ? "merge_bubble"
                       : As<TimedContainerModelInstance>(element.get()) ? "merge_container_skip"
                                                                        : "merge_exhaust";
    const LocalizableText& words = isBubble ? bubbleText : timerText;
    if (const auto& label = skipTimerButton->button->label) label->SetText((isBubble ? popText : skipText).Localize());
    // No price is negative one, so the first tick builds the button.
    int shownPrice = -1;
    // Bound to tile, so showing another tile stops it. The lambda holds a copy of the element
    // pointer, which keeps the waiting reference valid between ticks.
    NowAndEvery(0.25, TimeKind::Unscaled).Subscribe(tile, [=, this, &waiting, &words]() mutable {
        // ShowTile now finds the timer expired and goes on to selling, so the two don't call each
        // other in a circle.
        if (waiting.TimerExpired()) return ShowTile(*Context().Get<BoardBehaviour>());
        mergeText->SetText(words.Localize({Tokens::Time(UIHelper::FormatTime(waiting.Timer()->TimeLeft(), true))}));
        // The time is written on each tick, the button rebuilt only when the price changes: at 12,
        // 12, 11 it is built on the first and the third.
        if (std::exchange(shownPrice, waiting.CurrentPrice()) == waiting.CurrentPrice()) return;
        const SingleCurrencyInstance price(Currency::Gems, waiting.CurrentPrice());
        skipTimerButton->Show(PriceInfo(price, [element, &waiting] { waiting.SkipTimer(); })
                                  .WithSpendContext(CurrencySpendContext(sink))
                                  .WithGain([element] { return BringsToSkip(*element); }));
    });
    // Videos are for bubbles only. The timer is asked again, as otherwise a bubble that has just
    // run out could still get a video button.
    if (!isBubble || waiting.TimerExpired()) return;
    const auto& bubble = dynamic_cast<const BubbleModelInstance&>(*element);
    // A price equal to the limit still gets the video; with a limit of 10, a price of 11 doesn't.
    if (bubble.BubblesConfig().adsAvailableMaxPrice < static_cast<float>(bubble.CurrentPrice())) return;
    skipTimerAdsButton->Show(std::make_shared<TimeSkipAdsHandler>(element));
    if (NeedsNoVideos()) skipTimerButton->Hide();
}

void MergeTwoInfoPanel::Describe(Fields& fields) {
    FIELDS(nameText, infoButton, mergeText, sellButton, sellText, sellIcon, skipTimerButton, skipTimerAdsButton,
           nothingText, canMergeText, maxLevelText, blockedText, closedText, timerText, bubbleText, skipText, popText,
           sellForText, removeText);
}

// ---- what waits ----

void MergeTwoRewardPanel::OnShow(MergeTwoService& service) {
    // With no reward waiting the element is null and the whole panel is switched off; the icon is
    // then left as it was.
    const auto refresh = [this, &service] {
        const auto [element, count] = service.Level().GetCurrentReward();
        Owner().SetActive(element != nullptr);
        counterText->SetText(std::to_string(count));
        if (element) icon.LoadImmediate(element->IconSource());
    };
    service.Level().Rewards().Added().Subscribe(showing, refresh);
    service.Level().Rewards().Replaced().Subscribe(showing, refresh);
    // Draws the state at opening; the two subscriptions take care of later changes.
    refresh();
    button->Clicks().Subscribe(showing, [this, &service] {
        // Asks for the current reward at the click, so a reward that came to the front since the
        // last refresh is the one taken.
        if (ElementModel* next = service.Level().GetCurrentReward().first)
            service.Board().TakeReward(*next, &button->Owner());
    });
}

void MergeTwoRewardPanel::Describe(Fields& fields) { FIELDS(icon, button, counterText, hereText); }

}  // namespace dawn
