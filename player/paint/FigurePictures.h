#pragma once

#include <unordered_map>
#include <vector>

#include "engine/models/figures/FigureLook.h"
#include "player/paint/Figures.h"

namespace dawn {

class FigureModel;

// How the figures of a world look to its camera. Each pose of each look is drawn once, and shared by all who hold it.
class FigurePictures {
public:
    struct Seen {
        const FigureModel* figure;
        float scale;  // pixels a metre, where it stands
        const FigurePicture* picture = nullptr;
    };
    // Gives each its picture until the next call, and draws what is missing, in just its size unless it comes nearer.
    // In a moving picture that may take a part of the frame's time: who has to wait keeps the pose that he had.
    void Prepare(std::vector<Seen>& seen, const View& view, bool isSharp, bool comeNearer);
    // Other worlds are shown for a while: only what was seen last is kept.
    void PutAside() { ForgetBefore(frame); }

private:
    // Forgets what was not shown for long, and the oldest of what is too much.
    void Forget();
    void ForgetBefore(int64_t oldest);

    std::unordered_map<uint64_t, FigurePicture> all;
    size_t bytes = 0;  // of them
    struct Shown {
        uint64_t key = 0;
        int64_t since = 0;  // the frame in which it took this pose
    };
    std::unordered_map<const FigureModel*, Shown> shown;
    int64_t frame = 0;
};

// The number of a moment's picture: places in a motion that look alike have the same.
int FrameOf(const Moment& moment);

// A figure on a screen: small pictures show the face, larger ones the bust, tall ones all of him. One who jumps gets
// room for it above the height that was asked for.
class Portrait {
public:
    Portrait(const FigureLook& figure, const Moment& moment, int width, int height);
    // Draws him, on all processors for those who wait.
    Bitmap Draw(bool isAwaited) const;

private:
    FigureBody figure;
    Pose pose;
    int width, height, above = 0;
};

}  // namespace dawn
