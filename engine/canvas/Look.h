#pragma once

#include <string_view>

#include "engine/base/Enums.h"
#include "engine/base/Math.h"
#include "engine/content/Asset.h"

namespace dawn {

class Types;

// What a surface has beyond its colours. Flags.
#define LOOK_DETAILS(X)                                                  \
    X(Planks, 1)   /* wooden boards, some of them painted */             \
    X(Line, 2)     /* a cream line inside the border */                 \
    X(Rivets, 4)   /* one at each end */                                 \
    X(Worn, 8)     /* spots at the rim where the paint has come off */   \
    X(Nails, 16)   /* one in each corner */                              \
    X(Tape, 32)    /* a strip over each upper corner */                  \
    X(Pin, 64)     /* in the middle of its upper edge */                 \
    X(Seam, 128)   /* stitches along the upper edge */                   \
    X(Open, 256)   /* no lower edge: it goes on in what lies below */    \
    X(Awning, 512) /* stripes that end in scallops */                    \
    X(Bulbs, 1024) /* nothing but a string of them */                    \
    X(City, 2048)  /* the world, out of focus */
NAMED_ENUM(LookDetails, int32_t, LOOK_DETAILS)

// How a surface looks: panels, buttons, bars. All screens share the looks in content/looks, so that one line there
// changes the whole game.
class Look : public Asset {
public:
    Color top = Color::Hex(0xFFFBEF), bottom = Color::Hex(0xF7EBCF);  // the fill, from top to bottom
    Color border = Color::Hex(0xD8C294);
    float borderWidth = 3, radius = 14;  // of the corners
    float shadow = 0;                    // how far it falls
    float shine = 0;                     // how bright its upper half is, 0..1: for what can be tapped
    float lip = 0;                       // its side below, into which it sinks when it is tapped
    LookDetails details{};

    bool Has(LookDetails detail) const { return (static_cast<int>(details) & static_cast<int>(detail)) != 0; }
    void Describe(Fields& fields) override;
};

// What letters lie on. Their colours follow it: white letters are ink on paper, and have an outline only on paint.
struct Ground {
    Color fill = Color::Clear();  // clear: the world
    Color edge = Color::Hex(0x17130F);

    bool IsLight() const;
    Color Readable(Color letters) const;
    bool operator==(const Ground&) const = default;
};

// How letters look.
class LetterLook : public Asset {
public:
    float size = 36;
    Color color = Color::White();
    bool bold = false, outlined = false, upperCase = false;
    bool heading = false;  // in the typeface of titles

    void Describe(Fields& fields) override;
};

}  // namespace dawn
