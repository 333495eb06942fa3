/*
 * Draws the day as a 24-hour dial and keeps it in step with the schedule and the clock, while a
 * camera visits the survivors in turn. ScheduleScreen writes the phases, the moving sector and the
 * time into the dial's fields, and the dial builds one mesh from them when it draws. Places on the
 * dial are parts of a turn, clockwise from the top, for sectors, labels and icons alike.
 * Subscriptions end with `showing`, but the camera is made on demand and has to be destroyed in
 * OnHide.
 */
#include "game/screens/city/ScheduleScreen.h"

#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/frame/Timing.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/localization/LocalizableText.h"
#include "game/modules/Module.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

namespace {

constexpr int MinutesOfDay = 24 * 60;

// The place on the clock, clockwise from the top. `turn` is a part of a whole turn.
Vector2 OnClock(float turn) { return {Sin(turn * 2 * Pi), Cos(turn * 2 * Pi)}; }
// The sign is turned round because OnClock counts clockwise: an angle of -90 gives 0.25, which
// points to the right.
float TurnOf(IntradayTime time) { return time.ZClockAngle() / -360; }

// A phase from 8:00 to 16:00 has 480 of 1440 minutes, so its length is a third of a turn.
float LengthOf(const ScheduleSettings::PhaseInfo& phase) {
    return static_cast<float>((phase.finishTime - phase.startTime).TotalMinutes()) / MinutesOfDay;
}

Color ColorOf(PhaseType type) {
    switch (type) {
        case PhaseType::Work: return Color::Hex(0xE0A23C);
        case PhaseType::Sleep: return Color::Hex(0x4C6FB8);
        default: return Color::Hex(0x6FAF4A);
    }
}

Color Shade(Color color, float light) { return {color.r * light, color.g * light, color.b * light, color.a}; }

struct Fan {
    std::vector<PaintVertex> vertices;
    std::vector<uint16_t> indices;

    // Adds a sector as a fan of triangles round its middle. A length of 0.25 takes 24 steps: one
    // middle vertex, 25 on the rim and 24 triangles. At least two steps are made, however short
    // the sector is. Indices count from `first`, so that several shapes can share one mesh.
    void Add(Vector2 middle, float radius, float from, float length, Color inner, Color outer) {
        const int steps = std::max(2, static_cast<int>(length * 96));
        const auto first = static_cast<uint16_t>(vertices.size());
        vertices.push_back({middle, inner, {}});
        for (int i = 0; i <= steps; ++i) {
            const float turn = from + length * static_cast<float>(i) / static_cast<float>(steps);
            vertices.push_back({middle + OnClock(turn) * radius, outer, {}});
            // The first rim point has none before it to form a triangle with.
            if (i == 0) continue;
            for (int corner : {0, i, i + 1}) indices.push_back(static_cast<uint16_t>(first + corner));
        }
    }
    // One triangle: a base 18 wide across the middle, at right angles to the hand, and a tip at
    // `length`.
    void AddHand(Vector2 middle, float length, float turn, Color color) {
        const Vector2 ahead = OnClock(turn), side = OnClock(turn + 0.25f) * 9;
        const auto first = static_cast<uint16_t>(vertices.size());
        for (Vector2 corner : {side * -1, side, ahead * length}) vertices.push_back({middle + corner, color, {}});
        for (int corner : {0, 1, 2}) indices.push_back(static_cast<uint16_t>(first + corner));
    }
};

}  // namespace

Sprite* IconOf(PhaseType type) {
    return Assets::Get().Find<Sprite>(type == PhaseType::Work ? "🔨" : type == PhaseType::Sleep ? "🌙" : "🍲");
}

void ScheduleDial::Draw(Painter& painter, const Placed& place, Color tint) const {
    if (!phases) return;
    const Vector2 middle = place.rect.Center();
    const float radius = place.rect.width / 2;
    Fan fan;
    fan.Add(middle, radius, 0, 1, Color::Hex(0xFFFBEF) * tint, Color::Hex(0xDCC493) * tint);
    const auto add = [&](PhaseType type, float strong, float size, float start, float length) {
        const Color outer = Lerp(Color::Hex(0xE9D6AC), ColorOf(type), strong) * tint;
        // Each sector begins 0.002 later and is 0.004 shorter, which leaves a thin gap on both
        // sides.
        fan.Add(middle, radius * size, start + 0.002f, length - 0.004f, Shade(outer, 0.85f), outer);
    };
    for (const auto& phase : *phases) add(phase.phaseType, 0.45f, 0.76f, TurnOf(phase.startTime), LengthOf(phase));
    // A sector of 0.004 or less would have no length left after the gap is taken off. It is larger
    // than the pale ones, 0.8 against 0.76, so it stands out over them.
    if (running && sectorLength > 0.004f) add(running->phaseType, 1, 0.8f, sectorStart, sectorLength);
    // The order matters from here on: this disc covers the points of the sectors, the hand lies
    // over it, and the last small disc hides the base of the hand.
    fan.Add(middle, radius * 0.3f, 0, 1, Color::Hex(0xFFFBEF) * tint, Color::Hex(0xE9D6AC) * tint);
    fan.AddHand(middle, radius * 0.78f, static_cast<float>(now.TotalDays()), Color::Hex(0x33241A) * tint);
    fan.Add(middle, 22, 0, 1, Color::Hex(0x33241A) * tint, Color::Hex(0x33241A) * tint);
    painter.DrawMesh(place, fan.vertices, fan.indices, nullptr);
}

std::array<bool, 24> HoursOf(const ScheduleSettings::PhaseInfo& phase) {
    std::array<bool, 24> lit{};
    // One that begins in the first third of an hour counts that hour.
    const int first = phase.startTime.hours + (phase.startTime.minutes > 19 ? 1 : 0);
    // A finish earlier than the start lies on the next day. From 22:00 to 6:00 the loop runs from
    // 22 to 30, and the remainder lights 22, 23 and 0 to 6. The hour of the finish is lit too.
    const int last = phase.finishTime.hours + (phase.finishTime < phase.startTime ? 24 : 0);
    for (int hour = first; hour <= last; ++hour) lit[static_cast<size_t>(hour % 24)] = true;
    return lit;
}

// ---- the screen ----

void ScheduleScreen::OnWake() {
    // Made in the order of the hours, as ShowRunning uses the index in `hours` as the hour.
    for (int hour = 0; hour < 24; ++hour) {
        Label& label = PlaceOnDial("hour", {hour, 0}, 0.9f, 70).Add<Label>();
        Widgets::SetLetters(label, "SmallText");
        label.SetText(std::to_string(hour));
        hours.push_back(&label);
    }
}

SceneObject& ScheduleScreen::PlaceOnDial(const char* name, IntradayTime time, float distance, float size) {
    SceneObject& object = SceneObject::Create(name, &dial->Owner());
    // `distance` is a part of the dial's radius, and the place is a share of its size with the
    // middle at 0.5. A quarter turn at distance 0.9 comes to (0.95, 0.5).
    const Vector2 place = OnClock(TurnOf(time)) * (distance / 2) + Vector2{0.5f, 0.5f};
    Widgets::Float(object, place, {}, {size, size});
    return object;
}

void ScheduleScreen::OnShow() {
    const auto* schedule = ScheduleController::Current();
    const auto* clock = IntradayTimeController::Current();
    if (!schedule || !clock) return;
    ShowPhases(*schedule);
    schedule->ActivePhase().Subscribe(showing, [this](const auto* phase) { ShowRunning(phase); });
    NowAndEvery(0.25, TimeKind::Unscaled).Subscribe(showing, [this, clock] { ShowTime(clock->CenterTimeOfDay()); });
    NowAndEvery(secondsEach, TimeKind::Unscaled).Subscribe(showing, [this] { LookAtNext(); });
}

void ScheduleScreen::OnHide() {
    if (eye) Destroy(&eye->Owner());
    eye = nullptr;
}

// Moves the camera on to the next survivor whose object is active, and hides the view when there
// is none or no camera template is set.
void ScheduleScreen::LookAtNext() {
    const auto survivors = AgentsController::Current();
    std::vector<const SceneObject*> outside;
    if (survivors) {
        for (const auto& one : survivors->Agents()) {
            if (const SceneObject* object = one->GameObject(); object && object->IsActive()) outside.push_back(object);
        }
    }
    const bool isSeen = viewCamera && !outside.empty();
    view->Owner().SetActive(isSeen);
    if (!isSeen) return;
    // The list is built anew for each visit and may have shrunk; the remainder keeps the index
    // inside it. With `seen` at 7 and five outside, the one at index 2 is next.
    const Vector3 place = outside[seen++ % outside.size()]->Position();
    // The move gets a quarter of the interval, 1 of the default 4, so that the camera then rests
    // on the survivor.
    if (eye) return eye->FocusOnWorldPointAnimated(place, secondsEach / 4);
    eye = viewCamera->Instantiate().Get<UiActionViewCamera>();
    eye->Activate(place, 0);
    view->target = eye->Owner().Get<Camera>()->target;
}

void ScheduleScreen::ShowPhases(const ScheduleController& schedule) {
    // The dial keeps a pointer to the schedule's own list, not a copy, so that list has to outlive
    // its use by the dial.
    dial->phases = &schedule.Phases();
    for (const auto& icon : std::exchange(phaseIcons, {})) Destroy(icon.Get());
    for (const auto& phase : schedule.Phases()) {
        SceneObject& icon =
            PlaceOnDial("phase", IntradayTime::TimeInTheMiddle(phase.startTime, phase.finishTime), 0.56f, 84);
        icon.Add<Image>().sprite = IconOf(phase.phaseType);
        phaseIcons.push_back(&icon);
    }
}

// Without a running phase the dial leaves out the strong sector, the text is empty and no hour is
// lit.
void ScheduleScreen::ShowRunning(const ScheduleSettings::PhaseInfo* phase) {
    dial->running = phase;
    if (phase) TurnTo(*phase);
    phaseText->SetText(phase ? LocalizableText{"{schedule." + NameOf(phase->phaseType) + "}"}.Localize() : "");
    const std::array<bool, 24> lit = phase ? HoursOf(*phase) : std::array<bool, 24>{};
    for (size_t hour = 0; hour < hours.size(); ++hour) hours[hour]->color = Color::Hex(lit[hour] ? 0x33241A : 0x9A8052);
}

// Turns the dial on with the day, also past midnight.
void ScheduleScreen::TurnTo(const ScheduleSettings::PhaseInfo& phase) {
    // Stops a turn that is still under way, so that two tweens do not write the same fields. The
    // new one starts from wherever the sector stands now.
    turning.Renew();
    turning.EndWith(showing);
    const float from = dial->sectorStart, before = dial->sectorLength, length = LengthOf(phase);
    float way = TurnOf(phase.startTime) - from;
    // From 0.9 to 0.25 the way is -0.65; adding 1 makes it 0.35, forwards across midnight.
    if (way <= -0.5f) way += 1;
    To([] { return 0.0f; },
       [this, from, way, before, length](float share) {
           // fmod keeps the sign of its first argument, so 1 is added to keep the result from
           // falling below 0.
           dial->sectorStart = std::fmod(from + way * share + 1, 1.0f);
           dial->sectorLength = Lerp(before, length, share);
       },
       1, TurnTime)
        .SetEase(Ease::OutQuad)
        .SetTime(TimeKind::Unscaled)
        .Play(turning);
}

void ScheduleScreen::ShowTime(TimeSpan time) {
    dial->now = time;
    // The sun shows from 6:00 up to 21:59, the moon from 22:00.
    const bool isDay = time.Hours() >= 6 && time.Hours() < 22;
    timeText->SetText(Format("{0} {1:00}:{2:00}", isDay ? "☀️" : "🌙", time.Hours(), time.Minutes()));
}

void ScheduleScreen::Describe(Fields& fields) { FIELDS(timeText, phaseText, dial, view, viewCamera, secondsEach); }

}  // namespace dawn
