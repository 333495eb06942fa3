#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "engine/net/LocalHttp.h"
#include "engine/system/Signature.h"
#include "gameserver/Actions.h"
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
// without a network, and keeps what it knows in a database in its folder. A request that was answered is kept, whatever
// happens to the program next.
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
        gameserver::TextRules rules;  // for what players write
        Callback<gameserver::UnixTime()> clock = DeviceClock;
    };
    explicit GameServer(Settings settings);
    ~GameServer();
    GameServer(const GameServer&) = delete;

    // The server must outlive whoever is given this.
    HttpServer Serving();

    // How requests of one action are answered: server.On("clanInfo").Next(Treatment::BadDigest, 2).
    Script<Treatment>& On(const std::string& action);

    // Says that the player with that secret is at home here.
    void Recognise(const std::string& secret);

    // Why it forgets everything when it ends: a full disk, for one. "" where it keeps what it knows.
    const std::string& WhyForgetful() const { return whyForgetful; }

    // Where others found this server the last time, to be there again. 0 as long as they couldn't.
    int Port() const { return community->Now().port; }
    void KeepPort(int port);

private:
    struct Question;
    static gameserver::UnixTime DeviceClock();
    void Remember();
    void TakeKey();
    bool IsTooMuch(const std::string& who, bool isPlayer);
    void NoticeMinute();
    // Gives the answer to a question that is not even looked at, and none for one that is signed and new.
    std::optional<HttpResponse> Refuse(const HttpRequest& request, const Question& question);
    HttpResponse Answer(const Question& question, Treatment treatment);

    const Settings settings;
    std::string whyForgetful;
    std::unique_ptr<gameserver::Database> database;
    std::unique_ptr<gameserver::Community> community;
    std::optional<SigningKey> key;
    std::string session, mark;
    std::unordered_map<std::string, int> asked;  // by each player and address, in this minute
    std::unordered_set<std::string> greetings;   // signatures of what players asked in it before they knew their turn
    gameserver::UnixTime minute = 0, day = 0;
    std::unordered_map<std::string, int> newcomers;  // from each address, in this day
    // Which turns each key has taken, since the server began.
    struct Turns {
        int64_t last = -1;
        uint64_t taken = 0;  // a bit for each of the 64 up to the last one
        bool Take(int64_t number);
    };
    std::unordered_map<std::string, Turns> turns;
    std::map<std::string, Script<Treatment>> treatments;
};

}  // namespace dawn
