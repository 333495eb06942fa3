/*
 * Checks which picture an image shows when loads overtake each other, are purged, or lose the
 * screen they belong to. The cactus needs three frames and the gem none, so a later request can be
 * finished before an earlier one.
 */
#include "framework/assets/SpriteLoader.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"

namespace dawn {

// Writes down what it was told to show: the sprite's name, "-" for no sprite in a clear colour,
// and "?" for no sprite in another colour.
struct IconImage : Behaviour, ISpriteView {
    void ShowSprite(Sprite* sprite, Color color, bool) override {
        shown = sprite ? sprite->Name() : color == Color::Clear() ? "-" : "?";
    }
    std::string shown = "blank";
};
struct Popup : Behaviour, IPurger {
    Lifetime& UntilPurge() override { return showing; }
    Lifetime showing;
};

class SpriteLoaderTest : public testing::Test {
protected:
    SpriteLoaderTest() {
        Types::Get().Clear();
        Assets::Get().SetStandIn<Sprite>(Sprite::Named);
        Loads::Get().Script("🌵", {.frames = 3});
        icon.image = &image;
    }

    static SpriteSource Source(const char* name) { return {AssetReference{name}}; }

    Frame frame;
    World world;
    Popup& popup = SceneObject::Create("Popup").Add<Popup>();
    IconImage& image = SceneObject::Create("Icon", &popup.Owner()).Add<IconImage>();
    SpriteLoader icon;
};

TEST_F(SpriteLoaderTest, TheLastPictureAskedForCounts) {
    icon.LoadImmediate(Source("🌵"));
    EXPECT_EQ(image.shown, "-");
    icon.LoadImmediate(Source("💎"));
    EXPECT_EQ(image.shown, "💎");
    // Five frames outlast the three of the cactus, whose late arrival must not replace the gem.
    for (int i = 0; i < 5; ++i) frame.Run(0.01);
    EXPECT_EQ(image.shown, "💎");

    icon.LoadImmediate(Source("🌵"));
    icon.Purge();
    for (int i = 0; i < 5; ++i) frame.Run(0.01);
    EXPECT_EQ(image.shown, "-");
}

TEST_F(SpriteLoaderTest, PicturesGoWithTheScreen) {
    icon.LoadImmediate(Source("🌵"));
    for (int i = 0; i < 5; ++i) frame.Run(0.01);
    EXPECT_EQ(image.shown, "🌵");
    SpriteLoader other;
    other.image = &image;
    other.LoadImmediate(Source("🌵"));
    EXPECT_EQ(image.shown, "🌵") << "it is loaded already";

    // Ends what was shown so far and begins a new life, so the next Load works again.
    popup.showing.Renew();
    EXPECT_EQ(image.shown, "-");
    icon.Load(Assets::Get().Find<Sprite>("💎"));
    EXPECT_EQ(image.shown, "💎");

    icon.LoadImmediate(Source("🌵"));
    // The image goes with its popup in the middle of a load; purging and the late arrival have to
    // get by without it.
    Destroy(&popup.Owner());
    icon.Purge();
    for (int i = 0; i < 5; ++i) frame.Run(0.01);
}

}  // namespace dawn
