#pragma once

#include <cstdint>
#include <string>

#include "engine/system/Signature.h"

namespace dawn {

struct HttpResponse;

// How a player asks the server. His secret stays on his device: he is known by the public half of a key, and signs with
// the other. Each question takes a turn of its own, which the server accepts once, so that nobody can ask the same
// again in his name.
//
//     http.Send({asker.Question(path, version, rand, "action=clanStatus")});
//
// The first question is refused, and the refusal says which turns are free: Learn takes it.
class Asker {
public:
    Asker(const std::string& secret, std::string salt);

    const std::string& Id() const { return key.Public(); }
    std::string Question(const std::string& path, const std::string& version, int32_t rand, const std::string& action);
    // Takes a free turn from a refusal. Gives whether the same question is worth asking again.
    bool Learn(const HttpResponse& refusal);

private:
    const SigningKey key;
    const std::string salt;  // of the game
    std::string session;     // of the server's
    int64_t next = 0;
};

// The turn that a question takes, as the server reads it.
struct Turn {
    std::string session;
    int64_t number = 0;

    static Turn Parse(const std::string& text);
    std::string ToString() const { return session + "." + std::to_string(number); }

    static constexpr int IsTaken = 409;  // the status that refuses one; its header "Turn" has a free one
};

// The part of a question that its signature stands for.
std::string SignedPart(const std::string& turn, const std::string& rand, const std::string& action);

}  // namespace dawn
