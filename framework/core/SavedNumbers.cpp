/*
 * Logs a warning that a saved number was limited, with both values and the place in the code.
 */
#include "framework/core/SavedNumbers.h"

#include "engine/base/Log.h"
#include "engine/text/Format.h"

namespace dawn {

void detail::TellOfLimit(double saved, double limited, const std::source_location& where) {
    LogWarning(Format("a saved {0} is taken as {1}, at {2}:{3}", saved, limited, where.file_name(), where.line()));
}

}  // namespace dawn
