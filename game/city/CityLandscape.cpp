#include "game/city/CityLandscape.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Fields.h"
#include "engine/models/SolidModel.h"
#include "engine/navigation/NavMesh.h"
#include "engine/random/Random.h"
#include "engine/templates/Template.h"
#include "framework/camera/CameraController.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/daynight/DayNight.h"

namespace dawn {

void Landscape::Lot::Describe(Fields& fields) { FIELDS(thing, share, ground, turns); }

void Landscape::Country::Describe(Fields& fields) { FIELDS(thing, count, sizes, room); }

void Landscape::Describe(Fields& fields) {
    FIELDS(kind, road, growth);
    FIELD(plants, AtLeast(1));
    FIELD(houseShapes, AtLeast(1));
    FIELD(walls, AtLeast(1));
    FIELD(roofs, AtLeast(1));
    FIELDS(stone, ruins, houses, containers, wrecks, lots, outskirts, light);
}

void CityLandscape::Describe(Fields& fields) {
    FIELDS(land, seed);
    FIELD(blocks, Between(1, 10));
    FIELD(block, AtLeast(10));
    FIELDS(roadWidth, country);
}

void CityLandscape::OnWake() {
    if (!land) throw InvalidOperation("a CityLandscape needs a land");
    std::vector<Vector3> taken;
    for (const auto& thing : Owner().Children()) taken.push_back(thing->LocalPosition());
    AddRoads();
    Random random(static_cast<uint64_t>(seed));
    for (int x = -blocks; x <= blocks; ++x) {
        for (int z = -blocks; z <= blocks; ++z) {
            const Vector3 middle{static_cast<float>(x) * block, 0, static_cast<float>(z) * block};
            bool isFree = true;
            for (Vector3 place : taken) isFree = isFree && Distance(place, middle) > block * 0.6f;
            if (isFree) Fill(middle, random);
            else Furnish(middle, random);
        }
    }
    AddOutskirts(random);
    Owner().Add<GroundModel>([&](GroundModel& ground) {
        ground.size = {country * 3, country * 3};
        ground.SetPlan(std::move(plan));
    });
}

// The view stays above the blocks that people build on. What lies around is there to be looked at.
void CityLandscape::OnStart() {
    auto* light = ServicesRegistry::Get<DayNightMaterialsController>();
    if (light && land && land->light) light->generalSettings.config = land->light;
    auto* camera = ServicesRegistry::Get<ICameraController>();
    if (!camera) return;
    const float reach = block * 2.8f;
    camera->Movement().SetBounds(&Add("LeftBottomBound", {-reach, 0, -reach}),
                                 &Add("RightTopBound", {reach, 0, reach}));
}

void CityLandscape::AddRoads() {
    plan = {.kind = land->kind, .road = land->road};
    const float end = End();
    for (int i = -blocks; i <= blocks + 1; ++i) {
        const float at = (static_cast<float>(i) - 0.5f) * block;
        const float far = i == 0 ? country * 1.5f : end;  // one road leads on, each way
        plan.roads.push_back({{{at, -far}, {at, far}}, roadWidth});
        plan.roads.push_back({{{-far, at}, {far, at}}, roadWidth});
    }
    Owner().Add<NavMeshSource>([end](NavMeshSource& source) { source.size = {end * 2, end * 2}; });
}

void CityLandscape::AddOutskirts(Random& random) {
    struct Taken {
        Vector3 place;
        float room;
    };
    std::vector<Taken> taken;
    // Neither in the city nor on its roads, and far enough from all others.
    auto find = [&](float room) -> std::optional<Vector3> {
        const float edge = End() + 4 + room / 2, road = -block / 2;
        for (int tries = 0; tries < 8; ++tries) {
            const Vector3 place{random.Float(-country, country), 0, random.Float(-country, country)};
            const bool isInCity = std::max(std::abs(place.x), std::abs(place.z)) < edge;
            const bool isOnRoad = std::min(std::abs(place.x - road), std::abs(place.z - road)) < room / 2 + 4;
            if (isInCity || isOnRoad || place.Length() > country) continue;
            if (std::ranges::any_of(
                    taken, [&](const Taken& other) { return Distance(other.place, place) < (other.room + room) / 2; }))
                continue;
            taken.push_back({place, room});
            return place;
        }
        return std::nullopt;
    };
    for (const Landscape::Country& country : land->outskirts) {
        for (int i = 0; country.thing && i < country.count; ++i) {
            const float size = std::round(random.Float(country.sizes.x, country.sizes.y) * 5) / 5;
            if (const auto place = find(country.room * size)) AddCountry(country, *place, size, random);
        }
    }
    for (int i = 0; i < 110; ++i) {
        if (const auto place = find(5)) AddPlant(*place, random);
    }
    for (int i = 0; i < 60; ++i) {
        const float size = static_cast<float>(random.Int(3, 9)) / 2;
        if (const auto place = find(size))
            AddSolid(PropShape::Rock, *place, {size, size * 0.7f, size}, land->stone, random.Int(0, 4));
    }
}

void CityLandscape::AddCountry(const Landscape::Country& country, Vector3 place, float size, Random& random) {
    country.thing->Instantiate(&Owner(), [&](SceneObject& thing) {
        thing.SetLocalPosition(place);
        thing.SetLocalRotation(Quaternion::Euler({0, static_cast<float>(random.Int(0, 4)) * 90, 0}));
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

// Beside what people have built.
void CityLandscape::Furnish(Vector3 middle, Random& random) {
    const float corner = block * 0.36f;
    AddSolid(PropShape::Lamp, middle + Vector3{-corner, 0, corner}, {0.5f, 4.5f, 0.5f}, Color::Hex(0x55524E));
    if (random.Float() < 0.7f) AddPlant(middle + Vector3{corner, 0, -corner}, random, 0.8f);
    if (land->growth != land->kind)
        AddPatch(middle + Vector3{corner * 0.6f, 0, -corner * 0.3f}, {9, 7}, land->growth, true);
}

void CityLandscape::Fill(Vector3 middle, Random& random) {
    float what = random.Float();
    const auto is = [&what](float share) { return (what -= share) < 0; };
    for (const Landscape::Lot& lot : land->lots) {
        if (!is(lot.share) || !lot.thing) continue;
        if (lot.ground) AddPatch(middle, {12, 11}, *lot.ground, true);
        const float turn = lot.turns ? static_cast<float>(random.Int(0, 4)) * 90 : 0;
        lot.thing->Instantiate(&Owner(), [&](SceneObject& thing) {
            thing.SetLocalPosition(middle);
            thing.SetLocalRotation(Quaternion::Euler({0, turn, 0}));
        });
        return;
    }
    if (is(land->ruins)) AddRuin(middle, random);
    else if (is(land->houses)) AddHouse(middle, random);
    else if (is(land->containers)) AddContainers(middle, random);
    else if (is(land->wrecks)) AddWrecks(middle, random);
    else AddPlants(middle, random);
}

void CityLandscape::AddRuin(Vector3 middle, Random& random) {
    static constexpr uint32_t colors[] = {0x9C8A75, 0xA9866A, 0x94918A, 0xB09A7C};
    const float reach = block * 0.32f;
    AddSolid(PropShape::Ruin, middle, {reach * 2, random.Float(4, 7), reach * 1.8f},
             Color::Hex(colors[random.Int(0, 4)]), random.Int(0, 6));
    AddPlant(middle + Vector3{-reach, 0, -reach * 1.05f}, random, 0.7f);
}

// Still stands, but nobody is at home.
void CityLandscape::AddHouse(Vector3 middle, Random& random) {
    auto any = [&random](const auto& some) {
        return some[static_cast<size_t>(random.Int(0, static_cast<int>(some.size())))];
    };
    AddPatch(middle, {12, 11}, GroundKind::Soil, true);
    Add("house", middle).Add<BuildingModel>([&](BuildingModel& house) {
        house.shape = any(land->houseShapes);
        house.size = {random.Float(7.5f, 9.5f), random.Float(4.5f, 6.5f), random.Float(6.5f, 8.5f)};
        house.walls = any(land->walls);
        house.roof = any(land->roofs);
        house.damage = random.Float(0.4f, 0.8f);
        house.isDark = true;
    });
    AddPlant(middle + Vector3{block * 0.33f, 0, -block * 0.33f}, random, 0.9f);
}

void CityLandscape::AddContainers(Vector3 middle, Random& random) {
    static constexpr uint32_t colors[] = {0xC2502F, 0xC98A2B, 0x3F7F95, 0x5E7F4E, 0xB9B2A2};
    AddPatch(middle, {11.2f, 10.4f}, GroundKind::Concrete, false);
    const int first = random.Int(0, 5);
    for (int i = 0; i < 3; ++i) {
        const Vector3 place = middle + Vector3{3.5f * static_cast<float>(i - 1), 0, random.Float(-1, 1)};
        AddSolid(PropShape::Container, place, {2.6f, 2.7f, 7}, Color::Hex(colors[(first + i) % 5]));
    }
    AddSolid(PropShape::Barrels, middle + Vector3{-3.4f, 0, -4.6f}, {1.7f, 1.2f, 1.7f}, Color::Hex(0x4E7A94));
}

void CityLandscape::AddWrecks(Vector3 middle, Random& random) {
    static constexpr uint32_t colors[] = {0xB5493A, 0xD9B24C, 0x4F87A0, 0xC9C3B4, 0x6F8F5B};
    AddPatch(middle, {11.2f, 10.8f}, GroundKind::Asphalt, false);
    for (int i = 0; i < 4; ++i) {
        if (random.Float() < 0.2f) continue;
        const Vector3 place = middle + Vector3{-4.2f + 2.8f * static_cast<float>(i), 0, random.Float(-1.8f, 0.2f)};
        AddSolid(PropShape::Car, place, {1.9f, 1.6f, 4.2f}, Color::Hex(colors[random.Int(0, 5)]), random.Int(0, 6),
                 static_cast<float>(random.Int(-2, 3)) * 6);
    }
    AddSolid(PropShape::Billboard, middle + Vector3{0, 0, 4.6f}, {7, 5, 0.3f}, Color::Hex(0xC9B48C));
}

void CityLandscape::AddPlants(Vector3 middle, Random& random) {
    const float reach = block * 0.32f;
    const auto near = [&](float share) {
        return middle + Vector3{random.Float(-reach, reach) * share, 0, random.Float(-reach, reach) * share};
    };
    if (land->growth != land->kind && random.Float() < 0.6f) {
        AddPatch(middle, {12, 11}, land->growth, true);
        if (land->growth == GroundKind::Grass && random.Float() < 0.3f)
            AddPatch(middle + Vector3{1, 0, -1}, {5, 4}, GroundKind::Water, true);
    }
    for (int i = 0; i < 7; ++i) AddPlant(near(1), random);
    for (int i = 0; i < 2; ++i) {
        const float size = random.Float(1.4f, 3);
        AddSolid(PropShape::Rock, near(0.9f), {size, size * 0.7f, size}, land->stone, random.Int(0, 9));
    }
}

}  // namespace dawn
