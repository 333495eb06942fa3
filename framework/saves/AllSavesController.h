#pragma once

#include <set>
#include <vector>

#include "engine/system/FileWriter.h"
#include "framework/core/SequenceSSM.h"
#include "framework/saves/SaveMeta.h"

namespace dawn {

// The game is about to be saved. The last moment to bring a status up to date: all is written inside the call.
struct BeforeSaveMessage {
    DateTime currentTime;
};

// The saved games: one that is written again and again, a backup of the last one that could be loaded, any number that
// the player made, and the copy in the cloud. A registered service.
class AllSavesController {
public:
    AllSavesController();

    // Looks for saves anew. Those that have failed get another chance, too.
    void RefreshSaves();
    // Lets the player begin anew: his saves are kept under other names, and don't replace the new game.
    void PutAside();

    using Save = std::shared_ptr<SaveMeta>;
    // The saves in files that can be read, the newest first.
    const std::vector<Save>& Saves() const { return saves; }
    Save GetSave(const std::string& path) const;
    Save AutoSave() const { return Named(AutoSaveName); }
    Save BackupSave() const { return Named(BackupSaveName); }
    std::vector<Save> ManualSaves() const;
    const Save& CloudSave() const { return cloudSave; }

    // The one to continue from: that which the player chose last and played longest, whatever it is called and wherever
    // it is. None when all have failed, or there are none: then a new game begins.
    Save PreferredAutoSave() const;
    // A time for SaveMeta::Choose: later than all choices so far, whatever became of the clock.
    DateTime TimeOfChoice() const;
    // Whether the player's game went on elsewhere.
    bool IsCloudAhead() const;

    // Save the running game. What goes wrong is logged, and the old file stays. False when nothing was written.
    bool CreateAutoSave(bool toCloudAtOnce);
    bool CreateManualSave();
    // The next autosave is written to the backup too: the game is known to come up.
    void BackUpTheNext() { isBackupDue = true; }
    // The game goes on while the autosave is written. This waits for it: the program may end now. False when it failed.
    bool FinishWriting();
    // Whether an autosave since the last call did not reach the disk.
    bool TakeFailure() { return autoSaveFile.TakeFailure(); }
    // Says that a save could not be loaded. It is not tried again, and put aside before another one takes its place.
    void MarkUnreadable(const Save& save);

    // A step of a sequence that asks the cloud.
    static StackState ResolveCloudSave();

    // A step of a sequence that loads a save in place of the running game.
    static StackState LoadingGameState(Save save);

private:
    static constexpr const char *AutoSaveName = "autosave", *BackupSaveName = "backup";

    Save Named(std::string_view fileName) const;
    void SetAside(const std::string& path, const char* reason);
    void KeepOutdone(const Save& save);
    SaveMeta DescribeRunningGame() const;
    bool SaveRunningGame(const std::string& fileName, bool toCloudAtOnce);

    std::vector<Save> saves;
    Save cloudSave;
    std::set<std::string> unreadable;
    DateTime chosen;  // when the running game was
    FileWriter autoSaveFile, backupFile;
    bool isBackupDue = false;
    bool isFromCloud = false;  // the running game, until it has taken the autosave's place
};

}  // namespace dawn
