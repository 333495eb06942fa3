/*
 * Builds the actions that lead from a quest to the place where it is done, and arranges for the
 * next screen to point at the right control.
 */
#include "game/quests/QuestHelper.h"

#include "engine/frame/Frame.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/session/RunningGame.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleTap.h"

namespace dawn {

void PointAt(QuestContext context) {
    struct Pointing {
        Lifetime life;
    };
    Lifetime& pointing = Frame::Get().Own<Pointing>().life;
    // Drops a request that is still waiting, so only the latest one points.
    pointing.Renew();
    UiManager::Get().OnAfterShow().First().Subscribe(pointing, [context] {
        // The helper is looked up after the screen is shown, because screens register while they
        // are shown.
        if (auto* helper = ServicesRegistry::Get<IQuestHelper>()) helper->ShowHelper(context);
    });
}

Callback<void()> WayToModule(RefContext module, std::optional<QuestContext> pointAt) {
    if (!ICenter::Current() || !ICenter::Current()->FindModule(module)) return {};
    return [module, pointAt] {
        // Searched again, as the city may have changed since the action was made.
        ModuleController* found = ICenter::Current() ? ICenter::Current()->FindModule(module) : nullptr;
        if (!found) return;
        // Must come before the module opens, or its screen could be shown before anyone listens.
        if (pointAt) PointAt(*pointAt);
        OpenModule(*found);
    };
}

Callback<void()> WayInOwnCity(Callback<void()> way) {
    if (!ICenter::Current() || !ICenter::Current()->IsCompleted()) return way;
    return [] { ShowWarning(LocalizableText{"{quests.notHere}"}.Localize()); };
}

Callback<void()> WayByScenario(const std::vector<std::shared_ptr<ScenarioStep>>& steps) {
    if (steps.empty()) return {};
    // Plays copies, so the action can be used again with its own steps untouched.
    return [steps] { RunningGame::Get().Run(CopiesOf(steps)); };
}

}  // namespace dawn
