#pragma once

#include <string_view>

#include "engine/content/Asset.h"

namespace dawn {

class Types;

// How a surface looks: panels, buttons, bars. All screens share the looks in content/looks, so that one line there
// changes the whole game.
class Look : public Asset {
public:
    Color top = Color::Hex(0x2E2B36), bottom = Color::Hex(0x1B1922);  // the fill, from top to bottom
    Color border = Color::Hex(0x6B6354);
    float borderWidth = 3, radius = 18;  // of the corners
    float shadow = 0;                    // how far it falls
    float shine = 0;                     // how bright its upper half is, 0..1: for what can be tapped

    void Describe(Fields& fields) override;
};

// How letters look.
class LetterLook : public Asset {
public:
    float size = 36;
    Color color = Color::White();
    bool bold = false, outlined = false, upperCase = false;

    void Describe(Fields& fields) override;
};

}  // namespace dawn
