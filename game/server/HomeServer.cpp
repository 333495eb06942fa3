/*
 * Sets up the server that the game talks to. Given an address, it just keeps that and the salt;
 * given none, it builds a GameServer with its data in the device's folder and serves it under the
 * path from the settings. If others are invited, Invite also opens it to the network and keeps the
 * port for the next start.
 */
#include "game/server/HomeServer.h"

#include "engine/base/Log.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"
#include "framework/time/ServerTimeController.h"

namespace dawn {

HomeServer::HomeServer(const Options& options, const ServerSettingsConfig& settings)
    : path(options.address.empty() ? settings.Path() : options.address), salt(settings.Salt()) {
    // From here on there is no server of our own, so Expect does nothing and Server() gives null.
    if (!options.address.empty()) return;
    GameServer::Settings home{.folder = Device::Get().dataFolder + "/server",
                              .salt = salt,
                              .clashes = settings.clashes,
                              .rules = options.rules,
                              .clock = [] { return ServerTimeController::Now().UnixSeconds(); }};
    home.pleas.clear();
    for (const HelpIdea& idea : settings.neighboursNeed) {
        home.pleas.push_back({.type = static_cast<int32_t>(idea.type), .description = idea.info.Write()});
    }
    server = std::make_unique<GameServer>(std::move(home));
    Outside::Get().http.Serve(path, server->Serving());
    if (!options.invitesOthers) return;
    if (server->WhyForgetful().empty()) Guarded("inviting others", [this] { Invite(); });
    else LogError("Nobody is invited, for what others do here could not be kept: " + server->WhyForgetful());
}

// Opens the server at the port where friends have found this game before. The first time it takes one that is free.
void HomeServer::Invite() {
    constexpr int firstPort = 4747, lastPort = 4766;
    const int known = server->Port();
    // A known port is the only one tried, as friends have its address: if it is taken, the error
    // goes on to the caller. Otherwise the ports from 4747 to 4766 are tried in turn, and only the
    // last failure is thrown.
    for (int port = known ? known : firstPort; !listener; ++port) {
        try {
            listener = std::make_unique<HttpListener>(server->Serving(), port, HttpListener::Reach::Network);
        } catch (const InvalidOperation&) {
            if (known || port == lastPort) throw;
        }
    }
    server->KeepPort(listener->Port());
    LogMessage("Others can play with you. They start their game with: ./play --server " + listener->Address());
}

}  // namespace dawn
