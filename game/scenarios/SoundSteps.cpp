/*
 * Scenario steps that change what is heard, and one that switches the heat effect. Apart from
 * playing a clip, they share a base that looks up a service, tells it something and completes at
 * once, so the scenario doesn't wait for a fade to end. A step that makes things quieter also
 * leaves behind a way to undo that, for a scenario that is cut short.
 */
#include "engine/base/Types.h"
#include "framework/audio/AudioService.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/scenarios/GameScenarios.h"

namespace dawn {

namespace {

// The base of steps that only tell a service something, if it is there.
template <class Service>
struct TellingStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) final {
        if (auto* service = ServicesRegistry::Get<Service>()) Tell(*service);
        // An empty callback means there is nothing to make good. This is arranged before
        // StateCompleted, while the step is still the current one.
        if (const auto loudAgain = LoudAgain())
            WhenCutShort(machine, [loudAgain] {
                // The service is looked up again, since this runs much later and it may be gone by
                // then.
                if (auto* service = ServicesRegistry::Get<Service>()) loudAgain(*service);
            });
        machine.StateCompleted(*this);
    }
    virtual void Tell(Service& service) = 0;
    // What makes good for the step if the scenario never gets to the one that would.
    virtual Callback<void(Service&)> LoudAgain() const { return {}; }
};

struct PlayAudioClipStep : ScenarioStep {
    AudioClipPlayback sound;

    void Describe(Fields& fields) override { FIELDS(sound); }
    void PerformState(IStackStateMachine& machine) override {
        // Doesn't wait for the end of the clip: the next step begins while it sounds.
        sound.Play();
        machine.StateCompleted(*this);
    }
};

struct FadeAudioGroupStep : TellingStep<AudioService> {
    SettingsGroupId groupId = SettingsGroupId::Music;
    bool mute = false;
    float fadeTime = 2;

    void Describe(Fields& fields) override { FIELDS(groupId, mute, fadeTime); }
    void Tell(AudioService& audio) override {
        const SettingsGroup& group = audio.GetGroup(groupId);
        mute ? group.FadeMute(fadeTime) : group.FadeUnmute(fadeTime);
    }
    Callback<void(AudioService&)> LoudAgain() const override {
        if (!mute) return {};
        // Takes a copy of the id instead of `this`, so the callback doesn't depend on the step.
        // The way back takes 1 second, whatever `fadeTime` was.
        return [id = groupId](AudioService& audio) { audio.GetGroup(id).FadeUnmute(1); };
    }
};

struct SetBackgroundMusicStep : TellingStep<BackgroundMusicController> {
    MusicType type = MusicType::Main;
    void Describe(Fields& fields) override { FIELDS(type); }
    // Has no LoudAgain: a change of music silences nothing.
    void Tell(BackgroundMusicController& music) override { music.Set(type); }
};

struct SetBackgroundMusicVolumeStep : TellingStep<BackgroundMusicController> {
    float volume = 1;
    void Describe(Fields& fields) override { FIELD(volume, Between(0, 1)); }
    void Tell(BackgroundMusicController& music) override { music.SetVolume(volume); }
    Callback<void(BackgroundMusicController&)> LoudAgain() const override {
        // A volume of 0.3 is put back to 1 after a cut, not to what it was before the step. At 1
        // there is nothing to put back.
        if (volume >= 1) return {};
        return [](BackgroundMusicController& music) { music.SetVolume(1); };
    }
};

struct ToggleHeatEffectStep : TellingStep<IHeatEffectController> {
    bool isActive = true;
    void Describe(Fields& fields) override { FIELDS(isActive); }
    void Tell(IHeatEffectController& heat) override { heat.ToggleEffect(isActive); }
};

}  // namespace

void RegisterSoundSteps(Types& types) {
    types.Add<PlayAudioClipStep>();
    types.Add<FadeAudioGroupStep>();
    types.Add<SetBackgroundMusicStep>();
    types.Add<SetBackgroundMusicVolumeStep>();
    types.Add<ToggleHeatEffectStep>();
}

}  // namespace dawn
