/*
 * Walks a value by the kind of its type and drops links that are null. RemoveDeadLinks and its two
 * helpers call each other for nested values, and false travels upwards until a list or optional
 * drops the member, or a map stops it.
 */
#include "engine/content/DeadLinks.h"

namespace dawn {

namespace {

bool FieldsAreUsable(const FieldType& type, void* value) {
    bool isUsable = true;
    EachField clean([&](const Field& field) {
        const bool isLost = !RemoveDeadLinks(field.type, field.value);
        // An optional link may stay null, but a record or object that is unusable spoils its
        // owner. The loop goes on regardless, so the other fields are cleaned too.
        if (isLost && (field.rule.required || field.type.kind != FieldKind::Link)) isUsable = false;
        const bool isCounted = field.type.kind == FieldKind::List && (field.rule.least || field.rule.required);
        if (isCounted && field.type.count(field.value) < std::max(field.rule.least.value_or(1), 1.0)) isUsable = false;
    });
    type.describe(value, clean);
    return isUsable;
}

// Moves usable members down over lost ones, keeping their order: of A, null, B, the B goes to
// place 1 and the size becomes 2. Members that can't be assigned stay as they are, since cutting
// the end could then drop usable ones.
void CleanList(const FieldType& type, void* value) {
    const size_t count = type.count(value);
    size_t kept = 0;
    for (size_t i = 0; i < count; ++i) {
        if (!RemoveDeadLinks(*type.element, type.at(value, i))) continue;
        if (kept != i && type.element->assign) type.element->assign(type.at(value, kept), type.at(value, i));
        ++kept;
    }
    if (kept < count && type.element->assign) type.resize(value, kept);
}

}  // namespace

bool RemoveDeadLinks(const FieldType& type, void* value) {
    switch (type.kind) {
        case FieldKind::Link: return type.getObject(value) != nullptr;
        case FieldKind::Record: return FieldsAreUsable(type, value);
        case FieldKind::Object: {
            Object* object = type.getObject(value);
            return !object || FieldsAreUsable(FieldTypeOf<Object>(), object);
        }
        case FieldKind::List: CleanList(type, value); return true;
        case FieldKind::Map:
            // Entries are cleaned inside but stay in the map, even unusable ones.
            for (size_t i = 0; i < type.count(value); ++i) RemoveDeadLinks(*type.element, type.at(value, i));
            return true;
        case FieldKind::Optional:
            if (type.count(value) && !RemoveDeadLinks(*type.element, type.at(value, 0))) type.resize(value, 0);
            return true;
        default: return true;
    }
}

}  // namespace dawn
