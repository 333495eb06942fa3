#include "game/city/CityLandscape.h"

#include "engine/base/Fields.h"
#include "engine/models/SolidModel.h"
#include "engine/navigation/NavMesh.h"
#include "engine/random/Random.h"

namespace dawn {

void CityLandscape::Describe(Fields& fields) {
    fields.Add("seed", seed);
    fields.Add("blocks", blocks, Between(1, 10));
    fields.Add("block", block, AtLeast(10));
    fields.Add("roadWidth", roadWidth);
    fields.Add("kind", kind);
    fields.Add("plants", plants, AtLeast(1));
    fields.Add("ruins", ruins);
    fields.Add("houses", houses);
    fields.Add("containers", containers);
    fields.Add("wrecks", wrecks);
}

void CityLandscape::OnWake() {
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
    Owner().Add<GroundModel>([&](GroundModel& ground) { ground.SetPlan(std::move(plan)); });
}

void CityLandscape::AddRoads() {
    plan = {.kind = kind};
    const float end = block * static_cast<float>(blocks + 1);
    for (int i = -blocks; i <= blocks + 1; ++i) {
        const float at = (static_cast<float>(i) - 0.5f) * block;
        plan.roads.push_back({{{at, -end}, {at, end}}, roadWidth});
        plan.roads.push_back({{{-end, at}, {end, at}}, roadWidth});
    }
    Owner().Add<NavMeshSource>([end](NavMeshSource& source) { source.size = {end * 2, end * 2}; });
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

void CityLandscape::AddSolid(PropShape shape, Vector3 place, Vector3 size, uint32_t color, int variant, float turn) {
    Add("prop", place, turn).Add<PropModel>([&](PropModel& prop) {
        prop.shape = shape;
        prop.size = size;
        prop.color = Color::Hex(color);
        prop.variant = variant;
    });
}

void CityLandscape::AddPlant(Vector3 place, Random& random, float size) {
    const Handle<Sprite>& plant = plants[static_cast<size_t>(random.Int(0, static_cast<int>(plants.size())))];
    const float height = size * random.Float(2.4f, 4.4f) * (plant ? plant->size.y / 128 : 1);
    Add("plant", place).Add<PropModel>([&](PropModel& prop) {
        prop.picture = plant;
        prop.size = {height * 0.7f, height, height * 0.7f};
    });
}

// Beside what people have built.
void CityLandscape::Furnish(Vector3 middle, Random& random) {
    const float corner = block * 0.36f;
    AddSolid(PropShape::Lamp, middle + Vector3{-corner, 0, corner}, {0.5f, 4.5f, 0.5f}, 0x55524E);
    if (random.Float() < 0.7f) AddPlant(middle + Vector3{corner, 0, -corner}, random, 0.8f);
    if (kind == GroundKind::Desert) AddPatch(middle + Vector3{corner * 0.6f, 0, -corner * 0.3f}, {9, 7}, GroundKind::Grass, true);
}

void CityLandscape::Fill(Vector3 middle, Random& random) {
    float what = random.Float();
    const auto is = [&what](float share) { return (what -= share) < 0; };
    if (is(ruins)) AddRuin(middle, random);
    else if (is(houses)) AddHouse(middle, random);
    else if (is(containers)) AddContainers(middle, random);
    else if (is(wrecks)) AddWrecks(middle, random);
    else AddPlants(middle, random);
}

void CityLandscape::AddRuin(Vector3 middle, Random& random) {
    static constexpr uint32_t colors[] = {0x9C8A75, 0xA9866A, 0x94918A, 0xB09A7C};
    const float reach = block * 0.32f;
    AddSolid(PropShape::Ruin, middle, {reach * 2, random.Float(4, 7), reach * 1.8f}, colors[random.Int(0, 4)], random.Int(0, 6));
    AddPlant(middle + Vector3{-reach, 0, -reach * 1.05f}, random, 0.7f);
}

// Still stands, but nobody is at home.
void CityLandscape::AddHouse(Vector3 middle, Random& random) {
    static constexpr BuildingShape shapes[] = {BuildingShape::Block, BuildingShape::Hall, BuildingShape::Workshop};
    static constexpr uint32_t walls[] = {0xB0A28A, 0xA77F62, 0x8E9A93, 0xBBA06E}, roofs[] = {0x7D4B3C, 0x5F6E72, 0x6B6A4C};
    AddPatch(middle, {12, 11}, GroundKind::Soil, true);
    Add("house", middle).Add<BuildingModel>([&](BuildingModel& house) {
        house.shape = shapes[random.Int(0, 3)];
        house.size = {random.Float(7.5f, 9.5f), random.Float(4.5f, 6.5f), random.Float(6.5f, 8.5f)};
        house.walls = Color::Hex(walls[random.Int(0, 4)]);
        house.roof = Color::Hex(roofs[random.Int(0, 3)]);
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
        AddSolid(PropShape::Container, place, {2.6f, 2.7f, 7}, colors[(first + i) % 5]);
    }
    AddSolid(PropShape::Barrels, middle + Vector3{-3.4f, 0, -4.6f}, {1.7f, 1.2f, 1.7f}, 0x4E7A94);
}

void CityLandscape::AddWrecks(Vector3 middle, Random& random) {
    static constexpr uint32_t colors[] = {0xB5493A, 0xD9B24C, 0x4F87A0, 0xC9C3B4, 0x6F8F5B};
    AddPatch(middle, {11.2f, 10.8f}, GroundKind::Asphalt, false);
    for (int i = 0; i < 4; ++i) {
        if (random.Float() < 0.2f) continue;
        const Vector3 place = middle + Vector3{-4.2f + 2.8f * static_cast<float>(i), 0, random.Float(-1.8f, 0.2f)};
        AddSolid(PropShape::Car, place, {1.9f, 1.6f, 4.2f}, colors[random.Int(0, 5)], random.Int(0, 6), static_cast<float>(random.Int(-2, 3)) * 6);
    }
    AddSolid(PropShape::Billboard, middle + Vector3{0, 0, 4.6f}, {7, 5, 0.3f}, 0xC9B48C);
}

void CityLandscape::AddPlants(Vector3 middle, Random& random) {
    const float reach = block * 0.32f;
    const auto near = [&](float share) {
        return middle + Vector3{random.Float(-reach, reach) * share, 0, random.Float(-reach, reach) * share};
    };
    if (kind == GroundKind::Desert && random.Float() < 0.6f) {
        AddPatch(middle, {12, 11}, GroundKind::Grass, true);
        if (random.Float() < 0.3f) AddPatch(middle + Vector3{1, 0, -1}, {5, 4}, GroundKind::Water, true);
    }
    for (int i = 0; i < 7; ++i) AddPlant(near(1), random);
    for (int i = 0; i < 2; ++i) {
        const float size = random.Float(1.4f, 3);
        AddSolid(PropShape::Rock, near(0.9f), {size, size * 0.7f, size}, 0xA79C8C, random.Int(0, 9));
    }
}

}  // namespace dawn
