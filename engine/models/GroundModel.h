#pragma once

#include <vector>

#include "engine/base/Enums.h"
#include "engine/graphics/Renderer.h"

namespace dawn {

#define GROUND_KINDS(X) X(Desert, 0) X(Grass, 1) X(Snow, 2) X(Ash, 3) X(Concrete, 4) X(Asphalt, 5) X(Water, 6) X(Soil, 7) \
    X(Salt, 8) X(Seabed, 9) X(Slag, 10) X(Moss, 11) X(Stone, 12)
NAMED_ENUM(GroundKind, int32_t, GROUND_KINDS)

// What lies where on the ground. Places are x and z.
struct GroundPlan {
    struct Road {
        std::vector<Vector2> points;
        float width = 5;
        bool isMarked = true;  // with a broken line along its middle
        void Describe(Fields& fields);
    };
    struct Patch {
        Vector2 at, size{10, 10};
        GroundKind kind = GroundKind::Grass;
        bool isRound = false;
        void Describe(Fields& fields);
    };

    GroundKind kind = GroundKind::Desert;
    GroundKind road = GroundKind::Asphalt;  // with kerbs and lines; any other is a track that people have trodden
    std::vector<Road> roads;
    std::vector<Patch> patches;  // later ones lie on earlier ones, and roads on all
    float repeats = 0;           // along z, after so many metres; 0 for never

    Color At(Vector2 place) const;
    // Only what can be seen there: it looks the same within that rectangle.
    GroundPlan Near(Rect area) const;

private:
    Color Once(Vector2 place) const;
    Color WithRoads(Color below, float broad, float fine, Vector2 place) const;
    Color WithTrack(Color below, float broad, float fine, Vector2 place, float inside, float aside) const;
};

// The land that all stands on, flat at the height of its object.
//
//     { class: "GroundModel", kind: "Desert", roads: [{ points: [[-50, 0], [50, 0]], width: 5 }],
//       patches: [{ at: [10, 12], size: [14, 14], kind: "Grass" }] }
class GroundModel : public Renderer {
public:
    Vector2 size{400, 400};
    // By how much it has moved under all that stands on it. Only cameras without perspective show that.
    Vector3 slide;

    const GroundPlan& Plan() const { return plan; }
    void SetPlan(GroundPlan value);
    // Another number for each plan that there ever was.
    int Look() const { return look; }

    Bounds WorldBounds() const override;
    void Describe(Fields& fields) override;

private:
    GroundPlan plan;
    int look = NextLook();
    static int NextLook();
};

}  // namespace dawn
