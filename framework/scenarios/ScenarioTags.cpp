/*
 * Answers whether anything in the content carries a tag, by searching the parsed JSON for objects
 * whose class is of the wanted kind. Both specialisations keep one collection for the whole run,
 * which grows as content is read.
 */
#include "framework/scenarios/ScenarioTags.h"

#include <unordered_set>

#include "engine/base/Types.h"
#include "engine/content/Json.h"
#include "engine/content/ParsedContent.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/scenarios/TutorialObjects.h"

namespace dawn {

namespace {

// All that carriers of one kind are called in the content read so far.
template <class Carrier>
class Tags {
public:
    explicit Tags(const char* field) : field(field) {}
    bool Has(std::string_view tag) {
        // `seen` is kept between calls, as the tags are, so that a search can go on from where the
        // last one ended.
        seen = ForEachContent(seen, [this](const Json& content) { Collect(content); });
        return tags.contains(std::string(tag));
    }

private:
    void Collect(const Json& json) {
        if (json.GetKind() == Json::Kind::Object) {
            const Json *tag = json.Find(field), *name = json.Find("class");
            const bool isTagged =
                tag && name && tag->GetKind() == Json::Kind::Text && name->GetKind() == Json::Kind::Text;
            const Type* type = isTagged ? Types::Get().Find(name->AsText()) : nullptr;
            // Makes an object just to ask for its kind, so derived classes count as well.
            if (type && type->make && As<Carrier>(type->make().get())) tags.insert(tag->AsText());
        }
        // Goes deeper even below a tagged object, since carriers may be nested.
        for (const Json& inner : json) Collect(inner);
    }

    const char* const field;
    std::unordered_set<std::string> tags;
    size_t seen = 0;
};

}  // namespace

template <>
bool IsCarried<InputObject>(std::string_view tag) {
    static Tags<InputObject> tags("inputObjectTag");
    return tags.Has(tag);
}

template <>
bool IsCarried<TutorialObject>(std::string_view tag) {
    static Tags<TutorialObject> tags("tutorialObjectTag");
    return tags.Has(tag);
}

}  // namespace dawn
