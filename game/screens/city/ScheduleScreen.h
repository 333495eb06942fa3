#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/templates/Template.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/camera/UiActionViewCamera.h"
#include "framework/presentation/DecorPreview.h"
#include "framework/ui/UIElement.h"
#include "game/survivors/Schedule.h"

namespace dawn {

// A picture for what survivors do in a phase.
Sprite* IconOf(PhaseType type);

// A day as a clock of 24 hours, with midnight at the top: one sector for each phase, over them the running one in full
// colour, and a hand for the present time.
class ScheduleDial : public Graphic {
public:
    const std::vector<ScheduleSettings::PhaseInfo>* phases = nullptr;
    const ScheduleSettings::PhaseInfo* running = nullptr;
    // These place a sector where it turns: its beginning and its length, in parts of a day.
    float sectorStart = 0, sectorLength = 0;
    TimeSpan now;

    void Draw(Painter& painter, const Placed& place, Color tint) const override;
    Vector2 PreferredSize() const override { return {860, 860}; }
};

// The hours that a phase lights up, from 0 to 23, also across midnight.
std::array<bool, 24> HoursOf(const ScheduleSettings::PhaseInfo& phase);

// What the survivors do today, and when. A window on the city shows one after the other at it.
class ScheduleScreen : public UIElement<> {
public:
    Handle<Label> timeText, phaseText;
    Handle<ScheduleDial> dial;
    Handle<TargetImage> view;
    Handle<Template> viewCamera;  // the camera that draws into the view
    float secondsEach = 4;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;
    void OnHide() override;

private:
    void LookAtNext();
    SceneObject& PlaceOnDial(const char* name, IntradayTime time, float distance, float size);
    void ShowPhases(const ScheduleController& schedule);
    void ShowRunning(const ScheduleSettings::PhaseInfo* phase);
    void TurnTo(const ScheduleSettings::PhaseInfo& phase);
    void ShowTime(TimeSpan time);

    static constexpr float TurnTime = 0.5f;

    Lifetime turning;
    std::vector<Handle<Label>> hours;
    std::vector<Handle<SceneObject>> phaseIcons;  // of the phases that are shown
    Handle<UiActionViewCamera> eye;
    size_t seen = 0;  // how many survivors have been shown
};

}  // namespace dawn
