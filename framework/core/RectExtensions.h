#pragma once

#include <algorithm>

#include "engine/base/Math.h"

// Cuts and arranges rectangles as on a page: y grows downwards, so the top of one is its `y`. Each call gives a new
// one.
namespace dawn {

// ---- one edge moves, the one opposite stays ----

constexpr Rect SetXMin(Rect r, float x) { return {x, r.y, r.x + r.width - x, r.height}; }
constexpr Rect SetYMin(Rect r, float y) { return {r.x, y, r.width, r.y + r.height - y}; }
constexpr Rect SetXMax(Rect r, float x) { return {r.x, r.y, x - r.x, r.height}; }
constexpr Rect SetYMax(Rect r, float y) { return {r.x, r.y, r.width, y - r.y}; }
constexpr Rect SetMin(Rect r, Vector2 point) { return SetYMin(SetXMin(r, point.x), point.y); }
constexpr Rect SetMax(Rect r, Vector2 point) { return SetYMax(SetXMax(r, point.x), point.y); }

constexpr Rect Expand(Rect r, float left, float right, float top, float bottom) {
    return {r.x - left, r.y - top, r.width + left + right, r.height + top + bottom};
}
constexpr Rect Expand(Rect r, float horizontal, float vertical) {
    return Expand(r, horizontal, horizontal, vertical, vertical);
}
constexpr Rect Expand(Rect r, float all) { return Expand(r, all, all); }
// Inwards.
constexpr Rect Padding(Rect r, float left, float right, float top, float bottom) {
    return Expand(r, -left, -right, -top, -bottom);
}
constexpr Rect Padding(Rect r, float horizontal, float vertical) { return Expand(r, -horizontal, -vertical); }
constexpr Rect Padding(Rect r, float all) { return Expand(r, -all); }

// Just as far as needed to reach the point.
constexpr Rect ExpandTo(Rect r, Vector2 point) {
    r = SetMin(r, {std::min(r.x, point.x), std::min(r.y, point.y)});
    return SetMax(r, {std::max(r.x + r.width, point.x), std::max(r.y + r.height, point.y)});
}

// ---- a new size, within the old one ----

// Clamped, it is never wider than before.
constexpr Rect AlignRight(Rect r, float width, bool clamp = false) {
    if (clamp) width = std::min(width, r.width);
    return {r.x + r.width - width, r.y, width, r.height};
}
constexpr Rect AlignBottom(Rect r, float height) { return {r.x, r.y + r.height - height, r.width, height}; }
constexpr Rect AlignCenter(Rect r, float width, float height) {
    return {r.x + (r.width - width) / 2, r.y + (r.height - height) / 2, width, height};
}

// ---- cells: the one at `index` ----

// Of `count` columns of the same width.
constexpr Rect Split(Rect r, int index, int count) {
    const float width = r.width / static_cast<float>(count);
    return {r.x + static_cast<float>(index) * width, r.y, width, r.height};
}
// Row by row, as many columns as asked for.
constexpr Rect SplitTableGrid(Rect r, int columnCount, float rowHeight, int index) {
    const Rect column = Split(r, index % columnCount, columnCount);
    return {column.x, r.y + static_cast<float>(index / columnCount) * rowHeight, column.width, rowHeight};
}
// Row by row, as many cells of that size as fit beside each other, and at least one.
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
