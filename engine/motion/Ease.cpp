/*
 * Turns a share of the time into a share of the way, with one formula for each kind of ease. Eased
 * settles both ends first, so the formulas see only what lies between. Out kinds such as OutQuad
 * run the In shape backwards from the end, and InOut joins the two halves.
 */
#include "engine/motion/Ease.h"

#include "engine/base/Math.h"

namespace dawn {

namespace {

float Square(float x) { return x * x; }

float Bounce(float x) {
    // The height is the width squared, so the arcs meet at 1: at x = 2 / width the second gives
    // 0.25 + 0.75.
    constexpr float height = 7.5625f, width = 2.75f;
    if (x < 1 / width) return height * Square(x);
    if (x < 2 / width) return height * Square(x - 1.5f / width) + 0.75f;
    if (x < 2.5f / width) return height * Square(x - 2.25f / width) + 0.9375f;
    return height * Square(x - 2.625f / width) + 0.984375f;
}

float Back(float x, float overshoot) { return x * x * ((overshoot + 1) * x - overshoot); }

// The second half mirrors the first.
template <class In>
float InOut(float x, In in) {
    // With Square, x = 0.75 gives 1 - 0.25 / 2 = 0.875.
    return x < 0.5f ? in(2 * x) / 2 : 1 - in(2 - 2 * x) / 2;
}

}  // namespace

float Eased(Ease ease, float x, float overshoot) {
    if (x <= 0) return 0;
    if (x >= 1) return 1;
    const float left = 1 - x;
    switch (ease) {
        case Ease::Linear: return x;
        case Ease::InSine: return 1 - Cos(x * Pi / 2);
        case Ease::OutSine: return Sin(x * Pi / 2);
        case Ease::InOutSine: return (1 - Cos(x * Pi)) / 2;
        case Ease::InQuad: return Square(x);
        case Ease::OutQuad: return 1 - Square(left);
        case Ease::InOutQuad: return InOut(x, Square);
        case Ease::OutCubic: return 1 - Square(left) * left;
        case Ease::OutQuart: return 1 - Square(Square(left));
        case Ease::OutQuint: return 1 - Square(Square(left)) * left;
        case Ease::OutCirc: return std::sqrt(1 - Square(left));
        case Ease::InBack: return Back(x, overshoot);
        case Ease::OutBack: return 1 - Back(left, overshoot);
        // InOut halves the swing. The factor makes up for it: with the default overshoot it again
        // reaches about 0.1 beyond the ends.
        case Ease::InOutBack: return InOut(x, [=](float half) { return Back(half, overshoot * 1.525f); });
        case Ease::OutBounce: return Bounce(x);
        case Ease::Flash: return x < 1 / 3.0f ? 3 * x : x < 2 / 3.0f ? 2 - 3 * x : 3 * x - 2;
    }
    return x;
}

}  // namespace dawn
