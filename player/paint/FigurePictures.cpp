/*
 * Keeps pictures of the figures in the world and draws portraits for the interface. Prepare runs
 * once a frame: it finds a picture for each figure by look, pose, direction and size, draws
 * missing ones while there is time, and lets the rest keep what they showed before. Forget then
 * drops what has been unused for long or takes too much memory. A Portrait draws one figure by
 * itself and chooses between the whole body and the head.
 */
#include "player/paint/FigurePictures.h"

#include <algorithm>

#include "engine/base/Frame2D.h"
#include "engine/base/Spent.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/scene/SceneObject.h"
#include "engine/workers/Workers.h"
#include "player/paint/Pictures.h"

namespace dawn {

namespace {

constexpr std::chrono::milliseconds TimeAFrame{2};
constexpr size_t Few = 4;       // figures, for one processor
constexpr int Turns = 16;       // directions that look different
constexpr int PartHeight = 40;  // pixels: see FigurePicture
constexpr int LeastShown = 4;   // pictures: whoever strikes quickly takes no more than 15 poses a second

// Twelve poses a second, but no more than 24: half a second has 6, and three seconds have 24, so 8
// a second.
int FramesOf(const Motion& motion) { return std::clamp(RoundToInt(motion.seconds * 12), 1, 24); }

Pose PoseOf(const Moment& moment) {
    if (!moment.motion) return {};
    // Takes the pose at the beginning of the frame and not at the exact share, so that moments
    // with the same FrameOf give the same picture.
    return moment.motion->At(static_cast<float>(FrameOf(moment)) / static_cast<float>(FramesOf(*moment.motion)));
}

constexpr float NearFrom = 75;  // pixels a metre, from which on one sees eyes

struct Line {
    Color color;
    int width = 0;  // in pixels
};

Line LineAround(const FigureModel& figure, float scale) {
    const float width = figure.Number("_OutlineWidth") * scale;
    // A width of zero means no line. Any other is at least a pixel, or it would vanish on small
    // figures.
    if (width <= 0) return {};
    return {figure.GetColor("_OutlineColor"), std::max(1, RoundToInt(width))};
}

// Rows of so many pixels, from the first to the last column where something is.
std::vector<Area> FilledParts(const Bitmap& picture, int height) {
    std::vector<Area> parts;
    for (int top = 0; top < picture.height; top += height) {
        const int bottom = std::min(top + height, picture.height);
        int left = picture.width, right = 0;
        // Where it is drawn larger, each row reaches into its neighbours.
        for (int y = std::max(0, top - 1); y < std::min(bottom + 1, picture.height); ++y) {
            const uint32_t* row = picture.Row(y);
            // Each row only searches outside of what earlier rows have found, so a filled part is
            // read once at most.
            for (int x = 0; x < left; ++x) {
                if (row[x] != 0) left = x;
            }
            for (int x = picture.width; x > right; --x) {
                if (row[x - 1] != 0) right = x;
            }
        }
        // One column more on each side, for the same reason as the rows. With something in the
        // first column, left is -1, so whoever uses the parts must cut them to the picture.
        if (left < right) parts.push_back({left - 1, top, right + 1, bottom});
    }
    return parts;
}

}  // namespace

int FrameOf(const Moment& moment) {
    if (!moment.motion || moment.motion->keys.empty()) return 0;
    // The small addend saves shares that fall just short of a whole frame. With 6 frames, a share
    // of 1 gives 6: a loop goes back to 0, while others stay at their end pose.
    const int count = FramesOf(*moment.motion),
              at = static_cast<int>(moment.share * static_cast<float>(count) + 0.001f);
    return moment.motion->loop ? at % count : at;
}

static size_t BytesOf(const FigurePicture& picture) { return picture.body.Bytes() + picture.shadow.Bytes(); }

void FigurePictures::ForgetBefore(int64_t oldest) {
    std::erase_if(all, [&](const auto& entry) {
        const bool isOld = entry.second.lastUse < oldest;
        // The bytes must be taken off before the entry is gone.
        if (isOld) bytes -= BytesOf(entry.second);
        return isOld;
    });
    // Figures whose last picture has gone are forgotten too, so that the list doesn't grow with
    // those that left.
    std::erase_if(shown, [this](const auto& entry) { return !all.contains(entry.second.key); });
}

void FigurePictures::Forget() {
    constexpr int64_t Long = 900;      // pictures without being shown
    constexpr size_t Most = 64 << 20;  // bytes of all together
    if (frame % 10 == 0) ForgetBefore(frame - Long);
    if (bytes <= Most) return;
    // No more than that: the next ones are drawn into the same memory, while it is still at hand.
    std::vector<std::pair<int64_t, uint64_t>> oldest;
    for (const auto& [key, picture] : all) {
        // Those used in this frame are spared even above the limit, because `seen` points at them.
        if (picture.lastUse < frame) oldest.emplace_back(picture.lastUse, key);
    }
    std::ranges::sort(oldest);
    // From the longest unused on. `shown` may still name a key erased here, so Prepare looks each
    // one up in `all` before it uses it.
    for (const auto& [lastUse, key] : oldest) {
        if (bytes <= Most) break;
        const auto found = all.find(key);
        bytes -= BytesOf(found->second);
        all.erase(found);
    }
}

// Fills in the picture of each entry of `seen`, or null if there is none to show yet. Pointers
// into `all` are held while more entries are added, so it must be a map that leaves its entries in
// place.
void FigurePictures::Prepare(std::vector<Seen>& seen, const View& view, bool isSharp, bool comeNearer) {
    const Spent here("figures");
    struct Missing {
        const FigureModel* figure;
        Moment moment;
        float turn, scale;
        Line line;
        FigurePicture* picture;
    };
    ++frame;
    std::vector<Missing> missing;
    std::vector<uint64_t> keys;
    for (auto& [figure, scale, picture] : seen) {
        const auto last = shown.find(figure);
        // A picture first shown in frame 10 stays until frame 13, whatever the figure does, and
        // may change in frame 14. Sharp pictures don't wait.
        if (!isSharp && last != shown.end() && frame - last->second.since < LeastShown) {
            if (const auto pose = all.find(last->second.key); pose != all.end()) {
                keys.push_back(pose->first);
                picture = &pose->second;
                pose->second.lastUse = frame;
                continue;
            }
        }
        const Vector3 ahead = figure->Owner().Forward();
        // Gives -8 to 8, in steps of 22.5 degrees. Both ends mean the same direction, and the
        // remainder in the key makes both 8.
        const int turn = RoundToInt(std::atan2(ahead.x, ahead.z) / (2 * Pi) * Turns);
        const Moment moment = figure->Now();
        // With comeNearer, the size in the key is rounded to a power of 1.12, so 100 becomes about
        // 104 and figures within some 6 percent share a picture. It is still drawn in the exact
        // size of the one who asked first.
        const float size = figure->height * figure->Owner().WorldScale().y;
        // One that is there in nearly the same size will do, stretched a little.
        const float sharp = scale * size,
                    nearly = comeNearer ? Pow(1.12f, std::round(std::log(sharp) / std::log(1.12f))) : sharp;
        const Line line = LineAround(*figure, nearly / size);
        const PictureKey key(figure->Look().LookId(), figure->carries, figure->isArmed, moment.motion, FrameOf(moment),
                             (turn + Turns) % Turns, nearly, line.color, line.width, view.right, view.up);
        // One key for each entry of `seen`, here or above, since the last loop finds them by the
        // same index.
        keys.push_back(key.value);
        FigurePicture& own = all[key.value];
        // A scale of 0 means not drawn yet. If another figure has asked for the same picture in
        // this frame, lastUse is already set, and it isn't listed twice; so this check must come
        // before the next line.
        if (own.scale == 0 && own.lastUse != frame)
            missing.push_back({figure, moment, static_cast<float>(turn) * 360 / Turns, sharp, line, &own});
        own.lastUse = frame;
        picture = &own;
    }
    // First those who can't be seen until then, and then who has stood still for the longest time.
    std::ranges::stable_sort(missing, {}, [this](const Missing& one) {
        const auto its = shown.find(one.figure);
        return its == shown.end() ? 0 : its->second.since;
    });
    // May run on several processors at once. Each call writes only to its own picture, and the
    // shared count of bytes waits until they are done.
    const auto draw = [&](size_t i) {
        const Missing& one = missing[i];
        View its = view;
        its.scale = one.scale;
        *one.picture = DrawFigure(one.figure->Look().Build(PoseOf(one.moment), one.figure->carries,
                                                           its.scale >= NearFrom, one.figure->isArmed),
                                  one.turn, its, {.reach = 0.35f});
        if (one.line.width > 0) {
            one.picture->body = one.picture->body.Outlined(one.line.color, one.line.width);
            // The line makes the picture larger on each side, so its corner moves back: with a
            // width of 2, from 10 to 8.
            one.picture->bodyX -= one.line.width;
            one.picture->bodyY -= one.line.width;
        }
        one.picture->bodyParts = FilledParts(one.picture->body, PartHeight);
        one.picture->shadowParts = FilledParts(one.picture->shadow, std::max(1, PartHeight / one.picture->shadowGrows));
        one.picture->lastUse = frame;
    };
    // To wake others for a few, and to wait for them, takes more than it spares.
    const auto start = std::chrono::steady_clock::now();
    // Sharp pictures are all drawn, however long it takes. Otherwise what isn't reached keeps a
    // scale of 0 and is listed again in the next frame it is seen.
    if (isSharp) Share(missing.size(), draw);
    else if (missing.size() > Few) ShareFor(TimeAFrame, missing.size(), draw);
    else
        for (size_t i = 0; i < missing.size() && std::chrono::steady_clock::now() - start < TimeAFrame; ++i) draw(i);
    for (const Missing& one : missing) {
        if (one.picture->scale > 0) bytes += BytesOf(*one.picture);
    }
    for (size_t i = 0; i < seen.size(); ++i) {
        const bool isThere = seen[i].picture->scale > 0;
        const auto before = shown.find(seen[i].figure);
        // Who has no picture of its own yet keeps the last one it showed, if that still exists.
        const auto pose = isThere                 ? all.find(keys[i])
                          : before == shown.end() ? all.end()
                                                  : all.find(before->second.key);
        seen[i].picture = nullptr;
        if (pose == all.end()) continue;
        FigurePicture& picture = pose->second;
        picture.lastUse = frame;
        Shown& its = shown[seen[i].figure];
        // `since` changes only with the picture, as it tells both how long to keep it and who
        // comes first among the missing.
        if (std::exchange(its.key, pose->first) != pose->first) its.since = frame;
        seen[i].picture = &picture;
    }
    // Comes last, when the pictures to be shown have this frame as their lastUse and are spared.
    Forget();
}

// From a little above, with the sun from the left behind the painter.
constexpr float Sideways = 72, Down = 6, TurnedBy = 180 - 20;

// How far one who jumps leaves the ground, in metres. Breathing is no jump.
static float RiseOf(const Moment& moment) {
    // Looks through the same poses that are drawn, so the room fits what will be seen.
    float rise = 0;
    const int frames = moment.motion ? FramesOf(*moment.motion) : 0;
    for (int i = 0; i < frames; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(frames);
        rise = std::max(rise, moment.motion->At(share)[Pose::Move].y);
    }
    return rise < 0.05f ? 0 : rise;
}

Portrait::Portrait(const FigureLook& figure, const Moment& moment, int width, int height)
    : figure(figure), pose(PoseOf(moment)), width(width), height(height) {
    const bool isWhole = height > width * 5 / 4;
    const float rise = RiseOf(moment);
    // The rows that a jump needs on top, rounded up: a height of 200, a rise of 0.3 and a figure
    // of 1.8 metres give 34. A picture of the head needs none.
    if (isWhole && rise > 0) above = RoundToInt(static_cast<float>(height) * rise / this->figure.Height() + 0.5f);
}

// The result is `above` rows higher than asked for, and DrawMoving begins it that much higher.
Bitmap Portrait::Draw(bool isAwaited) const {
    const Quaternion eye = Quaternion::Euler({Down, Sideways, 0});
    const auto wide = static_cast<float>(width), high = static_cast<float>(height);
    View view{eye * Vector3{1, 0, 0}, eye * Vector3{0, 1, 0}, eye * Vector3{0, 0, 1}, 1};
    const bool isWhole = height > width * 5 / 4 || figure.kind != FigureKind::Person;
    // Tools would cover the face.
    const float pixelsPerMetre = isWhole ? high / 2 : std::min(wide, high) / 0.9f;
    // The pixels a metre are only an estimate, to decide about eyes: a whole figure 200 pixels
    // high gets 100 and has them.
    const std::vector<BodyPart> shapes = figure.Build(pose, FigureTool::None, pixelsPerMetre >= NearFrom, isWhole);

    // What must be in the picture: all, or the head with its hat and the shoulders. It doesn't follow the motion.
    const float chin = figure.Height() - (std::min(width, height) < 56 ? 0.72f : 0.8f) * figure.height;
    Frame2D frame;
    // Corners are turned here by the same angle that DrawFigure gets below, or the frame wouldn't
    // fit the figure.
    const float turnCos = Cos((Sideways + TurnedBy) * DegreesToRadians),
                turnSin = Sin((Sideways + TurnedBy) * DegreesToRadians);
    // Built at rest and not in its pose, so the scale stays the same through a motion and the
    // figure doesn't swell and shrink.
    for (const BodyPart& shape : figure.Build({}, FigureTool::None, false, isWhole)) {
        for (Vector3 p : shape.Corners()) {
            if (!isWhole && (p.y < chin || std::abs(p.x) > 0.3f || p.y > figure.Height() + 0.8f)) continue;
            frame.Add(view.Project({p.x * turnCos + p.z * turnSin, p.y, p.z * turnCos - p.x * turnSin}));
        }
    }
    const Vector2 size = frame.Size(), middle = (frame.low + frame.high) / 2;
    const float filled = figure.kind == FigureKind::PiggyBank ? 0.8f : 0.95f;  // it hops
    // The tighter side decides, so both fit: 1 by 1.8 metres in 100 by 200 pixels gives 100, of
    // which 95 are used.
    view.scale = std::min(wide / size.x, high / size.y) * filled;
    const int left = Floor(middle.x * view.scale - wide / 2);
    // A whole figure is centred. A head stands on the lower edge, since y goes down here and
    // frame.high is the bottom: the shoulders are cut off there without a gap.
    const int top = Floor(isWhole ? middle.y * view.scale - high / 2 : frame.high.y * view.scale - high);
    const Area window{left, top - above, left + width, top + height};
    const SolidPicture picture =
        DrawFigure(shapes, Sideways + TurnedBy, view,
                   {.reach = 0.35f, .hasShadow = false, .isAlone = isAwaited, .window = window});
    Bitmap result(width, height + above);
    // The picture has its place in the view's pixels. Taking off the window's corner brings it
    // into the result, with the rows for the jump on top.
    if (!picture.body.IsEmpty()) Brush(result).Draw(picture.body, picture.bodyX - left, picture.bodyY - top + above);
    return result;
}

}  // namespace dawn
