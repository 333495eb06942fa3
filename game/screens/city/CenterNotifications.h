#pragma once

#include <deque>

#include "engine/canvas/Graphic.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/localization/LocalizableText.h"
#include "framework/presentation/Effects.h"
#include "framework/ui/UIElement.h"

// Short news of the city, in a column at the edge of the game view. They go by themselves.
namespace dawn {

class ModuleController;

struct NotificationInfo {
    Color color = Color::White();  // behind the icon
    SpriteSource icon;
    LocalizableText text;
    AudioClipPlayback sound;  // played beside that of all notifications
    void Describe(Fields& fields);
};

struct NotificationInstance {
    const NotificationInfo* info;
    TokenList tokens = {};
    std::string Text() const { return info->text.Localize(tokens); }
};

class CenterNotificationPanel : public UIElement<NotificationInstance> {
public:
    Handle<Image> iconBackground, icon;
    Handle<Label> text;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const NotificationInstance& notification) override;

private:
    SpriteLoader iconLoader;
};

class CenterNotificationsListener : public UIElement<> {
public:
    float lifetime = 4, hideTransition = 1;
    NotificationInfo construction;
    NotificationInfo newAgent, emptyGenerator, leavingAgent, diedAgent, curedAgent, heatstroke;
    NotificationInfo pendingAgent;  // for a survivor who has nothing to work with
    LocalizableText unemployedWorkerName;
    AudioClipPlayback notificationSound;
    WorldEffectInfo fireworks;                            // shown over what was built
    std::vector<Handle<CenterNotificationPanel>> panels;  // there are at most as many at a time; others wait

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override { Clear(); }

private:
    // Tells of the survivor by his job.
    template <class SurvivorNews>
    void TellOf(const NotificationInfo& info);
    void ShowOrQueue(NotificationInstance notification);
    bool IsBeingTold(const NotificationInstance& notification) const;
    // Shows the player his new building, as soon as nothing lies over the city, and then what he saw before.
    void Celebrate(const Handle<ModuleController>& module);
    void Clear();

    std::vector<CenterNotificationPanel*> used;
    std::deque<NotificationInstance> queue;
    Lifetime celebration;
    std::optional<Vector3> playersView;  // set while the camera shows a new building
};

// Says when a quest can be claimed.
class QuestNotifications : public UIElement<> {
public:
    LocalizableText text{"{quests.canBeClaimed}", ""};
    void Describe(Fields& fields) override { FIELDS(text); }

protected:
    void OnShow() override;

private:
    void Tell();
    bool isWaiting = false;
};

}  // namespace dawn
