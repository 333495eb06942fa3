#pragma once

#include "engine/models/ground/GroundMark.h"
#include "framework/presentation/Effects.h"

namespace dawn {

struct AreaSelector;

// A flat sector with a border along all its edges, around the origin and to both sides of +z. Its outer radius is 1.
struct MeshGenerator {
    struct Vertex {
        Vector3 place;
        // Across: 0 to 1 from one straight edge to the other. Along: 0 at the outer border to 1 at the hole in the
        // middle.
        Vector2 uv;
    };
    static constexpr float OFFSET_PERCENT_FROM_CENTER = 0.05f;  // the radius of that hole

    // Three vertices for each triangle. The angle is in degrees, the border a share of the radius.
    static std::vector<Vertex> Generate(float angle, float borderWidthPercent);
};

// The reach of a skill, painted on the ground.
void ShowArea(GroundMark& mark, const AreaSelector& area, Color color);

// On an effect's template: shows the area of the skill in its context, and lets it fade.
class SkillAreaHandler : public VisualEffectHandler, public IUpdated {
public:
    Handle<GroundMark> mark;
    Color color = Color::Hex(0xFF9C3C);
    float duration = 0.7f;

    void OnPlay(const IContext& context) override;
    void Update() override;
    void Describe(Fields& fields) override;

private:
    float left = 0;
};

}  // namespace dawn
