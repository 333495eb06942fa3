/*
 * Tests how old services and assets are loaded, counted and released, which remote path a build
 * uses, and how messages travel. The fixture registers one service, Remote, whose content "Far"
 * takes two scripted frames to load. Tests of waiting and cancelling rely on that delay.
 */
#include "framework/legacy/Services.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"
#include "framework/core/VersionsController.h"
#include "framework/legacy/AddressablesManager.h"
#include "framework/legacy/Bubbles.h"
#include "framework/legacy/LegacyEntity.h"

namespace dawn::utilities {

// Remote has content in the fixture. Missing and Lost have none, so that each of the two loading
// modes can be seen to fail.
struct Remote : AssetService<Remote> {};
struct Missing : AssetService<Missing> {};
struct Lost : AssetService<Lost> {};
struct Bought {
    int amount;
};
struct Shop : Behaviour, IHierarchyHandler<Bought> {
    void OnMessage(const Bought& message) override { sold += message.amount; }
    int sold = 0;
};

class OldAssets : public testing::Test {
protected:
    // frame is declared before manager, so it already exists when AddressablesManager::Get() runs.
    // A missing content file makes value() throw instead of letting a test run without its
    // settings.
    OldAssets() {
        Types::Get().Clear();
        RegisterLegacy(Types::Get());
        AddService<Remote>(Types::Get(), {ServiceLoadingMode::Addressables, "Far"});
        Assets::Get().AddText("utilities.json5", ReadFile("content/account/utilities.json5").value());
        Assets::Get().AddText("far.json5", R"({ "utilities.Remote": { Far: {} } })");
        Loads::Get().Script("Far", {.frames = 2});
    }
    ~OldAssets() override { Types::Get().Clear(); }

    Frame frame;
    AddressablesManager& manager = AddressablesManager::Get();
    const AssetReference far{.guid = "Far"};
};

TEST_F(OldAssets, ServicesAreThereFromTheStartAndForTheirOwnGenerationOnly) {
    AddService<Missing>(Types::Get(), {ServiceLoadingMode::Resources, "Missing"});
    AddService<Lost>(Types::Get(), {ServiceLoadingMode::Addressables, "Lost"});
    std::string warnings;
    // Levels below Message are the more severe ones. The reader holds a reference to a local
    // string, so the former reader is put back before the test ends.
    const LogReader before = SetLogReader([&](LogLevel level, const std::string& text) {
        if (level < LogLevel::Message) warnings += text;
    });
    Lifetime life;
    InitializeServices(life);
    SetLogReader(before);
    // The warnings follow the order of registration and are joined without a separator. Remote
    // isn't among them, because it was loaded.
    EXPECT_EQ(warnings, "не удалось загрузить экземпляр сервиса Missing!не удалось загрузить экземпляр сервиса Lost!");
    EXPECT_NE(ServicesRegistry::Get<BubbleService>(), nullptr);
    EXPECT_NE(ServicesRegistry::Get<Remote>(), nullptr);
    EXPECT_TRUE(manager.Prepare<Remote>(far).IsUsed());
    // The unqualified name means the registry in dawn::utilities. The one in dawn is separate and
    // must not learn of these services.
    EXPECT_EQ(dawn::ServicesRegistry::Get<Remote>(), nullptr);
    life.End();
    EXPECT_EQ(ServicesRegistry::Get<Remote>(), nullptr);
}

TEST_F(OldAssets, StayUntilTheirLastUseEnds) {
    // Releasing what nobody has loaded must do no harm. After a mere Prepare, one release is
    // enough to end the load.
    manager.Release(far);
    const LoadHandle unused = manager.Prepare<Remote>(far).handle;
    manager.Release(far);
    EXPECT_FALSE(unused.IsValid());

    const LoadHandle load = manager.Prepare<Remote>(far).handle;
    EXPECT_NE(manager.Load<Remote>(far), nullptr);
    // The name "Far" reaches the same content as the reference, but asking for it as another type
    // throws. After this, the first release leaves the load valid and the second ends it.
    EXPECT_THROW(manager.Load<Missing>("Far"), InvalidCast);
    manager.Release(far);
    EXPECT_TRUE(load.IsValid());
    manager.Release(far);
    EXPECT_FALSE(load.IsValid());
}

TEST_F(OldAssets, ALoadGoesOnForThoseWhoStillWait) {
    Lifetime impatient;
    const auto first = manager.LoadAsync<Remote>(far, impatient), second = manager.LoadAsync<Remote>(far);
    impatient.End();
    // Gives back one of two uses. The waiter whose lifetime ended gets Cancelled, while the other
    // is still pending after the first frame and has its result after the second.
    manager.Release(far);
    frame.Run(0.02);
    EXPECT_THROW(first.Result(), Cancelled);
    EXPECT_FALSE(second.IsDone());
    frame.Run(0.02);
    EXPECT_EQ(second.Result(), Assets::Get().Find<Remote>("Far"));
}

TEST_F(OldAssets, ABuildFindsTheContentOfItsVersion) {
    EXPECT_EQ(Assets::Get().Check(), std::vector<std::string>());
    auto& settings = *Assets::Get().Find<AddressablesVariables>("AddressablesVariables");
    // The expected path takes its numbers from the same source as the game, so a new version
    // doesn't break the test.
    const VersionsController version;
    EXPECT_EQ(settings.RemoteLoadPath(),
              Format("https://content.example/dawn/client_api/v1/environments/production/buckets/third"
                     "/release_by_badge/{0}_{1}_{2}/entry_by_path/content/?path=",
                     version.Major(), version.Minor(), version.Build()));
    // The mode selects both parts: production goes with the third bucket, development with the
    // first.
    settings.mode = EnvironmentMode::Development;
    EXPECT_EQ(settings.EnvironmentAndBucket(), "dev/buckets/first");
}

TEST(OldServices, TellEachOther) {
    Frame frame;
    World world;
    Lifetime life;
    int amount = 0;
    GlobalMessenger<Bought>::Listen().Subscribe(life, [&](const Bought& bought) { amount += bought.amount; });
    GlobalMessenger<Bought>::Send({3});
    EXPECT_EQ(amount, 3);

    SceneObject& street = SceneObject::Create("street");
    SceneObject& house = SceneObject::Create("house", &street);
    auto &far = street.Add<Shop>(), &near = house.Add<Shop>();
    // The search starts at the house itself and ends at the first handler, so the shop in the
    // street above gets nothing.
    SendHierarchy(house, Bought{2});
    EXPECT_EQ(near.sold, 2);
    EXPECT_EQ(far.sold, 0);
}

}  // namespace dawn::utilities
