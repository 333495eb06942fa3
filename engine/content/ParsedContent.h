#pragma once

#include <cstddef>
#include <string_view>

#include "engine/base/Callback.h"

namespace dawn {

// What a file says beside its classes with their assets.
inline bool IsAboutWholeFile(std::string_view name) { return name == "labels" || name == "names" || name == "colors"; }

class Json;

// Visits every text of content that this program has read, once each, in order, from the given one on, and gives how
// many there are. Texts of which all assets have been made ahead are forgotten: see Assets::LoadNext.
//
// For questions about all that designers wrote, such as whether anything carries a tag.
size_t ForEachContent(size_t from, const Callback<void(const Json& content)>& visit);
// Raises an error that names the first class there which the program lacks. A game without it would fall apart later,
// somewhere else.
void RequireClassesOfContent(size_t from = 0);

}  // namespace dawn
