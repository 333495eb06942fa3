/*
 * Shows a few words with a sound and two parts that pop up, then hides by itself. ShowTriumph()
 * hands the words to the UiManager, and OnShow() starts the sound, the tweens and the timer, all
 * but the sound bound to this showing.
 */
#include "game/ui/Triumph.h"

#include "engine/frame/Frame.h"
#include "engine/motion/SceneTweens.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void ShowTriumph(std::string words) {
    // As an element that allows others, it also gets no window sounds from InitUiSounds().
    UiManager::Get().ShowUiElement(UiElementInfo::Of<TriumphView>({.allowOther = true}), std::move(words),
                                   {.force = true, .ignorePreparing = true});
}

void TriumphView::OnShow(const std::string& words) {
    text->SetText(words);
    sound.Play();
    for (const char* part : {"cup", "sign"}) {
        SceneObject* found = Owner().FindBelow(part);
        // Either part may be absent from the layout.
        if (!found) continue;
        found->SetLocalScale({0.3f, 0.3f, 1});
        ScaleTo(found, 1, 0.35f).SetEase(Ease::OutBack).SetTime(TimeKind::Unscaled).Play(showing);
    }
    Frame::Get().After(showing, seconds, [this] { Hide(); }, TimeKind::Unscaled);
    HideOnAnyClick(*this);
}

void TriumphView::Describe(Fields& fields) { FIELDS(text, sound, seconds); }

}  // namespace dawn
