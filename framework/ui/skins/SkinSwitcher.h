#pragma once

#include <optional>
#include <vector>

#include "engine/base/Math.h"
#include "engine/canvas/Look.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Behaviour.h"
#include "framework/localization/LocalizableText.h"

namespace dawn {

// Takes one of several looks.
class ISkinReactor {
public:
    virtual ~ISkinReactor() = default;
    virtual void ActivateSkin(int index) = 0;
};

// A panel with a few numbered looks: done or open, affordable or not. Code only says the number, and all that is below
// the panel follows, except what has a switcher of its own.
class SkinSwitcher : public Behaviour {
public:
    void ActivateSkin(int index);
    int Index() const { return current; }

private:
    int current = -1;
};

// How one object looks under each number. What is left out stays as it is, and so does all of it under a number that it
// doesn't have:
//
//     { class: "SkinReactor", skins: [{ color: "#FFFFFF", text: "{quests.open}" }, { look: "Done", isActive: false }] }
class SkinReactor : public Behaviour, public ISkinReactor {
public:
    struct Skin {
        std::optional<bool> isActive;
        std::optional<Color> color;
        Handle<Look> look;
        Handle<Sprite> sprite;
        std::optional<LocalizableText> text;
        std::optional<float> textSize, alpha;
        std::optional<Vector2> position, size;  // as in its RectTransform: anchoredPosition and sizeDelta
        std::optional<bool> isInteractable;     // a button

        void Apply(SceneObject& object) const;
        void Describe(Fields& fields);
    };
    std::vector<Skin> skins;

    void ActivateSkin(int index) override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
