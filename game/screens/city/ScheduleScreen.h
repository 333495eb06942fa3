#pragma once

#include "engine/canvas/Graphic.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/ui/UIElement.h"
#include "game/survivors/Schedule.h"

namespace dawn {

// A picture for what survivors do in a phase.
Sprite* IconOf(PhaseType type);

// A day as a clock of 24 hours, with midnight at the top: one sector for each phase, the running one in full colour,
// and a hand for the present time.
class ScheduleDial : public Graphic {
public:
    const std::vector<ScheduleSettings::PhaseInfo>* phases = nullptr;
    const ScheduleSettings::PhaseInfo* running = nullptr;
    TimeSpan now;

    void Draw(Painter& painter, const Placed& place, Color tint) const override;
    Vector2 PreferredSize() const override { return {860, 860}; }
};

// The hours that a phase lights up, from 0 to 23, also across midnight.
std::array<bool, 24> HoursOf(const ScheduleSettings::PhaseInfo& phase);
// Halfway through it.
IntradayTime MiddleOf(const ScheduleSettings::PhaseInfo& phase);

// What the survivors do today, and when.
class ScheduleScreen : public UIElement<> {
public:
    Handle<Label> timeText, phaseText;
    Handle<ScheduleDial> dial;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;

private:
    SceneObject& PlaceOnDial(const char* name, IntradayTime time, float distance, float size);
    void ShowPhases(const ScheduleController& schedule);
    void ShowRunning(const ScheduleSettings::PhaseInfo* phase);
    void ShowTime(TimeSpan time);

    std::vector<Handle<Label>> hours;
    std::vector<Handle<SceneObject>> phaseIcons;  // of the phases that are shown
};

}  // namespace dawn
