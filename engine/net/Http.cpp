/*
 * Finds headers in an answer and builds the answers for a refusal and for a missing connection.
 */
#include "engine/net/Http.h"

#include <strings.h>

namespace dawn {

std::string HttpResponse::Header(std::string_view name) const {
    for (const auto& [key, value] : headers) {
        // The sizes are compared first, so that "Dat" doesn't match "Date". Of several headers
        // with one name, the first wins.
        if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0) return value;
    }
    return {};
}

HttpResponse HttpResponse::Refused(int status) {
    return {.outcome = HttpOutcome::Failure, .status = status, .error = "HTTP status " + std::to_string(status)};
}

HttpResponse HttpResponse::NoConnection(std::string error) {
    return {.outcome = HttpOutcome::NoConnection, .status = 0, .error = std::move(error)};
}

}  // namespace dawn
