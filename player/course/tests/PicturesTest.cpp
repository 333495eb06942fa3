/*
 * Plays the game through a scripted session and checks the painter frame by frame: the picture
 * that ScreenPainter keeps up to date must equal one painted anew. The lambda play drives each
 * stretch: it gives the input, passes a tenth of a second, then draws and compares. It also sums
 * the painted pixels, from which the city stretch shows that a mostly still screen is not painted
 * whole each time.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/host/Host.h"
#include "engine/input/Input.h"
#include "framework/ui/Screens.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UiManager.h"
#include "game/app/App.h"
#include "game/modes/BattlerMode.h"
#include "player/paint/ScreenPainter.h"

namespace dawn {
namespace {

// Minutes of play, in which the player scrolls, zooms, opens screens and fights.
TEST(Pictures, LookTheSameWhetherTheyAreKeptOrDrawnAnew) {
    // Declared before the host, so it is destroyed after it.
    const struct Folder {
        const std::string path = testing::TempDir() + "Pictures";
        ~Folder() { std::filesystem::remove_all(path); }
    } folder;  // goes when all is written
    Host host({.dataFolder = folder.path, .seed = 1});
    Application::Get().windowSize = Vector2{270, 549};
    App::Initialize({.skipTutorials = true});
    ScreenPainter painter;
    int64_t pixels = 0, drawn = 0;
    const auto play = [&](
                          const std::string& what, int frames, const std::function<void(int)>& act = [](int) {}) {
        for (int i = 0; i < frames; ++i) {
            act(i);
            host.Pass(0.1);
            const Bitmap& picture = painter.Draw();
            // A mismatch leaves just this lambda, so the later stretches are still played.
            if (!painter.ShowsTheLastOne()) ASSERT_EQ(picture.pixels, painter.Anew().pixels) << what << " " << i;
            for (const Area& area : painter.Changed()) drawn += area.Width() * area.Height();
            pixels += picture.width * picture.height;
        }
    };
    play("the start", 100);
    // Leaves the 100 frames of the start out of the share measured next.
    drawn = pixels = 0;
    play("the city", 300);
    EXPECT_LT(drawn, pixels / 2) << "most of a city stands still";
    Input& input = Input::Get();
    const Vector2 middle{135, 275};
    play("scrolling", 100, [&](int i) {
        if (i == 0) input.PointerDown(middle);
        const auto at = static_cast<float>(i);
        // Begins at the middle, as both terms are 0 for i = 0, and stays within x 45 to 225 and y
        // 95 to 275, inside the window.
        input.PointerMove(middle + Vector2{Sin(at * 0.3f), Cos(at * 0.2f) - 1} * 90);
        if (i == 90) input.PointerUp(middle);
    });
    play("zooming", 100, [&](int i) {
        // Forty turns one way and forty back add up to 0; the last 20 frames run without input.
        if (i < 80) input.Wheel(i < 40 ? 0.2f : -0.2f);
    });
    for (const char* button : {"questsButton", "scheduleButton", "productionButton", "managementButton", "storeButton",
                               "settingsButton", "profileButton", "tabs[0]", "tabs[1]", "tabs[3]", "tabs[4]"}) {
        TapOn(button);
        play(button, 15);
        UiManager::Get().HideElementsExcept(TransitionMode::OpenOrClose, {Screens::GameView});
        play(button, 10);
    }
    Game::LoadGameMode(*BattlerMode::Get());
    play("before a battle", 50);
    TapOn("autoFillButton");
    play("before a battle", 10);
    TapOn("startButton");
    play("a battle", 150);
    Application::Get().Quit();
}

}  // namespace
}  // namespace dawn
