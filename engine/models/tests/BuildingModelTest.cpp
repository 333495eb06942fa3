#include <gtest/gtest.h>

#include <algorithm>
#include <ranges>

#include "engine/models/SolidModel.h"

namespace dawn {
namespace {

// Whether it has faces that the other one hasn't.
bool HasMore(const Mesh& mesh, const Mesh& before) {
    return std::ranges::any_of(mesh.triangles | std::views::reverse, [&](const Mesh::Triangle& triangle) {
        return std::ranges::none_of(before.triangles, [&](const Mesh::Triangle& other) {
            return triangle.corners == other.corners && triangle.color == other.color;
        });
    });
}

TEST(BuildingModelTest, EveryTierOfEveryHouseShows) {
    for (const EnumName& shape : EnumNamesOf(BuildingShape())) {
        BuildingModel model;
        model.shape = static_cast<BuildingShape>(shape.value);
        if (model.shape == BuildingShape::Site) continue;
        Mesh before = model.Build();
        for (model.tier = 2; model.tier <= BuildingModel::MaxTier; ++model.tier) {
            Mesh now = model.Build();
            EXPECT_TRUE(HasMore(now, before)) << shape.name << " at tier " << model.tier;
            before = std::move(now);
        }
    }
}

}  // namespace
}  // namespace dawn
