/*
 * Measures how long a game server takes to answer single requests when ten thousand players and
 * their clans are registered in it. The Town holds that server and is built once, at the first
 * call of Get, so the benchmarks share its data: what one of them writes, and the time it leaves
 * on the clock, is met by the next. Requests go straight to the server's handler in this process,
 * through one Asker for each player. Time in the town moves when the code adds to `now`.
 */
#include <benchmark/benchmark.h>

#include <filesystem>
#include <map>

#include "engine/frame/Frame.h"
#include "gameserver/GameServer.h"
#include "gameserver/protocol/Asker.h"

// A game server that many share. Whoever hosts it plays there himself, so its work is a part of his frames.
namespace dawn {
namespace {

constexpr int Players = 10'000, InClan = 4;

struct Town {
    Town() {
        std::filesystem::remove_all(folder);
        server = std::make_unique<GameServer>(
            GameServer::Settings{.folder = folder, .salt = "salt", .clock = [this] { return now; }});
        for (int i = 0; i < Players; ++i) {
            Ask(i, "register&avatarId=1&companyName=Player" + std::to_string(i));
            Ask(i, "sync&level=3&collItemsGot=10");
            // From 10 to 909: player 25 gets 10 + 25 * 37 % 900 = 35. There are 900 different
            // numbers for 10'000 players, so many are equal.
            Ask(i, "sync&level=3&collItemsGot=" + std::to_string(10 + i * 37 % 900));
            // The founder comes first of his four, since ClanOf asks him for the clan that the
            // other three want to join.
            if (i % InClan == 0)
                Ask(i, "clanCreate&icon=Wolf%7cSand&recruitment_level=1&name=Clan" + std::to_string(i));
            else Ask(i, "clanRequestAdd&clanId=" + ClanOf(i));
            now += 2;
        }
    }
    ~Town() { std::filesystem::remove_all(folder); }
    static Town& Get() {
        static Town town;
        return town;
    }

    std::string Ask(int player, const std::string& what) {
        Asker& asker = askers.try_emplace(player, std::to_string(player), "salt").first->second;
        const auto send = [&] { return ask({asker.Question("http://game/", "1", 7, "action=" + what)}).value; };
        // When the Asker has learned something from the answer, the question is built anew and
        // sent once more, and the second answer counts.
        const HttpResponse answer = send();
        return asker.Learn(answer) ? send().body : answer.body;
    }
    std::string ClanOf(int player) {
        // Player 7 is in the clan of player 7 / 4 * 4 = 4, who must have founded it by now.
        const std::string status = Ask(player / InClan * InClan, "clanStatus"), mark = "\"clanId\":\"";
        const size_t begin = status.find(mark) + mark.size();
        return status.substr(begin, status.find('"', begin) - begin);
    }

    Frame frame;
    const std::string folder = std::filesystem::temp_directory_path() / "dawn-town";
    gameserver::UnixTime now = 1'736'150'400;
    std::unique_ptr<GameServer> server;
    std::map<int, Asker> askers;
    HttpServer ask = [this](const HttpRequest& request) { return server->Serving()(request); };
};

// `what` is asked by one player after the other; "#" is his number, and "@" his clan.
void TenThousandPlayersAsk(benchmark::State& state, const std::string& what) {
    Town& town = Town::Get();
    const std::string clan = town.ClanOf(0);
    int player = 0;
    for (auto _ : state) {
        std::string question = what;
        if (const size_t at = question.find('@'); at != question.npos) question.replace(at, 1, clan);
        if (const size_t at = question.find('#'); at != question.npos)
            question.replace(at, 1, std::to_string(1000 + player));
        // A question about the clan is put by players 0 to 3, who asked to be in it; other
        // questions go round among all players.
        benchmark::DoNotOptimize(town.Ask(player % (what.find('@') == what.npos ? Players : InClan), question));
        if (++player % 100 == 0) town.now += 60;
    }
}
#define ASK(name, what) BENCHMARK_CAPTURE(TenThousandPlayersAsk, name, what)->Iterations(2000)
ASK(HowTheyAreDoing, "sync&level=3&collItemsGot=#");
ASK(ForTheirPlace, "leaderboardWeeklyUserRank&leaderboardId=coll_items");
ASK(ForTheTable, "leaderboardWeekly&leaderboardId=coll_items&pos=5000&num=50");
ASK(ForTheirClan, "clanInfo&clanId=@");
ASK(ForClans, "clanSearch&query=&showAll=0&sortType=0");
ASK(ForAClan, "clanSearch&query=clan99&showAll=1&sortType=0");
ASK(ForTheBestClans, "leaderboard&leaderboardId=clanpoints&pos=1&num=50");
ASK(TheirClanToListen, "wallMessageAdd&clanId=@&text=simple%3bHello+everybody");
ASK(WhatTheirClanSays, "wallMessageList&clanId=@&timestamp=0");
ASK(ForTheClash, "clanEvents&clanId=@&clanUserId=&events=");

void TheWeekTurnsForTenThousandPlayers(benchmark::State& state) {
    Town& town = Town::Get();
    for (auto _ : state) {
        state.PauseTiming();
        // This is not timed. `now` stands still meanwhile, so all report the same number, from
        // 100'000 to 999'999.
        for (int i = 0; i < Players; ++i)
            town.Ask(i, "sync&level=3&collItemsGot=" + std::to_string(100'000 + town.now / 1000 % 900'000));
        town.now += gameserver::Week;
        state.ResumeTiming();
        // The one timed request is the first after the week has passed.
        town.Ask(0, "clanStatus");
    }
}
BENCHMARK(TheWeekTurnsForTenThousandPlayers)->Iterations(3);

}  // namespace
}  // namespace dawn
