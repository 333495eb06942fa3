/*
 * Gives sounds to taps, switches and windows. InitUiSounds() returns a step that, when it runs,
 * subscribes to the uses of controls and to the UiManager's show and hide streams. Taps go through
 * PlayTap(), which looks for a sound by surface.
 */
#include "game/ui/UiSounds.h"

#include "engine/canvas/Controls.h"
#include "engine/canvas/Look.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/UiManager.h"

namespace dawn {

static void Play(const char* sound) { AudioClipPlayback{Assets::Get().Find<AudioClipConfig>(sound)}.Play(); }

namespace {
// Owned by the frame, so the subscriptions outlast the step that makes them.
struct Listening {
    Lifetime life;
};

// Plays the sound of what is under the finger: the control's own surface, or the nearest that it lies on.
void PlayTap(const Control& control) {
    const auto* sounds = Assets::Get().FindUnique<TapSounds>();
    if (!sounds) return Play("ClickSound");
    for (const SceneObject* object = &control.Owner(); object; object = object->Parent()) {
        const auto* image = object->Get<Image>();
        // The first image with a look decides, even if that look has no sound of its own: it then
        // gets `otherwise`, and the search goes no higher.
        if (image && image->look) return sounds->surfaces.GetOr(image->look->Name(), sounds->otherwise).Play();
    }
    sounds->otherwise.Play();
}
}  // namespace

StackState InitUiSounds() {
    return [] {
        Lifetime& life = Frame::Get().Own<Listening>().life;
        // Ends the subscriptions of an earlier run, or each tap would be heard twice.
        life.Renew();
        ControlUses().Subscribe(life, [](const Handle<Control>& control) {
            // The kind is asked before the name, so a toggle whose name starts with "close" still
            // sounds like a switch.
            if (As<Toggle>(control.Get())) Play("SwitchSound");
            else if (control->Owner().Name().starts_with("close")) Play("BackSound");
            else PlayTap(*control);
        });
        // Elements that allow others beside them open and close without a sound.
        auto isWindow = [](const Handle<UIElementBase>& element) { return !element->Info()->allowOther; };
        UiManager::Get().OnAfterShow().Where(isWindow).Subscribe(life, [] { Play("OpenSound"); });
        UiManager::Get().OnAfterHide().Where(isWindow).Subscribe(life, [] { Play("CloseSound"); });
    };
}

}  // namespace dawn
