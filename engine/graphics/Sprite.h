#pragma once

#include <memory>
#include <string>

#include "engine/base/Enums.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/content/Asset.h"

namespace dawn {

class Types;

#define SPRITE_SHAPES(X) X(None, 0) X(Circle, 1) X(Square, 2)
NAMED_ENUM(SpriteShape, int32_t, SPRITE_SHAPES)

// A picture for the interface. It needs none to be drawn: an emoji or a few letters on a coloured shape do as well.
//
//     Sprite: { Gems: { glyph: "💎", shape: "Circle", color: "#7A2E8E" } }
//
// Wherever content asks for a sprite, it may also write the emoji itself, `icon: "💎"`, once the game has called
// Assets::Get().SetStandIn<Sprite>(Sprite::Named).
class Sprite : public Asset {
public:
    std::string glyph;
    SpriteShape shape = SpriteShape::None;
    Color color = Color::White();  // of the shape
    std::string file;              // a picture instead of all that, below content/pictures
    Vector2 size{128, 128};        // its own, in units of the canvas

    // A number that all sprites share that look the same.
    virtual uint64_t LookId() const;
    void Describe(Fields& fields) override;

    // What shows for a name that no sprite has: the emoji that it is, or its initials.
    static std::shared_ptr<Sprite> Named(const std::string& name);
};

// What can show a sprite: an image on a canvas, a tile of a board.
class ISpriteView {
public:
    virtual ~ISpriteView() = default;
    // None, in a clear colour, takes it away.
    virtual void ShowSprite(Sprite* sprite, Color color, bool inItsOwnSize) = 0;
};

// The small pictures inside texts: <sprite=0> is the first. Writers name them by their tokens, such as "[gems]".
class GlyphTokens : public Asset {
public:
    OrderedMap<std::string, Handle<Sprite>> tokens;

    // Gives none for a number that has no picture.
    Sprite* SpriteAt(int number) const;

    void Describe(Fields& fields) override;
};

void RegisterGraphics(Types& types);

}  // namespace dawn
