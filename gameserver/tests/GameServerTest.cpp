/*
 * Runs a whole GameServer inside the test, on a folder of its own and with a clock that the tests
 * set by hand. Questions are built and signed by one Asker per device, go straight into the
 * handler that Serving() returns, and come back as an envelope whose digest is checked before its
 * data is read. Most tests therefore need no network; one at the end goes through a real port.
 * State lives in the folder, so a restart in the middle of a test shows what was really kept. Time
 * moves only where a test changes `now`, which makes weeks, limits and ages exact.
 */
#include "gameserver/GameServer.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <map>
#include <set>
#include <thread>

#include "engine/content/FieldsJson.h"
#include "engine/frame/Frame.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpListener.h"
#include "engine/system/Encoding.h"
#include "engine/system/Files.h"
#include "engine/system/Hash.h"
#include "gameserver/protocol/Asker.h"

namespace dawn {
namespace {

using namespace gameserver;

// Asks as the game does.
struct GameServerTest : testing::Test {
    // Stands before the server, so it is built earlier and destroyed later. The port test runs it
    // by hand to let the HTTP client get on.
    Frame frame;
    std::string folder = testing::TempDir() + "gameserver";
    // The server's clock reads this member at each call, so a change counts from the next question
    // on. Eight hours of the week are gone at the start, hence the many "Week - 8 * Hour" below.
    UnixTime now = 1'736'150'400;  // Monday, 6 January 2025, 8:00
    std::unique_ptr<GameServer> server;

    // A run that was broken off may have left its folder behind, so that goes first. The four
    // players are then registered through ordinary questions, which also teaches their askers the
    // server's turn. Tests rely on the names, such as "Player other".
    GameServerTest() {
        std::filesystem::remove_all(folder);
        Restart();
        for (const char* udid : {"me", "other", "third", "stranger"}) Register(udid, std::string("Player ") + udid);
    }
    ~GameServerTest() override {
        // The server has to let go of its files before the folder that holds them is removed.
        server.reset();
        std::filesystem::remove_all(folder);
    }
    void Restart() {
        // Without this line the new server would be built while the old one still lives, and both
        // would have the same folder open. The askers are left alone, so after a restart they
        // still hold what the earlier run of the server taught them.
        server.reset();
        server = std::make_unique<GameServer>(
            GameServer::Settings{.folder = folder,
                                 .salt = "salt",
                                 .rules = {.clanName = {20, "[a-zA-Z0-9 -]*[a-zA-Z][a-zA-Z0-9 -]*"},
                                           .chatLine = {150, "[a-zA-Z0-9 .,!?&=)]{1,150}"}},
                                 .clock = [this] { return now; }});
    }

    // One asker per device, made at its first question and kept for the whole test, since it
    // carries the turn from one question to the next.
    std::map<std::string, Asker> askers;
    std::string Address(const std::string& action, const std::string& udid, const std::string& path = "http://game/") {
        // The 77 is the number that the envelope has to bring back as `rand`. Each call makes a
        // new question, even for the same action; to repeat one exactly, a test must keep the
        // string.
        return askers.try_emplace(udid, udid, "salt").first->second.Question(path, "1.2.3", 77, action);
    }
    // Asks once. If the answer was a refusal that taught the asker its turn, it signs a new
    // question and asks again; otherwise the first answer stands. That is why tests can go on
    // after Restart() without doing anything about turns. Address() must come first, as it creates
    // the entry that at() looks up.
    Timed<HttpResponse> Send(const std::string& action, const std::string& udid = "me") {
        const Timed<HttpResponse> answer = server->Serving()({Address(action, udid)});
        return askers.at(udid).Learn(answer.value) ? server->Serving()({Address(action, udid)}) : answer;
    }
    // The envelope.
    Json Ask(const std::string& action, const std::string& udid = "me") {
        // The body reads "hash=", the digest, "&json=" and the JSON. The offsets 5 and 6 are the
        // lengths of the two labels. The digest is taken over the JSON text with the salt behind
        // it, so it is compared with the raw text before anything is parsed.
        std::string body = Send(action, udid).value.body;
        size_t json = body.find("&json=");
        EXPECT_EQ(body.substr(0, 5), "hash=");
        EXPECT_EQ(body.substr(5, json - 5), Md5(body.substr(json + 6) + "salt"));
        EXPECT_EQ(body.find_first_of("&=", json + 6), std::string::npos) << "the game cuts the answer there";
        return Json::Parse(body.substr(json + 6));
    }
    // For questions that must succeed. The check doesn't stop the test, so after an error the
    // record is still read from whatever `data` holds; the failure names the action.
    template <class T>
    T Get(const std::string& action, const std::string& udid = "me") {
        Json envelope = Ask(action, udid);
        EXPECT_EQ(envelope["error"].AsWhole(), 0) << action;
        return FromJson<T>(envelope["data"]);
    }
    // For questions where only the outcome matters: 0 is success, anything else a ServerError. The
    // envelope is checked here as well.
    int64_t ErrorOf(const std::string& action, const std::string& udid = "me") {
        return Ask(action, udid)["error"].AsWhole();
    }
    // Registering a known device again renames its player, which several tests make use of.
    int64_t Register(const std::string& udid, const std::string& name) {
        return ErrorOf("action=register&avatarId=1&companyName=" + FormEncode(name), udid);
    }
    // Founds a clan and gives back its id. The description is "a&b=c" once decoded, with the very
    // signs that separate parameters, so a mistake in decoding would show when it is read back.
    std::string Found(const std::string& name, const std::string& udid = "me") {
        return Get<ClanCreateResponse>("action=clanCreate&name=" + FormEncode(name) +
                                           "&icon=Wolf%7cSand&recruitment_level=1&description=a%26b%3dc",
                                       udid)
            .clanId;
    }
};

TEST_F(GameServerTest, SignsItsAnswersAndRefusesWhatIsNotSigned) {
    // The name is Cyrillic in percent-encoded UTF-8, with "+" for blanks and %26 for "&". It has
    // to come back as plain text and must not be cut at the "&".
    Json envelope = Ask("action=register&companyName=%d0%90%d0%bd%d0%bd%d0%b0+%26+Co&avatarId=3");
    EXPECT_EQ(envelope["rand"].AsWhole(), 77);
    EXPECT_EQ(envelope["msg"].AsText(), "");
    EXPECT_EQ(envelope["data"]["companyName"].AsText(), "Анна & Co");

    HttpServer ask = server->Serving();
    // Two ways to fail the signature: one made with another salt, and none at all. Both end with
    // status 403 and not with an envelope, unlike the two bad requests below, which are signed
    // properly and get an error number.
    EXPECT_EQ(ask({Asker("me", "other salt").Question("http://game/", "1", 77, "action=sync")}).value.status, 403);
    EXPECT_EQ(ask({"http://game/"}).value.status, 403);
    EXPECT_EQ(ErrorOf("action=dance"), static_cast<int>(ServerError::BadRequest));
    // The events decode to "[nonsense", which is no JSON. It must be refused as a bad request and
    // not bring the server down.
    EXPECT_EQ(ErrorOf("action=clanEvents&clanId=" + Found("Wolves") + "&events=%5bnonsense"),
              static_cast<int>(ServerError::BadRequest));
    // A HEAD request needs no signature. Its Date comes from the test's clock, which shows that
    // the game can learn the server's time this way.
    EXPECT_EQ(ask({.url = "http://game/", .method = HttpMethod::Head}).value.Header("Date"),
              "Mon, 06 Jan 2025 08:00:00 GMT");
}

// Each Next() arranges how the coming answer to clanStatus goes wrong, and the question right
// after it uses that up.
TEST_F(GameServerTest, CanBeTroublesomeForATest) {
    auto next = [&] { return Send("action=clanStatus"); };
    auto& status = server->On("clanStatus");
    // The second argument is a delay. It is not waited for here but handed back in `after`, so the
    // test stays fast.
    status.Next(Treatment::HttpError, 5);
    EXPECT_EQ(next().after, 5);
    status.Next(Treatment::NoConnection);
    EXPECT_EQ(next().value.outcome, HttpOutcome::NoConnection);
    // A refusal of this kind comes in a well-formed envelope, so it can be read with ErrorOf,
    // which checks the digest too.
    status.Next(ServerError::NotInThatClan);
    EXPECT_EQ(ErrorOf("action=clanStatus"), 9002);
    status.Next(Treatment::OtherNumber);
    EXPECT_NE(Ask("action=clanStatus")["rand"].AsWhole(), 77);
    // Ask() would fail on its own check of the digest, so the body is taken apart by hand here.
    status.Next(Treatment::BadDigest);
    std::string body = next().value.body;
    size_t json = body.find("&json=");
    EXPECT_NE(body.substr(5, json - 5), Md5(body.substr(json + 6) + "salt"));
    // Nothing is left over: with all arranged troubles used up, the server answers normally again.
    EXPECT_EQ(ErrorOf("action=clanStatus"), 0);
}

TEST_F(GameServerTest, ANameBelongsToOnePlayerHoweverItIsWritten) {
    auto me = Get<RegisterResponse>("action=register&companyName=Falcon&avatarId=1");
    // The same name in other clothes: capitals, a Cyrillic letter that looks like "a", the digit 1
    // for an "l", an invisible space in front and a blank behind. Nobody in this test has
    // registered Anna, yet that name is taken too, also with a Cyrillic first letter.
    for (const char* same : {"Falcon", "FALCON", "F\u0430lcon", "Fa1con", "\u200bFalcon ", "Anna", "\u0410nna"}) {
        EXPECT_EQ(Register("other", same), 1001) << same;
    }
    // Registering again under a new name keeps the uid, and sets the old name free for somebody
    // else in the next line.
    EXPECT_EQ(Get<RegisterResponse>("action=register&companyName=Eagle&avatarId=2").uid, me.uid);
    EXPECT_EQ(Register("other", "Falcon"), 0);
}

// What somebody may send who has the game's secret, but not its screens.
TEST_F(GameServerTest, TakesOnlyWhatTheGameCouldSend) {
    const std::string clan = Found("Wolves"), to = "&clanId=" + clan, long_ = std::string(60'000, 'x');
    // Ends with an empty name, so that each case only has to append the one that it wants to try.
    const std::string create = "action=clanCreate&recruitment_level=1&icon=&description=&name=";
    const struct {
        const char* what;
        std::string action;
        int error;
        const char* udid = "me";
    } cases[] = {
        {"a name of 60,000 letters", "action=register&avatarId=1&companyName=" + long_, 1},
        {"a name of 20 characters, one of them an emoji",
         "action=register&avatarId=1&companyName=" + std::string(19, 'x') + "%f0%9f%a6%8a", 0},
        {"a name of 21", "action=register&avatarId=1&companyName=" + std::string(21, 'x'), 1},
        {"a name that nobody sees", "action=register&avatarId=1&companyName=%e2%80%8b+", 1},
        {"a player who never registered", "action=clanStatus", 1002, "nobody"},
        {"a line that stalls everybody", "action=wallMessageAdd&text=simple%3b" + long_ + to, 1},
        {"a note in the clan's own name", "action=wallMessageAdd&text=user_join_clan%3bAnna" + to, 1},
        {"a line with signs that the game has no keys for", "action=wallMessageAdd&text=simple%3b%3cb%3e" + to, 1},
        {"a second clan of that name", create + "WoIves", 9001, "other"},
        {"a clan with a number for a name", create + "5", 1, "other"},
        {"a novel about a clan", "action=clanCreate&icon=&recruitment_level=1&name=Crows&description=" + long_, 1,
         "third"},
        {"help for ever, with a novel", "action=helpRequest&helpType=1&lifetime=2000000000&description=" + long_, 1},
    };
    for (const auto& each : cases) EXPECT_EQ(ErrorOf(each.action, each.udid), each.error) << each.what;
    // After so many refusals an ordinary line still gets through, so the refused ones have not
    // used up what the player may write.
    EXPECT_EQ(ErrorOf("action=wallMessageAdd&text=simple%3bHello%21" + to), 0);
}

TEST_F(GameServerTest, APlayerWhoAsksAllTheTimeWaitsForTheNextMinute) {
    const auto status = [&](const char* udid) { return Send("action=clanStatus", udid).value.status; };
    // The clock stands still, so all of these fall into one minute. The bound of 1000 keeps the
    // loop finite if no limit existed. The two checks leave the exact limit open: it has to be
    // generous, but it has to be there.
    int answered = 0;
    while (answered < 1000 && status("me") == 200) ++answered;
    EXPECT_GT(answered, 100);
    EXPECT_LT(answered, 1000);
    // The limit belongs to the player: somebody else is still served in the same minute, and "me"
    // again in the next.
    EXPECT_EQ(status("other"), 200);
    now += Minute;
    EXPECT_EQ(status("me"), 200);
}

// Whoever listens on the way learns no secret, and can't ask again in somebody's name.
TEST_F(GameServerTest, AQuestionCountsOnceAndOnlyFromWhoSignedIt) {
    const std::string id = Found("Wolves");
    // Kept as a string because the test needs to send exactly the same question several times. The
    // device's name must not be readable in it.
    const std::string heard = Address("action=wallMessageAdd&clanId=" + id + "&text=simple%3bHello", "me");
    EXPECT_EQ(heard.find("udid=me"), std::string::npos);
    const auto status = [&](const std::string& url) { return server->Serving()({url}).value.status; };
    EXPECT_EQ(status(heard), 200);
    // 409 says that the turn is used up, as opposed to 403 for a signature that doesn't fit.
    EXPECT_EQ(status(heard), 409);
    // The last character is replaced after signing, so the signature no longer fits the question,
    // and it is refused before its content matters.
    std::string changed = Address("action=clanUserDelete&clanId=" + id + "&uid=1", "me");
    EXPECT_EQ(status(changed.substr(0, changed.size() - 1) + "2"), 403);
    // Answers may overtake each other.
    const std::string first = Address("action=clanStatus", "me"), second = Address("action=clanStatus", "me");
    // The later question arrives first. The earlier one must still be accepted, so the server
    // can't simply demand that turns grow.
    EXPECT_EQ(status(second), 200);
    EXPECT_EQ(status(first), 200);
    // The repeats come from another address and far outnumber what one player may ask in a minute.
    // They must not be charged to the player whose question it was.
    for (int i = 0; i < 400; ++i) server->Serving()({.url = heard, .from = "10.0.0.66"});
    EXPECT_EQ(status(Address("action=clanStatus", "me")), 200) << "somebody else has repeated him all the time";
    Restart();
    // A restart must not make old questions good again. The next line goes through Send, which
    // learns the new turn, and finds the clan unharmed.
    EXPECT_EQ(status(heard), 409);
    EXPECT_EQ(Get<ClanStatusResponse>("action=clanStatus").clanId, id);
}

// A friend plays on somebody's server, who passes his questions on to this one and likes some answers otherwise.
TEST_F(GameServerTest, WhoeverPassesQuestionsOnCanChangeNothing) {
    const HttpServer honest = server->Serving();
    // Same salt, but a folder of its own and so a key of its own. Only that tells the two servers
    // apart.
    GameServer other({.folder = folder + "/other", .salt = "salt", .clock = [this] { return now; }});
    const auto ask = [](Asker& asker) { return asker.Question("http://host/", "1", 77, "action=clanStatus"); };

    // As a router does: he is the same player, whatever the address.
    Asker friend_("me", "salt");
    // A new asker knows no turn yet. Its first question is refused, and the refusal tells it what
    // to begin with.
    ASSERT_TRUE(friend_.Learn(honest({ask(friend_)}).value));
    // Both are made before any answer arrives. The answer to the first must fit that one and not
    // the other, or an old answer could be passed off as a new one.
    const std::string question = ask(friend_), later = ask(friend_);
    const HttpResponse answer = honest({question}).value;
    EXPECT_EQ(answer.status, 200);
    EXPECT_TRUE(friend_.IsAnswer(answer, question));
    EXPECT_FALSE(friend_.IsAnswer(answer, later)) << "an older one";
    HttpResponse changed = answer;
    // One blank more in the body, or the headers gone, and the answer no longer counts. Without
    // its headers it must not pass for one from an older server either, since this asker already
    // knows that its server signs.
    changed.body += " ";
    EXPECT_FALSE(friend_.IsAnswer(changed, question));
    changed = answer;
    changed.headers.clear();
    EXPECT_FALSE(friend_.IsAnswer(changed, question));
    EXPECT_FALSE(friend_.Learn(other.Serving()({ask(friend_)}).value)) << "he is in the middle of something";

    // What was meant for another server does nothing here.
    Asker guest("me", "salt");
    ASSERT_TRUE(guest.Learn(other.Serving()({ask(guest)}).value));
    // The guest has learned the turn of the other server. His question is signed with the right
    // salt, but the turn is not one of this server's, hence 409.
    EXPECT_EQ(honest({ask(guest)}).value.status, 409);
    Restart();
    // Asks through server->Serving() again, because `honest` was taken from the server that
    // Restart() has just destroyed. The asker must accept the restarted server as the one it
    // knows.
    EXPECT_TRUE(friend_.Learn(server->Serving()({ask(friend_)}).value)) << "it is the same after its next start";
}

// Older servers neither tell a key nor sign. Who has answered as one of them stays one.
TEST(AskerTest, AnOlderServerIsBelieved) {
    Asker asker("me", "salt");
    // The answer has no headers at all. An asker that has not met a signing server takes it.
    EXPECT_TRUE(asker.IsAnswer({.body = "hello"}, asker.Question("", "1", 7, "")));
    HttpResponse refusal = HttpResponse::Refused(Turn::IsTaken);
    // A turn of the older kind: a key, a dot and the number, with no signature. It is learned.
    refusal.headers.emplace_back("Turn", "1234567890987654321.5");
    EXPECT_TRUE(asker.Learn(refusal));
    // The same refusal, now with 64 letters in front, teaches nothing any more: the asker has
    // settled on an older server just before.
    refusal.headers[0].second = std::string(64, 'a') + "1.5";
    EXPECT_FALSE(asker.Learn(refusal));
}

TEST(AskerTest, NoServerMakesItCountTooFar) {
    Asker asker("me", "salt");
    HttpResponse refusal = HttpResponse::Refused(Turn::IsTaken);
    // The number is the largest that 64 signed bits can hold, so counting one further would
    // overflow. The loop asks twice because the first question may still fit. A minus sign behind
    // the dot would show that the count had wrapped around.
    refusal.headers.emplace_back("Turn", "evil.9223372036854775807");
    EXPECT_TRUE(asker.Learn(refusal));
    for (int i = 0; i < 2; ++i) EXPECT_EQ(asker.Question("", "1", 77, "").find("turn=evil.-"), std::string::npos);
}

// What is written goes to a log first, which would else fill the disk.
TEST(DatabaseTest, ItsLogIsPutIntoItsPlace) {
    const std::string path = testing::TempDir() + "log_test.db";
    // SQLite keeps its log and its shared index in two files beside the database. A log left by an
    // earlier run would be taken for part of the new one.
    for (const char* part : {"", "-wal", "-shm"}) std::filesystem::remove(path + part);
    const Database database(path);
    database.Run("CREATE TABLE lines (id INTEGER PRIMARY KEY, text TEXT)");
    // Each row holds 100,000 random bytes as hex, which is 200,000 characters, so five rows make a
    // megabyte. The ids begin at 0 at every call, and rows that exist are replaced.
    const auto write = [&](int megabytes) {
        for (int i = 0; i < megabytes * 5; ++i)
            database.Run("INSERT OR REPLACE INTO lines VALUES (" + std::to_string(i) + ", hex(randomblob(100000)))");
    };
    write(5);
    // Waits up to five seconds for the log's content to reach the main file. Nothing is written
    // meanwhile, so this has to happen without another write to set it off.
    for (int i = 0; i < 500 && std::filesystem::file_size(path) < 4'000'000; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_GE(std::filesystem::file_size(path), 4'000'000u) << "while nothing else is written";
    write(100);
    // A hundred megabytes went in, but the log is smaller than that. So its beginning was used
    // again while the writing was still going on.
    EXPECT_LT(std::filesystem::file_size(path + "-wal"), 80'000'000u) << "however fast that goes";
}

TEST_F(GameServerTest, PlayersOfAnOlderServerAreKnownByTheirKey) {
    server.reset();
    // The new database has to go, and the server before it: the old text file then stands alone in
    // the folder, as after an update.
    std::filesystem::remove(folder + "/community.db");
    ASSERT_TRUE(ReplaceFile(folder + "/community.json", R"({"accounts":[{"uid":"p5","name":"Falcon","device":")" +
                                                            Sha256("me") + R"("}],"clans":[],"lastId":20})"));
    Restart();
    // The account is found by the digest of the device's name, so it keeps "p5". Were the player
    // taken for a new one, his own name would be refused as taken.
    EXPECT_EQ(Get<RegisterResponse>("action=register&companyName=Falcon&avatarId=1").uid, "p5");
}

// An answer may get lost, or what the game says to it.
TEST_F(GameServerTest, GiftsStayUntilTheGameHasThem) {
    const std::string sync = "action=sync&level=2&collItemsGot=";
    // The first report of a player only sets where counting starts; the second brings 99 merges
    // for this week. That gives each of the three a place to be rewarded for.
    for (const char* udid : {"me", "other", "third"}) {
        Ask(sync + "1", udid);
        Ask(sync + "100", udid);
    }
    now += Week;
    // `done` lists the ids that the game has dealt with. An empty list says that the game knows of
    // the parameter but has finished nothing, so the gift must be told again.
    const auto told = [&](const std::string& done) { return Get<SyncResponse>(sync + "100&done=" + done).actions; };
    const std::vector<ActionData> first = told("");
    ASSERT_EQ(first.size(), 1u);
    Restart();
    const std::vector<ActionData> again = told("");
    ASSERT_EQ(again.size(), 1u);
    // The same id after a restart: the gift itself was kept, not made anew, so the game can tell
    // that it is the same one.
    EXPECT_EQ(again[0].id, first[0].id);
    // An id may carry a mark behind "@" that names the server it came from. A foreign mark means
    // that somebody else's id happens to be equal, so the gift stays.
    EXPECT_EQ(told(first[0].id + "%400123456789abcdef").size(), 1u) << "another server has told him something";
    // The id without its first character must not match: ids are compared whole, not searched for
    // in the text.
    EXPECT_EQ(told(first[0].id.substr(1)).size(), 1u);
    // A list with an id that nobody knows and the right one with this server's own mark. The first
    // does no harm, the second removes the gift for good, as the next line confirms.
    EXPECT_TRUE(told("1," + first[0].id + FormEncode(askers.at("me").Mark())).empty());
    EXPECT_TRUE(told("").empty());

    // "third" sends the list but no marks, and a bare id is enough. "other" sends no list at all;
    // waiting for his word would repeat the gift for ever, so it counts as delivered once told.
    EXPECT_EQ(Get<SyncResponse>(sync + "100&done=", "third").actions.size(), 1u);
    const std::string id = Get<SyncResponse>(sync + "100&done=", "third").actions.at(0).id;
    EXPECT_EQ(Get<SyncResponse>(sync + "100&done=" + id, "third").actions.size(), 0u) << "an older game has no marks";
    EXPECT_EQ(Get<SyncResponse>(sync + "100", "other").actions.size(), 1u);
    EXPECT_EQ(Get<SyncResponse>(sync + "100", "other").actions.size(), 0u) << "older games never say that they have it";
}

TEST(CommunityTest, WhoNeverHearsIsToldTheNewest) {
    const Database database(":memory:");
    Community community(database);
    // A reference into the community's own data, so the checks below see what the thousand sends
    // have done to the account.
    const Account& away = community.Register("key", "Anna the First", 0);
    for (int i = 0; i < 1000; ++i) community.Send(away, "dance", Json(i));
    // What waits for a player is bounded, or one who never comes back would grow without end. The
    // oldest go first: the last of the actions 0 to 999 is still there.
    EXPECT_LE(away.actions.size(), 500u);
    EXPECT_EQ(away.actions.back().data, "999");
}

TEST_F(GameServerTest, ALineWhoseAnswerWasLostIsThereOnce) {
    const std::string to = "&clanId=" + Found("Wolves"), say = "action=wallMessageAdd&text=simple%3bHello" + to;
    // The same `sending` number marks a repeat of the same line. Ten of them are ten successes but
    // one entry, and they don't count against the limit on fast writing.
    for (int i = 0; i < 10; ++i) EXPECT_EQ(ErrorOf(say + "&sending=1"), 0) << "nor is it too fast";
    EXPECT_EQ(ErrorOf(say + "&sending=2"), 0);
    const auto wall = Get<std::vector<ChatMessageData>>("action=wallMessageList&timestamp=0" + to);
    // One for each number. The text is the same in both, so it is the number that decides and not
    // the content.
    EXPECT_EQ(std::ranges::count(wall, "simple;Hello", &ChatMessageData::text), 2);
}

TEST_F(GameServerTest, WhoFoundsOrJoinsAClanAgainHasOnlyNotHeardTheAnswer) {
    const std::string id = Found("Wolves"), join = "action=clanRequestAdd&clanId=" + id;
    // The second founding by the same leader under the same name gives back the clan that exists.
    // Otherwise a lost answer would leave him with an error about a clan that is his.
    EXPECT_EQ(Found("Wolves"), id);
    // Joining twice succeeds twice but adds one member: founder and guest make two.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(ErrorOf(join, "other"), 0);
    EXPECT_EQ(Get<ClanInfoResponse>("action=clanInfo&clanId=" + id).users.size(), 2u);
    // "other" is in that clan but doesn't lead it, so for him this is no repeat. The founder with
    // another name isn't repeating either.
    EXPECT_EQ(ErrorOf("action=clanCreate&name=Wolves", "other"), 9003) << "it is not his";
    EXPECT_EQ(ErrorOf("action=clanCreate&name=Foxes"), 9003);
}

TEST_F(GameServerTest, WhoComesAndGoesAllTheTimeBuriesNoChat) {
    const std::string id = Found("Wolves"), join = "action=clanRequestAdd&clanId=" + id;
    const std::string uid = Get<SyncResponse>("action=sync&level=2", "other").uid;
    int joined = 0;
    // One second passes in each round, five minutes in all. Refusals are expected here; only the
    // successful joins are counted.
    for (int i = 0; i < 300; ++i, ++now) {
        joined += ErrorOf(join, "other") == 0;
        ErrorOf("action=clanUserDelete&clanId=" + id + "&uid=" + uid, "other");
    }
    EXPECT_GT(joined, 1) << "he may think better of it";
    // At least twice he may return, but soon he has to wait: fewer than seven of 300 attempts may
    // succeed.
    EXPECT_LT(joined, 7);
    const auto wall = Get<std::vector<ChatMessageData>>("action=wallMessageList&clanId=" + id + "&timestamp=0");
    EXPECT_EQ(
        std::ranges::count_if(wall, [](const auto& line) { return line.text.find("Player other") != line.text.npos; }),
        1);
}

TEST_F(GameServerTest, StrangersBehindTheSameRouterKeepNoPlayerOut) {
    const auto ask = [&](const std::string& url) {
        return server->Serving()({.url = url, .from = "10.0.0.1"}).value.status;
    };
    // The server has forgotten the turns but the askers have not, so whatever they ask now is
    // signed with a turn of before.
    Restart();  // nobody knows his turn
    const std::string heard = Address("action=clanStatus", "other");
    // Eight hundred bad questions from one address: half without any signature, half a stale one
    // of a real player.
    for (int i = 0; i < 400; ++i) {
        ask("http://game/?stranger");
        ask(heard);
    }
    // 409 is the good outcome here, because that refusal carries the new turn. Any other status
    // would mean that the address, or the player whose question was repeated, had been shut out.
    for (const char* udid : {"me", "other", "third"}) EXPECT_EQ(ask(Address("action=clanStatus", udid)), 409) << udid;
}

// Whoever was his host once has many of his questions.
TEST_F(GameServerTest, OldQuestionsLockNobodyOut) {
    const auto ask = [&](const std::string& url, const char* from) {
        return server->Serving()({.url = url, .from = from}).value.status;
    };
    std::vector<std::string> old;
    // Two hundred different questions that "me" really signed, none of which has been sent. After
    // the restart they are all out of date.
    for (int i = 0; i < 200; ++i) old.push_back(Address("action=clanStatus", "me"));
    Restart();
    for (const std::string& url : old) ask(url, "10.0.0.66");
    EXPECT_EQ(ask(Address("action=clanStatus", "me"), "10.0.0.7"), 409) << "which tells him his turn";
}

TEST_F(GameServerTest, AFamilyBeginsAnewAFewTimesADayAndNobodyBringsACrowd) {
    // Tries twice, since the first question of a new device is refused and only teaches it the
    // turn. The name serves as device and as company name and goes into the address unencoded, so
    // it must have no blanks.
    const auto comes = [&](const std::string& who, const char* from) {
        int status = 0;
        for (int i = 0; i < 2; ++i) {
            const std::string url = Address("action=register&avatarId=1&companyName=" + who, who);
            const HttpResponse answer = server->Serving()({.url = url, .from = from}).value;
            askers.at(who).Learn(answer);
            status = answer.status;
        }
        return status == 200;
    };
    // Four children with two games each are eight new players from one address, at one moment. All
    // must be let in.
    for (int child = 0; child < 4; ++child) {
        for (const char* game : {"First", "Second"})
            EXPECT_TRUE(comes(game + std::to_string(child), "10.0.0.7")) << child;
    }
    int crowd = 0;
    // One attempt every ten seconds, 300 of them, so 50 minutes. Some get in, but fewer than 20,
    // and the address stays known for it until the day is over.
    for (int i = 0; i < 300; ++i, now += 10) crowd += comes("Bot" + std::to_string(i), "10.0.0.66");
    EXPECT_GT(crowd, 0);
    EXPECT_LT(crowd, 20);
    // The limit is on new players from that address. It touches neither another address nor a
    // player who was registered before.
    EXPECT_TRUE(comes("Newcomer", "10.0.0.8"));
    EXPECT_TRUE(comes("Bot0", "10.0.0.66")) << "he is here already";
    now += Day;
    EXPECT_TRUE(comes("Cousin", "10.0.0.66")) << "tomorrow is another day";
}

// He writes, lies and comes back. His clan hardly notices.
TEST_F(GameServerTest, AnOutsiderSpoilsNobodysEvening) {
    const std::string id = Found("Wolves"), join = "action=clanRequestAdd&clanId=" + id;
    const std::string say = "action=wallMessageAdd&clanId=" + id + "&text=simple%3b";
    ASSERT_EQ(ErrorOf(join, "other"), 0);
    // They take turns: "other" writes three lines and "me" two.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(ErrorOf(say + "friends", i % 2 ? "me" : "other"), 0);
    ASSERT_EQ(ErrorOf(join, "stranger"), 0);
    // Twenty attempts a minute for an hour, at most ten of which may pass. That could still be 600
    // lines, so the limit alone would not save the older ones; the check below demands that all
    // five are still on the wall.
    for (int minute = 0; minute < 60; ++minute, now += Minute) {
        int written = 0;
        for (int i = 0; i < 20; ++i) written += ErrorOf(say + "spam", "stranger") == 0;
        EXPECT_LE(written, 10);
    }
    const auto wall = Get<std::vector<ChatMessageData>>("action=wallMessageList&clanId=" + id + "&timestamp=0");
    EXPECT_EQ(std::ranges::count(wall, "simple;friends", &ChatMessageData::text), 5);

    const std::string uid = Get<ClanStatusResponse>("action=clanStatus", "stranger").clanUserId;
    ASSERT_EQ(ErrorOf("action=clanUserDelete&clanId=" + id + "&uid=" + uid), 0);
    // Being sent away closes the clan to him alone. An invitation from the leader is what opens it
    // again.
    EXPECT_EQ(ErrorOf(join, "stranger"), static_cast<int>(ServerError::ClanClosed));
    EXPECT_EQ(ErrorOf("action=clanInvite&clanId=" + id + "&uid=" + uid), 0);
    EXPECT_EQ(ErrorOf(join, "stranger"), 0);

    // Newcomers come from elsewhere.
    const auto enrol = [&](const std::string& who, const char* from) {
        // Asks twice for the same reason as any new device: the first answer teaches the turn. The
        // status returned is that of the second.
        Timed<HttpResponse> answer;
        for (int i = 0; i < 2; ++i) {
            const std::string url = Address("action=register&avatarId=1&companyName=" + who, who);
            answer = server->Serving()({.url = url, .from = from});
            askers.at(who).Learn(answer.value);
        }
        return answer.value.status;
    };
    for (int i = 0; i < 100; ++i) enrol("Bot" + std::to_string(i), "10.0.0.66");
    // A hundred registrations from one address must not use up anything that newcomers from
    // elsewhere need.
    EXPECT_EQ(enrol("Newcomer", "10.0.0.7"), 200);
}

TEST_F(GameServerTest, AWeekIsPaidOnceHoweverTheClockIsSet) {
    const auto sync = [&](int merges) {
        return Get<SyncResponse>("action=sync&level=2&collItemsGot=" + std::to_string(merges)).actions.size();
    };
    sync(1);
    sync(100);
    now += Week;
    // The week in which 99 merges were made is over, so its reward is told. There is no `done` in
    // this question, so telling it also settles it.
    EXPECT_EQ(sync(101), 1u);
    // Four times the clock goes back into the paid week, more merges are made there, and the week
    // ends again. The counts keep growing, so there is something to rank each time, but the week
    // has been paid.
    for (int merges = 110; merges < 150; merges += 10) {
        now -= Week;
        sync(merges);
        sync(merges + 5);
        now += Week;
        EXPECT_EQ(sync(merges + 6), 0u);
    }
}

TEST_F(GameServerTest, WeeksThatEndedWhileTheClockWasAheadCostNoLaterPrize) {
    const auto sync = [&](int merges) {
        return Get<SyncResponse>("action=sync&level=2&collItemsGot=" + std::to_string(merges)).actions.size();
    };
    // Added up, the clock stands at week 0, 52, 53 and then 1. The server sees weeks end far ahead
    // and then finds itself back near the beginning.
    for (const int weeks : {0, 52, 1, -52}) {
        now += weeks * Week;
        sync(1);
    }
    now += Week;
    sync(1);
    sync(50);
    now += Week;
    // 49 merges were made in an ordinary week after the clock was right again. If the server went
    // by the latest week it ever settled, this prize would not come for a year.
    EXPECT_EQ(sync(50), 1u);
}

TEST_F(GameServerTest, SomeHoursBackAcrossAMondayBringNoWeekBack) {
    const auto left = [&] {
        return Get<LeaderboardStatusResponse>("action=leaderboardWeeklyUserRank&leaderboardId=coll_items").resetTime;
    };
    // Monday, 8:00: eight hours of the week are gone.
    EXPECT_EQ(left(), Week - 8 * Hour);
    now -= 10 * Hour;
    // Now it is Sunday, 22:00, two hours before the week began. The server stays in the week that
    // it has started, so those two hours are added to a full week; going back would give 2 hours.
    EXPECT_EQ(left(), Week + 2 * Hour);
}

TEST_F(GameServerTest, WhatWasWrittenWhileTheClockWasAheadSilencesNobody) {
    const std::string say = "action=wallMessageAdd&clanId=" + Found("Wolves") + "&text=simple%3bhello";
    // Once by a year and once by three days, as a small step back might be handled differently
    // from a large one.
    for (const UnixTime ahead : {52 * Week, 3 * Day}) {
        now += ahead;
        // Twenty lines at once run into the limit on writing, and the last ones carry a time that
        // lies ahead once the clock is back. They must not hold up a line written two minutes
        // later.
        for (int i = 0; i < 20; ++i) Ask(say);
        now -= ahead;
        Ask("action=clanStatus");
        now += 2 * Minute;
        EXPECT_EQ(ErrorOf(say), 0) << ahead;
    }
}

TEST_F(GameServerTest, RanksTheMergesOfAWeekAndRewardsThePlaceOnce) {
    auto sync = [&](int merges) {
        return Get<SyncResponse>("action=sync&exp=0&level=2&collItemsGot=" + std::to_string(merges) +
                                 "&money=5&payments=0");
    };
    auto rank = [&] {
        return Get<LeaderboardStatusResponse>("action=leaderboardWeeklyUserRank&leaderboardId=coll_items");
    };
    // The first report is the starting point: these 101 merges were made before the server knew
    // the player.
    sync(101);
    EXPECT_EQ(rank().value, 0) << "earlier merges do not count";
    EXPECT_EQ(rank().resetTime, Week - 8 * Hour);
    now += 3 * Day;
    sync(401);
    LeaderboardStatusResponse mine = rank();
    // 401 less the 101 at the start. Days within the week don't matter.
    EXPECT_EQ(mine.value, 300);

    using Rows = std::vector<LeaderboardUserData>;
    auto page = [&](int pos, int num) {
        return Get<Rows>("action=leaderboardWeekly&leaderboardId=coll_items&pos=" + std::to_string(pos) +
                         "&num=" + std::to_string(num));
    };
    // Asks for two rows, beginning one place above the player.
    Rows around = page(mine.pos - 1, 2);
    ASSERT_EQ(around.size(), 2u);
    EXPECT_EQ(around[0].pos, mine.pos - 1);
    EXPECT_GE(around[0].value, 300) << "the player belongs between these two";
    EXPECT_LE(around[1].value, 300);
    // Only four players are registered, so the board is filled with others. The next two lines try
    // its ends: a page far behind the last place is empty, and a position below the first still
    // gives a row.
    EXPECT_EQ(page(1, 250).size(), 250u);
    EXPECT_TRUE(page(100'000, 50).empty());
    EXPECT_EQ(page(INT32_MIN, 1).size(), 1u);

    now += Week;
    // The first report after the week's end does two things: it brings the reward for the old
    // week, and its 10 merges since 401 count for the new one.
    SyncResponse settled = sync(411);
    ASSERT_EQ(settled.actions.size(), 1u);
    EXPECT_EQ(settled.actions[0].action, "rewardLeaderboard");
    auto reward = FromJson<LeaderboardRewardActionData>(Json::Parse(settled.actions[0].data));
    EXPECT_EQ(reward.leaderboardId, "coll_items");
    EXPECT_GT(reward.place, 1);
    EXPECT_EQ(rank().value, 10);
    EXPECT_TRUE(sync(411).actions.empty());
}

// He has played elsewhere. The game tells how many merges are older than the week, and what it counts from one.
TEST_F(GameServerTest, WhoComesInTheMiddleOfAWeekBringsItsMerges) {
    const struct {
        const char *who, *before;
        int counted;
    } cases[] = {{"me", "&collItemsBefore=401", 100}, {"other", "&collItemsBefore=1", 0}, {"third", "", 0}};
    // 501 merges of which 401 are older leave 100 for this week. A `collItemsBefore` of 1 is not
    // taken to mean 500, but counts as nothing, just like leaving it out.
    for (const auto& each : cases) {
        Get<SyncResponse>(std::string("action=sync&level=2&collItemsGot=501") + each.before, each.who);
        EXPECT_EQ(
            Get<LeaderboardStatusResponse>("action=leaderboardWeeklyUserRank&leaderboardId=coll_items", each.who).value,
            each.counted)
            << each.who;
    }
}

TEST_F(GameServerTest, ClansTakeWhoFitsAndAreRunByTheirLeader) {
    using Clans = std::vector<ClanSearchResponse>;
    Clans open = Get<Clans>("action=clanSearch&query=&showAll=0&sortType=0");
    Clans all = Get<Clans>("action=clanSearch&query=&showAll=1&sortType=0");
    EXPECT_GT(open.size(), 3u);
    EXPECT_GT(all.size(), open.size()) << "some want players from later cities";
    // The search ignores capitals, and `showAll` includes clans that the player is too low to
    // join.
    EXPECT_EQ(Get<Clans>("action=clanSearch&query=FOXES&showAll=1&sortType=0").at(0).name, "Sand Foxes");

    std::string id = Found("Wolves");
    // "other" is in no clan yet, so it is the name that is refused. Once he is a member, the same
    // question ends with AlreadyInClan.
    EXPECT_EQ(ErrorOf("action=clanCreate&name=Wolves&icon=&recruitment_level=1&description=", "other"),
              static_cast<int>(ServerError::ClanNameInUse));
    Get<EmptyResponse>("action=clanRequestAdd&clanId=" + id, "other");
    auto info = Get<ClanInfoResponse>("action=clanInfo&clanId=" + id);
    ASSERT_EQ(info.users.size(), 2u);
    EXPECT_EQ(info.description, "a&b=c");
    // Members are listed with the founder first, so the second is the one who has just joined.
    std::string other = info.users[1].uid;

    std::string update =
        "action=clanUpdateInfo&clanId=" + id + "&recruitment_level=1000&name=Foxes&icon=&description=&news=Hi";
    EXPECT_EQ(ErrorOf(update, "other"), static_cast<int>(ServerError::OnlyForLeader));
    EXPECT_EQ(Get<ClanUpdateResponse>(update).news, "Hi");
    EXPECT_EQ(ErrorOf("action=clanRequestAdd&clanId=" + id, "third"), static_cast<int>(ServerError::ClanClosed));

    std::string leave = "action=clanUserDelete&clanId=" + id + "&uid=";
    // The order of these steps follows the rules: a leader can't leave while others remain, and a
    // member can't send him away. He has to hand over first; after that he may go, and the clan
    // lives on.
    EXPECT_EQ(ErrorOf(leave + info.leaderId), 9012);
    EXPECT_EQ(ErrorOf(leave + info.leaderId, "other"), static_cast<int>(ServerError::OnlyForLeader));
    Get<EmptyResponse>("action=clanNewLead&clanId=" + id + "&uid=" + other);
    EXPECT_EQ(Get<ClanStatusResponse>("action=clanStatus").leaderId, other);
    EXPECT_EQ(Get<ClanUserDeleteResponse>(leave + info.leaderId).clanRemoved, EClanRemoved::NotRemoved);
    EXPECT_EQ(ErrorOf(leave + info.leaderId), 9002);
    EXPECT_EQ(Get<ClanStatusResponse>("action=clanStatus").status, EClanStatus::NotInClan);
    // The last member takes the clan with him, so the answer is Removed and the clan can't be
    // found any more.
    EXPECT_EQ(Get<ClanUserDeleteResponse>(leave + other, "other").clanRemoved, EClanRemoved::Removed);
    EXPECT_EQ(ErrorOf("action=clanInfo&clanId=" + id), 9002);
}

TEST_F(GameServerTest, NeighboursDoNotRepeatEachOther) {
    const std::string id =
        Get<std::vector<ClanSearchResponse>>("action=clanSearch&query=&showAll=0&sortType=0").at(0).clanId;
    Get<EmptyResponse>("action=clanRequestAdd&clanId=" + id);
    now += Day;
    const UnixTime start = now;
    // Asking every hour gives the neighbours the chance to talk as time goes by. The question
    // itself doesn't matter.
    for (int hour = 0; hour < 36; ++hour, now += Hour) Get<ClanStatusResponse>("action=clanStatus");
    // A multiset, so that a line said twice is counted twice. Notes of the clan itself are left
    // out by their beginning.
    std::multiset<std::string> said;
    for (const auto& line : Get<std::vector<ChatMessageData>>("action=wallMessageList&clanId=" + id +
                                                              "&format=json&timestamp=" + std::to_string(start)))
        if (line.text.starts_with("simple;")) said.insert(line.text);
    // Without some talk the check for repeats would pass without having looked at anything.
    EXPECT_GT(said.size(), 3u);
    for (const auto& text : said) EXPECT_EQ(said.count(text), 1u) << text;
}

// An older game doesn't tell its language before its next sync.
TEST_F(GameServerTest, NeighboursSpeakAsTheFounderOfTheirClan) {
    // The language at the founding decides. The second founder switches to Russian later and his
    // clan stays English; the third says nothing at first, so the language of his next sync is
    // taken.
    const struct {
        const char *founder, *whenFounded, *later;
        bool isRussian;
    } clans[] = {{"me", "&lang=ru", "&lang=ru", true},
                 {"other", "&lang=en", "&lang=ru", false},
                 {"third", "", "&lang=ru", true}};
    for (const auto& one : clans) {
        const std::string name = std::string("Clan ") + one.founder;
        const auto founded = Get<ClanCreateResponse>(
            "action=clanCreate&icon=&recruitment_level=1&description=&name=" + FormEncode(name) + one.whenFounded,
            one.founder);
        Get<SyncResponse>(std::string("action=sync&level=1&collItemsGot=1&done=") + one.later, one.founder);
        // Time for neighbours to join and greet. Lines without a userid are the clan's own notes
        // and are not searched.
        now += 10 * Minute;
        std::string said;
        for (const auto& line : Get<std::vector<ChatMessageData>>(
                 "action=wallMessageList&timestamp=0&clanId=" + founded.clanId, one.founder))
            if (!line.userid.empty()) said += line.text;
        EXPECT_NE(said.find(one.isRussian ? "Всем привет!" : "Hello everybody!"), said.npos) << name << ": " << said;
    }
}

TEST_F(GameServerTest, NeighboursWhoTakePeopleOfLaterCitiesLiveThere) {
    for (const auto& clan : Get<std::vector<ClanSearchResponse>>("action=clanSearch&query=&showAll=1")) {
        for (const auto& member : Get<ClanInfoResponse>("action=clanInfo&clanId=" + clan.clanId).users)
            EXPECT_GE(member.level, clan.recruitment_level) << clan.name << ", " << member.companyName;
    }
}

// Joins a clan of neighbours, since they are the ones who welcome, reply and help by themselves as
// the ten minutes go by.
TEST_F(GameServerTest, AClanTalksAndHelps) {
    using Clans = std::vector<ClanSearchResponse>;
    std::string id = Get<Clans>("action=clanSearch&query=&showAll=0&sortType=0").at(0).clanId;
    Get<EmptyResponse>("action=clanRequestAdd&clanId=" + id);
    Get<EmptyResponse>("action=wallMessageAdd&clanId=" + id + "&text=simple%3bHello+%26+welcome+%3d%29");
    // Writing to a wall needs membership and is refused with an error. Reading it as a stranger,
    // further below, gives an empty list instead.
    EXPECT_EQ(ErrorOf("action=wallMessageAdd&clanId=" + id + "&text=spy", "stranger"), 9002);
    std::string helpId = Get<SupportRequestResponse>(
                             "action=helpRequest&udid=me&helpType=1&objectId=12&lifetime=3600&description=%7b%7d")
                             .helpId;

    now += 10 * Minute;
    using Messages = std::vector<ChatMessageData>;
    // Asks from the moment when the entries were made, so it shows that a line with exactly that
    // time is included.
    std::string list =
        "action=wallMessageList&clanId=" + id + "&format=json&timestamp=" + std::to_string(now - 10 * Minute);
    Messages wall = Get<Messages>(list);
    ASSERT_GE(wall.size(), 4u) << "the player's two entries, a welcome and a reply";
    EXPECT_EQ(wall[0].userid, "");
    EXPECT_TRUE(wall[0].text.starts_with("user_join_clan;"));
    EXPECT_EQ(wall[1].text, "simple;Hello & welcome =)");
    // Ten minutes in seconds: the age is worked out when the wall is read.
    EXPECT_EQ(wall[1].dtime, 600);
    EXPECT_NE(wall.back().username, "");
    EXPECT_TRUE(Get<Messages>(list, "stranger").empty());

    std::string sync = "action=sync&exp=0&level=1&collItemsGot=1&money=0&payments=0";
    std::vector<ActionData> actions = Get<SyncResponse>(sync).actions;
    ASSERT_EQ(actions.size(), 1u) << "somebody helped";
    auto help = FromJson<ClanSupportActionData>(Json::Parse(actions[0].data));
    // The action gives the request as a number while the answer to the request gave it as text;
    // both must name the same one.
    EXPECT_EQ(std::to_string(help.requestId), helpId);
    EXPECT_EQ(help.objectId, 12);
    EXPECT_TRUE(Get<SyncResponse>(sync).actions.empty()) << "told once";

    using Requests = std::vector<SupportRequestData>;
    Requests requests = Get<Requests>("action=helpList&udid=me");
    ASSERT_FALSE(requests.empty()) << "others need help as well";
    // The first help is accepted and uses up the request for this player, so the same question
    // again finds it gone.
    Get<SupportToMemberResponse>("action=helpAct&udid=me&helpId=" + requests[0].help_id);
    EXPECT_EQ(ErrorOf("action=helpAct&udid=me&helpId=" + requests[0].help_id),
              static_cast<int>(ServerError::RequestGone));
}

// The founder asks for help and gets it but writes nothing. For half an hour the wall is searched
// for any line under his uid: the server may let neighbours speak, but must not make up words for
// a real player.
TEST_F(GameServerTest, PlayersSpeakForThemselves) {
    const std::string id = Found("Wolves");
    Get<EmptyResponse>("action=clanRequestAdd&clanId=" + id, "other");
    const std::string ask = "action=helpRequest&udid=me&helpType=1&objectId=12&lifetime=3600&description=%7b%7d";
    const std::string helpId = Get<SupportRequestResponse>(ask).helpId;
    Get<SupportToMemberResponse>("action=helpAct&udid=other&helpId=" + helpId, "other");
    const std::string me = Get<ClanStatusResponse>("action=clanStatus").clanUserId;
    for (int minute = 0; minute < 30; ++minute) {
        now += Minute;
        for (const auto& line : Get<std::vector<ChatMessageData>>("action=wallMessageList&timestamp=0&clanId=" + id))
            EXPECT_NE(line.userid, me) << line.text;
    }
}

// However strong he gets: he does a good part of his clan's raid, and not nearly all.
TEST_F(GameServerTest, NeighboursFollowWhoeverLeadsTheRaid) {
    const std::string id =
        Get<std::vector<ClanSearchResponse>>("action=clanSearch&query=&showAll=0&sortType=0").at(0).clanId;
    Get<EmptyResponse>("action=clanRequestAdd&clanId=" + id);
    // Time for the neighbours to have done something, and for a large report to be believable.
    now += Day;
    const std::string ask = "action=clanEvents&clanId=" + id + "&clanUserId=x&events=";
    const int raid = Get<ClanEventsResponse>(ask).events.at(1).eventId;
    // With 40,000 done the clan's total must lie between about 66,700 and 160,000; with 3,000,000
    // between 5 and 12 million. So the neighbours grow with the player instead of having a fixed
    // pace.
    for (const int done : {40'000, 3'000'000}) {
        const std::string report = "[{\"eventId\":" + std::to_string(raid) +
                                   ",\"counter\":\"\",\"count\":" + std::to_string(done) + ",\"factoryCount\":0}]";
        const int all = Get<ClanEventsResponse>(ask + FormEncode(report)).events.at(1).clanValue;
        EXPECT_GT(done, 0.25 * all) << done;
        EXPECT_LT(done, 0.6 * all) << done;
    }
}

TEST_F(GameServerTest, ClanEventsCountWhatMembersReport) {
    std::string id = Found("Wolves");
    auto report = [&](int event, int count) {
        std::string events = "[{\"eventId\":" + std::to_string(event) +
                             ",\"counter\":\"\",\"count\":" + std::to_string(count) + ",\"factoryCount\":0}]";
        return Get<ClanEventsResponse>("action=clanEvents&clanId=" + id + "&clanUserId=x&events=" + FormEncode(events))
            .events;
    };
    std::vector<ClanEventData> events =
        Get<ClanEventsResponse>("action=clanEvents&clanId=" + id + "&clanUserId=x&events=").events;
    ASSERT_EQ(events.size(), 2u);
    EXPECT_EQ(events[1].counter, "raid_counter");
    EXPECT_EQ(events[0].timeToEnd, Week - 8 * Hour);
    report(events[0].eventId, 30);
    // The report claims over two thousand million right after one of 30. It is accepted without an
    // error, but only as much counts as the time allows.
    EXPECT_LT(report(events[0].eventId, INT32_MAX)[0].clanValue, 100'000) << "nobody does so much in an hour";
    auto info = Get<ClanEventInfoResponse>("action=clanEventInfo&eventId=" + std::to_string(events[0].eventId));
    EXPECT_GE(info.userProgress.at(0).val, 30);

    std::string add = "action=clanPointsAdd&source=merger_counter&points=";
    EXPECT_EQ(Get<ClanPointsAddResponse>(add + "700").playerAllTimeClanPoints, 700);
    // Points are limited in the same way: the 700 count in full, the absurd number doesn't.
    EXPECT_LT(Get<ClanPointsAddResponse>(add + "2000000000").playerAllTimeClanPoints, 1'000'000);

    now += Week;
    // A new week has events with new ids. The report still names the old one, and must not be
    // credited to its successor or bring it back.
    EXPECT_NE(report(events[0].eventId, 30)[0].eventId, events[0].eventId);
    auto progress = Get<ClanEventsProgressResponse>("action=clanEventsProgress&clanId=" + id + "&clanUserId=x&events=");
    EXPECT_EQ(progress.currentEvents.size(), 2u);
}

// He hears it until his game has it, wherever he is by then.
TEST_F(GameServerTest, WhoIsAwayWhenTheWeekEndsHearsWhatHisClanHasReached) {
    const std::string id = Found("Wolves"), ask = "action=clanEvents&clanId=" + id + "&events=";
    Get<EmptyResponse>("action=clanRequestAdd&clanId=" + id, "other");
    const std::vector<ClanEventData> begun = Get<ClanEventsResponse>(ask).events;
    // An empty report, which makes "other" known as present in this week's events.
    Get<ClanEventsResponse>(ask, "other");
    now += 3 * Day;
    std::vector<RunningClanEventData> done{{.eventId = begun[0].eventId, .count = 700}};
    const int seen = Get<ClanEventsResponse>(ask + FormEncode(ToJson(done).Write()), "other").events.at(0).clanValue;
    EXPECT_GE(seen, 700);
    const std::string uid = Get<ClanStatusResponse>("action=clanStatus").clanUserId;
    // The leadership has to change hands while both are members, since a leader can't leave as
    // long as others remain.
    Get<EmptyResponse>("action=clanNewLead&uid=" + Get<ClanStatusResponse>("action=clanStatus", "other").clanUserId +
                       "&clanId=" + id);
    // Two weeks pass without a question, so the server has to settle the event when it is next
    // asked. Only then does the player leave.
    now += 2 * Week;
    Get<ClanUserDeleteResponse>("action=clanUserDelete&clanId=" + id + "&uid=" + uid, "other");
    const auto told = [&](const char* udid) {
        std::map<int, ClanEventData> events;
        // The empty `done` leaves the actions in place, so this can be asked repeatedly. The map
        // also catches an event that is told twice.
        for (const ActionData& action : Get<SyncResponse>("action=sync&level=1&collItemsGot=1&done=", udid).actions) {
            if (action.action != "clanEventOver") continue;
            const auto event = FromJson<ClanEventData>(Json::Parse(action.data));
            EXPECT_TRUE(events.emplace(event.eventId, event).second) << "once";
        }
        return events;
    };
    const auto results = told("me");
    // Two weeks have gone by, but only the two events of the first were his.
    ASSERT_EQ(results.size(), 2u) << "the clash and the raid of the week that he was there";
    EXPECT_GE(results.at(begun[0].eventId).clanValue, seen);
    EXPECT_EQ(results.at(begun[0].eventId).timeToEnd, 0);
    EXPECT_EQ(told("me").size(), 2u);
    EXPECT_EQ(told("third").size(), 0u);
}

// The server was off when the week ended. One guest has done more since he last reached it, and another has left.
struct LateWeekTest : GameServerTest {
    // Built after the base class, whose constructor has started the server and registered the
    // players, so founding a clan is possible here.
    const std::string id = Found("Wolves");
    std::vector<ClanEventData> begun;
    // Days 0, 1, 5 and 8: the third step crosses the Monday with no question asked. The 700 of
    // "other" are the last that the server heard of him in that week.
    LateWeekTest() {
        for (const char* udid : {"other", "third"}) Get<EmptyResponse>("action=clanRequestAdd&clanId=" + id, udid);
        now += Day;  // some neighbours come
        for (const char* udid : {"me", "other", "third"}) begun = Report(udid, {});
        now += 4 * Day;
        Report("other", {{.eventId = begun[0].eventId, .count = 700}});
        now += 3 * Day;
    }
    // Counts are running totals for an event, not additions. An empty list is a valid report that
    // tells of nothing new.
    std::vector<ClanEventData> Report(const char* udid, const std::vector<RunningClanEventData>& done) {
        return Get<ClanEventsResponse>("action=clanEvents&clanId=" + id + "&events=" + FormEncode(ToJson(done).Write()),
                                       udid)
            .events;
    }
    // What each event that is over has brought, as his game is told until it says that it knows.
    std::map<int, int> Told(const char* udid) {
        std::map<int, int> values;
        for (const ActionData& action : Get<SyncResponse>("action=sync&level=1&collItemsGot=1&done=", udid).actions) {
            if (action.action != "clanEventOver") continue;
            const auto event = FromJson<ClanEventData>(Json::Parse(action.data));
            EXPECT_EQ(event.timeToEnd, 0);
            EXPECT_TRUE(values.emplace(event.eventId, event.clanValue).second) << "once";
        }
        return values;
    }
};

TEST_F(LateWeekTest, WhatAMemberDidForItCountsOnceAndIsToldToAllWhoWereThere) {
    const int clash = begun[0].eventId, raid = begun[1].eventId;
    const auto before = Told("me");
    ASSERT_GE(before.at(clash), 700);
    // Two events only, those that are running: "me" has no late news, so the old ones are not
    // shown to him here.
    EXPECT_EQ(Report("me", {}).size(), 2u);
    const auto members = Get<ClanInfoResponse>("action=clanInfo&clanId=" + id).users;
    ASSERT_GT(members.size(), 3u);
    for (const auto& member : members) {
        // Sends away the neighbours, whose uids begin with "n", and "third". What they did must
        // stay in the total, and "third" must still hear the result.
        if (member.uid[0] == 'n' || member.companyName == "Player third")
            Get<ClanUserDeleteResponse>("action=clanUserDelete&clanId=" + id + "&uid=" + member.uid);
    }
    Restart();
    std::vector<RunningClanEventData> done{{.eventId = clash, .count = 1500}, {.eventId = raid, .count = 40'000}};
    for (int time = 0; time < 2; ++time) {
        const auto events = Report("other", done);
        // The two running events come first, then the two that are over and for which he reported
        // late.
        ASSERT_EQ(events.size(), 4u) << "he may not have heard the first answer";
        EXPECT_GT(events[0].timeToEnd, 0);
        EXPECT_EQ(events[2].eventId, clash);
        EXPECT_EQ(events[2].timeToEnd, 0);
        // His total was 700 and is now 1500, so 800 are added to what everybody was told before.
        EXPECT_EQ(events[2].clanValue, before.at(clash) + 800) << "what neighbours did is there, though they are gone";
        EXPECT_GE(events[3].clanValue, before.at(raid) + 40'000);
        for (const char* udid : {"me", "other", "third"})
            EXPECT_EQ(Told(udid), (std::map{std::pair{clash, events[2].clanValue}, {raid, events[3].clanValue}}));
        // The second round claims far more and must give exactly the values of the first: the late
        // report is taken once, and a repeat only gets the same answer.
        done[0].count = done[1].count = 9'000'000;
    }
    now += Week;
    EXPECT_EQ(Report("other", done).size(), 2u) << "he has told of it already";
}

TEST_F(LateWeekTest, OnlyWhatWasPossibleByItsEndAndInThisClanCounts) {
    const int clash = begun[0].eventId;
    const RunningClanEventData lie{.eventId = clash, .count = INT32_MAX};
    // Long after the event's end. The time that has passed since must not raise what could have
    // been done in it.
    now += 2 * Week;
    const int value = Report("other", {lie}).at(2).clanValue;
    EXPECT_GT(value, 1'000'000);
    // The most that is believed is 50,000 an hour for the 168 hours of a week, with 10,000 to
    // spare: 8,410,000. The lower bound shows that a late report still counts for a lot.
    EXPECT_LE(value, 50'000 * 7 * 24 + 10'000);
    Get<ClanUserDeleteResponse>("action=clanUserDelete&clanId=" + id +
                                    "&uid=" + Get<ClanStatusResponse>("action=clanStatus", "third").clanUserId,
                                "third");
    now += Hour;
    Get<EmptyResponse>("action=clanRequestAdd&clanId=" + id, "third");
    // "third" was a member in that week, but has left and come back. His late claim is dropped, so
    // he gets just the two running events.
    EXPECT_EQ(Report("third", {lie}).size(), 2u) << "who comes now has done that for others";
}

TEST_F(GameServerTest, WhoIsSentAwayIsPaidForWhatHisClanHasReachedAndTheOthersKeepIt) {
    const std::string id = Found("Wolves"), ask = "action=clanEvents&clanId=" + id + "&events=";
    Get<EmptyResponse>("action=clanRequestAdd&clanId=" + id, "other");
    const std::vector<ClanEventData> begun = Get<ClanEventsResponse>(ask, "other").events;
    now += Day;
    const std::string report =
        ask +
        FormEncode(ToJson(std::vector<RunningClanEventData>{{.eventId = begun[0].eventId, .count = 700}}).Write());
    const std::string uid = "&uid=" + Get<ClanStatusResponse>("action=clanStatus", "other").clanUserId;
    Get<ClanEventsResponse>(report, "other");
    Get<ClanUserDeleteResponse>("action=clanUserDelete&clanId=" + id + uid);
    // The 700 stay with the clan after the one who earned them is gone.
    EXPECT_GE(Get<ClanEventsResponse>(ask).events.at(0).clanValue, 700);
    const auto told = Get<SyncResponse>("action=sync&level=1&collItemsGot=1&done=", "other").actions;
    // The results of both events and then the dismissal. The order matters to the game, which
    // handles them one after the other.
    ASSERT_EQ(told.size(), 3u);
    EXPECT_GE(FromJson<ClanEventData>(Json::Parse(told[0].data)).clanValue, 700);
    EXPECT_EQ(told[2].action, "clanExpelled") << "after what he is paid for";

    // He comes back, and has another game that doesn't know of it.
    Get<EmptyResponse>("action=clanInvite&clanId=" + id + uid);
    Get<EmptyResponse>("action=clanRequestAdd&clanId=" + id, "other");
    // His report is empty, and yet his own 700 are there: the server has kept them with him, not
    // with his game.
    EXPECT_EQ(Get<ClanEventsResponse>(ask, "other").events.at(0).playerValue, 700);
    // The same 700 reported again would make at least 1400 if they were added to what the clan
    // already has.
    EXPECT_LT(Get<ClanEventsResponse>(report, "other").events.at(0).clanValue, 1400) << "it counts once";
}

TEST_F(GameServerTest, NeighboursGetUpForTheFriendsOfAClansFounders) {
    const std::string id = Found("Wolves");
    const auto value = [&] {
        return Get<ClanEventsResponse>("action=clanEvents&events=&clanId=" + id).events.at(0).clanValue;
    };
    const auto about = [&] { return Get<ClanInfoResponse>("action=clanInfo&clanId=" + id); };
    // Two days of hourly questions, so that neighbours can join and do their share.
    for (int hour = 0; hour < 48; ++hour, now += Hour) value();
    EXPECT_GT(about().users.size(), 5u) << "they have come by themselves";
    int reached = value();
    const int points = about().points;
    // Takes the second member, as the first is the founder.
    Get<ClanUserDeleteResponse>("action=clanUserDelete&clanId=" + id + "&uid=" + about().users.at(1).uid);
    EXPECT_GE(value(), reached) << "also where one is sent away";
    // Friends 2 to 10 and the founder are ten, which fills the clan, so the eleventh is refused.
    // Together with more than four neighbours they would not fit; a neighbour must leave for a
    // friend, but a friend never for another.
    for (int i = 2; i <= 11; ++i) {
        const std::string who = "friend " + std::to_string(i);
        Register(who, who);
        EXPECT_EQ(ErrorOf("action=clanRequestAdd&clanId=" + id, who),
                  i <= 10 ? 0 : static_cast<int>(ServerError::ClanFull))
            << who;
        // Compared with the value after the friend before, so the total may not sink at any single
        // step.
        EXPECT_GE(value(), reached) << "what they did together stays";
        reached = value();
    }
    EXPECT_GE(about().points, points - 10) << "which is what rounding takes";
}

TEST_F(GameServerTest, WhoKnowsAClansNameFindsItThoughHeCannotJoin) {
    const std::string id = Found("Wolves"), join = "action=clanRequestAdd&clanId=" + id;
    Get<EmptyResponse>(join, "other");
    Get<ClanUserDeleteResponse>("action=clanUserDelete&clanId=" + id +
                                "&uid=" + Get<ClanStatusResponse>("action=clanStatus", "other").clanUserId);
    // `showAll=0` asks for clans that the player can join. This one is closed to him, so a search
    // without regard to the name would leave it out.
    const auto found = [&](const char* name) {
        return Get<std::vector<ClanSearchResponse>>(std::string("action=clanSearch&showAll=0&query=") + name, "other");
    };
    EXPECT_EQ(found("wolves").size(), 1u);
    const auto part = found("wolv");
    ASSERT_EQ(part.size(), 1u);
    // The level tells the game to show the clan as closed. It applies to whoever was sent away,
    // not to the clan as a whole.
    EXPECT_EQ(part[0].recruitment_level, ClosedClan) << "to him";
    EXPECT_TRUE(found("nobody").empty());
    EXPECT_EQ(ErrorOf(join, "other"), static_cast<int>(ServerError::ClanClosed));
}

TEST_F(GameServerTest, RanksTheOtherClans) {
    using Clans = std::vector<LeaderboardClanData>;
    std::string board = "action=leaderboard&leaderboardId=clanpoints&pos=1&num=500";
    Clans before = Get<Clans>(board);
    EXPECT_GE(before.at(0).value, before.at(1).value);
    Get<EmptyResponse>(
        "action=clanRequestAdd&clanId=" +
        Get<std::vector<ClanSearchResponse>>("action=clanSearch&query=&showAll=0&sortType=0").at(0).clanId);
    // One clan less than before joining: the player's own is left out of the list.
    EXPECT_EQ(Get<Clans>(board).size(), before.size() - 1);
}

TEST_F(GameServerTest, RemembersEverythingAndBeginsAnewBesideDamagedData) {
    const std::string id = Found("Wolves");
    Restart();
    EXPECT_EQ(Get<ClanStatusResponse>("action=clanStatus").clanId, id);
    // The file may only be replaced once the server has closed it.
    server.reset();
    ASSERT_TRUE(ReplaceFile(folder + "/community.db", std::string(10'000, 'x')));
    Restart();
    // Everybody is unknown now, which is a proper error and no failure to start. The unreadable
    // file is set aside under another name and not overwritten.
    EXPECT_EQ(ErrorOf("action=clanStatus"), 1002) << "the game introduces its player again";
    EXPECT_EQ(Register("me", "Anna the First"), 0);
    EXPECT_TRUE(FileExists(folder + "/community.db.damaged"));
}

// Everything stood in one text file once. What cannot be read of it costs nothing else.
TEST_F(GameServerTest, TakesOverWhatAnOlderServerKept) {
    server.reset();
    std::filesystem::remove(folder + "/community.db");
    // Follows the way in which accounts without a device entry are recognised: "p" and the first
    // twelve hex digits of the MD5 of the device's name.
    const std::string uid = "p" + Md5("me").substr(0, 12);
    // One account and one clan have a list where the name should be. They must be dropped without
    // taking the readable account, clan, wall and points with them.
    ASSERT_TRUE(ReplaceFile(folder + "/community.json", R"({"accounts":[{"uid":")" + uid +
                                                            R"(","name":"Falcon","level":3},
        {"uid":"p2","name":["?"]}], "clans":[{"id":"c7","name":["?"]},
        {"id":"c8","name":"Wolves","leader":")" + uid + R"(","members":[{"uid":")" +
                                                            uid + R"(","joined":5,"points":40}],
         "wall":[{"id":9,"time":6,"uid":")" + uid + R"(","text":"simple;Hello"}]}],
        "requests":[{"id":11,"uid":")" + uid + R"(","type":1,"end":2000000000}],
        "plans":[{"time":5,"clan":"c8","text":"Hi"}],"week":2870,"lastId":20})"));
    // The first start reads the text file and removes it; the second finds everything in the
    // database alone.
    for (int start = 0; start < 2; ++start) {
        Restart();
        // This account names no device, so the server has to be told of the device before its
        // player can ask.
        server->Recognise("me");
        EXPECT_EQ(Get<ClanStatusResponse>("action=clanStatus").clanId, "c8");
        EXPECT_EQ(Get<ClanInfoResponse>("action=clanInfo&clanId=c8").points, 40);
        EXPECT_EQ(Get<std::vector<ChatMessageData>>("action=wallMessageList&clanId=c8&timestamp=0").at(0).text,
                  "simple;Hello");
        EXPECT_EQ(ErrorOf("action=clanInfo&clanId=c7"), 9002);
        EXPECT_FALSE(FileExists(folder + "/community.json"));
    }
    EXPECT_EQ(Register("other", "Falcon"), 1001);
}

// The program ends at any moment. What it has answered is there, and there is no half of anything.
TEST_F(GameServerTest, AClanIsFoundedWholeOrNotAtAll) {
    // An open SQLite database must not be carried into a forked process, so the parent closes its
    // server before each fork and the child opens one of its own.
    server.reset();
    for (int attempt = 0; attempt < 5; ++attempt) {
        int answers[2];
        ASSERT_EQ(pipe(answers), 0);
        const pid_t child = fork();
        if (child == 0) {
            Restart();
            // Founds clans as fast as it can until it is killed. The clock it moves is the child's
            // copy; the parent's stays where it was.
            for (int i = 0; i < 10'000; ++i, now += 2) {
                const std::string who = std::to_string(attempt) + "-" + std::to_string(i);
                Register(who, "Founder " + who);
                Found("Clan " + who, who);
                // Sent after the clan was founded and answered, so a number in the pipe is a
                // promise that must hold after the kill.
                if (write(answers[1], &i, sizeof i) < 0) break;
            }
            // Leaves at once, without running the fixture's destructor, which would delete the
            // folder that the parent is about to examine.
            _exit(0);
        }
        // As long as the parent holds a writing end itself, reading would wait for ever instead of
        // reaching the end after the child is dead.
        close(answers[1]);
        // The child is killed after it has told of number 5, 8, 11, 14 or 17, depending on the
        // attempt, so the blow falls at different moments.
        int last = -1, answered = -1;
        while (last < 5 + attempt * 3 && read(answers[0], &last, sizeof last) == sizeof last) answered = last;
        // Can't be caught, so the server gets no chance to finish or tidy up. What the child still
        // managed to write is read from the pipe afterwards.
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(answers[0], &last, sizeof last) == sizeof last) answered = last;
        close(answers[0]);
        // The child's clock ran ahead by two seconds a round, less than six hours at the very
        // most. A day puts the parent's clock behind everything that was written.
        now += Day;

        Restart();
        // Goes one beyond the last number told, since that founding may have been under way when
        // the child died.
        for (int i = 0; i <= answered + 1; ++i) {
            const std::string who = std::to_string(attempt) + "-" + std::to_string(i);
            const Json status = Ask("action=clanStatus", who);
            const std::string id = status["data"]["clanId"].AsText();
            // Only the unfinished one may be missing. If its clan exists, it has to be complete
            // like the others: name, leader and the first line on the wall.
            if (i > answered && id.empty()) continue;
            const auto clan = Get<ClanInfoResponse>("action=clanInfo&clanId=" + id, who);
            EXPECT_EQ(clan.name, "Clan " + who);
            EXPECT_EQ(clan.leaderId, clan.clanUserId);
            EXPECT_EQ(Get<std::vector<ChatMessageData>>("action=wallMessageList&clanId=" + id, who).at(0).text,
                      "clan_create");
        }
        server.reset();
    }
    Restart();
}

TEST_F(GameServerTest, AnswersOnAPortAsWell) {
    // Puts the same handler behind a real port, so signature and turn work as in the other tests.
    // The listener takes whatever address it gets and tells it below.
    HttpListener listener(server->Serving());
    HttpClient http;
    std::string url = Address("action=clanStatus", "me", listener.Address() + "/");
    Task<HttpResponse> task = http.Send({url});
    // The client's task moves on only as frames are run, so the test runs them itself. The bound
    // of 1000 rounds ends it after a few seconds if no answer comes.
    for (int i = 0; i < 1000 && !task.IsDone(); ++i) {
        frame.Run(0.01);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    EXPECT_TRUE(task.Result().body.starts_with("hash=")) << task.Result().error;
}

}  // namespace
}  // namespace dawn
