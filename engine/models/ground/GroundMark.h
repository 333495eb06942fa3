#pragma once

#include "engine/graphics/Renderer.h"

namespace dawn {

// Something painted on the ground, below all that stands there: a ring around a place, the reach of a blow. One in the
// air lies over everything instead: the trace of a shot, a bar over somebody's head.
class GroundMark : public Renderer {
public:
    struct Corner {
        Vector3 place;  // from its object
        Color color;
    };
    std::vector<Corner> corners;  // three for each triangle
    bool isInAir = false;
    bool isLight = false;  // shows as far as it is dark
    bool isRound = false;  // looks the same however it is turned

    // Makes it an ellipse whose middle and edge have these colours.
    void SetDisc(Vector2 radius, Color middle, Color edge);
    // Adds a piece with four corners, in their order around it, each with its colour.
    void AddQuad(const Corner& a, const Corner& b, const Corner& c, const Corner& d);

    Bounds WorldBounds() const override;
    void Describe(Fields& fields) override;
};

// What a lamp throws into the dark, to one side or to two: the beam of a lighthouse.
class LightBeam : public GroundMark {
public:
    float length = 80, spread = 16;  // metres and degrees
    int sides = 2;
    Color color = Color::Hex(0xFFF0C0, 0.45f);

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
};

// The sky behind all that stands there, where one looks as far as the horizon. It stands on its object, and mist lies
// on the ground before it.
class Horizon : public GroundMark {
public:
    Vector2 size{120, 24};
    float mist = 6;          // metres
    std::vector<Color> sky;  // its colours from the ground upwards

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
};

}  // namespace dawn
