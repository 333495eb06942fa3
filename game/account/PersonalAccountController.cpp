/*
 * Gives a player a name and a portrait and keeps both in a saved component. SetEntity fetches
 * settings and status, which Load and the getters dereference, so it has to run first. Load then
 * makes a default name or tidies the saved one. Later changes go through UpdateProfile, which
 * writes to the status after the server, if there is one, has agreed.
 */
#include "game/account/PersonalAccountController.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "engine/system/Hash.h"
#include "engine/text/VisibleLine.h"
#include "framework/entities/EntityRx.h"
#include "framework/session/UserIdService.h"

namespace dawn {

const std::string& LeaderboardBotNameSettings::GetNameAtIndex(int index) const {
    // Of three names, index 7 gives the last and -2 the first.
    return names.at(static_cast<size_t>(std::clamp(index, 0, std::max(0, static_cast<int>(names.size()) - 1))));
}

void PersonalAccountSettings::Describe(Fields& fields) {
    FIELDS(defaultBotName);
    // GenerateDefaultName picks an element of this list, so it must not be empty.
    FIELD(playerNames, AtLeast(1));
    FIELDS(defaultPortrait, portraits, botNames);
}

void PersonalAccountStatus::Save(SaveStream& s) {
    s(portraitIndex, name);
    // Older saves lack the flag, and it keeps its default of false.
    if (s.Since(2600)) s(customName);
    s(initialized);
}

void PersonalAccountController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<PersonalAccountSettings>();
    status = &e.GetOrAddComponent<PersonalAccountStatus>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

std::string PersonalAccountController::AsName(std::string_view typed) { return VisibleLine(typed, LongestName); }

void PersonalAccountController::Load() {
    // The exchange sets the flag and returns its old value, so a new account falls through to the
    // part below.
    if (std::exchange(status->initialized, true)) {
        const std::string name = AsName(status->name.Get());
        return SetName(name.empty() ? GenerateDefaultName(UserIdService::Get().UserId()) : name, status->customName);
    }
    SetName(GenerateDefaultName(UserIdService::Get().UserId()), false);
    // The field itself starts at 0, which would be the first portrait; -1 stands for the default
    // one.
    status->portraitIndex = DefaultAvatarIndex;
}

void PersonalAccountController::SetName(const std::string& name, bool pickedByUser) {
    status->name = name;
    status->customName = pickedByUser;
}

std::string PersonalAccountController::GenerateDefaultName(const std::string& userId) const {
    // The prefix is drawn anew on each call, while the five characters of the hash stay the same
    // for one id.
    return RandomElement(settings->playerNames) + Sha256(userId).substr(0, 5);  // the id itself is a secret
}

Task<int> PersonalAccountController::UpdateProfile(std::string name, int avatarIndex) {
    name = AsName(name);
    if (name.empty()) name = status->name;
    // Nothing has changed, so the server isn't asked.
    if (name == status->name.Get() && avatarIndex == status->portraitIndex) co_return 0;
    auto* server = ServicesRegistry::Get<IProfileServer>();
    const int error = server ? co_await server->UpdateProfile(name, avatarIndex) : 0;
    if (error != 0) co_return error;
    // The flag is worked out before SetName overwrites the old name. A new portrait alone leaves
    // it as it was, and once true it stays true here.
    SetName(name, status->customName || name != status->name.Get());
    status->portraitIndex = avatarIndex;
    co_return 0;
}

const SpriteSource& PersonalAccountController::GetPortraitAtIndex(int index) const {
    const int last = static_cast<int>(settings->portraits.size()) - 1;
    // With five portraits, index 9 gives number 4 and -1 the default. An empty list makes last -1,
    // which also ends here.
    if (index < 0 || last < 0) return settings->defaultPortrait;
    return settings->portraits[static_cast<size_t>(std::min(index, last))];
}

int PersonalAccountController::GetRandomPortraitIndex(Random& random) const {
    return settings->portraits.empty() ? DefaultAvatarIndex
                                       : random.Int(0, static_cast<int>(settings->portraits.size()));
}

}  // namespace dawn
