#pragma once

#include <string>

#include "engine/base/Fields.h"

// By tags, scenarios find what designers marked in scenes and on screens. Content that asks for one that nothing
// carries is told so.
namespace dawn {

class InputObject;
class TutorialObject;

template <class Carrier>
struct TagOf : std::string {
    using std::string::string;
};
using InputObjectTag = TagOf<InputObject>;
using TutorialObjectTag = TagOf<TutorialObject>;

// Whether any object in the content has that tag.
template <class Carrier>
bool IsCarried(std::string_view tag);

template <class Carrier>
struct TextForm<TagOf<Carrier>> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "a tag";
    static std::string Write(const TagOf<Carrier>& tag) { return tag; }
    static bool Read(std::string_view text, TagOf<Carrier>& tag) {
        tag.assign(text);
        return true;
    }
    static bool IsThere(std::string_view text) { return text.empty() || IsCarried<Carrier>(text); }
};

}  // namespace dawn
