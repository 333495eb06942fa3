#include "game/server/HomeServer.h"

#include "engine/base/Log.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"

namespace dawn {

HomeServer::HomeServer(const Options& options, const ServerSettingsConfig& settings)
    : path(options.address.empty() ? settings.Path() : options.address), salt(settings.Salt()) {
    if (!options.address.empty()) return;
    server = std::make_unique<GameServer>(GameServer::Settings{
        .folder = Device::Get().dataFolder + "/server", .salt = salt, .clashes = settings.clashes});
    if (options.isOpen) {
        listener = std::make_unique<HttpListener>(server->Serving());
        path = listener->Address() + "/";
        LogMessage("others on this machine can play on this game's server: ./play --server " + path);
    } else {
        Outside::Get().http.Serve(path, server->Serving());
    }
}

}  // namespace dawn
