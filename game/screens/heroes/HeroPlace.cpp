/*
 * Makes a still picture of the place behind a hero. Show sets up a stage, puts a copy of his
 * building or else the truck on it, lets the stage's camera draw into `target`, and destroys the
 * stage again. The picture therefore stays as it is until Show runs once more.
 */
#include "game/screens/heroes/HeroPlace.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/models/SolidModel.h"
#include "game/cards/CharacterCard.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModuleManagers.h"
#include "game/truck/TravelTruck.h"
#include "game/truck/TruckModel.h"

namespace dawn {

static const BuildingModel* BuildingOf(const CharacterCard& card) {
    const ModuleController* module = ModuleManagersUIConfig::FindModule(card.ID());
    // No module, one not yet built, and one without an object in the scene all end in null, which
    // makes Show take the truck.
    ModuleBehaviour* inScene = module && module->IsBuilt() ? module->InScene() : nullptr;
    return inScene ? inScene->Owner().GetHereOrBelow<BuildingModel>(true) : nullptr;
}

void HeroPlace::Show(const CharacterCard& card) {
    if (!stage) return;
    SceneObject& scene = stage->Instantiate();
    SceneObject& place = *scene.FindBelow("Place");
    if (const BuildingModel* building = BuildingOf(card)) {
        // From near, a large one would be nothing but a wall.
        constexpr float mostWide = 17, mostHigh = 11;
        // One factor for all axes keeps the proportions, and 1 as the upper limit keeps small
        // buildings at their size. A building 34 wide and 11 high gets min(1, 0.5, 1) = 0.5.
        const float share = std::min({1.0f, mostWide / building->size.x, mostHigh / building->size.y});
        place.SetLocalScale({share, share, share});
        place.Add<BuildingModel>([&](BuildingModel& shown) {
            shown.shape = building->shape;
            shown.size = building->size;
            shown.tier = building->tier;
            shown.style = building->style;
            shown.walls = building->walls;
            shown.roof = building->roof;
        });
    } else {
        place.SetLocalRotation(Quaternion::Euler({0, 68, 0}));
        place.Add<TruckModel>().level = CenterTravelTruckController::LookAtHome();
    }
    // Has to come after the model is added and before the picture is taken, or the glow would be
    // missing from it.
    for (Renderer* renderer : scene.GetAllHereAndBelow<Renderer>()) renderer->own.numbers.Set("_Glow", 1);
    scene.GetHereOrBelow<Camera>(true)->TakePicture(target);
    Destroy(&scene);
}

void HeroPlace::Describe(Fields& fields) {
    TargetImage::Describe(fields);
    FIELDS(target, stage);
}

}  // namespace dawn
