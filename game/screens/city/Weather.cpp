/*
 * Shows heat and sandstorms in the city. The heat and storm frames turn a stream of their
 * controller into a target strength, FadeTo moves the shared glow there, and EdgeGlow paints it as
 * a mesh around the screen. The scene's own dust follows both the storm and the camera zoom, and a
 * small panel counts the storm's time down. The frames bind to showing, the scene's dust until it
 * is destroyed.
 */
#include "game/screens/city/Weather.h"

#include <cmath>

#include "engine/frame/Timing.h"
#include "engine/scene/RectTransform.h"
#include "framework/camera/CameraController.h"
#include "framework/core/Messages.h"
#include "game/city/CenterController.h"
#include "game/city/CityEvents.h"
#include "game/modules/MainModule.h"

namespace dawn {

namespace {

constexpr float Depth = 150;  // how far it reaches into the screen
constexpr int Rings = 6;      // from the edge inwards

// Where the glow ends, on the way around the screen, and which way is out from there.
struct InnerEdge {
    Vector2 place, outwards;
};
// Walks a rounded rectangle counterclockwise from the right, with y pointing up. Each corner gives
// 9 points on its arc and 11 on the side after it, 80 in all. The path runs Depth inside the
// screen's edges.
std::vector<InnerEdge> GoAround(Rect screen) {
    constexpr int PerCorner = 8, PerSide = 12;
    constexpr float Radius = Depth * 1.6f;
    // The middles of the corner arcs. On a screen of 1920 by 1080 they lie 570 and 150 from its
    // center; with the radius of 240 the path comes to 810 and 390, which is 150 short of each
    // edge.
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
        const Vector2 out = directionAt(static_cast<float>(corner + 1));
        // Starts at 1 and stops before PerSide because the arcs on both ends have those points
        // already. After the last corner, middleOf wraps around to the first.
        for (int i = 1; i < PerSide; ++i) {
            way.push_back(
                {Lerp(middleOf(corner), middleOf(corner + 1), static_cast<float>(i) / PerSide) + out * Radius, out});
        }
    }
    return way;
}

}  // namespace

// It covers much of the screen, so it changes in few steps, each too small to be seen.
void EdgeGlow::Draw(Painter& painter, const Placed& place, Color tint) const {
    constexpr float StepsASecond = 2, Shades = 128;
    // Strength moves in steps of 1/128, and what rounds to 0, such as 0.003, draws nothing at all.
    const float shade = std::round(strength * Shades) / Shades;
    if (shade <= 0) return;
    const Rect& screen = place.rect;
    const float time =
        std::floor(static_cast<float>(std::fmod(Frame::Get().UnscaledTime(), 1000)) * StepsASecond) / StepsASecond;
    const std::vector<InnerEdge> way = GoAround(screen);
    std::vector<PaintVertex> vertices;
    std::vector<uint16_t> indices;
    // Goes one past the end to repeat the first point, which closes the band. That makes 81
    // columns of 7 vertices, 567 in all, so the indices fit into 16 bits; keep that in mind when
    // raising the counts.
    for (size_t i = 0; i <= way.size(); ++i) {
        const auto& [inner, outwards] = way[i % way.size()];
        const float wave = Sin(inner.x * 0.006f + time * 0.3f) * Sin(inner.y * 0.005f - time * 0.23f);
        // Goes out three times as far as Depth so that clamping lands on the edge in the corners
        // too. There the diagonal point is about 220 from both edges, and 450 outwards is about
        // 318 along each axis, so it ends exactly in the corner.
        const Vector2 far = inner + outwards * (Depth * 3);
        const Vector2 edge{Clamp(far.x, screen.x, screen.Right()), Clamp(far.y, screen.y, screen.Top())};
        // A wave of 1 lets the glow reach the full 150 inwards, a wave of -1 only 75.
        const Vector2 reach = inner + outwards * (Depth * (0.25f - 0.25f * wave));
        for (int ring = 0; ring <= Rings; ++ring) {
            const float inwards = static_cast<float>(ring) / Rings;
            Color now = Lerp(edgeColor, innerColor, inwards);
            // Fades with the square of the way inwards. With full shade and no wave it is 0.62 at
            // the edge, 0.155 at ring 3 and 0 at ring 6, so the inner end shows no border.
            now.a = shade * (0.62f + 0.12f * wave) * (1 - inwards) * (1 - inwards);
            vertices.push_back({Lerp(edge, reach, inwards), now * tint, {}});
            if (i == 0 || ring == 0) continue;
            // The vertex on the same ring one column earlier is Rings + 1 back. Two triangles join
            // both columns between this ring and the one outside it: for column 1 and ring 1 these
            // are 0, 7, 8 and 0, 8, 1.
            const int last = static_cast<int>(vertices.size()) - 1, before = last - Rings - 1;
            for (int corner : {before - 1, last - 1, last, before - 1, last, before})
                indices.push_back(static_cast<uint16_t>(corner));
        }
    }
    painter.DrawMesh(place, vertices, indices, nullptr);
}

// ---- behind all panels ----

void WeatherFrame::OnWake() {
    Owner().Add(glow);
    Owner().MakeRect().Stretch();
    Owner().SetSiblingIndex(0);
}

// Starts from the present strength, so a change of mind halfway doesn't jump. The old tween has to
// end first, or both would write the strength.
void WeatherFrame::FadeTo(float strength, float seconds) {
    fading.Kill();
    fading = To([this] { return glow->strength; }, [this](float now) { glow->strength = now; }, strength, seconds);
    fading.Play(showing);
}

void WeatherFrame::Describe(Fields& fields) {
    fields.Add("edgeColor", glow->edgeColor);
    fields.Add("innerColor", glow->innerColor);
}

void HeatFrame::OnWake() {
    WeatherFrame::OnWake();
    ServicesRegistry::Register<IHeatEffectController>(UntilDestroyed(), *this);
}

void HeatFrame::OnShow() {
    const auto* generator = MainModuleController::Current();
    if (!generator) return Owner().SetActive(false);
    generator->TemperatureRatio().Subscribe(showing, [this](float ratio) {
        // With the default fields a ratio of 0.625 is a quarter of the range, and the power of 0.5
        // makes that a strength of 0.5, so the glow rises quickly at first. An empty or reversed
        // range gives 0 instead of a division by zero.
        const float range = maxTemperatureRatio - minTemperatureRatio;
        const float heat = range > 0 ? Clamp01((ratio - minTemperatureRatio) / range) : 0;
        FadeTo(std::pow(heat, formulaPower), transitionTime);
    });
}

void HeatFrame::Describe(Fields& fields) {
    WeatherFrame::Describe(fields);
    FIELDS(minTemperatureRatio, maxTemperatureRatio, formulaPower, transitionTime);
}

// ---- the sandstorm ----

void SandstormUIElement::OnShow() {
    // OnShow can run many times, but the dust is hung below its turned parent only once.
    if (dust && !dust->HasOwner()) {
        SceneObject& wind = SceneObject::Create("wind", &Owner());
        wind.SetLocalRotation(Quaternion::Euler({0, 0, -80}));  // from the left
        wind.Add(dust);
    }
    const auto* storm = ServicesRegistry::Get<SandStormMechanicController>();
    if (!storm) return SetBlowing(false);
    storm->IsActive().Subscribe(showing, [this](bool isActive) { SetBlowing(isActive); });
}

// Leaves a system alone that is already in the wanted state, because Refresh comes here with each
// change of the zoom.
static void SetPlaying(ParticleSystem& dust, bool isPlaying) {
    if (isPlaying == dust.IsPlaying()) return;
    if (isPlaying) dust.Play();
    else dust.Stop();
}

void SandstormUIElement::SetBlowing(bool isBlowing) {
    FadeTo(isBlowing ? 1 : 0);
    if (dust) SetPlaying(*dust, isBlowing);
}

void SandstormUIElement::Describe(Fields& fields) {
    WeatherFrame::Describe(fields);
    FIELDS(dust);
}

void SandstormParticles::OnStart() {
    if (auto* camera = ServicesRegistry::Get<ICameraController>()) {
        camera->Zoom().ZoomReactive().Subscribe(UntilDestroyed(), [this] { Refresh(); });
    }
    // The storm is looked for when a center is registered, so this object may start before it.
    // Until then isBlowing is false and Refresh keeps both sets still.
    OnRegistered<CenterController>().Subscribe(UntilDestroyed(), [this](CenterController* center) {
        const auto* storm = center->CenterEntity().GetExistingController<SandStormMechanicController>();
        if (!storm) return;
        storm->IsActive().Subscribe(UntilDestroyed(), [this](bool isActive) {
            isBlowing = isActive;
            Refresh();
        });
    });
}

void SandstormParticles::Refresh() {
    const auto* camera = ServicesRegistry::Get<ICameraController>();
    // A zoom of exactly the threshold still counts as near, and so does a missing camera. At most
    // one of the two sets blows.
    const bool isFar = camera && camera->Zoom().ZoomReactive() > zoomThreshold;
    for (const auto& dust : particles) SetPlaying(*dust, isBlowing && !isFar);
    for (const auto& dust : zoomedOutParticles) SetPlaying(*dust, isBlowing && isFar);
}

void SandstormParticles::Describe(Fields& fields) { FIELDS(particles, zoomedOutParticles, zoomThreshold); }

void CenterEventPanel::OnShow() {
    const auto* storm = ServicesRegistry::Get<SandStormMechanicController>();
    if (!storm) return Owner().SetActive(false);
    title->SetText(storm->Title());
    // The timer has to go on while the owner is inactive, since this same pass brings the panel
    // back.
    NowAndEvery(0.1).Subscribe(showing, [this, storm] {
        Owner().SetActive(storm->IsActive() && !storm->IsManualMode());
        const TimeSpan left = TimeSpan::FromSeconds(storm->TimeLeft());
        timeText->SetText(Format("{0:00}:{1:00}", left.Minutes(), left.Seconds()));
    });
}

void CenterEventPanel::Describe(Fields& fields) { FIELDS(title, timeText); }

}  // namespace dawn
