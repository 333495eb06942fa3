/*
 * Plays clan founding, joining, chatting, events and removal between several players who share one
 * server, reached in three ways. Play routes a whole game's requests to a GameServer in the same
 * process, one game after the other. OnAPort puts a real HttpListener in front of the server and
 * sends single requests through QuillonServerUser. TwoGames runs the inviting game as a process of
 * its own, which HostsGame starts and kills, and PortFile tells the guest where to find it.
 * Results are read after Host::Pass has moved the game on.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/frame/Application.h"
#include "engine/host/Host.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpListener.h"
#include "engine/system/Files.h"
#include "game/account/PersonalAccountController.h"
#include "game/app/App.h"
#include "game/clans/ClanChat.h"
#include "game/clans/ClanController.h"
#include "game/server/HomeServer.h"

namespace dawn {
namespace {

// Both sides get the same salt: Address hands it to the users in OnAPort, and the GameServers in
// this program are built with it.
const std::string Secret = "a cup of water at noon";
struct Address : IServerSettingsConfig {
    explicit Address(std::string path) : path(std::move(path)) {}
    std::string Path() const override { return path; }
    std::string Salt() const override { return Secret; }
    std::string path;
};

std::string FreshFolder(const std::string& name) {
    // Only removes what an earlier run left behind; the folder is not created here. Calling it
    // again between two evenings would wipe the player, so anna's folder is cleared once, before
    // both of hers.
    const std::string folder = testing::TempDir() + name;
    std::filesystem::remove_all(folder);
    return folder;
}

// One evening of one of them.
template <class Evening>
void Play(const std::string& folder, uint64_t luck, GameServer& server, Evening evening) {
    // The Host lives for one evening, the folder and the server for the whole test. Playing again
    // with the same folder therefore continues the same player.
    Host host({.dataFolder = folder, .seed = luck});
    host.outside.http.Serve("http://friends/", server.Serving());
    App::Initialize({.skipTutorials = true, .server = "http://friends/"});
    host.Pass(12);
    evening(host);
    Application::Get().SetFocus(false);
    Application::Get().Quit();
}

TEST(TwoPlayers, AreInOneClanOnOneServer) {
    const std::string anna = FreshFolder("anna"), boris = FreshFolder("boris");
    Device device(FreshFolder("server"));
    GameServer server({.folder = device.dataFolder, .salt = Secret});
    Play(anna, 1, server, [](Host& host) {
        auto founded = ClanController::Get()->CreateClan("Two Wolves", "Wolf|Blue", "Us", 1);
        host.Pass(3);
        EXPECT_TRUE(founded.Result().isValid);
    });
    Play(boris, 2, server, [](Host& host) {
        // The text differs from the founded name in its capitals, so the search is also expected
        // to ignore case.
        auto clans = ClanController::Get()->SearchClans("two wolves", EClanSearchOption::ShowAvailable);
        host.Pass(1);
        // A failure here leaves only the lambda: the empty list is not indexed, and Play still
        // quits the game.
        ASSERT_EQ(clans.Result().data.size(), 1u);
        auto joined = ClanController::Get()->JoinClan(clans.Result().data[0].clanId);
        host.Pass(3);
        EXPECT_TRUE(joined.Result().isValid);
        auto sent = ClanChatController::Get()->SendSimpleMessage("Hello from next door");
        host.Pass(1);
        EXPECT_TRUE(sent.Result().isValid);
    });
    Play(anna, 1, server, [](Host& host) {
        // Anna's game has started anew, so her clan, her leadership and Boris's message must come
        // from her folder or from the server.
        EXPECT_EQ(ClanController::Get()->Name().Get(), "Two Wolves");
        EXPECT_TRUE(ClanController::Get()->IsLeader());
        EXPECT_GE(ClanController::Get()->MembersCount(), 2);
        const auto& messages = ClanChatController::Get()->Messages();
        EXPECT_TRUE(std::ranges::count(messages, "Hello from next door", &ChatMessage::Text));
        EXPECT_TRUE(ClanChatController::Get()->HasNewMessages());
    });
}

// The same over real sockets, as `./play --server` does it.
struct OnAPort : testing::Test {
    // Members are built in the order of their declaration, and later ones need earlier ones:
    // outside and server take the host's folder, listener serves server, address comes from
    // listener, and one and two are made by Player from address. Moving one of them up would use
    // an object that does not exist yet.
    Host host{{.dataFolder = FreshFolder("port"), .contentFolder = ""}};
    HttpClient network;
    StandIns outside{host.device.dataFolder + "/outside", &network};
    GameServer server{{.folder = host.device.dataFolder, .salt = Secret}};
    HttpListener listener{server.Serving()};
    const Address address{listener.Address() + "/"};

    std::shared_ptr<QuillonServerUser> Player(const char* device) const {
        return std::make_shared<QuillonServerUser>(device, "1.0.0", address);
    }
    template <class T>
    ResponseData<T> Wait(Task<ResponseData<T>> task) {
        // Two clocks have to move: Pass runs the game's side, and the sleep leaves real time for
        // the answer to come over the socket. It gives up after 2000 rounds, at least 4 seconds of
        // sleep.
        for (int i = 0; i < 2000 && !task.IsDone(); ++i) {
            host.Pass(0.01, 0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return task.Result();
    }
    // Two friends with a clan of their own.
    const std::shared_ptr<QuillonServerUser> one = Player("one"), two = Player("two");
    std::string clan;
    void SetUp() override {
        ASSERT_TRUE(Wait(one->Register("One", 1)).isValid);
        ASSERT_TRUE(Wait(two->Register("Two", 1)).isValid);
        clan = Wait(one->ClanCreate("Wolves", "", "", 1)).data.clanId;
        // Without a clan no test here makes sense. After a fatal failure in SetUp, gtest does not
        // run the test body.
        ASSERT_FALSE(clan.empty());
        EXPECT_TRUE(Wait(two->ClanJoinRequest(clan)).isValid);
    }
    bool OneReads(const std::string& text) {
        // Compares the whole text, so the leading "simple;" has to be given just as it was sent.
        return std::ranges::count(Wait(one->GetMessages(clan, 0)).data, text, &ChatMessageData::text) > 0;
    }
};

TEST_F(OnAPort, TwoPlayersMeet) {
    // Semicolon, ampersand, spaces and Cyrillic letters all have to come back unchanged.
    EXPECT_TRUE(Wait(two->SendMessage(clan, "simple;Привет & hello")).isValid);
    EXPECT_TRUE(OneReads("simple;Привет & hello"));
}

// He joins, floods the chat, claims everything, is thrown out and wants back in, and keeps connections busy meanwhile.
TEST_F(OnAPort, FriendsGoOnPlayingBesideAnOutsider) {
    ASSERT_TRUE(Wait(two->SendMessage(clan, "simple;Before")).isValid);
    std::vector<int> slow;
    // Opens 288 connections, 32 from each of nine loopback addresses: i = 0 to 31 adds 256 to the
    // usual one, i = 287 adds 264. None of them sends anything yet.
    for (int i = 0; i < 9 * 32; ++i) {
        // Non-blocking, so connect returns at once even if the listener is slow to take the
        // connection.
        const int caller = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
        sockaddr_in here{.sin_family = AF_INET},
            there{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(listener.Port()))};
        // The port on this side stays 0, which lets the system choose a free one for each socket.
        here.sin_addr.s_addr = htonl(INADDR_LOOPBACK + 256 + static_cast<uint32_t>(i / 32));
        there.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(caller, reinterpret_cast<sockaddr*>(&here), sizeof here);
        connect(caller, reinterpret_cast<sockaddr*>(&there), sizeof there);
        slow.push_back(caller);
    }
    const auto stranger = Player("stranger");
    const std::string uid = Wait(stranger->Register("Stranger", 1)).data.uid;
    ASSERT_TRUE(Wait(stranger->ClanJoinRequest(clan)).isValid);
    for (int i = 0; i < 250; ++i) {
        (void)Wait(stranger->SendMessage(clan, "simple;Spam"));
        // The stranger has sent 51 messages by now, and 199 more follow. Both "Before" and
        // "Meanwhile" have to outlast them.
        if (i == 50) EXPECT_TRUE(Wait(two->SendMessage(clan, "simple;Meanwhile")).isValid);
    }
    // One byte leaves each request unfinished while the friends read on. Where the listener has
    // already closed a connection, MSG_NOSIGNAL makes send fail instead of ending the program with
    // SIGPIPE.
    for (const int caller : slow) (void)send(caller, "G", 1, MSG_NOSIGNAL);
    EXPECT_TRUE(OneReads("simple;Before"));
    EXPECT_TRUE(OneReads("simple;Meanwhile"));

    const auto events = Wait(stranger->ClanEvents(clan, uid, {})).data.events;
    ASSERT_FALSE(events.empty());
    (void)Wait(stranger->ClanEvents(clan, uid, {{.eventId = events[0].eventId, .count = INT32_MAX}}));
    // The stranger claimed a count of 2147483647. Whatever the server made of it, the friend must
    // see less than a million for the first event.
    EXPECT_LT(Wait(one->ClanEvents(clan, "", {})).data.events.at(0).clanValue, 1'000'000);

    EXPECT_TRUE(Wait(one->ClanUserDelete(clan, uid)).isValid);
    // A new user object with the same device name, so the refusal cannot come from anything the
    // old object remembered.
    EXPECT_FALSE(Wait(Player("stranger")->ClanJoinRequest(clan)).isValid);
    for (const int caller : slow) close(caller);
}

// ---- two games, each in a program of its own ----

const std::string HostsFolder = testing::TempDir() + "host", PortFile = HostsFolder + "/port.txt";

// Not a test: the game of the one who invites, which the next test starts, kills and starts again.
TEST(TwoGames, DISABLED_TheHost) {
    // Gtest passes over names that begin with DISABLED_ unless a flag asks for them, and HostsGame
    // sets that flag for the process it starts.
    Host host({.dataFolder = HostsFolder, .seed = 1});
    App::Initialize({.skipTutorials = true, .invitesOthers = true});
    host.Pass(12);
    // A cast to a reference throws if the registered settings are not a HomeServer, so the test
    // fails here rather than going on without a port.
    const auto& home = dynamic_cast<const HomeServer&>(*ServicesRegistry::Get<IServerSettingsConfig>());
    // The clan id tells the two starts apart: the first finds none and founds the clan, the second
    // finds it and greets.
    if (ClanController::Get()->Id()->empty())
        (void)ClanController::Get()->CreateClan("Two Wolves", "Wolf|Blue", "Us", 1);
    else (void)ClanChatController::Get()->SendSimpleMessage("Back again");
    host.Pass(3);
    // Written last because HostsGame waits for this file: once it exists, the clan has had its
    // time to be founded and the guest may search for it.
    ASSERT_TRUE(ReplaceFile(PortFile, std::to_string(home.Server()->Port())));
    for (int i = 0; i < 20'000; ++i) {  // some minutes, if nobody ends it
        host.Pass(0.05);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
}

struct HostsGame {
    HostsGame() {
        (void)DeleteFile(PortFile);
        // The old port file is deleted before the fork, so a port found afterwards belongs to the
        // new game.
        process = fork();
        if (process == 0) {
            // Turns the child into a fresh run of this same test program, limited to the one
            // disabled test. The first "host" is only its argv[0].
            execl("/proc/self/exe", "host", "--gtest_also_run_disabled_tests",
                  "--gtest_filter=TwoGames.DISABLED_TheHost", nullptr);
            // Reached only if execl fails. It leaves without running the exit handlers that the
            // child inherited from the parent.
            _exit(1);
        }
        // Waits for a minute or a little more, 6000 times 10 ms, and then goes on even without the
        // file.
        for (int i = 0; i < 6000 && !FileExists(PortFile); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    ~HostsGame() {
        // SIGKILL leaves no chance to quit in order, so the next game finds only what was saved by
        // then. Waiting for the process keeps the next start from overlapping with it.
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }
    pid_t process = 0;
};

TEST(TwoGames, StayInOneClanWhenTheHostGoesAndComesBack) {
    FreshFolder("host");
    const std::string folder = FreshFolder("guest");
    {
        // The guest first plays without a server, and the block ends this Host before another
        // opens the same folder. The name and portrait set here are looked for in the clan at the
        // very end.
        Host alone({.dataFolder = folder, .seed = 2});
        App::Initialize({.skipTutorials = true});
        alone.Pass(12);
        (void)ServicesRegistry::Get<PersonalAccountController>()->UpdateProfile("Nadia", 2);
        alone.Pass(1);
        Application::Get().SetFocus(false);
        Application::Get().Quit();
    }
    auto hosts = std::make_unique<HostsGame>();
    const std::string port = ReadFile(PortFile).value_or("none"), address = "http://127.0.0.1:" + port + "/";
    Host host({.dataFolder = folder, .seed = 2});
    host.outside.http.Serve(address,
                            [](const HttpRequest& request) { return Timed{HttpClient::AskAndWait(request), 0}; });
    App::Initialize({.skipTutorials = true, .server = address});
    host.Pass(12);
    ClanController& clan = *ClanController::Get();
    const auto clans = clan.SearchClans("two wolves", EClanSearchOption::ShowAvailable);
    host.Pass(1);
    ASSERT_EQ(clans.Result().data.size(), 1u);
    const auto joined = clan.JoinClan(clans.Result().data[0].clanId);
    host.Pass(3);
    ASSERT_TRUE(joined.Result().isValid);

    // Has to come before the second HostsGame is made: make_unique would start the new game before
    // the assignment destroyed the old one, and both would use one folder.
    hosts.reset();
    host.Pass(200);
    EXPECT_EQ(clan.Name().Get(), "Two Wolves") << "nobody is put out of his clan because the host is away";
    hosts = std::make_unique<HostsGame>();
    // The guest's address was built from the first port and stays as it is, so the host has to
    // return on the same one.
    EXPECT_EQ(ReadFile(PortFile), port);
    host.Pass(400);
    EXPECT_TRUE(std::ranges::count(ClanChatController::Get()->Messages(), "Back again", &ChatMessage::Text));
    const auto info = clan.UpdateMyClanInfo();
    host.Pass(1);
    const auto& users = info.Result().data.users;
    const auto me = std::ranges::find(users, "Nadia", &ClanInfoUserData::companyName);
    ASSERT_NE(me, users.end()) << "he came with his name...";
    EXPECT_EQ(me->avatarId, 2) << "...and his portrait";
}

}  // namespace
}  // namespace dawn
