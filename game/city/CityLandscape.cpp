#include "game/city/CityLandscape.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Fields.h"
#include "engine/frame/Application.h"
#include "engine/models/SolidModel.h"
#include "engine/models/ground/PaintedGround.h"
#include "engine/navigation/NavMesh.h"
#include "engine/random/Random.h"
#include "engine/templates/Template.h"
#include "framework/camera/CameraController.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/daynight/DayNight.h"
#include "game/city/TakenGround.h"

namespace dawn {

void Landscape::Country::Describe(Fields& fields) { FIELDS(thing, count, sizes, room); }

void Landscape::Describe(Fields& fields) {
    FIELDS(kind, road, growth);
    FIELD(plants, AtLeast(1));
    FIELDS(stone, houses, outskirts, isWild, light);
}

void CityLandscape::Describe(Fields& fields) {
    FIELD(land, Required());
    FIELDS(seed, reach, below);
    FIELD(grounds, AtLeast(1));
    FIELDS(details, roads, things, country);
    // For the hours of a place: see TimeOfDayHandler.
    const auto withAir = [&fields](const char* action, void (DayNightMaterialsController::*act)()) {
        fields.AddAction(action, [act] {
            if (auto* air = ServicesRegistry::Get<DayNightMaterialsController>()) (air->*act)();
        });
    };
    withAir("EnableFog", &DayNightMaterialsController::EnableFog);
    withAir("DisableFog", &DayNightMaterialsController::DisableFog);
}

void CityLandscape::OnWake() {
    const GroundPlan own = LayGrounds();
    const PaintedGround city(own);
    for (BuildingModel* house : Owner().GetAllHereAndBelow<BuildingModel>(true)) house->style = land->houses;
    for (size_t i = 0; i < things.size(); ++i) things[i].Place(Owner(), seed + static_cast<int>(i));
    Random random(static_cast<uint64_t>(seed));
    AddOutskirts(city, random);
    AddWalks(city);
    AddObstacles(city);
    Owner().Add<GroundModel>([&](GroundModel& ground) {
        ground.size = {country * 3, country * 3};
        ground.SetPlan(std::move(plan));
    });
}

void CityLandscape::OnStart() {
    auto* light = ServicesRegistry::Get<DayNightMaterialsController>();
    if (light && land && land->light) light->generalSettings.config = land->light;
    // The next place has an air of its own.
    if (light)
        UntilDestroyed().Add(Subscription([air = Handle(light)] {
            if (air) air->DisableFog();
        }));
    auto* camera = ServicesRegistry::Get<ICameraController>();
    if (!camera) return;
    leftBottom = &Add("LeftBottomBound", {});
    rightTop = &Add("RightTopBound", {});
    Application::Get().windowSize.Stream().Subscribe(UntilDestroyed(), [this, camera = Handle(camera)] {
        if (camera) SetBounds(*camera);
    });
    camera->Movement().SetBounds(leftBottom.Get(), rightTop.Get());
}

// The view stays above the city. Where it sees more than that, the city is in its middle.
void CityLandscape::SetBounds(CameraController& camera) {
    constexpr float Display = 60;  // what lies at the very end can be pulled out from under the buttons
    const float widest = camera.Zoom().MaxZoom(), pitch = camera.Owner().Rotation().EulerAngles().x;
    const Vector3 far{std::max(reach.x, widest * camera.Camera().Aspect()) + 1, 0,
                      std::max(reach.y + Display, widest / std::abs(Sin(pitch * DegreesToRadians)) + 1)};
    leftBottom->SetLocalPosition(-far);
    rightTop->SetLocalPosition(far);
}

GroundPlan CityLandscape::LayGrounds() {
    const float turn = Owner().Rotation().EulerAngles().y;
    const auto inWorld = [this](Vector2 place) {
        const Vector3 there = Owner().ToWorld({place.x, 0, place.y});
        return Vector2{there.x, there.z};
    };
    const auto lineInWorld = [&](std::vector<Vector2>& points) {
        points = SmoothLine(points);
        std::ranges::transform(points, points.begin(), inWorld);
    };
    const auto add = [&](std::vector<GroundPlan::Patch>& patches, std::vector<GroundPlan::Patch>& to) {
        for (GroundPlan::Patch patch : patches) {
            patch.at = inWorld(patch.at);
            lineInWorld(patch.points);
            patch.turn += turn;
            to.push_back(std::move(patch));
        }
    };
    plan = {.kind = land->kind, .road = land->road, .roads = roads};
    for (GroundPlan::Road& road : plan.roads) lineInWorld(road.points);
    GroundPlan own{.roads = plan.roads};
    add(grounds, own.patches);
    add(below, plan.patches);
    plan.patches.insert(plan.patches.end(), own.patches.begin(), own.patches.end());
    add(details, plan.patches);
    return own;
}

// Lays the ground that people walk on, in strips as long as it.
void CityLandscape::AddWalks(const PaintedGround& city) {
    constexpr float Wide = 2.5f, Step = 1.25f, Edge = 0.6f;
    for (float x = -reach.x + Wide / 2; x < reach.x; x += Wide) {
        std::optional<float> from;
        for (float z = -reach.y; z <= reach.y + Step; z += Step) {
            const Vector3 there = Owner().ToWorld({x, 0, z});
            const bool isGround = z <= reach.y && city.Inside({there.x, there.z}) > Edge;
            if (isGround && !from) from = z;
            if (isGround || !from) continue;
            const Vector2 strip{Wide + 0.1f, z - *from};
            Add("walk", {x, 0, (z - Step + *from) / 2}).Add<NavMeshSource>([strip](NavMeshSource& source) {
                source.size = strip;
            });
            from.reset();
        }
    }
}

bool CityLandscape::IsInTheWay(const PropModel& thing) {
    switch (thing.shape) {
        case PropShape::Wire:
        case PropShape::Bulbs:
        case PropShape::Gate:
        case PropShape::SteelGate:
        case PropShape::Crane:
        case PropShape::Pier:
        case PropShape::RoadSign:
        case PropShape::Rope:
        case PropShape::Gull: return false;
        case PropShape::Picture: return thing.size.y > 3;
        default: return thing.size.y > 0.8f && std::max(thing.size.x, thing.size.z) > 1.5f;
    }
}

void CityLandscape::AddObstacles(const PaintedGround& city) {
    for (PropModel* thing : Owner().GetAllHereAndBelow<PropModel>(true)) {
        SceneObject& object = thing->Owner();
        if (!IsInTheWay(*thing) || object.GetAbove<BuildingModel>() || object.Position().y < -1) continue;
        if (const Vector3 at = object.Position(); city.Inside({at.x, at.z}) < -2) continue;
        object.Add<NavMeshObstacle>([thing](NavMeshObstacle& obstacle) {
            obstacle.size = thing->size;
            obstacle.center = {0, thing->size.y / 2, 0};
        });
    }
    for (const GroundPlan::Patch& patch : details) {
        if (patch.kind != GroundKind::Water) continue;
        Add("pool", {patch.at.x, 0, patch.at.y}, -patch.turn).Add<NavMeshObstacle>([&patch](NavMeshObstacle& obstacle) {
            obstacle.size = Vector3{patch.size.x, 2, patch.size.y} * 0.8f;
        });
    }
}

// ---- the open country ----

void CityLandscape::AddOutskirts(const PaintedGround& city, Random& random) {
    TakenGround taken;
    float height = 0, hidden = 0;  // of the city above the country, and the metres that a wall shows or hides
    for (const GroundPlan::Patch& ground : grounds) {
        height = std::max(height, ground.height);
        hidden = std::max(hidden, std::abs(ground.height) * GroundSight().perMetre);
    }
    const auto isCity = [&](Vector3 place, float room) {
        for (float before = 0; before <= hidden; before += 3) {
            const Vector3 there = Owner().ToWorld(place - Vector3{0, 0, before});
            if (city.Inside({there.x, there.z}) > -room / 2 - 2) return true;
        }
        return false;
    };
    for (const auto& thing : Owner().Children()) {
        const auto* solid = thing->Get<SolidModel>();
        if ((!solid && thing->Get<Renderer>())) continue;
        const Vector3 place{thing->LocalPosition().x, 0, thing->LocalPosition().z};
        const float room = solid ? std::max(solid->Size().x, solid->Size().z) : 14;
        taken.Take(place, room / 2 + 1);
        if (thing->Get<BuildingModel>()) taken.Take(place - Vector3{0, 0, 11}, room / 2 + 4);  // nothing hides a house
    }
    // Outside of the city, and far enough from all others.
    auto find = [&](float room) -> std::optional<Vector3> {
        for (int tries = 0; tries < 8; ++tries) {
            const Vector3 place{random.Float(-country, country), 0, random.Float(-country, country)};
            if (place.Length() > country || !taken.IsFree(place, room / 2) || isCity(place, room)) continue;
            taken.Take(place, room / 2);
            return place - Vector3{0, height, 0};
        }
        return std::nullopt;
    };
    for (const Landscape::Country& country : land->outskirts) {
        for (int i = 0; country.thing && i < country.count; ++i) {
            const float size = std::round(random.Float(country.sizes.x, country.sizes.y) * 5) / 5;
            if (const auto place = find(country.room * size)) AddCountry(country, *place, size, random);
        }
    }
    for (int i = 0; i < 110 && land->isWild; ++i) {
        if (const auto place = find(5)) AddPlant(*place, random);
    }
    for (int i = 0; i < 60 && land->isWild; ++i) {
        const float size = static_cast<float>(random.Int(3, 9)) / 2;
        if (const auto place = find(size))
            AddSolid(PropShape::Rock, *place, {size, size * 0.7f, size}, land->stone, random.Int(0, 4));
    }
}

void CityLandscape::AddCountry(const Landscape::Country& country, Vector3 place, float size, Random& random) {
    country.thing->Instantiate(&Owner(), [&](SceneObject& thing) {
        thing.SetLocalPosition(place);
        thing.SetRotation(Quaternion::Euler({0, static_cast<float>(random.Int(0, 4)) * 90, 0}));
        thing.SetLocalScale({size, size, size});
    });
}

void CityLandscape::AddPatch(Vector3 middle, Vector2 size, GroundKind of, bool isRound) {
    plan.patches.push_back({{middle.x, middle.z}, size, of, isRound});
}

SceneObject& CityLandscape::Add(const char* name, Vector3 place, float turn) {
    SceneObject& object = SceneObject::Create(name, &Owner());
    object.SetLocalPosition(place);
    if (turn != 0) object.SetLocalRotation(Quaternion::Euler({0, turn, 0}));
    return object;
}

void CityLandscape::AddSolid(PropShape shape, Vector3 place, Vector3 size, Color color, int variant, float turn) {
    Add("prop", place, turn).Add<PropModel>([&](PropModel& prop) {
        prop.shape = shape;
        prop.size = size;
        prop.color = color;
        prop.variant = variant;
    });
}

void CityLandscape::AddPlant(Vector3 place, Random& random, float size) {
    const Handle<Sprite>& plant =
        land->plants[static_cast<size_t>(random.Int(0, static_cast<int>(land->plants.size())))];
    const float height = size * random.Float(2.4f, 4.4f) * (plant ? plant->size.y / 128 : 1);
    Add("plant", place).Add<PropModel>([&](PropModel& prop) {
        prop.picture = plant;
        prop.size = {height * 0.7f, height, height * 0.7f};
    });
}

}  // namespace dawn
