#include "game/account/PersonalAccountController.h"

#include <algorithm>
#include <span>

#include "engine/random/Picks.h"
#include "engine/text/Text.h"
#include "framework/entities/EntityRx.h"
#include "framework/session/UserIdService.h"

namespace dawn {

const std::string& LeaderboardBotNameSettings::GetNameAtIndex(int index) const {
    return names.at(static_cast<size_t>(std::clamp(index, 0, std::max(0, static_cast<int>(names.size()) - 1))));
}

void PersonalAccountSettings::Describe(Fields& fields) {
    FIELDS(defaultBotName);
    FIELD(playerNames, AtLeast(1));
    FIELDS(defaultPortrait, portraits, botNames);
}

void PersonalAccountStatus::Save(SaveStream& s) {
    s(portraitIndex, name);
    if (s.Since(2600)) s(customName);
    s(initialized);
}

void PersonalAccountController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<PersonalAccountSettings>();
    if (!settings) throw InvalidOperation(e.ToString() + " has no PersonalAccountSettings");
    status = &e.GetOrAddComponent<PersonalAccountStatus>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

// ---- names ----

namespace {

struct CharacterRange {
    char32_t first, last;
};
// Controls, joiners, marks of direction, blanks that are no spaces, and what is no character at all.
constexpr CharacterRange unseen[] = {
    {0x00, 0x08},     {0x0E, 0x1F},     {0x7F, 0x84},     {0x86, 0x9F},     {0xAD, 0xAD},
    {0x034F, 0x034F}, {0x061C, 0x061C}, {0x115F, 0x1160}, {0x17B4, 0x17B5}, {0x180B, 0x180F},
    {0x200B, 0x200F}, {0x202A, 0x202E}, {0x2060, 0x206F}, {0x2800, 0x2800}, {0x3164, 0x3164},
    {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFD}, {0xE0000, 0xE0FFF},
};
constexpr CharacterRange spaces[] = {
    {0x09, 0x0D},     {0x20, 0x20},     {0x85, 0x85},     {0xA0, 0xA0},     {0x1680, 0x1680},
    {0x2000, 0x200A}, {0x2028, 0x2029}, {0x202F, 0x202F}, {0x205F, 0x205F}, {0x3000, 0x3000},
};

bool IsIn(std::span<const CharacterRange> ranges, char32_t character) {
    return std::ranges::any_of(ranges,
                               [=](const auto& range) { return range.first <= character && character <= range.last; });
}

}  // namespace

std::string PersonalAccountController::AsName(std::string_view typed) {
    std::string name;
    bool isAfterSpace = false;
    for (size_t place = 0, length = 0; place < typed.size();) {
        const char32_t character = NextCharacter(typed, place);
        if (IsIn(spaces, character)) isAfterSpace = !name.empty();
        if (IsIn(spaces, character) || IsIn(unseen, character)) continue;
        length += isAfterSpace ? 2 : 1;
        if (length > LongestName) break;
        if (std::exchange(isAfterSpace, false)) name += ' ';
        AppendCharacter(name, character);
    }
    return name;
}

void PersonalAccountController::Load() {
    if (std::exchange(status->initialized, true)) {
        const std::string name = AsName(status->name.Get());
        return SetName(name.empty() ? GenerateDefaultName(UserIdService::Get().UserId()) : name, status->customName);
    }
    SetName(GenerateDefaultName(UserIdService::Get().UserId()), false);
    status->portraitIndex = DefaultAvatarIndex;
}

void PersonalAccountController::SetName(const std::string& name, bool pickedByUser) {
    status->name = name;
    status->customName = pickedByUser;
}

std::string PersonalAccountController::GenerateDefaultName(const std::string& userId) const {
    return RandomElement(settings->playerNames) + userId.substr(0, 5);
}

Task<int> PersonalAccountController::UpdateProfile(std::string name, int avatarIndex) {
    name = AsName(name);
    if (name.empty()) name = status->name;
    if (name == status->name.Get() && avatarIndex == status->portraitIndex) co_return 0;
    auto* server = ServicesRegistry::Get<IProfileServer>();
    const int error = server ? co_await server->UpdateProfile(name, avatarIndex) : 0;
    if (error != 0) co_return error;
    SetName(name, status->customName || name != status->name.Get());
    status->portraitIndex = avatarIndex;
    co_return 0;
}

const SpriteSource& PersonalAccountController::GetPortraitAtIndex(int index) const {
    const int last = static_cast<int>(settings->portraits.size()) - 1;
    if (index < 0 || last < 0) return settings->defaultPortrait;
    return settings->portraits[static_cast<size_t>(std::min(index, last))];
}

int PersonalAccountController::GetRandomPortraitIndex(Random& random) const {
    return settings->portraits.empty() ? DefaultAvatarIndex
                                       : random.Int(0, static_cast<int>(settings->portraits.size()));
}

}  // namespace dawn
