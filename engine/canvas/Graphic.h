#pragma once

#include "engine/canvas/Look.h"
#include "engine/canvas/Painter.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/TextLayout.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// What can be seen on a canvas.
class Graphic : public Behaviour {
public:
    Color color = Color::White();
    // Whether taps end here, or reach what lies behind.
    bool takesTaps = true;

    virtual void Draw(Painter& painter, const Placed& place, Color tint) const = 0;
    // The size that it would have without limits from outside. Layouts ask for it.
    virtual Vector2 PreferredSize() const { return {}; }

    void Describe(Fields& fields) override;
};

// A surface of a shared look, or a sprite.
class Image : public Graphic, public ISpriteView {
public:
    Handle<Sprite> sprite;
    Handle<Look> look;  // drawn behind the sprite
    FillWay way = FillWay::None;
    float fill = 1;  // 0..1, for all ways but None
    bool keepsShape = true;

    void SetNativeSize();
    void ShowSprite(Sprite* sprite, Color color, bool inItsOwnSize) override;
    void Draw(Painter& painter, const Placed& place, Color tint) const override;
    Vector2 PreferredSize() const override;
    void Describe(Fields& fields) override;
};

class Label : public Graphic {
public:
    const std::string& Text() const;
    // The text may have marks: see engine/text/Markup.h. What other players wrote goes through Literal() first.
    void SetText(std::string value);
    // Shows a text of the game, written as in content: "{settings.music}". It follows the language.
    void SetKey(std::string written);
    float size = 40;      // of the letters
    bool shrinks = true;  // to fit its rectangle
    bool upperCase = false, bold = false, heading = false, outlined = false, wraps = true;
    Align align = Align::Center;

    void Draw(Painter& painter, const Placed& place, Color tint) const override;
    // Draws the text in its own colour, made readable on that ground.
    void DrawOn(const Ground& ground, Painter& painter, const Placed& place, Color tint) const;
    // The size in one line, unless a width is given.
    Vector2 PreferredSize() const override;
    Vector2 PreferredSize(float width) const;
    void Describe(Fields& fields) override;

private:
    TextLook TextLookNow() const { return {size, bold, heading, upperCase, wraps, align}; }

    mutable std::string text;
    std::string key;
    mutable int keyRead = 0;
    // What was measured and broken into lines last.
    struct Measured {
        TextLook look;
        float width = -1;
        Vector2 size;
    };
    mutable Measured oneLine, wrapped;
    mutable std::shared_ptr<const TextLayout> layout;
    mutable TextLook layoutLook;
    mutable Ground layoutGround;
    mutable Vector2 layoutArea;
};

}  // namespace dawn
