/*
 * Covers the city with two curtains or one full cover, as the mode given to Show demands. OnShow
 * switches on the parts for that mode and starts a single tween, bound to showing, for the
 * curtains or the alpha of the cover. Its callback decides what follows: hiding the screen,
 * waiting for a scenario, or a sound.
 */
#include "game/screens/intro/IntroScreen.h"

#include "engine/scene/RectTransform.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/motions/Motions.h"
#include "game/screens/intro/DialogueScreen.h"

namespace dawn {

void IntroScreen::OnShow(int mode) {
    const bool hasCurtains = mode == PartialOpening || mode == FullOpening;
    top->Owner().SetActive(hasCurtains);
    bottom->Owner().SetActive(hasCurtains);
    fullscreen->SetActive(!hasCurtains);
    switch (mode) {
        case PartialOpening: return Open(0, partialPercent, partiallyOpenTime, [this] { OpenUnlessSomebodyWill(); });
        // Begins where the partial opening ends, so that the curtains go on without a jump.
        case FullOpening: return Open(partialPercent, 1, fullOpenTime, [this] { Hide(); });
        case FadeIn: return Fade(1, 0, [this] { Hide(); });
        // Nothing hides the screen after a fade-out: the cover stays, with its line, over whatever
        // is changed behind it.
        case FadeOut_Cacti: fullscreenText->SetText(cactiText.Localize()); return Fade(0, 1, {});
        case FadeOut_Crash:
            fullscreenText->SetText(crashText.Localize());
            return Fade(0, 1, [this] { crashSound.Play(); });
    }
}

void IntroScreen::OpenScreen(float percent) {
    // Pins a curtain to its edge and slides it out by its pivot. With a height of 1000,
    // centerHeight 0.5 and 0.3 open, each is 500 high and 150 of that lies outside. At 0 they
    // meet, at 1 both are out.
    auto place = [&](SceneObject& curtain, float edge, float pivot, float share) {
        RectTransform& rect = curtain.MakeRect();
        rect.anchorMin = {0, edge};
        rect.anchorMax = {1, edge};
        rect.pivot = {0.5f, pivot};
        rect.anchoredPosition = {};
        rect.sizeDelta = {20, Owner().MakeRect().Size().y * share};
    };
    place(top->Owner(), 1, 1 - percent, 1 - centerHeight);
    place(bottom->Owner(), 0, percent, centerHeight);
}

void IntroScreen::Open(float from, float to, float seconds, Callback<void()> onOpen) {
    OpenScreen(from);
    To([from] { return from; }, [this](float now) { OpenScreen(now); }, to, seconds)
        .SetEase(openEase)
        .OnComplete(std::move(onOpen))
        .Play(showing);
}

void IntroScreen::Fade(float from, float to, Callback<void()> onEnd) {
    auto& cover = fullscreen->GetOrAdd<CanvasGroup>();
    cover.alpha = from;
    FadeTo(&cover, to, fadeTime).SetEase(fadeEase).OnComplete(std::move(onEnd)).Play(showing);
}

// A city behind half-closed curtains would be a sad sight, should the scenario that opens them never come.
void IntroScreen::OpenUnlessSomebodyWill() {
    // Asks again after each span of patience, so a scenario that is active at first but ends
    // without opening the curtains is noticed too. No Tutorial service counts as no scenario.
    Frame::Get().Every(showing, patience, [this] {
        const auto* tutorial = ServicesRegistry::Get<Tutorial>();
        if (!tutorial || !tutorial->IsAnyScenarioActive()) Show(static_cast<int>(FullOpening));
    });
}

void IntroScreen::Describe(Fields& fields) {
    FIELD(centerHeight, Between(0, 1));
    FIELD(partialPercent, Between(0, 1));
    FIELDS(partiallyOpenTime, fullOpenTime, patience, top, bottom, openEase, fullscreen, fadeTime, fadeEase,
           fullscreenText, cactiText, crashText, crashSound);
}

void RegisterIntroScreens(Types& types) {
    AddScreen<IntroScreen>(types, Screens::IntroScreen, {.allowOther = true});
    RegisterDialogueScreens(types);
}

}  // namespace dawn
