/*
 * Brings the loaded city into the state that the fields ask for, and does nothing if there is no
 * city. Levels and hour are set first and given time to pass, then the camera and the canvases
 * follow, and a few more moments pass at the end. An empty field leaves its part as it is.
 */
#include "player/showcase/PlaceView.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/host/Host.h"
#include "engine/scene/World.h"
#include "framework/camera/CameraController.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/ServicesRegistry.h"
#include "game/modules/Center.h"
#include "game/modules/MainModule.h"

namespace dawn {

void PlaceView::Show(Host& host) const {
    const ICenter* city = ICenter::Current();
    if (!city) return;
    auto* generator = MainModuleController::Current();
    if (generator && built) generator->SetActive(true);
    for (ModuleController* module : city->Modules()) {
        // A module that can't go so high gets its maximum: 5 asked and 3 possible gives 3.
        if (built) module->SetLevel(std::min(*built, module->MaxLevel()));
    }
    if (hour) IntradayTimeController::Current()->SetTime(TimeSpan::FromHours(*hour));
    if (built || hour) host.Pass(20);
    // A new city's water is gone after an hour of a large one.
    if (generator && built) generator->SetActive(true);
    if (auto* camera = ServicesRegistry::Get<ICameraController>(); camera && zoom) {
        camera->Zoom().SetZoomDurationBased(*zoom, 0).Complete(true);
        camera->Movement().FocusOnWorldPoint({});
    }
    for (const auto& scene : World::Get().Scenes()) {
        for (const auto& root : scene->Roots()) {
            // Sets both ways: unless isBare, canvases that were off come on.
            for (Canvas* canvas : root->GetAllHereAndBelow<Canvas>()) canvas->SetEnabled(!isBare);
        }
    }
    host.Pass(3);
}

}  // namespace dawn
