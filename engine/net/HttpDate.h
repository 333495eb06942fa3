#pragma once

#include <string>

#include "engine/system/DateTime.h"

// A time in UTC as web servers write it: "Sun, 06 Nov 1994 08:49:37 GMT".
namespace dawn {

std::string ToHttpDate(DateTime utc);
// Reads a time that is written so, and gives DateTime() for anything else.
DateTime ParseHttpDate(const std::string& text);

}  // namespace dawn
