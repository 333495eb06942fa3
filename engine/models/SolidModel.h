#pragma once

#include <functional>
#include <tuple>

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"
#include "engine/models/Mesh.h"

namespace dawn {

class Types;

// Something that stands in the world, in a shape that is computed from few values. Content gives an object its look so:
//
//     Template: {
//         Canteen: { with: [
//             { class: "BuildingModel", shape: "Hall", size: [10, 6, 8], roof: "#B5453C", sign: "🍲" },
//         ] } }
class SolidModel : public Renderer {
public:
    virtual Mesh Build() const = 0;
    // Gives a function that builds it, on any thread, even if this object is gone by then.
    virtual std::function<Mesh()> Plan() const = 0;
    // A number that all models share that look alike: those are drawn only once.
    virtual uint64_t LookId() const = 0;
    virtual Vector3 Size() const = 0;
    // The picture that floats above it; most have none.
    virtual Sprite* Sign() const { return nullptr; }
    virtual float SignHeight() const { return Size().y; }
    // Shows how its object leans, and not only where it looks: for the few that turn over, such as a mill's sails.
    virtual bool Leans() const { return false; }

    Bounds WorldBounds() const override;

protected:
    // Plans to build another model with the same values: name all fields that its shape depends on.
    template <class Model, class... Values>
    std::function<Mesh()> PlanWith(Values Model::*... fields) const {
        const auto& own = static_cast<const Model&>(*this);
        return [=, values = std::tuple(own.*fields...)] {
            Model same;
            std::apply([&](const Values&... value) { ((same.*fields = value), ...); }, values);
            return same.Build();
        };
    }
};

#define BUILDING_SHAPES(X)                                                                                         \
    X(Block, 0) X(Hall, 1) X(Greenhouse, 2) X(Tanks, 3) X(Generator, 4) X(Keep, 5) X(Pump, 6) X(Watchtower, 7)       \
    X(WaterTower, 8) X(Hospital, 9) X(Tents, 10) X(Mast, 11) X(Workshop, 12) X(Dome, 13) X(Site, 14) X(Shelters, 15) \
    /* of one kind of place each: see BuildingParts.h */                                                          \
    X(Steamer, 40) X(Lighthouse, 41) X(Hulk, 42) X(Furnace, 43) X(Forge, 44) X(Reactor, 45) X(Burrow, 46) X(Spire, 47) \
    X(Perch, 48) X(Cookhouse, 49) X(LoomHouse, 50) X(Windmill, 51) X(Beacon, 52) X(BatteryHouse, 53) \
    X(RadioHouse, 54) X(MovieScreen, 55)
NAMED_ENUM(BuildingShape, int32_t, BUILDING_SHAPES)

// The way in which a place makes its houses better and finer: its colours, lamps and plants.
#define BUILDING_STYLES(X) X(Desert, 0) X(Harbour, 1) X(Foundry, 2) X(Forest, 3) X(Clouds, 4) X(Fair, 5) X(Ranch, 6)
NAMED_ENUM(BuildingStyle, int32_t, BUILDING_STYLES)

class BuildingModel : public SolidModel {
public:
    static constexpr int MaxTier = 14;
    BuildingShape shape = BuildingShape::Block;
    Vector3 size{10, 6, 10};                      // width, height and depth, in metres
    int tier = 1;                                 // it gets more of everything, and each one shows
    BuildingStyle style = BuildingStyle::Desert;  // CityLandscape sets that of the place
    Color walls = Color::Hex(0xA89F8C), roof = Color::Hex(0x8A4B3A);
    float scaffolding = 0;  // 0 to 1: how much of it is still being built
    float damage = 0;       // 0 to 1
    bool isDark = false;    // nobody lights its lamps
    Handle<Sprite> sign;

    Mesh Build() const override;
    std::function<Mesh()> Plan() const override;
    uint64_t LookId() const override;
    Vector3 Size() const override { return size; }
    Sprite* Sign() const override { return sign.Get(); }
    float SignHeight() const override { return shape == BuildingShape::Site ? 2 : size.y; }
    void Describe(Fields& fields) override;
};

#define PROP_SHAPES(X) \
    X(Picture, 0) X(Rock, 1) X(Container, 2) X(Crates, 3) X(Barrels, 4) X(Wall, 5) X(Fence, 6) X(Lamp, 7) \
    X(Ruin, 8) \
    X(Rubble, 9) X(Pipe, 10) X(Gate, 11) X(Tent, 12) X(Table, 13) X(Bed, 14) X(Barricade, 15) \
    X(Car, 16) X(Billboard, 17) X(Block, 18) X(Fan, 19) X(HandPump, 20) X(Stove, 21) \
    /* by which one knows a place: see Landmarks.h */ \
    X(Ship, 40) X(Crane, 41) X(Buoy, 42) X(Pier, 43) X(Chimney, 44) X(Wagon, 45) X(Heap, 46) X(Mesa, 47) X(Bunker, 48) \
    X(Antenna, 49) X(Turbine, 50) X(Pylon, 51) X(DeadTree, 52) X(Gull, 53) X(Chest, 54) \
    X(Runner, 55) X(Rope, 56) X(Bulbs, 57) X(Stairs, 58) X(Slag, 59) X(Stall, 60) \
    X(SteelGate, 61) X(SteelDoor, 62) X(Wire, 63) X(Washing, 64) X(Glowcap, 65) X(MossBed, 66) X(Signpost, 67) \
    X(FuelStation, 68) X(RoadSign, 69) X(PowerPole, 70) X(Sails, 71) \
    X(BigWheel, 72) X(WheelStand, 73) X(Carousel, 74) X(HayBale, 75) X(Pond, 76)
NAMED_ENUM(PropShape, int32_t, PROP_SHAPES)

// What lies and stands around: one of these shapes, or what an emoji stands for, such as a tree. Those that nobody has
// modelled stand there as pictures.
class PropModel : public SolidModel {
public:
    PropShape shape = PropShape::Picture;
    Handle<Sprite> picture;
    Vector3 size{1.5f, 2, 1.5f};
    Color color = Color::Hex(0x8D8478);
    int variant = 0;
    bool leans = false;

    bool IsModelled() const;
    Mesh Build() const override;
    std::function<Mesh()> Plan() const override;
    uint64_t LookId() const override;
    Vector3 Size() const override { return size; }
    bool Leans() const override { return leans; }
    void Describe(Fields& fields) override;

private:
    // One of a few heights, so that things of a kind share their pictures.
    float ThingHeight() const;
};

void RegisterModels(Types& types);

}  // namespace dawn
