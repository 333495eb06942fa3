/*
 * Loads one city per test parameter, with an event on top where one is given, and checks that its
 * buildings can be walked to, seen and tapped. SetUp brings the place up, fixes the camera and
 * gathers the buildings into a list that both tests loop over. One test asks the nav mesh for
 * paths to the entrances. The other projects points of each building to the screen and casts rays
 * back through those pixels.
 */
#include "engine/navigation/NavMesh.h"
#include "engine/physics/Physics.h"
#include "framework/camera/CameraController.h"
#include "framework/movement/MoveStates.h"
#include "game/app/tests/EventCityTest.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/survivors/Arrivals.h"

namespace dawn {
namespace {

// Where a city lies: the five that players live in, and those of events.
struct Place {
    // Also becomes the suffix of the test name, so it must be unique and hold only letters, digits
    // or underscores.
    const char* name;
    // Counts from 1, while the loader is given city - 1: 1 loads index 0.
    int city;
    std::optional<EventID> event{};
};
// GoogleTest finds this by argument lookup; without it a failure would print the raw bytes of the
// struct.
void PrintTo(const Place& place, std::ostream* out) { *out << place.name; }

class PlacesTest : public EventCityTest, public testing::WithParamInterface<Place> {
protected:
    void SetUp() override {
        const Place& place = GetParam();
        VirodaMode::Get()->CheatLoadCenter(place.city - 1);
        Pass(15);
        if (place.event) {
            EventsMode::Get()->CheatLoadEvent(BaseEventController::Find(*place.event)->Index());
            Pass(15);
            // A fatal failure here also keeps the test body from running, so no event is judged by
            // the wrong center.
            ASSERT_EQ(ICenter::Current()->EventId(), place.event);
        }
        auto& camera = *ServicesRegistry::Get<ICameraController>();
        camera.Zoom().SetZoomDurationBased(camera.Zoom().defaultZoom.y, 0).Complete(true);
        camera.Movement().FocusOnWorldPoint({});
        Pass(1);
        for (ModuleController* module : ICenter::Current()->Modules()) {
            ModuleBehaviour* site = module->InScene();
            if (site && site->Owner().Get<BuildingModel>()) sites.push_back(site);  // nobody enters a chest
        }
        // At least seven buildings, or the loops below could pass by checking next to nothing.
        ASSERT_GT(sites.size(), 6);
    }
    static const Camera& Eye() { return ServicesRegistry::Get<ICameraController>()->Camera(); }
    static std::string NameOf(const ModuleBehaviour* site) { return site->Owner().Name(); }

    std::vector<ModuleBehaviour*> sites;
};

TEST_P(PlacesTest, PeopleGetEverywhereAndKeepToTheGround) {
    NavMesh& ground = NavMesh::Get();
    // Compared with an empty list, not just tested for emptiness, so that a failure prints the
    // offending names.
    EXPECT_EQ(FindPlacesOffTheNavMesh(), std::vector<std::string>());
    const Vector3 road = SpawnPoints::RandomPlaceOf(ICenter::Current()->CenterObject()).position;
    for (ModuleBehaviour* site : sites) {
        const NavPath way = ground.FindPath(road, site->Entrance());
        EXPECT_TRUE(way && !way.isPartial) << "no way to " << NameOf(site);
        // The building's own position must be off the mesh, or walkers could cross it.
        EXPECT_FALSE(ground.Contains(site->Owner().Position())) << "through the walls of " << NameOf(site);
    }
}

// On the screen of a phone, at the farthest zoom, before anything is built and after that.
TEST_P(PlacesTest, AllOfItCanBeSeenAndTapped) {
    constexpr float SignSize = 50;
    // Level 0 leaves the modules as loaded. Levels set in the second round stay, so the untouched
    // round must come first. A module whose maximum is 2 gets 2, not 3.
    for (const int level : {0, 3}) {
        std::vector<Vector2> signs;
        for (ModuleBehaviour* site : sites) {
            auto& module = *site->GetEntity().MainController<ModuleController>();
            if (level > 0) module.SetLevel(std::min(level, module.MaxLevel()));
        }
        Pass(2);
        for (ModuleBehaviour* site : sites) {
            const auto* building = site->Owner().Get<BuildingModel>();
            const Vector3 foot = site->Owner().Position();
            const Vector3 seen = Eye().WorldToViewport(foot);
            EXPECT_TRUE(seen.x > 0.02f && seen.x < 0.98f && seen.y > 0 && seen.y < 1)
                << NameOf(site) << " lies outside";
            // What it shows of itself: its middle, its roof, or one of its sides.
            bool isReached = false;
            // Fractions of the building's size, with y taken of the sign height: at width 10 and
            // sign height 4, {0.4, 0.5, 0} is the local point (4, 2, 0).
            for (const Vector3 part : {Vector3{0, 0.5f, 0}, {0, 0.95f, 0}, {0.4f, 0.5f, 0}, {-0.4f, 0.5f, 0}}) {
                const float height = building->SignHeight();
                const Vector3 place =
                    site->Owner().ToWorld({part.x * building->size.x, part.y * height, part.z * building->size.z});
                const Vector3 pixel = Eye().WorldToScreen(place);
                const auto hit = Physics::Get().Cast(Eye().ScreenRay(pixel.XY()));
                isReached |=
                    hit && (&hit->collider->Owner() == &site->Owner() || hit->collider->Owner().IsBelow(site->Owner()));
            }
            EXPECT_TRUE(isReached) << NameOf(site) << " is hidden";
            if (!building->sign) continue;
            const Vector2 sign = Eye().WorldToScreen(foot + Vector3{0, building->SignHeight(), 0}).XY();
            for (Vector2 other : signs) {
                // Signs clash only when both gaps are 50 or less: (100, 200) and (160, 210) pass,
                // (140, 210) fails against the first.
                EXPECT_TRUE(std::abs(sign.x - other.x) > SignSize || std::abs(sign.y - other.y) > SignSize)
                    << "another sign covers that of " << NameOf(site);
            }
            signs.push_back(sign);
        }
    }
}

// The last argument names each case, as in All/PlacesTest.AllOfItCanBeSeenAndTapped/Ranch. The
// events all load over city 2.
INSTANTIATE_TEST_SUITE_P(All, PlacesTest,
                         testing::Values(Place{"Dawn", 1}, Place{"Saltwind", 2}, Place{"Cinderhill", 3},
                                         Place{"Undergrowth", 4}, Place{"Highwire", 5},
                                         Place{"Ranch", 2, EventID::Ranch}, Place{"Bullet", 2, EventID::Bullet},
                                         Place{"SeaFloor", 2, EventID::Roguelite}, Place{"Fair", 2, EventID::First}),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
}  // namespace dawn
