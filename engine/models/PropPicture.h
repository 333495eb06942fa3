#pragma once

#include <functional>

#include "engine/graphics/Sprite.h"
#include "engine/models/SolidModel.h"

namespace dawn {

// A picture of something that could as well stand in the world, lit as things are there:
//
//     PropPicture: { ChestIcon: { thing: "Chest", extent: [1.6, 1.2, 1.1], paint: "#3E7CB8" } }
// or of a sign, put together from a few simple solids. Named like an emoji, it is seen in its place wherever that is
// written:
//
//     PropPicture: { "🔨": { parts: [["Box", [0, 0.3, 0], [0.9, 0.35, 0.35], "#8C98A6"],
//                                   ["Drum", [0, -0.4, 0], [0.1, 1.2, 0.1], "#A8713F"]] } }
#define PICTURE_SOLIDS(X)                                                        \
    X(Box, 0)    /* width, height, depth */                                      \
    X(Drum, 1)   /* radius below, height, radius above */                        \
    X(Ball, 2)   /* its radii */                                                 \
    X(Ring, 3)   /* upright: its radius, how thick it is, how much of it, 0 for all */ \
    X(Plate, 4)  /* its outline, upright, all of which its middle sees; grown by width and height, and so deep */
NAMED_ENUM(PictureSolid, int32_t, PICTURE_SOLIDS)

class PropPicture : public Sprite {
public:
    struct Part {
        PictureSolid solid = PictureSolid::Box;
        Vector3 at, size{1, 1, 1};  // `at` is its middle
        Color color = Color::White();
        Vector3 turned;
        std::vector<Vector2> outline;
        void Describe(Fields& fields);
    };
    std::vector<Part> parts;
    Vector3 turned{0, 20, 0};  // its front looks at the viewer at 45
    PropShape thing = PropShape::Chest;
    Vector3 extent{1.6f, 1.2f, 1.1f};
    Color paint = Color::Hex(0x8D8478);
    int variant = 0;

    // Gives a function that builds it, on any thread, even if this object is gone by then.
    std::function<Mesh()> Plan() const;
    Mesh Build() const { return Plan()(); }
    uint64_t LookId() const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
