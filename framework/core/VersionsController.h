#pragma once

#include <string>

namespace dawn {

// The version of the running program: three numbers, and one made of them, by which saves are compared. 0.26.3 is 2603.
class VersionsController {
public:
    // As the build set it: see CMakeLists.txt.
    static std::string BuildVersion();

    // Takes two to four numbers; those after the third do not count.
    explicit VersionsController(const std::string& version = BuildVersion());

    int Major() const { return major; }
    int Minor() const { return minor; }
    int Build() const { return build; }
    int Version() const { return major * 10000 + minor * 100 + build; }
    // A program reads the saves of older ones, never those of newer ones.
    bool IsCompatibleSaveVersion(int saveVersion) const { return Version() >= saveVersion; }

private:
    int major = 0, minor = 0, build = -1;
};

}  // namespace dawn
