#pragma once

#include <unordered_map>
#include <vector>

#include "engine/graphics/ParticleSystem.h"
#include "player/paint/FigurePictures.h"
#include "player/paint/GroundPainter.h"
#include "player/paint/SolidPictures.h"

namespace dawn {

class Camera;
class GroundMark;
class GroundModel;
class Renderer;
class SolidModel;

// Draws one particle of a system, at its place and in its size on the screen.
void DrawParticle(const ParticleSystem& system, const Particle& particle, Vector2 at, float size, Color tint,
                  Pictures& pictures, Strokes& brush);

// Draws what a camera sees: the ground, the shadows, and all that stands there from the back to the front. What stands
// still is drawn once in the size in which it shows, and copied from then on.
class WorldPainter : private Eye {
public:
    explicit WorldPainter(Pictures& pictures) : pictures(pictures), grounds(pictures) {}

    // While the zoom changes the world is drawn as large as before, and stretched as a whole. When it rests, all things
    // are drawn in their new size beside the game, and shown when they are there. A sharp picture takes the time to
    // draw all of it.
    void Draw(const Camera& camera, Strokes& brush, bool isSharp);
    // Another world is shown for a while. Of this one only the last picture is kept, for when it comes back.
    void PutAside();
    // What stands there is made ready, and not shown yet.
    bool onlyGround = false;
    // What it draws will be seen out of focus: each thing may be there in another size.
    bool isRough = false;

private:
    // How the camera has moved since the last picture.
    struct Motion {
        Vector3 step;
        bool goesAway;
    };
    // Decides in which size things are drawn: in that of the camera, or still in the last one.
    Motion FollowCamera();
    bool IsResting() const { return restsFor >= 4; }
    void DrawInItsSize(const Camera& camera, Strokes& brush);
    void DrawStretched(const Camera& camera, const Motion& motion, Strokes& brush);
    // Makes room for so many pixels of each that is seen. Gives true when what was there is lost.
    bool MakeRoomToStretch(float share, bool goesAway);
    // From then on the eye is that of the picture that will be stretched.
    void PlaceStretched(const Camera& camera, const Motion& motion, float scale, bool isNew);

    struct InView {
        std::vector<const GroundModel*> lands;
        std::vector<const GroundMark*> marks;
        std::vector<const SolidModel*> things;
        std::vector<SolidPictures::Seen> modelled;  // of those things
        std::vector<FigurePictures::Seen> people;
        std::vector<const ParticleSystem*> clouds;
    };
    // Draws the world as it is seen now. From where it will be seen `soon` is known when the zoom rests.
    void DrawWorld(const Camera& camera, const Eye* soon, Strokes& brush);
    InView FindVisible(const Camera& camera, const Eye* soon) const;
    void DrawGround(const InView& inView, Strokes& brush);
    // Finds the pictures of things and people, and has those drawn that are missing.
    void Prepare(InView& inView, const Eye* soon);
    void DrawWhatStands(const InView& inView, Strokes& brush);
    void DrawWhatIsInTheAir(const InView& inView, Strokes& brush);
    // Something to be drawn after what lies further away: one of these.
    struct Item {
        float depth;
        const SolidModel* solid = nullptr;
        const FigurePictures::Seen* person = nullptr;
        const ParticleSystem* particles = nullptr;
        int from = 0, to = 0;  // of a long thing: the columns of its picture that this is about
    };
    float DepthOf(Vector3 place) const;
    // Whether it is behind the eye, or too near to be seen, as can only be with perspective.
    bool IsCut(const Renderer& renderer, const Bounds& box) const;
    // With perspective, the size in which a thing is drawn at most: one that comes near is stretched from there.
    float Drawable(float scale, const Bounds& box) const;
    // The size in which a solid thing is drawn. With perspective each has its own, and few must do while the eye moves.
    float SolidScale(const Eye& from, const SolidModel& model) const;
    // How much larger its picture has to be.
    static float StretchOf(const Spot& spot, const SolidPicture& picture);
    // The colour that everything is multiplied by: that of the hour, and what the renderer itself is told.
    static Color LightOn(const Renderer& renderer);

    void DrawMark(const GroundMark& mark, Strokes& brush);
    void DrawRoundMark(const GroundMark& mark, Color light, Strokes& brush);
    void DrawAir(const GroundModel& ground, Strokes& brush);
    void DrawShadow(const SolidModel& model, Strokes& brush);
    void AddItems(const SolidModel& model, std::vector<Item>& items);
    void DrawSolid(const SolidModel& model, const Item& item, Strokes& brush);
    void DrawFigure(const FigurePictures::Seen& person, Strokes& brush, bool isShadow);
    void DrawParticles(const ParticleSystem& system, Strokes& brush);
    // Large soft clouds that drift slowly move in a few steps a second, too small to be seen, and all at once.
    const std::vector<Particle>& ParticlesOf(const ParticleSystem& system);
    // While the zoom changes few sizes must do, and then one after the other gets its own.
    void DrawSigns(Strokes& brush, bool isUnderControls);
    // Draws a picture whose lower edge stands on the spot.
    void Stand(const Bitmap& picture, Vector2 at, Strokes& brush, Color tint);

    Pictures& pictures;
    std::vector<Item> items;  // kept with its memory from one picture to the next
    GroundPainter grounds;
    SolidPictures solids;
    FigurePictures figures;
    // What hardly moves stays as it was at its last step.
    struct Slow {
        std::vector<Particle> particles;
        int64_t until = 0;
    };
    std::unordered_map<const ParticleSystem*, Slow> slowOnes;
    int64_t frame = 0;

    float lastFocus = 0, drawnScale = 0;
    Vector3 lastEye;
    int restsFor = 0;                          // pictures since the zoom changed, or the eye with perspective
    bool isComplete = false;                   // all that is seen since then is there in its size
    bool isSharp = false, isReady = false;     // for the size in which the world will soon be drawn
    Bitmap stretched;                          // while the zoom changes
    Strokes toStretch{stretched};              // all that is in it
    Vector3 stretchedFrom;                     // where the camera was for it
    std::vector<const SolidModel*> withSigns;  // from the back to the front
};

}  // namespace dawn
