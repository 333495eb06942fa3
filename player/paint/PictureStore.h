#pragma once

#include <atomic>
#include <chrono>
#include <string>
#include <unordered_set>

#include "player/paint/Pictures.h"
#include "player/paint/Solids.h"

namespace dawn {

// What takes long to draw, kept on the disk for the next start. Another build of the program may draw it differently,
// so it begins anew.
class PictureStore {
public:
    static PictureStore& Get();
    // Keeps pictures in that folder from now on, and none before.
    void Use(const std::string& folder);

    // Gives the picture that was kept, or makes and keeps it. Any thread may ask.
    template <class Make>
    SolidPicture Kept(const PictureKey& key, Make make) {
        SolidPicture picture;
        if (Read(key, picture)) return picture;
        picture = make();
        Write(key, picture);
        return picture;
    }
    // Whether an earlier start has left it.
    bool Has(const PictureKey& key) const;

private:
    std::string FileOf(const PictureKey& key) const { return folder + "/" + std::to_string(key.value); }
    bool Read(const PictureKey& key, SolidPicture& picture) const;
    void Write(const PictureKey& key, const SolidPicture& picture);

    std::string folder;
    std::unordered_set<std::string> there;
    std::atomic<bool> isUsed = false;
    std::chrono::steady_clock::time_point begun;
};

}  // namespace dawn
