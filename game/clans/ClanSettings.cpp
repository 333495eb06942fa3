/*
 * Checks and looks up what designers set for clans, and runs the daily allowance that raids and
 * support both use. Banner names come out of the server's text in ClanBanner::Parse and become
 * sprites with the help of the registered IClanBannerProvider. A DailyAllowance has to be loaded
 * before Run, which either takes up the saved timer or fills the allowance anew.
 */
#include "game/clans/ClanSettings.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "framework/core/ServicesRegistry.h"
#include "game/clans/ClanChat.h"

namespace dawn {

void ClanSettings::Describe(Fields& fields) {
    FIELDS(nameCharacterLimit, allowedNameCharactersMask, defaultName, descriptionCharacterLimit,
           allowedDescriptionCharactersMask, defaultDescription, searchCharacterLimit, searchCharactersMask,
           defaultSearch, defaultIcon, defaultBackground);
    FIELD(bannerIcons, AtLeast(1));
    FIELD(bannerBackgrounds, AtLeast(1));
    FIELD(recruitmentOptions, AtLeast(1));
    FIELDS(maxPlayerCount, clanChangeAvailableAfterHours, clanCreateOrJoinAvailableAfterHours, syncIntervalInSeconds,
           delayFirstSync, introduction);
}

gameserver::TextRules RulesForClanTexts() {
    gameserver::TextRules rules;
    const auto* games = Assets::Get().FindUnique<GlobalGameConfigs>();
    if (!games || games->gameConfigs.empty()) return rules;
    // Just the first game config is read. Where several parts carry the same settings the last one
    // wins, and rules that no part sets keep their TextRules defaults.
    for (const auto& part : games->gameConfigs[0]->entityCreationInfos) {
        if (!part.config) continue;
        if (const auto* clans = part.config->GetComponent<ClanSettings>()) {
            rules.clanName = {clans->nameCharacterLimit, clans->allowedNameCharactersMask};
            rules.clanDescription = {clans->descriptionCharacterLimit, clans->allowedDescriptionCharactersMask};
        }
        if (const auto* chat = part.config->GetComponent<ClanChatSettings>()) {
            rules.chatLine = {chat->MessageLimit, chat->MessageMask};
        }
    }
    return rules;
}

int ClanSettings::IndexOfOption(int recruitmentLevel) const {
    const auto found = std::ranges::find(recruitmentOptions, static_cast<ERecruitmentOption>(recruitmentLevel));
    // With the options City1, City5, Closed, level 5 gives 1, while level 7, which is not listed,
    // gives 0.
    return found == recruitmentOptions.end() ? 0 : static_cast<int>(found - recruitmentOptions.begin());
}

int ClanSettings::GetClosedRecruitmentOptions() const {
    constexpr int closed = static_cast<int>(ERecruitmentOption::Closed);
    // IndexOfOption alone would answer 0 for a missing Closed, and that would pass for the first
    // option.
    return std::ranges::count(recruitmentOptions, ERecruitmentOption::Closed) > 0 ? IndexOfOption(closed) : closed;
}

std::vector<std::string> ClanSettings::Validate() const {
    std::vector<std::string> problems;
    if (std::ranges::count(bannerIcons, defaultIcon, &BannerSpriteSettings::type) == 0)
        problems.emplace_back("В массиве иконок баннеров отсутствует дефолтная!");
    if (std::ranges::count(bannerBackgrounds, defaultBackground, &BannerSpriteSettings::type) == 0)
        problems.emplace_back("В массиве бекграундов баннеров отсутствует дефолтный!");
    return problems;
}

// ---- banners ----

static SpriteSource FindOrDefault(const std::vector<BannerSpriteSettings>& all, const std::string& name,
                                  const std::string& usual) {
    // An entry with an empty sprite counts as missing, so the usual name is tried next. If that
    // fails too, the result is an empty SpriteSource.
    for (const std::string& wanted : {name, usual}) {
        const auto found = std::ranges::find(all, wanted, &BannerSpriteSettings::type);
        if (found != all.end() && !found->sprite.IsEmpty()) return found->sprite;
    }
    return {};
}

ClanBanner ClanBanner::Parse(const std::string& text) {
    if (const size_t end = text.find('|'); end != text.npos) {
        // In "Wolf|Sand" end is 4 and there is no second bar, so the length comes out huge and
        // substr cuts it to "Sand". In "Wolf|Sand|x" it is 9 - 4 - 1 = 4, which drops the third
        // part.
        return {text.substr(0, end), text.substr(end + 1, text.find('|', end + 1) - end - 1)};
    }
    const auto* provider = ServicesRegistry::Get<IClanBannerProvider>();
    if (!provider) return {};
    return {provider->BannerSettings().defaultIcon, provider->BannerSettings().defaultBackground};
}

SpriteSource ClanBanner::Icon() const {
    const auto* provider = ServicesRegistry::Get<IClanBannerProvider>();
    if (!provider) return {};
    const ClanSettings& settings = provider->BannerSettings();
    return FindOrDefault(settings.bannerIcons, icon, settings.defaultIcon);
}

SpriteSource ClanBanner::Background() const {
    const auto* provider = ServicesRegistry::Get<IClanBannerProvider>();
    if (!provider) return {};
    const ClanSettings& settings = provider->BannerSettings();
    return FindOrDefault(settings.bannerBackgrounds, background, settings.defaultBackground);
}

// ---- allowances ----

void DailyAllowance::Run(Lifetime& life, int limit, int hour) {
    const auto renew = [this, &life, limit, hour] { Run(life, limit, hour); };
    // While the saved timer still runs, what is left stays as it is and the timer just gets its
    // callback again. A changed limit counts from the next renewal.
    if (timer.Get() && timer.Get()->IsActive() && timer.Get()->FinishTime() > TimeSystem::Get().DateTimeNow()) {
        return timer.Get()->Restart(life, renew);
    }
    const DateTime now = TimeSystem::Get().DateTimeNow();
    // With hour 15, a run at 10:00 sets next to 15:00 today, and one at 15:00 or later to 15:00
    // tomorrow.
    DateTime next = now.Date() + TimeSpan::FromHours(hour);
    if (next <= now) next = next + TimeSpan::FromDays(1);
    left = limit;
    timer = TimeSystem::Get().AddTimer(life, next - TimeSpan::FromDays(1), next, renew);
}

void DailyAllowance::Save(SaveStream& s) {
    s(left);
    std::shared_ptr<SimpleTimer> saved = timer;
    s.ObjectIfExists(saved);
    timer = std::move(saved);
}

}  // namespace dawn
