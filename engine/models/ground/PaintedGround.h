#pragma once

#include "engine/models/ground/GroundPlan.h"

namespace dawn {

// The direction from which the ground is seen. A wall shows the side that looks there, and hides what lies behind it.
struct GroundSight {
    Vector2 ahead{0.70711f, 0.70711f};
    float perMetre = 1.732f;  // metres of the ground that a metre of a wall hides; 0 from straight above
};

// A plan, measured once so that many places can be asked for their colour: with an area only places in it.
class PaintedGround {
public:
    explicit PaintedGround(const GroundPlan& plan, GroundSight sight = {}, const Rect* area = nullptr);
    Color At(Vector2 place) const;
    // Metres from the edge of all patches and roads together, less than 0 beside them.
    float Inside(Vector2 place) const;

private:
    struct OnLine {
        float aside = 1e9f, along = 0;
        Vector2 at, way;  // the nearest place, and where the line leads there
    };
    // A line that is measured from many places.
    class Line {
    public:
        explicit Line(const std::vector<Vector2>& points, const Rect* area = nullptr, float reach = 0);
        OnLine Nearest(Vector2 place) const;
        float Aside(Vector2 place) const;

    private:
        struct Part {
            Vector2 from, way;
            float length, before;
        };
        std::vector<Part> parts;
    };
    struct Band {
        const GroundPlan::Road* road;
        Line line;
    };
    struct Shape {
        const GroundPlan::Patch* patch;
        Line line;
        Vector2 half, turn;  // for a shape without a line: half its size, and the cosine and sine of its turn
        float Inside(Vector2 place, const GroundSight& sight) const;
    };
    // Where a place lies at the edge of a shape.
    struct Edge {
        float along;
        Vector2 out;
    };
    struct Top {
        float inside = -1e9f;
        const Shape* shape = nullptr;
    };

    Color Once(Vector2 place) const;
    Color Covered(Color color, const std::vector<Shape>& by, const GroundSpot& spot) const;
    Color WithBand(Color below, const Shape& band, const GroundSpot& spot) const;
    Color WithRoads(Color below, const GroundSpot& spot) const;
    Color WithTrack(Color below, const GroundSpot& spot, float inside, float aside) const;

    Top Highest(Vector2 place) const;
    float InsideRaised(Vector2 place) const { return Highest(place).inside; }
    Edge EdgeAt(const Shape& shape, Vector2 place) const;
    Color OnTop(const Top& top, const GroundSpot& spot) const;
    Color BelowEdge(Vector2 place, float inside) const;
    Color CliffOf(const Shape& shape, Vector2 edge, float deep, Color haze) const;
    Color WallBehind(const Shape& hollow, Vector2 edge, float up) const;

    const GroundPlan& plan;
    GroundSight sight;
    std::vector<Shape> below, raised, above;
    std::vector<Band> roads;
    float height = 0;  // of the raised ground
};

}  // namespace dawn
