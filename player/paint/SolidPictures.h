#pragma once

#include <map>
#include <unordered_map>
#include <vector>

#include "engine/workers/Workers.h"
#include "player/paint/Solids.h"

namespace dawn {

class SolidModel;

// How the solid things of a world look to its camera. They are drawn while the game goes on, a crowd of new ones
// roughly at first. Until then a thing keeps the look that it had, or shows its own in another size.
class SolidPictures {
public:
    struct Seen {
        const SolidModel* model;
        float scale;     // in pixels a metre
        float soon = 0;  // the one in which it will be seen, if somebody knows it
    };
    // Finds a picture for each, and draws what is missing in the size that will soon be needed; while nobody knows it,
    // only new looks. True when nothing is missing there. A sharp picture waits for all.
    bool Prepare(const std::vector<Seen>& seen, const View& view, bool isSharp);
    // Whether each of them has some look.
    bool AreAllShown() const { return awaited.empty(); }
    // Gives an empty one for a thing whose picture isn't there yet.
    const SolidPicture& Of(const SolidModel& model) const;
    // Other worlds are shown for a while: only what was seen last is kept.
    void PutAside();

private:
    struct Size {
        SolidPicture picture;
        int64_t lastUse = 0;
        bool isMadeOfLarger = false;
    };
    struct Look {
        std::map<float, Size> sizes;  // by pixels a metre
        Coming<SolidPicture> coming;
        float comingFor = 0;
        int64_t lastUse = 0;

        bool IsSharpIn(float scale) const;
        // The one that fits best, if there is any.
        std::map<float, Size>::iterator Near(float scale);
    };
    struct Missing;

    // Forgets what was last used before that frame, except the latest of it, which may have so many bytes.
    void Forget(int64_t since, size_t most);
    // Drops what nobody has waited for since then.
    void ForgetComing(int64_t since);
    void MakeSmaller(std::vector<std::pair<Look*, float>> looks);

    std::unordered_map<uint64_t, Look> all;
    std::unordered_map<const SolidModel*, Size*> shown;
    std::unordered_map<const SolidModel*, uint64_t> awaited;  // the first looks of those that show nothing yet
    Vector3 lastForward;
    int64_t frame = 0;
};

}  // namespace dawn
