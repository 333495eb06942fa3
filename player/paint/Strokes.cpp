/*
 * Collects the strokes of a picture and paints just those parts of the target where they differ
 * from the strokes of the picture before. Begin starts a new list, the drawing methods add to it
 * with later ones on top, and nothing reaches the target until Finish. Finish makes a trace of
 * each stroke, compares it with those kept from last time, moves pixels that have merely shifted
 * and paints the remaining areas in bands. Pictures are held by pointer, so they must outlive the
 * painting. What lies below in another Strokes is followed through its ids and changed areas.
 */
#include "player/paint/Strokes.h"

#include <algorithm>
#include <bit>
#include <chrono>
#include <cstring>

#include "engine/base/Frame2D.h"
#include "engine/workers/Workers.h"
#include "player/paint/Pictures.h"
#include "player/paint/Pixels.h"

namespace dawn {

namespace {

// Rows in a band. Apart cuts areas at its multiples and Paint gives each band to one worker, so no
// two workers write to the same row.
constexpr int BandHeight = 64;

Area Moved(const Area& area, int x, int y) { return {area.left + x, area.top + y, area.right + x, area.bottom + y}; }

Area AreaOf(std::initializer_list<Vector2> corners) {
    Frame2D frame;
    for (Vector2 corner : corners) frame.Add(corner);
    constexpr float Far = 1 << 20;
    // Corners can lie far outside the target; the clamp keeps them in the range that an int can
    // hold.
    const auto near = [=](float value) { return std::clamp(value, -Far, Far); };
    return {FloorToInt(near(frame.low.x)), FloorToInt(near(frame.low.y)), CeilToInt(near(frame.high.x)) + 1,
            CeilToInt(near(frame.high.y)) + 1};
}

// The longest row of numbers that rise, without some of those given; -1 is none.
std::vector<bool> Rising(const std::vector<int>& numbers) {
    // A place is replaced when a smaller number ends a row of the same length, as more can follow
    // it. For {2, 0, 1, -1, 3} the ends become {0}, {1}, {1, 2} and {1, 2, 4}, so the numbers 0, 1
    // and 3 are kept.
    std::vector<int> ends, before(numbers.size(), -1);  // of the best row of each length, as places in the list
    for (size_t i = 0; i < numbers.size(); ++i) {
        if (numbers[i] < 0) continue;
        const auto end =
            std::ranges::lower_bound(ends, numbers[i], {}, [&](int at) { return numbers[static_cast<size_t>(at)]; });
        if (end != ends.begin()) before[i] = *std::prev(end);
        if (end == ends.end()) ends.push_back(static_cast<int>(i));
        else *end = static_cast<int>(i);
    }
    std::vector<bool> isIn(numbers.size());
    // Only the end of the longest row is known here; `before` leads back from it to the start.
    for (int at = ends.empty() ? -1 : ends.back(); at >= 0; at = before[static_cast<size_t>(at)])
        isIn[static_cast<size_t>(at)] = true;
    return isIn;
}

// They cover the same, band by band, without overlapping.
std::vector<Area> Apart(std::vector<Area> areas, int height) {
    constexpr int Near = 16;  // not worth a gap
    std::vector<Area> parts;
    // Sorted by their left edges, areas need to be compared only with the last part of the band.
    std::ranges::sort(areas, {}, &Area::left);
    for (int top = 0; top < height; top += BandHeight) {
        const size_t first = parts.size();
        for (const Area& area : areas) {
            if (area.top >= top + BandHeight || area.bottom <= top || area.IsEmpty()) continue;
            // An area from row 50 to 70 becomes two parts, 50 to 64 and 64 to 70.
            const Area part{area.left, std::max(area.top, top), area.right, std::min(area.bottom, top + BandHeight)};
            // After a part that ends at 100, one that starts at 116 is joined to it and one at 117
            // stands alone. A joined part may take in pixels that no area asked for, which does no
            // harm, as all strokes in it are painted again.
            if (parts.size() == first || part.left > parts.back().right + Near) {
                parts.push_back(part);
                continue;
            }
            Area& last = parts.back();
            last = {last.left, std::min(last.top, part.top), std::max(last.right, part.right),
                    std::max(last.bottom, part.bottom)};
        }
    }
    return parts;
}

}  // namespace

// The traces in `drawn` stay, since Finish compares the new strokes with them. The clip is set
// back to the whole target.
void Strokes::Begin() {
    strokes.clear();
    triangles.clear();
    changed.clear();
    below = nullptr;
    drawnNow = nullptr;
    clip = {0, 0, target.width, target.height};
}

// The area is cut here once, so a later change of the clip does not touch strokes already added.
// Those with nothing left inside are dropped and leave no trace.
void Strokes::Add(Stroke stroke) {
    stroke.area = stroke.area.And(clip);
    stroke.drawnFor = drawnNow;
    if (!stroke.area.IsEmpty()) strokes.push_back(stroke);
}

// The other's ids and areas are read in Finish, so it must be finished before this one is and must
// live until then.
void Strokes::Lay(const Strokes& other) {
    below = &other;
    Add({.kind = Kind::Layer, .area = {0, 0, other.target.width, other.target.height}, .picture = &other.target});
}

// With an opaque tint Paint leaves out what lies below, so the picture itself must have no
// transparent places.
void Strokes::Cover(const Bitmap& picture, Color tint) {
    Add({.kind = Kind::Cover, .area = {0, 0, picture.width, picture.height}, .picture = &picture, .tint = tint});
}
void Strokes::Fill(const Area& area, Color color) {
    if (color.a > 0) Add({.kind = Kind::Fill, .area = area, .tint = color});
}
// The area grows to the right by `more`: a picture 30 wide at x = 10 with 5 more covers 10 to 45.
void Strokes::Draw(const Bitmap& picture, int x, int y, Color tint, int more) {
    if (tint.a <= 0) return;
    Add({.kind = Kind::Draw,
         .more = more,
         .area = {x, y, x + picture.width + more, y + picture.height},
         .picture = &picture,
         .x = x,
         .y = y,
         .tint = tint});
}
void Strokes::DrawGrown(const Bitmap& picture, int times, int x, int y) {
    Add({.kind = Kind::Grow,
         .more = times,
         .area = {x, y, x + picture.width * times, y + picture.height * times},
         .picture = &picture,
         .x = x,
         .y = y,
         .tint = Color::White()});
}
void Strokes::Shine(const Bitmap& picture, int x, int y, float strength) {
    Add({.kind = Kind::Shine,
         .area = {x, y, x + picture.width, y + picture.height},
         .picture = &picture,
         .x = x,
         .y = y,
         .tint = Color::White().WithAlpha(strength)});
}
// The picture may lie slanted, so its area is the upright box around all four corners, and more
// than the picture itself covers.
void Strokes::AddStretched(Kind kind, const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, Color tint,
                           int more) {
    if (tint.a <= 0) return;
    Add({.kind = kind,
         .more = more,
         .area = AreaOf({corner, corner + right, corner + down, corner + right + down}),
         .picture = &picture,
         .corner = corner,
         .right = right,
         .down = down,
         .tint = tint});
}
void Strokes::Draw(const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, Color tint, int more) {
    AddStretched(Kind::Stretch, picture, corner, right, down, tint, more);
}
void Strokes::Shine(const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, float strength) {
    AddStretched(Kind::StretchedShine, picture, corner, right, down, Color::White().WithAlpha(strength), 0);
}
void Strokes::Saturate(float saturation) {
    Add({.kind = Kind::Saturate, .area = clip, .tint = Color::White().WithAlpha(saturation)});
}
void Strokes::Triangle(const Brush::Point& a, const Brush::Point& b, const Brush::Point& c, const Bitmap* picture) {
    // The stroke finds its points by this number. They are stored even if Add drops the stroke,
    // which keeps the numbers of the others right.
    const auto number = static_cast<int>(triangles.size());
    triangles.push_back({a, b, c});
    Add({.kind = Kind::Triangle, .more = number, .area = AreaOf({a.at, b.at, c.at}), .picture = picture});
}

void Strokes::Put(const Stroke& stroke, Brush& brush) const {
    // The names follow the order of the members of Stroke and must change with it.
    const auto& [kind, more, area, picture, x, y, corner, right, down, tint, drawnFor] = stroke;
    switch (kind) {
        case Kind::Layer: return brush.Copy(*picture);
        case Kind::Fill: return brush.Fill(area, tint);
        case Kind::Cover:
        case Kind::Draw: return brush.Draw(*picture, x, y, tint, more);
        case Kind::Grow: return brush.DrawGrown(*picture, more, x, y);
        case Kind::Stretch: return brush.Draw(*picture, corner, right, down, tint, more);
        case Kind::Saturate: return brush.Saturate(area, tint.a);
        case Kind::Shine: return brush.Shine(*picture, x, y, tint.a);
        case Kind::StretchedShine: return brush.Shine(*picture, corner, right, down, tint.a);
        case Kind::Triangle: {
            const auto& [a, b, c] = triangles[static_cast<size_t>(more)];
            return brush.Triangle(a, b, c, picture);
        }
    }
}

// The key tells what is drawn, and x and y tell where, so that a picture which has moved is still
// found. Stretched pictures and triangles have their corners in the key and are new wherever they
// move. Even strokes look the same at any place.
Strokes::Trace Strokes::TraceOf(const Stroke& stroke) const {
    const uint64_t picture = stroke.picture ? stroke.picture->id.Value() : 0;
    const Words8 tint = TintWords(stroke.tint);  // colours that come to the same pixels are the same
    Trace trace{.key = 0, .x = stroke.x, .y = stroke.y, .area = stroke.area, .isEven = false};
    switch (stroke.kind) {
        // The address stands for the layer, not the id of its bitmap, which changes with each
        // painting. What has changed within it comes from ChangedBelow.
        case Kind::Layer: trace.key = PictureKey(stroke.kind, stroke.picture).value; break;
        case Kind::Fill:
            trace.isEven = true;
            trace.key = PictureKey(stroke.kind, ToPixel(stroke.tint)).value;
            break;
        case Kind::Saturate:
            trace.isEven = true;
            trace.key = PictureKey(stroke.kind, SaturationShare(stroke.tint.a)).value;
            break;
        case Kind::Cover:
        case Kind::Draw:
        case Kind::Grow:
        case Kind::Shine: trace.key = PictureKey(stroke.kind, picture, stroke.more, tint).value; break;
        case Kind::Stretch:
        case Kind::StretchedShine:
            trace.key =
                PictureKey(stroke.kind, picture, stroke.more, tint, stroke.corner, stroke.right, stroke.down).value;
            break;
        case Kind::Triangle: {
            const auto& [a, b, c] = triangles[static_cast<size_t>(stroke.more)];
            trace.key = PictureKey(stroke.kind, picture, a, b, c).value;
            break;
        }
    }
    return trace;
}

// Those of the last picture, to find them by their key.
class Strokes::Last {
public:
    // Chains of traces, with their heads in a table. Its size is a power of two for the mask in
    // PlaceOf, and at least 1 even without traces: 5 of them give 11, rounded up to 16.
    explicit Last(const std::vector<Trace>& traces)
        : traces(traces), first(std::bit_ceil(traces.size() * 2 + 1), -1), next(traces.size(), -1) {
        // From the last to the first, so that a chain starts with the earliest. Equal strokes are
        // then found in the order in which they were drawn.
        for (size_t i = traces.size(); i-- > 0;) {
            int& head = first[PlaceOf(traces[i].key)];
            next[i] = std::exchange(head, static_cast<int>(i));
        }
    }
    // The first of them for which it is true, or -1.
    template <class IsIt>
    int Find(uint64_t key, IsIt isIt) const {
        int at = first[PlaceOf(key)];
        while (at >= 0 && !(traces[static_cast<size_t>(at)].key == key && isIt(at))) at = next[static_cast<size_t>(at)];
        return at;
    }

private:
    size_t PlaceOf(uint64_t key) const { return key & (first.size() - 1); }

    // Follow moves these traces while they are being searched. That works because their keys and
    // their order stay.
    const std::vector<Trace>& traces;
    std::vector<int> first, next;
};

// By how much most of what large pictures cover has moved.
Strokes::Move Strokes::MoveTo(const std::vector<Trace>& now, const Last& last) const {
    constexpr int Large = 10'000;
    struct Vote {
        Move move;
        int64_t pixels;
    };
    // The first vote is for no move, with no pixels. It wins if no large picture is found again.
    std::vector<Vote> votes{{{}, 0}};
    for (const Trace& trace : now) {
        const int pixels = trace.area.Width() * trace.area.Height();
        if (trace.isEven || pixels < Large) continue;
        const int before = last.Find(trace.key, [](int) { return true; });
        if (before < 0) continue;
        const Trace& its = drawn[static_cast<size_t>(before)];
        // A picture of 400 by 300 that was at x = 100 and is now at 90 gives 120,000 pixels to the
        // move (-10, 0).
        const Move move{trace.x - its.x, trace.y - its.y};
        const auto vote = std::ranges::find(votes, move, &Vote::move);
        if (vote == votes.end()) votes.push_back({move, pixels});
        else vote->pixels += pixels;
    }
    return std::ranges::max(votes, {}, &Vote::pixels).move;
}

// The move must be smaller than the target, or the width would be negative; Follow sees to that.
// With a width of 100 and a move of -3, columns 3 to 99 go to 0 to 96. The strips left free keep
// old pixels until they are painted.
void Strokes::Shift(Move move) {
    const int width = target.width - std::abs(move.x), from = std::max(0, -move.x), to = std::max(0, move.x);
    for (int i = 0; i < target.height - std::abs(move.y); ++i) {
        // When moving down, the lowest row goes first, or rows would be overwritten before they
        // are read.
        const int row = move.y > 0 ? target.height - 1 - i : i;
        std::memmove(target.Row(row) + to, target.Row(row - move.y) + from, static_cast<size_t>(width) * 4);
    }
}

// Where what lies below them has changed since it was last seen here.
std::vector<Area> Strokes::ChangedBelow() {
    if (!below) return {};
    const uint64_t before = std::exchange(belowId, below->drawnId);
    if (before == below->drawnId) return {};
    // Just one painting lies between, so its areas suffice. After more than one, the earlier areas
    // are gone and everything counts as changed.
    if (before == below->idBefore) return below->changed;
    return {{0, 0, target.width, target.height}};
}

// Where they differ from those of the last picture. What has only moved with the picture is moved there.
std::vector<Area> Strokes::Follow() {
    const Area whole{0, 0, target.width, target.height};
    if (target.id.Value() != drawnId) return {whole};
    const Last last(drawn);
    const Move move = MoveTo(now, last);
    // Where old pixels lie after the move: with a width of 100 and a move of -10, columns 0 to 90.
    const Area kept = whole.And(Moved(whole, move.x, move.y));
    if (kept.IsEmpty()) return {whole};
    std::vector<Area> different = ChangedBelow();
    if (move != Move{}) {
        Shift(move);
        // The move touches pixels everywhere, so whoever lies on this must renew all, though few
        // parts are painted here.
        changed = {whole};
        // The strips that the move has left free; those without width or height are dropped in
        // Apart. The areas from below are not needed now: a layer stays at its place, so it no
        // longer matches its moved trace and is painted whole.
        different = {{0, 0, whole.right, kept.top},
                     {0, kept.bottom, whole.right, whole.bottom},
                     {0, 0, kept.left, whole.bottom},
                     {kept.right, 0, whole.right, whole.bottom}};
        for (Trace& trace : drawn) {
            // Old traces go where their pixels are now, and both lists are cut to what was kept. A
            // fill of columns 0 to 100 moved by -10 then covers 0 to 90 in both and counts as the
            // same.
            trace.area = Moved(trace.area, move.x, move.y).And(kept);
            if (trace.isEven) continue;
            trace.x += move.x;
            trace.y += move.y;
        }
        for (Trace& trace : now) trace.area = trace.area.And(kept);
    }
    std::vector<int> before(now.size(), -1);
    std::vector<bool> isFound(drawn.size());
    for (size_t i = 0; i < now.size(); ++i) {
        before[i] = last.Find(now[i].key, [&](int at) {
            // Each old stroke is taken once, so if one of two equal strokes is gone, that is
            // noticed.
            return !isFound[static_cast<size_t>(at)] && drawn[static_cast<size_t>(at)] == now[i];
        });
        if (before[i] >= 0) isFound[static_cast<size_t>(before[i])] = true;
    }
    isFound.assign(drawn.size(), false);
    // Equal strokes in another order can look different where they overlap. If A, B becomes B, A,
    // the places are {1, 0}; only A is kept, and B counts as both gone and new.
    const std::vector<bool> isSame = Rising(before);
    for (size_t i = 0; i < now.size(); ++i) {
        if (isSame[i]) isFound[static_cast<size_t>(before[i])] = true;
        else {
            different.push_back(now[i].area);
            if (whenChanged) whenChanged(strokes[i].drawnFor, now[i].area);
        }
    }
    for (size_t i = 0; i < drawn.size(); ++i) {
        // What lay under a stroke that is gone must show again.
        if (!isFound[i]) different.push_back(drawn[i].area);
    }
    return different;
}

void Strokes::Paint(const std::vector<Area>& parts, Bitmap& to, bool roughly) const {
    constexpr int Much = 1'000'000;  // pixels
    constexpr int RoughRows = 4;
    struct Band {
        size_t first, count;
    };
    std::vector<Band> bands;
    int pixels = 0;
    for (size_t i = 0; i < parts.size(); ++i) {
        pixels += parts[i].Width() * parts[i].Height();
        // Relies on the order from Apart, where the parts of a band follow each other from left to
        // right.
        const bool isNext = i == 0 || parts[i].top / BandHeight != parts[i - 1].top / BandHeight;
        if (isNext) bands.push_back({i, 0});
        ++bands.back().count;
    }
    const auto paint = [&](size_t number) {
        const Band& band = bands[number];
        const int top = parts[band.first].top / BandHeight * BandHeight;
        const Area all{parts[band.first].left, top, parts[band.first + band.count - 1].right, top + BandHeight};
        std::vector<const Stroke*> here;
        for (const Stroke& stroke : strokes) {
            if (!stroke.area.And(all).IsEmpty()) here.push_back(&stroke);
        }
        Brush brush(to);
        const auto paintPart = [&](const Area& part) {
            // Nothing of what lies below the last cover can be seen.
            size_t from = here.size();
            const auto covers = [&part](const Stroke& stroke) {
                // A picture from Draw may have holes, so it does not count even with an opaque
                // tint.
                const bool isWhole = stroke.kind == Kind::Fill || stroke.kind == Kind::Cover,
                           isOpaque = stroke.kind == Kind::Layer || (isWhole && stroke.tint.a >= 1);
                return isOpaque && stroke.area.Contains(part);
            };
            while (from > 0 && !covers(*here[from - 1])) --from;
            // Starts with the covering stroke itself. Without one, the part is emptied first, or
            // the last picture would show through.
            if (from > 0) --from;
            else
                for (int y = part.top; y < part.bottom; ++y) std::fill_n(to.Row(y) + part.left, part.Width(), 0);
            for (; from < here.size(); ++from) {
                brush.SetClip(here[from]->area.And(part));
                if (!brush.Clip().IsEmpty()) Put(*here[from], brush);
            }
        };
        for (size_t i = band.first; i < band.first + band.count; ++i) {
            const Area& part = parts[i];
            if (!roughly) {
                paintPart(part);
                continue;
            }
            // Of 10 rows, 0, 4 and 8 are painted, and the others are copies of the one above them.
            for (int y = part.top; y < part.bottom; y += RoughRows) {
                paintPart({part.left, y, part.right, y + 1});
                for (int copy = y + 1; copy < std::min(y + RoughRows, part.bottom); ++copy)
                    std::copy_n(to.Row(y) + part.left, part.Width(), to.Row(copy) + part.left);
            }
        }
    };
    // Little is done sooner than others wake up, unless much lies upon each other there.
    constexpr std::chrono::milliseconds Soon{2};
    size_t done = 0;
    const auto start = std::chrono::steady_clock::now();
    while (pixels <= Much && done < bands.size() && std::chrono::steady_clock::now() - start < Soon) paint(done++);
    // The bands use local variables by reference, so Share must not return before they are done.
    if (done < bands.size()) Share(bands.size() - done, [&](size_t i) { paint(done + i); });
}

void Strokes::Finish(bool roughly) {
    now.clear();
    for (const Stroke& stroke : strokes) now.push_back(TraceOf(stroke));
    const std::vector<Area> parts = Apart(Follow(), target.height);
    // Follow may have cut these to what was kept, but the next comparison needs the full areas.
    for (size_t i = 0; i < now.size(); ++i) now[i].area = strokes[i].area;  // all of it, however it was compared
    std::swap(drawn, now);
    if (parts.empty()) {
        idBefore = drawnId;  // whoever has missed an earlier change must not take this for it
        return;
    }
    Paint(parts, target, roughly);
    // After a move it already holds the whole target and must stay so.
    if (changed.empty()) changed = parts;
    // Taken before the id is replaced, so that a layer above which saw that picture can use
    // `changed`.
    idBefore = target.id.Value();
    target.id = {};
    drawnId = roughly ? 0 : target.id.Value();  // the next picture keeps nothing of a rough one
}

// Paints the same strokes into a new bitmap and leaves the target, the traces and the ids as they
// are.
Bitmap Strokes::Anew() const {
    Bitmap picture(target.width, target.height);
    Paint(Apart({{0, 0, target.width, target.height}}, target.height), picture);
    return picture;
}

}  // namespace dawn
