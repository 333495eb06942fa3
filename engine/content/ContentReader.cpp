/*
 * Reads fields from content, holds them against their rules and notes the asset names met on the
 * way. ReadField takes a field whether given or not and hands a given one to ReadGiven, which
 * reads it through Read, checks it with BrokenRule and puts the old value back on failure.
 * Complaints end in Report, which adds file, line and field and passes them to Assets.
 */
#include "engine/content/ContentReader.h"

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {

// Keeps at most 40 bytes: a longer text becomes its first 37 and three dots.
std::string Shortened(std::string text) { return text.size() <= 40 ? text : text.substr(0, 37) + "..."; }

// What the rule asks for and the value is not; "" when it is as it should be.
std::string BrokenRule(const Field& field, bool isGiven) {
    const FieldType& type = field.type;
    const FieldRule& rule = field.rule;
    bool isCounted = type.kind == FieldKind::List || type.kind == FieldKind::Map;
    // An empty list, map, text or object counts as none even when it was written down; for other
    // kinds only isGiven can tell, since 0 or false may be meant.
    if (rule.required) {
        bool isNone = isCounted                        ? type.count(field.value) == 0
                      : type.kind == FieldKind::Object ? !type.getObject(field.value)
                      : type.kind == FieldKind::Text   ? type.getText(field.value).empty()
                                                       : !isGiven;
        if (isNone) return type.expected;
    }
    double value = isCounted                       ? type.count(field.value)
                   : type.kind == FieldKind::Whole ? type.getWhole(field.value)
                   : type.kind == FieldKind::Real  ? type.getReal(field.value)
                                                   : 0;
    std::string_view of = isCounted ? " members" : "";
    // Negated comparisons, so that NaN breaks the rule too. With a least of 2, a list of one gives
    // "at least 2 members, not 1".
    if (rule.least && !(value >= *rule.least)) return Format("at least {0}{1}, not {2}", *rule.least, of, value);
    if (rule.most && !(value <= *rule.most)) return Format("at most {0}{1}, not {2}", *rule.most, of, value);
    return "";
}

}  // namespace

// A text that names nothing is reported, but the result stays that of the base class, so the field
// keeps the text.
bool ContentReader::Read(const Json& json, const FieldType& type, void* value) {
    const bool isRead = FieldsReader::Read(json, type, value);
    if (type.isThere && json.GetKind() == Json::Kind::Text) {
        Assets::Get().NoteNamed(json.AsText());
        if (!type.isThere(json.AsText())) ReportMissing(json);
    }
    return isRead;
}

void ContentReader::Report(const Json& json, const std::string& problem) const {
    std::string place = Place();
    // Joins owner and place: "Anna" and "speed" become "Anna.speed", while a place that starts
    // with an index follows directly.
    if (!place.empty() && place[0] != '[') place = "." + place;
    // Who reads an asset again later on may know its first file only.
    const auto source = static_cast<size_t>(json.Source());
    Assets::Get().Report(Format("{0}: line {1}: {2}{3}: {4}", files[source < files.size() ? source : 0], json.Line(),
                                owner, place, problem));
}

void ContentReader::ReportMissing(const Json& name) const { Report(name, "there is no " + name.Write()); }

void ContentReader::OnUnreadable(const Json& json, const std::string& expected) {
    Report(json, "expected " + expected + ", found " + Shortened(json.Write()));
}

void ContentReader::OnUnknownName(const Json& json) { Report(json, "there is no such field"); }

void ContentReader::OnMistake(const Json& object, std::string_view expected) {
    Report(object, "expected " + std::string(expected));
}

bool ContentReader::ReadField(const Field& field, const Json* given, const Json& object) {
    if (given && ReadGiven(field, *given)) return true;
    // Reached without a value or after a bad one. ReadGiven has already reported a bad one, so
    // only a field left out is reported here. The result then tells whether what the field holds
    // now will do.
    const std::string broken = BrokenRule(field, false);
    if (!given && !broken.empty()) Report(object, "expected " + broken);
    return broken.empty();
}

bool ContentReader::ReadGiven(const Field& field, const Json& given) {
    const FieldType& type = field.type;
    const bool isPartlyReadable =
        type.kind == FieldKind::Record || type.kind == FieldKind::Object || type.kind == FieldKind::Optional;
    // Records, objects and optionals may be half read when they fail, and a range is checked only
    // once the value is in the field. With a default of 2 and a least of 1, a given 0 is read,
    // refused and replaced by the 2 copied here.
    const bool canChange = isPartlyReadable || field.rule.least || field.rule.most;
    const std::shared_ptr<void> before = canChange && type.copyOf ? type.copyOf(field.value) : nullptr;
    bool isRead = Read(given, type, field.value);
    if (isRead) {
        const std::string broken = BrokenRule(field, true);
        isRead = broken.empty();
        if (!isRead) Report(given, "expected " + broken);
    }
    if (!isRead && before) type.assign(field.value, before.get());
    return isRead;
}

std::shared_ptr<Object> ContentReader::Make(const Type& type) { return type.make(); }

Mortal* ContentReader::FindLinked(const Json& json, const FieldType& type) {
    const std::string& name = json.AsText();
    Mortal* found = FieldsReader::FindLinked(json, type);
    Assets::Get().NoteNamed(name);
    // A name that is defined but led to no usable object isn't called missing; the link is just
    // none.
    if (Assets::Get().IsMissing(name) || (!found && !Assets::Get().IsDefined(name))) ReportMissing(json);
    return found;
}

}  // namespace dawn
