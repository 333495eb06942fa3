#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/base/CopyFields.h"
#include "engine/content/Asset.h"
#include "engine/content/Loads.h"

namespace dawn {

class Json;

// All assets of the game, by name. A file of content holds them under the names of their classes:
//
//     // content/heroes.json5
//     {
//         Hero: {
//             Anna: { speed: 2.5, skill: { class: "HealSkill", amount: 10 }, rival: "Boris" },
//             Boris: { speed: 2 },
//         },
//     }
//
//     Hero* anna = Assets::Get().Find<Hero>("Anna");
//
// Where several features add to one asset, each does so in a file of its own, under the same name with a plus:
//
//     Hero: { "+Anna": { skills: ["SingSkill"] } }
//
// docs/content.md tells how such files are written. An asset is loaded when it is first asked for, together with those
// that its fields name. One that cannot be used is reported, and then is not there.
class Assets {
public:
    static Assets& Get();  // of the running game

    Assets();
    ~Assets();

    // Adds all files below a folder that end in .json5.
    void AddFolder(const std::string& path);
    // The folders that were added, for those who find other kinds of files there.
    const std::vector<std::string>& Folders() const { return folders; }
    // Adds the text of one file. Tests write their content here.
    void AddText(const std::string& file, const std::string& text);

    // T is the class, a base or an interface. None when there is no such asset, or it is of another kind.
    template <class T>
    T* Find(std::string_view name) {
        return As<T>(FindAny(name, typeid(T)));
    }
    template <class T>
    T* Find(int32_t id) {
        return As<T>(FindAny(id));
    }
    // "" for an id that no asset has.
    std::string NameOf(int32_t id) const;
    // Gives all assets of a class in the order of the files; with a label, only those that carry it.
    template <class T>
    std::vector<T*> FindAll(std::string_view label = {}) {
        std::vector<T*> all;
        for (Asset* asset : FindAll(label, [](Object* sample) { return As<T>(sample) != nullptr; })) {
            all.push_back(As<T>(asset));
        }
        return all;
    }
    // The one asset of that class that is labelled "Unique". None, with an error in the log, when there are several.
    template <class T>
    T* FindUnique() {
        std::vector<T*> all = FindAll<T>("Unique");
        if (all.size() > 1) ReportSeveral(typeid(T));
        return all.size() == 1 ? all[0] : nullptr;
    }
    // For assets that are loaded when they are needed and given back afterwards: see LoadHandle.
    template <class T>
    LoadHandle Load(const std::string& name) {
        return Loads::Get().Start(name, [this, name] {
            T* found = Find<T>(name);
            if (!found) RaiseMissing(name, typeid(T));
            return Value(found);
        });
    }

    // Makes an asset that nobody has asked for yet, while there is time for it. Gives false when there is none left.
    bool LoadNext();

    // What is known of each asset without loading it.
    struct Entry {
        std::string name;
        int32_t id;
        std::string type;  // its class's full name
        std::vector<std::string> labels;
    };
    std::vector<Entry> All() const;

    // Makes what stands in for an asset that nobody defined: a sprite that shows its own name, for instance.
    template <class T>
    void SetStandIn(Callback<std::shared_ptr<Asset>(const std::string& name)> make) {
        standIns[typeid(T)] = std::move(make);
    }

    // Makes a copy for the caller alone, which can't be found by its name.
    template <class T>
    static std::shared_ptr<T> Copy(const T& original, std::string name, const CopyRules& rules = {}) {
        return std::dynamic_pointer_cast<T>(CopyAny(original, std::move(name), rules));
    }

    // Loads everything, and gives all that is wrong, each with its file, line and field. Only the whole content of a
    // game must have all that its files add to.
    const std::vector<std::string>& Check(bool isWhole = false);
    // What has been found wrong until now. None in a game that is given to players.
    const std::vector<std::string>& Problems() const { return problems; }
    // Those of the problems that cost a whole file.
    const std::vector<std::string>& UnreadableFiles() const { return unreadableFiles; }

    // ---- for those who read content ----

    Asset* FindAny(std::string_view name, const std::type_info& wanted);
    bool IsDefined(std::string_view name) const;
    // The file that defines an asset; "" where none does.
    std::string FileOf(std::string_view name) const;
    // The full name of its class; "" for a name that no asset has.
    std::string TypeOf(std::string_view name) const;
    // Whether a text must be an asset's name, and is none. An emoji, for instance, may say itself what is wanted.
    bool IsMissing(std::string_view name) const;
    // Whether the fields of any asset that is loaded by now name this one.
    bool IsNamed(const Asset& asset) const;
    void NoteNamed(std::string_view name);
    void Report(const std::string& problem);
    // Reports a problem with the file and line where that asset stands.
    void Report(const Asset& about, const std::string& problem);

private:
    struct Stored;
    struct Addition;
    using IsWanted = bool (*)(Object* sample);

    void AddNames(const std::string& file, const Json& names);
    void AddAssets(const std::string& file, const std::string& type, const std::vector<std::string>& labels,
                   const std::shared_ptr<const Json>& bodies);
    Stored& Add(Stored stored);
    Stored* FindStored(std::string_view name) const;
    Asset* FindAny(int32_t id);
    std::vector<Asset*> FindAll(std::string_view label, IsWanted isWanted);
    static void ReportSeveral(const std::type_info& type);
    [[noreturn]] static void RaiseMissing(const std::string& name, const std::type_info& wanted);
    Asset* Load(Stored& stored);
    Asset* Begin(Stored& stored, std::shared_ptr<Asset> asset);
    void FillBegun();
    void CheckTogether();
    void Fill(Stored& stored);
    static std::shared_ptr<Asset> CopyAny(const Asset& original, std::string name, const CopyRules& rules);

    std::vector<std::string> folders;
    std::vector<std::unique_ptr<Stored>> all;
    std::unordered_map<int32_t, Stored*> byId;
    std::unordered_map<std::string, std::vector<Addition>> additions;  // by the name of what they add to
    std::unordered_map<std::type_index, Callback<std::shared_ptr<Asset>(const std::string&)>> standIns;
    std::unordered_map<std::string, std::shared_ptr<Object>> samples;  // one object of each class
    // The assets of one class in one file, which share their labels.
    struct Group {
        size_t first, count;
    };
    std::vector<Group> groups;  // in order
    struct Search {
        size_t looked = 0;  // up to which group
        std::vector<Stored*> found;
    };
    std::map<std::pair<IsWanted, std::string>, Search> searches;  // for classes, with their labels
    size_t readAhead = 0, checkedTogether = 0;
    std::vector<Stored*> begun;   // without fields yet
    std::vector<Stored*> loaded;  // in order
    bool isFilling = false;
    std::vector<std::string> problems, unreadableFiles;
};

}  // namespace dawn
