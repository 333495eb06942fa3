#pragma once

#include <optional>

#include "engine/services/Analytics.h"

// Services that know where a player came from.
namespace dawn {

class IAttribution {
public:
    virtual ~IAttribution() = default;
    // It does nothing before it is started, which waits for the player's consent.
    virtual void Initialize(std::string applicationId) = 0;
    virtual void Start(bool needsConsent) = 0;
    // This device, as the service calls it. May be empty.
    virtual std::string Id() const = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetUninstallToken(const std::string& token) = 0;
    virtual void Send(const std::string& event, const EventValues& values) = 0;
    // A JSON object with what led the player here, or null when asking for it failed. It comes late, twice or never.
    virtual Stream<Json> Origins() const = 0;
};

class ISocial {
public:
    virtual ~ISocial() = default;
    virtual Task<bool> Initialize() = 0;
    virtual bool IsInitialized() const = 0;
    // Tells the service that the player came to the game, or back to it.
    virtual void ReportActivation() = 0;
};

class AttributionStandIn : public IAttribution {
public:
    explicit AttributionStandIn(EventLog& log) : log(log) {}

    std::string id = "stand-in";
    Script<Json> origin{Json::Object()};

    void Initialize(std::string applicationId) override;
    void Start(bool needsConsent) override;
    std::string Id() const override { return id; }
    void SetUserId(const std::string& user) override;
    void SetUninstallToken(const std::string& token) override;
    void Send(const std::string& event, const EventValues& values) override;
    Stream<Json> Origins() const override { return origins.Stream(); }

private:
    EventLog& log;
    Subject<Json> origins;
    Lifetime life;
};

class SocialStandIn : public ISocial {
public:
    explicit SocialStandIn(EventLog& log) : log(log) {}

    Script<bool> initializing{true};

    Task<bool> Initialize() override;
    bool IsInitialized() const override { return isInitialized; }
    void ReportActivation() override;

private:
    EventLog& log;
    bool isInitialized = false;
};

}  // namespace dawn
