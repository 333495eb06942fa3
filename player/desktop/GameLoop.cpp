/*
 * Runs one frame after another: window events and calls from another copy first, then the game,
 * its picture and a rest until the next frame is due. An unseen window slows the game and gets no
 * picture.
 */
#include "player/desktop/GameLoop.h"

#include "engine/frame/Seen.h"
#include "player/desktop/SingleCopy.h"

namespace dawn {

void GameLoop::Step() {
    window.ReportEvents();
    if (SingleCopy::TakeCall()) window.ComeToTheFront();
    const Clock::time_point now = Clock::now();
    // The first step counts from the loop's construction, later ones from the step before.
    const double spent = std::chrono::duration<double>(now - std::exchange(last, now)).count();
    const bool isSeen = window.IsSeen();
    SetSeen(isSeen);
    host.Pass(spent, spent);
    constexpr int UsualRate = 60, RateUnseen = 6;  // enough for the city to go on living
    const bool waits = isLoading();
    const int wanted = Application::Get().targetFrameRate, rate = !isSeen      ? RateUnseen
                                                                  : wanted > 0 ? wanted
                                                                               : UsualRate;
    const std::chrono::microseconds frameTime(1'000'000 / rate);
    if ((!waits || now >= nextPicture) && isSeen) {
        const Bitmap& picture = painter.DrawInTime(now);
        window.Show(picture, painter.Changed());
        nextPicture = now + frameTime;
    }
    // While loading, steps follow after a millisecond, but nextPicture still spaces the pictures:
    // at 60 a second, 16666 microseconds apart.
    host.Rest(now + (waits ? std::chrono::milliseconds(1) : frameTime));
}

void GameLoop::Play(std::optional<double> seconds) {
    const Clock::time_point start = Clock::now();
    const auto isOver = [&] {
        return seconds && std::chrono::duration<double>(Clock::now() - start).count() >= *seconds;
    };
    while (!window.IsClosed() && !isOver()) Step();
}

}  // namespace dawn
