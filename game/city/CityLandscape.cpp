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
    fields.Add("containers", containers);
}

void CityLandscape::OnWake() {
    std::vector<Vector3> taken;
    for (const auto& thing : Owner().Children()) taken.push_back(thing->LocalPosition());
    LayGround();
    Random random(static_cast<uint64_t>(seed));
    for (int x = -blocks; x <= blocks; ++x) {
        for (int z = -blocks; z <= blocks; ++z) {
            const Vector3 middle{static_cast<float>(x) * block, 0, static_cast<float>(z) * block};
            bool isFree = true;
            for (Vector3 place : taken) isFree = isFree && Distance(place, middle) > block * 0.6f;
            if (isFree) Fill(middle, random);
            else AddSolid(PropShape::Lamp, middle + Vector3{-block * 0.37f, 0, -block * 0.37f}, {0.5f, 4.5f, 0.5f}, 0x55524E, 0);
        }
    }
}

void CityLandscape::LayGround() {
    GroundPlan plan;
    plan.kind = kind;
    const float end = block * static_cast<float>(blocks + 1);
    for (int i = -blocks; i <= blocks + 1; ++i) {
        const float at = (static_cast<float>(i) - 0.5f) * block;
        plan.roads.push_back({{{at, -end}, {at, end}}, roadWidth});
        plan.roads.push_back({{{-end, at}, {end, at}}, roadWidth});
    }
    Owner().Add<GroundModel>([&](GroundModel& ground) { ground.SetPlan(std::move(plan)); });
    Owner().Add<NavMeshSource>([end](NavMeshSource& source) { source.size = {end * 2, end * 2}; });
}

SceneObject& CityLandscape::Add(const char* name, Vector3 place) {
    SceneObject& object = SceneObject::Create(name, &Owner());
    object.SetLocalPosition(place);
    return object;
}

void CityLandscape::AddSolid(PropShape shape, Vector3 place, Vector3 size, uint32_t color, int variant) {
    Add("prop", place).Add<PropModel>([&](PropModel& prop) {
        prop.shape = shape;
        prop.size = size;
        prop.color = Color::Hex(color);
        prop.variant = variant;
    });
}

void CityLandscape::Fill(Vector3 middle, Random& random) {
    const float reach = block * 0.32f;
    const auto near = [&](float share) {
        return middle + Vector3{random.Float(-reach, reach) * share, 0, random.Float(-reach, reach) * share};
    };
    const float what = random.Float();
    if (what < ruins) {
        AddSolid(PropShape::Ruin, middle, {reach * 2, random.Float(4, 7), reach * 1.8f}, 0x83796C, random.Int(0, 5));
        return;
    }
    if (what < ruins + containers) {
        static constexpr uint32_t colors[] = {0xC2502F, 0xC98A2B, 0x3F7F95};
        for (int i = 0; i < 3; ++i) {
            const Vector3 place = middle + Vector3{3.5f * static_cast<float>(i - 1), 0, 0};
            AddSolid(PropShape::Container, place, {2.6f, 2.7f, 7}, colors[i], 0);
        }
        return;
    }
    for (int i = 0; i < 6; ++i) {
        const Handle<Sprite>& plant = plants[static_cast<size_t>(random.Int(0, static_cast<int>(plants.size())))];
        const float height = random.Float(2.4f, 4.4f) * (plant ? plant->size.y / 128 : 1);
        Add("plant", near(1)).Add<PropModel>([&](PropModel& prop) {
            prop.picture = plant;
            prop.size = {height * 0.7f, height, height * 0.7f};
        });
    }
    for (int i = 0; i < 2; ++i) {
        const float size = random.Float(1.4f, 3);
        AddSolid(PropShape::Rock, near(0.9f), {size, size * 0.7f, size}, 0x958C80, random.Int(0, 9));
    }
}

}  // namespace dawn
