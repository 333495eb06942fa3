#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/system/Signature.h"

namespace dawn {

struct HttpResponse;

// How a player asks the server. His secret stays on his device: he is known by the public half of a key, and signs with
// the other. Each question takes a turn of its own, which the server accepts once, so that nobody can ask the same
// again in his name. A turn also names its server, by the key that this one signs its answers with. So it doesn't
// matter how a server is reached: whoever passes questions on to it can change neither them nor what it says.
//
//     http.Send({asker.Question(path, version, rand, "action=clanStatus")});
//
// The first question is refused, and the refusal says which turns are free: Learn takes it. The server that was met
// first is the one that is asked from then on, for what is asked follows from what it has said.
class Asker {
public:
    Asker(const std::string& secret, std::string salt);

    const std::string& Id() const { return key.Public(); }
    std::string Question(const std::string& path, const std::string& version, int32_t rand, const std::string& action);
    // Takes a free turn from a refusal. Gives whether the same question is worth asking again.
    bool Learn(const HttpResponse& refusal);
    // Whether that is what the server has answered to this question. Older servers don't sign, and are believed.
    bool IsAnswer(const HttpResponse& answer, const std::string& question);
    // What the ids of actions bear that the server has told.
    std::string Mark() const;

private:
    // Whether it is the server with that key that is asked.
    bool Meets(const std::string& serverKey);

    const SigningKey key;
    const std::string salt;             // of the game
    std::optional<std::string> server;  // its key, "" for an older one
    std::string session;                // of the server's
    int64_t next = 0;
};

// The turn that a question takes, as the server reads it.
struct Turn {
    std::string session;  // begins with the server's key
    int64_t number = 0;

    std::string Server() const;
    static Turn Parse(const std::string& text);
    std::string ToString() const { return session + "." + std::to_string(number); }

    static constexpr int IsTaken = 409;  // the status that refuses one; its header "Turn" has a free one
};

// The part of a question that its signature stands for.
std::string SignedPart(const std::string& turn, const std::string& rand, const std::string& action);
// What the server signs in its header "Sign": the answer, and the signature of the question.
std::string SignedAnswer(const std::string& signature, const std::string& body);
// A game that has done an action says so with the mark of the server that told it: "12ab@5f0c". So no other server can
// let it say that it has done what it never heard of.
std::string MarkOf(const std::string& serverKey);

}  // namespace dawn
