#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/tasks/Task.h"

// Questions to web servers.
//
//     HttpResponse response = co_await http.Send({.url = "https://example.org/", .method = HttpMethod::Head}, cancel);
//     if (response.outcome == HttpOutcome::Success) response.Header("Date");
namespace dawn {

enum class HttpMethod { Get, Head };

struct HttpRequest {
    std::string url;
    HttpMethod method = HttpMethod::Get;
    double timeLimit = 30;        // seconds
    size_t sizeLimit = 16 << 20;  // of the answer, in bytes
    std::string from{};           // the address that a server is asked from; none from within the program
};

enum class HttpOutcome {
    Success,
    NoConnection,  // also when no answer came in time
    Failure,       // the server refused, or its answer cannot be read
};

struct HttpResponse {
    HttpOutcome outcome = HttpOutcome::Success;
    int status = 200;  // 0 when no answer came
    std::string body;
    std::string error;  // what went wrong, in words
    std::vector<std::pair<std::string, std::string>> headers;

    // Finds a header by its name, in capital letters or not. Gives "" where there is none.
    std::string Header(std::string_view name) const;

    static HttpResponse Refused(int status);
    static HttpResponse NoConnection(std::string error = "no connection");
};

class IHttpClient {
public:
    virtual ~IHttpClient() = default;
    // Any number at once. Whatever the outside does is in the response; only cancelling raises, and ends the transfer.
    virtual Task<HttpResponse> Send(HttpRequest request, CancellationToken cancel = {}) = 0;
};

}  // namespace dawn
