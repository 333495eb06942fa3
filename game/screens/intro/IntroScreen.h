#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/motion/Ease.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/UIElement.h"

namespace dawn {

class Types;

// Curtains that open on the city, and a cover that fades in or out with a line on it. Scenarios show it with a mode.
class IntroScreen : public UIElement<int> {
public:
    enum Mode { PartialOpening = 0, FadeOut_Cacti = 1, FadeIn = 2, FullOpening = 3, FadeOut_Crash = 4 };

    float centerHeight = 0.5f;  // how much of the height belongs to the lower curtain
    float partialPercent = 0.3f, partiallyOpenTime = 1.5f, fullOpenTime = 1.5f;
    float patience = 3;  // so long it waits for a scenario to go on from the partial opening; then it opens by itself
    Handle<Image> top, bottom;
    Handle<SceneObject> fullscreen;
    Ease openEase = Ease::InOutQuad;
    float fadeTime = 1;
    Ease fadeEase = Ease::OutQuad;
    Handle<Label> fullscreenText;
    LocalizableText cactiText, crashText;
    AudioClipPlayback crashSound;

    // Puts the curtains where they are when they are open by that share, from 0 to 1.
    void OpenScreen(float percent);

    void Describe(Fields& fields) override;

protected:
    void OnShow(int mode) override;

private:
    void Open(float from, float to, float seconds, Callback<void()> onOpen);
    void Fade(float from, float to, Callback<void()> onEnd);
    void OpenUnlessSomebodyWill();
};

void RegisterIntroScreens(Types& types);

}  // namespace dawn
