/*
 * Gives tests a whole program on a simulated host, with a folder of saves in the temp directory
 * named by process id, so that processes running at once do not share it. Start builds the host,
 * subscribes to the loading progress, then initializes the app and lets ten seconds pass. Starting
 * again within one test keeps the folder, so the saves are still there.
 */
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/host/Host.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/session/IGameCycle.h"
#include "framework/session/IGameInstance.h"
#include "game/app/App.h"
#include "game/loading/LoadingScreen.h"

namespace dawn {

// A program that starts, is left and comes back, over one folder of saves.
struct AppTest : testing::Test {
    AppTest() { std::filesystem::remove_all(folder); }  // what a killed run has left
    ~AppTest() {
        host.reset();
        std::filesystem::remove_all(folder);
    }
    void Prepare() {
        // Assigning alone would build the new host while the old one still lives. The values in
        // bar are kept from one start to the next.
        host.reset();
        host = std::make_unique<Host>(Host::Options{.dataFolder = folder, .seed = 1});
        LoadingScreen::Get().Progress().Subscribe(Lifetime::Forever(), [this](float value) { bar.push_back(value); });
    }
    void Start() {
        Prepare();
        App::Initialize();
        host->Pass(10);
    }
    void LeaveFor(double seconds) {
        Application::Get().SetFocus(false);
        host->Sleep(seconds);
        Application::Get().SetFocus(true);
        host->Pass(5);
    }
    static IGameCycle& Cycle() { return *ServicesRegistry::Get<IGameCycle>(); }
    static IGameInstance& Instance() { return *ServicesRegistry::Get<IGameInstance>(); }
    std::string Saves() const { return folder + "/Saves/"; }

    std::string folder = std::filesystem::temp_directory_path() / ("app" + std::to_string(getpid()));
    std::vector<float> bar;
    std::unique_ptr<Host> host;
};

}  // namespace dawn
