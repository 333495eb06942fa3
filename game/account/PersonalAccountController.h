#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/random/Random.h"
#include "engine/reactive/Property.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/entities/EntityController.h"

namespace dawn {

// Names of rivals that the game makes up.
class LeaderboardBotNameSettings : public Asset {
public:
    std::vector<std::string> names;

    // The nearest one for an index that there isn't.
    const std::string& GetNameAtIndex(int index) const;
    int GetRandomNameIndex(Random& random) const { return random.Int(0, static_cast<int>(names.size())); }
    void Describe(Fields& fields) override { FIELDS(names); }
};

struct PersonalAccountSettings : SettingsComponent {
    std::string defaultBotName = "outcast_";
    std::vector<std::string> playerNames;  // with a few letters of the player's id behind
    SpriteSource defaultPortrait;
    std::vector<SpriteSource> portraits;
    Handle<LeaderboardBotNameSettings> botNames;

    void Describe(Fields& fields) override;
};
struct PersonalAccountStatus : Component {
    Property<int> portraitIndex{0};
    Property<std::string> name;
    Property<bool> customName{false};
    bool initialized = false;
    void Save(SaveStream& s) override;
};

// Other players see the profile. The client of the game server registers as this service.
class IProfileServer {
public:
    virtual ~IProfileServer() = default;
    // 0 when the server took it, or else its error.
    virtual Task<int> UpdateProfile(std::string name, int avatarIndex) = 0;
};

// How other players see this one: by a name and a portrait. It also lends both to rivals that the game makes up.
class PersonalAccountController : public EntityController {
public:
    static constexpr int DefaultAvatarIndex = -1;
    static constexpr int LongestName = 20;
    // Makes a name of what was typed: what others can see of it, in one line of LongestName at most. It may be empty.
    static std::string AsName(std::string_view typed);

    const Property<std::string>& PlayerName() const { return status->name; }
    // Whether the player has chosen the name himself.
    const Property<bool>& CustomPlayerName() const { return status->customName; }
    const Property<int>& PlayerPortraitIndex() const { return status->portraitIndex; }
    void SetName(const std::string& name, bool pickedByUser);
    std::string GenerateDefaultName(const std::string& userId) const;
    // Asks the server first, where there is one, and gives its error or 0. A name without anything to see leaves the
    // old one.
    Task<int> UpdateProfile(std::string name, int avatarIndex);

    const PersonalAccountSettings& Settings() const { return *settings; }
    const SpriteSource& GetPortraitAtIndex(int index) const;
    int GetRandomPortraitIndex(Random& random = Random::Engine()) const;
    // Draws the number that stands behind the name of a rival.
    int GenerateDefaultNumber(Random& random = Random::Engine()) const { return random.Int(100, 9999); }

    void SetEntity(Entity& e) override;
    void OnAfterCreated() override { Load(); }
    void OnAfterLoaded() override { Load(); }

private:
    void Load();

    const PersonalAccountSettings* settings = nullptr;
    PersonalAccountStatus* status = nullptr;
};

}  // namespace dawn
