/*
 * Shows what clients and buildings want from the board, and handles the giving of it. The section
 * gathers board and order messages into one refresh in the next frame, which sorts the orders that
 * can be met to the front and shows them in panels. A client's panel doesn't complete its order
 * itself: it sends Claim up the hierarchy, and the section completes the order and plays the
 * farewell. Until that ends, the panel's isClaimed flag keeps refreshes from touching it.
 */
#include "game/screens/merge/OrderPanels.h"

#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "game/merge/MergeMessages.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/merge/ElementPopups.h"

namespace dawn {

// ---- goals ----

void GoalItemPanel::OnShow(const OrderGoalModel& goal) {
    ElementModel& element = *goal.element;
    icon.LoadImmediate(element.IconSource());
    element.Reach();
    // The goal is captured by value, so the callback doesn't depend on the caller's reference. It
    // runs again whenever the count of available instances reports a change.
    const auto refresh = [this, goal] {
        skinSwitcher->ActivateSkin(goal.IsReached() ? 0 : 1);
        reachedMark->SetActive(goal.IsReached());
    };
    element.AvailableInstances().CountStream().Subscribe(showing, refresh);
    MergeTwoService::Get()->Level().Store().OnItemAvailable(element).Subscribe(showing, [this](const StoreItem& item) {
        storeMarker->SetActive(item && item->CanPurchase());
        if (item)
            item->PurchasesLeft().Changes().Subscribe(showing, [this](int left) { storeMarker->SetActive(left > 0); });
    });
    goalButton->Clicks().Subscribe(showing, [goal] { ShowElementInfo(goal.element.Get()); });
}

void GoalItemPanel::Describe(Fields& fields) { FIELDS(icon, reachedMark, storeMarker, goalButton, skinSwitcher); }

// ---- clients ----

void MergeTwoClientOrderPanel::OnShow(OrdersChainModel& chain) {
    const OrderModel* order = chain.CurrentOrder();
    if (!order) return;
    isClaimed = false;
    // A panel may come back shrunken by a claim, or scaled to nothing by RefreshClients when it
    // had no client.
    Owner().SetLocalScale({1, 1, 1});
    clientIcon.LoadImmediate(chain.ClientIcon());
    goals->ShowAll(order->Goals());
    const std::shared_ptr<IRewardInfo> info = order->RewardInfo();
    const IRewardInfo& paid = *info;
    reward->Show(Figure{paid.Icon(), "+" + paid.Amount(), BubbleData::TitleMessage(paid.Name(), paid.Description())});
    // A card reward shows the puzzle piece unless it is a full card.
    puzzleItem->SetActive(As<const CardRewardInfo>(&paid) && !As<const FullCardRewardInfo>(&paid));
    const bool isReached = order->IsReached();
    skinSwitcher->ActivateSkin(isReached ? 0 : 1);
    claimButton->Owner().SetActive(isReached);
    claimButton->Clicks().Subscribe(showing, [this] { SendHierarchy(*this, Claim{this}); });

    if (!chain.CanSkipOrder()) return skipButton->Hide();
    // The question may be answered long after the tap, so handles are kept instead of plain
    // pointers. The skip needs only the client; the panel is checked afterwards, just for sending
    // the message.
    const auto ask = [this, client = Handle<OrdersChainModel>(&chain)] {
        const auto skip = [client, panel = Handle(this)] {
            if (client && client->TrySkipCurrentOrder() && panel) SendHierarchy(*panel, Skipped{});
        };
        const auto& question = client->IsLastOrder() ? lastOrderScreenInfo : confirmationScreenInfo;
        question.Show(skip, {}, {Tokens::Amount(client->SkipOrderPrice())});
    };
    skipButton->Show(PriceInfo(SingleCurrencyInstance(Currency::Gems, chain.SkipOrderPrice()), ask, PaidByController));
    // Beside the other button there is room for the price alone.
    skipButton->button->label->Owner().SetActive(!isReached);
}

void MergeTwoClientOrderPanel::Describe(Fields& fields) {
    FIELDS(clientIcon, goals, reward, puzzleItem, claimButton, skipButton, skinSwitcher, confirmationScreenInfo,
           lastOrderScreenInfo);
}

// ---- buildings ----

void MergeTwoConstructionOrderPanel::OnShow(const ConstructionOrderModel& order) {
    facilityIcon.LoadImmediate(order.FacilityIcon());
    goalItem->Show(order.goal);
    skinSwitcher->ActivateSkin(order.goal.IsReached() ? 0 : 1);
    // The element counts the panels that want it. The subscription takes this one off again when
    // the showing ends, so the count stays balanced however often the panel is reused.
    ++order.goal.element->goalTargetCount;
    showing.Add(Subscription([element = order.goal.element] {
        if (element) --element->goalTargetCount;
    }));
    // The order is copied into the callback because Refresh builds its list of construction orders
    // in a local variable, which is gone by the time of a tap.
    redirectButton->Clicks().Subscribe(showing, [order] {
        const std::string module = order.module ? order.module->ModuleInvariant() : "";
        PointAt(QuestContext::MergeTwoRequirement);
        order.Redirect();
        Message::Publish(MergerExitAnalyticMessage(module));
    });
}

void MergeTwoConstructionOrderPanel::Describe(Fields& fields) {
    FIELDS(facilityIcon, redirectButton, goalItem, skinSwitcher);
}

// ---- all ----

void MergeTwoOrdersSection::OnShow(MergeTwoService& shown) {
    service = &shown;
    // The callbacks that clear isWaiting and isClaimed are bound to showing and are lost if the
    // section hides first. A leftover isWaiting would block every later RefreshSoon, and a
    // leftover isClaimed would keep its panel from being refreshed.
    isWaiting = false;
    for (MergeTwoClientOrderPanel* panel : clientOrdersLayout->Panels()) panel->isClaimed = false;
    Message::Receive<MergeTwoElementRemovedMessage>().Subscribe(showing, [this] { RefreshSoon(); });
    Message::Receive<MergeTwoElementAddedMessage>().Subscribe(showing,
                                                              [this](const MergeTwoElementAddedMessage& added) {
                                                                  if (added.element->IsGoalTarget()) orderSound.Play();
                                                                  RefreshSoon();
                                                              });
    for (const auto& chain : shown.ClientOrders()->Chains())
        Merge(chain->OrderActivated(), chain->OrderCompleted()).Subscribe(showing, [this] { RefreshSoon(); });
    Refresh();
}

void MergeTwoOrdersSection::RefreshSoon() {
    // Three messages in one frame lead to a single Refresh: the first sets the flag, the others
    // return here.
    if (std::exchange(isWaiting, true)) return;
    Frame::Get().Next(showing, [this] {
        isWaiting = false;
        Refresh();
    });
}

void MergeTwoOrdersSection::Refresh() {
    ClientOrdersModel& orders = *service->ClientOrders();
    orders.UpdateProductionGoals();
    auto constructions = orders.ConstructionOrders();
    // Orders that can be met come first, and within both groups the sequence stays: if only the
    // second and fourth of four are reached, the result is 2, 4, 1, 3.
    std::ranges::stable_partition(constructions,
                                  [](const ConstructionOrderModel& order) { return order.goal.IsReached(); });
    constructionOrdersLayout->ShowAll(constructions);
    RefreshClients();
}

void MergeTwoOrdersSection::RefreshClients() {
    std::vector<std::shared_ptr<OrdersChainModel>> clients;
    std::ranges::copy_if(service->ClientOrders()->Chains(), std::back_inserter(clients),
                         [](const auto& chain) { return chain->IsActive(); });
    // An active chain must have a current order, as it is used here without a check.
    std::ranges::stable_partition(clients, [](const auto& chain) { return chain->CurrentOrder()->IsReached(); });
    const auto panels = clientOrdersLayout->Panels();
    if (std::ranges::none_of(panels, &MergeTwoClientOrderPanel::isClaimed)) {
        clientOrdersLayout->ShowAll(clients);
        return nobodyText->Owner().SetActive(!ClientOrdersModel::AreClientsThere());
    }
    // While one goes, all others stay where they are, and can be served.
    std::vector<MergeTwoClientOrderPanel*> free;
    for (MergeTwoClientOrderPanel* panel : panels) {
        if (panel->isClaimed) continue;
        // A panel keeps the client it already shows. Erasing him leaves in the list only those who
        // still need a place.
        const auto same = std::ranges::find(clients, panel->Context().GetShared<OrdersChainModel>());
        if (same == clients.end()) {
            free.push_back(panel);
            continue;
        }
        panel->Show(*same);
        clients.erase(same);
    }
    // The remaining clients fill the free panels in turn. With two free panels and one client, the
    // second panel is scaled to nothing; with more clients than panels, the rest wait for a
    // refresh after the farewell.
    for (size_t i = 0; i < free.size(); ++i) {
        if (i < clients.size()) free[i]->Show(clients[i]);
        else free[i]->Owner().SetLocalScale({0, 0, 1});
    }
}

void MergeTwoOrdersSection::OnMessage(const MergeTwoClientOrderPanel::Claim& claim) {
    MergeTwoClientOrderPanel& panel = *claim.panel;
    if (panel.isClaimed) return;
    auto client = panel.Context().GetShared<OrdersChainModel>();
    std::vector<SceneObject*> goals;
    for (GoalItemPanel* goal : panel.goals->Panels()) goals.push_back(&goal->Owner());
    // Set before the order is completed, so that whatever this sets off already finds the panel
    // taken. If completing fails, the flag is withdrawn and the panels are refreshed.
    panel.isClaimed = true;
    if (!service->Board().CompleteOrder(*client, &panel.reward->Owner(), goals)) {
        panel.isClaimed = false;
        return Refresh();
    }
    claimSound.Play();
    panel.claimButton->Owner().SetActive(false);
    panel.skipButton->Hide();
    // The shrinking ends just as the wait below does: with a claimTime of 0.7 it starts after 0.5
    // seconds and takes 0.2. A claimTime under 0.2 would make the delay negative.
    Tween going = ScaleTo(&panel.Owner(), 0.85f, 0.2f).SetEase(Ease::InBack).SetDelay(claimTime - 0.2f);
    going.Play(showing);
    Frame::Get().After(
        showing, claimTime,
        [this, going, gone = Handle<MergeTwoClientOrderPanel>(&panel)]() mutable {
            going.Kill();  // the next order takes its place, in full size
            // Only this panel is released. If another was claimed 0.3 seconds later, the Refresh
            // here still works around that one, and the full list is laid out anew when its own
            // wait ends.
            if (gone) gone->isClaimed = false;
            Refresh();
        },
        TimeKind::Unscaled);
}

void MergeTwoOrdersSection::Describe(Fields& fields) {
    FIELDS(constructionOrdersLayout, clientOrdersLayout, nobodyText, orderSound, claimSound, claimTime);
}

}  // namespace dawn
