#pragma once

#include <optional>

#include "engine/base/Math.h"
#include "engine/canvas/Look.h"
#include "engine/canvas/Painter.h"
#include "engine/graphics/Sprite.h"
#include "engine/motion/Curve.h"
#include "framework/localization/LocalizableText.h"

namespace dawn {

class SceneObject;

struct Margins {
    float left = 0, right = 0, top = 0, bottom = 0;
    void Describe(Fields& fields);
};

// How one object looks. What is left out stays as it is:
//
//     { look: "Golden", text: "{quests.done}", scale: 1.1 }
struct Appearance {
    std::optional<bool> isActive;
    std::optional<Color> color;
    std::optional<Gradient> gradient;  // over that colour, from the bottom to the top; without keys none
    std::optional<float> alpha, scale;
    std::optional<Vector2> position, size;  // 0 in one direction: as it comes
    std::optional<Margins> padding;         // around what lies on it

    // A picture. Particles change their sprite, too, and begin anew.
    Handle<Look> look;
    Handle<Sprite> sprite;
    std::optional<FillWay> way;      // how it fills up
    std::optional<bool> keepsShape;  // or is stretched

    // A text.
    std::optional<LocalizableText> text;
    Handle<LetterLook> letters;
    std::optional<float> textSize;
    std::optional<bool> shrinks;  // to fit its rectangle

    std::optional<bool> isInteractable;  // a button

    void Apply(SceneObject& object) const;
    // What of an object can change little by little: its colour, alpha, scale, position and size, as far as the other
    // one names them.
    static Appearance Of(const SceneObject& object, const Appearance& other);
    // An appearance on the way from `before` to this one.
    Appearance After(const Appearance& before, float share) const;
    void Describe(Fields& fields);
};

}  // namespace dawn
