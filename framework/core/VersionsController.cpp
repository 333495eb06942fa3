/*
 * Turns the text of a version into the numbers by which saves are compared, and refuses a text of
 * any other form.
 */
#include "framework/core/VersionsController.h"

#include <regex>

#include "engine/base/Errors.h"

namespace dawn {

// DAWN_VERSION is a macro that has to be defined when this is compiled; it is also what the
// constructor parses when it is given no text.
std::string VersionsController::BuildVersion() { return DAWN_VERSION; }

// A text of two numbers leaves build at its initial -1, so "1.2" gives a Version() of 10199, one
// below the 10200 of "1.2.0".
VersionsController::VersionsController(const std::string& version) {
    static const std::regex form(R"((\d{1,5})\.(\d{1,5})(?:\.(\d{1,5})(?:\.\d{1,5})?)?)");
    std::smatch parts;
    // The whole text has to match, so "v1.2" and "1.2 " are refused as well as "1".
    if (!std::regex_match(version, parts, form)) throw FormatError("\"" + version + "\" is not a version");
    major = std::stoi(parts[1]);
    minor = std::stoi(parts[2]);
    // An optional group that took no part holds an empty text, on which std::stoi would throw.
    if (parts[3].matched) build = std::stoi(parts[3]);
}

}  // namespace dawn
