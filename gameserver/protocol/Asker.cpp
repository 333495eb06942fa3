/*
 * Builds signed questions and checks what comes back. Question uses up a turn each time; Learn
 * takes the session and a free turn from a refusal, and IsAnswer checks the signature with the
 * server's key. Both go through Meets, which settles on a server at its first call and from then
 * on only compares.
 */
#include "gameserver/protocol/Asker.h"

#include <algorithm>
#include <cstdlib>

#include "engine/net/Http.h"
#include "engine/system/Encoding.h"
#include "engine/system/Hash.h"
#include "engine/text/Format.h"

namespace dawn {

Asker::Asker(const std::string& secret, std::string salt) : key(Sha256(secret)), salt(std::move(salt)) {}

std::string Asker::Question(const std::string& path, const std::string& version, int32_t rand,
                            const std::string& action) {
    // Until Learn has taken a session it is empty, and the first turn reads ".0".
    const std::string number = std::to_string(rand), turn = Turn{session, next++}.ToString();
    return Format("{0}?udid={1}&rand={2}&ver={3}&hash={4}&turn={5}&sign={6}&{7}", path, Id(), number,
                  FormEncode(version), Md5(salt + Id() + action + number), turn,
                  key.Sign(SignedPart(turn, number, action)), action);
}

bool Asker::Learn(const HttpResponse& refusal) {
    if (refusal.status != Turn::IsTaken) return false;
    Turn free = Turn::Parse(refusal.Header("Turn"));
    if (free.session.empty() || !Meets(free.Server())) return false;
    // Half of the range leaves room for counting on without overflow.
    free.number = std::clamp<int64_t>(free.number, 0, INT64_MAX / 2);  // whatever server that is
    // Within a session turns only go forward: with `next` at 7, an offer of 5 leaves it at 7. A
    // new session has its own count.
    next = free.session == session ? std::max(next, free.number) : free.number;
    session = free.session;
    return true;
}

bool Asker::Meets(const std::string& serverKey) {
    if (!server) server = serverKey;
    return *server == serverKey;
}

bool Asker::IsAnswer(const HttpResponse& answer, const std::string& question) {
    if (Meets("")) return true;  // where none was met yet, that is an older one, and the one to ask from then on
    const std::string name = "&sign=";
    // Where the name is missing, `begin` is the end of the question and the signature is empty.
    const size_t begin = std::min(question.find(name), question.size() - name.size()) + name.size();
    const std::string signature = question.substr(begin, question.find('&', begin) - begin);
    return IsSignedBy(*server, SignedAnswer(signature, answer.body), answer.Header("Sign"));
}

std::string Asker::Mark() const { return MarkOf(server.value_or("")); }

Turn Turn::Parse(const std::string& text) {
    // Without a point all of the text is the session, and the number is 0.
    const size_t point = std::min(text.find('.'), text.size());
    return {text.substr(0, point), std::atoll(text.c_str() + std::min(point + 1, text.size()))};
}

std::string Turn::Server() const {
    constexpr size_t keyLength = 64;  // older servers have short sessions without one
    return session.size() > keyLength ? session.substr(0, keyLength) : "";
}

std::string SignedPart(const std::string& turn, const std::string& rand, const std::string& action) {
    return turn + " " + rand + " " + action;
}

std::string SignedAnswer(const std::string& signature, const std::string& body) { return signature + " " + body; }

std::string MarkOf(const std::string& serverKey) { return "@" + serverKey.substr(0, 16); }

}  // namespace dawn
