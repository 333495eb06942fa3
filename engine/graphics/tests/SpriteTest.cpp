/*
 * Checks which picture a sprite name leads to, whether content describes it or not, and how glyph
 * tokens find theirs by index.
 */
#include "engine/graphics/Sprite.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"

namespace dawn {

TEST(Sprite, ShowsSomethingForEveryName) {
    // The registry is shared by the whole program, so it is emptied before and after.
    Types::Get().Clear();
    RegisterGraphics(Types::Get());
    Frame frame;
    Assets& assets = Assets::Get();
    assets.SetStandIn<Sprite>(Sprite::Named);
    assets.AddText("texts", R"({
        Sprite: { Gems: { glyph: "💎", shape: "Circle", color: "#7A2E8E" } },
        GlyphTokens: { Glyphs: { tokens: { "[gems]": "Gems", "[water]": "💧" } } },
    })");

    EXPECT_EQ(assets.Find<Sprite>("Gems")->glyph, "💎");
    EXPECT_EQ(assets.Find<Sprite>("👩‍⚕️")->glyph, "👩‍⚕️");
    // Names without content show their capitals, or their first letter raised to one.
    EXPECT_EQ(assets.Find<Sprite>("HeroAnna")->glyph, "HA");
    EXPECT_EQ(assets.Find<Sprite>("кухня")->glyph, "К");
    EXPECT_EQ(assets.Find<Sprite>("кухня")->shape, SpriteShape::Square);

    auto* glyphs = assets.Find<GlyphTokens>("Glyphs");
    EXPECT_EQ(glyphs->SpriteAt(1), assets.Find<Sprite>("💧"));
    // There are two tokens, so 1 is the last index; beyond either end there is no sprite.
    EXPECT_EQ(glyphs->SpriteAt(2), nullptr);
    EXPECT_EQ(glyphs->SpriteAt(-1), nullptr);
    EXPECT_TRUE(assets.Check().empty());
    Types::Get().Clear();
}

}  // namespace dawn
