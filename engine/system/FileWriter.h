#pragma once

#include <atomic>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

namespace dawn {

// Replaces one file again and again, without letting the game wait for the disk. What is overtaken is left out.
class FileWriter {
public:
    explicit FileWriter(std::string path) : path(std::move(path)) {}
    ~FileWriter();

    void Write(std::string bytes);
    // Everything is on the disk when it returns. Or else it gives false, and the reason is in the log.
    bool Finish();
    // Whether anything has failed since the last call.
    bool TakeFailure() { return hasFailed.exchange(false); }

private:
    void Work();

    const std::string path;
    std::thread thread;  // while there is something to write
    std::atomic<bool> hasFailed = false;
    std::mutex mutex;  // for all below
    std::optional<std::string> next;
    bool isWorking = false;
    std::string error;
};

}  // namespace dawn
