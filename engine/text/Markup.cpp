/*
 * Cuts marked-up text into styled runs in one pass from left to right. MarkupReader copies plain
 * stretches into the last run and hands what stands between < and > to Obey, which adds a sprite
 * or a <, opens a tag or closes one. The current style is what the open tags give when they are
 * applied in order to an empty style. Literal writes the tag that Obey turns back into a plain <.
 */
#include "engine/text/Markup.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"

namespace dawn {

namespace {

constexpr std::string_view LessThan = "<lt>";  // stands for a < that opens no tag

// Both parts are views, so the text given to Read must outlive the open tags. name has to be
// declared before value, whose start is reckoned from the size of name. For "b" that start is held
// at 1, the end of the text, and value is empty.
struct Tag {
    std::string_view name, value;

    // "size=40" is "size" and "40".
    explicit Tag(std::string_view text)
        : name(text.substr(0, text.find('='))), value(text.substr(std::min(name.size() + 1, text.size()))) {}
};

std::string Unquoted(std::string_view value) {
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    return std::string(value);
}

// The rest from " material=" on is split by Tag at its =. Without a material, the one of the
// enclosing tags stays.
bool ReadFont(std::string_view value, TextStyle& style) {
    size_t end = value.find(" material=");
    style.font = Unquoted(value.substr(0, end));
    if (end != value.npos) style.material = Unquoted(Tag(value.substr(end)).value);
    return !style.font.empty();
}

// False for what is no tag that changes the style.
bool Apply(const Tag& tag, TextStyle& style) {
    if (tag.name == "b" && tag.value.empty()) return style.bold = true;
    if (tag.name == "i" && tag.value.empty()) return style.italic = true;
    // emplace sets a colour before it is known to be readable. A refused tag can thus leave style
    // half changed, which is why Obey passes a copy.
    if (tag.name == "color") return TextForm<Color>::Read(Unquoted(tag.value), style.color.emplace());
    if (tag.name == "size") return (style.size = ParseFloat(tag.value)).has_value();
    if (tag.name == "font") return ReadFont(tag.value, style);
    if (tag.name == "material") return !(style.material = Unquoted(tag.value)).empty();
    if (tag.name == "voffset" && tag.value.ends_with("em")) {
        std::optional<float> raise = ParseFloat(tag.value.substr(0, tag.value.size() - 2));
        style.raise = raise.value_or(0);
        return raise.has_value();
    }
    return false;
}

class MarkupReader {
public:
    std::vector<TextRun> runs;

    void Read(std::string_view text) {
        while (!text.empty()) {
            size_t tagStart = text.find('<');
            Add(text.substr(0, tagStart));
            if (tagStart == text.npos) return;
            text.remove_prefix(tagStart);
            // A line break before the > means no tag. Then only the < is shown and the search goes
            // on right behind it: in "1 < 2 <b>" the first < fails, and <b> is still found.
            size_t tagEnd = text.find_first_of(">\n");
            bool isTag = tagEnd != text.npos && text[tagEnd] == '>' && Obey(text.substr(1, tagEnd - 1));
            if (!isTag) Add("<");
            text.remove_prefix(isTag ? tagEnd + 1 : 1);
        }
    }

private:
    void Add(std::string_view text) {
        if (text.empty()) return;
        // A sprite's run takes no text, so what follows it starts a new run even in the same
        // style.
        if (runs.empty() || runs.back().sprite >= 0 || runs.back().style != style) runs.push_back({style});
        runs.back().text += text;
    }

    // False for what is no tag.
    bool Obey(std::string_view text) {
        if (text.starts_with('/')) return Close(text.substr(1));
        Tag tag(text);
        if (tag.name == "sprite") {
            int sprite = ParseInt(tag.value).value_or(-1);
            if (sprite >= 0) runs.push_back({style, "", sprite});
            return sprite >= 0;
        }
        if (text == LessThan.substr(1, LessThan.size() - 2)) {
            Add("<");
            return true;
        }
        TextStyle changed = style;
        if (!Apply(tag, changed)) return false;
        open.push_back(tag);
        style = changed;
        return true;
    }

    bool Close(std::string_view name) {
        static constexpr std::string_view names[] = {"b", "i", "color", "size", "voffset", "font", "material"};
        if (std::ranges::find(names, name) == std::end(names)) return false;
        auto last = std::find_if(open.rbegin(), open.rend(), [name](const Tag& tag) { return tag.name == name; });
        // A known closing tag with nothing to close vanishes from the text, while an unknown name
        // was refused above and is shown.
        if (last == open.rend()) return true;
        // base() points one element behind the tag that was found, hence the step with next. The
        // style is then rebuilt from the tags that remain, so closing the inner of two colours
        // brings back the outer one.
        open.erase(std::next(last).base());
        style = {};
        for (const Tag& tag : open) Apply(tag, style);
        return true;
    }

    std::vector<Tag> open;
    TextStyle style;
};

}  // namespace

std::vector<TextRun> ParseMarkup(std::string_view text) {
    MarkupReader reader;
    reader.Read(text);
    return std::move(reader.runs);
}

// ReplaceAll goes on behind what it put in, so the new < is not replaced again: "<b>" becomes
// "<lt>b>", which shows as "<b>".
std::string Literal(std::string_view text) { return ReplaceAll(std::string(text), "<", LessThan); }

}  // namespace dawn
