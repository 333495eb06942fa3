#pragma once

#include <map>
#include <set>

#include "engine/content/Assets.h"
#include "engine/graphics/KeyedTexts.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "framework/localization/LocalizableText.h"
#include "game/app/tests/CityTest.h"
#include "game/developer/LaunchPresets.h"
#include "game/modes/Game.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/ModuleProperty.h"

namespace dawn {

// ---- what a player can reach ----

// Lists the screens that can be tapped. One that lets nothing below it be tapped comes first.
inline std::vector<Handle<UIElementBase>> Reachable() {
    auto open = UiManager::Get().ActiveElements();
    const auto isLocking = [](const auto& element) { return element->Info() && !element->Info()->allowOther; };
    const auto locking = std::find_if(open.rbegin(), open.rend(), isLocking);
    if (locking != open.rend()) open.erase(open.begin(), locking.base() - 1);
    return open;
}

inline Vector2 MiddleOf(const SceneObject& widget) {
    return Screen::Get().ToPixel(widget.Rect()->WorldRect().Center());
}

// Whether a tap on the widget's middle reaches it, as nothing lies over it.
inline bool CanBeHit(const SceneObject& widget) {
    const SceneObject* hit = Screen::Get().Find(MiddleOf(widget));
    return hit && hit->IsBelow(widget);
}

inline void ScrollTo(SceneObject& widget) {
    if (auto* view = widget.GetAbove<ScrollView>()) view->Reveal(widget);
}

inline SceneObject* WayOutOf(const UIElementBase& element) {
    for (const char* name : {"close", "closeButton"}) {
        SceneObject* found = FindOnScreen(name);
        if (found && found->IsBelow(element.Owner())) return found;
    }
    return nullptr;
}

// Finds what can be tapped in the world, behind the screens.
inline std::vector<Behaviour*> ThingsToTouch() {
    std::vector<Behaviour*> things;
    for (const auto& scene : World::Get().Scenes()) {
        for (const auto& root : scene->Roots()) {
            for (auto* handler : root->GetAllHereAndBelow<IPointerClickHandler>()) {
                auto& behaviour = dynamic_cast<Behaviour&>(*handler);
                if (!behaviour.Owner().Rect() && behaviour.IsActiveAndEnabled()) things.push_back(&behaviour);
            }
        }
    }
    return things;
}

inline bool IsHome() { return ICenter::Current() && !ICenter::Current()->EventId(); }

// ---- the walk ----

struct Stage {
    const char* name;
    int city;
    const char* preset;  // which heroes and battles the player has
    float levels;        // the share of their highest levels that modules have
    const char* language;
};
inline void PrintTo(const Stage& stage, std::ostream* out) { *out << stage.name; }

// A curious player taps all that can be tapped, once, and reads all that is said on the way. He has no other means than
// a player has: what doesn't close, and a place from which nothing leads home, is a mistake.
class WalkTest : public CityTest, public testing::WithParamInterface<Stage> {
protected:
    void SetUp() override {
        SetLogReader([this](LogLevel level, const std::string& text) {
            if (level == LogLevel::Error || text.starts_with("nothing opens")) Report(text);
        });
    }
    void TearDown() override { SetLogReader(nullptr); }

    void Begin(const Stage& stage) {
        Speak();
        if (const auto* preset = Assets::Get().Find<PresetConfig>(stage.preset)) preset->Apply();
        Pass(10);
        for (ModuleController* module : ICenter::Current()->Modules()) {
            const int level = static_cast<int>(stage.levels * static_cast<float>(module->MaxLevel()));
            if (module->Level() < level) module->SetLevel(level);
        }
        Give(Currency::Gems, 5000);
        Pass(30);
    }

    void Walk() {
        constexpr int Most = 2500;
        for (int step = 0; step < Most; ++step) {
            RememberTheWay();
            Look();
            if (TapSomethingNew() || CloseTheTopmost() || TouchSomethingNew()) host.Pass(1, frame);
            else if (GoBackToTheUnfinished()) continue;
            else if (IsHome()) return;
            else GoHome();
        }
        Report("there is no end to what can be tapped");
    }

    void Report(const std::string& text) {
        if (mistakes.insert(text).second)
            std::printf("%s, after %s: %s\n", GetParam().name, last.c_str(), text.c_str());
    }

    template <class T>
    static std::string NameOf(const T& element) {
        return Types::NameFor(typeid(element));
    }

    // Looks at what is on the screen, before each step.
    virtual void Look() { Read(); }

    // The screen has gone before the player was done with it: he takes all the doors to it again.
    void FindBackTo(std::string screen) {
        place.clear();  // that was no way home
        for (std::set<std::string> passed; passed.insert(screen).second;) {
            const std::string door = doors.try_emplace(screen, last).first->second;
            tried.erase(door);
            screen = door.substr(0, door.find(" > "));
            if (!doors.contains(screen)) return;
        }
    }

    std::set<std::string> mistakes;
    double frame = 1.0 / 60;

private:
    // Finds something new to tap. Alike things in a list count as one, and what closes the screen comes last.
    std::string NewOneIn(const UIElementBase& element, Vector2& pixel) {
        for (Control* control : element.Owner().GetAllHereAndBelow<Control>()) {
            const auto* panel = control->Owner().GetHereOrAbove<UIElementBase>();
            const std::string own = control->Owner().Name();
            const std::string name = NameOf(element) + " > " + (panel == &element ? "" : NameOf(*panel) + " > ") + own;
            if (own.starts_with("close") || !control->IsActiveAndEnabled() || !control->IsInteractable() ||
                tried.contains(name))
                continue;
            ScrollTo(control->Owner());
            if (!CanBeHit(control->Owner())) continue;
            pixel = MiddleOf(control->Owner());
            if (!IsHeard(*control)) Report("nobody hears " + name);
            return name;
        }
        return "";
    }

    static bool IsHeard(const Control& control) {
        const auto* button = dynamic_cast<const Button*>(&control);
        if (!button || control.Owner().GetAll<IPointerClickHandler>().size() > 1 ||
            control.Owner().GetAll<IPointerDownHandler>().size() > 1)
            return true;
        return dynamic_cast<const detail::SubjectSource&>(*button->Clicks().Untyped()).HasSubscribers();
    }

    bool TapSomethingNew() {
        for (const auto& element : Reachable()) {
            Vector2 pixel;
            const std::string name = NewOneIn(*element, pixel);
            if (name.empty()) {
                openedBy.erase(NameOf(*element));
                continue;
            }
            openedBy.try_emplace(NameOf(*element), last);
            doors.try_emplace(NameOf(*element), last);
            tried.insert(last = name);
            Input::Get().Tap(pixel);
            return true;
        }
        return false;
    }

    // Where a screen went before all there was tried, the player opens it again.
    bool GoBackToTheUnfinished() {
        bool hasMore = false;
        for (const auto& [screen, opener] : std::exchange(openedBy, {})) {
            if (++visits[screen] < 8) hasMore |= tried.erase(opener) > 0;
        }
        return hasMore;
    }

    // Closes the screen by its × the first time. Then the player opens it again, and uses the back key.
    bool CloseTheTopmost() {
        if (!ui.IsLocked()) return false;
        const Handle<UIElementBase> top = Reachable().front();
        const std::string name = NameOf(*top);
        const bool isFirst = closings[name]++ == 0;
        if (isFirst) tried.erase(doors[name]);
        for (int times = 0; times < 60; ++times) {  // five chests show forty things first
            const SceneObject* cross = isFirst ? WayOutOf(*top) : nullptr;
            last = (cross ? "tapping the × of " : "going back from ") + name;
            if (cross) Input::Get().Tap(MiddleOf(*cross));
            else Input::Get().KeyDown(Key::Escape);
            Pass(1);
            // Another screen may ask whether he means it.
            if (!top || !top->IsShowing() || !ui.IsLocked() || Reachable().front() != top) return true;
            if (top->Info()->ClosesOnBack()) continue;
            // Some button on the screen has to close it.
            if (closings[name] < 10) {
                std::erase_if(tried, [&](const std::string& tap) { return tap.starts_with(name + " > "); });
                return true;
            }
            break;
        }
        Report("nothing leads out of " + name);
        top->Hide();
        return true;
    }

    // Taps something in the city that was not tapped before.
    bool TouchSomethingNew() {
        for (Behaviour* thing : ThingsToTouch()) {
            const std::string name = NameOf(*thing) + " of " + thing->Owner().Name();
            if (!tried.insert(name).second) continue;
            last = name;
            PointerEvent click;
            dynamic_cast<IPointerClickHandler&>(*thing).OnPointerClick(click);
            return true;
        }
        return false;
    }

    static std::string Place() { return Game::Mode() ? NameOf(*Game::Mode()) : ""; }
    void RememberTheWay() {
        const std::string before = std::exchange(place, Place());
        if (IsHome() && before != place) waysHome.try_emplace(before, last);
    }

    // Leaves the place the way that worked before, or else by the back key.
    void GoHome() {
        const auto known = waysHome.find(place);
        if (known != waysHome.end() && tried.erase(known->second)) return;
        last = "going home";
        for (int times = 0; times < 3 && Place() == place; ++times) {  // a battle may just be over
            Input::Get().KeyDown(Key::Escape);
            Pass(1);
            if (Find("confirmButton")) Tap("confirmButton");
            Pass(5);
        }
        if (Place() != place) return;  // a battle in an event leads back there
        Report("nothing leads home from " + place);
        Game::LoadGameMode(*VirodaMode::Get());
        Pass(10);
    }

    // Names of fields stand in for captions that have no text.
    void Speak() {
        if (Localization::Get().Language().Get() == GetParam().language && std::exchange(isSpeaking, true)) return;
        Localization::Get().SetLanguage(GetParam().language);
        KeyedTexts::Get().Use([this](const std::string& written) {
            LocalizableText text;
            if (!TextForm<LocalizableText>::Read(written, text)) return written;
            if (!Localization::Get().Knows(written.substr(0, written.find('}') + 1)))
                Report("there is no text for " + written);
            return text.Localize();
        });
        Pass(0.2f);  // what is put together by code is said anew
    }

    // Whether the label shows what players write themselves, or choose in their own language.
    static bool IsFree(const Label& label) {
        const std::string& name = label.Owner().Name();
        const bool isByPlayers =
            name.find("ame") != name.npos || name.find("escription") != name.npos || name == "clanLeader";
        return isByPlayers || label.Owner().GetAbove<InputField>() || label.Owner().GetAbove<Dropdown>();
    }

    void Read() {
        Speak();
        const std::vector<std::string> visible = Screen::Get().Texts();
        for (const auto& element : ui.ActiveElements()) {
            for (const Label* label : element->Owner().GetAllHereAndBelow<Label>()) {
                const std::string text = label->Text();
                if (std::ranges::find(visible, text) == visible.end() || IsFree(*label) || !read.insert(text).second)
                    continue;
                if (text.find_first_of("{}") != text.npos) Report("a text without words: " + text);
                if (IsForeign(text)) Report("not translated: " + text + " on " + label->Owner().Name());
            }
            if (element->Info()->allowOther || !seen.insert(NameOf(*element)).second) continue;
            const auto labels = element->Owner().GetAllHereAndBelow<Label>();
            const auto pictures = element->Owner().GetAllHereAndBelow<Image>();
            const auto says = std::ranges::count_if(labels, [](const Label* label) { return !label->Text().empty(); });
            const auto shows =
                std::ranges::count_if(pictures, [](const Image* image) { return image->sprite != nullptr; });
            const int least = NameOf(*element) == "Bubble" ? 1 : 2;  // a bubble says only one thing
            if (says + shows < least) Report(NameOf(*element) + " shows nothing");
        }
    }

    // Whether the text is in the wrong language. Names and units may be written in the other one.
    static bool IsForeign(const std::string& text) {
        const bool isRussian = std::string_view(GetParam().language) == "ru";
        int latin = 0, longest = 0;
        bool hasCyrillic = false;
        for (const char c : text) {
            latin = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') ? latin + 1 : 0;
            longest = std::max(longest, latin);
            hasCyrillic |= c == '\xD0' || c == '\xD1';
        }
        return isRussian ? longest > 3 && !hasCyrillic : hasCyrillic;
    }

    std::set<std::string> tried, read, seen;
    std::map<std::string, std::string> openedBy;  // screens where something is left to tap
    std::map<std::string, std::string> doors;     // what has opened each of them first
    std::map<std::string, int> visits, closings;
    std::map<std::string, std::string> waysHome;  // by place: what has led out of it
    std::string place;
    std::string last = "the start";
    bool isSpeaking = false;
};

}  // namespace dawn
