/*
 * Signs the player in and keeps one copy of the game in a cloud snapshot. `CreateAutosave` decides
 * whether a copy is worth sending and puts it into `next`, `WriteAll` takes copies from there one
 * after another, and `Write` compares each with the stored one before replacing it. `isWriting`
 * keeps a second writer from starting, and the tasks started here are bound to `life`.
 */
#include "framework/saves/SocialController.h"

#include "engine/base/Log.h"
#include "engine/services/GameServices.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/ServerTimeController.h"

namespace dawn {

namespace {
constexpr const char* SnapshotName = "PGSAutosave";
}

void SocialController::SignInAndEnableCloudSaves() {
    if (isSigningIn || signedIn) return;
    isSigningIn = true;
    Start(life, [this](CancellationToken) -> Task<> {
        // The game does not wait for ever, but takes the account when it comes.
        const Task<bool> signingIn = Outside::Get().gameServices.SignIn();
        (void)co_await WithinSeconds(signingIn, LongestWait);
        // After the longest wait those who wait for `TriedToAuth` go on, while the signing in is
        // still awaited below and may turn `signedIn` true later.
        if (!signingIn.IsDone()) triedToAuth = true;
        const bool isIn = co_await signingIn;
        isSigningIn = false;
        // Set before `triedToAuth`, so that whoever wakes on that one already finds the result.
        signedIn = isIn;
        triedToAuth = true;
    });
}

void SocialController::CreateAutosave(std::string data, TimeSpan totalPlaytime, bool ignoreInterval) {
    LimitPast(lastCloudSave);
    // With an interval of five minutes and a last copy at 10:00, one at 10:03 is dropped unless
    // `ignoreInterval` is set. During a write an ordinary copy is taken only if another already
    // waits, which it then replaces with newer data.
    const bool isTime = !isWriting && ServerTimeController::Now() - lastCloudSave >= cloudSavesInterval;
    if (!signedIn || !(ignoreInterval || isTime || next)) return;
    next = Copy{std::move(data), totalPlaytime};
    if (!isWriting) Start(life, [this](CancellationToken) { return WriteAll(); });
}

Task<> SocialController::WriteAll() {
    isWriting = true;
    while (next) {
        // `next` is emptied before the write, so a copy that arrives meanwhile is seen by the loop
        // and sent afterwards.
        const Copy copy = *std::exchange(next, {});
        const DateTime now = ServerTimeController::Now();
        try {
            // The interval counts from the start of the write. If the copy was refused or an
            // exception came, the old time stays and the next autosave need not wait.
            if (co_await Write(copy)) lastCloudSave = now;
        } catch (...) {
            LogCurrentException("the copy in the cloud");
        }
    }
    isWriting = false;
}

Task<bool> SocialController::Write(Copy copy) {
    IGameServices& services = Outside::Get().gameServices;
    if (!co_await services.Open(SnapshotName)) co_return false;
    const std::optional<std::string> stored = co_await services.Read(SnapshotName);
    if (!stored) co_return false;
    const auto there = SaveMeta::FromCloud(*stored), here = SaveMeta::FromCloud(copy.data);
    if (there && there->IsAsWritten() && (!there->IsCompatible() || there->IsAheadOf(*here))) co_return false;
    // An empty snapshot counts as no copy yet, not as damage. Damaged bytes are put into a local
    // file before they are overwritten.
    const bool isDamaged = !stored->empty() && !(there && there->IsAsWritten());
    if (isDamaged) (void)ReplaceFile(Device::Get().dataFolder + "/Saves/cloud.unreadable", *stored);
    (void)co_await services.Write(SnapshotName, {copy.data, copy.totalPlaytime, ToText(ServerTimeController::Now())});
    co_return true;
}

Task<std::shared_ptr<SaveMeta>> SocialController::LoadAutosaveData() {
    if (!signedIn) co_return nullptr;
    IGameServices& services = Outside::Get().gameServices;
    if (!co_await services.Open(SnapshotName)) co_return nullptr;
    std::optional<std::string> bytes = co_await services.Read(SnapshotName);
    if (!bytes || bytes->empty()) co_return nullptr;
    co_return SaveMeta::FromCloud(std::move(*bytes));
}

StackState SocialWaitForAuthFinished() {
    return []() -> Task<> {
        auto* social = ServicesRegistry::Get<SocialController>();
        // The value is tested first, since waiting for a change would not end if signing in was
        // already over.
        if (social && !social->TriedToAuth()) co_await FirstOf(social->TriedToAuth().Changes());
    };
}

}  // namespace dawn
