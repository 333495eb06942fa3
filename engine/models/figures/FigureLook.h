#pragma once

#include "engine/graphics/Sprite.h"
#include "engine/models/figures/BodyParts.h"
#include "engine/motion/Skeleton.h"

namespace dawn {

#define FIGURE_KINDS(X) \
    X(Person, 0) X(Camel, 1) X(Dog, 2) X(Cow, 3) X(Cat, 4) X(Opossum, 5) X(Gull, 6) X(Hen, 7) X(Rat, 8) \
    X(PiggyBank, 9)
NAMED_ENUM(FigureKind, int32_t, FIGURE_KINDS)
#define FIGURE_BUILDS(X) X(Medium, 0) X(Slim, 1) X(Strong, 2) X(Stout, 3) X(Small, 4)
NAMED_ENUM(FigureBuild, int32_t, FIGURE_BUILDS)
#define FIGURE_HAIRS(X)                                                                                            \
    X(None, 0) X(Short, 1) X(Long, 2) X(Ponytail, 3) X(Bun, 4) X(Bob, 5) X(Mohawk, 6) X(Afro, 7) X(Dreads, 8)        \
    X(Wild, 9) X(Flames, 10) X(Curls, 11) X(Sides, 12) X(Braids, 13)
NAMED_ENUM(FigureHair, int32_t, FIGURE_HAIRS)
#define FIGURE_BEARDS(X) X(None, 0) X(Stubble, 1) X(Moustache, 2) X(Full, 3) X(Long, 4)
NAMED_ENUM(FigureBeard, int32_t, FIGURE_BEARDS)
#define FIGURE_HATS(X)                                                                                              \
    X(None, 0) X(Cap, 1) X(HardHat, 2) X(Lamp, 3) X(Brim, 4) X(Straw, 5) X(TopHat, 6) X(Chef, 7) X(Police, 8)          \
    X(Hood, 9) X(Witch, 10) X(Beanie, 11) X(Bandana, 12) X(Crown, 13) X(Horns, 14) X(Ears, 15) X(Diver, 16)            \
    X(Headscarf, 17) X(Bucket, 18) X(Bow, 19)
NAMED_ENUM(FigureHat, int32_t, FIGURE_HATS)
#define FIGURE_FACES(X)                                                                                             \
    X(None, 0) X(Glasses, 1) X(Sunglasses, 2) X(Goggles, 3) X(GasMask, 4) X(WeldingMask, 5) X(Scarf, 6) X(Monocle, 7)  \
    X(EyePatch, 8) X(Mask, 9)
NAMED_ENUM(FigureFace, int32_t, FIGURE_FACES)
#define FIGURE_CLOTHES(X)                                                                                           \
    X(Shirt, 0) X(Overalls, 1) X(Coat, 2) X(Dress, 3) X(Robe, 4) X(Vest, 5) X(Armour, 6) X(Suit, 7) X(Apron, 8)        \
    X(Poncho, 9) X(Jacket, 10)
NAMED_ENUM(FigureClothes, int32_t, FIGURE_CLOTHES)
#define FIGURE_BACKS(X)                                                                                             \
    X(None, 0) X(Backpack, 1) X(Tank, 2) X(Quiver, 3) X(Wings, 4) X(Cape, 5) X(Key, 6) X(Balloons, 7) X(Coil, 8)
NAMED_ENUM(FigureBack, int32_t, FIGURE_BACKS)
// What a hand holds.
#define FIGURE_TOOLS(X)                                                                                             \
    X(None, 0) X(Wrench, 1) X(Hammer, 2) X(Axe, 3) X(Club, 4) X(Staff, 5) X(Pistol, 6) X(Rifle, 7) X(Minigun, 8)       \
    X(Bow, 9) X(Harpoon, 10) X(Trident, 11) X(Pan, 12) X(Broom, 13) X(Megaphone, 14) X(Baton, 15) X(Tray, 16)          \
    X(Torch, 17) X(Pitchfork, 18) X(Guitar, 19) X(Shovel, 20) X(Pickaxe, 21) X(Fork, 22) X(Mace, 23)                   \
    X(Microphone, 24) X(Wand, 25) X(Ladle, 26) X(Shield, 27) X(Book, 28) X(Box, 29) X(Bucket, 30) X(Mug, 31)           \
    X(Bowl, 32) X(Drum, 33) X(Knife, 34) X(Corn, 35) X(Syringe, 36) X(Claw, 37)
NAMED_ENUM(FigureTool, int32_t, FIGURE_TOOLS)

// All that the shape of a figure follows from. A picture that is drawn beside the game takes a copy.
struct FigureBody {
    FigureKind kind = FigureKind::Person;
    int seed = 0;
    FigureBuild build = FigureBuild::Medium;
    bool female = false;
    float height = 1;  // times that of most
    Color skin = Color::Hex(0xE3AE86);
    FigureHair hair = FigureHair::Short;
    Color hairColor = Color::Hex(0x4A3323);
    FigureBeard beard = FigureBeard::None;
    FigureHat hat = FigureHat::None;
    Color hatColor = Color::Hex(0xC9A23F);
    FigureFace face = FigureFace::None;
    FigureClothes clothes = FigureClothes::Shirt;
    Color top = Color::Hex(0x7A8C5A), trousers = Color::Hex(0x4A5568), trim = Color::Hex(0xE8DCC0);
    FigureBack back = FigureBack::None;
    FigureTool tool = FigureTool::None, leftTool = FigureTool::None;

    // Makes a figure that faces +z and stands on the middle of the ground. What is small is left out unless it is near.
    std::vector<BodyPart> Build(const Pose& pose, FigureTool carried, bool isNear, bool hasTools = true) const;
    float Height() const;
};

// What somebody looks like, put together from few values. It is a picture too: wherever content asks for one, it may
// name a figure, and its portrait shows: small ones the face, tall ones all of it.
//
//     FigureLook: {
//         AnnaFigure: { build: "Strong", female: true, skin: "#8A5A3C", hair: "Bun", hairColor: "#2B1D16",
//                       clothes: "Overalls", color: "#D9822B", tool: "Hammer" },
//         Neighbour: { seed: 7, female: true },    // somebody like others: all else comes from that number
//     }
class FigureLook : public Sprite, public FigureBody {
public:
    FigureLook() { size = {}; }

    Handle<Skeleton> skeleton;  // none: that of all people

    // A number that all figures share that look the same.
    uint64_t LookId() const override;
    const Skeleton* Moves() const;

    void Describe(Fields& fields) override;

    // Gives the figure that a picture is, or somebody in its place, always the same one.
    static const FigureLook& Of(const Sprite& picture);

protected:
    void OnLoaded() override;

private:
    void Draw(int seed);
};

}  // namespace dawn
