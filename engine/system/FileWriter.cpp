/*
 * Write hands its bytes to a background thread, which takes the newest ones waiting and ends when
 * there are none.
 */
#include "engine/system/FileWriter.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/system/Files.h"

namespace dawn {

FileWriter::~FileWriter() { Finish(); }

void FileWriter::Write(std::string bytes) {
    {
        const std::lock_guard lock(mutex);
        next = std::move(bytes);
        if (isWorking) return;
    }
    // An ended thread must still be joined, since assigning over a joinable one ends the program.
    Finish();
    isWorking = true;
    thread = std::thread([this] { Work(); });
}

void FileWriter::Work() {
    while (true) {
        std::string bytes;
        {
            const std::lock_guard lock(mutex);
            // Changes under the lock that looks for bytes, so Write can't rely on a thread that is
            // about to end.
            isWorking = next.has_value();
            if (!isWorking) return;
            bytes = *std::exchange(next, {});
        }
        const std::string failed = TryReplaceFile(path, bytes);
        if (failed.empty()) SettleFolderOf(path);
        else hasFailed = true;
        const std::lock_guard lock(mutex);
        error = failed;
    }
}

bool FileWriter::Finish() {
    if (thread.joinable()) thread.join();
    const std::string failed = std::exchange(error, {});
    if (!failed.empty()) LogError(failed);
    return failed.empty();
}

}  // namespace dawn
