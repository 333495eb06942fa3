#include "engine/content/AssetReference.h"

namespace dawn {

bool TextForm<AssetReference>::Read(std::string_view text, AssetReference& reference) {
    size_t open = text.find('[');
    bool hasPart = open != text.npos;
    if (hasPart && text.back() != ']') return false;
    reference.guid = text.substr(0, open);
    reference.subObject = hasPart ? text.substr(open + 1, text.size() - open - 2) : "";
    return true;
}

}  // namespace dawn
