/*
 * Draws a waving glow along the edges of the screen whose strength follows the generator's
 * temperature. HeatFrame adds the HeatGlow when it wakes, and while it is shown it turns each
 * reported temperature ratio into a target strength and fades towards it. HeatGlow builds its mesh
 * anew at each draw, from the screen's rectangle and the time. The two meet in `strength`, which
 * the tween writes and Draw reads.
 */
#include "game/screens/city/HeatFrame.h"

#include <cmath>

#include "engine/frame/Frame.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "game/modules/MainModule.h"

namespace dawn {

namespace {

constexpr float Depth = 150;  // how far it reaches into the screen
constexpr int Rings = 6;      // from the edge inwards

// Where the glow ends, on the way around the screen, and which way is out from there.
struct InnerEdge {
    Vector2 place, outwards;
};
std::vector<InnerEdge> GoAround(Rect screen) {
    constexpr int PerCorner = 8, PerSide = 12;
    constexpr float Radius = Depth * 1.6f;
    // The corner circles have their centres Depth + Radius = 390 in from the edges, so a point
    // Radius further out is still Depth = 150 away from the edge.
    const Vector2 half{screen.width / 2 - Depth - Radius, screen.height / 2 - Depth - Radius};
    std::vector<InnerEdge> way;
    for (int corner = 0; corner < 4; ++corner) {
        auto middleOf = [&](int number) {
            const float x = number % 4 == 0 || number % 4 == 3 ? half.x : -half.x;
            return screen.Center() + Vector2{x, number % 4 < 2 ? half.y : -half.y};
        };
        auto directionAt = [](float quarters) { return Vector2{Cos(quarters * Pi / 2), Sin(quarters * Pi / 2)}; };
        for (int i = 0; i <= PerCorner; ++i) {
            const Vector2 out = directionAt(static_cast<float>(corner) + static_cast<float>(i) / PerCorner);
            way.push_back({middleOf(corner) + out * Radius, out});
        }
        // A straight side keeps the direction in which its corner ended. Its two ends are already
        // corner points, so i runs from 1 to 11, and the whole way has 4 * (9 + 11) = 80 points.
        const Vector2 out = directionAt(static_cast<float>(corner + 1));
        for (int i = 1; i < PerSide; ++i) {
            way.push_back({Lerp(middleOf(corner), middleOf(corner + 1), static_cast<float>(i) / PerSide) + out * Radius, out});
        }
    }
    return way;
}

}  // namespace

void HeatGlow::Draw(Painter& painter, const Placed& place, Color tint) const {
    if (strength <= 0.01f) return;
    const Rect& screen = place.rect;
    const auto time = static_cast<float>(std::fmod(Frame::Get().UnscaledTime(), 1000));
    const std::vector<InnerEdge> way = GoAround(screen);
    std::vector<PaintVertex> vertices;
    std::vector<uint16_t> indices;
    // Goes one step past the last point and back to the first, which closes the ring.
    for (size_t i = 0; i <= way.size(); ++i) {
        const auto& [inner, outwards] = way[i % way.size()];
        const float wave = Sin(inner.x * 0.006f + time * 0.9f) * Sin(inner.y * 0.005f - time * 0.7f);
        // Aims well past the border and is then clamped back to it, so that ring 0 lies on the
        // border, in the corners too.
        const Vector2 far = inner + outwards * (Depth * 3);
        const Vector2 edge{Clamp(far.x, screen.x, screen.Right()), Clamp(far.y, screen.y, screen.Top())};
        // The wave runs from -1 to 1, which moves the inner end between 75 and 0 outwards.
        const Vector2 reach = inner + outwards * (Depth * (0.25f - 0.25f * wave));
        for (int ring = 0; ring <= Rings; ++ring) {
            const float inwards = static_cast<float>(ring) / Rings;
            Color color = Lerp(Color::Hex(0xFF4A1C), Color::Hex(0xFFB04A), inwards);
            // Falls off with the square: halfway in, a quarter is left, and the last ring is fully
            // transparent.
            color.a = strength * (0.62f + 0.12f * wave) * (1 - inwards) * (1 - inwards);
            vertices.push_back({Lerp(edge, reach, inwards), color * tint, {}});
            if (i == 0 || ring == 0) continue;
            // Each step adds Rings + 1 = 7 vertices, so the same ring of the step before is 7
            // back.
            const auto now = static_cast<uint16_t>(vertices.size() - 1), before = static_cast<uint16_t>(now - Rings - 1);
            for (int corner : {before - 1, now - 1, +now, before - 1, +now, +before}) indices.push_back(static_cast<uint16_t>(corner));
        }
    }
    painter.DrawMesh(place, vertices, indices, nullptr);
}

void HeatFrame::OnWake() {
    glow = &Owner().Add<HeatGlow>();
    Owner().MakeRect().Stretch();
    Owner().SetSiblingIndex(0);  // behind all panels
    ServicesRegistry::Register<IHeatEffectController>(UntilDestroyed(), *this);
}

void HeatFrame::OnShow() {
    const auto* generator = MainModuleController::Current();
    if (!generator) return Owner().SetActive(false);
    generator->TemperatureRatio().Subscribe(showing, [this](float ratio) {
        const float range = maxTemperatureRatio - minTemperatureRatio;
        // With the defaults a ratio of 0.625 gives a heat of 0.25 and, by the power of 0.5, a
        // strength of 0.5. An empty range gives 0 instead of a division by zero.
        const float heat = range > 0 ? Clamp01((ratio - minTemperatureRatio) / range) : 0;
        // The old fade has to end first, or two tweens would write `strength` at once. The new one
        // starts from the strength reached so far.
        fading.Kill();
        fading = To([this] { return glow->strength; }, [this](float now) { glow->strength = now; },
                    std::pow(heat, formulaPower), transitionTime);
        fading.Play(showing);
    });
}

void HeatFrame::Describe(Fields& fields) {
    fields.Add("minTemperatureRatio", minTemperatureRatio);
    fields.Add("maxTemperatureRatio", maxTemperatureRatio);
    fields.Add("formulaPower", formulaPower);
    fields.Add("transitionTime", transitionTime);
}

}  // namespace dawn
