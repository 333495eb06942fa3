#include "game/server/HomeServer.h"

#include "engine/base/Log.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"

namespace dawn {

HomeServer::HomeServer(const Options& options, const ServerSettingsConfig& settings)
    : path(options.address.empty() ? settings.Path() : options.address), salt(settings.Salt()) {
    if (!options.address.empty()) return;
    GameServer::Settings home{
        .folder = Device::Get().dataFolder + "/server", .salt = salt, .clashes = settings.clashes};
    home.pleas.clear();
    for (const HelpIdea& idea : settings.neighboursNeed) {
        home.pleas.push_back({.type = static_cast<int32_t>(idea.type), .description = idea.info.Write()});
    }
    server = std::make_unique<GameServer>(std::move(home));
    Outside::Get().http.Serve(path, server->Serving());
    if (!options.isOpen) return;
    listener = std::make_unique<HttpListener>(server->Serving());
    LogMessage("others on this machine can play on this game's server: ./play --server " + listener->Address() + "/");
}

}  // namespace dawn
