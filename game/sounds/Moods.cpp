/*
 * Keeps the moods of the audio mixer in step with the city. Follow runs at a steady interval,
 * reads the clock, schedule, generator and storm, and sets each mood from them. Moods remembers
 * the last phase and storm, so that bells and Danger answer to changes only.
 */
#include "game/sounds/Moods.h"

#include "engine/audio/AudioSource.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageService.h"
#include "game/city/CityEvents.h"
#include "game/modes/GameMode.h"
#include "game/modules/MainModule.h"
#include "game/survivors/Schedule.h"

namespace dawn {

namespace {

struct Moods {
    Lifetime life;
    // Empty until a phase has been seen, and again after a game mode is loaded, so that no bell
    // rings on arrival.
    std::optional<PhaseType> phase;
    bool isStorm = false;
};

void Set(const char* mood, bool isSo) { AudioMixer::Get().SetMood(mood, isSo ? 1 : 0); }

// Whether it is night. The dark has its own hours in some cities, and there it makes them dearer.
bool IsNight(TimeSpan time) {
    const auto* night = ServicesRegistry::Get<INight>();
    // By the clock, night lasts from 21:00 to 4:59. A multiplier above 1 makes it night at any
    // hour.
    return time.Hours() < 5 || time.Hours() >= 21 || (night && night->ConsumptionMultiplier() > 1);
}

void Follow(Moods& moods) {
    const auto* clock = IntradayTimeController::Current();
    if (!clock) return;  // battles have their own
    const bool isNight = IsNight(clock->CenterTimeOfDay());
    Set("Night", isNight);
    Set("Day", !isNight);

    const auto* schedule = ScheduleController::Current();
    const auto* running = schedule ? schedule->ActivePhase().Get() : nullptr;
    const std::optional<PhaseType> phase = running ? std::optional(running->phaseType) : std::nullopt;
    const bool isMeal = phase == PhaseType::Dinner_1st || phase == PhaseType::Dinner_2nd;
    Set("Work", phase == PhaseType::Work);
    Set("Meal", isMeal);
    Set("Sleep", phase == PhaseType::Sleep);
    // Rings only between two known phases: Work to Dinner_1st rings the meal bell, but none to
    // Work is silent. Any phase other than a meal or Work gets the sleep bell.
    if (moods.phase && phase && phase != moods.phase) {
        const char* bell = isMeal ? "MealBellSound" : phase == PhaseType::Work ? "WorkBellSound" : "SleepBellSound";
        AudioClipPlayback{Assets::Get().Find<AudioClipConfig>(bell)}.Play();
    }
    moods.phase = phase;

    const auto* generator = MainModuleController::Current();
    const auto* storm = ServicesRegistry::Get<SandStormMechanicController>();
    Set("Power", generator && generator->Active());
    const bool isStorm = storm && storm->IsActive();
    Set("Storm", isStorm);
    // Set only when a storm begins or ends. Setting it on each pass, as with Storm, would
    // overwrite what others set in between.
    if (std::exchange(moods.isStorm, isStorm) != isStorm) Set("Danger", isStorm);  // small games have their own
}

}  // namespace

StackState InitMoods() {
    return [] {
        Moods& moods = Frame::Get().Own<Moods>();
        // Ends what an earlier run subscribed, so that Follow isn't repeated twice over.
        moods.life.Renew();
        Set("Day", true);
        Message::Receive<LoadGameModeMessage>().Subscribe(moods.life, [&moods] {
            Set("Danger", false);
            moods.phase = {};
        });
        Frame::Get().Every(moods.life, 0.5, [&moods] { Follow(moods); });
    };
}

}  // namespace dawn
