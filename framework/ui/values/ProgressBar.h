#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/motion/Ease.h"

namespace dawn {

// A bar that fills from 0 to 1. What it gains can be shown as a movement.
class ProgressBar : public Behaviour {
public:
    Handle<SceneObject> filled;       // the part that grows, or an Image that fills up
    float totalAnimationTime = 1.5f;  // of a whole bar
    bool enableDecreaseAnimation = false;
    float changeTime = 0;  // where it is set, every change is shown as a movement, and takes that long
    Ease ease = Ease::Linear;

    // Moves from where it stands, unless another start is given.
    void SetValue(float value, bool animated = false, float animateFromValue = -1);
    float Value() const { return value; }
    // What it shows at this moment of a movement.
    float Shown() const { return shown; }
    // Shows what the source says, in every frame, until there is another or the lifetime ends.
    void Follow(Lifetime& life, Callback<float()> source);

    void Describe(Fields& fields) override;

protected:
    virtual void Draw(float now);
    // What is drawn for a value.
    virtual float ConvertToRange(float value) const { return value; }

private:
    void Put(float now);

    float value = 0, shown = 0;
    Lifetime moving;
    Subscription following;
};

// A picture that fills around its middle, such as a ring.
class RadialProgressBar : public ProgressBar {
public:
    Handle<Image> fillAmountImage;
    Vector2 range{0, 1};  // how much of it shows just above nothing and just below all, when some of it is hidden

    void Describe(Fields& fields) override;

protected:
    void Draw(float now) override;
    float ConvertToRange(float value) const override;
};

}  // namespace dawn
