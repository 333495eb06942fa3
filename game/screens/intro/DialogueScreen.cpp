/*
 * Plays a dialogue as a chain of states: a chapter first clears the phrases, then one state shows
 * each phrase and the next waits for a tap. When the chain runs out the screen hides, and OnHide
 * gives back what OnShow took: the allowed input, the paused clock, the voice and the chain
 * itself. Panels are built when first needed and used again later; they stand in one column, whose
 * top Scroll lifts as it grows. A letter with a delayed close and a switch for a canvas are
 * registered along with them.
 */
#include "game/screens/intro/DialogueScreen.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Widgets.h"
#include "engine/models/figures/FigureLook.h"
#include "engine/motion/SceneTweens.h"
#include "engine/text/Text.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/input/InputController.h"
#include "framework/scenarios/Scenario.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/motions/Motions.h"

namespace dawn {

// ---- what somebody says ----

void PhrasePanel::OnShow(const PhraseInfo& phrase) {
    // Fade leaves this group at alpha 0, and the same panel serves again in a later chapter, so
    // showing has to bring it back.
    Owner().GetOrAdd<CanvasGroup>().alpha = 1;
    SetCharacterPosition(phrase.picturePosition);
    if (phrase.character) {
        portrait.image = picture.Get();
        portrait.LoadImmediate(phrase.character->picture);
        nameText->SetText(phrase.character->name.Localize());
        nameBackground->Get<Image>()->color = phrase.character->nameColor;
    }
    std::string content = phrase.text.Localize();
    // Drops the blank before an opening angle bracket: "one <" becomes "one<". The search goes on
    // from the erased place, where the bracket now stands.
    for (size_t at = content.find(" <"); at != std::string::npos; at = content.find(" <", at)) content.erase(at, 1);
    SetText(content);
}

// Puts picture, name and text on the speaker's side: his part goes first or last among its
// siblings, and on the right the negative scale mirrors the picture. OnShow calls this before it
// sets the text; SinglePhrasePanel adds the entrance here.
void PhrasePanel::SetCharacterPosition(CharacterPosition position) {
    const bool isLeft = position == CharacterPosition::Left;
    if (isLeft) characterInfo->SetSiblingIndex(0);
    else characterInfo->MoveToFront();
    picture->Owner().SetLocalScale({isLeft ? 1.0f : -1.0f, 1, 1});
    phraseText->align = isLeft ? Align::Left : Align::Right;
    nameBackground->Parent()->Get<LayoutGroup>()->align.x = isLeft ? 0 : 1;
}

void PhrasePanel::Describe(Fields& fields) { FIELDS(characterInfo, picture, nameBackground, nameText, phraseText); }

void LongreadPhrasePanel::OnShow(const PhraseInfo& phrase) {
    PhrasePanel::OnShow(phrase);
    const bool hasSmallPicture = phrase.character && phrase.character->hasSmallPicture;
    // Set both ways, since the panel may have shown a character with a small picture before.
    smallPicture->Owner().SetActive(hasSmallPicture);
    smallPortrait.image = smallPicture.Get();
    if (hasSmallPicture) smallPortrait.LoadImmediate(phrase.character->smallPicture);
}

void LongreadPhrasePanel::SetText(const std::string& content) {
    // Counts UTF-16 units, not bytes, so that letters of several bytes don't make a phrase seem
    // longer. With the default threshold of 150, a phrase of 149 units gets size 40 and one of 150
    // gets 32.
    const bool isLong = ToUtf16(content).size() >= static_cast<size_t>(symbolsThreshold);
    phraseText->size = isLong ? smallFontSize : regularFontSize;
    PhrasePanel::SetText(content);
}

void LongreadPhrasePanel::Fade() { FadeTo(&Owner().GetOrAdd<CanvasGroup>(), 0, fadeTime).Play(showing); }

void LongreadPhrasePanel::Describe(Fields& fields) {
    PhrasePanel::Describe(fields);
    FIELDS(smallPicture, regularFontSize, smallFontSize, symbolsThreshold, fadeTime);
}

void SinglePhrasePanel::OnShow(const PhraseInfo& phrase) {
    // Has to be known before last is overwritten, and before the base OnShow, which calls
    // SetCharacterPosition, where it is used. A phrase without a character is animated even if it
    // follows another such phrase.
    skipAnimation =
        last.character && last.character == phrase.character && last.picturePosition == phrase.picturePosition;
    last = phrase;
    PhrasePanel::OnShow(phrase);
}

void SinglePhrasePanel::SetCharacterPosition(CharacterPosition position) {
    PhrasePanel::SetCharacterPosition(position);
    auto& group = characterInfo->GetOrAdd<CanvasGroup>();
    const auto put = [this, &group](float share) { group.alpha = phraseText->color.a = share; };
    // Somebody new stays invisible until the tween starts in the next frame, so he isn't seen at
    // his final place first.
    put(skipAnimation ? 1 : 0);
    if (skipAnimation) return;
    // Its place is known after the next layout.
    Frame::Get().Next(showing, [this, put, &group, way = position == CharacterPosition::Right ? -offset : offset] {
        // Read only now, as home must be the place the layout gave. With the default offset of
        // -160, a speaker on the left starts 160 units left of home, is 80 away at a share of 0.5
        // and arrives at 1. On the right the sign turns, and he comes from the other side.
        Vector2& place = characterInfo->MakeRect().anchoredPosition;
        To([&group] { return group.alpha; },
           [put, way, &place, home = place.x](float share) {
               put(share);
               place.x = home + way * (1 - share);
           },
           1, animationTime)
            .SetEase(animationEase)
            .Play(showing);
    });
}

void SinglePhrasePanel::Describe(Fields& fields) {
    PhrasePanel::Describe(fields);
    FIELDS(offset, animationTime, animationEase);
}

// ---- the screen ----

namespace {

// Lasts until the player has read the phrase.
class PhraseState : public InterruptibleState {
public:
    explicit PhraseState(Stream<Unit> onSkip) : onSkip(std::move(onSkip)) {}

private:
    // Bound to running, so a tap completes only the state under way, not the later ones that hold
    // the same stream.
    void PerformState(IStackStateMachine& machine) override {
        onSkip.Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
    }
    const Stream<Unit> onSkip;
};

}  // namespace

void DialogueScreen::OnWake() {
    SceneObject& box = Widgets::Box("phrases", Owner());
    // The anchor is at the bottom of the screen but the pivot at the top of the column: as the
    // fitter makes it taller it grows downward, and Scroll then lifts it by moving the top.
    Widgets::Float(box, {0.5f, 0}, {0, bottom}, {width, 0}).pivot = {0.5f, 1};
    box.Add<SizeFitter>();
    box.SetSiblingIndex(0);
    column = &box;
}

void DialogueScreen::OnShow(Dialogue& dialogue) {
    // Shown again while a dialogue still runs: the old one is wound up first, so its sequence is
    // cancelled and its hold on the clock is released before new ones are taken.
    if (ssm) OnHide();
    // Also while a tutorial keeps the player from everything else.
    if (auto* input = ServicesRegistry::Get<InputController>()) input->AddAllowed(&Owner());
    notSkippableGradient->Owner().SetActive(!dialogue.skippable);
    skippableGradient->Owner().SetActive(dialogue.skippable);
    skipButton->Owner().SetActive(dialogue.skippable);
    skipButton->Clicks().Subscribe(showing, [this] { Hide(); });
    if (IAutoPilot::IsActive()) Frame::Get().AfterFrames(showing, 10, [this] { Hide(); });  // he knows the story
    Frame::Get().On(FrameStep::Late).Subscribe(showing, [this] { Scroll(Frame::Get().UnscaledStep() * scrollSpeed); });
    // Only a running clock is paused and noted in holdsTime. One that somebody else has paused is
    // left alone, so closing the dialogue doesn't start it against his will.
    if (auto* clock = IntradayTimeController::Current(); clock && !clock->IsPaused()) {
        clock->PauseTime();
        holdsTime = true;
        // People go on working: who leaves the talk open gets no day without a night.
        constexpr float Longest = 60;
        Frame::Get().After(showing, Longest, [this] { ReleaseTime(); });
    }
    // Stands for this showing alone: a callback that arrives after it has ended must not hide the
    // dialogue shown next.
    const CancellationToken thisTime(showing);
    auto sequence = std::make_shared<SequenceSSM>();
    sequence->SetCallback([this, thisTime](IStackStateMachine&) {
        if (!thisTime.IsCancelled()) Hide();
    });
    sequence->PushStates(States(dialogue));
    // Stored before Start, so that OnHide finds the sequence and lets go of it even if it runs out
    // at once.
    ssm = sequence;
    sequence->Start();
}

// Reached from the timer as well as from OnHide. The exchange clears the flag, so the clock is
// started once at most for each time this screen has paused it.
void DialogueScreen::ReleaseTime() {
    auto* clock = IntradayTimeController::Current();
    if (std::exchange(holdsTime, false) && clock) clock->RunTime();
}

void DialogueScreen::OnHide() {
    speaking.Renew();
    if (auto* mouth = Owner().Get<AudioSource>()) mouth->Stop();
    if (auto* input = ServicesRegistry::Get<InputController>()) input->RemoveAllowed(&Owner());
    ReleaseTime();
    // The member is emptied before Cancel, so whatever Cancel sets off no longer finds a running
    // sequence here.
    if (auto sequence = std::exchange(ssm, nullptr)) sequence->Cancel();
}

// Lays out the whole dialogue in advance. Chapters of two phrases and one give eight states:
// reset, show, wait, show, wait, then reset, show, wait.
StackStates DialogueScreen::States(const Dialogue& dialogue) {
    // The first taps may still be meant for what stood here before.
    constexpr double Glance = 0.4;
    // The limit is fixed once, when the states are made, and not for each phrase: with a start at
    // 10.0 seconds a tap at 10.3 is dropped and one at 10.4 counts. The skip button doesn't go
    // through this filter.
    const auto taps = continueButton->Clicks().Where(
        [seen = Frame::Get().UnscaledTime() + Glance](Unit) { return Frame::Get().UnscaledTime() >= seen; });
    StackStates states;
    for (const Dialogue::Chapter& chapter : dialogue.chapters) {
        states.emplace_back([this] { ResetPhrases(); });
        for (size_t i = 0; i < chapter.size(); ++i) {
            // The phrase is copied into the state, which runs long after this call, while the
            // dialogue is only borrowed here.
            states.emplace_back([this, mode = dialogue.mode, phrase = chapter[i], i] { ShowPhrase(mode, phrase, i); });
            states.emplace_back(std::make_shared<PhraseState>(taps));
        }
    }
    return states;
}

// Builds a panel inside the column. It stays there; callers keep the handle and show the panel
// again instead of building another.
template <class Panel>
Panel& DialogueScreen::TakePanel() {
    return static_cast<Panel&>(BuildPanel(std::make_shared<Panel>(), *column));
}

// The index counts within the chapter, so after a reset the phrases fill the panels from the first
// one again. A single panel ignores it and just replaces its phrase.
void DialogueScreen::ShowPhrase(ScreenMode mode, const PhraseInfo& phrase, size_t index) {
    if (mode == ScreenMode::SinglePanel) {
        if (!singlePanel) singlePanel = &TakePanel<SinglePhrasePanel>();
        singlePanel->Show(phrase);
    } else {
        // One new panel is enough, since the index starts at 0 and rises by one: it can reach the
        // size of the list but not pass it.
        if (index >= panels.size()) panels.emplace_back(&TakePanel<LongreadPhrasePanel>());
        panels[index]->Show(phrase);
        // Keeps the last three phrases in view: the one with index 3 fades panel 0, the one with
        // index 4 fades panel 1.
        if (index > 2) panels[index - 3]->Fade();
    }
    Mumble(phrase);
}

// Lets the speaker mumble in his own voice, for as long as it takes to say that.
void DialogueScreen::Mumble(const PhraseInfo& phrase) {
    auto& mouth = Owner().GetOrAdd<AudioSource>();
    mouth.Stop();
    mouth.output = NameOf(MixerGroupId::UI);
    const auto* picture = phrase.character ? Assets::Get().Find<Sprite>(phrase.character->picture.guid) : nullptr;
    // Without a character, or when his sprite isn't found, there is no figure to take a voice
    // from, so the general sound plays instead.
    if (!picture) return phraseSound.Play();
    const FigureLook& figure = FigureLook::Of(*picture);
    // Small figures sound higher, tall and heavy ones lower. The remainder of the Id adds -2 to 2,
    // so that similar people differ yet each keeps his own voice. A small figure of height 1.0
    // with Id 8 gets 1 + 4 + 3 - 2 = 6.
    const float higher = (1.05f - figure.height) * 20 + (figure.build == FigureBuild::Small ? 4 : 0) -
                         (figure.build == FigureBuild::Stout || figure.build == FigureBuild::Strong ? 2 : 0) +
                         static_cast<float>(static_cast<uint32_t>(phrase.character->Id()) % 5) - 2;
    AudioClipPlayback{Assets::Get().Find<AudioClipConfig>(figure.female ? "HighVoiceSound" : "LowVoiceSound")}.Play(
        &mouth, higher);
    // Reckoned from the bytes of the localized text: 50 bytes take 1.5 seconds. Short ones still
    // get 0.4, and from 80 bytes on it stays at 2.4.
    const double seconds = std::clamp(static_cast<double>(phrase.text.Localize().size()) * 0.03, 0.4, 2.4);
    // Calls off the stop still due from the phrase before, which would otherwise cut this one
    // short when the player taps quickly.
    speaking.Renew();
    Frame::Get().After(speaking, seconds, [&mouth] { mouth.Stop(); }, TimeKind::Unscaled);
}

void DialogueScreen::ResetPhrases() {
    if (singlePanel) singlePanel->Hide(TransitionMode::Force);
    for (const auto& panel : panels) panel->Hide(TransitionMode::Force);
    // Puts the top of the column back down, so the next chapter rises from below instead of
    // starting at the height of the last.
    column->MakeRect().anchoredPosition.y = bottom;
}

void DialogueScreen::Scroll(float share) {
    float& top = column->MakeRect().anchoredPosition.y;
    // Goes a part of the way to the height at which the lower end of the column rests at bottom.
    // With bottom 164, a height of 300 and the top at 264, a share of 0.16 adds 32 of the missing
    // 200. The clamp keeps a long frame from overshooting.
    top += (bottom + column->Rect()->Size().y - top) * std::clamp(share, 0.0f, 1.0f);
}

void DialogueScreen::Describe(Fields& fields) {
    FIELDS(notSkippableGradient, skippableGradient, continueButton, skipButton, phraseSound, scrollSpeed, width,
           bottom);
}

// ---- a letter ----

namespace {

// A letter that can't be closed before the player has had the time to read it.
class DialogueLetterIvy : public UIElement<>, public IBackButtonHandler {
    float mandatoryTime = 2;
    bool canClose = false;

    void OnShow() override {
        // Barred anew at each show; otherwise a letter opened a second time would still be
        // closable from the first.
        canClose = false;
        Frame::Get().After(showing, mandatoryTime, [this] { canClose = true; });
    }
    void OnBackButton() override {
        if (canClose) Hide();
    }
    void Describe(Fields& fields) override { FIELDS(mandatoryTime); }
};

// Switches its canvas off while a screen is open.
class CanvasDisabler : public Behaviour {
    Handle<Canvas> canvas;  // its own, unless another is set
    UiElementType screen = UiElementType::Unknown;

    void OnWake() override {
        const auto follow = [this](const Stream<Handle<UIElementBase>>& changes, bool isEnabled) {
            changes.Subscribe(UntilDestroyed(), [this, isEnabled](const Handle<UIElementBase>& element) {
                // Looked up at each change, so a canvas set later is respected too. Changes of
                // screens other than the chosen one are ignored.
                Canvas* shown = canvas ? canvas.Get() : Owner().Get<Canvas>();
                if (shown && element && element->Type() == screen) shown->SetEnabled(isEnabled);
            });
        };
        follow(UiManager::Get().OnAfterShow(), false);
        follow(UiManager::Get().OnAfterHide(), true);
    }
    void Describe(Fields& fields) override {
        Behaviour::Describe(fields);
        FIELDS(canvas, screen);
    }
};

}  // namespace

void RegisterDialogueScreens(Types& types) {
    types.Add<SinglePhrasePanel>();
    types.Add<LongreadPhrasePanel>();
    // The back button is kept from closing a dialogue, since it would get the player past one that
    // isn't skippable.
    AddScreen<DialogueScreen>(types, Screens::Dialogue, {.closesOnBack = false});
    AddScreen<DialogueLetterIvy>(types, Screens::DialogueLetterIvy);
    types.Add<CanvasDisabler>();
}

}  // namespace dawn
