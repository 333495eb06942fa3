#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/core/SequenceSSM.h"
#include "framework/scenarios/Dialogue.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/skins/SkinSwitcher.h"

namespace dawn {

// Shows what somebody says. His picture is on his side.
class PhrasePanel : public UIElement<PhraseInfo> {
public:
    Handle<Image> picture;
    Handle<SceneObject> characterInfo;   // the part with the picture in it
    Handle<SceneObject> nameBackground;  // has his colour
    Handle<Label> nameText, phraseText;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const PhraseInfo& phrase) override;
    virtual void SetText(const std::string& content) { phraseText->SetText(content); }
    virtual void SetCharacterPosition(CharacterPosition position);

private:
    SpriteLoader portrait;
};

// A phrase in a column of several.
class LongreadPhrasePanel : public PhrasePanel {
public:
    Handle<Image> smallPicture;
    float regularFontSize = 40, smallFontSize = 32, fadeTime = 0.4f;
    int symbolsThreshold = 150;  // a phrase of so many letters or more is written smaller

    // Fades the phrase to make room for the later ones.
    void Fade();
    void Describe(Fields& fields) override;

protected:
    void OnShow(const PhraseInfo& phrase) override;
    void SetText(const std::string& content) override;

private:
    SpriteLoader smallPortrait;
};

// A phrase that stands alone. Whoever goes on talking stays; another comes in from his side.
class SinglePhrasePanel : public PhrasePanel {
public:
    float offset = -160, animationTime = 0.25f;
    Ease animationEase = Ease::OutQuad;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const PhraseInfo& phrase) override;
    void OnHide() override { last = {}; }
    void SetCharacterPosition(CharacterPosition position) override;

private:
    PhraseInfo last;
    bool skipAnimation = false;
};

// A dialogue, phrase by phrase. A tap anywhere goes on, and it closes after the last one.
class DialogueScreen : public UIElement<Dialogue> {
public:
    Handle<Image> notSkippableGradient, skippableGradient;  // below the phrases
    Handle<Button> continueButton, skipButton;
    AudioClipPlayback phraseSound;  // played when nobody speaks the phrase
    float scrollSpeed = 10;
    float width = 1020, bottom = 164;  // of the column in which they stand

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow(Dialogue& dialogue) override;
    void OnHide() override;

private:
    StackStates States(const Dialogue& dialogue);
    void ShowPhrase(ScreenMode mode, const PhraseInfo& phrase, size_t index);
    void ResetPhrases();
    void ReleaseTime();
    void Mumble(const PhraseInfo& phrase);
    template <class Panel>
    Panel& TakePanel();
    void Scroll(float share);

    std::vector<Handle<LongreadPhrasePanel>> panels;  // the ones in use come first
    Handle<SinglePhrasePanel> singlePanel;
    Handle<SceneObject> column;  // hangs from its top, which climbs as phrases come
    std::shared_ptr<SequenceSSM> ssm;
    Lifetime speaking;
    bool holdsTime = false;  // the time of the city stands still, so that nobody grows hungry meanwhile
};

// Registers also the letter that can only be closed once it has been read.
void RegisterDialogueScreens(Types& types);

}  // namespace dawn
