#include "game/account/Avatars.h"

#include "framework/core/ServicesRegistry.h"
#include "game/account/PersonalAccountController.h"

namespace dawn {

static PersonalAccountController& Account() { return *ServicesRegistry::Get<PersonalAccountController>(); }

std::string PlayerAvatar::Name() const { return Account().PlayerName(); }
int PlayerAvatar::PortraitIndex() const { return Account().PlayerPortraitIndex(); }
SpriteSource PlayerAvatar::Portrait() const { return Account().GetPortraitAtIndex(PortraitIndex()); }

SpriteSource CustomizableAvatar::Portrait() const { return Account().GetPortraitAtIndex(portraitIndex); }

}  // namespace dawn
