#pragma once

#include <algorithm>

#include "engine/base/Math.h"

// Cuts and arranges rectangles as on a page: y grows downwards, so the top of one is its `y`. Each call gives a new
// one. Layouts place nearly everything, so the game uses few of these: they are for whoever has to place things by
// hand.
namespace dawn {

// ---- another place, the same size ----

constexpr Rect SetPosition(Rect r, Vector2 point) { return {point.x, point.y, r.width, r.height}; }
constexpr Rect ResetPosition(Rect r) { return SetPosition(r, {}); }
constexpr Rect AddPosition(Rect r, Vector2 by) { return SetPosition(r, {r.x + by.x, r.y + by.y}); }
constexpr Rect SetCenter(Rect r, Vector2 point) { return SetPosition(r, point - r.Size() / 2); }
constexpr Rect SetCenterX(Rect r, float x) { return SetPosition(r, {x - r.width / 2, r.y}); }
constexpr Rect SetCenterY(Rect r, float y) { return SetPosition(r, {r.x, y - r.height / 2}); }

// ---- another size, the same place ----

constexpr Rect SetSize(Rect r, Vector2 size) { return {r.x, r.y, size.x, size.y}; }
constexpr Rect MinWidth(Rect r, float least) { return SetSize(r, {std::max(r.width, least), r.height}); }
constexpr Rect MaxWidth(Rect r, float most) { return SetSize(r, {std::min(r.width, most), r.height}); }
constexpr Rect MinHeight(Rect r, float least) { return SetSize(r, {r.width, std::max(r.height, least)}); }
constexpr Rect MaxHeight(Rect r, float most) { return SetSize(r, {r.width, std::min(r.height, most)}); }

// ---- one edge moves, the one opposite stays ----

constexpr Rect SetXMin(Rect r, float x) { return {x, r.y, r.x + r.width - x, r.height}; }
constexpr Rect SetYMin(Rect r, float y) { return {r.x, y, r.width, r.y + r.height - y}; }
constexpr Rect SetXMax(Rect r, float x) { return {r.x, r.y, x - r.x, r.height}; }
constexpr Rect SetYMax(Rect r, float y) { return {r.x, r.y, r.width, y - r.y}; }
constexpr Rect SetMin(Rect r, Vector2 point) { return SetYMin(SetXMin(r, point.x), point.y); }
constexpr Rect SetMax(Rect r, Vector2 point) { return SetYMax(SetXMax(r, point.x), point.y); }
constexpr Rect AddMin(Rect r, Vector2 by) { return SetMin(r, {r.x + by.x, r.y + by.y}); }
constexpr Rect AddMax(Rect r, Vector2 by) { return SetSize(r, r.Size() + by); }

constexpr Rect Expand(Rect r, float left, float right, float top, float bottom) {
    return {r.x - left, r.y - top, r.width + left + right, r.height + top + bottom};
}
constexpr Rect Expand(Rect r, float horizontal, float vertical) {
    return Expand(r, horizontal, horizontal, vertical, vertical);
}
constexpr Rect Expand(Rect r, float all) { return Expand(r, all, all); }
// These move the edges inwards.
constexpr Rect Padding(Rect r, float left, float right, float top, float bottom) {
    return Expand(r, -left, -right, -top, -bottom);
}
constexpr Rect Padding(Rect r, float horizontal, float vertical) { return Expand(r, -horizontal, -vertical); }
constexpr Rect Padding(Rect r, float all) { return Expand(r, -all); }
constexpr Rect HorizontalPadding(Rect r, float left, float right) { return Padding(r, left, right, 0, 0); }
constexpr Rect VerticalPadding(Rect r, float top, float bottom) { return Padding(r, 0, 0, top, bottom); }

// Grows just as far as needed to reach the point.
constexpr Rect ExpandTo(Rect r, Vector2 point) {
    r = SetMin(r, {std::min(r.x, point.x), std::min(r.y, point.y)});
    return SetMax(r, {std::max(r.x + r.width, point.x), std::max(r.y + r.height, point.y)});
}

// ---- a new size, within the old one ----

constexpr Rect AlignLeft(Rect r, float width) { return SetSize(r, {width, r.height}); }
constexpr Rect AlignTop(Rect r, float height) { return SetSize(r, {r.width, height}); }
// Clamped, it is never wider than before.
constexpr Rect AlignRight(Rect r, float width, bool clamp = false) {
    if (clamp) width = std::min(width, r.width);
    return {r.x + r.width - width, r.y, width, r.height};
}
constexpr Rect AlignBottom(Rect r, float height) { return {r.x, r.y + r.height - height, r.width, height}; }
constexpr Rect AlignCenter(Rect r, float width, float height) {
    return {r.x + (r.width - width) / 2, r.y + (r.height - height) / 2, width, height};
}
constexpr Rect AlignCenterX(Rect r, float width) { return AlignCenter(r, width, r.height); }
constexpr Rect AlignCenterY(Rect r, float height) { return AlignCenter(r, r.width, height); }

// ---- cells: the one at `index` ----

// One of `count` columns of the same width, into which the rectangle is cut.
constexpr Rect Split(Rect r, int index, int count) {
    const float width = r.width / static_cast<float>(count);
    return {r.x + static_cast<float>(index) * width, r.y, width, r.height};
}
// One of `count` rows of the same height, into which the rectangle is cut.
constexpr Rect SplitVertical(Rect r, int index, int count) {
    const float height = r.height / static_cast<float>(count);
    return {r.x, r.y + static_cast<float>(index) * height, r.width, height};
}
// Gives one cell of a table that is filled row by row, with as many columns as asked for.
constexpr Rect SplitTableGrid(Rect r, int columnCount, float rowHeight, int index) {
    const Rect column = Split(r, index % columnCount, columnCount);
    return {column.x, r.y + static_cast<float>(index / columnCount) * rowHeight, column.width, rowHeight};
}
// Gives one cell of that size, row by row: as many beside each other as fit, and at least one.
inline Rect SplitGrid(Rect r, float width, float height, int index) {
    const int columns = width > 0 ? std::max(ToInt(r.width / width), 1) : 1;
    return {r.x + static_cast<float>(index % columns) * width, r.y + static_cast<float>(index / columns) * height,
            width, height};
}

// Cuts a strip off the rectangle, and gives that.
constexpr Rect TakeFromRight(Rect& r, float width) {
    const Rect taken = AlignRight(r, width, true);
    r.width -= taken.width;
    return taken;
}
constexpr Rect TakeFromBottom(Rect& r, float height) {
    const Rect taken = AlignBottom(r, std::min(height, r.height));
    r.height -= taken.height;
    return taken;
}

}  // namespace dawn
