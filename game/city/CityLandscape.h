#pragma once

#include <optional>

#include "engine/content/Asset.h"
#include "engine/models/GroundModel.h"
#include "engine/models/SolidModel.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

class DayNightPresetsConfig;
class Random;

class Template;

// What is special about a place: its ground, its houses, what grows and lies there, and its light.
//
//     Landscape: { Harbour: { kind: "Seabed", plants: ["🌾"], lots: [{ thing: "StrandedShip", share: 0.2 }],
//                             outskirts: [{ thing: "Mesa", count: 20 }] } }
class Landscape : public Asset {
public:
    // What may fill a block.
    struct Lot {
        Handle<Template> thing;
        float share = 0.1f;
        std::optional<GroundKind> ground;
        bool turns = true;  // to any of the four sides
        void Describe(Fields& fields);
    };
    // What lies around the city, in all sizes between two.
    struct Country {
        Handle<Template> thing;
        int count = 10;
        Vector2 sizes{0.7f, 1.3f};
        float room = 12;  // metres to the next one
        void Describe(Fields& fields);
    };

    GroundKind kind = GroundKind::Desert, road = GroundKind::Asphalt;
    GroundKind growth = GroundKind::Grass;  // where plants stand
    std::vector<Handle<Sprite>> plants;
    std::vector<BuildingShape> houseShapes{BuildingShape::Block, BuildingShape::Hall, BuildingShape::Workshop};
    std::vector<Color> walls{Color::Hex(0xB0A28A), Color::Hex(0xA77F62), Color::Hex(0x8E9A93), Color::Hex(0xBBA06E)};
    std::vector<Color> roofs{Color::Hex(0x7D4B3C), Color::Hex(0x5F6E72), Color::Hex(0x6B6A4C)};
    Color stone = Color::Hex(0xA79C8C);
    // Shares of the empty blocks. Plants grow on what is left.
    float ruins = 0.2f, houses = 0.13f, containers = 0.12f, wrecks = 0.1f;
    std::vector<Lot> lots;
    std::vector<Country> outskirts;
    Handle<DayNightPresetsConfig> light;

    void Describe(Fields& fields) override;
};

// The land of a city: blocks between roads, and open country around them. On blocks that nothing else stands on, it
// lays what the catastrophe has left there. One seed, one land. The camera stays above the city.
//
//     { class: "CityLandscape", seed: 5, land: "Harbour" }
class CityLandscape : public Behaviour {
public:
    Handle<Landscape> land;
    int seed = 1;
    int blocks = 4;    // on each side of the middle one
    float block = 17;  // from one road's middle to the next
    float roadWidth = 4.6f;
    float country = 230;  // how far the open country can be seen

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnStart() override;

    // ---- what all lands are made of ----

    SceneObject& Add(const char* name, Vector3 place, float turn = 0);
    void AddSolid(PropShape shape, Vector3 place, Vector3 size, Color color, int variant = 0, float turn = 0);
    void AddPlant(Vector3 place, Random& random, float size = 1);
    void AddPatch(Vector3 middle, Vector2 size, GroundKind kind, bool isRound);
    // In few sizes, so that few pictures serve all of them.
    void AddCountry(const Landscape::Country& country, Vector3 place, float size, Random& random);

    GroundPlan plan;

private:
    float End() const { return block * (static_cast<float>(blocks) + 0.5f); }
    void AddRoads();
    void AddOutskirts(Random& random);
    void Furnish(Vector3 middle, Random& random);
    void Fill(Vector3 middle, Random& random);
    void AddRuin(Vector3 middle, Random& random);
    void AddHouse(Vector3 middle, Random& random);
    void AddContainers(Vector3 middle, Random& random);
    void AddWrecks(Vector3 middle, Random& random);
    void AddPlants(Vector3 middle, Random& random);
};

}  // namespace dawn
