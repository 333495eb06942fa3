#pragma once

#include "framework/localization/LocalizableText.h"

// The placeholders that writers use in all features. Their values are texts, numbers, amounts or functions:
//
//     done.Localize({Tokens::Module(kitchen.name), Tokens::Time([&] { return TwoSectionsTime(timer.TimeLeft()); })})
namespace dawn::Tokens {

Token Amount(TokenValue value);        // [amount]: of anything
Token Source(TokenValue value);        // [source]: where something comes from, such as a module
Token Module(TokenValue value);        // [module]: its name
Token Facility(TokenValue value);      // [facility]: a piece of a module's equipment
Token Level(TokenValue value);         // [level]: of anything
Token Resource(TokenValue value);      // [resource]: a currency's name
Token Time(TokenValue value);          // [time]: a length of time
Token AwayTime(TokenValue value);      // [awayTime]: how long the player was away
Token OfflineTime(TokenValue value);   // [offlineTime]: the part of it that brought income
Token OfflineLimit(TokenValue value);  // [offlineLimit]: the longest that can
Token Card(TokenValue value);          // [card]: a hero's name
Token Agent(TokenValue value);         // [agent]: a survivor's name
Token Event(TokenValue value);         // [event]: its name
Token Chips(TokenValue value);         // [chips]: what an event's chips are called
Token Center(TokenValue value);        // [center]: a city's name
Token Rarity(TokenValue value);        // [rarity]
// [name]: of a player, who chose it. It shows letter for letter, whatever marks are in it.
Token Name(TokenValue value);

// Adds one token to a list.
TokenList Append(TokenList tokens, Token token);

}  // namespace dawn::Tokens
