#pragma once

#include <string>

#include "engine/base/Fields.h"

// Two ways to name an asset in a field without loading it. A Handle loads it with whatever names it.
namespace dawn {

// Names an asset by its id, which saves hold too. Content writes its name.
struct AssetId {
    int32_t value = 0;  // 0 for none

    AssetId() = default;
    explicit AssetId(int32_t value) : value(value) {}
    operator int32_t() const { return value; }
};

template <>
struct TextForm<AssetId> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "the name of an asset";
    static std::string Write(AssetId id);
    static bool Read(std::string_view text, AssetId& id);
    static bool IsThere(std::string_view text);
};

// Names what is loaded when it is needed, and given back afterwards: see Assets::Load.
// Written "Kitchen", or "Heroes[Anna]" for one part of a whole, such as a sprite of an atlas.
struct AssetReference {
    std::string guid;       // the asset's name
    std::string subObject;  // "" for the whole

    bool IsEmpty() const { return guid.empty(); }
    // The name by which it is loaded.
    std::string RuntimeKey() const { return subObject.empty() ? guid : guid + "[" + subObject + "]"; }
    bool operator==(const AssetReference&) const = default;
};

template <>
struct TextForm<AssetReference> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "the name of an asset";
    static std::string Write(const AssetReference& reference) { return reference.RuntimeKey(); }
    static bool Read(std::string_view text, AssetReference& reference);
    static bool IsThere(std::string_view text) { return TextForm<AssetId>::IsThere(text); }
};

}  // namespace dawn
