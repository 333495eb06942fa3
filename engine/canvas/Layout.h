#pragma once

#include "engine/canvas/Graphic.h"

namespace dawn {

#define LAYOUT_KINDS(X) X(Column, 0) X(Row, 1) X(Grid, 2)
NAMED_ENUM(LayoutKind, int32_t, LAYOUT_KINDS)

struct LayoutSettings {
    LayoutKind kind = LayoutKind::Column;
    Vector2 spacing{16, 16};
    float left = 0, right = 0, top = 0, bottom = 0;  // padding
    Vector2 align{0.5f, 1};  // of all children in the room that is left: 0..1, 1 is right and top
    bool stretches = true;   // children across the direction
    bool fills = false;      // children along it, by their flexible size
    Vector2 cell{300, 300};  // Grid; 0 high: as high as its content
    int columns = 0;         // Grid; 0 for as many as fit
    // Column: the width of a page, or 0 for one column. Where several pages fit, its children fill them line by line...
    float page = 0;
    bool folds = false;  // ...or one column goes on beside the other, as in a newspaper
    // Left free along the direction for members that are not there, and how many those are; see PanelsLayout.
    float before = 0, after = 0;
    int absent = 0;

    void SetPadding(float all) { left = right = top = bottom = all; }
    bool operator==(const LayoutSettings&) const = default;
};

// Places the active children of its object in a row, a column or a grid, and asks for the size that they need.
class LayoutGroup : public Behaviour, public LayoutSettings {
public:
    // How many stand side by side at its present width.
    size_t PerLine() const;
    void Describe(Fields& fields) override;

private:
    friend class LayoutPass;
    // The settings at the last layout.
    LayoutSettings seen;
    // The room that its children need, as long as nothing changes among them.
    struct Asked {
        bool isKnown = false;
        float least = 0, preferred = 0, widthOfHeight = -1, height = 0;
    } asked;
};

struct LayoutWishes {
    Vector2 least{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
    bool ignored = false;
    float widest = 0;  // in a row: it takes more width than it prefers, up to that, when it would be too high
    bool operator==(const LayoutWishes&) const = default;
};

// What its object asks of the group that it lies in. Negative values are those of its content.
class LayoutElement : public Behaviour, public LayoutWishes {
public:
    void Describe(Fields& fields) override;

private:
    friend class LayoutPass;
    LayoutWishes seen;
};

// Gives its object the size that its content asks for.
class SizeFitter : public Behaviour {
public:
    bool width = false, height = true;
    Vector2 least;     // counts before `most`
    Vector2 most;      // 0: no limit
    float share = 0;   // of the height around it, which it may take beyond `most`
    float widest = 0;  // it takes more width than it has, up to that, when it would be too high

    void Describe(Fields& fields) override;

private:
    friend class LayoutPass;
    float usual = 0;
    Vector2 room;  // around it at the last layout
};

}  // namespace dawn
