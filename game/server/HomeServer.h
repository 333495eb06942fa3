#pragma once

#include <memory>
#include <string>

#include "engine/net/HttpListener.h"
#include "game/server/ServerUserController.h"
#include "gameserver/GameServer.h"

namespace dawn {

// The server that the game is played on. One comes with the game and keeps what it knows in the player's folder;
// players can choose another one, so that several are on the same.
class HomeServer : public IServerSettingsConfig {
public:
    struct Options {
        std::string address;         // of another server; "" for our own
        bool invitesOthers = false;  // games on other machines can play on ours as well
        gameserver::TextRules rules{};
    };
    HomeServer(const Options& options, const ServerSettingsConfig& settings);

    std::string Path() const override { return path; }
    std::string Salt() const override { return salt; }
    void Expect(const std::string& udid) const override {
        if (server) server->Recognise(udid);
    }
    // The server that comes with the game. There is none where another one was chosen.
    GameServer* Server() const { return server.get(); }

private:
    void Invite();

    std::string path;
    const std::string salt;
    std::unique_ptr<GameServer> server;
    std::unique_ptr<HttpListener> listener;
};

}  // namespace dawn
