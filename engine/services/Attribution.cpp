/*
 * Writes the calls to the attribution and social services into the shared event log. Start also
 * asks the origin script, whose answers go out through Origins, so listeners hear nothing before
 * Start.
 */
#include "engine/services/Attribution.h"

namespace dawn {

void AttributionStandIn::Initialize(std::string applicationId) {
    log.Add("attribution", "initialize", {{"application", std::move(applicationId)}});
}

void AttributionStandIn::Start(bool needsConsent) {
    log.Add("attribution", "start", {{"needs_consent", needsConsent}});
    origin.Ask(life, [this](const Json& found) { origins.Emit(found); });
}

// EventLog masks the value of "user", so the id itself is not written out.
void AttributionStandIn::SetUserId(const std::string& user) { log.Add("attribution", "set user id", {{"user", user}}); }

void AttributionStandIn::SetUninstallToken(const std::string& token) {
    log.Add("attribution", "set uninstall token", {{"token", token}});
}

void AttributionStandIn::Send(const std::string& event, const EventValues& values) {
    log.Add("attribution", event, values);
}

Task<bool> SocialStandIn::Initialize() {
    isInitialized = co_await initializing.Ask();
    co_return isInitialized;
}

void SocialStandIn::ReportActivation() { log.Add("social", "activated"); }

}  // namespace dawn
