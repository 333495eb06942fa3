/*
 * Keeps each saved game as one file in a folder, behind a scripted sign-in. Write puts the three
 * parts of a file together, and Load takes them apart for Open and Read. Until SignIn has
 * succeeded, every request for a saved game is refused.
 */
#include "engine/services/GameServices.h"

#include <algorithm>
#include <cstdlib>

#include "engine/system/Files.h"

namespace dawn {

namespace {

// The file of a saved game: ticks played, the description, then the saved game, each but the last on a line of its own.
std::string PathOf(const std::string& folder, const std::string& name) { return folder + "/" + name; }

// From "120\nForest\nabc" it takes "120" and leaves "Forest\nabc". Without a line break it takes
// everything, and min keeps the cut within the text.
std::string TakeLine(std::string_view& text) {
    std::string line(text.substr(0, text.find('\n')));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    return line;
}

}  // namespace

Task<bool> GameServicesStandIn::SignIn() {
    isSignedIn = co_await signingIn.Ask();
    co_return isSignedIn;
}

FileWriter& GameServicesStandIn::FileOf(const std::string& name) {
    return files.try_emplace(name, PathOf(folder, name)).first->second;
}

CloudCopy GameServicesStandIn::Load(const std::string& name) {
    FileOf(name).Finish();
    std::string file = ReadFile(PathOf(folder, name)).value_or("");
    std::string_view left = file;
    CloudCopy save;
    // A missing file reads as empty text, which gives a time of 0 and no bytes.
    save.playedTime = TimeSpan(std::atoll(TakeLine(left).c_str()));
    save.description = TakeLine(left);
    save.bytes = left;
    return save;
}

Task<std::optional<TimeSpan>> GameServicesStandIn::Open(std::string name) {
    bool isOpened = co_await opening.Ask();
    if (!isSignedIn || !isOpened) co_return std::nullopt;
    co_return Load(name).playedTime;
}

Task<std::optional<std::string>> GameServicesStandIn::Read(std::string name) {
    bool isRead = co_await reading.Ask();
    if (!isSignedIn || !isRead) co_return std::nullopt;
    co_return Load(name).bytes;
}

Task<bool> GameServicesStandIn::Write(std::string name, CloudCopy save) {
    if (!isSignedIn || isWriting) co_return false;
    // Set before the wait, so that a second Write meanwhile is refused.
    isWriting = true;
    bool isWritten = co_await writing.Ask();
    isWriting = false;
    if (!isWritten) co_return false;
    // Load splits at the first two line breaks, so the description must have none, while the bytes
    // may.
    std::string head = std::to_string(save.playedTime.Ticks()) + "\n" + save.description + "\n";
    FileOf(name).Write(head + save.bytes);
    co_return true;
}

Task<bool> GameServicesStandIn::Delete(std::string name) {
    bool isOpened = co_await opening.Ask();
    if (!isSignedIn || !isOpened) co_return false;
    // Otherwise a write still under way could bring the file back.
    FileOf(name).Finish();
    co_return DeleteFile(PathOf(folder, name));
}

}  // namespace dawn
