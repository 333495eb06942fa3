#pragma once

#include "engine/models/SolidModel.h"

namespace dawn {

#define RAIDER_SHAPES(X) X(Buggy, 0) X(Bike, 1) X(Pickup, 2) X(Ram, 3) X(Wheel, 4) X(Gun, 5) X(Hauler, 6)
NAMED_ENUM(RaiderShape, int32_t, RAIDER_SHAPES)

// What drives on the road and wants the truck: welded from what others have lost. It faces along its object's z.
class RaiderModel : public SolidModel {
public:
    RaiderShape shape = RaiderShape::Buggy;
    Color paint = Color::Hex(0xB5482F);
    bool isBurnt = false;

    Mesh Build() const override;
    std::function<Mesh()> Plan() const override;
    uint64_t LookId() const override;
    Vector3 Size() const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
