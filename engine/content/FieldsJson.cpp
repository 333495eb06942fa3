/*
 * Turns values into JSON and back, led by the FieldType that describes each value at run time.
 * ToJson calls itself for whatever a value holds. FieldsReader::Read picks a method by kind, and
 * those for lists, maps, records and objects come back to Read for their members, while a chain of
 * Steps on the stack remembers the place. Whatever doesn't fit goes through Refuse to
 * OnUnreadable, which throws here; where a derived reader returns from it instead, false travels
 * up, and the list, map or optional around the value does without it.
 */
#include "engine/content/FieldsJson.h"

#include <cfloat>
#include <cmath>

#include "engine/base/Types.h"
#include "engine/content/Asset.h"
#include "engine/content/Assets.h"

namespace dawn {

namespace {

// JSON names are texts, so whole keys are written in digits. Enumeration keys get their names,
// although ToJson writes enumeration values as numbers.
std::string KeyText(const FieldType& type, const void* key) {
    if (type.kind == FieldKind::Text) return type.getText(key);
    return type.kind == FieldKind::Enum ? NameOf(type.names(), type.getWhole(key)) : std::to_string(type.getWhole(key));
}

// Writes to `key` only where it gives true. A type without names hands ParseEnum an empty list, so
// no name can match there. The range is checked for whole keys alone, not for enumerations.
bool ReadKey(std::string_view text, const FieldType& type, void* key) {
    if (type.kind == FieldKind::Text) return type.setText(key, text);
    std::optional<int64_t> number = ParseEnum(type.names ? type.names() : std::span<const EnumName>(), text);
    bool fits = number && (type.kind == FieldKind::Enum || (*number >= type.low && *number <= type.high));
    if (fits) type.setWhole(key, *number);
    return fits;
}

// Appends to what `json` holds already, which is how "class" comes before the fields of an object.
Json WithFields(Json json, const FieldType& type, void* value) {
    EachField add([&](const Field& field) { json.Add(field.name, ToJson(field.type, field.value)); });
    type.describe(value, add);
    return json;
}

}  // namespace

Json ToJson(const FieldType& type, const void* value) {
    void* changeable = const_cast<void*>(value);  // descriptions serve reading and writing alike
    switch (type.kind) {
        case FieldKind::Bool: return type.getWhole(value) != 0;
        case FieldKind::Whole:
        case FieldKind::Enum: return type.getWhole(value);
        case FieldKind::Real:
            return type.isSingle ? Json(static_cast<float>(type.getReal(value))) : Json(type.getReal(value));
        case FieldKind::Text: return type.getText(value);
        case FieldKind::Formed:
            // JSON that a field holds goes in with its structure. As text it would become one
            // quoted string.
            if (&type == &FieldTypeOf<Json>()) return *static_cast<const Json*>(value);
            return type.getText(value);
        case FieldKind::Record: return WithFields(Json::Object(), type, changeable);
        case FieldKind::List: {
            Json json = Json::List();
            for (size_t i = 0, count = type.count(value); i < count; ++i) {
                json.Add(ToJson(*type.element, type.at(changeable, i)));
            }
            return json;
        }
        case FieldKind::Map: {
            Json json = Json::Object();
            for (size_t i = 0, count = type.count(value); i < count; ++i) {
                json.Add(KeyText(*type.key, type.keyAt(value, i)), ToJson(*type.element, type.at(changeable, i)));
            }
            return json;
        }
        case FieldKind::Optional: return type.count(value) ? ToJson(*type.element, type.at(changeable, 0)) : Json();
        case FieldKind::Object: {
            Object* object = type.getObject(value);
            if (!object) return Json();
            // ReadObject looks for this member to know which class to make.
            Json named = Json::Object().Add("class", Types::NameFor(typeid(*object)));
            return WithFields(std::move(named), FieldTypeOf<Object>(), object);
        }
        case FieldKind::Link: {
            Asset* asset = As<Asset>(type.getObject(value));
            return asset ? Json(asset->Name()) : Json();
        }
    }
    return Json();
}

// Parse throws before anything is assigned, so bad text leaves `json` as it was.
bool TextForm<Json>::Read(std::string_view text, Json& json) {
    try {
        json = Json::Parse(text);
        return true;
    } catch (const FormatError&) {
        return false;
    }
}

// ---- reading ----

struct FieldsReader::Step {
    // Links itself in as the innermost step and unlinks when it goes, also when an exception
    // passes through. Steps must therefore end in the reverse order of their making, as locals do.
    // The name is only a view, so its text has to outlive the step.
    Step(FieldsReader& reader, std::string_view name, int index = -1)
        : reader(reader), outer(reader.innermost), name(name), index(index) {
        reader.innermost = this;
    }
    ~Step() { reader.innermost = outer; }

    FieldsReader& reader;
    const Step* outer;
    std::string_view name;
    int index;
};

std::string FieldsReader::Place() const {
    std::string place;
    for (const Step* step = innermost; step; step = step->outer) {
        std::string part = step->index >= 0 ? "[" + std::to_string(step->index) + "]" : std::string(step->name);
        // Goes from the inside out, putting each part in front. "seconds" becomes "[2].seconds"
        // and then "steps[2].seconds": a dot stands before a name, none before an index.
        bool needsDot = !place.empty() && place[0] != '[';
        place = part + (needsDot ? "." : "") + place;
    }
    return place;
}

// The place is empty for the outermost value, and the message then starts at "expected".
void FieldsReader::OnUnreadable(const Json& json, const std::string& expected) {
    std::string place = Place();
    throw FormatError((place.empty() ? "" : place + ": ") + "expected " + expected);
}

std::shared_ptr<Object> FieldsReader::Make(const Type& type) { return type.makeBlank(); }

Mortal* FieldsReader::FindLinked(const Json& name, const FieldType& type) {
    return Assets::Get().FindAny(name.AsText(), *type.wanted);
}

// Lets callers report and give up in one expression. The false is reached only when an override of
// OnUnreadable returns.
bool FieldsReader::Refuse(const Json& json, const std::string& expected) {
    OnUnreadable(json, expected);
    return false;
}

// The result of Read is dropped: a field with an unusable value doesn't make its object unusable
// here. An override can be stricter, since it also sees which fields were left out.
bool FieldsReader::ReadField(const Field& field, const Json* given, const Json&) {
    if (given) Read(*given, field.type, field.value);
    return true;
}

bool FieldsReader::Read(const Json& json, const FieldType& type, void* value) {
    // Comes before the test for null, because a field that holds JSON takes null as a value like
    // any other.
    if (&type == &FieldTypeOf<Json>()) {
        *static_cast<Json*>(value) = json;
        return true;
    }
    if (json.IsNull()) {
        // Kinds that can hold nothing are emptied; the rest pass by untouched, and null still
        // counts as read.
        if (type.kind == FieldKind::Optional) type.resize(value, 0);
        if (type.kind == FieldKind::Object) type.setObject(value, nullptr);
        if (type.kind == FieldKind::Link) type.setLink(value, nullptr);
        return true;
    }
    switch (type.kind) {
        case FieldKind::Bool:
            if (json.GetKind() != Json::Kind::Bool) return Refuse(json, type.expected);
            type.setWhole(value, json.AsBool());
            return true;
        case FieldKind::Whole: return ReadWhole(json, type, value);
        case FieldKind::Real: return ReadReal(json, type, value);
        case FieldKind::Enum: return ReadEnum(json, type, value);
        case FieldKind::Text:
        case FieldKind::Formed: {
            bool isText = json.GetKind() == Json::Kind::Text;
            bool isNumber = json.GetKind() == Json::Kind::Whole || json.GetKind() == Json::Kind::Real;
            bool fits = isText || (isNumber && type.canBeNumber);
            // A number is handed over as its JSON text, 12 as "12", where the type allows numbers.
            // setText has the last word on whether the text fits.
            fits = fits && type.setText(value, isText ? json.AsText() : json.Write());
            return fits || Refuse(json, type.expected);
        }
        case FieldKind::Record: return ReadFields(json, type, value);
        case FieldKind::List: return ReadList(json, type, value);
        case FieldKind::Map: return ReadMap(json, type, value);
        case FieldKind::Optional: {
            // The element needs a place before it can be read. If reading fails, the optional ends
            // up empty, whatever it held before.
            type.resize(value, 1);
            const bool isRead = Read(json, *type.element, type.at(value, 0));
            if (!isRead) type.resize(value, 0);
            return isRead;
        }
        case FieldKind::Object: return ReadObject(json, type, value);
        case FieldKind::Link: {
            // The kind is tested first, so FindLinked gets nothing but texts. setLink then decides
            // whether what was found may stand here.
            const bool fits = json.GetKind() == Json::Kind::Text && type.setLink(value, FindLinked(json, type));
            return fits || Refuse(json, type.expected);
        }
    }
    return false;
}

bool FieldsReader::ReadWhole(const Json& json, const FieldType& type, void* value) {
    // A real without a fraction passes, so 3.0 is read as 3 and 2.5 is refused. The limit of 2 to
    // the 63rd keeps AsWhole below from raising an error of its own, without the place.
    bool isNumber = json.GetKind() == Json::Kind::Whole ||
                    (json.GetKind() == Json::Kind::Real && json.AsReal() == std::floor(json.AsReal()) &&
                     std::fabs(json.AsReal()) < 0x1p63);
    if (!isNumber) return Refuse(json, type.expected);
    if (json.AsWhole() < type.low || json.AsWhole() > type.high)
        return Refuse(json, type.expected + " from " + std::to_string(type.low) + " to " + std::to_string(type.high));
    type.setWhole(value, json.AsWhole());
    return true;
}

bool FieldsReader::ReadReal(const Json& json, const FieldType& type, void* value) {
    if (json.GetKind() != Json::Kind::Whole && json.GetKind() != Json::Kind::Real) return Refuse(json, type.expected);
    // A larger number has no finite float to become.
    if (type.isSingle && std::fabs(json.AsReal()) > FLT_MAX) return Refuse(json, "a smaller number");
    type.setReal(value, json.AsReal());
    return true;
}

// A name or a number; flags also as a list of names.
bool FieldsReader::ReadEnum(const Json& json, const FieldType& type, void* value) {
    // Numbers are taken as they are, without a look at the names.
    if (json.GetKind() == Json::Kind::Whole) {
        type.setWhole(value, json.AsWhole());
        return true;
    }
    std::optional<int64_t> flags = 0;
    auto add = [&](const Json& name) {
        std::optional<int64_t> flag;
        if (name.GetKind() == Json::Kind::Text) flag = ParseEnum(type.names(), name.AsText());
        // One unknown name empties `flags` for good, so a list is taken whole or refused. Names
        // that stand for 1 and 4 give 5, and an empty list gives 0.
        flags = flag && flags ? std::optional(*flags | *flag) : std::nullopt;
    };
    if (json.GetKind() == Json::Kind::List)
        for (const Json& name : json) add(name);
    else add(json);
    if (flags) type.setWhole(value, *flags);
    return flags || Refuse(json, type.expected);
}

// Reads the fields of one object while its class describes them.
class FieldsReader::EachOf : public Fields {
public:
    EachOf(FieldsReader& reader, const Json& json)
        : reader(reader), json(json), isList(json.GetKind() == Json::Kind::List), known(json.Count()) {}

    bool IsUsable() const { return isUsable; }
    bool IsList() const { return isList; }
    bool IsKnown(size_t i) const { return known[i]; }

protected:
    void Visit(const Field& field) override {
        // A list gives its members to the fields in the order in which the class describes them:
        // for [7, "a"] the first field gets 7 and the second "a". A list that is too short leaves
        // the last fields without a value.
        const Json* given = isList ? (next < json.Count() ? &json[next] : nullptr) : json.Find(field.name);
        ++next;
        Step step(reader, field.name);
        // Both ways of looking up point into the members of `json`, so the distance from the first
        // is the index. Where a name stands twice, Find gives the later, and the earlier stays
        // unknown.
        if (given) known[given - &json[0]] = true;
        // Without stopping at a failure, so that the fields after it are read and reported too.
        isUsable &= reader.ReadField(field, given, json);
    }
    void VisitMistake(std::string_view expected) override { reader.OnMistake(json, expected); }

private:
    FieldsReader& reader;
    const Json& json;
    const bool isList;
    std::vector<bool> known;
    size_t next = 0;
    bool isUsable = true;
};

bool FieldsReader::ReadFields(const Json& json, const FieldType& type, void* value, std::string_view alsoKnown) {
    if (json.GetKind() != Json::Kind::List && json.GetKind() != Json::Kind::Object)
        return Refuse(json, "fields with their values");
    EachOf each(*this, json);
    // Runs Visit for each field and fills `known`, so the search for leftovers has to come after
    // it.
    type.describe(value, each);

    const bool isList = each.IsList();
    for (size_t i = 0; i < json.Count(); ++i) {
        // What is left are names without a field, or the surplus at the end of a list. `alsoKnown`
        // spares "class", which ReadObject has used already.
        if (each.IsKnown(i) || (!isList && json.NameAt(i) == alsoKnown)) continue;
        Step step(*this, isList ? std::string_view() : json.NameAt(i), isList ? i : -1);
        OnUnknownName(json[i]);
    }
    return each.IsUsable();
}

// The next member takes the place of one that can't be used. The last place is as it was made until then.
bool FieldsReader::ReadList(const Json& json, const FieldType& type, void* value) {
    if (json.GetKind() != Json::Kind::List) return Refuse(json, type.expected);
    const size_t count = json.Count();
    size_t kept = 0;
    // Emptied first, so that all places are newly made and none keeps a value from before.
    type.resize(value, 0);
    type.resize(value, count);
    for (size_t i = 0; i < count; ++i) {
        Step step(*this, "", i);
        void* const member = type.at(value, kept);
        // `kept` falls behind `i` with each member that is dropped. For [bad, 5, 7] the first
        // place is made blank again from the last, 5 goes there, 7 goes into the second, and the
        // list is cut to two. Elements that can't be assigned can't be made blank again either, so
        // they stay even when unusable.
        if (Read(json[i], *type.element, member) || !type.element->assign) ++kept;
        else if (i + 1 < count) type.element->assign(member, type.at(value, count - 1));
    }
    if (kept < count) type.resize(value, kept);
    return true;
}

bool FieldsReader::ReadMap(const Json& json, const FieldType& type, void* value) {
    if (json.GetKind() != Json::Kind::Object) return Refuse(json, type.expected);
    type.clear(value);
    // The keys are needed in both passes, so they are held here until the end. One that can't be
    // read leaves null at its index, which keeps `keys` in step with the members.
    std::vector<std::shared_ptr<void>> keys;
    for (size_t i = 0; i < json.Count(); ++i) {
        Step step(*this, json.NameAt(i));
        keys.push_back(type.makeKey());
        if (ReadKey(json.NameAt(i), *type.key, keys[i].get())) {
            type.addKey(value, keys[i].get());
        } else {
            OnUnreadable(json[i], type.key->expected + " before ':'");
            keys[i] = nullptr;
        }
    }
    // Only now do the members stay where they are.
    for (size_t i = 0; i < json.Count(); ++i) {
        if (!keys[i]) continue;
        Step step(*this, json.NameAt(i));
        // The key is there already, so addKey serves to get the place of its value. A member that
        // can't be used takes its key with it.
        if (!Read(json[i], *type.element, type.addKey(value, keys[i].get()))) type.removeKey(value, keys[i].get());
    }
    return true;
}

// Its class is named under "class", and need not be where only one is possible. The name alone makes one as it comes.
bool FieldsReader::ReadObject(const Json& json, const FieldType& type, void* value) {
    bool isNameOnly = json.GetKind() == Json::Kind::Text;
    // Find gives none for a list too, so an object given as a list of values can only be of the
    // class that `wanted` leads to.
    const Json* name = isNameOnly ? &json : json.Find("class");
    const Type* chosen = nullptr;
    if (!name) chosen = Types::Get().Find(*type.wanted);
    else if (name->GetKind() == Json::Kind::Text) chosen = Types::Get().Find(name->AsText());
    if (!chosen) return Refuse(name ? *name : json, type.expected + ", by the name of its class");
    std::shared_ptr<Object> object = Make(*chosen);
    // The object is put in place before its fields are read, so one of a class that doesn't fit is
    // refused without a word about its fields.
    if (!type.setObject(value, object)) return Refuse(name ? *name : json, type.expected);
    if (!isNameOnly) return ReadFields(json, FieldTypeOf<Object>(), object.get(), "class");
    bool isUsable = true;
    // Each field is still offered to ReadField as left out, so that an override can object to one
    // that is required. That is the only rule passed on; the others are not set.
    EachField nothingGiven([&](const Field& field) {
        Step step(*this, field.name);
        isUsable &= ReadField({field.name, field.type, field.value, {.required = field.rule.required}}, nullptr, json);
    });
    object->Describe(nothingGiven);
    return isUsable;
}

}  // namespace dawn
