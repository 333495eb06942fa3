#pragma once

#include <span>

#include "engine/models/Mesh.h"
#include "engine/models/figures/FigureLook.h"

// How figures are modelled. All is in metres for somebody of common height, who looks to +z with his right hand at +x.
namespace dawn {

inline constexpr Color Steel = Color::Hex(0x939CA6), Dark = Color::Hex(0x33302F), Wood = Color::Hex(0x9A6B3F),
                       Brass = Color::Hex(0xCFA145), Leather = Color::Hex(0x6B4630), White = Color::Hex(0xF4EFE4),
                       Red = Color::Hex(0xC23B2E), Black = Color::Hex(0x221D1C);

// A place on a body, and how what hangs there is turned.
struct Joint {
    Vector3 at;
    Quaternion turn;

    Joint Then(Vector3 offset, Quaternion further = {}) const { return {at + turn * offset, turn * further}; }
};

inline Quaternion About(float degrees, Vector3 axis) { return Quaternion::AngleAxis(degrees, axis); }
inline constexpr Vector3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1};

// Puts together one figure in one pose: Sculptor.cpp has bodies, Heads.cpp faces, hair and hats, Carried.cpp what
// hands and backs carry, Animals.cpp the rest.
class Sculptor {
public:
    Sculptor(const FigureBody& look, const Pose& pose, FigureTool tool, FigureTool leftTool, bool isNear)
        : look(look), pose(pose), tool(tool), leftTool(leftTool), isNear(isNear) {
        made.all.reserve(160);
    }

    std::vector<BodyPart> Person();
    std::vector<BodyPart> Animal();
    std::vector<BodyPart> PiggyBank();

private:
    // Places all that is added from now on at a joint.
    void At(const Joint& joint, Vector3 grown = {1, 1, 1}) { made.Place(joint.at * size, joint.turn, grown * size); }
    void Ball(Vector3 at, Vector3 radii, Color color) { made.AddBall(at, radii, color); }
    void Limb(Vector3 from, Vector3 to, float radius, float end, Color color) {
        made.AddLimb(from, to, radius, end, color);
    }
    void Rod(Vector3 from, Vector3 to, float radius, Color color) { made.AddLimb(from, to, radius, radius, color); }
    void Turned(Vector3 at, std::initializer_list<Vector2> outline, Color color) {
        made.AddTurned(at, std::span(outline.begin(), outline.size()), color);
    }
    void Block(Vector3 at, Vector3 extents, Color color) { made.AddBox(at, extents, color); }

    void Torso();
    void AtSkirt(float flat);
    void Legs();
    void Arm(float side);
    void Head();
    void Eyes();
    void Hair();
    void Beard();
    void Hat();
    void FaceWear();
    void Back();
    void Hold(FigureTool held, const Joint& hand, float side);
    void HoldBefore(FigureTool held);

    const FigureBody& look;
    const Pose& pose;
    const FigureTool tool, leftTool;
    const bool isNear;  // enough to see eyes
    BodyParts made;
    float size = 1;

    float waist = 1, chest = 1, arm = 1, head = 1.1f;
    Joint hips, spine, skull;
};

}  // namespace dawn
