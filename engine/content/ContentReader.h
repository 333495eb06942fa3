#pragma once

#include <string>
#include <vector>

#include "engine/content/FieldsJson.h"

namespace dawn {

// Reads what designers write. It goes on after a mistake, so that all are told at once, and minds more than FromJson
// does: names that no field has, links to nothing, broken rules.
//
// Assets are read with it. Whoever has content of another shape, such as a scene, reads its objects with it too and
// overrides what a link can lead to.
class ContentReader : public FieldsReader {
public:
    // `owner` is what the fields belong to, such as "Anna". Several files may have put together what is read.
    ContentReader(std::string file, std::string owner) : files{std::move(file)}, owner(std::move(owner)) {}
    ContentReader(std::vector<std::string> files, std::string owner)
        : files(std::move(files)), owner(std::move(owner)) {}

    void Read(const Json& json, const FieldType& type, void* value) override;
    using FieldsReader::Read;
    // False once a value could not be read or breaks a rule: what was read is then better not used.
    bool IsUsable() const { return isUsable; }

    // Says where, in the log and to whoever checks the content.
    void Report(const Json& json, const std::string& problem) const;
    void ReportUnusable(const Json& json, const std::string& problem);

protected:
    void OnUnreadable(const Json& json, const std::string& expected) override;
    void OnUnknownName(const Json& json) override;
    void OnFieldDone(const Field& field, const Json* given, const Json& object) override;
    std::shared_ptr<Object> Make(const Type& type) override;
    Mortal* FindLinked(const Json& name, const FieldType& type) override;

private:
    void ReportMissing(const Json& name) const;

    std::vector<std::string> files;
    std::string owner;
    bool isUsable = true;
};

}  // namespace dawn
