#include "engine/binding/PanelClasses.h"

#include <unordered_map>

#include "engine/base/Types.h"
#include "engine/binding/PanelItems.h"

namespace dawn {

namespace {

// Looks only as far as it must: to look through all classes at once would make a frame late.
class PanelClasses {
public:
    std::shared_ptr<Behaviour> Make(const std::string& name) {
        auto found = makers.find(name);
        for (const auto& types = Types::Get().All(); found == makers.end() && looked < types.size();) {
            const Type* type = types[looked++].get();
            if (const auto panel = As<Behaviour>(type->make())) Look(*panel, {.type = type});
            found = makers.find(name);
        }
        if (found == makers.end()) return nullptr;
        return found->second.type ? As<Behaviour>(found->second.type->make()) : MakeTarget(*found->second.link);
    }

private:
    struct Maker {
        const Type* type = nullptr;
        const FieldType* link = nullptr;
    };

    void Look(Behaviour& panel, Maker maker) {
        if (!makers.try_emplace(ClassNameOf(panel), maker).second) return;
        LookInto(FieldTypeOf<Object>(), static_cast<Object*>(&panel));
        if (const auto* other = As<IMakesPanels>(&panel)) Follow(other->MadePanels(), nullptr);
    }

    void LookInto(const FieldType& type, void* value) {
        EachField fields([this](const Field& field) { Follow(field.type, field.value); });
        type.describe(value, fields);
    }

    void Follow(const FieldType& type, void* value) {
        if (type.kind == FieldKind::Record) {
            LookInto(type, value);
        } else if (type.kind == FieldKind::List) {
            if (type.count(value) == 0) type.resize(value, 1);
            Follow(*type.element, type.at(value, 0));
        } else if (type.kind == FieldKind::Link) {
            if (const auto panel = MakeTarget(type)) Look(*panel, {.link = &type});
        }
    }

    std::unordered_map<std::string, Maker> makers;
    size_t looked = 0;
};

}  // namespace

std::shared_ptr<Behaviour> MakePanelNamed(const std::string& className) {
    static std::unique_ptr<PanelClasses> classes;
    static int changes = -1;
    if (std::exchange(changes, Types::Get().Changes()) != Types::Get().Changes() || !classes)
        classes = std::make_unique<PanelClasses>();
    return classes->Make(className);
}

}  // namespace dawn
