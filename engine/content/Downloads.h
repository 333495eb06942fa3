#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "engine/content/Loads.h"

namespace dawn {

// Content that is fetched before it can be used, in groups named by a label. All content lies beside the program, so
// nothing is ever missing, unless a test takes it away and plays the network:
//
//     downloads.SetMissing("Audio", 5000);      // bytes
//     LoadHandle load = downloads.Start("Audio");
//     downloads.Receive("Audio", 2000);         // and then it stalls, until more is received
//
// Loads::Script takes the names "size of Audio" and "download of Audio".
class Downloads {
public:
    static Downloads& Get();  // of the running game

    // The load's result is an int64_t: the bytes that are still to be fetched.
    LoadHandle SizeOf(const std::string& label);
    // Releasing the load before its end breaks it off; what came so far stays.
    LoadHandle Start(const std::string& label);
    // Deletes what nobody has fetched or asked for in the last `seconds`: it must be fetched anew.
    void DeleteUnused(double seconds);

    void SetMissing(const std::string& label, int64_t bytes);
    void Receive(const std::string& label, int64_t bytes);
    void Break(const std::string& label);

private:
    struct Group {
        int64_t size = 0, received = 0;
        double usedAt = 0;
        std::optional<LoadSource> running;
    };
    std::map<std::string, Group> groups;
};

}  // namespace dawn
