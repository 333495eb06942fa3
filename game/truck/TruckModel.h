#pragma once

#include "engine/models/SolidModel.h"

namespace dawn {

// How the truck looks: a wreck on bricks at level 1, a house on wheels from the fifth on, and all that cities have
// given it at the last one. Each level shows. It faces along its object's z.
class TruckModel : public SolidModel {
public:
    static constexpr int OwnLevels = 8, MaxLevel = 40;
    int level = 1;  // levels beyond the last one look like it: in the last city the truck grows for ever
    bool hasOpossum = false;
    Handle<Sprite> sign;

    Mesh Build() const override;
    std::function<Mesh()> Plan() const override;
    uint64_t LookId() const override { return 0x7275636BULL << 32 | static_cast<uint64_t>(level * 2 + hasOpossum); }
    Vector3 Size() const override { return {3.4f, 5, 11}; }
    Sprite* Sign() const override { return sign.Get(); }

    // Where the part that this level brings is, from the truck's own middle.
    static Vector3 PlaceOfNews(int level);

    void Describe(Fields& fields) override;
};

}  // namespace dawn
