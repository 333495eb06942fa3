/*
 * Walks the parsed content and throws at the first class name that Types does not know, be it one
 * that groups assets or a "class" text nested anywhere inside an asset.
 */
#include "engine/content/ParsedContent.h"

#include "engine/base/Errors.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/content/Json.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {

void RequireClass(const std::string& name, const Json& where, const std::string& asset) {
    if (Types::Get().Find(name)) return;
    const std::string file = Assets::Get().FileOf(asset);
    throw InvalidOperation(Format("{0}: line {1}: {2}: there is no class named {3}", file.empty() ? "content" : file,
                                  where.Line(), asset, name));
}

// Goes depth first and checks an object's own class before its members. An object without a
// "class" text passes, but its members are still searched.
void RequireClassesInside(const Json& json, const std::string& asset) {
    const bool isObject = json.GetKind() == Json::Kind::Object;
    if (!isObject && json.GetKind() != Json::Kind::List) return;
    const Json* name = isObject ? json.Find("class") : nullptr;
    if (name && name->GetKind() == Json::Kind::Text) RequireClass(name->AsText(), *name, asset);
    for (const Json& inner : json) RequireClassesInside(inner, asset);
}

}  // namespace

void RequireClassesOfContent(size_t from) {
    ForEachContent(from, [](const Json& content) {
        for (size_t i = 0; i < content.Count(); ++i) {
            if (IsAboutWholeFile(content.NameAt(i))) continue;
            const Json& assets = content[i];
            // A group that is no object, or an empty one, runs this loop zero times, so its class
            // name is not checked either.
            for (size_t k = 0; assets.GetKind() == Json::Kind::Object && k < assets.Count(); ++k) {
                RequireClass(content.NameAt(i), assets[k], assets.NameAt(k));
                RequireClassesInside(assets[k], assets.NameAt(k));
            }
        }
    });
}

}  // namespace dawn
