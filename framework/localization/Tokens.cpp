/*
 * Pairs placeholders with the values that fill them. The factories move a value into a Token
 * without reading it, so a function given as the value isn't called here; Name alone wraps its
 * value first.
 */
#include "framework/localization/Tokens.h"

#include "engine/text/Markup.h"

namespace dawn::Tokens {

Token Amount(TokenValue value) { return {"[amount]", std::move(value)}; }
Token Source(TokenValue value) { return {"[source]", std::move(value)}; }
Token Module(TokenValue value) { return {"[module]", std::move(value)}; }
Token Facility(TokenValue value) { return {"[facility]", std::move(value)}; }
Token Level(TokenValue value) { return {"[level]", std::move(value)}; }
Token Resource(TokenValue value) { return {"[resource]", std::move(value)}; }
Token Time(TokenValue value) { return {"[time]", std::move(value)}; }
Token AwayTime(TokenValue value) { return {"[awayTime]", std::move(value)}; }
Token OfflineTime(TokenValue value) { return {"[offlineTime]", std::move(value)}; }
Token OfflineLimit(TokenValue value) { return {"[offlineLimit]", std::move(value)}; }
Token Card(TokenValue value) { return {"[card]", std::move(value)}; }
Token Agent(TokenValue value) { return {"[agent]", std::move(value)}; }
Token Event(TokenValue value) { return {"[event]", std::move(value)}; }
Token Chips(TokenValue value) { return {"[chips]", std::move(value)}; }
Token Center(TokenValue value) { return {"[center]", std::move(value)}; }
Token Rarity(TokenValue value) { return {"[rarity]", std::move(value)}; }

Token Name(TokenValue value) {
    // The wrapper reads the value with the tokens at hand and passes the result through Literal,
    // so a player called "<b>" is shown as just that.
    return {"[name]", [value = std::move(value)](const TokenList& tokens) { return Literal(value.Read(tokens)); }};
}

// Works on its own copy, so a named list that a caller passes stays as it was.
TokenList Append(TokenList tokens, Token token) {
    tokens.push_back(std::move(token));
    return tokens;
}

}  // namespace dawn::Tokens
