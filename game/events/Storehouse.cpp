/*
 * Sells the goods of an event's city by the truckload and shows it in the scene. A gate joins its
 * settings with its saved status and works out size, price and sale; the module controller builds
 * the gates and estimates what they earn in a second. The trucks behaviour takes a truck from the
 * spawn point through the queue to a gate, then out of the city and back into the count of free
 * trucks. The real sale happens when loading ends, so it follows the trucks, while the estimates
 * use a fixed interval.
 */
#include "game/events/Storehouse.h"

#include "engine/frame/Frame.h"
#include "engine/models/SolidModel.h"
#include "framework/core/Context.h"
#include "framework/movement/Paths.h"
#include "framework/scenarios/Tutorial.h"
#include "game/effects/EffectsDatabase.h"
#include "game/effects/ResourceEffects.h"
#include "game/events/BaseEventController.h"
#include "game/events/ChipGames.h"
#include "game/events/EventSkills.h"
#include "game/events/EventStore.h"
#include "game/modules/Places.h"

namespace dawn {

// ---- gates ----

std::shared_ptr<GateStatus> StorehouseStatus::GetGate(size_t index) {
    while (gates.size() <= index) gates.push_back(std::make_shared<GateStatus>());
    // Asking for index 2 of an empty list makes three statuses. They are shared pointers, so a
    // gate keeps its own status when the list grows later.
    return gates[index];
}

void StorehouseStatus::Save(SaveStream& s) {
    s(trucks);
    s.List(gates, [&s](std::shared_ptr<GateStatus>& gate) {
        // An empty entry gets a fresh status first, because the next line dereferences it.
        if (!gate) gate = std::make_shared<GateStatus>();
        s(*gate);
    });
}

// The skill multiplier counts as 1 while no skill controller is registered, so the size from the
// settings stands alone.
BigNumber StorehouseGate::SizeAt(int level) const {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    return settings.size.Get(level) * (skills ? skills->StorehouseTruckCapacityMultiplier() : 1);
}

// Multipliers are looked up at each call, so a skill or a store purchase counts from the next sale
// on. A base price of 2 with 1.5 from the store and 2 from skills gives 6.
float StorehouseGate::Price() const {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    const auto* store = ServicesRegistry::Get<IEventStoreController>();
    return settings.basePrice * (store ? store->PriceMultiplier() : 1) *
           (skills ? skills->StorehouseResourcePriceMultiplier(Resource()) : 1);
}

SingleCurrencyInstance StorehouseGate::Cost() const {
    // Level 0 means the gate has yet to be unlocked, which has a price of its own. After that the
    // curve is asked with the present level: at level 3, Get(3) is the price of going to 4.
    const SingleCurrencyInstance cost(house.costCurrency,
                                      Level() == 0 ? settings.unlockCost : settings.cost.Get(Level()));
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    return modifier ? modifier->ModifyModuleCost(cost) : cost;
}

int StorehouseGate::Boxes() const {
    const BigNumber size = Size();
    // Part of a load counts as a whole box: 250 pieces at 100 a truck give 2.5, so 3. The cap of
    // 100 comes before the conversion to int, which a huge stock would otherwise overflow. A size
    // of 0 is ruled out before the division.
    return size > 0 && Data(Resource())
               ? CeilToInt(std::min((Data(Resource())->Amount().Get() / size).AsFloat(), 100.0f))
               : 0;
}

std::pair<BigNumber, BigNumber> StorehouseGate::SellResource() {
    ICurrencyData *store = Data(Resource()), *till = Data(ProducedCurrency());
    // Both currencies are checked before anything is spent, so goods are not taken when there is
    // nowhere to put the money.
    if (!store || !till) return {};  // the player has just left the event's city
    // A truck that holds 100 takes 40 if 40 is all there is.
    const BigNumber amount = std::min(Size(), store->Amount().Get());
    store->Spend(amount, CurrencySpendContext::Ignore());
    const BigNumber income = amount * Price();
    till->Add(income, CurrencyAddContext::Production());
    return {amount, income};
}

// ---- the module ----

StorehouseModuleController* StorehouseModuleController::Current() {
    return ICenter::Current()
               ? As<StorehouseModuleController>(ICenter::Current()->FindModule(Places::Module_Storehouse))
               : nullptr;
}

void StorehouseModuleController::SetEntity(Entity& e) {
    GenericModuleController::SetEntity(e);
    house = &e.Settings<StorehouseSettings>();
    storehouse = &e.GetOrAddComponent<StorehouseStatus>();
    // Raises a saved count that is below the initial one, as for a new city, and leaves a higher
    // one alone.
    if (Trucks() < house->initialTrucks) storehouse->trucks = house->initialTrucks;
    // Settings and saved status are matched by position alone. Changing the order of gates in the
    // settings would give one gate the level of another.
    for (size_t i = 0; i < house->gates.size(); ++i)
        gates.push_back(std::make_shared<StorehouseGate>(*house, house->gates[i], storehouse->GetGate(i)));
}

void StorehouseModuleController::PrimeInitialization() {
    GenericModuleController::PrimeInitialization();
    // From here on, others can reach Sell through the market service, until this module is
    // disabled.
    ServicesRegistry::Register<ICityMarket>(UntilDisabled(), *this);
}

SingleCurrencyInstance StorehouseModuleController::TruckCost() const {
    // The curve counts trucks from 1, so an owner of two asks for the price of the third.
    const SingleCurrencyInstance cost(house->costCurrency, house->truckCost.Get(Trucks() + 1));
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    return modifier ? modifier->ModifyModuleCost(cost) : cost;
}

void StorehouseModuleController::BuyTruck() {
    // Takes no payment, and does nothing at the limit. The change of the property is also what
    // tells the scene that one more truck may drive.
    if (Trucks() < MaxTrucks()) storehouse->trucks = Trucks() + 1;
}

// Works on the caller's rates: what a gate sells is taken off, so a second gate for the same goods
// gets the rest. With 10 made in a second and a truck of 120, the gate passes 120 / 30 = 4 and
// leaves 6. The factor scales the money, not the goods taken.
void StorehouseModuleController::Sell(OrderedMap<Currency, BigNumber>& perSecond, float factor) const {
    BigNumber total = 0;
    for (const auto& gate : gates) {
        BigNumber* rate = perSecond.Find(gate->Resource());
        if (!gate->IsOpen() || !rate || *rate <= 0) continue;
        const BigNumber sold = std::min(*rate, gate->Size() / TruckSellInterval);
        *rate -= sold;
        total += sold * gate->Price();
    }
    perSecond.Set(ProducedCurrency(), total * factor);
}

BigNumber StorehouseModuleController::Income() const {
    BigNumber total = 0;
    for (const auto& gate : gates) {
        // The same limit by truckload as in Sell, but it reads the current income and changes
        // nothing. The namespace is spelled out because this method's own name hides the free
        // function.
        if (gate->IsOpen())
            total +=
                std::min(dawn::Income(gate->Resource()).Balance(), gate->Size() / TruckSellInterval) * gate->Price();
    }
    return total;
}

// The screen depends on which game of chance is registered at the moment, and is Unknown while
// there is none.
UiElementType GamblingModuleController::BuiltScreen() const {
    const auto* game = ServicesRegistry::Get<IChipMechanic>();
    return game ? game->Screen() : UiElementType::Unknown;
}
const CanvasEffectInfo* GamblingModuleController::ModuleInfoEffect() const {
    return &EffectsDatabase::Get().gamblingModuleInfo;
}

// ---- trucks ----

namespace {
// Boxes may count far more than this; a gate simply looks full from four on.
constexpr int MostBoxes = 4;
constexpr float Gap = 1.7f;  // between boxes
}  // namespace

void StorehouseTrucksBehaviour::OnWake() {
    // Start needs the storehouse of the current city, so it waits for the message that the city is
    // open.
    Message::Receive<CenterOpenedMessage>().Subscribe(UntilDestroyed(), [this] { Start(); });
}

Vector3 StorehouseTrucksBehaviour::On(Vector2 place) const { return Owner().ToWorld({place.x, 0, place.y}); }

void StorehouseTrucksBehaviour::Start() {
    const auto* storehouse = StorehouseModuleController::Current();
    // The message can come again; gates that are already built mean that everything is running.
    if (!storehouse || !gates.empty()) return;
    // Subscriptions, timers and arrivals below all hang on this lifetime, so they stop together
    // when the storehouse is disabled.
    running.EndWith(UntilDisabled(storehouse->GetEntity()));
    // A gate without a place in the scene is not built, and a place without a gate stays empty.
    for (size_t i = 0; i < std::min(storehouse->Gates().size(), gatePlaces.size()); ++i) BuildGate(i);
    trucksAvailableToSpawn = storehouse->Trucks();
    // Counts one truck for each change, which fits BuyTruck adding them one at a time.
    storehouse->Trucks().Changes().Subscribe(running, [this] { ++trucksAvailableToSpawn; });
    SpawnTruck();
    Frame::Get().Every(running, truckSpawnCooldown, [this] { SpawnTruck(); });
}

void StorehouseTrucksBehaviour::BuildGate(size_t index) {
    auto gate = std::make_unique<GateInScene>();
    // The callbacks below keep this reference. It stays valid when the list of gates grows,
    // because each gate is allocated on its own.
    GateInScene& built = *gate;
    built.gate = StorehouseModuleController::Current()->Gates()[index];
    SceneObject& place = SceneObject::Create("Gate" + std::to_string(index), &Owner());
    place.SetPosition(On(gatePlaces[index]));
    built.place = &place;
    for (int i = 0; i < MostBoxes; ++i) {
        SceneObject& box = SceneObject::Create("Box" + std::to_string(i), &place);
        // Centres the row on the gate: the four boxes stand at -2.55, -0.85, 0.85 and 2.55.
        box.SetLocalPosition({(static_cast<float>(i) - 1.5f) * Gap, 0, 3.4f});
        auto& crates = box.Add<PropModel>();
        crates.shape = PropShape::Crates;
        crates.size = {1.5f, 1.4f, 1.5f};
        built.boxes.push_back(&box);
    }
    const auto addSign = [&place](const char* name, const Handle<Sprite>& picture) {
        SceneObject& sign = SceneObject::Create(name, &place);
        sign.SetLocalPosition({0, 0, 3.4f});
        auto& board = sign.Add<PropModel>();
        board.picture = picture;
        board.size = {1.8f, 2.2f, 1.8f};
        return Handle<SceneObject>(&sign);
    };
    built.lockedSign = addSign("LockedSign", lockedSign);
    built.closedSign = addSign("ClosedSign", closedSign);
    built.loading = CanvasEffectInstance(EffectsDatabase::Get().storehouseInteraction, built.place);
    built.stock = CanvasEffectInstance(EffectsDatabase::Get().storehouseStock, built.place);
    // New goods, an unlocked level or a reopened gate may each be what a waiting truck needs, so
    // every such change also tries to send one.
    const auto update = [this, &built] {
        ShowStock(built);
        SendNextTruck();
    };
    // The gate has to be in the list before the subscriptions, since SendNextTruck searches that
    // list.
    gates.push_back(std::move(gate));
    Data(built.gate->Resource())->Amount().Subscribe(running, update);
    built.gate->Level().Changes().Subscribe(running, update);
    built.gate->Active().Changes().Subscribe(running, update);
}

void StorehouseTrucksBehaviour::ShowStock(GateInScene& gate) const {
    const int boxes = gate.gate->Level() > 0 ? gate.gate->Boxes() : 0;
    for (int i = 0; i < MostBoxes; ++i) gate.boxes[static_cast<size_t>(i)]->SetActive(i < boxes);
    // Both signs stand on the same spot. One needs level 0 and the other a higher level, so they
    // are not shown together.
    gate.lockedSign->SetActive(gate.gate->Level() == 0);
    gate.closedSign->SetActive(gate.gate->Level() > 0 && !gate.gate->Active());
    const Currency resource = gate.gate->Resource();
    if (gate.gate->Level() > 0)
        gate.stock.Show(Context()
                            .Add(ContextProperty::BigNumber, Data(resource)->Amount().Get())
                            .Add(ContextProperty::SpriteSource, Icon(resource)));
}

// Places lie on a straight line from the entrance back towards the point before it. At a distance
// of 8, position 0 is the entrance and position 2 is 16 metres behind it.
Vector3 StorehouseTrucksBehaviour::QueuePlace(size_t position) const {
    const Vector3 entrance = On(way.back()), before = On(way[way.size() - 2]);
    return entrance + (before - entrance).Normalized() * (distance * static_cast<float>(position));
}

void StorehouseTrucksBehaviour::Drive(SceneObject& truck, const std::vector<Vector3>& points,
                                      const Callback<void()>& arrived) {
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    auto& driver = truck.GetOrAdd<BezierPathAgent>();
    // Chosen once for each drive; a tutorial that starts midway changes the speed from the next
    // drive on.
    driver.speed = tutorial && tutorial->IsAnyScenarioActive() ? guidedSpeed : speed;
    // A drive may end after the storehouse was disabled. The token keeps the arrival from running
    // then.
    driver.MoveTillEnd(Path::Through(points), [whileRunning = CancellationToken(running), arrived] {
        if (!whileRunning.IsCancelled()) arrived();
    });
}

void StorehouseTrucksBehaviour::SpawnTruck() {
    if (trucksAvailableToSpawn <= 0 || way.size() < 2) return;
    SceneObject* truck = truckTemplate.GetGameObjectSync(&Owner());
    if (!truck) return;
    // Counted off only once there is a truck, so a failed attempt is tried again at the next tick.
    --trucksAvailableToSpawn;
    std::vector<Vector3> points;
    // The last point of the way is left out, and the truck's place in the queue takes over from
    // it. The size is read before the truck joins, so the first one gets place 0.
    for (size_t i = 0; i + 1 < way.size(); ++i) points.push_back(On(way[i]));
    points.push_back(QueuePlace(queue.size()));
    truck->SetPosition(points.front());
    queue.push_back(truck);
    Drive(*truck, points, [this, truck = Handle(truck)] {
        // Trucks further back also arrive, but only the front one may report ready. The others are
        // called forward by MoveQueue.
        if (queue.empty() || queue.front() != truck) return;
        truckReady = true;
        SendNextTruck();
    });
}

void StorehouseTrucksBehaviour::MoveQueue() {
    for (size_t i = 0; i < queue.size(); ++i) {
        SceneObject* truck = queue[i].Get();
        if (!truck) continue;
        // Everyone moves up one place, and the arrival at place 0 makes the next truck ready.
        Drive(*truck, {truck->Position(), QueuePlace(i)}, [this, i] {
            if (i != 0) return;
            truckReady = true;
            SendNextTruck();
        });
    }
}

// The best goods go first.
void StorehouseTrucksBehaviour::SendNextTruck() {
    if (!truckReady || queue.empty()) return;
    // Goes through the gates from the last to the first, so their order in the settings decides
    // which goods are preferred.
    for (auto gate = gates.rbegin(); gate != gates.rend(); ++gate) {
        if ((*gate)->isOccupied || !(*gate)->gate->IsOpen() || Data((*gate)->gate->Resource())->Amount().Get() <= 0)
            continue;
        const Handle<SceneObject> truck = queue.front();
        queue.erase(queue.begin());
        // Stays false until the next truck has reached the entrance, so one call sends one truck
        // at most. The gate is marked at once, long before the truck gets there, to keep a second
        // from being sent to it.
        truckReady = false;
        (*gate)->isOccupied = true;
        Message::Publish(TruckUsedMessage{});
        if (truck) Send(*truck, **gate);
        return MoveQueue();
    }
}

void StorehouseTrucksBehaviour::Send(SceneObject& truck, GateInScene& gate) {
    Drive(truck, {truck.Position(), gate.place->Position()}, [this, &gate, truck = Handle(&truck)] {
        const double start = Frame::Get().GameTime();
        // The bar asks for its progress whenever it needs it: with a load time of 3, it gets 0.5
        // after 1.5 seconds. The sale hangs on the separate timer below, not on the bar.
        gate.loading.Show(Context().Add(ContextProperty::Progress, ProgressSource([start, time = loadTime] {
                                            return std::min(static_cast<float>(Frame::Get().GameTime() - start) / time,
                                                            1.0f);
                                        })));
        Frame::Get().After(running, loadTime, [this, truck, &gate] { Load(truck, gate); });
    });
}

void StorehouseTrucksBehaviour::Load(Handle<SceneObject> truck, GateInScene& gate) {
    gate.loading.Hide();
    // Must come before SendNextTruck, which passes over occupied gates.
    gate.isOccupied = false;
    // Sells from the stock as it is now, which may differ from what it was when the truck was
    // sent.
    const auto [sold, income] = gate.gate->SellResource();
    const EffectsDatabase& effects = EffectsDatabase::Get();
    const auto amount = [](BigNumber value, Currency currency) {
        return Context().Add(ContextProperty::BigNumber, value).Add(ContextProperty::SpriteSource, Icon(currency));
    };
    effects.resourceSpent.Show(gate.place, amount(sold, gate.gate->Resource()));
    // The income appears a moment after the goods. Place and content are copied, since the locals
    // are gone by then.
    Frame::Get().After(running, 0.3, [place = gate.place, shown = amount(income, gate.gate->ProducedCurrency())] {
        EffectsDatabase::Get().resourceReceived.Show(place, shown);
    });
    SendNextTruck();
    // The sale needs no truck object; the drive away does.
    if (!truck) return;
    std::vector<Vector3> points{truck->Position()};
    for (Vector2 place : wayOut) points.push_back(On(place));
    Drive(*truck, points, [this, truck] {
        if (truck) truckTemplate.Release(truck.Get());
        // The truck is free again, and a later tick of the spawn timer can bring it back.
        ++trucksAvailableToSpawn;
    });
}

// ---- what designers set ----

void GateSettings::Describe(Fields& fields) { FIELDS(type, name, basePrice, unlockCost, cost, size); }
void StorehouseSettings::Describe(Fields& fields) {
    FIELDS(truckPicture, initialTrucks, maxTrucks, costCurrency, producedCurrency, truckCost);
    FIELD(gates, AtLeast(1));
}
void StorehouseTrucksBehaviour::Describe(Fields& fields) {
    FIELDS(truckTemplate);
    // QueuePlace reads the last two points to know which way the queue runs.
    FIELD(way, AtLeast(2));
    FIELD(wayOut, AtLeast(1));
    FIELD(gatePlaces, AtLeast(1));
    FIELDS(truckSpawnCooldown, loadTime, speed, guidedSpeed, lockedSign, closedSign, distance);
}

}  // namespace dawn
