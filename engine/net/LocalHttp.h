#pragma once

#include <string>
#include <vector>

#include "engine/net/Http.h"
#include "engine/tasks/Script.h"

namespace dawn {

// What a server does: an answer, and when it comes.
using HttpServer = Callback<Timed<HttpResponse>(const HttpRequest&)>;

// Servers inside the program, reached like those on the network. Also the way to script answers for a test:
//
//     LocalHttp http;
//     http.Serve("https://time.example/", [](const HttpRequest&) { return Timed{HttpResponse::Refused(500), 0.1}; });
class LocalHttp : public IHttpClient {
public:
    // Other addresses go to `others`, or have no connection.
    explicit LocalHttp(IHttpClient* others = nullptr) : others(others) {}

    // Answers every address that begins so. Of several that fit, the last one given does.
    void Serve(std::string address, HttpServer server);

    Task<HttpResponse> Send(HttpRequest request, CancellationToken cancel = {}) override;

private:
    IHttpClient* others;
    std::vector<std::pair<std::string, HttpServer>> servers;
};

}  // namespace dawn
