/*
 * Turns the text of content into asset ids and references without loading anything; whether the
 * name exists is a separate question, for IsThere.
 */
#include "engine/content/AssetReference.h"

#include "engine/content/Assets.h"
#include "engine/system/Hash.h"

namespace dawn {

std::string TextForm<AssetId>::Write(AssetId id) { return Assets::Get().NameOf(id); }

bool TextForm<AssetId>::Read(std::string_view text, AssetId& id) {
    id = AssetId(text.empty() ? 0 : NameHash(text));
    return true;
}

bool TextForm<AssetId>::IsThere(std::string_view text) { return !Assets::Get().IsMissing(text); }

bool TextForm<AssetReference>::Read(std::string_view text, AssetReference& reference) {
    // In "Heroes[Anna]" open is 6 and the size 12, so the part starts at 7 and has 12 - 6 - 2 = 4
    // letters.
    size_t open = text.find('[');
    bool hasPart = open != text.npos;
    if (hasPart && text.back() != ']') return false;
    reference.guid = text.substr(0, open);
    reference.subObject = hasPart ? text.substr(open + 1, text.size() - open - 2) : "";
    return true;
}

}  // namespace dawn
