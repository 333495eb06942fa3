#pragma once

#include "engine/canvas/Controls.h"
#include "engine/input/Handlers.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/scenarios/Dialogue.h"
#include "framework/ui/PanelsLayout.h"

namespace dawn {

// Somebody says something. The picture is on his side.
class PhrasePanel : public UIElement<PhraseInfo> {
public:
    Handle<Image> leftPicture, rightPicture;
    Handle<Label> nameText, phraseText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const PhraseInfo& phrase) override;

private:
    SpriteLoader picture;
};

// A dialogue, phrase by phrase. A tap anywhere goes on, and it closes after the last one.
class DialogueScreen : public UIElement<Dialogue>, public IPointerClickHandler {
public:
    Handle<PanelsLayout<PhrasePanel>> phrases;
    Handle<Button> skipButton;
    AudioClipPlayback phraseSound;
    int longreadPhrases = 3;  // that are to be seen at the same time

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(Dialogue& dialogue) override;
    void OnHide() override;

private:
    void ShowPhrase();

    Handle<const Dialogue> dialogue;
    size_t chapter = 0, phrase = 0;
};

}  // namespace dawn
