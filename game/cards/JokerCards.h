#pragma once

#include "framework/entities/EntityController.h"
#include "game/cards/CardConfig.h"
#include "game/resources/Currency.h"

// Jokers become cards of any hero that is as rare as they are.
namespace dawn {

class Types;

class JokerCardConfig : public Asset {
public:
    LocalizableText title;
    SpriteSource picture;
    int costInGems = 0;
    void Describe(Fields& fields) override;
};

struct JokerCardSettings : SettingsComponent {
    Handle<JokerCardConfig> rare, epic;
    JokerCardConfig* GetConfig(CardRarity rarity) const;
    void Describe(Fields& fields) override;
};

// The joker cards that belong to the account, whatever the city.
class JokerCardController : public EntityController {
public:
    void SetEntity(Entity& e) override;
    JokerCardConfig* GetConfig(CardRarity rarity) const { return settings ? settings->GetConfig(rarity) : nullptr; }

private:
    const JokerCardSettings* settings = nullptr;
};

// Which of them become shards, and whose; `None` where the player has still to choose. The exchange popup takes it.
struct JokerExchange {
    Currency jokerType = Currency::JokerRare;
    CardID card = CardID::None;
};

// Raises an ArgumentError for a rarity that has no jokers.
Currency ToJoker(CardRarity rarity);

void RegisterJokerCards(Types& types);

}  // namespace dawn
