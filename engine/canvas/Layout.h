#pragma once

#include "engine/canvas/Graphic.h"

namespace dawn {

// Places its active children in a row, a column or a grid, and asks for the size that they need.
class LayoutGroup : public Behaviour {
public:
    enum class Kind { Column, Row, Grid };
    Kind kind = Kind::Column;
    Vector2 spacing{16, 16};
    float left = 0, right = 0, top = 0, bottom = 0;  // padding
    Vector2 align{0.5f, 1};                          // of all children in the room that is left: 0..1, 1 is right and top
    bool stretches = true;                           // children across the direction
    bool fills = false;                              // children along it, by their flexible size
    Vector2 cell{300, 300};                          // Grid
    int columns = 0;                                 // Grid; 0 for as many as fit

    void Describe(Fields& fields) override;
};

// What its object asks of the group that it lies in. Negative: as its content has it.
class LayoutElement : public Behaviour {
public:
    Vector2 least{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
    bool ignored = false;

    void Describe(Fields& fields) override;
};

// Gives its object the size that its content asks for.
class SizeFitter : public Behaviour {
public:
    bool width = false, height = true;

    void Describe(Fields& fields) override;
};

}  // namespace dawn
