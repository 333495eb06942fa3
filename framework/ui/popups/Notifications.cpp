/*
 * Puts short messages over everything else on the screen. ShowNotification packs icon and words
 * and hands them to the UiManager, and the three shorthands differ only in their icon. Once shown,
 * an element looks through the other active notifications: if one has the same words, it hides at
 * once, otherwise it takes the first free line and moves down to it.
 */
#include "framework/ui/popups/Notifications.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/UiManager.h"

namespace dawn {

namespace {

struct NotificationData {
    SpriteSource icon;
    std::string message;
};

class SelfAlignedNotification : public UIElement<NotificationData> {
public:
    SpriteLoader icon;
    Handle<Label> message;

    void Describe(Fields& fields) override { FIELDS(icon, message); }

protected:
    void OnShow(const NotificationData& data) override {
        // Checked first, so that a repeated message takes no line away from others.
        if (IsSaidAlready(data.message)) return Hide(TransitionMode::Force);
        StandBelowOthers();
        Owner().Get<Canvas>()->order = AboveAll;                                      // also above what opens meanwhile
        Owner().MakeRect().anchoredPosition.x = Screen::Get().FreeArea().Center().x;  // beside a window
        icon.LoadImmediate(data.icon);
        message->SetText(data.message);
    }

private:
    // Those that are still being read keep their places.
    void StandBelowOthers() {
        const auto isTaken = [this](const Handle<UIElementBase>& element) {
            const auto* other = As<SelfAlignedNotification>(element.Get());
            return other && other != this && other->line == line;
        };
        const float before = static_cast<float>(std::exchange(line, 0));
        while (std::ranges::any_of(UiManager::Get().ActiveElements(), isTaken)) ++line;
        Owner().MakeRect().anchoredPosition.y += (before - static_cast<float>(line)) * LineHeight;
    }

    bool IsSaidAlready(const std::string& words) const {
        // The element leaves itself out, since it may already be among the active ones.
        return std::ranges::any_of(UiManager::Get().ActiveElements(), [&](const Handle<UIElementBase>& element) {
            const auto* other = As<SelfAlignedNotification>(element.Get());
            return other && other != this && other->message->Text() == words;
        });
    }

    static constexpr float LineHeight = 136;
    static constexpr int AboveAll = 1'000'000;
    int line = 0;
};

}  // namespace

void ShowNotification(SpriteSource icon, std::string message) {
    UiManager::Get().ShowUiElement(
        UiElementInfo::Of<SelfAlignedNotification>({.allowOther = true, .ignoreSorting = true}),
        NotificationData{std::move(icon), std::move(message)},
        {.force = true, .ignorePreparing = true, .priority = -10});
}

void ShowSuccess(std::string message) { ShowNotification({{.guid = "✅"}}, std::move(message)); }
void ShowWarning(std::string message) { ShowNotification({{.guid = "⚠️"}}, std::move(message)); }
void ShowError(std::string message) { ShowNotification({{.guid = "❌"}}, std::move(message)); }

void RegisterShortNotifications(Types& types) { types.Add<SelfAlignedNotification>(); }

}  // namespace dawn
