/*
 * Checks how the light blends over a day, and that fog and outdoor clothing can be undone. The
 * first test asks a presets asset for single hours and needs no scene. The second drives one
 * controller through frames run by hand, dresses a figure through it, then deactivates and
 * destroys it, so its steps build on each other and keep their order.
 */
#include "framework/daynight/DayNight.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

TEST(DayNight, TheLightGoesFromOnePresetToTheNext) {
    DayNightPresetsConfig day;
    const Color morning{0, 0, 0, 1}, noon{1, 1, 1, 1};
    day.presets = {{{0, 0}, morning, 0}, {{12, 0}, noon, 1}};
    // After noon comes no later preset, so 18:00 blends towards the one at 0:00: 6 of 12 hours
    // give 0.5, just as 3 of 12 give 0.25 in the morning.
    const struct {
        int hours;
        float saturation;
    } cases[] = {{0, 0}, {3, 0.25f}, {12, 1}, {18, 0.5f}};
    for (auto [hours, saturation] : cases) {
        EXPECT_FLOAT_EQ(day.At(TimeSpan::FromHours(hours)).saturation, saturation) << hours;
    }
    // A single one lasts all day, also at its very start.
    day.presets = {{{6, 0}, noon, 0.5f}};
    for (int hours : {0, 6, 23}) EXPECT_EQ(day.At(TimeSpan::FromHours(hours)).saturation, 0.5f) << hours;
}

struct Body : Renderer {
    Bounds WorldBounds() const override { return {}; }
};

TEST(DayNight, TheFogComesAndGoesAndLeavesNoTrace) {
    Frame frame;
    World world;
    Types::Get().Add<Material>();
    Material ground, coat;
    FogPresetConfig fog;
    SceneObject& scene = SceneObject::Create("scene");
    auto& light = scene.Add<DayNightMaterialsController>([&](auto& added) {
        added.generalSettings.materials = {&ground};
        added.fogConfig = &fog;
    });
    auto pass = [&](double seconds) {
        // Time passes in whole frames: 2 seconds take 29 of them and 2.2 take 32, so the fog gets
        // slightly longer to sink than it had to rise.
        for (; seconds > 0; seconds -= 0.07) frame.Run(0.07);
    };
    light.EnableFog();
    pass(2);
    const float half = ground.Number("_FogYStartPos");
    EXPECT_GT(half, fog.startHeight);
    EXPECT_LT(half, fog.targetHeight);
    light.DisableFog();
    pass(2.2);
    EXPECT_EQ(ground.Number("_FogYStartPos"), fog.startHeight);
    EXPECT_EQ(light.OutdoorsMaterial(&coat), light.OutdoorsMaterial(&coat));

    SceneObject& figure = SceneObject::Create("figure");
    auto& body = figure.Add<Body>([&](Body& added) { added.materials = {&coat}; });
    auto& clothes = figure.Add<GenericOutdoorsHandler>();
    clothes.SetOutdoors(true);
    EXPECT_EQ(body.materials[0], light.OutdoorsMaterial(&coat));
    clothes.SetOutdoors(false);
    EXPECT_EQ(body.materials[0], &coat);

    ground.values.colors.Set("_TintColor", {0.3f, 0.3f, 0.5f, 1});
    light.Deactivate();
    EXPECT_EQ(ground.GetColor("_TintColor"), Color::White()) << "battles are seen by day, whatever the hour was";

    Destroy(&scene);
    EXPECT_EQ(ground.Number("_FogYStartPos"), -90);
    EXPECT_EQ(ground.Number("_Saturation"), 1);
}

}  // namespace
}  // namespace dawn
