#pragma once

#include <memory>
#include <optional>

#include "engine/reactive/Property.h"
#include "framework/core/SequenceSSM.h"
#include "framework/saves/SaveMeta.h"

namespace dawn {

// The player's account at the store, which keeps one copy of the game for the player's next device.
class SocialController {
public:
    // Copies are sent to the cloud at most once in that time.
    explicit SocialController(TimeSpan cloudSavesInterval) : cloudSavesInterval(cloudSavesInterval) {}

    // Signing in goes on while the game starts. `TriedToAuth` tells that it has ended, well or not.
    void SignInAndEnableCloudSaves();
    const Property<bool>& TriedToAuth() const { return triedToAuth; }
    const Property<bool>& SignedIn() const { return signedIn; }

    // A copy that is ahead or of a newer version stays, unless it is damaged. While one is written, the latest of those
    // that must not be lost waits.
    void CreateAutosave(std::string data, TimeSpan totalPlaytime, bool ignoreInterval);
    // Gives nothing where there is no copy, or the cloud doesn't answer.
    Task<std::shared_ptr<SaveMeta>> LoadAutosaveData();

private:
    struct Copy {
        std::string data;
        TimeSpan totalPlaytime;
    };
    Task<> WriteAll();
    Task<bool> Write(Copy copy);

    TimeSpan cloudSavesInterval;
    Property<bool> triedToAuth, signedIn;
    bool isSigningIn = false, isWriting = false;
    std::optional<Copy> next;
    DateTime lastCloudSave;
    Lifetime life;
};

// Goes on once signing in has ended, at once without an account.
StackState SocialWaitForAuthFinished();

}  // namespace dawn
