#pragma once

#include <filesystem>

#include "engine/base/Errors.h"
#include "engine/host/Host.h"
#include "framework/ui/Screens.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UiManager.h"
#include "game/city/CityScreenIds.h"

// Games to measure, each in a folder of its own.
namespace dawn {

struct Folder {
    Folder() {
        if (!mkdtemp(path.data())) throw Error("There is no room for temporary files in " + path);
    }
    ~Folder() { std::filesystem::remove_all(path); }
    std::string path = std::filesystem::temp_directory_path() / "bench-XXXXXX";
    void SetTime(Host&) const {}
};

// The game that the automated player had after 90 days, in the last city.
struct ThirdMonthFolder : Folder {
    ThirdMonthFolder() {
        std::filesystem::create_directories(path + "/Saves");
        std::filesystem::copy("benchmarks/ThirdMonth.sve", path + "/Saves/autosave.sve");
    }
    void SetTime(Host& host) const {
        host.device.utcTime = [] { return DateTime(2027, 3, 25) + TimeSpan::FromSeconds(RealTime::Now()); };
    }
};

// Closes all that lies over the city. Whoever was away is welcomed first, and one window may lead to another: `play`
// lets some time pass.
inline void GoToTheCity(auto play) {
    UiManager& ui = UiManager::Get();
    for (int i = 0; i < 10; ++i) {
        if (ui.IsShowing(Screens::WelcomeBack)) TapOn("continueButton");
        else ui.HideElementsExcept(TransitionMode::OpenOrClose, {Screens::GameView});
        play();
        if (ui.ActiveElements().size() == 1 && ui.IsShowing(Screens::GameView)) return;
    }
}

}  // namespace dawn
