#pragma once

#include <vector>

#include "player/paint/FigurePictures.h"
#include "player/paint/Pictures.h"
#include "player/paint/Solids.h"
#include "player/paint/Strokes.h"

namespace dawn {

class Camera;
class FigureModel;
class GroundMark;
class GroundModel;
class ParticleSystem;
struct Particle;
class PropModel;
class Renderer;
class SolidModel;

// One that belongs to a system, at its place and in its size on the screen.
void DrawParticle(const ParticleSystem& system, const Particle& particle, Vector2 at, float size, Color tint,
                  Pictures& pictures, Strokes& brush);

// Draws what a camera sees: the ground, the shadows, and all that stands there from the back to the front. What stands
// still is drawn once in the size in which it shows, and copied from then on.
class WorldPainter {
public:
    explicit WorldPainter(Pictures& pictures) : pictures(pictures) {}

    // While the zoom changes things are stretched, and drawn anew a few at a time when it rests. A sharp picture takes the
    // time to draw all of them.
    void Draw(const Camera& camera, Bitmap& target, bool isSharp);

private:
    // Where a place in the world is on the screen, and how large a metre is there.
    struct Spot {
        Vector2 at;
        float scale;
    };
    // Something to be drawn after what lies further away.
    struct Item {
        float depth;
        const Renderer* renderer;
        int from = 0, to = 0;  // of a long thing: the columns of its picture that this is about
    };
    void SetView(const Camera& camera, const Bitmap& target);
    Spot See(Vector3 place) const;
    float DepthOf(Vector3 place) const;
    // Multiplied by everything: the hour, and what the renderer itself is told.
    static Color LightOn(const Renderer& renderer);

    void DrawGround(const GroundModel& ground, Strokes& brush);
    void DrawGroundAhead(const GroundModel& ground, Strokes& brush);
    void DrawMark(const GroundMark& mark, Strokes& brush);
    void DrawAir(const GroundModel& ground, Strokes& brush);
    void DrawShadow(const Renderer& renderer, Strokes& brush);
    void AddItems(const Renderer& renderer, std::vector<Item>& items);
    void DrawSolid(const SolidModel& model, const Item& item, Strokes& brush);
    void PrepareFigures(const std::vector<const Renderer*>& seen);
    void DrawFigure(const FigureModel& figure, Strokes& brush, bool isShadow);
    void DrawParticles(const ParticleSystem& system, Strokes& brush);
    void DrawSign(const SolidModel& model, Strokes& brush);
    // Its lower edge stands on the spot.
    void Stand(const Bitmap& picture, Vector2 at, Strokes& brush, Color tint);

    // Draws those that are missing, and a few of those that have another size.
    void PrepareSolids(const std::vector<const Renderer*>& seen);
    uint64_t KeyOf(const SolidModel& model) const;
    SolidPicture& PictureOf(const SolidModel& model) { return solids[KeyOf(model)]; }
    // While the zoom changes, few sizes must do.
    int HeightOf(float metres, float scale) const;
    void PrepareGround(const GroundModel& ground, const std::vector<std::pair<int, int>>& tiles);

    Pictures& pictures;
    std::unordered_map<uint64_t, SolidPicture> solids;
    FigurePictures figures;
    int64_t frame = 0;

    // Of the picture that is being drawn.
    View view;
    Vector3 eye;
    bool isOrthographic = true;
    Vector2 origin;    // where the world's origin is, or the middle for a camera with perspective
    float focus = 1;   // pixels a metre, one metre ahead
    Vector2 size;
    float lastFocus = 0;
    int restsFor = 0;  // pictures since the zoom changed
    bool isResting = false, isSharp = false;
};

}  // namespace dawn
