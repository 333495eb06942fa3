/*
 * Builds models into meshes and compares them, to prove that a change of tier, size, colour or
 * condition can be seen. HasMore compares faces for the tier test and for ExpectPlansToFollow,
 * which also checks the look ids and runs each plan after its model is gone. The water tower test
 * compares heights instead.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <ranges>

#include "engine/models/SolidModel.h"

namespace dawn {
namespace {

// Whether it has faces that the other one hasn't.
bool HasMore(const Mesh& mesh, const Mesh& before) {
    // A face that moved or changed its colour counts as more, while a mesh that only lost faces
    // does not. The search stops at the first face without a match, so it ends early when added
    // faces come last.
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
            // Each tier is held against the one built just before it, so a tier that adds nothing
            // fails even if it differs from the first.
            before = std::move(now);
        }
    }
}

TEST(BuildingModelTest, AStoreyStandsOnAWaterTower) {
    BuildingModel model;
    model.shape = BuildingShape::WaterTower;
    model.size = {8, 12, 7};
    const auto height = [&](int tier) {
        model.tier = tier;
        float highest = 0;
        for (const Mesh::Triangle& triangle : model.Build().triangles)
            for (const Vector3& corner : triangle.corners) highest = std::max(highest, corner.y);
        return highest;
    };
    EXPECT_GT(height(6), height(5) + 2);
}

// What has another look needs another picture, and its plan must know why.
template <class Model>
void ExpectPlansToFollow(std::initializer_list<std::function<void(Model&)>> changes) {
    Model plain;
    // Both models start from the same shape, so that they differ only by the one change under
    // test.
    plain.shape = decltype(plain.shape)(1);
    for (size_t i = 0; i < changes.size(); ++i) {
        std::function<Mesh()> plan;
        {
            // The model dies with this block and the plan is called after it, so a plan that
            // merely pointed to its model would fail here.
            Model model;
            model.shape = plain.shape;
            changes.begin()[i](model);
            EXPECT_NE(model.LookId(), plain.LookId()) << i;
            plan = model.Plan();
        }
        EXPECT_TRUE(HasMore(plan(), plain.Build())) << i;
    }
}

TEST(SolidModelTest, IsBuiltAsItWasEvenWhenItIsGone) {
    ExpectPlansToFollow<BuildingModel>({[](auto& it) { it.shape = BuildingShape::Tanks; },
                                        [](auto& it) { it.size = {12, 7, 9}; }, [](auto& it) { it.tier = 5; },
                                        [](auto& it) { it.walls = Color::White(); },
                                        [](auto& it) { it.roof = Color::White(); },
                                        [](auto& it) { it.scaffolding = 0.5f; }, [](auto& it) { it.damage = 0.5f; }});
    ExpectPlansToFollow<PropModel>({[](auto& it) { it.shape = PropShape::Crates; },
                                    [](auto& it) { it.size = {2, 2, 2}; }, [](auto& it) { it.color = Color::White(); },
                                    [](auto& it) { it.variant = 3; }});
}

}  // namespace
}  // namespace dawn
