#pragma once

#include <string>
#include <string_view>

#include "engine/base/Math.h"

// Colours that content and marked-up texts call by a name. Each is declared at the top of a file of content:
//
//     colors: { Good: "#B9FF72" }
//
//     statusText: { color: "Good" }
namespace dawn::ColorNames {

// Declares a colour. Gives false when the name stands for another one already.
bool Add(const std::string& name, Color color);
// Gives none for a name that nobody has declared.
const Color* Find(std::string_view name);

}  // namespace dawn::ColorNames
