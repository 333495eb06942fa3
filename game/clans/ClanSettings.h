#pragma once

#include <string>
#include <vector>

#include "framework/assets/SpriteLoader.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/time/TimeSystem.h"
#include "gameserver/TextRules.h"

namespace dawn {

// Who may join a clan: those who have reached that city.
#define RECRUITMENT_OPTIONS(X)                                                                                      \
    X(City1, 1) X(City2, 2) X(City3, 3) X(City4, 4) X(City5, 5) X(City6, 6) X(City7, 7) X(City8, 8) X(City9, 9)     \
    X(City10, 10) X(City11, 11) X(City12, 12) X(City13, 13) X(City14, 14) X(City15, 15) X(City16, 16) X(City17, 17) \
    X(City18, 18) X(City19, 19) X(Closed, 1000)
NAMED_ENUM(ERecruitmentOption, int32_t, RECRUITMENT_OPTIONS)

struct BannerSpriteSettings {
    std::string type;  // its name, which the server keeps
    SpriteSource sprite;
    void Describe(Fields& fields) { FIELDS(type, sprite); }
};

struct ClanSettings : SettingsComponent {
    // What players may write. The patterns count for each letter they type.
    int nameCharacterLimit = 20;
    std::string allowedNameCharactersMask = "[a-zA-Z ]{1,20}", defaultName = "New Clan";
    int descriptionCharacterLimit = 200;
    std::string allowedDescriptionCharactersMask = "[a-zA-Z.!? ]{0,200}", defaultDescription = "Input description...";
    int searchCharacterLimit = 20;
    std::string searchCharactersMask = "[a-zA-Z]{1,20}", defaultSearch;

    std::string defaultIcon, defaultBackground;
    std::vector<BannerSpriteSettings> bannerIcons, bannerBackgrounds;
    std::vector<ERecruitmentOption> recruitmentOptions;  // in the order in which the player steps through them
    int maxPlayerCount = 10;
    int clanChangeAvailableAfterHours = 24, clanCreateOrJoinAvailableAfterHours = 24;
    int syncIntervalInSeconds = 60, delayFirstSync = 10;
    Handle<const EntityBuilder> introduction;  // the scenario by which players meet clans

    // The index of that level's option, or of the first one where the level is none of them.
    int IndexOfOption(int recruitmentLevel) const;
    // The index of the option Closed, 1000 if it is not there.
    int GetClosedRecruitmentOptions() const;
    // Lists what designers got wrong.
    std::vector<std::string> Validate() const;
    void Describe(Fields& fields) override;
};

// What the game's own server lets players write: the same as their screens do.
gameserver::TextRules RulesForClanTexts();

// Knows what banners can look like. A registered service.
class IClanBannerProvider {
public:
    virtual ~IClanBannerProvider() = default;
    virtual const ClanSettings& BannerSettings() const = 0;
};

// A clan is known by a picture on a background. The server keeps both as one text: "Wolf|Sand".
struct ClanBanner {
    std::string icon, background;

    // Makes a banner of the server's text. Any other text gives the usual banner.
    static ClanBanner Parse(const std::string& text);
    std::string ToString() const { return icon + "|" + background; }
    // These two are the usual ones where this game does not know the name.
    SpriteSource Icon() const;
    SpriteSource Background() const;
    bool operator==(const ClanBanner&) const = default;
};

// Something that the player can do so many times a day. He gets it back at a fixed hour.
struct DailyAllowance {
    Property<int> left{0};
    Property<std::shared_ptr<SimpleTimer>> timer;  // to the next renewal

    void Run(Lifetime& life, int limit, int hour);
    void Save(SaveStream& s);
};

}  // namespace dawn
