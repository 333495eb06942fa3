/*
 * Ties the rare and epic jokers to their currencies and to the configs that content gives them.
 * The controller takes its settings from the entity it is set on, and GetConfig gives null until
 * then.
 */
#include "game/cards/JokerCards.h"

#include "engine/base/Errors.h"
#include "engine/base/Types.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/Entity.h"

namespace dawn {

void JokerCardConfig::Describe(Fields& fields) {
    FIELDS(title, picture);
    FIELD(costInGems, AtLeast(0));
}

JokerCardConfig* JokerCardSettings::GetConfig(CardRarity rarity) const {
    return rarity == CardRarity::Rare ? rare.Get() : rarity == CardRarity::Epic ? epic.Get() : nullptr;
}

void JokerCardSettings::Describe(Fields& fields) { FIELDS(rare, epic); }

void JokerCardController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<JokerCardSettings>();
}

Currency ToJoker(CardRarity rarity) {
    switch (rarity) {
        case CardRarity::Rare: return Currency::JokerRare;
        case CardRarity::Epic: return Currency::JokerEpic;
    }
    // Anything but Rare and Epic ends here, whereas GetConfig answers null for it.
    throw ArgumentError("rarity", "no joker is as rare");
}

void RegisterJokerCards(Types& types) {
    types.Add<JokerCardController>(21115);
    types.Add<JokerCardSettings>(21116);
    types.Add<JokerCardConfig>();
}

}  // namespace dawn
