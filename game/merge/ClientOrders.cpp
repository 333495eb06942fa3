/*
 * Runs the orders of the merge board. ClientOrdersModel makes a chain for each client, restores
 * those that the status names as active, and fills free places by priority. A chain finds its
 * present order through the progress in the status; completing it pays, moves the progress on and
 * emits an event, upon which the model invites a client. Active orders also count their goals on
 * the elements of the level, so activation and deactivation must stay in balance. Needs of the
 * city's modules are gathered apart from that, afresh on each update.
 */
#include "game/merge/ClientOrders.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/Screens.h"
#include "game/merge/MergeRewards.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/Places.h"
#include "game/narrative/NarrativeModule.h"

namespace dawn {

void OrderBlocker::Describe(Fields& fields) { FIELDS(chain, index); }
void OrderConfig::Describe(Fields& fields) {
    FIELD(goals, AtLeast(1));
    FIELDS(reward, blocker);
    FIELD(weight, AtLeast(0));
    FIELDS(clientIcon);
}
void ClientOrdersConfig::Describe(Fields& fields) {
    FIELDS(uid, icon, priority, skipPrice, finite, isRandom, blocker);
    FIELD(orders, AtLeast(1));
}

bool ClientOrdersStatus::IsOrderCompleted(const OrderBlocker& blocker) const {
    const int32_t* progress = clientProgress.Find(static_cast<int32_t>(blocker.chain));
    // Progress is the index of the order the client is at, so index 2 is met once he has come to
    // his third order. A client without an entry holds the order back, even for index 0.
    return progress && *progress >= blocker.index;
}

// ---- one order ----

OrderModel::OrderModel(const OrderConfig& config, const LevelModel& level) : config(config) {
    for (const ElementInfoConfig& goal : config.goals) {
        ElementModel* element = level.GetElementModel(goal);
        // Equal goals get rising counts: for A, A, B they are 1, 2, 1. The second A is reached
        // only with two of them on the board, while the first can already show as reached with
        // one.
        const auto before =
            std::ranges::count(goals, element, [](const OrderGoalModel& one) { return one.element.Get(); });
        goals.push_back({element, static_cast<int>(before) + 1});
    }
}

std::shared_ptr<IRewardInfo> OrderModel::RewardInfo() const {
    std::shared_ptr<IRewardInfo> info = config.reward.AsRewardInfo();
    if (auto* thing = As<MergeTwoRewardInfo>(info.get())) thing->virodaDesc = false;
    return info;
}

void OrderModel::SetActive(bool value) {
    // A repeated call changes nothing; otherwise `goalTargetCount` would be raised twice and
    // lowered once.
    if (std::exchange(active, value) == value) return;
    for (const OrderGoalModel& goal : goals) {
        if (goal.element) goal.element->goalTargetCount += value ? 1 : -1;
    }
}

void OrderModel::GrantReward(SceneObject* sender) const {
    const auto reward = config.reward.CreateReward();
    reward->Claim();
    reward->OnAfterClaimed(sender);
}

// ---- one client ----

OrdersChainModel::OrdersChainModel(const ClientOrdersConfig& config, ClientOrdersStatus& status, LevelModel& level)
    : config(config), status(status), level(level) {
    for (const OrderConfig& order : config.orders) orders.push_back(std::make_unique<OrderModel>(order, level));
}

const SpriteSource& OrdersChainModel::ClientIcon() const {
    const OrderModel* order = CurrentOrder();
    return order && !order->Config().clientIcon.IsEmpty() ? order->Config().clientIcon : config.icon;
}

OrderModel* OrdersChainModel::CurrentOrder() const {
    const int index = status.GetChainProgress(config.uid);
    // An index outside the list means that the client has got everything. A finite client ends
    // that way, and a saved index may also be too high for the present content.
    return index >= 0 && index < static_cast<int>(orders.size()) ? orders[static_cast<size_t>(index)].get() : nullptr;
}

bool OrdersChainModel::IsAvailable() const {
    const OrderModel* order = CurrentOrder();
    if (!order) return false;
    // A client who draws by chance is held back as a whole, for his index says nothing of how far
    // he is. Others are held back order by order.
    const auto& blocker = config.isRandom ? config.blocker : order->Config().blocker;
    return !blocker || status.IsOrderCompleted(*blocker);
}

void OrdersChainModel::ActivateCurrentOrder() {
    OrderModel* order = CurrentOrder();
    if (!order) return;
    order->SetActive(true);
    // A client restored from the status is in the list already and must not take a second place.
    if (std::ranges::find(status.activeClients, config.uid) == status.activeClients.end())
        status.activeClients.push_back(config.uid);
    orderActivated.Emit();
}

void OrdersChainModel::Deactivate() {
    // Works on the order that the progress points to, so it must run before the progress changes.
    // Afterwards it would find another order and leave the old one's goals counted.
    OrderModel* order = CurrentOrder();
    if (!order) return;
    order->SetActive(false);
    std::erase(status.activeClients, config.uid);
}

bool OrdersChainModel::TryCompleteCurrentOrder(SceneObject* sender) {
    const OrderModel* order = CurrentOrder();
    if (!order || !order->IsActive() || !order->IsReached()) return false;
    order->GrantReward(sender);
    Deactivate();
    status.SetChainProgress(config.uid, GetNextOrderIndex());
    // Emitted last: whoever listens finds the place free and the progress at the next order, and
    // may activate this very chain again.
    orderCompleted.Emit();
    return true;
}

bool OrdersChainModel::IsLastOrder() const {
    const int next = status.GetChainProgress(config.uid) + 1;
    // With three orders, the one at index 2 is the last, as the next index, 3, lies past the end.
    return config.finite && !config.isRandom && next >= static_cast<int>(orders.size());
}

bool OrdersChainModel::TrySkipCurrentOrder() {
    if (Completed() || !CanSkipOrder()) return false;
    // Paid before anything changes, so a player who can't pay keeps the order as it was.
    if (!SingleCurrencyInstance(Currency::Gems, SkipOrderPrice()).TrySpend(CurrencySpendContext::Ignore()))
        return false;
    Deactivate();
    status.SetChainProgress(config.uid, GetNextOrderIndex());
    // The client keeps his place with his next order, and `orderCompleted` isn't emitted, so no
    // one else is invited here.
    ActivateCurrentOrder();
    return true;
}

int OrdersChainModel::GetNextOrderIndex() const {
    const int current = status.GetChainProgress(config.uid), count = static_cast<int>(orders.size());
    // Of three orders, a finite client goes 0, 1, 2, 3, where 3 stands for having got everything;
    // others go back from 2 to 0.
    if (!config.isRandom) return current + 1 < count || config.finite ? current + 1 : 0;
    std::vector<float> weights;
    // The present order weighs nothing, so that it isn't drawn twice running. If the draw gives no
    // index, the next in turn is taken, which for a single order is the same one again.
    for (size_t i = 0; i < orders.size(); ++i) weights.push_back(static_cast<int>(i) == current ? 0 : WeightOf(i));
    const int next = RandomIndexByWeight(weights);
    return next >= 0 ? next : (current + 1) % count;
}

// What the player has already, or could soon have, is asked for more often.
float OrdersChainModel::WeightOf(size_t order) const {
    const auto& goals = orders[order]->Goals();
    // Starts at 1 so that an order of which the player has nothing can still be drawn.
    int owned = 1;
    for (const OrderGoalModel& goal : goals) {
        for (int grade = goal.element->Grade(); grade >= 0; --grade) {
            const ElementModel& lower = *goal.element->Group().Elements()[static_cast<size_t>(grade)];
            // Higher grades count for more. With one thing each of grades 0, 1 and 2, a goal of
            // grade 2 gives 1 + 3 + 2 + 1 = 7, which is then multiplied by the order's weight and
            // divided by the number of goals.
            owned += (lower.CountAvailable() + level.Storage().CountOf(lower)) * (grade + 1);
        }
    }
    return static_cast<float>(owned * orders[order]->Config().weight) / static_cast<float>(goals.size());
}

// ---- all of them ----

bool ClientOrdersModel::AreClientsThere() {
    const ICenter* center = ICenter::Current();
    const ModuleController* generator = center ? center->FindModule(Places::Module_Main) : nullptr;
    return !center || center->EventId() || center->Farthest().Index() > 0 || !generator || generator->Level() > 1;
}

ClientOrdersModel::ClientOrdersModel(const LevelConfig& config, LevelModel& level, ClientOrdersStatus& status)
    : config(config), status(status) {
    for (const auto& client : config.clients)
        chains.push_back(std::make_shared<OrdersChainModel>(*client, status, level));
    // When this is false there is a city with that module, as AreClientsThere has checked both;
    // the other branch relies on it.
    if (AreClientsThere()) Activate();
    else
        ICenter::Current()
            ->FindModule(Places::Module_Main)
            ->Level()
            .Changes()
            .Where([](int grown) { return grown > 1; })
            .First()
            .Subscribe(life, [this] { Activate(); });
}

// Each city chooses anew who is there.
ClientOrdersModel::~ClientOrdersModel() {
    life.Renew();
    // Takes the goals off the elements and the clients out of the status, both of which are only
    // referred to here.
    for (const auto& chain : chains) chain->Deactivate();
}

std::vector<OrdersChainModel*> ClientOrdersModel::GetAvailableChains() const {
    std::vector<OrdersChainModel*> available;
    for (const auto& chain : chains) {
        if (chain->IsAvailable() && !chain->IsActive()) available.push_back(chain.get());
    }
    // Highest priority first; clients of equal priority keep the order of the config.
    std::ranges::stable_sort(available, std::greater(), &OrdersChainModel::Priority);
    return available;
}

void ClientOrdersModel::Activate() {
    // If more are listed than there are places, none is kept and the places are filled anew.
    if (status.activeClients.size() > static_cast<size_t>(config.maxOrders)) status.activeClients.clear();
    // Goes through a copy, because the loop erases clients from the list who are unknown or have
    // got everything.
    for (const ClientUid client : std::vector(status.activeClients)) {
        const auto found = std::ranges::find(chains, client, [](const auto& chain) { return chain->Uid(); });
        if (found != chains.end() && !(*found)->Completed()) (*found)->ActivateCurrentOrder();
        else std::erase(status.activeClients, client);
    }
    const auto invite = [this] {
        const auto waiting = GetAvailableChains();
        if (waiting.empty() || status.activeClients.size() >= static_cast<size_t>(config.maxOrders)) return false;
        waiting.front()->ActivateCurrentOrder();
        return true;
    };
    // Comes to an end because each success makes one more chain active, which takes it out of the
    // waiting ones and fills a place.
    while (invite()) {}
    // Who goes is followed by one, however many places are free.
    for (const auto& chain : chains) chain->OrderCompleted().Subscribe(life, [invite] { invite(); });
}

std::vector<ElementModel*> ClientOrdersModel::GetGoalElements() {
    std::vector<ElementModel*> goals;
    for (const auto& chain : chains) {
        if (!chain->IsActive()) continue;
        for (const OrderGoalModel& goal : chain->CurrentOrder()->Goals()) goals.push_back(goal.element.Get());
    }
    // Refreshes the list first, so pointers into ConstructionOrders from before this call no
    // longer hold.
    UpdateProductionGoals();
    for (const ConstructionOrderModel& order : constructionOrders) goals.push_back(order.goal.element.Get());
    return goals;
}

void ClientOrdersModel::UpdateProductionGoals() {
    constructionOrders.clear();
    const ICenter* center = ICenter::Current();
    if (!center) return;
    for (ModuleController* module : center->Modules()) {
        if (!module->CanBeUpgraded() || (!module->IsBuilt() && !module->VisibleForConstruction())) continue;
        if (module->IsMaxLevel() || module->IsConstructing() || !module->NextLevel().requiredItem) continue;
        // Only a price that is a thing of the board, with a model there, becomes a goal. Other
        // kinds of requirement are passed over.
        const auto price = module->NextLevel().requiredItem->AsPrice();
        const auto* thing = As<const MergeTwoCurrencyInstance>(price.get());
        if (!thing || !thing->Model()) continue;
        const auto* narrative = As<const NarrativeModuleController>(module);
        // A narrative module asks for nothing here if it has the thing already or still has a
        // construction requirement.
        if (narrative && (narrative->HasResource(*price) || narrative->HasConstructionRequirement())) continue;
        constructionOrders.push_back({module, {thing->Model(), 1}});
    }
}

void ConstructionOrderModel::Redirect() const {
    // Captures the module's handle and not `this`, since the list that holds this order may be
    // rebuilt before the callback runs. The upgrade opens only if the module doesn't take the tap
    // itself.
    GoThere([module = module] {
        if (module && !module->TakeTap()) OpenModuleUpgrade(*module);
    });
}

}  // namespace dawn
