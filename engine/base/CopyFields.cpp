/*
 * Copies objects through the fields they describe, without knowing their classes. Copy assigns
 * each field and then calls MakeOwn, which replaces held objects by copies and leads links
 * elsewhere if the rules ask for it. CopyOf makes those copies and calls Copy again, so the walk
 * goes as deep as the objects do. One Copier serves one call, and its map keeps an object that is
 * held twice from being copied twice.
 */
#include "engine/base/CopyFields.h"

#include <unordered_map>

#include "engine/base/Errors.h"
#include "engine/base/Fields.h"
#include "engine/base/Types.h"

namespace dawn {

namespace {

class Copier {
public:
    explicit Copier(const CopyRules& rules) : rules(rules) {}

    void Copy(const Object& from, Object& to) {
        std::vector<Field> originals;
        EachField collect([&](const Field& field) { originals.push_back(field); });
        const_cast<Object&>(from).Describe(collect);

        size_t next = 0;
        EachField copy([&](const Field& field) {
            // Fields are matched by their order, and types by address, so both objects must
            // describe the same fields in the same order.
            if (next == originals.size() || &originals[next].type != &field.type) {
                throw ArgumentError("to", "fields are copied only between objects of one class");
            }
            if (!field.type.assign) throw InvalidOperation(std::string(field.name) + " cannot be copied");
            field.type.assign(field.value, originals[next++].value);
            MakeOwn(field.type, field.value);
        });
        to.Describe(copy);
    }

    std::shared_ptr<Object> CopyOf(const Object& original) {
        std::shared_ptr<Object>& copy = copies[&original];
        if (copy) return copy;
        const Type* type = Types::Get().Of(original);
        if (!type) throw InvalidOperation(Types::NameFor(typeid(original)) + " is not in the type table");
        // The copy enters the map before its fields are filled. If A holds B and B holds A, B's
        // copy then finds the new A instead of copying forever.
        std::shared_ptr<Object> made = copy = type->make();
        Copy(original, *made);
        return made;
    }

private:
    // The value was assigned, and still refers to what the original refers to.
    void MakeOwn(const FieldType& type, void* value) {
        switch (type.kind) {
            case FieldKind::Record: {
                EachField walk([&](const Field& field) { MakeOwn(field.type, field.value); });
                // A record lies inside its owner, so its fields are mended in place.
                type.describe(value, walk);
                break;
            }
            case FieldKind::List:
            case FieldKind::Map:
            case FieldKind::Optional:
                // Relies on the order of FieldKind: kinds before Record need no mending, so a long
                // list of them is not walked.
                if (type.element->kind < FieldKind::Record) break;
                for (size_t i = 0, count = type.count(value); i < count; ++i) MakeOwn(*type.element, type.at(value, i));
                break;
            case FieldKind::Object:
                if (Object* held = type.getObject(value); held && !rules.shareObjects) {
                    type.setObject(value, CopyOf(*held));
                }
                break;
            case FieldKind::Link:
                // Without a rule for links, the assigned link stays and leads to the original's
                // target.
                if (Object* target = type.getObject(value); target && rules.link) {
                    type.setLink(value, rules.link(As<Mortal>(target)));
                }
                break;
            default: break;
        }
    }

    const CopyRules& rules;
    std::unordered_map<const Object*, std::shared_ptr<Object>> copies;  // one each, also where fields lead in circles
};

}  // namespace

void CopyFields(const Object& from, Object& to, const CopyRules& rules) { Copier(rules).Copy(from, to); }

std::shared_ptr<Object> CopyOfObject(const Object& original, const CopyRules& rules) {
    return Copier(rules).CopyOf(original);
}

}  // namespace dawn
