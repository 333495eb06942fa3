#pragma once

#include <set>

#include "game/merge/LevelModel.h"
#include "game/modules/Module.h"

// Who wants what from the board. Clients order one thing after the other and pay for it; modules of the city need some
// things to be built.
namespace dawn {

// Saves hold these numbers.
#define CLIENTS(X) X(Ivy, 0) X(Maxine, 1) X(OldPete, 2) X(Winston, 3) X(Sheikh, 4) X(Pirate, 5)
NAMED_ENUM(ClientUid, int32_t, CLIENTS)
void HasUnnamedValues(ClientUid);  // content may have more of them, or have had

// Holds an order back until that client has come so far.
struct OrderBlocker {
    ClientUid chain = ClientUid::Ivy;
    int index = 0;
    void Describe(Fields& fields);
};

struct OrderConfig {
    std::vector<ElementInfoConfig> goals;  // a thing that is named twice is wanted twice
    RewardInfo reward;
    std::optional<OrderBlocker> blocker;
    int weight = 1;           // how often a random order is drawn
    SpriteSource clientIcon;  // only where it isn't the usual one
    void Describe(Fields& fields);
};

// One client with all that he will order: in that order, or by chance.
class ClientOrdersConfig : public Asset {
public:
    ClientUid uid = ClientUid::Ivy;
    SpriteSource icon;
    int priority = 0;
    std::optional<BigNumber> skipPrice;   // in gems, for players who would rather have his next wish
    bool finite = false;                  // he goes when he has got everything
    bool isRandom = false;                // he draws his orders, rather those for what the player has much of
    std::optional<OrderBlocker> blocker;  // holds back a client who draws his orders
    std::vector<OrderConfig> orders;

    void Describe(Fields& fields) override;
};

// How far the clients are. The game's status keeps it.
struct ClientOrdersStatus {
    OrderedMap<int32_t, int32_t> clientProgress;
    std::vector<ClientUid> activeClients;

    int GetChainProgress(ClientUid client) const { return clientProgress.GetOr(static_cast<int32_t>(client), 0); }
    void SetChainProgress(ClientUid client, int index) { clientProgress.Set(static_cast<int32_t>(client), index); }
    bool IsOrderCompleted(const OrderBlocker& blocker) const;
};

struct OrderGoalModel {
    Handle<ElementModel> element;
    int minCount = 1;
    bool IsReached() const { return element && element->CountAvailable() >= minCount; }
};

class OrderModel {
public:
    OrderModel(const OrderConfig& config, const LevelModel& level);

    const OrderConfig& Config() const { return config; }
    const std::vector<OrderGoalModel>& Goals() const { return goals; }
    // Makes the reward anew each time: amounts follow the player's language, and some his income.
    std::shared_ptr<IRewardInfo> RewardInfo() const;
    // Whether everything that is asked for lies on the board.
    bool IsReached() const { return std::ranges::all_of(goals, &OrderGoalModel::IsReached); }
    bool IsActive() const { return active; }
    void SetActive(bool value);
    void GrantReward(SceneObject* sender) const;

private:
    const OrderConfig& config;
    std::vector<OrderGoalModel> goals;
    bool active = false;
};

class OrdersChainModel : public Mortal {
public:
    OrdersChainModel(const ClientOrdersConfig& config, ClientOrdersStatus& status, LevelModel& level);

    ClientUid Uid() const { return config.uid; }
    int Priority() const { return config.priority; }
    const SpriteSource& ClientIcon() const;

    OrderModel* CurrentOrder() const;  // none when he has got everything
    bool Completed() const { return !CurrentOrder(); }
    bool IsAvailable() const;
    bool IsActive() const { return CurrentOrder() && CurrentOrder()->IsActive(); }
    Stream<Unit> OrderCompleted() const { return orderCompleted.Stream(); }
    Stream<Unit> OrderActivated() const { return orderActivated.Stream(); }

    void ActivateCurrentOrder();
    void Deactivate();
    // Pays the player, but only when all of it lies on the board. The caller takes the things away.
    bool TryCompleteCurrentOrder(SceneObject* sender);

    // Whether he goes for good after that.
    bool IsLastOrder() const;
    bool CanSkipOrder() const { return config.skipPrice.has_value(); }
    BigNumber SkipOrderPrice() const { return config.skipPrice.value_or(0); }
    // Takes the price for it, and goes on to the client's next wish. After the last one his place stays empty until the
    // next city is loaded.
    bool TrySkipCurrentOrder();

private:
    int GetNextOrderIndex() const;
    float WeightOf(size_t order) const;

    const ClientOrdersConfig& config;
    ClientOrdersStatus& status;
    LevelModel& level;
    std::vector<std::unique_ptr<OrderModel>> orders;
    Subject<Unit> orderCompleted, orderActivated;
};

// A module whose next level needs something of the board.
struct ConstructionOrderModel {
    Handle<ModuleController> module;
    OrderGoalModel goal;

    SpriteSource FacilityIcon() const { return module->GetPreviewPicture(module->Level()); }
    // Leads the player to that module.
    void Redirect() const;
};

class ClientOrdersModel {
public:
    ClientOrdersModel(const LevelConfig& config, LevelModel& level, ClientOrdersStatus& status);
    ~ClientOrdersModel();

    const std::vector<std::shared_ptr<OrdersChainModel>>& Chains() const { return chains; }
    const std::vector<ConstructionOrderModel>& ConstructionOrders() const { return constructionOrders; }
    void UpdateProductionGoals();
    // What orders ask for now, each thing as often as it is wanted.
    std::vector<ElementModel*> GetGoalElements();
    // In the first city, clients only come once the generator has grown.
    static bool AreClientsThere();

private:
    std::vector<OrdersChainModel*> GetAvailableChains() const;
    void Activate();

    const LevelConfig& config;
    ClientOrdersStatus& status;
    std::vector<std::shared_ptr<OrdersChainModel>> chains;
    std::vector<ConstructionOrderModel> constructionOrders;
    Lifetime life;
};

}  // namespace dawn
