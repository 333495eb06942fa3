#include "player/paint/Strokes.h"

#include <algorithm>
#include <atomic>
#include <thread>

namespace dawn {

void Share(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> next = 0;
    auto help = [&] {
        for (size_t i; (i = next++) < count;) work(i);
    };
    std::vector<std::thread> helpers(std::min<size_t>(count, std::max(1u, std::thread::hardware_concurrency())));
    if (!helpers.empty()) helpers.pop_back();  // this thread helps too
    for (std::thread& helper : helpers) helper = std::thread(help);
    help();
    for (std::thread& helper : helpers) helper.join();
}

void Strokes::Finish() {
    constexpr int BandHeight = 128;
    Share(static_cast<size_t>((target.height + BandHeight - 1) / BandHeight), [this](size_t i) {
        const int top = static_cast<int>(i) * BandHeight;
        const Area band{0, top, target.width, top + BandHeight};
        Brush brush(target);
        for (const Stroke& stroke : strokes) {
            brush.SetClip(stroke.clip.And(band));
            if (!brush.Clip().IsEmpty()) stroke.draw(brush);
        }
    });
    strokes.clear();
}

}  // namespace dawn
