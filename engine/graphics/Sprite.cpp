/*
 * Gives sprites a number for their look, makes sprites out of bare names and finds the pictures
 * inside texts. Named decides by the first character: from FirstPictograph on, the name itself is
 * the glyph, and other names become initials on a coloured square. Size has no part in LookId, so
 * sprites that differ only there share a number.
 */
#include "engine/graphics/Sprite.h"

#include <bit>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/system/Hash.h"
#include "engine/text/Text.h"

namespace dawn {

uint64_t Sprite::LookId() const {
    uint64_t look = 0xCBF29CE484222325;
    auto add = [&look](uint64_t value) { look = (look ^ value) * 0x100000001B3; };
    for (char c : glyph) add(static_cast<uint8_t>(c));
    // Divides the two strings: without it, "ab" with "c" would give the same number as "a" with
    // "bc".
    add(0);
    for (char c : file) add(static_cast<uint8_t>(c));
    add(static_cast<uint64_t>(shape));
    // Takes the bits, since a cast to a whole number would turn 0.2 and 0.7 both into 0.
    for (float part : {color.r, color.g, color.b, color.a}) add(std::bit_cast<uint32_t>(part));
    return look;
}

void Sprite::Describe(Fields& fields) { FIELDS(glyph, shape, color, file, size); }

namespace {

constexpr char32_t FirstPictograph = 0x2000;

// "HeroAnna" is HA, "kitchen" is K.
std::string Initials(const std::string& name) {
    std::string initials;
    for (char c : name) {
        if (c >= 'A' && c <= 'Z' && initials.size() < 2) initials += c;
    }
    return initials.empty() ? ToUpper(Substring(name, 0, 1)) : initials;
}

Color ColorOf(const std::string& name) {
    static constexpr uint32_t colors[] = {0xB4583C, 0xB08A3A, 0x6F8F45, 0x3F8F7F,
                                          0x3F749F, 0x6A5FA8, 0x9F4F86, 0x7A6A5A};
    // The cast to unsigned keeps the remainder within 0 to 7. A name keeps its colour as long as
    // its hash stays the same.
    return Color::Hex(colors[static_cast<uint32_t>(NameHash(name)) % std::size(colors)]);
}

}  // namespace

std::shared_ptr<Sprite> Sprite::Named(const std::string& name) {
    auto sprite = std::make_shared<Sprite>();
    size_t place = 0;
    if (NextCharacter(name, place) >= FirstPictograph) {
        sprite->glyph = name;
    } else {
        sprite->glyph = Initials(name);
        sprite->shape = SpriteShape::Square;
        sprite->color = ColorOf(name);
    }
    return sprite;
}

Sprite* GlyphTokens::SpriteAt(int number) const {
    // The sign is tested before the cast, which would turn -1 into a huge number.
    bool exists = number >= 0 && static_cast<size_t>(number) < tokens.Count();
    return exists ? tokens.At(static_cast<size_t>(number)).second.Get() : nullptr;
}

void GlyphTokens::Describe(Fields& fields) { FIELDS(tokens); }

void RegisterGraphics(Types& types) {
    types.Add<Sprite>();
    types.Add<GlyphTokens>();
    types.Add<Material>();
    types.Add<ParticleSystem>();
}

}  // namespace dawn
