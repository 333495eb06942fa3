#pragma once

#include "engine/base/Fields.h"

namespace dawn {

// Takes links that lead to nothing out of what was read, so that whoever uses it meets none: lists lose such members,
// and whatever requires one is unusable itself. Gives false when that makes the value itself unusable.
bool RemoveDeadLinks(const FieldType& type, void* value);

}  // namespace dawn
