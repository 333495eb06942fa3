#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/motion/Curve.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/presentation/Effects.h"
#include "framework/presentation/TweenConstructor.h"
#include "framework/ui/UIElement.h"

// What is heard when effects, animations, screens and the camera do something. Buttons and windows sound by themselves.
namespace dawn {

class AudioClipEffectHandler : public VisualEffectHandler {
public:
    AudioClipPlayback sound;

    void OnPlay(const IContext&) override { sound.Play(); }
    void Describe(Fields& fields) override;
};

class PlayAudioClipTweenHandler : public TweenHandler {
public:
    AudioClipPlayback playback;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

// Stands on a screen, and says what is heard when that comes and goes.
class AudioClipShowHideHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    AudioClipPlayback showClip, hideClip;
    TransitionMode showMode = TransitionMode::Any, hideMode = TransitionMode::Any;

    bool CanHandleShow(TransitionMode mode) const override { return Includes(showMode, mode); }
    bool CanHandleHide(TransitionMode mode) const override { return Includes(hideMode, mode); }
    void OnElementShown(UIElementBase&, TransitionMode) override { showClip.Play(); }
    void OnElementHidden(UIElementBase&, TransitionMode) override { hideClip.Play(); }
    void Describe(Fields& fields) override;
};

class PlayAudioClipOnClick : public Behaviour {
public:
    Handle<SceneObject> clickableObject;  // its own, unless another is set
    AudioClipPlayback playback;

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

// What a control that is held sounds like, beside the tap that all of them have: on its object, or below it.
class ControlSounds : public Behaviour {
public:
    AudioClipPlayback pressed, released;

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

// Plays its sound when somebody says so, a little later.
class AudioClipManualPlay : public Behaviour {
public:
    Handle<AudioSource> audioSource;  // none: that of the sound's group
    AudioClipPlayback playback;
    float delay = 0;

    void Play();
    void Stop();
    void Describe(Fields& fields) override;

private:
    Lifetime waiting;
};

// ---- how loud a source is ----

// Makes the source as loud as its curve says for the camera's zoom.
class AudioSourceVolumeZoomReactor : public Behaviour {
public:
    Handle<AudioSource> audioSource;  // on its own object, unless another is set
    Curve curve;

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

// Lets the source be heard only while a screen is open, or only while it isn't.
class AudioSourceVolumeUIReactor : public Behaviour {
public:
    Handle<AudioSource> audioSource;  // on its own object, unless another is set
    UiElementType screen = UiElementType::Unknown;
    bool invert = false;
    float fadeDuration = 1;
    Ease ease = Ease::InOutQuad;

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;

private:
    void Fade(float volume);
    Lifetime fading;
};

// ---- the music of a city ----

// Makes the music softer while one of these screens is open.
class BackgroundMusicScreenReactor : public Behaviour {
public:
    std::vector<UiElementType> nonCityScreens;

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
    void OnDestroy() override;
};

// Lets more of what lies around the city be heard, the further away the camera is.
class BackgroundMusicZoomReactor : public Behaviour {
protected:
    void OnStart() override;
    void OnDestroy() override;
};

}  // namespace dawn
