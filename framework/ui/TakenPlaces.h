#pragma once

#include "engine/scene/Behaviour.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

// On what one reads over the world, such as the words of a guide, and on a sign that others keep clear of, such as the
// hand that points at a building: it covers signs as controls do.
class CoversSigns : public Behaviour {
    void OnEnable() override;
};

// Whether a control of what lies over the world covers a part of that area, in canvas units. No sign is shown there.
// The sign itself covers nothing of its own.
bool LiesUnderControls(const Rect& area, const SceneObject* sign = nullptr);

// Whether it is a place of such words. Nobody reads those below `cover`.
bool LiesUnderWords(Vector2 place, const SceneObject* cover = nullptr);

}  // namespace dawn
