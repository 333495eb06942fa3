#include <gtest/gtest.h>
#include <signal.h>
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

const std::string Secret = "a cup of water at noon";
struct Address : IServerSettingsConfig {
    explicit Address(std::string path) : path(std::move(path)) {}
    std::string Path() const override { return path; }
    std::string Salt() const override { return Secret; }
    std::string path;
};

std::string FreshFolder(const std::string& name) {
    const std::string folder = testing::TempDir() + name;
    std::filesystem::remove_all(folder);
    return folder;
}

// One evening of one of them.
template <class Evening>
void Play(const std::string& folder, uint64_t luck, GameServer& server, Evening evening) {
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
        auto clans = ClanController::Get()->SearchClans("two wolves", EClanSearchOption::ShowAvailable);
        host.Pass(1);
        ASSERT_EQ(clans.Result().data.size(), 1u);
        auto joined = ClanController::Get()->JoinClan(clans.Result().data[0].clanId);
        host.Pass(3);
        EXPECT_TRUE(joined.Result().isValid);
        auto sent = ClanChatController::Get()->SendSimpleMessage("Hello from next door");
        host.Pass(1);
        EXPECT_TRUE(sent.Result());
    });
    Play(anna, 1, server, [](Host& host) {
        EXPECT_EQ(ClanController::Get()->Name().Get(), "Two Wolves");
        EXPECT_TRUE(ClanController::Get()->IsLeader());
        EXPECT_GE(ClanController::Get()->MembersCount(), 2);
        const auto& messages = ClanChatController::Get()->Messages();
        EXPECT_TRUE(std::ranges::count(messages, "Hello from next door", &ChatMessage::Text));
        EXPECT_TRUE(ClanChatController::Get()->HasNewMessages());
    });
}

// The same over real sockets, as `./play --server` does it.
TEST(TwoPlayers, MeetOnAPort) {
    Host host({.dataFolder = FreshFolder("port"), .contentFolder = ""});
    HttpClient network;
    StandIns outside(host.device.dataFolder + "/outside", &network);
    GameServer server({.folder = host.device.dataFolder, .salt = Secret});
    HttpListener listener(server.Serving());
    const Address address(listener.Address() + "/");
    const auto player = [&](const char* device) {
        return std::make_shared<QuillonServerUser>(device, "1.0.0", address);
    };
    const auto wait = [&](auto task) {
        for (int i = 0; i < 2000 && !task.IsDone(); ++i) {
            host.Pass(0.01, 0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return task.Result();
    };
    const auto one = player("one"), two = player("two");
    ASSERT_TRUE(wait(one->Register("One", 1)).isValid);
    ASSERT_TRUE(wait(two->Register("Two", 1)).isValid);
    const std::string id = wait(one->ClanCreate("Wolves", "", "", 1)).data.clanId;
    ASSERT_FALSE(id.empty());
    EXPECT_TRUE(wait(two->ClanJoinRequest(id)).isValid);
    EXPECT_TRUE(wait(two->SendMessage(id, "simple;Привет & hello")).isValid);
    const auto messages = wait(one->GetMessages(id, 0));
    ASSERT_TRUE(messages.isValid);
    EXPECT_TRUE(std::ranges::count(messages.data, "simple;Привет & hello", &ChatMessageData::text));
}

// ---- two games, each in a program of its own ----

const std::string HostsFolder = testing::TempDir() + "host", PortFile = HostsFolder + "/port.txt";

// Not a test: the game of the one who invites, which the next test starts, kills and starts again.
TEST(TwoGames, DISABLED_TheHost) {
    Host host({.dataFolder = HostsFolder, .seed = 1});
    App::Initialize({.skipTutorials = true, .invitesOthers = true});
    host.Pass(12);
    const auto& home = dynamic_cast<const HomeServer&>(*ServicesRegistry::Get<IServerSettingsConfig>());
    if (ClanController::Get()->Id()->empty())
        (void)ClanController::Get()->CreateClan("Two Wolves", "Wolf|Blue", "Us", 1);
    else (void)ClanChatController::Get()->SendSimpleMessage("Back again");
    host.Pass(3);
    ASSERT_TRUE(ReplaceFile(PortFile, std::to_string(home.Server()->Port())));
    for (int i = 0; i < 20'000; ++i) {  // some minutes, if nobody ends it
        host.Pass(0.05);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
}

struct HostsGame {
    HostsGame() {
        (void)DeleteFile(PortFile);
        process = fork();
        if (process == 0) {
            execl("/proc/self/exe", "host", "--gtest_also_run_disabled_tests",
                  "--gtest_filter=TwoGames.DISABLED_TheHost", nullptr);
            _exit(1);
        }
        for (int i = 0; i < 6000 && !FileExists(PortFile); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    ~HostsGame() {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }
    pid_t process = 0;
};

TEST(TwoGames, StayInOneClanWhenTheHostGoesAndComesBack) {
    FreshFolder("host");
    const std::string folder = FreshFolder("guest");
    {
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

    hosts.reset();
    host.Pass(200);
    EXPECT_EQ(clan.Name().Get(), "Two Wolves") << "nobody is put out of his clan because the host is away";
    hosts = std::make_unique<HostsGame>();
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
