#include "game/ui/UiSounds.h"

#include "engine/canvas/Controls.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/UiManager.h"

namespace dawn {

static void Play(const char* sound) { AudioClipPlayback{Assets::Get().Find<AudioClipConfig>(sound)}.Play(); }

namespace {
struct Listening {
    Lifetime life;
};
}  // namespace

StackState InitUiSounds() {
    return [] {
        Lifetime& life = Frame::Get().Own<Listening>().life;
        life.Renew();
        ControlUses().Subscribe(life, [](const Handle<Control>& control) {
            if (As<Toggle>(control.Get())) Play("SwitchSound");
            else Play(control->Owner().Name().starts_with("close") ? "BackSound" : "ClickSound");
        });
        auto isWindow = [](const Handle<UIElementBase>& element) { return !element->Info()->allowOther; };
        UiManager::Get().OnAfterShow().Where(isWindow).Subscribe(life, [] { Play("OpenSound"); });
        UiManager::Get().OnAfterHide().Where(isWindow).Subscribe(life, [] { Play("CloseSound"); });
    };
}

}  // namespace dawn
