/*
 * Makes up a look from a number, folds a look into an identity, and finds a look for whatever
 * picture is asked about. Draw does the making up: OnLoaded calls it for a figure with a seed, and
 * Of calls it for pictures that are no figures. Those looks are kept with the frame under their
 * glyph, so a glyph met again gives the same person. LookId and Moves only read what is set by
 * then.
 */
#include "engine/models/figures/FigureLook.h"

#include <bit>

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/models/Mesh.h"
#include "engine/random/Random.h"
#include "engine/system/Hash.h"

namespace dawn {

namespace {

// Those who stand for pictures that are no figures.
struct Somebodies {
    std::unordered_map<std::string, std::shared_ptr<FigureLook>> all;
};

}  // namespace

void FigureLook::Describe(Fields& fields) {
    Sprite::Describe(fields);
    FIELDS(kind, seed, build, female, height, skin, hair, hairColor, beard, hat, hatColor, face, clothes, top, trousers,
           trim, back, tool, leftTool, skeleton);
}

void FigureLook::OnLoaded() {
    if (seed > 0) Draw(seed);
}

// Every value comes from one Random in a fixed order, so a pick that is added or moved changes
// those after it for every seed. What these fields held before is replaced, while kind, female,
// back, both tools and skeleton stay. Set female before the call, since it steers several picks.
void FigureLook::Draw(int from) {
    Random chance(static_cast<uint64_t>(from));
    auto pick = [&chance](const auto& list) {
        // Int has to leave out its upper end, as the size itself would be an index one too far.
        // Repeated entries raise the odds: Medium fills two of five places among the builds.
        return list[static_cast<size_t>(chance.Int(0, static_cast<int>(std::size(list))))];
    };
    using enum FigureHair;
    static constexpr uint32_t skins[] = {0xF0C4A0, 0xE3AE86, 0xD2966C, 0xB97B52, 0x96603E, 0x74482F, 0x5A3725};
    static constexpr uint32_t hairs[] = {0x2A1E18, 0x4A3323, 0x6E4526, 0x9A5A2C,
                                         0xC58A45, 0x8F8A84, 0xB8B2AA, 0x7A3320};
    static constexpr uint32_t tops[] = {0x7A8C5A, 0xB5653A, 0x4F7A8C, 0xA8893F, 0x8C4A4A,
                                        0x6A6A8C, 0xBFB094, 0x5A7A6A, 0x9C6A84, 0x87735A};
    static constexpr uint32_t legs[] = {0x4A5568, 0x5A4632, 0x46583C, 0x5C5C5C, 0x6B5844, 0x3B4252};
    static constexpr FigureHair hers[] = {Long, Ponytail, Bun, Bob, Curls, Braids, Short},
                                his[] = {Short, Short, Curls, Sides, None, Wild};
    static constexpr FigureBeard beards[] = {FigureBeard::None, FigureBeard::None, FigureBeard::Stubble,
                                             FigureBeard::Moustache, FigureBeard::Full};
    static constexpr FigureHat hats[] = {FigureHat::None,  FigureHat::None,   FigureHat::None,    FigureHat::Cap,
                                         FigureHat::Straw, FigureHat::Beanie, FigureHat::Bandana, FigureHat::Headscarf};
    static constexpr FigureClothes all[] = {FigureClothes::Shirt,  FigureClothes::Overalls, FigureClothes::Vest,
                                            FigureClothes::Jacket, FigureClothes::Shirt,    FigureClothes::Poncho};
    static constexpr FigureBuild builds[] = {FigureBuild::Medium, FigureBuild::Medium, FigureBuild::Slim,
                                             FigureBuild::Stout, FigureBuild::Strong};
    build = pick(builds);
    height = chance.Float(0.92f, 1.05f) * (female ? 0.96f : 1);
    skin = Color::Hex(pick(skins));
    hair = female ? pick(hers) : pick(his);
    hairColor = Color::Hex(pick(hairs));
    beard = female ? FigureBeard::None : pick(beards);
    hat = pick(hats);
    if (hat == FigureHat::Headscarf && !female) hat = FigureHat::None;
    hatColor = hat == FigureHat::Straw ? Color::Hex(0xD9B566) : Color::Hex(pick(tops));
    face = chance.Float() < 0.12f ? FigureFace::Glasses : FigureFace::None;
    clothes = female && chance.Float() < 0.3f ? FigureClothes::Dress : pick(all);
    top = Color::Hex(pick(tops));
    trousers = Color::Hex(pick(legs));
    trim = Shade(Color::Hex(pick(tops)), 1.15f);
}

uint64_t FigureLook::LookId() const {
    uint64_t look = Sprite::LookId();
    // Multiplying after each xor makes the order of the values count. A new field that changes the
    // shape belongs in the sum below, or figures that differ in it alone share a number.
    auto add = [&look](uint64_t value) { look = (look ^ value) * 0x100000001B3; };
    for (int part : {static_cast<int>(kind), static_cast<int>(build), static_cast<int>(female), static_cast<int>(hair),
                     static_cast<int>(beard), static_cast<int>(hat), static_cast<int>(face), static_cast<int>(clothes),
                     static_cast<int>(back), static_cast<int>(tool), static_cast<int>(leftTool)}) {
        add(static_cast<uint64_t>(part));
    }
    add(std::bit_cast<uint32_t>(height));
    for (const Color& color : {skin, hairColor, hatColor, top, trousers, trim}) {
        for (float part : {color.r, color.g, color.b}) add(std::bit_cast<uint32_t>(part));
    }
    return look;
}

float FigureBody::Height() const {
    // Small agrees with the sculptor, which shrinks that build by 0.78: 1.95 * 0.78 is about 1.52.
    const float tall = build == FigureBuild::Small ? 1.5f : 1.95f;
    return height * (kind == FigureKind::Person ? tall : 1);
}

const Skeleton* FigureLook::Moves() const {
    return skeleton ? skeleton.Get()
                    : Assets::Get().Find<Skeleton>(kind == FigureKind::Person ? "PersonSkeleton" : "AnimalSkeleton");
}

const FigureLook& FigureLook::Of(const Sprite& picture) {
    if (auto* figure = As<const FigureLook>(&picture)) return *figure;
    auto& somebody = Frame::Get().Own<Somebodies>().all[picture.glyph];
    if (!somebody) {
        somebody = std::make_shared<FigureLook>();
        somebody->female = NameHash(picture.glyph) % 2 == 0;
        // The lowest bit has settled the sex, so halving leaves it out of the seed. Hashes 6 and 7
        // both give 3 + 1 = 4, yet the first is a woman and the second a man. Halving before abs
        // also keeps the most negative hash in range.
        somebody->Draw(std::abs(NameHash(picture.glyph) / 2) + 1);
    }
    return *somebody;
}

}  // namespace dawn
