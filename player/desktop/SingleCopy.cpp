/*
 * Holds a lock on a file in the folder and leaves the owner's process id in it, so that another
 * copy can send that process SIGUSR1. The handler only sets a flag, which TakeCall reads and
 * clears.
 */
#include "player/desktop/SingleCopy.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <filesystem>

namespace dawn {

namespace {
std::atomic<bool> isCalled = false;
}

// The lock goes with the program, however that ends. Where there are no locks, nobody is kept from playing.
SingleCopy::SingleCopy(const std::string& folder) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    file = open((folder + "/running").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    isFirst = file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
    // Clears the id of an earlier owner, so that nobody signals a process that has since got its
    // number.
    if (isFirst && file >= 0) (void)!ftruncate(file, 0);
}

SingleCopy::~SingleCopy() {
    if (file >= 0) close(file);
}

void SingleCopy::ListenForCalls() {
    struct sigaction action{};
    action.sa_handler = [](int) { isCalled = true; };
    action.sa_flags = SA_RESTART;
    // Must come before the id is written: without a handler, SIGUSR1 ends the program.
    sigaction(SIGUSR1, &action, nullptr);
    const std::string id = std::to_string(getpid());
    if (file >= 0) (void)!pwrite(file, id.data(), id.size(), 0);
}

bool SingleCopy::TakeCall() { return isCalled.exchange(false); }

bool SingleCopy::CallTheFirst() const {
    char id[16] = {};
    const ssize_t size = pread(file, id, sizeof id - 1, 0);
    const int first = size > 0 ? std::atoi(id) : 0;
    // An id of 0 would signal the caller's own process group.
    return first > 0 && kill(first, SIGUSR1) == 0;
}

}  // namespace dawn
