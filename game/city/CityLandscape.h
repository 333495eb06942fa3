#pragma once

#include <optional>

#include "engine/content/Asset.h"
#include "engine/models/SolidModel.h"
#include "engine/models/ground/GroundModel.h"
#include "engine/scene/Behaviour.h"
#include "game/city/CityThings.h"

namespace dawn {

class CameraController;
class DayNightPresetsConfig;
class PaintedGround;
class Random;

class Template;

// What is special about a place: its ground, its houses, what grows and lies there, and its light.
//
//     Landscape: { Harbour: { kind: "Seabed", plants: ["🌾"], outskirts: [{ thing: "LargeShip", count: 20 }] } }
class Landscape : public Asset {
public:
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
    Color stone = Color::Hex(0xA79C8C);
    BuildingStyle houses = BuildingStyle::Desert;
    std::vector<Country> outskirts;
    bool isWild = true;  // plants and rocks are all over it
    Handle<DayNightPresetsConfig> light;

    void Describe(Fields& fields) override;
};

// The land of a city, whose scene is turned like its camera: x leads to the right, z up the screen. People walk and
// build on its `grounds` and along its roads; around them lies the open country. The camera stays above the city.
//
//     { class: "CityLandscape", seed: 5, land: "Harbour", reach: [36, 90],
//       grounds: [{ points: [[-20, -80], [16, 70]], width: 27, height: 5, cliff: "Masonry", kind: "Paving" }],
//       details: [{ points: [[-12, -80], [22, 66]], width: 3.6, kind: "Rails" }] }
//
// Whatever large thing stands there, people walk around it.
class CityLandscape : public Behaviour {
public:
    Handle<Landscape> land;
    int seed = 1;
    // How far the city extends to both sides, and up and down.
    Vector2 reach{36, 100};
    std::vector<GroundPlan::Patch> below;    // of the country: it lies lower than raised ground
    std::vector<GroundPlan::Patch> grounds;  // where people are
    std::vector<GroundPlan::Patch> details;  // on them
    std::vector<GroundPlan::Road> roads;
    std::vector<CityThings> things;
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
    // Callers use few sizes, so that few pictures serve all of these things.
    void AddCountry(const Landscape::Country& country, Vector3 place, float size, Random& random);
    // False for what one passes below or steps over.
    static bool IsInTheWay(const PropModel& thing);

    GroundPlan plan;  // in the world

private:
    // The part of the plan that is the city's own.
    GroundPlan LayGrounds();
    void AddWalks(const PaintedGround& city);
    void AddObstacles(const PaintedGround& city);
    void AddOutskirts(const PaintedGround& city, Random& random);
    void SetBounds(CameraController& camera);

    Handle<SceneObject> leftBottom, rightTop;
};

}  // namespace dawn
