#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/reactive/Lifetime.h"

namespace dawn {

// A bar that fills from 0 to 1. Growth can be shown as a movement.
class ProgressBar : public Behaviour {
public:
    Handle<SceneObject> filled;          // the part that grows, or an Image that fills up
    float totalAnimationTime = 1.5f;     // of a whole bar; less for a part
    bool enableDecreaseAnimation = false;

    // From where it stands, unless another start is given.
    void SetValue(float value, bool animated = false, float animateFromValue = -1);
    float Value() const { return value; }

    // Shows what this says, in every frame, until the next source or the lifetime's end.
    void Follow(Lifetime& life, Callback<float()> source);

    void Describe(Fields& fields) override;

private:
    float Shown() const { return shown; }
    void Put(float now);

    float value = 0, shown = 0;
    Lifetime moving, following;
};

}  // namespace dawn
