#pragma once

#include "framework/assets/GameObjectSource.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/presentation/Effects.h"
#include "game/city/CenterOfflineController.h"
#include "game/events/EventCurves.h"
#include "game/events/EventScreenIds.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/OtherModules.h"

// Where an event's city sells what it makes: trucks queue at the gates, load and drive off, and each load is paid for.
namespace dawn {

struct GateSettings {
    Currency type = Currency::CenterResource1;
    LocalizableText name;
    float basePrice = 1;  // for one piece
    BigNumber unlockCost;
    SelectableProgressiveValue cost, size;  // by the gate's level: the next one's price, and what a truck holds
    void Describe(Fields& fields);
};
struct StorehouseSettings : SettingsComponent {
    SpriteSource truckPicture;
    int initialTrucks = 1, maxTrucks = 10;
    Currency costCurrency = Currency::EventCash, producedCurrency = Currency::EventCash;
    CommonProgressiveValue truckCost;  // of the first, the second and so on
    std::vector<GateSettings> gates;
    void Describe(Fields& fields) override;
};
struct GateStatus {
    Property<bool> active{true};
    Property<int> level;  // 0: locked
    void Save(SaveStream& s) { s(active, level); }
};
struct StorehouseStatus : Component {
    Property<int> trucks;
    std::vector<std::shared_ptr<GateStatus>> gates;
    std::shared_ptr<GateStatus> GetGate(size_t index);
    void Save(SaveStream& s) override;
};

class StorehouseGate : public Object {
public:
    StorehouseGate(const StorehouseSettings& house, const GateSettings& settings, std::shared_ptr<GateStatus> status)
        : house(house), settings(settings), status(std::move(status)) {}

    const Property<int>& Level() const { return status->level; }
    const Property<bool>& Active() const { return status->active; }
    void SetActive(bool active) { status->active = active; }
    bool IsOpen() const { return Level() > 0 && Active(); }
    Currency Resource() const { return settings.type; }
    std::string Name() const { return settings.name.Localize(); }
    Currency ProducedCurrency() const { return house.producedCurrency; }

    BigNumber Size() const { return SizeAt(Level()); }
    BigNumber DeltaSize() const { return SizeAt(Level() + 1) - Size(); }
    float Price() const;
    SingleCurrencyInstance Cost() const;
    void Upgrade() { status->level = Level() + 1; }
    // How many trucks the goods at this gate would fill.
    int Boxes() const;
    // Sells one truckload, or what there is. Gives what was sold, and what came in.
    std::pair<BigNumber, BigNumber> SellResource();

private:
    BigNumber SizeAt(int level) const;
    const StorehouseSettings& house;
    const GateSettings& settings;
    const std::shared_ptr<GateStatus> status;
};

class StorehouseModuleController : public GenericModuleController, public ICityMarket, public IOwnModuleScreen {
public:
    static constexpr float TruckSellInterval = 30;  // seconds for one truckload, as estimates count it
    static StorehouseModuleController* Current();   // none in a city without one

    const Property<int>& Trucks() const { return storehouse->trucks; }
    int MaxTrucks() const { return house->maxTrucks; }
    SpriteSource TruckPicture() const { return house->truckPicture; }
    Currency ProducedCurrency() const { return house->producedCurrency; }
    SingleCurrencyInstance TruckCost() const;
    void BuyTruck();
    const std::vector<std::shared_ptr<StorehouseGate>>& Gates() const { return gates; }

    // Sells what is made in a second, as far as the gates let it through.
    void Sell(OrderedMap<Currency, BigNumber>& perSecond, float factor) const override;
    // What the open gates earn in a second.
    BigNumber Income() const;
    UiElementType BuiltScreen() const override { return Screens::Storehouse; }

    void SetEntity(Entity& e) override;

protected:
    void PrimeInitialization() override;
    const CanvasEffectInfo* ModuleInfoEffect() const override { return nullptr; }

private:
    const StorehouseSettings* house = nullptr;
    StorehouseStatus* storehouse = nullptr;
    std::vector<std::shared_ptr<StorehouseGate>> gates;
};

// A truck is on its way to a gate.
struct TruckUsedMessage {};

// The place of the event's game of chance, such as a barn or a cellar. A tap opens the game.
class GamblingModuleController : public GenericModuleController, public IOwnModuleScreen {
public:
    UiElementType BuiltScreen() const override;

protected:
    const CanvasEffectInfo* ModuleInfoEffect() const override;
};

// The sign over a place of chance, with what the game is played with.
class GamblingModuleInfoEffectHandler : public VisualEffectHandler {
public:
    SpriteLoader icon;
    void OnPlay(const IContext&) override { icon.LoadImmediate(Icon(Currency::EventChipResource)); }
    void OnRelease() override { icon.Purge(); }
    void Describe(Fields& fields) override { FIELDS(icon); }
};

// In the scene, on the storehouse: its trucks and gates. Places are those of the ground around it.
class StorehouseTrucksBehaviour : public Behaviour {
public:
    GameObjectSource truckTemplate;
    std::vector<Vector2> way, wayOut;  // to the gates; and from them out of the city
    std::vector<Vector2> gatePlaces;
    float truckSpawnCooldown = 1, loadTime = 3, speed = 14, distance = 8;  // seconds, and metres
    Handle<Sprite> lockedSign, closedSign;  // at gates that are not there yet, and that are shut
    float guidedSpeed = 40;                 // while somebody explains the place
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    struct GateInScene {
        std::shared_ptr<StorehouseGate> gate;
        Handle<SceneObject> place;
        std::vector<Handle<SceneObject>> boxes;
        Handle<SceneObject> lockedSign, closedSign;
        bool isOccupied = false;
        CanvasEffectInstance loading, stock;
    };
    void Start();
    void BuildGate(size_t index);
    void ShowStock(GateInScene& gate) const;
    void SpawnTruck();
    void MoveQueue();
    void SendNextTruck();
    void Send(SceneObject& truck, GateInScene& gate);
    void Load(Handle<SceneObject> truck, GateInScene& gate);
    void Drive(SceneObject& truck, const std::vector<Vector3>& points, const Callback<void()>& arrived);
    Vector3 On(Vector2 place) const;
    Vector3 QueuePlace(size_t position) const;

    std::vector<std::unique_ptr<GateInScene>> gates;
    std::vector<Handle<SceneObject>> queue;  // the first one is at the entrance
    int trucksAvailableToSpawn = 0;
    bool truckReady = false;
    Lifetime running;
};

}  // namespace dawn
