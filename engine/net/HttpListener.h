#pragma once

#include <memory>
#include <string>

#include "engine/net/LocalHttp.h"

namespace dawn {

// Puts a server on a port that only this machine can reach.
class HttpListener {
public:
    // Port 0: any that is free.
    explicit HttpListener(HttpServer server, int port = 0);
    ~HttpListener();

    // "http://127.0.0.1:8080"
    std::string Address() const;

private:
    struct State;
    std::unique_ptr<State> state;
};

}  // namespace dawn
