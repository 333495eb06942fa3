/*
 * Picks the server given last whose address the URL begins with, or passes the request to
 * `others`, or keeps the prepared NoConnection.
 */
#include "engine/net/LocalHttp.h"

#include <algorithm>
#include <ranges>

namespace dawn {

void LocalHttp::Serve(std::string address, HttpServer server) {
    servers.emplace_back(std::move(address), std::move(server));
}

Task<HttpResponse> LocalHttp::Send(HttpRequest request, CancellationToken cancel) {
    Timed<HttpResponse> answer{HttpResponse::NoConnection()};
    auto found = std::ranges::find_if(servers | std::views::reverse,
                                      [&](const auto& entry) { return request.url.starts_with(entry.first); });
    if (found != servers.rend()) answer = found->second(request);
    else if (others) return others->Send(std::move(request), std::move(cancel));

    // With a limit of 2, an answer due Never becomes a NoConnection that comes after 2 seconds.
    if (answer.after > request.timeLimit) answer = {HttpResponse::NoConnection("no answer in time"), request.timeLimit};
    if (request.method == HttpMethod::Head) answer.value.body.clear();
    return AnswerWith(std::move(answer), cancel);
}

}  // namespace dawn
