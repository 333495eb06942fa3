/*
 * Holds the content, from the text of its files to live assets. Adding a folder or a text parses
 * it and registers its assets by name and id without making them. The first request for an asset
 * makes the object, queues it and fills its fields, which draws in what they name. LoadNext does
 * this in small steps, then checks the assets and lets go of the parsed text. Additions are joined
 * in when their asset is filled, so they must be added before that.
 */
#include "engine/content/Assets.h"

#include <malloc.h>

#include <algorithm>
#include <cctype>
#include <cstring>

#include "engine/base/ColorNames.h"
#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "engine/content/AssetReference.h"
#include "engine/content/ContentReader.h"
#include "engine/content/DeadLinks.h"
#include "engine/content/Json.h"
#include "engine/content/ParsedContent.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "engine/system/Hash.h"
#include "engine/text/Format.h"
#include "engine/workers/Workers.h"

namespace dawn {

// One named asset and how far it has come: with neither an asset nor isBroken it has not been
// asked for, and isBroken means that it failed and is not tried again. Each is held by a
// unique_ptr in all, so the plain pointers in byId, begun, loaded and the searches stay good as
// all grows.
struct Assets::Stored {
    Entry entry;
    std::string file;
    std::shared_ptr<const Json> body;  // a part of the file's
    int line = 0;
    bool isStandIn = false;
    bool isBroken = false;
    bool isNamed = false;
    std::shared_ptr<Asset> asset;  // once it was asked for

    // Needs an asset to be there, since it ends that asset's life. Afterwards Load gives null for
    // it.
    void Drop() {
        isBroken = true;
        asset->EndLife();
        asset = nullptr;
    }
};

// What another file adds to an asset.
struct Assets::Addition {
    std::string file, type;
    std::shared_ptr<const Json> body;
};

Assets& Assets::Get() { return Frame::Get().Own<Assets>(); }

Assets::Assets() = default;

// Every OnDestroyed runs, the last loaded first, before the first life ends, so an asset can still
// reach the others from there.
Assets::~Assets() {
    for (size_t i = loaded.size(); i-- > 0;) Guarded(loaded[i]->entry.name, [&] { loaded[i]->asset->OnDestroyed(); });
    for (Stored* stored : loaded) stored->asset->EndLife();
}

// ---- what there is ----

namespace {

// Once in the life of the program: tests start many games with the same content.
std::unordered_map<std::string, std::shared_ptr<const Json>> byText;
std::vector<std::shared_ptr<const Json>> parsed;  // none for what is forgotten

// A text that does not parse leaves an empty entry in byText, so the next call tries again and
// throws again, which AddText needs for its report.
std::shared_ptr<const Json> Parse(const std::string& text) {
    std::shared_ptr<const Json>& json = byText[text];
    if (!json) parsed.push_back(json = std::make_shared<Json>(Json::Parse(text)));
    return json;
}

void Require(const Json& json, Json::Kind kind, const char* what) {
    if (json.GetKind() != kind) throw FormatError(Format("line {0}: expected {1}", json.Line(), what));
}

void AddColors(Assets& assets, const std::string& file, const Json& colors) {
    Require(colors, Json::Kind::Object, "colours with their names");
    for (size_t i = 0; i < colors.Count(); ++i) {
        Color color;
        const std::string written = colors[i].AsText();
        if (!TextForm<Color>::Read(written, color) || !ColorNames::Add(colors.NameAt(i), color))
            assets.Report(Format("{0}: line {1}: {2} can't be {3}: it is no colour, or the name stands for another one",
                                 file, colors[i].Line(), colors.NameAt(i), written));
    }
}

}  // namespace

// The result is the place to start from next time, so a caller that hands it back sees only what
// was parsed since.
size_t ForEachContent(size_t from, const Callback<void(const Json& content)>& visit) {
    for (size_t i = from; i < parsed.size(); ++i) {
        if (parsed[i]) visit(*parsed[i]);
    }
    return parsed.size();
}

// Reading takes most of the time, so all processors do it. One that is wrong is read again, to be reported.
void Assets::AddFolder(const std::string& path) {
    folders.push_back(path);
    const std::vector<std::string> files = ListFiles(path, ".json5");
    std::vector<std::string> texts(files.size());
    std::vector<std::shared_ptr<const Json>> read(files.size());
    // Each task writes only its own places in texts and read, and byText is only looked at while
    // the tasks run, so no lock is needed. Nothing in here may add to byText.
    Share(files.size(), [&](size_t i) {
        texts[i] = ReadFile(files[i]).value_or("");
        if (byText.contains(texts[i])) return;
        try {
            read[i] = std::make_shared<Json>(Json::Parse(texts[i]));
        } catch (const FormatError&) {}
    });
    for (size_t i = 0; i < files.size(); ++i) {
        if (read[i] && byText.try_emplace(texts[i], read[i]).second) parsed.push_back(read[i]);
        AddText(files[i], texts[i]);
    }
}

void Assets::AddText(const std::string& file, const std::string& text) {
    try {
        std::shared_ptr<const Json> content = Parse(text);
        Require(*content, Json::Kind::Object, "classes with their assets");
        std::vector<std::string> labels;
        if (const Json* list = content->Find("labels")) {
            Require(*list, Json::Kind::List, "a list of labels");
            for (const Json& label : *list) labels.push_back(label.AsText());
        }
        if (const Json* names = content->Find("names")) AddNames(file, *names);
        if (const Json* colors = content->Find("colors")) AddColors(*this, file, *colors);
        for (size_t i = 0; i < content->Count(); ++i) {
            if (IsAboutWholeFile(content->NameAt(i))) continue;
            // A shared_ptr that points at one part but owns the whole file's Json, so the part
            // stays valid as long as a body from it is held.
            AddAssets(file, content->NameAt(i), labels, {content, &(*content)[i]});
        }
    } catch (const FormatError& error) {
        unreadableFiles.push_back(file + ": " + error.Message());
        Report(unreadableFiles.back());
    }
}

// Entries of open enumerations, with the numbers that saves hold.
void Assets::AddNames(const std::string& file, const Json& names) {
    Require(names, Json::Kind::Object, "enumerations with their names");
    for (size_t i = 0; i < names.Count(); ++i) {
        const Json& added = names[i];
        Require(added, Json::Kind::Object, "names with their numbers");
        OpenNames* table = OpenNames::Find(names.NameAt(i));
        if (!table) Report(Format("{0}: line {1}: nothing can be added to {2}", file, added.Line(), names.NameAt(i)));
        for (size_t k = 0; table && k < added.Count(); ++k) {
            if (table->Add(added.NameAt(k), added[k].AsWhole())) continue;
            Report(Format("{0}: line {1}: {2}", file, added[k].Line(), OpenNames::Clashes().back()));
        }
    }
}

// A name with + goes to additions, so a file may extend an asset that a later file defines. Of two
// assets with one id the first stays and the other is reported.
void Assets::AddAssets(const std::string& file, const std::string& type, const std::vector<std::string>& labels,
                       const std::shared_ptr<const Json>& bodies) {
    Require(*bodies, Json::Kind::Object, "assets by their names");
    const size_t first = all.size();
    for (size_t i = 0; i < bodies->Count(); ++i) {
        const std::string& name = bodies->NameAt(i);
        std::shared_ptr<const Json> body(bodies, &(*bodies)[i]);
        if (name.starts_with('+')) {
            additions[name.substr(1)].push_back({file, type, std::move(body)});
            continue;
        }
        int32_t id = NameHash(name);
        auto sameId = byId.find(id);
        if (id == 0) {
            Report(Format("{0}: line {1}: {2}: this name's id is 0; choose another", file, body->Line(), name));
        } else if (sameId != byId.end()) {
            const Stored& other = *sameId->second;
            std::string problem = other.entry.name == name ? "is there already" : "has the id of " + other.entry.name;
            Report(Format("{0}: line {1}: {2}: {3}, in {4}", file, body->Line(), name, problem, other.file));
        } else {
            // Read before body is moved from, as it is null afterwards.
            const int line = body->Line();
            Add({{name, id, type, labels}, file, std::move(body), line});
        }
    }
    // A group is a run in all with one type and the same labels, which lets FindAll judge it by
    // its first entry.
    if (all.size() > first) groups.push_back({first, all.size() - first});
}

Assets::Stored& Assets::Add(Stored stored) {
    Stored& added = *all.emplace_back(std::make_unique<Stored>(std::move(stored)));
    byId.emplace(added.entry.id, &added);
    return added;
}

std::vector<Assets::Entry> Assets::All() const {
    std::vector<Entry> entries;
    for (const auto& stored : all) {
        if (!stored->isStandIn) entries.push_back(stored->entry);
    }
    return entries;
}

// The same problem is told once. FillBegun also takes an empty list as a sign that no dead links
// need removing.
void Assets::Report(const std::string& problem) {
    if (std::ranges::find(problems, problem) != problems.end()) return;
    problems.push_back(problem);
    LogError(problem);
}

std::string Assets::ReportAbout(const std::string& name, const std::string& problem) {
    const Stored* stored = FindStored(name);
    std::string told = name + ": " + problem;
    if (stored) told = Format("{0}: line {1}: {2}", stored->file, stored->line, told);
    Report(told);
    return told;
}

bool Assets::IsNamed(const Asset& asset) const {
    const Stored* stored = FindStored(asset.Name());
    return stored && stored->isNamed;
}

void Assets::NoteNamed(std::string_view name) {
    if (Stored* stored = FindStored(name)) stored->isNamed = true;
}

// One step for each call, over all in order. Those not loaded or dropped have no asset and are
// passed over, so Check loads everything first.
bool Assets::CheckNext() {
    if (checkedTogether == all.size()) return false;
    const std::shared_ptr<Asset> asset = all[checkedTogether++]->asset;
    const std::string mistake = asset ? asset->Mistake() : "";
    if (!mistake.empty()) Report(*asset, mistake);
    return true;
}

const std::vector<std::string>& Assets::Check(bool isWhole) {
    for (size_t i = 0; i < all.size(); ++i) Load(*all[i]);
    while (CheckNext()) {}
    for (const auto& [name, added] : additions) {
        for (const Addition& addition : added) {
            // Without isWhole an addition to an undefined name is let pass; one whose type differs
            // from that of a defined asset is reported either way.
            if (TypeOf(name) == addition.type || (!isWhole && !IsDefined(name))) continue;
            Report(Format("{0}: line {1}: +{2}: there is no such {3}", addition.file, addition.body->Line(), name,
                          addition.type));
        }
    }
    return problems;
}

// ---- finding ----

Assets::Stored* Assets::FindStored(std::string_view name) const {
    // Two names can share a hash, so the name is compared as well.
    auto found = byId.find(NameHash(name));
    return found != byId.end() && found->second->entry.name == name ? found->second : nullptr;
}

bool Assets::IsDefined(std::string_view name) const {
    Stored* stored = FindStored(name);
    return stored && !stored->isStandIn;
}

std::string Assets::FileOf(std::string_view name) const {
    Stored* stored = FindStored(name);
    return stored ? stored->file : "";
}

std::string Assets::TypeOf(std::string_view name) const {
    Stored* stored = FindStored(name);
    return stored ? stored->entry.type : "";
}

bool Assets::IsMissing(std::string_view name) const {
    // Takes an unsigned char because isalnum is undefined for negative values. Text with any other
    // character, such as a dot, does not count as a missing name.
    auto isPlain = [](unsigned char c) { return std::isalnum(c) || std::strchr(" _-[]", c); };
    return !name.empty() && std::ranges::all_of(name, isPlain) && !IsDefined(name);
}

Asset* Assets::FindAny(std::string_view name, const std::type_info& wanted) {
    if (Stored* stored = FindStored(name)) return Load(*stored);
    auto standIn = standIns.find(wanted);
    if (name.empty() || standIn == standIns.end()) return nullptr;
    std::string text(name);
    groups.push_back({all.size(), 1});
    Stored& added = Add({.entry = {text, NameHash(text), Types::NameFor(wanted)}, .isStandIn = true});
    return Begin(added, standIn->second(text));
}

Asset* Assets::FindAny(int32_t id) {
    auto found = byId.find(id);
    return found == byId.end() ? nullptr : Load(*found->second);
}

std::string Assets::NameOf(int32_t id) const {
    auto found = byId.find(id);
    return found == byId.end() ? "" : found->second->entry.name;
}

// Those that are added later are looked through when it is next asked for.
std::vector<Asset*> Assets::FindAll(std::string_view label, IsWanted isWanted) {
    Search& search = searches[{isWanted, std::string(label)}];
    bool areAllKnown = true;
    for (; search.looked < groups.size(); ++search.looked) {
        const auto [first, count] = groups[search.looked];
        const Entry& entry = all[first]->entry;
        if (!label.empty() && std::ranges::find(entry.labels, label) == entry.labels.end()) continue;
        // One sample object for each type is asked whether its class is wanted, so nothing is
        // loaded just to find out.
        std::shared_ptr<Object>& sample = samples[entry.type];
        const Type* type = sample ? nullptr : Types::Get().Find(entry.type);
        if (type) sample = type->make();
        areAllKnown &= sample != nullptr;
        if (!isWanted(sample.get())) continue;
        for (size_t i = first; i < first + count; ++i) search.found.push_back(all[i].get());
    }
    // A copy, because the next line may erase search, and loading may call FindAll again and
    // change it.
    const std::vector<Stored*> found = search.found;
    if (!areAllKnown) searches.erase({isWanted, std::string(label)});  // their classes may still come
    std::vector<Asset*> assets;
    for (Stored* stored : found) {
        if (Asset* asset = Load(*stored)) assets.push_back(asset);
    }
    return assets;
}

// Does one step for each call and gives true as long as there may be more: first the loading, then
// the checks, and last the release of the texts.
bool Assets::LoadNext() {
    while (readAhead < all.size() && (all[readAhead]->asset || all[readAhead]->isBroken)) ++readAhead;
    if (readAhead < all.size()) {
        Load(*all[readAhead]);
        return true;
    }
    if (CheckNext()) return true;
    if (byText.empty()) return false;
    // What they were read from takes several times their memory. To give it back takes longer than a frame has.
    struct Texts {
        decltype(byText) files;
        decltype(additions) added;
        std::vector<std::shared_ptr<const Json>> bodies;
    };
    auto old = std::make_shared<Texts>(std::exchange(byText, {}), std::exchange(additions, {}));
    for (const auto& stored : all) old->bodies.push_back(std::move(stored->body));
    for (auto& json : parsed) old->bodies.push_back(std::move(json));
    Later([old = std::move(old)]() mutable {
        // Let go before the trim, or there would be nothing to give back yet. The trim may leave 4
        // MiB at the top of the heap.
        old = nullptr;
        malloc_trim(4 << 20);
    });
    return false;
}

void Assets::ReportSeveral(const std::type_info& type) {
    LogError("there must be only one " + Types::NameFor(type) + " that is labelled \"Unique\"");
}

void Assets::RaiseMissing(const std::string& name, const std::type_info& wanted) {
    throw FileNotFound(Format("there is no {0} \"{1}\"", Types::NameFor(wanted), name));
}

// ---- loading ----

// An asset is there as soon as another one names it, and gets its fields once the one being read is done. So assets may
// name each other in circles.
Asset* Assets::Load(Stored& stored) {
    // The asset may still be waiting for its fields here, and is given out all the same: that is
    // what lets circles end.
    if (stored.asset || stored.isBroken) return stored.asset.get();
    const Type* type = Types::Get().Find(stored.entry.type);
    std::shared_ptr<Asset> asset = type ? As<Asset>(type->make()) : nullptr;
    if (asset) return Begin(stored, std::move(asset));
    Report(Format("{0}: line {1}: {2}: there is no class of assets named {3}", stored.file, stored.body->Line(),
                  stored.entry.name, stored.entry.type));
    stored.isBroken = true;
    return nullptr;
}

Asset* Assets::Begin(Stored& stored, std::shared_ptr<Asset> asset) {
    asset->name = stored.entry.name;
    asset->id = stored.entry.id;
    asset->labels = stored.entry.labels;
    stored.asset = std::move(asset);
    begun.push_back(&stored);
    // Only the outermost call fills. If A names B and B names A, filling A queues B, and filling B
    // is given the A that is already there.
    if (!isFilling) FillBegun();
    return stored.asset.get();
}

void Assets::FillBegun() {
    isFilling = true;
    // Goes by index because Fill can lengthen begun as it runs.
    for (size_t i = 0; i < begun.size(); ++i) Fill(*begun[i]);
    isFilling = false;

    // Emptied before OnLoaded is called, since that may load more assets and come back here with a
    // list of its own.
    std::vector<Stored*> filled = std::exchange(begun, {});
    std::erase_if(filled, [](Stored* stored) { return stored->isBroken; });
    const auto isLost = [this](Stored* stored) {
        if (stored->isStandIn || RemoveDeadLinks(FieldTypeOf<Object>(), static_cast<Object*>(stored->asset.get())))
            return false;
        Report(*stored->asset, "it cannot do without something that is not there");
        stored->Drop();
        return true;
    };
    // One that goes may take others with it.
    while (!problems.empty() && std::erase_if(filled, isLost) > 0) {}
    // Those that were named come before those that name them.
    std::ranges::reverse(filled);
    loaded.insert(loaded.end(), filled.begin(), filled.end());
    for (Stored* stored : filled) Guarded(stored->entry.name, [&] { stored->asset->OnLoaded(); });
}

void Assets::Fill(Stored& stored) {
    if (stored.isStandIn) return;
    Json body;
    std::vector<std::string> files{stored.file};
    auto added = additions.find(stored.entry.name);
    if (added != additions.end()) {
        // A copy, since the parsed body may be shared with others that have the same text, and
        // Join changes it.
        body = *stored.body;
        for (const Addition& addition : added->second) {
            if (addition.type != stored.entry.type) continue;
            // The number is the place the file is about to take in files: 0 is the asset's own,
            // the first addition is 1.
            body.Join(*addition.body, static_cast<int>(files.size()));
            files.push_back(addition.file);
        }
    }
    const Json& all = files.size() > 1 ? body : *stored.body;
    ContentReader reader(std::move(files), stored.entry.name);
    bool isUsable = false;
    try {
        isUsable = reader.Read(all, static_cast<Object&>(*stored.asset));
    } catch (const std::exception& error) {
        reader.Report(all, error.what());
    }
    if (!isUsable) stored.Drop();
}

std::shared_ptr<Asset> Assets::CopyAny(const Asset& original, std::string name, const CopyRules& rules) {
    std::shared_ptr<Asset> copy = As<Asset>(CopyOfObject(original, rules));
    copy->id = NameHash(name);
    copy->name = std::move(name);
    copy->labels = original.labels;
    copy->OnLoaded();
    // The copy is not registered, so FindAny does not give it; it belongs to the caller. The
    // deleter holds the real shared_ptr and, when the last owner lets go, calls OnDestroyed before
    // the life ends.
    return std::shared_ptr<Asset>(copy.get(), [copy](Asset* asset) {
        Guarded(asset->name, [&] { asset->OnDestroyed(); });
        asset->EndLife();
    });
}

}  // namespace dawn
