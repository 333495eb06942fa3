/*
 * Keeps a list of the saves on disk, picks the one to continue from, and writes and loads games. A
 * scan fills the list, and a write then replaces its own entry at the front, so nothing has to be
 * read again. Loading takes over when a save was chosen and whether it came from the cloud; the
 * next autosave decides by both whether the file in its place must be kept under another name.
 * Autosave and backup may still be being written while the game goes on, so scanning, putting
 * aside and loading wait for them first.
 */
#include "framework/saves/AllSavesController.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/tasks/Script.h"
#include "engine/text/Format.h"
#include "framework/saves/Patches.h"
#include "framework/saves/SocialController.h"
#include "framework/session/IGameInstance.h"
#include "framework/time/ServerTimeController.h"

namespace dawn {

namespace {
constexpr const char* SaveExtension = ".sve";
std::string SavesDirectory() { return Device::Get().dataFolder + "/Saves/"; }
std::string PathOf(const std::string& fileName) { return SavesDirectory() + fileName + SaveExtension; }
}  // namespace

// ---- which there are ----

AllSavesController::AllSavesController() : autoSaveFile(PathOf(AutoSaveName)), backupFile(PathOf(BackupSaveName)) {
    RefreshSaves();
}

void AllSavesController::RefreshSaves() {
    FinishWriting();
    saves.clear();
    unreadable.clear();
    for (const std::string& path : ListFiles(SavesDirectory(), SaveExtension)) {
        // A file that gives no save is remembered by its path, so that the next save written there
        // puts it aside instead of replacing it.
        if (Save save = SaveMeta::FromFile(path)) saves.push_back(std::move(save));
        else unreadable.insert(path);
    }
    // Saves of the same time keep the order in which they were listed.
    std::ranges::stable_sort(saves, std::greater(), [](const Save& save) { return save->SaveDateTime(); });
}

void AllSavesController::PutAside() {
    FinishWriting();
    // Taken while the old saves are still in the list, so that the new game's choice is later than
    // theirs and than that of the cloud save, which stays.
    chosen = TimeOfChoice();
    for (const char* name : {AutoSaveName, BackupSaveName}) SetAside(PathOf(name), "replaced");
    RefreshSaves();
}

DateTime AllSavesController::TimeOfChoice() const {
    DateTime latest = chosen;
    for (const Save& save : saves) latest = std::max(latest, save->Chosen());
    if (cloudSave) latest = std::max(latest, cloudSave->Chosen());
    // With the clock at 12:00:00 and a last choice at 15:00:00 this gives 15:00:01, so a clock
    // that was set back can't make a new choice look older.
    return std::max(ServerTimeController::Now(), latest + TimeSpan::FromSeconds(1));
}

AllSavesController::Save AllSavesController::GetSave(const std::string& path) const {
    auto found = std::ranges::find(saves, path, [](const Save& save) { return save->Path(); });
    return found == saves.end() ? nullptr : *found;
}

AllSavesController::Save AllSavesController::Named(std::string_view fileName) const {
    auto found = std::ranges::find(saves, fileName, [](const Save& save) { return save->FileName(); });
    return found == saves.end() ? nullptr : *found;
}

std::vector<AllSavesController::Save> AllSavesController::ManualSaves() const {
    std::vector<Save> manual = saves;
    // Only two names are taken out, so the games kept from before a cloud save count as manual
    // ones.
    std::erase_if(manual, [](const Save& save) {
        return save->FileName() == AutoSaveName || save->FileName() == BackupSaveName;
    });
    return manual;
}

AllSavesController::Save AllSavesController::PreferredAutoSave() const {
    Save best;
    // A later candidate has to be ahead of the best so far, so between equals the autosave wins
    // over the cloud, and the cloud over the backup.
    for (const Save& save : {AutoSave(), cloudSave, BackupSave()}) {
        if (!save || unreadable.contains(save->Path())) continue;
        if (!best || save->IsAheadOf(*best)) best = save;
    }
    return best;
}

bool AllSavesController::IsCloudAhead() const {
    return cloudSave && cloudSave->IsCompatible() && cloudSave->IsAheadOf(DescribeRunningGame());
}

void AllSavesController::MarkUnreadable(const Save& save) {
    // The cloud save is forgotten until it is fetched again. One in a file stays listed, but
    // PreferredAutoSave passes over it.
    if (save->IsCloud()) cloudSave = nullptr;
    else unreadable.insert(save->Path());
}

// ---- writing ----

void AllSavesController::SetAside(const std::string& path, const char* reason) {
    if (!FileExists(path)) return;
    std::string aside;
    // Counts up to the first free name: if autosave.sve.replaced-1 exists, it becomes
    // autosave.sve.replaced-2. The name no longer ends in the save extension, so a scan doesn't
    // list it.
    for (int number = 1; aside.empty() || FileExists(aside); ++number)
        aside = Format("{0}.{1}-{2}", path, reason, number);
    std::error_code refused;
    std::filesystem::rename(path, aside, refused);
    LogWarning("a save that is not played on is kept as " + aside);
}

// It may have been played further than the cloud knows. Two machines that take turns have one at each start, so it
// takes the place of the oldest.
void AllSavesController::KeepOutdone(const Save& save) {
    constexpr int Most = 5;
    std::vector<std::string> paths;
    for (int number = 1; number <= Most; ++number) paths.push_back(PathOf(Format("before-cloud-{0}", number)));
    // A place without a listed save counts with a default time, so free places are filled before
    // the oldest game gives way.
    const std::string place = std::ranges::min(paths, {}, [this](const std::string& path) {
        const Save kept = GetSave(path);
        return kept ? kept->SaveDateTime() : DateTime();
    });
    std::error_code refused;
    std::filesystem::rename(save->path, place, refused);
    if (refused) return;
    // This must come before the path changes, or the search for that place could find the very
    // save that is being kept. Where the place was free, nothing is erased.
    std::erase(saves, GetSave(place));
    // With its new path it also escapes the removal by path when the new autosave is entered in
    // the list.
    save->path = place;
}

// What one feature raises keeps no other from bringing its status up to date.
static void TellFeatures(const BeforeSaveMessage& message) {
    const detail::Source subscribers = Message::Receive<BeforeSaveMessage>().Untyped();
    dynamic_cast<detail::SubjectSource&>(*subscribers).EmitGuarded(&message, "before a save");
}

bool AllSavesController::FinishWriting() {
    // The backup is merely waited for. The result is that of the autosave.
    backupFile.Finish();
    return autoSaveFile.Finish();
}

SaveMeta AllSavesController::DescribeRunningGame() const {
    return {ServerTimeController::Now(), ServicesRegistry::Get<IGameInstance>()->TotalTimePlayed(), chosen};
}

bool AllSavesController::SaveRunningGame(const std::string& fileName, bool toCloudAtOnce) {
    GameState* game = GameState::Get();
    if (!game) return false;
    try {
        // Comes before the bytes are made, or what the features change now would be missing from
        // this save.
        TellFeatures({ServerTimeController::Now()});
        const SaveMeta description = DescribeRunningGame();
        const std::string bytes = description.GetBytes(*game);
        // With a writer, true means that the bytes were handed over, and a failure shows later in
        // FinishWriting or TakeFailure. Without one the file is replaced before this returns.
        const auto keep = [&](const std::string& name, FileWriter* file) {
            auto save = std::make_shared<SaveMeta>(description);
            save->path = PathOf(name.empty() ? save->SaveName() : name);
            // Decides what becomes of the file in this place: one that could not be read or
            // belongs to another choice is put aside, one outdone by the cloud goes to a numbered
            // place, and an earlier save of the same game is simply replaced.
            const Save old = GetSave(save->path);
            // The autosave alone uses up the mark. A manual save or the backup leaves it standing.
            const bool isOutdone = name == AutoSaveName && std::exchange(isFromCloud, false);
            // A later version may be able to read it again.
            if (unreadable.erase(save->path)) SetAside(save->path, "unreadable");
            else if (old && old->Chosen() != chosen) SetAside(save->path, "replaced");
            else if (old && isOutdone) KeepOutdone(old);
            if (file) file->Write(bytes);
            else if (!ReplaceFile(save->path, bytes)) return false;
            // Reached after the write, so a replacement that failed leaves the old entry listed.
            // The new save is the latest and goes to the front.
            std::erase_if(saves, [&](const Save& other) { return other->Path() == save->Path(); });
            saves.insert(saves.begin(), std::move(save));
            return true;
        };
        const bool isAutoSave = fileName == AutoSaveName;
        const bool isWritten = keep(fileName, isAutoSave ? &autoSaveFile : nullptr);
        // The backup gets the same bytes as the autosave, once for each request. A manual save
        // leaves the request open.
        if (isAutoSave && std::exchange(isBackupDue, false)) keep(BackupSaveName, &backupFile);
        auto* social = ServicesRegistry::Get<SocialController>();
        if (isAutoSave && social) social->CreateAutosave(bytes, description.TotalTimePlayed(), toCloudAtOnce);
        return isWritten;
    } catch (...) {
        LogCurrentException("saving");
        return false;
    }
}

bool AllSavesController::CreateAutoSave(bool toCloudAtOnce) { return SaveRunningGame(AutoSaveName, toCloudAtOnce); }

// The empty name lets the save's own description name the file.
bool AllSavesController::CreateManualSave() { return SaveRunningGame("", false); }

// ---- reading ----

StackState AllSavesController::ResolveCloudSave() {
    return []() -> Task<> {
        auto* social = ServicesRegistry::Get<SocialController>();
        if (!social) co_return;
        const std::optional<Save> found = co_await WithinSeconds(social->LoadAutosaveData(), LongestWait);
        // Nothing comes back when the wait was too long, and a null save when there is none. In
        // both cases the cloud save known so far stays.
        if (found && *found) ServicesRegistry::Get<AllSavesController>()->cloudSave = *found;
    };
}

namespace {

// Content may have lost what an entity was made from: it has nothing to live by, and nobody asks for it any more.
void DropOrphans(const GameState& game) {
    for (const auto& dimension : game.Dimensions()) {
        for (Entity* entity : dimension->GetAllEntities()) {
            const int blueprint = entity->BlueprintId();
            // An entity with blueprint 0 was made from none, so it has lost nothing and stays.
            if (blueprint == 0 || !Assets::Get().NameOf(blueprint).empty()) continue;
            LogError(Format("there is no blueprint {0} for {1}", blueprint, entity->ToString()));
            dimension->DestroyEntity(*entity);
        }
    }
}

struct LoadingState : InstantState {
    LoadingState(AllSavesController::Save save, Callback<void()> onLoaded)
        : save(std::move(save)), onLoaded(std::move(onLoaded)) {}
    ProjectErrors CodeOfRaised() const override { return ProjectErrors::SaveDeserializationException; }

    void Enter(IStackStateMachine& machine) override {
        ServicesRegistry::Get<AllSavesController>()->FinishWriting();
        SaveMeta::Data data = save->ReadSaveData();
        // Up to here the running game is untouched, so a save that can't be read costs the player
        // nothing.
        if (data.error) return machine.StateFailed(*this, std::move(data.error));
        ServicesRegistry::Get<ServerTimeController>()->NotBefore(save->SaveDateTime());
        PatchGameState(*data.gameState, save->Version());
        // Comes after the patches, since they may still look for an entity by a blueprint that is
        // gone from the content.
        DropOrphans(*data.gameState);
        GameState::Run(std::move(data.gameState));
        // Called once the new game runs, so a load that failed changes neither the time of choice
        // nor the cloud mark.
        onLoaded();
        machine.StateCompleted(*this);
    }
    AllSavesController::Save save;
    Callback<void()> onLoaded;
};
}  // namespace

StackState AllSavesController::LoadingGameState(Save save) {
    return std::make_shared<LoadingState>(save, [save] {
        auto& all = *ServicesRegistry::Get<AllSavesController>();
        all.chosen = save->Chosen();
        all.isFromCloud = save->IsCloud();
    });
}

}  // namespace dawn
