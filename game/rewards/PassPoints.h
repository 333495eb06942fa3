#pragma once

namespace dawn {

// Whoever runs the season's pass says what its points are good for.
class IPassPoints {
public:
    virtual ~IPassPoints() = default;
    // How many of them come as one token of the season's board. 0 as long as they lead to another level.
    virtual int PointsPerToken() const = 0;
};

// Whoever teaches for loot does so too.
class ILootUse {
public:
    virtual ~ILootUse() = default;
    // How much of it comes as one gem. 0 as long as there is something to learn.
    virtual int LootPerGem() const = 0;
};

}  // namespace dawn
