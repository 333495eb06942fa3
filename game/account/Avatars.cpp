/*
 * Looks names and portraits up in the PersonalAccountController at the time of the call, so a bot
 * stores mere indices and the player appears under the current name. That controller must be
 * registered before any of this is used.
 */
#include "game/account/Avatars.h"

#include "framework/core/SaveStream.h"
#include "framework/core/ServicesRegistry.h"
#include "game/account/PersonalAccountController.h"

namespace dawn {

static PersonalAccountController& Account() { return *ServicesRegistry::Get<PersonalAccountController>(); }

std::string PlayerAvatar::Name() const { return Account().PlayerName(); }
int PlayerAvatar::PortraitIndex() const { return Account().PlayerPortraitIndex(); }
SpriteSource PlayerAvatar::Portrait() const { return Account().GetPortraitAtIndex(PortraitIndex()); }

SpriteSource CustomizableAvatar::Portrait() const { return Account().GetPortraitAtIndex(portraitIndex); }

BotAvatar BotAvatar::Make(bool isDefault) {
    BotAvatar bot;
    // A default bot gets just a number; its name and portrait indices stay at -1.
    if (isDefault) {
        bot.defaultNumber = Account().GenerateDefaultNumber();
    } else {
        bot.nameIndex = Account().Settings().botNames->GetRandomNameIndex(Random::Engine());
        bot.spriteIndex = Account().GetRandomPortraitIndex();
    }
    return bot;
}
std::string BotAvatar::Name() const {
    const PersonalAccountSettings& settings = Account().Settings();
    const std::string& name = nameIndex < 0 ? settings.defaultBotName : settings.botNames->GetNameAtIndex(nameIndex);
    // An index or number of -1 means that there is none. If the default name is "Player", number
    // 42 gives "Player42", while a bot with a name from the list gets no number.
    return defaultNumber < 0 ? name : name + std::to_string(defaultNumber);
}
SpriteSource BotAvatar::Portrait() const { return Account().GetPortraitAtIndex(spriteIndex); }
void BotAvatar::Save(SaveStream& s) { s(nameIndex, defaultNumber, spriteIndex); }

}  // namespace dawn
