/*
 * Plays a script of steps, one to a line, against the running game: taps, drags, typing, opening
 * of screens, gifts, and steps that print or save what is on the screen. TakeTour splits a line
 * into its first word and the rest, acts through Input, UiManager or the painter, and lets the
 * host pass time so that the game can react. A step that it can't make sense of throws and ends
 * the tour, while a widget to tap or drag that isn't there is only reported on stderr.
 */
#include "player/showcase/Tour.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>

#include "engine/base/Errors.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Graphic.h"
#include "engine/host/Host.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "framework/localization/Localization.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UiManager.h"
#include "game/resources/CurrencyProviders.h"
#include "player/paint/ScreenPainter.h"

namespace dawn {

void Touch(Host& host, const std::string& name) {
    const size_t arrow = name.find('>');
    // Empty where nothing of that name is on the screen. Both ends are looked up before the finger
    // goes down, so a drag is done whole or not at all.
    const auto middle = [](std::string_view part) {
        const SceneObject* widget = FindOnScreen(part);
        return widget ? std::optional(Screen::Get().ToPixel(widget->Rect()->WorldRect().Center())) : std::nullopt;
    };
    if (arrow == name.npos) {
        if (!TapOn(name)) std::fprintf(stderr, "there is no %s to tap\n", name.c_str());
        return;
    }
    const auto from = middle(std::string_view(name).substr(0, arrow)),
               to = middle(std::string_view(name).substr(arrow + 1));
    if (!from || !to) {
        std::fprintf(stderr, "there is nothing to drag as in %s\n", name.c_str());
        return;
    }
    Input::Get().PointerDown(*from);
    // 20 moves of 0.02 seconds make a drag of 0.4 seconds, and the last lands exactly on the
    // target, as step / 20 is then 1.
    for (int step = 1; step <= 20; ++step) {
        Input::Get().PointerMove(Lerp(*from, *to, static_cast<float>(step) / 20));
        host.Pass(0.02);
    }
    Input::Get().PointerUp(*to);
}

static void PrintSizes(const SceneObject& widget, int depth) {
    if (!widget.IsActiveSelf() || !widget.Rect()) return;
    const Vector2 size = widget.Rect()->Size();
    std::printf("%*s%s %.0f x %.0f\n", depth * 2, "", widget.Name().c_str(), size.x, size.y);
    for (size_t i = 0; i < widget.ChildCount(); ++i) PrintSizes(widget.Child(i), depth + 1);
}

// Presses the button that says this, even where one would have to scroll to it.
static void Press(const std::string& words) {
    for (const auto& element : UiManager::Get().ActiveElements()) {
        for (Label* label : element->Owner().GetAllHereAndBelow<Label>()) {
            // The words have to match the whole text. A label with no handler on it or above it is
            // passed over, and the first that has one ends the search.
            auto* button = label->Text() == words ? label->Owner().GetAbove<IPointerClickHandler>() : nullptr;
            if (!button) continue;
            PointerEvent click;
            // Goes to the handler directly, not through Input, which is why it works for what is
            // scrolled out of view.
            return button->OnPointerClick(click);
        }
    }
    std::fprintf(stderr, "no button says %s\n", words.c_str());
}

static void PrintTexts(const SceneObject& widget) {
    if (!widget.IsActiveSelf()) return;
    const auto* label = widget.Get<Label>();
    const auto* control = widget.Get<Control>();
    if (control && widget.Rect()) {
        const Vector2 at = Screen::Get().ToPixel(widget.Rect()->WorldRect().Center());
        // y is counted from the top, as in the tap step: 500 from the bottom of 2000 is printed as
        // 1500.
        std::printf("\n  [%s %.0f %.0f%s]", widget.Name().c_str(), at.x, Screen::Get().PixelSize().y - at.y,
                    control->IsInteractable() ? "" : " off");
    }
    if (label && !label->Text().empty()) std::printf(" %s |", label->Text().c_str());
    for (size_t i = 0; i < widget.ChildCount(); ++i) PrintTexts(widget.Child(i));
}

void TakeTour(Host& host, ScreenPainter& painter, const std::string& file) {
    std::ifstream steps(file);
    if (!steps) throw ArgumentError("--tour", "can't read " + file);
    painter.Draw(true);  // what windows have behind them
    // Seconds that pass after steps such as tap or open. The pause step writes a new value here
    // through isNumber, so its branch has nothing left to do.
    double pause = 1;
    std::optional<Vector2> finger;
    for (std::string line; std::getline(steps, line);) {
        std::istringstream words(line);
        std::string step, what;
        words >> step;
        std::getline(words >> std::ws, what);
        // Leaves number alone if the text doesn't start with one, and the step then ends in the
        // error at the bottom.
        const auto isNumber = [&](double& number) { return std::sscanf(what.c_str(), "%lf", &number) == 1; };
        double seconds = 0;
        Vector2 size, place;
        if (step.empty() || step[0] == '#') continue;
        // Comes before the tap by name: two numbers are a place, and anything else is a name for
        // Touch.
        if (step == "tap" && std::sscanf(what.c_str(), "%f %f", &place.x, &place.y) == 2) {
            Input::Get().Tap({place.x, Application::Get().windowSize.Get().y - place.y});
            host.Pass(pause);
        } else if (step == "hold" && std::sscanf(what.c_str(), "%f %f", &place.x, &place.y) == 2) {
            place.y = Application::Get().windowSize.Get().y - place.y;
            // The first hold puts the finger down and skips the moves, as finger is still empty;
            // later ones drag it on in 10 moves of 0.02 seconds until drop lifts it.
            if (!finger) Input::Get().PointerDown(place);
            for (int i = 1; finger && i <= 10; ++i) {
                Input::Get().PointerMove(Lerp(*finger, place, static_cast<float>(i) / 10));
                host.Pass(0.02);
            }
            finger = place;
            host.Pass(pause);
        } else if (step == "drop" && finger) {
            Input::Get().PointerUp(*finger);
            finger.reset();
            host.Pass(pause);
        } else if (step == "tap") {
            Touch(host, what);
            host.Pass(pause);
        } else if (step == "back") {
            Input::Get().KeyDown(Key::Escape);
            host.Pass(pause);
        } else if (const auto screen = ParseEnum<UiElementType>(what); step == "open" && screen) {
            UiManager::Get().ShowUiElement(*screen, {}, {.force = true});
            host.Pass(pause);
            if (!UiManager::Get().IsShowing(*screen)) std::fprintf(stderr, "%s does not open here\n", what.c_str());
        } else if (step == "type") {
            Input::Get().Type(what);
            host.Pass(pause);
        } else if (step == "press") {
            Press(what);
            host.Pass(pause);
        } else if (step == "give") {
            std::istringstream gift(what);
            std::string name;
            // Stays 1 if the line names no amount, since reading at the end of the text leaves it
            // as it is.
            int amount = 1;
            gift >> name >> amount;
            const auto currency = ParseEnum<Currency>(name);
            ICurrencyData* store = currency ? Data(*currency) : nullptr;
            if (!store) throw ArgumentError("--tour", "nobody here keeps such a currency: " + line);
            store->Add(amount);
            host.Pass(0.1);
        } else if (step == "wait" && isNumber(seconds)) {
            host.Pass(seconds);
        } else if (step == "pause" && isNumber(pause)) {
        } else if (step == "size" && std::sscanf(what.c_str(), "%fx%f", &size.x, &size.y) == 2) {
            Application::Get().windowSize = size;
            host.Pass(0.5);
        } else if (step == "until") {
            // Waits for 100 seconds at most, 6000 frames of 1/60, and then goes on either way.
            for (int i = 0; i < 6000 && !FindOnScreen(what); ++i) host.Pass(1.0 / 60);
        } else if (step == "sizes") {
            if (const SceneObject* widget = FindOnScreen(what)) PrintSizes(*widget, 0);
        } else if (step == "read") {
            for (const auto& element : UiManager::Get().ActiveElements()) {
                std::printf("%s:", element->Owner().Name().c_str());
                PrintTexts(element->Owner());
                std::puts("");
            }
        } else if (step == "language") {
            Localization::Get().SetLanguage(what);
            host.Pass(0.5);
        } else if (step == "picture") {
            painter.Draw(true);  // the same
            if (!SavePicture(painter.Draw(true), what)) throw Error("can't write " + what);
        } else {
            throw ArgumentError("--tour", "no such step: " + line);
        }
        // So that what a step printed is out even if a later one throws.
        std::fflush(stdout);
    }
}

}  // namespace dawn
