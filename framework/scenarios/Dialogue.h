#pragma once

#include "engine/content/Asset.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/localization/LocalizableText.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

// Who talks.
class Character : public Asset {
public:
    SpriteSource picture;
    LocalizableText name;
    Color nameColor = Color::Hex(0xFFE0A3);
    void Describe(Fields& fields) override;
};

#define CHARACTER_POSITIONS(X) X(Left, 0) X(Right, 1)
NAMED_ENUM(CharacterPosition, int32_t, CHARACTER_POSITIONS)

#define DIALOGUE_MODES(X) X(Longread, 0) /* phrases pile up */ X(SinglePanel, 1) /* one at a time */
NAMED_ENUM(DialogueMode, int32_t, DIALOGUE_MODES)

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
    bool skippable = false;
    DialogueMode mode = DialogueMode::Longread;
    std::vector<std::vector<PhraseInfo>> chapters;  // each begins on an empty screen
    void Describe(Fields& fields) override;
};

// Goes on when the player has read it, or skipped it.
class DialogueState : public InterruptibleState {
public:
    explicit DialogueState(Handle<const Dialogue> dialogue) : dialogue(std::move(dialogue)) {}

private:
    void PerformState(IStackStateMachine& machine) override;
    const Handle<const Dialogue> dialogue;
};

}  // namespace dawn
