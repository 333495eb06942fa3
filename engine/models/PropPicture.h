#pragma once

#include "engine/graphics/Sprite.h"
#include "engine/models/SolidModel.h"

namespace dawn {

// A picture of something that could as well stand in the world, lit as things are there:
//
//     PropPicture: { ChestIcon: { thing: "Chest", extent: [1.6, 1.2, 1.1], paint: "#3E7CB8" } }
class PropPicture : public Sprite {
public:
    PropShape thing = PropShape::Chest;
    Vector3 extent{1.6f, 1.2f, 1.1f};
    Color paint = Color::Hex(0x8D8478);
    int variant = 0;

    Mesh Build() const;
    uint64_t LookId() const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
