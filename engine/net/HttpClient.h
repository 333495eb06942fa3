#pragma once

#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/net/Http.h"

namespace dawn {

// The real network. Certificates are checked. A thread of its own carries the transfers, so that none waits for a frame
// that takes long; answers come in the frames.
class HttpClient : public IHttpClient {
public:
    HttpClient();
    ~HttpClient() override;

    Task<HttpResponse> Send(HttpRequest request, CancellationToken cancel = {}) override;
    // Stands still until the answer is there: for runs in which time only passes in the game.
    static HttpResponse AskAndWait(const HttpRequest& request);

    struct Transfer;

private:
    void Carry();
    void Look();

    void* transfersInCurl;
    std::vector<std::shared_ptr<Transfer>> transfers;  // each until the thread has left it
    std::mutex mutex;                                  // for what follows
    std::vector<Transfer*> begun, over;
    bool isLeaving = false;
    std::thread thread;
    Lifetime life;
};

}  // namespace dawn
