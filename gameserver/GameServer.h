#pragma once

#include <map>
#include <string>

#include "engine/net/LocalHttp.h"
#include "gameserver/Community.h"

namespace dawn {

// How the server treats one request. For tests, which may spoil its mood.
struct Treatment {
    enum Kind { Fair, BadDigest, OtherNumber, HttpError, NoConnection } kind = Fair;
    ServerError error = ServerError::None;  // it refuses with this one

    Treatment(Kind kind) : kind(kind) {}
    Treatment(ServerError error) : error(error) {}
};

// A small server for accounts, leaderboards and clans. It is at home in the program itself, so that the game is whole
// without a network, and keeps what it knows in a folder:
//
//     GameServer server({.folder = folder, .salt = salt});
//     http.Serve("http://game.local/", server.Serving());
//
// A HttpListener puts the same server on a port. As any web server it also tells the time, in the header "Date".
class GameServer {
public:
    struct Settings {
        std::string folder;
        std::string salt;                  // signs questions and answers; the game has the same
        std::vector<std::string> clashes;  // what clans compete in, one each week; empty for all that there are
        // What neighbours ask help with.
        std::vector<gameserver::HelpRequest> pleas{
            {.type = 2, .object = 1, .description = R"({"resourceType":1,"level":2,"amount":10})"}};
        Callback<gameserver::UnixTime()> clock = DeviceClock;
    };
    explicit GameServer(Settings settings);
    ~GameServer();
    GameServer(const GameServer&) = delete;

    // The server must outlive whoever is given this.
    HttpServer Serving();

    // How requests of one action are answered: server.On("clanInfo").Next(Treatment::BadDigest, 2).
    Script<Treatment>& On(const std::string& action);

private:
    struct Question;
    static gameserver::UnixTime DeviceClock();
    std::string PathOfData() const { return settings.folder + "/community.json"; }
    HttpResponse Answer(const Question& question, Treatment treatment);
    void Save() const;

    Settings settings;
    gameserver::Community community;
    gameserver::UnixTime lastSave = 0;
    std::map<std::string, Script<Treatment>> treatments;
};

}  // namespace dawn
