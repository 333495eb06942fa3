#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "engine/binding/Binding.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "engine/models/SolidModel.h"
#include "framework/core/MessageService.h"
#include "framework/input/InputController.h"
#include "framework/localization/Localization.h"
#include "framework/ui/RegisterUi.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UiManager.h"

namespace dawn {

// Fails the test for each error in the log that it didn't Take().
class ErrorWatch {
public:
    ErrorWatch() {
        before = SetLogReader([this](LogLevel level, const std::string& text) {
            if (level == LogLevel::Error) errors += text + "\n";
        });
    }
    ~ErrorWatch() {
        SetLogReader(std::move(before));
        EXPECT_EQ(errors, "");
    }
    std::string Take() { return std::exchange(errors, ""); }

private:
    LogReader before;
    std::string errors;
};

// For tests that play as a player does: open a screen, read it, tap what it shows.
//
//     Open(Screens::Settings);
//     Tap("musicToggle");
//     EXPECT_EQ(Text("versionText"), "v0.30.0");
class PlayingTest : public testing::Test {
protected:
    explicit PlayingTest(Host::Options options) : host(std::move(options)) {}

    // A folder for saves and settings. Test programs run side by side, also the same one twice, so each has its own.
    static std::string FreshFolder() {
        static const struct Folder {
            const std::string path = testing::TempDir() + "playing-" + std::to_string(getpid());
            ~Folder() { std::filesystem::remove_all(path); }
        } own;
        std::filesystem::remove_all(own.path);
        return own.path;
    }

    void Pass(double seconds = 0.5) { host.Pass(seconds); }
    UIElementBase* Open(UiElementType type, Value context = {}, UiCommand command = {}) {
        ui.ShowUiElement(type, std::move(context), std::move(command));
        Pass();
        return ui.GetActiveUiElement(type);
    }

    SceneObject* Find(std::string_view name) { return FindOnScreen(name); }
    void Tap(std::string_view name) {
        ASSERT_TRUE(TapOn(name)) << name << " is not to be seen";
        Pass();
    }
    // As a hand does it, which has not seen yet what its first click brings.
    void DoubleClick(std::string_view name) {
        SceneObject* thing = Find(name);
        ASSERT_TRUE(thing) << name << " is not to be seen";
        const Vector2 pixel = Screen::Get().ToPixel(thing->MakeRect().WorldRect().Center());
        for (int click = 0; click < 2; ++click) {
            Input::Get().PointerDown(pixel, 0, Frame::Get().UnscaledTime());
            Pass(0.05);
            Input::Get().PointerUp(pixel, 0, Frame::Get().UnscaledTime());
            Pass(0.1);
        }
        Pass();
    }
    std::string Text(std::string_view name) {
        SceneObject* object = Find(name);
        auto* label = object ? object->GetHereOrBelow<Label>() : nullptr;
        return label ? label->Text() : "(none)";
    }
    // Whether that can be read anywhere on the screen.
    static bool CanRead(std::string_view part) {
        return std::ranges::any_of(Screen::Get().Texts(),
                                   [part](const std::string& text) { return text.find(part) != text.npos; });
    }

    ErrorWatch log;
    Host host;
    UiManager& ui = UiManager::Get();
};

// The same with nothing but screens: a test registers those that it opens.
class ScreenTest : public PlayingTest {
protected:
    ScreenTest() : PlayingTest({.dataFolder = FreshFolder(), .contentFolder = ""}) {
        Types::Get().Clear();
        RegisterGraphics(Types::Get());
        RegisterModels(Types::Get());  // of which signs are made
        RegisterCanvas(Types::Get());
        RegisterBinding(Types::Get());
        RegisterLocalization(Types::Get());
        RegisterWholeUi(Types::Get());
        Assets::Get().SetStandIn<Sprite>(Sprite::Named);
        Assets::Get().AddFolder("content/looks");
        Assets::Get().AddFolder("content/layouts");
        Localization::Get().Initialize("content/texts");
        ServicesRegistry::Register(life, messages);
        input.Initialize();
        ServicesRegistry::Register(life, input);
        ui.Initialize();
    }
    ~ScreenTest() override { Types::Get().Clear(); }

    Lifetime life;
    MessageService messages;
    InputController& input = SceneObject::Create("Input").Add<InputController>();
};

}  // namespace dawn
