#pragma once

#include "engine/base/Enums.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "framework/utilities/Services.h"

namespace dawn::utilities {

#define ENVIRONMENT_MODES(X) X(Development, 0) X(Staging, 1) X(Production, 2)
NAMED_ENUM(EnvironmentMode, int32_t, ENVIRONMENT_MODES)

// Where the content of a build lies, for programs that fetch theirs from afar. This game has all of it beside the
// program.
class AddressablesVariables : public AssetService<AddressablesVariables> {
public:
    EnvironmentMode mode = EnvironmentMode::Production;
    std::string server;                                // "https://content.example"
    OrderedMap<EnvironmentMode, std::string> buckets;  // their identifiers

    std::string EnvironmentAndBucket() const;
    // What is released under a version: "1_23_4".
    static std::string ProductionBadge(std::string version);
    // An asset's address comes behind it.
    std::string RemoteLoadPath() const;
    void Describe(Fields& fields) override;
};

}  // namespace dawn::utilities
