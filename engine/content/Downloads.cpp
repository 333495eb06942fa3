/*
 * Keeps count of the bytes received for each label and reports them through a load. Start opens or
 * shares the load, Receive moves it on and ends it, and Break fails it. The count outlives a load,
 * so the next Start asks only for the rest.
 */
#include "engine/content/Downloads.h"

#include <algorithm>

#include "engine/frame/Frame.h"

namespace dawn {

Downloads& Downloads::Get() { return Frame::Get().Own<Downloads>(); }

LoadHandle Downloads::SizeOf(const std::string& label) {
    return Loads::Get().Start("size of " + label, [this, label] {
        // A label never set gets an empty group here, with 0 bytes to fetch.
        const Group& group = groups[label];
        return Value(group.size - group.received);
    });
}

LoadHandle Downloads::Start(const std::string& label) {
    Group& group = groups[label];
    group.usedAt = RealTime::Now();
    if (group.received == group.size) return Loads::Get().Start("download of " + label, [] { return Value(); });
    if (group.running && group.running->IsWanted()) {
        group.running->Handle().Hold();
    } else {
        group.running.emplace("download of " + label);
        // With 2000 of 5000 bytes there already, the new load runs from 0 to 3000.
        group.running->SetBytes(0, group.size - group.received);
    }
    return group.running->Handle();
}

void Downloads::DeleteUnused(double seconds) {
    for (auto& [label, group] : groups) {
        if (!group.running && RealTime::Now() - group.usedAt > seconds) group.received = 0;
    }
}

void Downloads::SetMissing(const std::string& label, int64_t bytes) { groups[label] = {.size = bytes}; }

void Downloads::Receive(const std::string& label, int64_t bytes) {
    Group& group = groups[label];
    if (!group.running || !group.running->IsWanted()) return;
    // A copy, because the group lets go of its own before Succeed; by then the group already
    // counts as complete.
    LoadSource download = *group.running;
    // Bytes beyond the size are cut off, so received can reach size but not pass it.
    bytes = std::min(bytes, group.size - group.received);
    group.received += bytes;
    download.SetBytes(download.Handle().BytesLoaded() + bytes, download.Handle().BytesTotal());
    if (group.received < group.size) return;
    group.running.reset();
    group.usedAt = RealTime::Now();
    download.Succeed();
}

void Downloads::Break(const std::string& label) {
    // Emptied before Fail, so the group is already free for a new Start.
    std::optional<LoadSource> download = std::exchange(groups[label].running, std::nullopt);
    if (download) download->Fail("the download of " + label + " broke off");
}

}  // namespace dawn
