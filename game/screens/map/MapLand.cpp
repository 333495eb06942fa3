/*
 * Lays out the land of the map around its cities and then shows the changes on it: reached cities,
 * driven roads, the truck, camps and the green of a city. OnWake has to run first, as it reads the
 * axes of the camera, smooths the roads and fills the lists that the Show methods look into by
 * city index. Places are given as points on the map, turned into places on the ground by At, and
 * turned into canvas units by ToCanvas. Two records of taken ground keep things apart: one for all
 * that stands or is paved, one for roads and streets alone.
 */
#include "game/screens/map/MapLand.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/motion/SceneTweens.h"
#include "engine/random/Random.h"
#include "engine/templates/Template.h"
#include "game/truck/TravelTruck.h"
#include "game/truck/TruckModel.h"

namespace dawn {

namespace {

// LandAcross and LandAlong are half sizes: things are spread from -76 to 76 and from -40 to 40
// around a city.
constexpr float CanvasWidth = 1080, CityRadius = 27, CampRoom = 9, RoadWidth = 5.5f, LandAcross = 76, LandAlong = 40;

}  // namespace

void MapLand::City::Describe(Fields& fields) {
    FIELDS(city);
    FIELD(land, Required());
    FIELDS(at, road, grounds);
}
void MapLand::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELD(cities, AtLeast(1));
    FIELDS(camps, truck, raid, greenery);
    FIELD(camera, Required());
    FIELDS(width, seed);
}

// ---- places ----

// The place on the ground that lies there on the map.
Vector3 MapLand::At(Vector2 place) const {
    // The view direction is laid flat and brought to length 1, so that y on the map leads away
    // from the viewer along the ground. The camera must not look straight down, or there would be
    // no such direction. The result is relative to this object.
    const Vector3 along = Vector3{ahead.x, 0, ahead.z} * (1 / std::hypot(ahead.x, ahead.z));
    return right * place.x + along * place.y;
}
Vector3 MapLand::CityPlace(int city) const { return At(cities.at(static_cast<size_t>(city)).at); }
Vector3 MapLand::CampPlace(int city, int camp) const {
    // Camp numbers start over when the places run out: with three places, camp 4 stands on the
    // second. At least one place is needed.
    return CityPlace(city) + At(camps.at(static_cast<size_t>(camp) % camps.size()));
}
Vector3 MapLand::OnRoad(int toCity, float share) const {
    // The share counts the points of the road, not its length. With 5 points, 0.6 gives step 2.4,
    // which is 40 percent of the way from point 2 to point 3. The index stops at the last but one,
    // so a share of 1 ends exactly on the last point.
    const auto& road = roads.at(static_cast<size_t>(toCity));
    if (road.size() < 2) return CityPlace(toCity);
    const float step = Clamp01(share) * static_cast<float>(road.size() - 1);
    const size_t index = std::min(static_cast<size_t>(step), road.size() - 2);
    return Lerp(road[index], road[index + 1], step - static_cast<float>(index));
}

// These are coordinates in the plane of the picture, along the camera's right and up. They are not
// the ones that At takes, which lie on the ground.
Vector2 MapLand::OnMap(Vector3 place) const { return {Dot(place, right), Dot(place, up)}; }
float MapLand::UnitsPerMetre() const { return CanvasWidth / width; }

// What fits a phone is always there; a wide window shows more of the land.
void MapLand::LookAt(Vector2 onMap, float metresAcross) {
    // ToCanvas and IsTapped reckon with these two, so they have to change together with the
    // camera.
    middle = onMap;
    across = metresAcross;
    // The orthographic size is half the visible height. With 108 metres across, a canvas unit is
    // 0.1 metres, and a height of 1920 units gives 96.
    camera->orthographicSize = metresAcross / CanvasWidth * Screen::Get().Size().y / 2;
    // Standing 400 back along the view keeps the land in front of the camera and does not change
    // its scale, as the view is orthographic.
    camera->Owner().SetPosition(Owner().Position() + right * onMap.x + up * onMap.y - ahead * 400);
}

Vector2 MapLand::ToCanvas(Vector3 place) const { return (OnMap(place) - middle) * (CanvasWidth / across); }
bool MapLand::IsTapped(Vector2 pixel, Vector3 place, float metresAround) const {
    // The reach is turned into canvas units: with 108 metres across, 5 metres around become 50
    // units.
    return (Screen::Get().FromPixel(pixel) - ToCanvas(place)).Length() < metresAround * CanvasWidth / across;
}

// ---- the land ----

void MapLand::OnWake() {
    // At and OnMap need these axes, so nothing can be placed before them.
    const Quaternion view = camera->Owner().Rotation();
    right = view * Vector3{1, 0, 0};
    up = view * Vector3{0, 1, 0};
    ahead = view * Vector3{0, 0, 1};

    plan = {.kind = cities[0].land->kind, .road = GroundKind::Asphalt};
    // A road of 5.5 takes 4.25 to either side of its middle. It is noted twice because ShowGreen
    // later asks about paved ground only, and not about the plants and rocks that fill the other
    // record.
    const auto pave = [this](Vector3 place, float width) {
        for (TakenGround* ground : {&taken, &paved}) ground->Take(place, width / 2 + 1.5f);
    };
    // The ground of all cities is taken before any land is filled, since the plants of one city
    // can reach over to the next.
    for (size_t i = 0; i < cities.size(); ++i) {
        taken.Take(At(cities[i].at), CityRadius);
        taken.Take(At(cities[i].at - Vector2{0, 12}), CityRadius);  // nothing hides its houses
        for (Vector2 camp : camps) taken.Take(At(cities[i].at + camp), CampRoom * 1.4f);
        std::vector<Vector3> road;
        for (Vector2 point : SmoothLine(cities[i].road)) {
            road.push_back(At(point));
            pave(road.back(), RoadWidth);
        }
        for (const GroundPlan::Patch& street : cities[i].grounds) {
            for (Vector2 point : SmoothLine(street.points)) pave(At(cities[i].at + point), street.width);
        }
        // A city without a road gets an empty one, so that the index stays that of the city.
        roads.push_back(std::move(road));
    }
    // One random source serves all cities in turn. One more draw for an early city moves what is
    // strewn around the later ones.
    Random random(static_cast<uint64_t>(seed));
    for (size_t i = 0; i < cities.size(); ++i) AddLand(i, random);
    for (const City& city : cities) AddGrounds(city);

    // The plan was gathered relative to this object, but the ground needs places in the world, so
    // patches and roads are moved by its position.
    const Vector3 home = Owner().Position();
    for (GroundPlan::Patch& patch : plan.patches) {
        patch.at = patch.at + Vector2{home.x, home.z};
        for (Vector2& point : patch.points) point = point + Vector2{home.x, home.z};
    }
    for (const auto& road : roads) {
        GroundPlan::Road drawn{.width = RoadWidth};
        for (Vector3 point : road) drawn.points.push_back({point.x + home.x, point.z + home.z});
        if (drawn.points.size() > 1) plan.roads.push_back(std::move(drawn));
    }
    Add("ground", {}).Add<GroundModel>([&](GroundModel& ground) {
        ground.size = {4000, 4000};
        // The plan is given away here. Whatever adds to it has to come before.
        ground.SetPlan(std::move(plan));
    });
}

void MapLand::AddLand(size_t index, Random& random) {
    const City& city = cities[index];
    land = city.land;
    // A city without a template still gets an empty object, which keeps the lists below in step.
    SceneObject& object = city.city ? city.city->Instantiate(&Owner()) : Add("nowhere", {});
    object.SetLocalPosition(At(city.at));
    object.SetLocalRotation(Quaternion::Euler({0, camera->Owner().Rotation().EulerAngles().y, 0}));
    // The object has to be placed and turned before this, as the positions of its parts are read
    // from the scene. A part of 6 by 4 takes a circle of radius 4.
    for (const SolidModel* thing : object.GetAllHereAndBelow<SolidModel>(true))
        taken.Take(Owner().ToLocal(thing->Owner().Position()), std::max(thing->Size().x, thing->Size().z) / 2 + 1);
    // Two rows that cover all of it, from one end of a wide window to the other, with an edge like that of a coast.
    // That stays where it is, whatever is built here.
    Random coast(static_cast<uint64_t>(seed) + index);
    constexpr int Across = 27;
    // Land of the same kind as the first city's needs no patches, as the whole plan is of that
    // kind. Otherwise 27 columns, 30 apart, reach from -390 to 390, and patches of at least 88
    // overlap without gaps.
    for (int i = 0; land->kind != plan.kind && i < 2 * Across; ++i) {
        const Vector2 from{static_cast<float>(i % Across - Across / 2) * 30, i < Across ? -23.0f : 41.0f};
        const Vector2 place{from.x + coast.Float(-4, 4), city.at.y + from.y + coast.Float(-6, 6)};
        AddPatch(At(place), {coast.Float(88, 100), coast.Float(88, 100)}, land->kind, true);
    }
    for (int i = 0; land->growth != land->kind && land->kind != GroundKind::Clouds && i < 12; ++i) {
        const Vector2 from{random.Float(-LandAcross, LandAcross), random.Float(-LandAlong, LandAlong) * 0.75f};
        AddPatch(At({from.x, city.at.y + from.y}), {random.Float(8, 22), random.Float(8, 18)}, land->growth, true);
    }
    // The first is all that a phone shows; a wide window shows the others beside it.
    for (const Vector2 strip :
         {Vector2{-LandAcross, LandAcross}, {LandAcross, 3 * LandAcross}, {-3 * LandAcross, -LandAcross}}) {
        // Tries up to 12 spots and takes the first free one, so that later things keep away from
        // it. On crowded ground it gives nothing, and the thing is left out.
        const auto find = [&](float room) -> std::optional<Vector3> {
            for (int tries = 0; tries < 12; ++tries) {
                const Vector3 place =
                    At({random.Float(strip.x, strip.y), city.at.y + random.Float(-LandAlong, LandAlong)});
                if (!taken.IsFree(place, room)) continue;
                taken.Take(place, room);
                return place;
            }
            return std::nullopt;
        };
        for (const Landscape::Country& country : land->outskirts) {
            // A quarter of the count goes to each strip, rounded up and at most 16: 10 gives 3,
            // and 100 gives 16.
            const int count = std::min(16, CeilToInt(static_cast<float>(country.count) * 0.25f));
            for (int i = 0; country.thing && i < count; ++i) {
                // Sizes go in steps of 0.4, so 3.1 becomes 3.2.
                const float size = std::round(random.Float(country.sizes.x, country.sizes.y) * 2.5f) / 2.5f;
                if (const auto place = find(country.room * size / 2)) AddCountry(country, *place, size, random);
            }
        }
        for (int i = 0; i < 46 && land->isWild; ++i) {
            if (const auto place = find(1.5f)) AddPlant(*place, random, 1.2f);
        }
        for (int i = 0; i < 14 && land->isWild; ++i) {
            const float size = static_cast<float>(random.Int(2, 6));
            if (const auto place = find(size / 2))
                AddSolid(PropShape::Rock, *place, {size, size * 0.7f, size}, land->stone, random.Int(0, 4));
        }
    }

    // Each city adds one entry to each of these three lists, in the order of the cities. The green
    // stays empty until ShowGreen.
    inScene.emplace_back(&object);
    greens.emplace_back();
    SceneObject& mark = Add("driven", {0, 0.02f, 0});
    driven.emplace_back(&mark.Add<GroundMark>());
}

void MapLand::AddGrounds(const City& city) {
    const auto inLand = [&](Vector2 place) {
        const Vector3 there = At(city.at + place);
        return Vector2{there.x, there.z};
    };
    // Each patch is a copy, so the city's own description stays as it was. Its points are told
    // from the city and along the axes of the map, hence the shift and the added turn of the
    // camera.
    for (GroundPlan::Patch patch : city.grounds) {
        patch.at = inLand(patch.at);
        patch.points = SmoothLine(patch.points);
        std::ranges::transform(patch.points, patch.points.begin(), inLand);
        patch.turn += camera->Owner().Rotation().EulerAngles().y;
        plan.patches.push_back(std::move(patch));
    }
}

// ---- what changes ----

void MapLand::ShowCity(int city, bool isReached) {
    SceneObject* object = inScene.at(static_cast<size_t>(city)).Get();
    if (!object) return;
    for (Renderer* part : object->GetAllHereAndBelow<Renderer>(true)) {
        // Only the object's own values are set or removed. Removing them lets the material's
        // values show again, so a city can go back and forth.
        if (isReached) part->own.colors.Remove("_TintColor");
        else part->own.colors.Set("_TintColor", Color::Hex(0x8C8A9C));
        if (isReached) part->own.numbers.Remove("_Glow");
        else part->own.numbers.Set("_Glow", 0);
    }
}

// Draws the road as broken lines of gold, like on a chart.
void MapLand::ShowRoad(int toCity, float share) {
    GroundMark* mark = driven.at(static_cast<size_t>(toCity)).Get();
    const auto& road = roads.at(static_cast<size_t>(toCity));
    if (!mark) return;
    mark->corners.clear();
    // There is one dash for every two points. With 40 points there are 20 dashes, and the fourth
    // goes from 0.15 to 0.1775, leaving the rest of its stretch bare.
    const int dashes = static_cast<int>(road.size()) / 2;
    for (int i = 0; i < dashes; ++i) {
        const float from = static_cast<float>(i) / static_cast<float>(dashes),
                    to = from + 0.55f / static_cast<float>(dashes);
        // A dash appears only when the share has reached its end, so at 0.5 ten of those 20 are
        // there.
        if (to > share) break;
        const Vector3 a = OnRoad(toCity, from), b = OnRoad(toCity, to), way = b - a;
        // This points sideways along the ground and makes the dash 1.5 wide. The lower bound keeps
        // a dash without length from dividing by zero.
        const Vector3 side = Vector3{way.z, 0, -way.x} * (0.75f / std::max(0.01f, way.Length()));
        const Color gold = Color::Hex(0xFFC544);
        for (Vector3 corner : {a - side, a + side, b + side, a - side, b + side, b - side})
            mark->corners.push_back({corner, gold});
    }
}

void MapLand::ShowTruck(int toCity, float share) {
    if (!truck) return;
    // The truck is made at the first call and only moved afterwards, so its level is the one it
    // had then.
    if (!truckInScene) {
        truckInScene = &truck->Instantiate(&Owner());
        auto* model = truckInScene->GetHereOrBelow<TruckModel>(true);
        if (model) model->level = CenterTravelTruckController::LookAtHome();
    }
    // The direction comes from a bit before to a bit behind the truck. OnRoad clamps the share, so
    // at either end one half of that remains.
    const Vector3 place = OnRoad(toCity, share),
                  ahead = OnRoad(toCity, std::min(1.0f, share + 0.02f)) - OnRoad(toCity, share - 0.02f);
    truckInScene->SetLocalPosition(place);
    // A road of fewer than two points gives no direction, and the truck keeps its turn.
    if (ahead.Length() > 0.01f)
        truckInScene->SetLocalRotation(Quaternion::Euler({0, std::atan2(ahead.x, ahead.z) / DegreesToRadians, 0}));
}

// Draws two ruts from home toward the camp, which lies in the middle. `share` says how much of them is there.
static void DrawTracks(GroundMark& tracks, Vector3 home, float share) {
    // Places are shares of the way from the camp (0) to the city (1), which must not be the same
    // place. For a way of 54 the ruts start at 0.6, just inside the city's circle, and at full
    // share end at about 0.17, the edge of the camp.
    const float length = home.Length();
    const Vector3 side = Vector3{home.z, 0, -home.x} * (1 / length), wide = side * 0.45f;
    const float start = 1 - CityRadius * 0.8f / length, end = start + (CampRoom / length - start) * share;
    const Color rut = Color::Hex(0x4A3626, 0.55f);
    tracks.corners.clear();
    for (float aside : {-1.1f, 0.7f}) {
        const Vector3 a = home * end + side * aside, b = home * start + side * aside;
        for (Vector3 corner : {a, a + wide, b + wide, a, b + wide, b}) tracks.corners.push_back({corner, rut});
    }
}

void MapLand::ShowCamp(int city, int camp, Template* what, CampState state) {
    // City 2 and camp 5 give 205. Camp numbers have to stay below 100, or two camps would share a
    // key.
    const int key = city * 100 + camp;
    if (const auto* before = campsInScene.Find(key)) Destroy(*before);
    campsInScene.Remove(key);
    // Without a template the call only clears the place.
    if (!what) return;
    SceneObject& object = what->Instantiate(&Owner());
    object.SetLocalPosition(CampPlace(city, camp));
    campsInScene.Set(key, &object);
    if (state == CampState::Quiet) return;
    // The tracks hang below the camp's object, so they go when the camp is replaced, and the way
    // home is reckoned from the camp.
    GroundMark& tracks = SceneObject::Create("tracks", &object).Add<GroundMark>();
    const Vector3 home = CityPlace(city) - CampPlace(city, camp);
    const auto raid = [this, &object] {
        if (this->raid) this->raid->Instantiate(&object);
    };
    if (state != CampState::Leaving) {
        DrawTracks(tracks, home, 1);
        if (state == CampState::Raided) raid();
        return;
    }
    // The animation goes on after this call has returned, so its value is shared by the two
    // functions instead of living on the stack.
    const auto share = std::make_shared<float>(0.0f);
    Sequence leaving;
    leaving.AppendInterval(0.2f);
    leaving.Append(To([share] { return *share; },
                      [share, &tracks, home](float now) { DrawTracks(tracks, home, *share = now); }, 1, 0.6f));
    leaving.AppendCallback(raid);
    // The tracks grow for 0.6 seconds after a pause of 0.2, and then the raid appears. All of it
    // is bound to the tracks, so a camp replaced meanwhile is not touched any more.
    leaving.Play(tracks.UntilDestroyed());
}

void MapLand::ShowGreen(int city, float seconds) {
    auto& green = greens.at(static_cast<size_t>(city));
    // A city turns green once; later calls change nothing, whatever their time.
    if (green) return;
    green = &Add("green", CityPlace(city));
    SceneObject& lawn = SceneObject::Create("lawn", green.Get());
    lawn.Add<GroundMark>().SetDisc({CityRadius + 6, CityRadius + 6}, Color::Hex(0x6E9A3E, 0.85f),
                                   Color::Hex(0x6E9A3E, 0));
    constexpr float TreeRoom = 2;
    const auto things = inScene.at(static_cast<size_t>(city))->GetAllHereAndBelow<SolidModel>(true);
    const auto isBuilt = [&](Vector3 place, float height) {
        return std::ranges::any_of(things, [=](const SolidModel* thing) {
            const auto* prop = dynamic_cast<const PropModel*>(thing);
            // The place is seen from the thing's own axes, so turned houses are measured along
            // their walls, with 2 more on each side. Only what is taller than the given height
            // counts.
            const Vector3 there = thing->Owner().ToLocal(place), size = thing->Size();
            return (!prop || IsInTheWay(*prop)) && size.y > height && std::abs(there.x) < size.x / 2 + TreeRoom &&
                   std::abs(there.z) < size.z / 2 + TreeRoom;
        });
    };
    // Close behind a high house, a tree would seem to grow out of its roof.
    const auto isFree = [&](const SceneObject& tree) {
        const Vector3 place = tree.Position();
        // Besides its own spot, a tree needs nothing taller than 3 at 3 metres toward the viewer,
        // and nothing taller than 6 at 6 metres.
        return paved.IsFree(Owner().ToLocal(place), TreeRoom) && !isBuilt(place, 0) &&
               !isBuilt(place + At({0, -3}), 3) && !isBuilt(place + At({0, -6}), 6);
    };
    // The seed depends on the city alone, so its trees do not differ from one visit to the next.
    Random random(static_cast<uint64_t>(city + 50));
    for (int i = 0; i < 26 && !greenery.empty(); ++i) {
        SceneObject& tree = SceneObject::Create("tree", green.Get());
        bool hasPlace = false;
        for (int tries = 0; tries < 12 && !hasPlace; ++tries) {
            // Each tree has its own slice of the circle, a 26th of it, and strays by at most 0.4
            // of a slice. It stands 17 to 27 from the middle.
            const float angle = (static_cast<float>(i) + random.Float(-0.4f, 0.4f)) / 26 * 2 * Pi,
                        away = CityRadius - random.Float(0, 10);
            tree.SetLocalPosition({Sin(angle) * away, 0, Cos(angle) * away});
            hasPlace = isFree(tree);
        }
        // A slice without a free spot after 12 tries gets no tree.
        if (!hasPlace) continue;
        tree.Add<PropModel>([&](PropModel& prop) {
            prop.picture = greenery[static_cast<size_t>(i) % greenery.size()];
            prop.size = {3, 4.4f, 3};
        });
    }
    if (seconds <= 0) return;
    // The shrinking has to come after the planting, because isFree reads the trees' places in the
    // scene, and those would be drawn together toward the middle.
    green->SetLocalScale({0.01f, 0.01f, 0.01f});
    ScaleTo(green.Get(), 1, seconds).SetEase(Ease::OutBack).Play(green->UntilDestroyed());
}

}  // namespace dawn
