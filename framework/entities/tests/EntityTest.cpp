/*
 * Tests entities from blueprint to save, copy and disabling, mostly with one small canteen
 * blueprint. The fixture registers the test classes, makes two dimensions with `general` as the
 * current one, and gathers logged errors in `errors`. The test classes append a word to `calls` in
 * their callbacks, so a test can compare a whole order of events as one string. Asynchronous work
 * that waits for the next frame goes on only when a test calls frame.Run.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"
#include "engine/text/Format.h"
#include "framework/core/TypeAlias.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/ComponentStructures.h"
#include "framework/entities/Components.h"
#include "framework/entities/EntityReferences.h"
#include "framework/entities/EntityRx.h"
#include "framework/entities/EntityStates.h"
#include "framework/entities/SceneObjectLinks.h"

namespace dawn {

#define PLACES_OF_TESTS(X) X(Module_Food, 11)
MORE_NAMES(RefContext, Places, PLACES_OF_TESTS)
namespace {

// Shared by the test classes and emptied by the fixture's constructor. A test that checks several
// phases clears it between them.
std::string calls;

// A status: it is saved, and each entity made from a blueprint gets its own copy, unlike the
// SettingsComponent below, which the entities share.
struct Dinners : Component, IOnAfterCreatedCallbackReceiver, IOnAfterLoadedCallbackReceiver {
    void Describe(Fields& fields) override { FIELDS(ready); }
    void Save(SaveStream& s) override { s(ready); }
    void OnAfterCreated(Entity&) override { calls += "component-created "; }
    void OnAfterLoaded(Entity&) override { calls += "component-loaded "; }
    int ready = 0;
};
struct DinnerSettings : SettingsComponent {
    void Describe(Fields& fields) override { FIELDS(price); }
    int price = 0;
};
struct Helper : EntityController {
    Task<bool> Initialize(CancellationToken) override {
        calls += "helper-init ";
        // This wait holds up the main controller's initialisation until a frame has run, so tests
        // can look at the state in between. The false returned afterwards does not make the main
        // controller's own result false.
        co_await NextFrame();
        co_return false;
    }
    void OnAfterCreated() override { calls += "helper-created "; }
    void OnAfterLoaded() override { calls += "helper-loaded "; }
    void Disable() override { calls += "helper-off "; }
};
struct Canteen : MainController {
    void PrimeInitialization() override { calls += "prime "; }
    void OnAfterCreated() override { calls += "created "; }
    void OnAfterLoaded() override { calls += "loaded "; }
    void FinishInitialization() override { calls += "finish "; }
    // Tells whether the other controllers were already gone when the main one clears its events.
    // An order that leaves one of them shows up as "too-early".
    void DisableClearEvents() override { calls += entity->OtherControllers().empty() ? "clear " : "too-early "; }
};

struct EntityTest : testing::Test {
    // Members are destroyed in reverse order, so the dimensions and their entities go while the
    // world and the frame still exist. Keep these two first.
    Frame frame;
    World world;
    Assets& assets = Assets::Get();
    Lifetime life;
    VersionsController versions{"0.26.3"};
    Dimension general{DimensionName::General}, city{RealmDimension(0)};
    std::vector<std::string> errors;
    LogReader before;

    EntityTest() {
        calls.clear();
        Types& types = Types::Get();
        // The registry outlives a test, so it is emptied before the known classes are put in, and
        // again in the destructor.
        types.Clear();
        RegisterEntities(types);
        // The number and the second name form the alias that saves and TypeNamed use, here 21040
        // and "CanteenStatus". The blueprints below still name the component by its class,
        // "Dinners".
        types.Add<Dinners>(21040, "CanteenStatus");
        types.Add<DinnerSettings>(21047, "CanteenDinnerSettings");
        types.Add<Helper>(30031, "AgentHydrationController");
        types.Add<Canteen>(21039, "CanteenModuleController");
        ServicesRegistry::Register(life, versions);
        // Canteen takes DinnerSettings with price 5 from its ancestor Module, but its own Dinners
        // wins, so ready starts at 3 and not 1. The alias in TypeComponent decides the class of
        // the main controller.
        assets.AddText("canteen.json5", R"({ EntityBuilder: {
            Module: { components: [{ class: "Dinners", ready: 1 }, { class: "DinnerSettings", price: 5 }] },
            Canteen: { ancestors: ["Module"], components: [
                { class: "Dinners", ready: 3 }, { class: "TypeComponent", alias: "CanteenModuleController" }] },
        } })");
        Dimension::SetCurrent(&general);
        // Only these two names can be resolved; any other gives null.
        DimensionsUtility::Configure({.dimension = [this](DimensionName name) {
            return name == general.Name() ? &general : name == city.Name() ? &city : nullptr;
        }});
        // The reader captures this fixture, so the destructor must put the former one back before
        // `errors` is destroyed. Only the Error level is counted.
        before = SetLogReader([this](LogLevel level, const std::string& text) {
            if (level == LogLevel::Error) errors.push_back(text);
        });
    }
    ~EntityTest() override {
        SetLogReader(before);
        Types::Get().Clear();
    }
    Entity& MakeCanteen() { return *general.CreateEntity(assets.Find<EntityBuilder>("Canteen")); }
    static void Reload(Dimension& dimension) {
        std::string bytes = SaveStream::GetBytes({&dimension});
        auto [loaded] = SaveStream::LoadFromBytes<Dimension>(bytes);
        EXPECT_EQ(SaveStream::GetBytes({loaded.get()}), bytes);
    }
};

// Changing one entity's status to 9 leaves the other at 3, while both return the very same
// settings object. Ids count up from 10000 in each dimension, and a second component of a class
// already present is refused with an exception.
TEST_F(EntityTest, ABlueprintGivesCopiesOfStatusesAndKeepsItsSettings) {
    Entity& first = MakeCanteen();
    Entity& second = MakeCanteen();
    first.GetInstanceComponent<Dinners>()->ready = 9;
    EXPECT_EQ(second.GetComponent<Dinners>()->ready, 3);
    EXPECT_EQ(first.GetComponent<DinnerSettings>(), second.GetComponent<DinnerSettings>());
    EXPECT_EQ(first.GetComponent<DinnerSettings>()->price, 5);
    EXPECT_FALSE(first.HasInstanceComponent(TypeNamed("CanteenDinnerSettings")));
    EXPECT_EQ(first.ToString(), "Canteen CanteenModuleController General");
    EXPECT_EQ(first.Guid(), 10000);
    EXPECT_EQ(second.Guid(), 10001);
    EXPECT_THROW(first.AddInstanceComponent<Dinners>(), ArgumentOutOfRange);
}

TEST_F(EntityTest, AFeatureThatNoClassHasIsToldWithItsPlace) {
    std::string told;
    // Takes the place of the fixture's reader for a while, to catch the text at whatever level it
    // is logged.
    const LogReader before = SetLogReader([&told](LogLevel, const std::string& text) { told += text; });
    // The expected place is reckoned with __LINE__ below, so the entry must stay exactly two lines
    // above that constant. A line put between them, even a comment, breaks the test.
    constexpr EntityFeature features[] = {
        {"BelController"},
    };
    constexpr int line = __LINE__ - 2;
    MakeCanteen().CreateFeatures(features);
    SetLogReader(before);
    EXPECT_NE(told.find(Format("EntityTest.cpp:{0}: ", line)), std::string::npos) << told;
    EXPECT_NE(told.find("BelController"), std::string::npos) << told;
}

TEST_F(EntityTest, ADimensionReadsAsItWasWritten) {
    Entity& canteen = MakeCanteen();
    Entity& other = MakeCanteen();
    Entity& third = MakeCanteen();
    AddRef(canteen, &third, Places::Module_Food);
    AddMultiRef(canteen, &other, RefContext::None);
    // The entities hold ids 10000, 10001 and 10002. Destroying 10001 frees its place in the list
    // but not its id: the next entity stands at index 1 with id 10003.
    general.DestroyEntity(other);
    Entity& late = MakeCanteen();
    EXPECT_EQ(late.Guid(), 10003);
    EXPECT_EQ(general.GetAllEntities()[1], &late) << "takes the place that was freed";

    std::string bytes = SaveStream::GetBytes({&general});
    auto [loaded] = SaveStream::LoadFromBytes<Dimension>(bytes);
    EXPECT_EQ(SaveStream::GetBytes({loaded.get()}), bytes);
    EXPECT_EQ(loaded->GetAllEntities()[1]->Guid(), 10003);
    EXPECT_EQ(loaded->GetEntitiesByType(TypeNamed("CanteenModuleController")).size(), 3u);
    // A reference is kept as an id and looked up in the configured dimensions. The loaded copy is
    // not one of them, so its reference leads to `third` in the original.
    EXPECT_EQ(GetRef(*loaded->GetEntityById(10000), Places::Module_Food), &third);

    // Cut anywhere, or with a count that cannot be, it is an error and nothing worse.
    for (size_t length = 0; length < bytes.size(); ++length) {
        // Starts with empty input and stops one byte short of the whole, which is the only length
        // that reads well.
        EXPECT_ANY_THROW(SaveStream::LoadFromBytes<Dimension>(std::string_view(bytes).substr(0, length)));
    }
}

TEST_F(EntityTest, AnIdThatIsTakenIsLeftOut) {
    auto saved = std::make_shared<Entity>();
    city.AddEntity(saved);
    // The clone keeps id 10000 from the city, so the next entity made in `general` has to skip
    // that number and gets 10001. Adding a second clone with the taken id throws.
    general.AddExistingEntity(saved->Clone());
    EXPECT_EQ(saved->Guid(), 10000);
    EXPECT_EQ(MakeCanteen().Guid(), 10001);
    EXPECT_THROW(general.AddExistingEntity(saved->Clone()), ArgumentError);
}

TEST_F(EntityTest, ALoadedOneBelongsToTheDimensionThatItWasSavedIn) {
    // AddExistingEntity leaves the id as it is, so the entity stands in `general` under the city's
    // name. Loading gives it the name of the dimension that holds it.
    const Entity& stray = general.AddExistingEntity(city.AddEntity(std::make_shared<Entity>()).Clone());
    ASSERT_EQ(stray.Id().dimensionName, city.Name());
    auto [loaded] = SaveStream::LoadFromBytes<Dimension>(SaveStream::GetBytes({&general}));
    EXPECT_EQ(loaded->GetAllEntities().at(0)->Id().dimensionName, general.Name());
}

// Whoever adds another IComponentStructure should list it here, since the same answers are
// expected from all of them.
TEST_F(EntityTest, AllWaysToKeepComponentsAnswerAlike) {
    for (const auto& structure : std::vector<std::shared_ptr<IComponentStructure>>{
             std::make_shared<ArrayStructure>(), std::make_shared<ListStructure>(),
             std::make_shared<ListIsTypeStructure>(), std::make_shared<DoubleArrayStructure>(),
             std::make_shared<DoubleArrayList>(), std::make_shared<SortedCustomStructure>(),
             std::make_shared<SortedListStructure>(), std::make_shared<AliasDictionaryStructure>(),
             std::make_shared<UshortDictionaryStructure>(), std::make_shared<TypeDictionaryStructure>()}) {
        // Through a reference to the base, typeid gives the class of the actual object, so a
        // failure names the structure it happened in.
        const IComponentStructure& kind = *structure;
        SCOPED_TRACE(Types::NameFor(typeid(kind)));
        EXPECT_EQ(structure->Get<Dinners>(), nullptr);
        structure->Add(std::make_shared<TypeComponent>());
        Component& dinners = structure->Add(std::make_shared<Dinners>());
        EXPECT_EQ(structure->Get(TypeNamed("CanteenStatus")), &dinners);
        EXPECT_THROW(structure->Add(std::make_shared<Dinners>()), ArgumentOutOfRange);
        Component& others = structure->AddOrReplace(std::make_shared<Dinners>());
        EXPECT_EQ(structure->Get<Dinners>(), &others);
        EXPECT_EQ(structure->Get(TypeNamed("LockComponent")), nullptr);
        Component& lock = structure->Add(TypeNamed("LockComponent"));
        EXPECT_EQ(structure->Get<LockComponent>(), &lock);
        int count = 0;
        structure->PerformOnAllComponents([&](Component&) { ++count; });
        // The type component, the replaced Dinners and the lock make three. The refused duplicate
        // and the replacement add nothing to the count.
        EXPECT_EQ(count, 3);
    }
}

TEST_F(EntityTest, AListOfComponentsKeepsItsAliasesInStep) {
    DoubleArrayList list;
    auto& dinners = list.Add<Dinners>();
    // The list becomes lock, dinners, and after the next line lock, dinners, settings. Inserting
    // at an index equal to the size appends.
    list.Insert(0, std::make_shared<LockComponent>());
    list.Insert(2, std::make_shared<DinnerSettings>());
    EXPECT_EQ(list.IndexOf(dinners), 1);
    EXPECT_EQ(list.Get<SettingsComponent>(), &list[2]) << "by its base class";
    // Remove goes by class and not by identity, so a fresh LockComponent takes out the stored one.
    // That leaves dinners, settings, and a second attempt finds nothing.
    EXPECT_TRUE(list.Remove(LockComponent()));
    EXPECT_FALSE(list.Remove(LockComponent()));
    // Replaces the settings, so their alias must go as well. With two components left, 2 is past
    // the end for RemoveAt, and 3 is too far for Insert.
    list.Set(1, std::make_shared<TypeComponent>());
    EXPECT_EQ(list.Get(TypeNamed("CanteenStatus")), &dinners);
    EXPECT_EQ(list.Get(TypeNamed("TypeComponent")), &list[1]);
    EXPECT_FALSE(list.Contains(DinnerSettings()));
    EXPECT_THROW(list.RemoveAt(2), IndexError);
    EXPECT_THROW(list.Insert(3, std::make_shared<LockComponent>()), IndexError);
}

TEST_F(EntityTest, ACopyInAnotherDimensionBeginsAnew) {
    // Takes id 10000, so that the canteen under test gets 10001 and the new id of its copy can be
    // told apart.
    MakeCanteen();
    Entity& canteen = MakeCanteen();
    (void)canteen.MainController()->Initialize();
    canteen.GetInstanceComponent<Dinners>()->ready = 9;
    // Copying into the dimension where the entity already is gives null and logs an error.
    EXPECT_EQ(DimensionsUtility::CopyToDimension(canteen, general.Name()), nullptr);
    EXPECT_EQ(errors.size(), 1u);

    Entity& copy = *DimensionsUtility::CopyToDimension(canteen, city.Name());
    EXPECT_EQ(copy.Id(), (EntityId{10000, city.Name()}));
    EXPECT_EQ(copy.GetInstanceComponent<Dinners>()->ready, 9);
    EXPECT_EQ(general.GetEntityById(10001), &canteen);
    // The source has been initialised once, but the copy must not inherit that: it goes through
    // the "created" callbacks and not the "loaded" ones, while its status of 9 is kept.
    EXPECT_FALSE(canteen.GetInstanceComponent<InitializedComponent>()->firstTimeInitialization);
    calls.clear();
    (void)copy.MainController()->Initialize();
    EXPECT_EQ(calls, "prime component-created created finish ");
}

TEST_F(EntityTest, ThereIsOneWayBackFromADimensionForAWhile) {
    Dimension::SetTempDimension(&city);
    EXPECT_EQ(Dimension::Current(), &city);
    Dimension::RestorePrevious();
    // Only one earlier dimension is remembered. The second call has nothing to go back to, so it
    // logs an error and leaves `general` current.
    Dimension::RestorePrevious();
    EXPECT_EQ(Dimension::Current(), &general);
    EXPECT_EQ(errors.size(), 1u);
}

TEST_F(EntityTest, ABlueprintTravelsAsJson) {
    auto &canteen = *assets.Find<EntityBuilder>("Canteen"), &module = *assets.Find<EntityBuilder>("Module");
    const std::string json = canteen.ToJson();
    // Of the components only TypeComponent has a JSON form, and 21039 is the number that Canteen
    // was registered with. Module has none of that kind and gives an empty array.
    EXPECT_EQ(json, R"([{"component":"TypeComponent","value":{"alias":21039}}])");
    // A component that cannot be applied is logged and passed over, so the type component behind
    // the two still takes effect. The status keeps its 3 and does not become 7.
    canteen.FromJson(R"([{"component":"LockComponent","value":{}}, {"component":"CanteenStatus","value":{"ready":7}},
                         {"component":"TypeComponent","value":{"alias":30031}}])");
    EXPECT_EQ(errors.size(), 2u) << "one that it lacks, and one without a JSON form";
    EXPECT_EQ(MakeCanteen().Type(), TypeNamed("AgentHydrationController"));
    EXPECT_EQ(MakeCanteen().GetComponent<Dinners>()->ready, 3);
    canteen.FromJson(json);
    EXPECT_EQ(MakeCanteen().Type(), TypeNamed("CanteenModuleController"));
    EXPECT_EQ(module.ToJson(), "[]");
    // A name that is not registered at all throws, unlike the known but unsuitable ones above,
    // which are only logged.
    EXPECT_THROW(module.FromJson(R"([{"component":"Nothing","value":{}}])"), SerializationError);
}

TEST_F(EntityTest, ReferencesAreReplacedAndTakenBack) {
    Entity &entity = MakeCanteen(), &other = MakeCanteen(), &third = MakeCanteen();
    EXPECT_EQ(GetRefMain<Canteen>(entity, Places::Module_Food), nullptr);
    AddRef(entity, &other, Places::Module_Food);
    const Canteen* main = GetRefMain<Canteen>(entity, Places::Module_Food);
    // GetRefMain creates the main controller of the entity referred to, which is why the existing
    // one can be found here.
    EXPECT_TRUE(main && main == other.ExistingMainController<Canteen>());

    // Duplicates are kept: other, third, other. Removing `other` takes only the first of them and
    // leaves third, other. Removing an entity that is not in the list changes nothing.
    AddMultiRefs(entity, {&other, &third, &other}, RefContext::None);
    RemoveMultiRef(entity, &other, RefContext::None);
    RemoveMultiRef(entity, &entity, RefContext::None);
    EXPECT_EQ(GetContextReferences(entity, RefContext::None), (std::vector{third.Id(), other.Id()}));

    SceneObject& door = SceneObject::Create("door");
    AddObjectRef(entity, 5, RefContext::Object);
    AddObjectRef(entity, {}, RefContext::Object);
    EXPECT_TRUE(errors.empty());
    // The scene object is stored and can be read back, yet it logs an error, which the number and
    // the blank reference before it do not.
    AddObjectRef(entity, &door, RefContext::Object);
    EXPECT_EQ(GetObjectRef(entity, RefContext::Object).Get<SceneObject>(), &door);
    EXPECT_EQ(errors.size(), 1u);
}

TEST_F(EntityTest, ControllersComeFromAssetsAndOntoTheSceneObject) {
    struct Menu : EntityLogic {
        void Describe(Fields& fields) override { FIELDS(dishes); }
        int dishes = 0;
    };
    struct Chimney : EntityBehaviour {};
    Types::Get().Add<Menu>();
    Menu source;
    source.dishes = 4;
    Entity& entity = MakeCanteen();
    // The controller passed in serves as a pattern: the entity gets its own copy with dishes at 4.
    // Asking again with the same pattern returns that copy.
    Menu& menu = entity.GetOrCreateController(source);
    EXPECT_NE(&menu, &source);
    EXPECT_EQ(menu.dishes, 4);
    EXPECT_EQ(&menu.GetEntity(), &entity);
    EXPECT_EQ(&entity.GetOrCreateController(source), &menu);

    // A behaviour controller has to sit on a scene object, so an entity without one throws. The
    // failed attempt leaves nothing behind: Menu and Chimney alone make up the count of two below.
    EXPECT_THROW(entity.GetOrCreateBehaviourController<Chimney>(), InvalidOperation);
    SceneObject& house = SceneObject::Create("house");
    entity.LinkGameObject(house);
    Chimney& chimney = entity.GetOrCreateBehaviourController<Chimney>();
    EXPECT_EQ(house.Get<Chimney>(), &chimney);
    EXPECT_EQ(&entity.GetOrCreateBehaviourController<Chimney>().GetEntity(), &entity);
    EXPECT_EQ(entity.OtherControllers().size(), 2u);
    EXPECT_TRUE(errors.empty());
}

TEST_F(EntityTest, APlacedObjectBringsItsEntityOnce) {
    SceneObject& placed = SceneObject::Create("placed");
    placed.Add<SceneObjectLinkBehaviour>().number = 3;
    auto& creator = placed.Add<SceneObjectEntityCreator>();
    // Without a blueprint the creator gives null and adds no entity, as the list with a single
    // entity shows afterwards.
    EXPECT_EQ(general.CreateEntity(&creator), nullptr) << "it has no blueprint";
    creator.config = AssetId(assets.Find<EntityBuilder>("Canteen")->Id());
    Entity* entity = general.CreateEntity(&creator);
    ASSERT_EQ(general.GetAllEntities(), std::vector{entity});
    EXPECT_EQ(entity->GameObject(), &placed);
    EXPECT_EQ(placed.Get<SceneObjectId>()->eId, entity->Id());
    // The number went from the behaviour into a component of the entity itself, so a clone carries
    // it without the scene object.
    EXPECT_EQ(entity->Clone()->GetInstanceComponent<SceneObjectLinkComponent>()->number, 3);
}

TEST_F(EntityTest, StandardBytes) {
    // Its Save writes nothing but the structure. That stays empty in both checks, so the
    // difference in the bytes comes from the capacity alone.
    struct Holder : Object, IBinarySerializable {
        ComponentsStructure components;
        void Save(SaveStream& s) override { s.Object(components); }
    };
    Types::Get().Add<Holder>(20000, "TestComponent");
    Holder holder;
    EXPECT_EQ(SaveStream::GetBytes({&holder}).substr(12), std::string("\xEE\x03\x14\x00", 4));
    holder.components.SetCapacity(320);  // as it is from the 161st component on
    EXPECT_EQ(SaveStream::GetBytes({&holder}).substr(12), std::string("\xEE\x03\xFF\x00", 4));
}

TEST_F(EntityTest, AControllerComesToLifeAndGoesInOrder) {
    auto& canteen = *MakeCanteen().MainController<Canteen>();
    Entity& entity = canteen.GetEntity();
    entity.GetOrCreateController<Helper>();
    OnPreDestroy(entity).Subscribe(life, [&] { calls += "pre-destroy "; });
    auto initialized = canteen.Initialize();
    // Initialize runs at once as far as the helper's wait. The created callbacks come only after
    // the frame, when the helper is done: components first, then other controllers, then the main
    // one.
    EXPECT_EQ(calls, "prime helper-init ");
    frame.Run(0.01);
    EXPECT_TRUE(initialized.Result());
    EXPECT_EQ(calls, "prime helper-init component-created helper-created created finish ");

    calls.clear();
    canteen.Disable();
    // The second call must add no words, since disabling happens once.
    canteen.Disable();
    EXPECT_EQ(calls, "pre-destroy helper-off clear ");
    EXPECT_EQ(entity.ExistingMainController(), nullptr);

    calls.clear();
    // Asking again creates a new main controller. The entity was initialised before, so it gets
    // the "loaded" callbacks. The helper does not return, because GetOrCreateController did not
    // record it as required.
    initialized = entity.MainController()->Initialize();
    EXPECT_EQ(calls, "prime component-loaded loaded finish ");
    EXPECT_TRUE(errors.empty());
}

TEST_F(EntityTest, AControllerAddedOnTheWayComesBackAfterALoad) {
    Entity& entity = MakeCanteen();
    entity.GetOrInitController<Helper>();
    entity.GetOrInitController<Helper>();
    // GetOrInitController records the class in a component that travels with the entity. Asking
    // twice records it once.
    auto& required = entity.GetInstanceComponent<InitializedComponent>()->initializedControllers;
    EXPECT_EQ(required.size(), 1u);
    // Put in front on purpose: the unknown class costs one logged error but must not keep the
    // helper behind it from being created.
    required.insert(required.begin(), TypeNamed("TotemsModuleController"));  // a class that is not there
    auto copy = entity.Clone();
    Entity& moved = city.AddEntity(copy);
    (void)moved.MainController()->Initialize();
    EXPECT_NE(moved.GetExistingController<Helper>(), nullptr);
    EXPECT_EQ(errors.size(), 1u);
}

TEST_F(EntityTest, SubscriptionsEndWithTheEntitysControllers) {
    Entity& entity = MakeCanteen();
    int changes = 0;
    OnChanged<Dinners>(entity, true).Subscribe(UntilDisabled(entity), [&](Changed<Dinners> change) {
        changes += change.component->ready;
    });
    auto* dinners = entity.GetInstanceComponent<Dinners>();
    // The subscription delivers the current component at once, which adds 3, and publishing adds
    // another 3. After Disable the sum stays at 6.
    EXPECT_EQ(changes, 3);
    PublishChanged(*dinners, entity);
    EXPECT_EQ(changes, 6);
    entity.MainController()->Disable();
    PublishChanged(*dinners, entity);
    EXPECT_EQ(changes, 6);
}

// It subscribes, and then finds something wrong.
template <class Base>
struct HalfMade : Base {
    // Set before the controllers are made, since the registry creates them without arguments from
    // the test. Each instantiation has its own, so the test assigns both.
    static inline Subject<Unit>* bell = nullptr;
    void SetEntity(Entity& e) override {
        Base::SetEntity(e);
        bell->Stream().Subscribe(UntilDisabled(e), [this] { calls += answer; });
        throw InvalidOperation("it does not add up");
    }
    // The callback reads this through `this`, so it relies on the object living as long as its
    // subscription.
    std::string answer = "heard ";
};

TEST_F(EntityTest, AControllerThatRaisesHalfWayIsNotHeardOfAfterItsEnd) {
    Subject<Unit> bell;
    HalfMade<EntityController>::bell = HalfMade<MainController>::bell = &bell;
    Types::Get().Add<HalfMade<EntityController>>(30032, "HalfMade");
    Types::Get().Add<HalfMade<MainController>>(30033, "HalfMadeMain");
    // Returns what was heard and empties `calls`, so each ring is judged alone.
    const auto ring = [&] {
        frame.Run(0.1);  // what was let go is freed
        bell.Emit();
        return std::exchange(calls, "");
    };

    Entity& canteen = MakeCanteen();
    MainController& main = *canteen.MainController();
    EXPECT_THROW(canteen.GetOrCreateController(TypeNamed("HalfMade")), InvalidOperation);
    // The entity does not list the failed controller, yet its subscription lasts until the
    // entity's controllers are disabled, so the object has to stay alive and answers the first
    // ring.
    EXPECT_EQ(canteen.GetExistingController(TypeNamed("HalfMade")), nullptr);
    EXPECT_EQ(ring(), "heard ");
    main.Disable();
    EXPECT_EQ(ring(), "clear ");

    // Nobody will disable an entity that has no main one.
    EXPECT_THROW(ECF::CreateWithNewEntity(TypeNamed("HalfMadeMain"), &general), InvalidOperation);
    EXPECT_EQ(ring(), "");
}

TEST_F(EntityTest, LinksToTheObjectThatDesignersPlaced) {
    assets.AddText("gate.json5", R"({ EntityBuilder: { Gate: { components: [
        { class: "SceneObjectLinkComponent", typeAlias: "CanteenModuleController", number: 3 }] } } })");
    Entity& gate = *general.CreateEntity(assets.Find<EntityBuilder>("Gate"));
    // No enabled behaviour carries the id yet. The one added below matches because both sides
    // compute 3 + 23 * 21039 = 483900.
    EXPECT_FALSE(gate.LinkToExistingSceneObject());
    SceneObject& placed = SceneObject::Create("placed");
    placed.Add<SceneObjectLinkBehaviour>([](auto& link) {
        link.typeAlias = TypeNamed("CanteenModuleController");
        link.number = 3;
    });
    EXPECT_TRUE(gate.LinkToExistingSceneObject());
    EXPECT_EQ(placed.Get<SceneObjectId>()->eId, gate.Id());
    EXPECT_EQ(gate.GameObject(), &placed);
    Destroy(&placed);
    EXPECT_EQ(gate.GameObject(), nullptr);
    EXPECT_EQ(errors.size(), 1u);
}

TEST_F(EntityTest, OnlyWhoLockedItUnlocksIt) {
    Entity& entity = MakeCanteen();
    Entity& owner = MakeCanteen();
    Entity& other = MakeCanteen();
    Lock(entity, &owner);
    Lock(entity, &other);
    // Both the second lock and the unlocking by a stranger are refused with an error each, and the
    // first owner stays. Only the extra true lets another entity unlock it.
    Unlock(entity, &other);
    EXPECT_EQ(errors.size(), 2u);
    EXPECT_EQ(entity.GetInstanceComponent<LockComponent>()->lockSource, owner.Id());
    Unlock(entity, &other, true);
    EXPECT_FALSE(entity.IsLocked());
}

TEST_F(EntityTest, AStrictStateFailsForAMissingKind) {
    // `general` is still empty, so the strict step fails. InitOrCreate below, given no dimension,
    // makes the entity in the current one, which is `general` again.
    auto machine = SequenceSSM::CreateAndRun({std::make_shared<InitMainControllersForEntityTypes>(
        true, std::vector{TypeNamed("CanteenModuleController")}, &general)});
    ASSERT_TRUE(machine->HasError());
    EXPECT_EQ(machine->Error()->code, ProjectErrors::NoEntityWithType);
    machine = SequenceSSM::CreateAndRun({std::make_shared<InitOrCreate>(TypeNamed("CanteenModuleController"))});
    EXPECT_TRUE(machine->IsCompleted());
    EXPECT_EQ(general.GetAllMainControllers().size(), 1u);
}

}  // namespace
}  // namespace dawn
