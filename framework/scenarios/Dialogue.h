#pragma once

#include "engine/content/Asset.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/core/SequenceSSM.h"
#include "framework/localization/LocalizableText.h"

namespace dawn {

// Who talks.
class Character : public Asset {
public:
    SpriteSource picture;
    bool hasSmallPicture = false;  // beside what he says, where phrases pile up
    SpriteSource smallPicture;
    LocalizableText name;
    Color nameColor = Color::Hex(0xFFE0A3);
    void Describe(Fields& fields) override;
};

#define CHARACTER_POSITIONS(X) X(Left, 0) X(Right, 1)
NAMED_ENUM(CharacterPosition, int32_t, CHARACTER_POSITIONS)

#define SCREEN_MODES(X) X(Longread, 0) /* phrases pile up */ X(SinglePanel, 1) /* one at a time */
NAMED_ENUM(ScreenMode, int32_t, SCREEN_MODES)

struct PhraseInfo {
    Handle<const dawn::Character> character;
    LocalizableText text;
    CharacterPosition picturePosition = CharacterPosition::Left;
    void Describe(Fields& fields);
};

// A short conversation, which the player taps through:
//
//     Dialogue: { Welcome: { skippable: true, mode: "SinglePanel", chapters: [[["Toni", "{welcome.first}"]]] } }
class Dialogue : public Asset {
public:
    using Chapter = std::vector<PhraseInfo>;

    bool skippable = false;
    ScreenMode mode = ScreenMode::Longread;
    std::vector<Chapter> chapters;  // each begins on an empty screen
    void Describe(Fields& fields) override;
};

// Goes on when the player has read it, or skipped it. It fails when the dialogue cannot be shown at all.
class DialogueState : public InterruptibleState {
public:
    explicit DialogueState(Handle<const Dialogue> dialogue) : dialogue(std::move(dialogue)) {}

private:
    void PerformState(IStackStateMachine& machine) override;
    void InterruptAndComplete(IStackStateMachine& machine) override { machine.StateFailed(*this); }
    const Handle<const Dialogue> dialogue;
};

// The same for those who await it, also over a screen that allows no others:
//
//     co_await PerformDialogue(*settings.farewell, loaded);
Task<> PerformDialogue(Handle<const Dialogue> dialogue, CancellationToken cancel = {});

}  // namespace dawn
