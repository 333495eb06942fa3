#pragma once

#include <string>
#include <vector>

#include "engine/content/FieldsJson.h"

namespace dawn {

// Reads what designers write, and minds more than FromJson does: names that no field has, links to nothing, broken
// rules. It tells of each mistake and goes on: the field keeps the value that its class gives it, and a list goes on
// without that member.
//
// Assets are read with it. Whoever has content of another shape, such as a scene, reads its objects with it too and
// overrides what a link can lead to.
class ContentReader : public FieldsReader {
public:
    // `owner` is what the fields belong to, such as "Anna". Several files may have put together what is read.
    ContentReader(std::string file, std::string owner) : files{std::move(file)}, owner(std::move(owner)) {}
    ContentReader(std::vector<std::string> files, std::string owner)
        : files(std::move(files)), owner(std::move(owner)) {}

    bool Read(const Json& json, const FieldType& type, void* value) override;
    using FieldsReader::Read;

    // Tells the log and whoever checks the content, with the place of the mistake.
    void Report(const Json& json, const std::string& problem) const;

protected:
    void OnUnreadable(const Json& json, const std::string& expected) override;
    void OnUnknownName(const Json& json) override;
    void OnMistake(const Json& object, std::string_view expected) override;
    bool ReadField(const Field& field, const Json* given, const Json& object) override;
    // Gives false when the value is none or breaks the field's rule, and then the field is as it was before.
    virtual bool ReadGiven(const Field& field, const Json& given);
    std::shared_ptr<Object> Make(const Type& type) override;
    Mortal* FindLinked(const Json& name, const FieldType& type) override;

private:
    void ReportMissing(const Json& name) const;

    std::vector<std::string> files;
    std::string owner;
};

}  // namespace dawn
