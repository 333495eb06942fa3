/*
 * Checks that asset services live as long as their lifetime and stay within their own registry,
 * and that messages reach bus listeners and the nearest handler in the hierarchy.
 */
#include "framework/utilities/Services.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"

namespace dawn::utilities {

struct BubbleSettings : AssetService<BubbleSettings> {};
struct Bought {
    int amount;
};
struct Shop : Behaviour, IHierarchyHandler<Bought> {
    void OnMessage(const Bought& message) override { sold += message.amount; }
    int sold = 0;
};

TEST(OldServices, AreThereFromTheStartAndForTheirOwnGenerationOnly) {
    Frame frame;
    Types::Get().Clear();
    Types::Get().Add<BubbleSettings>();
    Assets::Get().AddText("bubbles.json5", R"({ "utilities.BubbleSettings": { Bubbles: {} } })");
    Lifetime life;
    InitializeServices(life);
    EXPECT_NE(ServicesRegistry::Get<BubbleSettings>(), nullptr);
    // The two registries are separate types, so a class registered in the one is unknown to the
    // other.
    EXPECT_EQ(dawn::ServicesRegistry::Get<BubbleSettings>(), nullptr);
    life.End();
    EXPECT_EQ(ServicesRegistry::Get<BubbleSettings>(), nullptr);
    Types::Get().Clear();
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
    // Both objects can handle the message. Sent from the house, it must stop at the house's own
    // shop, so near sells 2 and far nothing.
    auto &far = street.Add<Shop>(), &near = house.Add<Shop>();
    SendHierarchy(house, Bought{2});
    EXPECT_EQ(near.sold, 2);
    EXPECT_EQ(far.sold, 0);
}

}  // namespace dawn::utilities
