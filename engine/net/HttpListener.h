#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/net/LocalHttp.h"

namespace dawn {

// Puts a server on a port. Whatever comes in there is held in a thread of its own, up to a limit, until a frame has
// time for it; a frame gives the questions 2 ms.
class HttpListener {
public:
    enum class Reach { ThisMachine, Network };

    // Port 0 takes any that is free. Raises InvalidOperation for one that is taken.
    explicit HttpListener(HttpServer server, int port = 0, Reach reach = Reach::ThisMachine);
    ~HttpListener();

    // "http://127.0.0.1:8080", or how others in the network reach it.
    std::string Address() const;
    int Port() const;

private:
    struct State;
    std::unique_ptr<State> state;
};

}  // namespace dawn
