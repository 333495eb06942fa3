#pragma once

#include "game/cards/CharacterCard.h"

// What the screen about one hero is opened with, and what it tells.
namespace dawn {

enum class CardInfoScreenMode { Default, Preview };

// Where a hero is only offered, the screen shows him without the player's buttons.
struct CardInfoScreenContext {
    Handle<CharacterCard> card;
    CardInfoScreenMode mode = CardInfoScreenMode::Default;

    static CardInfoScreenContext DefaultOpen(CharacterCard& card) { return {&card, CardInfoScreenMode::Default}; }
    static CardInfoScreenContext PreviewOpen(CharacterCard& card) { return {&card, CardInfoScreenMode::Preview}; }
};

// The player looks at a hero, and has too little to raise his level or his stars.
struct NotEnoughNitroMessage {};
struct NotEnoughStarLevelResourceMessage {};

}  // namespace dawn
