/*
 * Answers a game's questions over HTTP from the community that the database holds. Serving takes
 * an address apart into a Question, Refuse judges its signature, its turn and how much was asked,
 * and Answer lets the action work on the community, saves, and signs what it sends back. The
 * Community refers to the Database, so a new Database is followed by Remember, which reads a new
 * Community from it. When answering or saving fails, Remember also brings memory back to what was
 * last kept. Turns and counts live in memory only, the turns for one session.
 */
#include "gameserver/GameServer.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <random>

#include "engine/base/Log.h"
#include "engine/content/FieldsJson.h"
#include "engine/net/HttpDate.h"
#include "engine/system/Device.h"
#include "engine/system/Encoding.h"
#include "engine/system/Files.h"
#include "engine/system/Hash.h"
#include "gameserver/Actions.h"
#include "gameserver/Neighbours.h"
#include "gameserver/protocol/Asker.h"

namespace dawn {

using namespace gameserver;

namespace {

constexpr double UsualDelay = 0;  // it answers in the next frame

// The names and values of a query, as they stand there.
Form Split(std::string_view query) {
    Form form;
    while (!query.empty()) {
        std::string_view piece = query.substr(0, query.find('&'));
        // The last piece has no "&" behind it, hence the limit. From "a=1&b&c=x=y" come a with
        // "1", b with an empty value, and c with "x=y".
        query.remove_prefix(std::min(piece.size() + 1, query.size()));
        std::string_view name = piece.substr(0, piece.find('='));
        form.emplace_back(name, piece.substr(std::min(name.size() + 1, piece.size())));
    }
    return form;
}

}  // namespace

// An address such as "...?udid=5f1&rand=77&ver=1.2.3&hash=0c4&action=clanInfo&clanId=c3".
struct GameServer::Question {
    std::string key, hash, turn, signature;
    std::string number;  // to be repeated in the answer
    std::string action;  // with its values: the part that is signed
    Form form;

    explicit Question(std::string_view url) {
        // Without a question mark this gives the end of the address, and so an empty query. For an
        // empty address, size() - 1 wraps round to the greatest number, and adding 1 gives 0.
        std::string_view query = url.substr(std::min(url.find('?'), url.size() - 1) + 1);
        size_t end = std::min(query.find("&action="), query.size());
        for (auto& [name, value] : Split(query.substr(0, end))) {
            if (name == "udid") key = FormDecode(value);
            if (name == "rand") number = value;
            if (name == "hash") hash = value;
            if (name == "turn") turn = value;
            if (name == "sign") signature = value;
        }
        // Kept undecoded, because the digest and the signature are reckoned over the text as it
        // was sent. Only the copies in the form are decoded. Names behind "&action=" are values of
        // the action, even if one is called "hash".
        action = query.substr(std::min(end + 1, query.size()));
        form = Split(action);
        for (auto& [name, value] : form) value = FormDecode(value);
    }
    std::string ActionName() const { return form.empty() ? "" : form[0].second; }
};

// Nobody can foresee it.
static std::string NewSecret() {
    std::random_device chance;
    std::string secret;
    for (int i = 0; i < 8; ++i) secret += std::to_string(chance()) + " ";
    return Sha256(secret);
}

GameServer::GameServer(Settings given) : settings(std::move(given)) {
    const std::string path = settings.folder + "/community.db";
    std::error_code isThere;
    std::filesystem::create_directories(settings.folder, isThere);
    // The database must stand before Remember runs, for the new Community keeps a reference to it.
    const auto open = [this](const std::string& file) {
        database = std::make_unique<Database>(file);
        Remember();
    };
    try {
        try {
            open(path);
        } catch (const FormatError&) {
            LogCurrentException("the server's data are damaged, and put aside");
            // The community goes first, since its statements keep the connection open, and the
            // file should be closed before it is renamed.
            community.reset();
            database.reset();
            // The log and its index go along: left behind, they would be taken for those of the
            // new file. A part that does not exist only sets the error code, which nobody reads.
            for (const char* part : {"", "-wal", "-shm"}) {
                std::filesystem::rename(path + part, path + ".damaged" + part, isThere);
            }
            open(path);
        }
    } catch (const Error& error) {
        LogCurrentException("the server cannot keep its data");
        whyForgetful = error.what();
        open(":memory:");
    }
    TakeKey();
}

void GameServer::TakeKey() {
    // Beside the data: it is the same server when those are lost.
    const std::string path = settings.folder + "/key";
    std::string secret = ReadFile(path).value_or("");
    if (secret.empty()) {
        secret = NewSecret();
        (void)ReplaceFile(path, secret);
    }
    key.emplace(Sha256(secret));
    mark = MarkOf(key->Public());
    // What was signed for another server or an older session says nothing in this one.
    session = key->Public() + NewSecret().substr(0, 16);
}

GameServer::~GameServer() = default;

void GameServer::Remember() {
    community = std::make_unique<Community>(*database);
    // These two come from the settings and not from the database, so each new Community has to be
    // given them.
    community->clashes = settings.clashes;
    community->pleas = settings.pleas;
    if (community->clans.Count() > 0) return;
    const std::string older = settings.folder + "/community.json";
    const auto file = ReadFile(older);
    if (file) Guarded("the server's data so far", [&] { community->TakeOver(Json::Parse(*file)); });
    // Reached with an empty community: there was no older file, it could not be taken over, or it
    // held no clans.
    if (community->clans.Count() == 0) neighbours::FoundClans(*community, settings.clock());
    community->Save();
    std::error_code isGone;
    if (file) std::filesystem::rename(older, older + ".old", isGone);
}

UnixTime GameServer::DeviceClock() { return Device::Get().utcTime().UnixSeconds(); }

void GameServer::KeepPort(int port) {
    if (port == Port()) return;
    community->ChangeState().port = port;
    Guarded("the server's port", [this] { community->Save(); });
}

Script<Treatment>& GameServer::On(const std::string& action) {
    return treatments.try_emplace(action, Treatment::Fair, UsualDelay).first->second;
}

HttpServer GameServer::Serving() {
    return [this](const HttpRequest& request) -> Timed<HttpResponse> {
        Question question(request.url);
        Timed<Treatment> treatment{Treatment::Fair, UsualDelay};
        std::optional<HttpResponse> refusal = Refuse(request, question);
        const auto script = treatments.find(question.ActionName());
        if (!refusal && script != treatments.end()) treatment = script->second.Take().front();
        // Asked before and after the answer, because registering happens in between. The account
        // is looked up anew each time: Answer may replace the whole community, and a registration
        // that was not kept is then not counted.
        const bool isNew = !community->AccountOf(question.key);
        HttpResponse response = refusal ? *std::move(refusal) : Answer(question, treatment.value);
        if (isNew && community->AccountOf(question.key)) ++newcomers[request.from];
        response.headers.emplace_back("Date", ToHttpDate(DateTime::FromUnixSeconds(settings.clock())));
        return {std::move(response), treatment.after};
    };
}

void GameServer::NoticeMinute() {
    const UnixTime now = settings.clock() / Minute;
    if (std::exchange(minute, now) == now) return;
    asked.clear();
    greetings.clear();
    // Those of strangers would pile up.
    std::erase_if(turns, [this](const auto& each) { return !community->AccountOf(each.first); });
    // The minute is turned into a day: minute 1441 is 86460 seconds, which is day 1. So newcomers
    // are counted per day in UTC, and the rest per minute.
    if (std::exchange(day, now * Minute / Day) != now * Minute / Day) newcomers.clear();
}

// A game asks some twenty times a minute, and more while its player looks at clans. Whoever is new shares a place with
// those who come from where he does.
bool GameServer::IsTooMuch(const std::string& who, bool isPlayer) {
    constexpr int ofPlayer = 300, ofStrangers = 60;
    // Refused questions count as well. A player's 300th in one minute still passes, the 301st does
    // not.
    return ++asked[who] > (isPlayer ? ofPlayer : ofStrangers);
}

// Takes each number once, in any order within the last 64. Bit n of `taken` stands for `last` - n.
// If only 5 was taken, 7 shifts the bits from 1 to 100 and makes them 101; then 6 finds bit 1 free
// and is taken, while a second 5 finds bit 2 set and is turned down.
bool GameServer::Turns::Take(int64_t number) {
    constexpr int64_t mostLeftOut = 1'000'000;
    // One great leap would make all the numbers far below it too old to be taken.
    if (number < 0 || number > last + mostLeftOut) return false;
    if (number > last) {
        // Shifting 64 bits by 64 or more is undefined in C++, and nothing of the old ones would be
        // left anyway.
        taken = number - last < 64 ? taken << (number - last) : 0;
        last = number;
    }
    if (last - number >= 64 || (taken >> (last - number) & 1)) return false;
    taken |= uint64_t{1} << (last - number);
    return true;
}

std::optional<HttpResponse> GameServer::Refuse(const HttpRequest& request, const Question& question) {
    constexpr int tooMany = 429;
    if (request.method != HttpMethod::Get) return HttpResponse{};
    const bool isSigned =
        question.hash == Md5(settings.salt + question.key + question.action + question.number) &&
        IsSignedBy(question.key, SignedPart(question.turn, question.number, question.action), question.signature);
    // Without a valid signature the key proves nothing, so the question counts for the address it
    // came from and not for the player.
    const Account* player = isSigned ? community->AccountOf(question.key) : nullptr;
    const Turn turn = Turn::Parse(question.turn);
    // Asking this uses up the turn, so it may happen only once for a question: here for players,
    // and at the end for strangers, whose turn is not spent if they are refused before.
    const auto isNew = [&] { return turn.session == session && turns[question.key].Take(turn.number); };
    // Whoever only repeats what a player has asked takes none of that player's place. A player's first question names
    // no turn yet: it has a place beside his others, for each address that he may come from.
    NoticeMinute();
    const bool isFromPlayer = player && isNew();
    const bool isGreeting = player && !isFromPlayer && greetings.insert(question.signature).second;
    const std::string who = isFromPlayer ? player->uid
                            : isGreeting ? "hello " + player->uid + " " + request.from
                                         : "from " + request.from;
    // Counted before the signature decides, so that badly signed questions use up the sender's
    // share too. A greeting has a count of its own, but with the strangers' limit.
    if (IsTooMuch(who, isFromPlayer)) return HttpResponse::Refused(tooMany);
    if (!isSigned) return HttpResponse::Refused(403);
    // Enough for a family behind one router in which some begin anew. Whoever plays here himself comes from nowhere.
    constexpr int mostNewcomers = 10;
    const auto sameHouse = player || request.from.empty() ? newcomers.end() : newcomers.find(request.from);
    if (sameHouse != newcomers.end() && sameHouse->second >= mostNewcomers) return HttpResponse::Refused(tooMany);
    // The braces give an empty optional, which lets the question through to Answer, unlike the
    // empty response for other methods above.
    if (isFromPlayer || (!player && isNew())) return {};
    HttpResponse taken = HttpResponse::Refused(Turn::IsTaken);
    // Names the session and a number that is still free, so that the game can sign its question
    // again with them.
    taken.headers.emplace_back("Turn", Turn{session, turns[question.key].last + 1}.ToString());
    return taken;
}

void GameServer::Recognise(const std::string& secret) {
    Guarded("the server's data so far", [&] {
        community->Recognise(secret);
        community->Save();
    });
}

HttpResponse GameServer::Answer(const Question& question, Treatment treatment) {
    if (treatment.kind == Treatment::NoConnection) return HttpResponse::NoConnection();
    if (treatment.kind == Treatment::HttpError) return HttpResponse::Refused(500);
    const UnixTime now = settings.clock();
    int32_t number = std::atoi(question.number.c_str());
    // Flipping the lowest bit always gives another number: 77 becomes 76.
    if (treatment.kind == Treatment::OtherNumber) number ^= 1;

    ServerError error = treatment.error;
    Json data;
    if (error == ServerError::None) {
        static const Account stranger;
        const Account* player = community->AccountOf(question.key);
        try {
            // Comes before the action, so that what it counts falls into the new week. Both are
            // kept by the same Save.
            community->TurnWeek(now);
            try {
                data = gameserver::Answer(
                    {*community, settings.rules, player ? *player : stranger, question.key, question.form, now, mark});
            } catch (const Refused& refused) {
                error = refused.error;
            } catch (const FormatError&) {
                error = ServerError::BadRequest;
            }
            // Runs after a refusal, too: the turned week is kept, and so is whatever the action
            // changed before it refused.
            community->Save();
        } catch (const std::exception&) {
            // Nobody is told of what is not kept, and it has never happened.
            LogCurrentException("the game server");
            // `player` points into the old community and must not be used after this.
            Remember();
            return HttpResponse::Refused(500);
        }
    }

    Json envelope = Json::Object();
    envelope.Set("time", std::min<UnixTime>(now, INT32_MAX)).Set("error", static_cast<int32_t>(error));
    envelope.Set("msg", error == ServerError::None ? "" : NameOf(error)).Set("rand", number);
    if (!data.IsNull()) envelope.Set("data", std::move(data));
    // Written once, since the digest has to cover the very text that is sent.
    std::string json = envelope.Write(JsonLayout::FormSafe);
    std::string hash = Md5(json + settings.salt);
    if (treatment.kind == Treatment::BadDigest) hash[0] = hash[0] == '0' ? '1' : '0';
    HttpResponse response{.body = "hash=" + hash + "&json=" + json};
    // Covers the question's signature along with the body, which ties the answer to this one
    // question. It is made last, so even an answer with a wrong digest is properly signed.
    response.headers.emplace_back("Sign", key->Sign(SignedAnswer(question.signature, response.body)));
    return response;
}

}  // namespace dawn
