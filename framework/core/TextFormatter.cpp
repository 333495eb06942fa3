/*
 * Builds rich-text tags around a text and rewrites existing tags with other brackets. Formatting
 * is plain concatenation: the text is not escaped, so tags inside it stay tags.
 */
#include "framework/core/TextFormatter.h"

#include "engine/base/Fields.h"

namespace dawn {

std::string TextFormatter::Format(std::string_view text) const {
    std::string result;
    if (bold) result += "<b>";
    if (italic) result += "<i>";
    // Alpha is set to 1 before writing, so a transparent colour gives the same tag as an opaque
    // one.
    if (color) result += "<color=" + TextForm<Color>::Write(color->WithAlpha(1)) + ">";
    if (size) result += "<size=" + std::to_string(*size) + ">";
    result.append(prefix).append(text).append(suffix);
    if (size) result += "</size>";
    if (bold) result += "</b>";
    if (italic) result += "</i>";
    if (color) result += "</color>";
    return result;
}

void TextFormatter::Describe(Fields& fields) { FIELDS(prefix, suffix, bold, italic, color, size); }

std::string FontInfo::OpenTag() const {
    if (font.empty()) return "";
    // A material appears only as an attribute of the font tag, so without a font it has no effect.
    return "<font=\"" + font + "\"" + (material.empty() ? "" : " material=\"" + material + "\"") + ">";
}

void FontInfo::Describe(Fields& fields) { FIELDS(font, material); }

std::string FormatStyle(std::string_view text, std::string_view beginning, std::string_view ending) {
    std::string result;
    while (true) {
        const size_t open = text.find('<');
        // A tag has to close on its own line. In "1 < 2\n<b>x" the first "<" meets the line break
        // and is copied unchanged up to and including it, then <b> is rewritten. Without either
        // end the rest is appended as it is.
        const size_t close = open == text.npos ? open : text.find_first_of(">\n", open + 1);
        if (close == text.npos) return result.append(text);
        result.append(text.substr(0, open));
        if (text[close] == '>') result.append(beginning).append(text.substr(open + 1, close - open - 1)).append(ending);
        else result.append(text.substr(open, close - open + 1));
        text.remove_prefix(close + 1);
    }
}

}  // namespace dawn
