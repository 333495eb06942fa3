#include "framework/core/TextFormatter.h"

#include "engine/base/Fields.h"

namespace dawn {

std::string TextFormatter::Format(std::string_view text) const {
    std::string result;
    if (bold) result += "<b>";
    if (italic) result += "<i>";
    if (color) result += "<color=" + TextForm<Color>::Write(color->WithAlpha(1)) + ">";
    if (size) result += "<size=" + std::to_string(*size) + ">";
    result.append(prefix).append(text).append(suffix);
    if (size) result += "</size>";
    if (bold) result += "</b>";
    if (italic) result += "</i>";
    if (color) result += "</color>";
    return result;
}

void TextFormatter::Describe(Fields& fields) {
    fields.Add("prefix", prefix);
    fields.Add("suffix", suffix);
    fields.Add("bold", bold);
    fields.Add("italic", italic);
    fields.Add("color", color);
    fields.Add("size", size);
}

}  // namespace dawn
