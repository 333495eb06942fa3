/*
 * Counts collected vultures towards a quest and offers a helper action that shows one. Counting
 * rests on messages alone, so it needs no camera or controller, while the helper looks both up at
 * each call and does nothing if either is absent. Registration adds the quest type and also lists
 * it as one fulfilled by playing.
 */
#include "framework/camera/CameraController.h"
#include "framework/core/MathHelper.h"
#include "framework/core/MessageService.h"
#include "game/clickables/Clickables.h"
#include "game/quests/Quest.h"
#include "game/quests/QuestAutopilot.h"

namespace dawn {

// Vultures to catch.
struct VultureCollectedQuestInfo : QuestInfo {
    void Follow(Quest& quest) const override { quest.Count(Message::Receive<VultureCollectedMessage>()); }
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

// The camera looks at the nearest one. If there is none, one comes.
Callback<void()> VultureCollectedQuestInfo::HelperAction() const {
    return [] {
        auto* camera = ServicesRegistry::Get<ICameraController>();
        auto* clickables = ServicesRegistry::Get<CenterClickablesController>();
        if (!camera || !clickables) return;
        if (clickables->ActiveVultures().empty()) clickables->SpawnVultureManually();
        // The list is read again after the spawn, so a vulture that has just come can be found in
        // the same call.
        const auto nearest = NearestToAgent2D(clickables->ActiveVultures(), {},
                                              [](const auto& vulture) { return vulture->Owner().Position(); });
        if (!nearest) {
            // Reached if there is still no vulture after the spawn: the camera goes to the default
            // position and zoom.
            camera->Movement().FocusDurationBased({}, 0.5f);
            camera->Zoom().SetZoomDurationBased(camera->Zoom().defaultZoom.y, 0.5f, 0.1f);
        } else {
            camera->Movement().FocusDurationBased(nearest->Owner().Position(), 0.2f);
            camera->Zoom().SetZoomDurationBased(45, 0.5f);
        }
    };
}

void RegisterVultureQuests(Types& types) {
    types.Add<VultureCollectedQuestInfo>();
    FulfilByPlaying<VultureCollectedQuestInfo>();
}

}  // namespace dawn
