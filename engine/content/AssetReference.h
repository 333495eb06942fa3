#pragma once

#include <string>

#include "engine/base/Fields.h"

namespace dawn {

// The address of an asset that is loaded when it is needed, not with whatever names it (which a Handle field does).
// Written "Kitchen", or "Heroes[Anna]" for one part of a whole, such as a sprite of an atlas.
struct AssetReference {
    std::string guid;       // the asset's name
    std::string subObject;  // "" for the whole

    bool IsEmpty() const { return guid.empty(); }
    // What it is loaded by.
    std::string RuntimeKey() const { return subObject.empty() ? guid : guid + "[" + subObject + "]"; }
    bool operator==(const AssetReference&) const = default;
};

template <>
struct TextForm<AssetReference> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "the name of an asset";
    static std::string Write(const AssetReference& reference) { return reference.RuntimeKey(); }
    static bool Read(std::string_view text, AssetReference& reference);
};

}  // namespace dawn
