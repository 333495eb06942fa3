/*
 * Builds the address under which a build finds its remote content, from the server, the
 * environment with its bucket, and the build version as a badge.
 */
#include "framework/utilities/AddressablesVariables.h"

#include <algorithm>

#include "engine/text/Format.h"
#include "framework/core/VersionsController.h"

namespace dawn::utilities {

std::string AddressablesVariables::EnvironmentAndBucket() const {
    // Whatever is neither Development nor Staging is taken as production.
    const char* environment = mode == EnvironmentMode::Development ? "dev"
                              : mode == EnvironmentMode::Staging   ? "staging"
                                                                   : "production";
    // A mode without a bucket leaves the last part empty: "staging/buckets/".
    return Format("{0}/buckets/{1}", environment, buckets.GetOr(mode, ""));
}

std::string AddressablesVariables::ProductionBadge(std::string version) {
    std::ranges::replace(version, '.', '_');
    return version;
}

std::string AddressablesVariables::RemoteLoadPath() const {
    // Ends in an open query parameter, so an asset's address can be appended as it is.
    return Format("{0}/client_api/v1/environments/{1}/release_by_badge/{2}/entry_by_path/content/?path=", server,
                  EnvironmentAndBucket(), ProductionBadge(VersionsController::BuildVersion()));
}

void AddressablesVariables::Describe(Fields& fields) { FIELDS(mode, server, buckets); }

}  // namespace dawn::utilities
