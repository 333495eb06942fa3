#pragma once

#include <optional>
#include <vector>

#include "engine/templates/Template.h"

namespace dawn {

// The same thing many times: lamps along a road, poles and the wire between them, a wall. Places are x and z.
//
//     { thing: "StreetLamp", at: [[-18, -4], [18, -4, 90]] }                     // the third number turns it
//     { thing: "StreetLamp", lines: [[[-20, -80], [0, 0], [16, 70]]], every: 14 }
//     { thing: "PowerPole", between: "PowerWire", lines: [[[-18, -16], [-30, -36], [-34, -62]]] }
struct CityThings {
    struct Spot {
        float x = 0, z = 0, turn = 0;
        void Describe(Fields& fields);
    };
    Handle<Template> thing;    // on a line it looks along it
    Handle<Template> between;  // its first PropModel gets as long as it needs to be along its x
    std::vector<Spot> at;
    std::vector<std::vector<Vector2>> lines;
    float every = 0;            // so many metres on a line, instead of at each of its points
    float turn = 0;             // of each thing, in degrees
    Vector2 sizes{1, 1};        // from x to y
    int variants = 1;           // of its first PropModel, which take turns
    std::vector<Color> colors;  // the colours that its first PropModel takes in turn
    float height = 0;

    void Place(SceneObject& city, int seed) const;
    void Describe(Fields& fields);
};

// A soft line through all points, with one at least every so many metres. Two points are a straight line.
std::vector<Vector2> SmoothLine(const std::vector<Vector2>& points, float every = 4);

}  // namespace dawn
