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

std::string calls;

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
    void DisableClearEvents() override { calls += entity->OtherControllers().empty() ? "clear " : "too-early "; }
};

struct EntityTest : testing::Test {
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
        types.Clear();
        RegisterEntities(types);
        types.Add<Dinners>(21040, "CanteenStatus");
        types.Add<DinnerSettings>(21047, "CanteenDinnerSettings");
        types.Add<Helper>(30031, "AgentHydrationController");
        types.Add<Canteen>(21039, "CanteenModuleController");
        ServicesRegistry::Register(life, versions);
        assets.AddText("canteen.json5", R"({ EntityBuilder: {
            Module: { components: [{ class: "Dinners", ready: 1 }, { class: "DinnerSettings", price: 5 }] },
            Canteen: { ancestors: ["Module"], components: [
                { class: "Dinners", ready: 3 }, { class: "TypeComponent", alias: "CanteenModuleController" }] },
        } })");
        Dimension::SetCurrent(&general);
        DimensionsUtility::Configure({.dimension = [this](DimensionName name) {
            return name == general.Name() ? &general : name == city.Name() ? &city : nullptr;
        }});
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
    const LogReader before = SetLogReader([&told](LogLevel, const std::string& text) { told += text; });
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
    general.DestroyEntity(other);
    Entity& late = MakeCanteen();
    EXPECT_EQ(late.Guid(), 10003);
    EXPECT_EQ(general.GetAllEntities()[1], &late) << "takes the place that was freed";

    std::string bytes = SaveStream::GetBytes({&general});
    auto [loaded] = SaveStream::LoadFromBytes<Dimension>(bytes);
    EXPECT_EQ(SaveStream::GetBytes({loaded.get()}), bytes);
    EXPECT_EQ(loaded->GetAllEntities()[1]->Guid(), 10003);
    EXPECT_EQ(loaded->GetEntitiesByType(TypeNamed("CanteenModuleController")).size(), 3u);
    EXPECT_EQ(GetRef(*loaded->GetEntityById(10000), Places::Module_Food), &third);

    // Cut anywhere, or with a count that cannot be, it is an error and nothing worse.
    for (size_t length = 0; length < bytes.size(); ++length) {
        EXPECT_ANY_THROW(SaveStream::LoadFromBytes<Dimension>(std::string_view(bytes).substr(0, length)));
    }
}

TEST_F(EntityTest, AnIdThatIsTakenIsLeftOut) {
    auto saved = std::make_shared<Entity>();
    city.AddEntity(saved);
    general.AddExistingEntity(saved->Clone());
    EXPECT_EQ(saved->Guid(), 10000);
    EXPECT_EQ(MakeCanteen().Guid(), 10001);
    EXPECT_THROW(general.AddExistingEntity(saved->Clone()), ArgumentError);
}

TEST_F(EntityTest, AllWaysToKeepComponentsAnswerAlike) {
    ListStructure list;
    DoubleArrayStructure doubleArray;
    SortedListStructure sorted;
    AliasDictionaryStructure byAlias;
    TypeDictionaryStructure byType;
    for (IComponentStructure* structure :
         std::initializer_list<IComponentStructure*>{&list, &doubleArray, &sorted, &byAlias, &byType}) {
        SCOPED_TRACE(Types::NameFor(typeid(*structure)));
        EXPECT_EQ(structure->Get<Dinners>(), nullptr);
        structure->Add(std::make_shared<TypeComponent>());
        Component& dinners = structure->Add(std::make_shared<Dinners>());
        EXPECT_EQ(structure->Get(TypeNamed("CanteenStatus")), &dinners);
        EXPECT_THROW(structure->Add(std::make_shared<Dinners>()), ArgumentOutOfRange);
        Component& others = structure->AddOrReplace(std::make_shared<Dinners>());
        EXPECT_EQ(structure->Get<Dinners>(), &others);
        EXPECT_EQ(structure->Get(TypeNamed("LockComponent")), nullptr);
    }
}

TEST_F(EntityTest, StandardBytes) {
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
    EXPECT_EQ(calls, "prime helper-init ");
    frame.Run(0.01);
    EXPECT_TRUE(initialized.Result());
    EXPECT_EQ(calls, "prime helper-init component-created helper-created created finish ");

    calls.clear();
    canteen.Disable();
    canteen.Disable();
    EXPECT_EQ(calls, "pre-destroy helper-off clear ");
    EXPECT_EQ(entity.ExistingMainController(), nullptr);

    calls.clear();
    initialized = entity.MainController()->Initialize();
    EXPECT_EQ(calls, "prime component-loaded loaded finish ");
    EXPECT_TRUE(errors.empty());
}

TEST_F(EntityTest, AControllerAddedOnTheWayComesBackAfterALoad) {
    Entity& entity = MakeCanteen();
    entity.GetOrInitController<Helper>();
    entity.GetOrInitController<Helper>();
    auto& required = entity.GetInstanceComponent<InitializedComponent>()->initializedControllers;
    EXPECT_EQ(required.size(), 1u);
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
    EXPECT_EQ(changes, 3);
    PublishChanged(*dinners, entity);
    EXPECT_EQ(changes, 6);
    entity.MainController()->Disable();
    PublishChanged(*dinners, entity);
    EXPECT_EQ(changes, 6);
}

TEST_F(EntityTest, LinksToTheObjectThatDesignersPlaced) {
    assets.AddText("gate.json5", R"({ EntityBuilder: { Gate: { components: [
        { class: "SceneObjectLinkComponent", typeAlias: "CanteenModuleController", number: 3 }] } } })");
    Entity& gate = *general.CreateEntity(assets.Find<EntityBuilder>("Gate"));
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
    Unlock(entity, &other);
    EXPECT_EQ(errors.size(), 2u);
    EXPECT_EQ(entity.GetInstanceComponent<LockComponent>()->lockSource, owner.Id());
    Unlock(entity, &other, true);
    EXPECT_FALSE(entity.IsLocked());
}

TEST_F(EntityTest, AStrictStateFailsForAMissingKind) {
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
