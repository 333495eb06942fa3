/*
 * Sends made-up key and text events through SDL's queue into Window::ReportEvents and looks at
 * what an input field holds afterwards. It shows that shortcuts follow the letter or the key's
 * place, and that their letters aren't typed.
 */
#include "player/desktop/Window.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/scene/World.h"
#include "engine/system/Device.h"

namespace dawn {

TEST(WindowTest, ShortcutsWorkOnEachKeyboardAndLeaveNoLetters) {
    // Has to be set before the window initialises video; no display is needed then.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    const Device device(testing::TempDir());
    Frame frame;
    World world;
    InputField& name = Widgets::Input("name", Canvas::Create("canvas").Owner());
    Window window("", Vector2{500, 500});
    struct Case {
        const char* what;
        SDL_Keycode letter;
        SDL_Scancode place;
        int held;
        const char* typed;
        const char* text;  // after an exclamation mark, too
    };
    // Where the shortcut selects everything, the exclamation mark replaces the word and stands
    // alone. Otherwise it is added at the end.
    for (const Case& c : std::initializer_list<Case>{
             {"Ctrl+A", SDLK_a, SDL_SCANCODE_A, KMOD_LCTRL, "", "!"},
             {"the same key with Russian letters", 0x444, SDL_SCANCODE_A, KMOD_LCTRL, "ф", "!"},
             {"the same letter on another key", SDLK_a, SDL_SCANCODE_Q, KMOD_LCTRL, "", "!"},
             {"another letter on that key", SDLK_q, SDL_SCANCODE_A, KMOD_LCTRL, "", "вода!"},
             {"Ctrl and Alt, which write", SDLK_a, SDL_SCANCODE_A, KMOD_LCTRL | KMOD_RALT, "ą", "водаą!"},
             {"AltGr", SDLK_a, SDL_SCANCODE_A, KMOD_RALT, "ą", "водаą!"},
             {"a letter", 0x444, SDL_SCANCODE_A, KMOD_NONE, "ф", "водаф!"},
         }) {
        name.SetText("вода");
        name.Focus();
        SDL_Event key{.type = SDL_KEYDOWN}, text{.type = SDL_TEXTINPUT}, letGo{.type = SDL_KEYUP};
        key.key.keysym = {.scancode = c.place, .sym = c.letter, .mod = static_cast<Uint16>(c.held), .unused = 0};
        SDL_PushEvent(&key);
        SDL_strlcpy(text.text.text, c.typed, sizeof(text.text.text));
        // Some systems send the letter even with Ctrl held; those cases must lose it.
        if (*c.typed) SDL_PushEvent(&text);
        // Its modifiers are zero, which clears the held keys. Without it, the exclamation mark
        // would be dropped as part of the shortcut.
        SDL_PushEvent(&letGo);
        SDL_strlcpy(text.text.text, "!", sizeof(text.text.text));
        SDL_PushEvent(&text);
        window.ReportEvents();
        frame.Run(0.02);
        EXPECT_EQ(name.Text(), c.text) << c.what;
    }
}

}  // namespace dawn
