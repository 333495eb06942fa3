/*
 * Sets QuillonServerUser against a scripted HTTP handler and checks which answers it believes and
 * how it writes its questions. Answer() sets the next reply, a call on user sends the question,
 * and the handler puts the question's number into the reply, signs it and keeps the URL in asked.
 * Wait() then lets the host's time run until the reply has arrived. Tests that call Serve again
 * for the same address put their own handler in the place of this one, and Answer() has no effect
 * from then on.
 */
#include "game/server/ServerUser.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "engine/host/Host.h"
#include "engine/system/Files.h"
#include "engine/system/Hash.h"
#include "framework/time/ServerTimeController.h"
#include "game/server/HomeServer.h"
#include "gameserver/GameServer.h"

namespace dawn {
namespace {

// Path must be the address the handler serves, and Salt the default of Answer(), or even a good
// reply would count as wrongly signed.
struct Settings : IServerSettingsConfig {
    std::string Path() const override { return "http://game/"; }
    std::string Salt() const override { return "salt"; }
};

struct ServerUserTest : testing::Test {
    const std::string folder = testing::TempDir() + "server_user";
    Host host{{.dataFolder = folder, .contentFolder = "", .seed = 1}};
    std::shared_ptr<QuillonServerUser> user = std::make_shared<QuillonServerUser>("device 1", "1.2.3", Settings());
    std::string asked, answer, signedWith;

    ServerUserTest() {
        host.outside.http.Serve("http://game/", [this](const HttpRequest& request) {
            asked = request.url;
            // 6 is the length of "&rand=", so at is where the number begins. It ends before the
            // next ampersand: "&rand=42&action=sync" gives 42.
            const size_t at = asked.find("&rand=") + 6;
            std::string text = answer;
            // A reply without {0} goes out as it stands, which is how a test sends a wrong number
            // or none.
            if (const size_t place = text.find("{0}"); place != text.npos) {
                text.replace(place, 3, asked.substr(at, asked.find('&', at) - at));
            }
            // The hash covers the text with its number filled in, followed by the salt, so it has
            // to be made after the replacement.
            return Timed{HttpResponse{.body = "hash=" + Md5(text + signedWith) + "&json=" + text}, 0.1};
        });
    }
    ~ServerUserTest() override { std::filesystem::remove_all(folder); }

    // What the server says to the next questions, {0} being the question's number.
    void Answer(std::string json, std::string salt = "salt") {
        answer = std::move(json);
        signedWith = std::move(salt);
    }
    template <class T>
    ResponseData<T> Wait(Task<ResponseData<T>> task) {
        // The reply takes 0.1 seconds, so one second is ample for the task to have its result.
        host.Pass(1);
        return task.Result();
    }
};

TEST_F(ServerUserTest, OnlyASignedAnswerToThisQuestionCounts) {
    const std::string body = R"(,"data":{"uid":"p1","companyName":"Anna"}})";
    // Code 1 stands for a valid answer and is expected as errorCode 0. Minus 2 is a wrong
    // signature or number, a positive code is the server's own error, and 0 is a signed answer
    // that still can't be used. The ampersand case fails as a signature because the reply is
    // itself a list of fields parted by ampersands, so its JSON ends early and no longer fits the
    // hash.
    const struct {
        const char* what;
        std::string json, salt;
        int code;  // 1: valid
    } cases[] = {
        {"as it should be", R"({"error":0,"msg":"","rand":{0})" + body, "salt", 1},
        {"without a message", R"({"rand":{0})" + body, "salt", 1},
        {"signed by somebody else", R"({"error":0,"msg":"","rand":{0})" + body, "other", -2},
        {"of an older question", R"({"error":0,"msg":"","rand":-7)" + body, "salt", -2},
        {"refused", R"({"error":1001,"msg":"NickInUse","rand":{0})" + body, "salt", 1001},
        {"a message without an error", R"({"error":0,"msg":"Hm","rand":{0})" + body, "salt", 0},
        {"cut at an ampersand", R"({"msg":"a&b","rand":{0})" + body, "salt", -2},
        {"no JSON", "nothing", "salt", 0},
        {"another kind of data", R"({"rand":{0},"data":[1,2]})", "salt", 0},
        {"data of another type", R"({"rand":{0},"data":{"uid":{"a":1}}})", "salt", 0},
    };
    for (const auto& each : cases) {
        Answer(each.json, each.salt);
        const auto response = Wait(user->Register("Anna", 3));
        EXPECT_EQ(response.isValid, each.code == 1) << each.what;
        EXPECT_EQ(response.errorCode, each.code == 1 ? 0 : each.code) << each.what;
        // The refused reply carries Anna too, so this also checks that no data gets through beside
        // an error.
        EXPECT_EQ(response.data.companyName, each.code == 1 ? "Anna" : "") << each.what;
    }
    // A server that answers with status 500 leaves errorCode at 0, while no connection at all
    // gives -3, so callers can tell the two apart.
    host.outside.http.Serve("http://game/", [](const HttpRequest&) { return Timed{HttpResponse::Refused(500), 0.1}; });
    EXPECT_EQ(Wait(user->ClanStatus()).errorCode, 0);
    host.outside.http.Serve("http://game/",
                            [](const HttpRequest&) { return Timed{HttpResponse::NoConnection(), 0.1}; });
    EXPECT_EQ(Wait(user->ClanStatus()).errorCode, -3);
}

// A million numbers stop a frame for a second, whoever reads them.
TEST_F(ServerUserTest, TheFullestWallIsReadAndAnEndlessAnswerIsNot) {
    // The 150 commas belong to the text and part no values. Over 200 lines that makes 30,000 of
    // them, which must not get the wall refused for its size.
    const std::string line =
        R"({"id":"7","userid":"p1","username":"Anna","avatarId":1,"text":"simple;)" + std::string(150, ',') + "\"}";
    std::string wall = line;
    for (int i = 1; i < 200; ++i) wall += "," + line;
    Answer(R"({"rand":{0},"data":[)" + wall + "]}");
    EXPECT_EQ(Wait(user->GetMessages("c1", 0)).data.size(), 200u);

    // This makes 900,001 numbers in about 1.8 million characters. Number and signature are right,
    // so only the content can be the reason for the refusal.
    std::string numbers = "0";
    for (int i = 0; i < 900'000; ++i) numbers += ",0";
    Answer(R"({"rand":{0},"data":{"uid":"p1","more":[)" + numbers + "]}}");
    EXPECT_FALSE(Wait(user->Register("Anna", 3)).isValid);
}

TEST_F(ServerUserTest, WhatOthersWroteChangesNoQuestion) {
    // Only the URL in asked matters here, so the results are dropped.
    Answer("{}");
    (void)Wait(user->SupportToMember("7&action=clanUserDelete&uid=5"));
    // With & and = escaped, the second action stays part of helpId and can't become a parameter of
    // its own.
    EXPECT_TRUE(
        asked.ends_with("&action=helpAct&udid=" + user->UserID() + "&helpId=7%26action%3dclanUserDelete%26uid%3d5"))
        << asked;
    (void)Wait(user->SendMessage("c-3_a.b", "simple;a&b=c Ж"));
    // Letters, digits, hyphen, underscore and dot stay as they are, a space becomes a plus, and Ж
    // becomes its two UTF-8 bytes, d0 and 96.
    EXPECT_TRUE(asked.ends_with("&action=wallMessageAdd&clanId=c-3_a.b&text=simple%3ba%26b%3dc+%d0%96&sending="))
        << asked;
    (void)Wait(user->ClanEvents("c1", "u1", {{.eventId = 1, .counter = "a", .count = 2}, {.eventId = 3}}));
    // The list travels as escaped JSON. The factoryCount that the first event leaves out is sent
    // as 0.
    EXPECT_NE(
        asked.find(
            "%5b%7b%22eventId%22%3a1%2c%22counter%22%3a%22a%22%2c%22count%22%3a2%2c%22factoryCount%22%3a0%7d%2c%7b"),
        asked.npos)
        << asked;
    (void)Wait(user->Sync(2, 0, INT32_MAX, 0));
    EXPECT_TRUE(asked.ends_with(
        "&action=sync&exp=0&level=2&collItemsGot=1&money=2147483647&payments=0&done=&collItemsBefore=1&lang=en"))
        << asked;
}

TEST_F(ServerUserTest, ACancelledQuestionIsOver) {
    // The salt has to match Settings, or the registration below would fail. The folder lies inside
    // the fixture's, so the destructor removes it as well.
    GameServer server({.folder = folder + "/server", .salt = "salt"});
    server.On("wallMessageList").Always(Treatment::Fair, 20);
    host.outside.http.Serve("http://game/", server.Serving());
    EXPECT_TRUE(Wait(user->Register("Tester", 3)).isValid);
    Lifetime showing;
    auto messages = user->GetMessages("c1", 0, showing);
    host.Pass(1);
    // The question has been under way for a second. Ending its lifetime must finish the task soon
    // with an invalid result, or whoever waits for it would wait on.
    showing.End();
    host.Pass(0.1);
    EXPECT_TRUE(messages.IsDone());
    EXPECT_FALSE(messages.Result().isValid);
}

TEST_F(ServerUserTest, NobodyIsInvitedWhereNothingIsKept) {
    ASSERT_TRUE(ReplaceFile(folder + "/server", "a file, where a folder should be"));
    std::string said;
    const LogReader before = SetLogReader([&](LogLevel, const std::string& line) { said += line; });
    ServerTimeController time;
    time.SetTime(DateTime(2025, 1, 6));
    Lifetime life;
    ServicesRegistry::Register(life, time);
    ServerSettingsConfig settings;
    settings.path = "http://home/";
    const HomeServer home({.invitesOthers = true}, settings);
    // The reader writes to said, a local string, so the former reader has to be back before the
    // test ends.
    SetLogReader(before);
    EXPECT_EQ(home.Server()->Port(), 0);
    EXPECT_NE(said.find("Nobody is invited"), said.npos) << said;
}

// Answers with anything changed, but rightly signed, are read or refused. More of them: MUTATIONS=1000000.
TEST_F(ServerUserTest, DamagedAnswersDoNoHarm) {
    const char* many = std::getenv("MUTATIONS");
    // Questions go out in hundreds, so a count of 250 asks 300.
    const int count = many ? std::atoi(many) : 5000;
    const std::string good =
        R"({"time":1,"error":0,"msg":"","rand":{0},"data":{"clanId":"c1","leaderId":"p1","name":"Wolves",)"
        R"("icon":"Wolf|Sand","points":12,"maxClanSize":10,)"
        R"("users":[{"uid":"p1","companyName":"Anna","clanPoints":3,"level":2}]}})";
    // A fixed seed repeats the same damage in each run, so a failure can be found again.
    Random random(7);
    int valid = 0;
    for (int i = 0; i < count; i += 100) {
        std::vector<Task<ResponseData<ClanInfoResponse>>> tasks;
        for (int k = 0; k < 100; ++k) {
            std::string damaged = good;
            for (int change = random.Int(1, 4); change > 0; --change) {
                const int at = random.Int(0, static_cast<int>(damaged.size()));
                // The upper bound is left out: four cases for Int(0, 4), and one to three changes
                // for Int(1, 4).
                switch (random.Int(0, 4)) {
                    case 0: damaged[at] = static_cast<char>(random.Int(0, 256)); break;
                    case 1: damaged.erase(at, random.Int(1, 20)); break;
                    case 2:
                        damaged.insert(at, damaged.substr(random.Int(0, static_cast<int>(damaged.size())), 15));
                        break;
                    // The first text opens brackets and a string that nothing closes. The second
                    // is a number too large for 64 bits.
                    case 3: damaged.insert(at, random.Int(0, 2) ? "[[{\"" : "99999999999999999999"); break;
                }
                if (damaged.empty()) damaged = "{";
            }
            // The signing comes after the damage, so the hash fits unless a stray ampersand cuts
            // the reply, and the damage reaches the JSON reader. A changed letter in Wolves may
            // still be valid, while a broken {0} loses the question's number.
            Answer(damaged);
            tasks.push_back(user->ClanInfo("c1"));
        }
        // All hundred replies are due after 0.1 seconds, so one wait serves the whole batch.
        host.Pass(0.2);
        for (auto& task : tasks) valid += task.Result().isValid;
    }
    EXPECT_GT(valid, 0) << "some changes make no difference";
    EXPECT_LT(valid, count);
}

}  // namespace
}  // namespace dawn
