#pragma once

#include <set>
#include <string>

#include "engine/base/Enums.h"
#include "engine/tasks/Script.h"

// Rewarded videos, and the consent that showing ads needs.
namespace dawn {

// What the service knows of the player once the consent form is done with.
struct AdsConfiguration {
    std::string countryCode;
    int consentRegion = 0;  // 1: the law asks for consent, 2: it does not, else not known
};

#define AD_EVENTS(X)                                                                               \
    X(Loaded, 0) X(LoadFailed, 1) X(Displayed, 2) X(DisplayFailed, 3) X(Clicked, 4) X(Rewarded, 5) \
    X(Hidden, 6) X(RevenuePaid, 7)
NAMED_ENUM(AdEventKind, int32_t, AD_EVENTS)

struct AdEvent {
    AdEventKind kind = AdEventKind::Loaded;
    std::string unit, format, network;
    double revenue = 0;  // in USD, with RevenuePaid
};

class IAds {
public:
    virtual ~IAds() = default;
    // This task always ends, for the game's first start waits for it.
    virtual Task<AdsConfiguration> Initialize() = 0;
    virtual void Load(const std::string& unit) = 0;
    virtual bool IsReady(const std::string& unit) const = 0;
    virtual void Show(const std::string& unit) = 0;
    // Events come in any order: a reward may come after the video was hidden, or never.
    virtual Stream<AdEvent> Events() const = 0;
};

class AdsStandIn : public IAds {
public:
    Script<AdsConfiguration> initializing{{.countryCode = "US", .consentRegion = 2}};
    Script<bool> loading{true};
    // What happens in the course of a video.
    Script<AdEventKind> showing{{{AdEventKind::Displayed, 0.1},
                                 {AdEventKind::RevenuePaid, 0.1},
                                 {AdEventKind::Rewarded, 1},
                                 {AdEventKind::Hidden, 1.1}}};

    Task<AdsConfiguration> Initialize() override { return initializing.AskInTime({}); }
    void Load(const std::string& unit) override;
    bool IsReady(const std::string& unit) const override { return ready.contains(unit); }
    void Show(const std::string& unit) override;
    Stream<AdEvent> Events() const override { return events.Stream(); }

private:
    void Tell(AdEventKind kind, const std::string& unit);

    std::set<std::string> ready;
    Subject<AdEvent> events;
    Lifetime life;
};

}  // namespace dawn
