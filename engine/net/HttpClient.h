#pragma once

#include <memory>
#include <vector>

#include "engine/net/Http.h"

namespace dawn {

// The real network. Certificates are checked. It looks at its transfers once a frame and has no threads of its own.
class HttpClient : public IHttpClient {
public:
    HttpClient();
    ~HttpClient() override;

    Task<HttpResponse> Send(HttpRequest request, CancellationToken cancel = {}) override;

private:
    struct Transfer;
    void Look();
    std::shared_ptr<Transfer> Remove(void* handle);

    void* transfersInCurl;
    std::vector<std::shared_ptr<Transfer>> transfers;
    Lifetime life;
};

}  // namespace dawn
