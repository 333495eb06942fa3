#include "player/paint/Solids.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/Frame2D.h"
#include "engine/workers/Workers.h"

namespace dawn {

namespace {

constexpr int Fine = 3;  // each pixel is the mean of so many in both directions

int Ceil(float value) { return -Floor(-value); }
// For corners: a picture can then be halved twice, and still lies in its place.
int Even(int pixels) { return pixels & ~3; }

struct Rows {
    int first, end;
};

// Calls for each fine pixel of a triangle with the shares of its corners.
template <class Pixel>
void Fill(Vector2 a, Vector2 b, Vector2 c, int width, Rows rows, Pixel pixel) {
    const Vector2 ab = b - a, ac = c - a;
    const float twice = ab.x * ac.y - ab.y * ac.x;
    if (std::abs(twice) < 1e-5f) return;
    auto [left, right] = std::minmax({a.x, b.x, c.x});
    auto [top, bottom] = std::minmax({a.y, b.y, c.y});
    const int x0 = std::max(0, Floor(left)), x1 = std::min(width - 1, Ceil(right));
    const int y0 = std::max(rows.first, Floor(top)), y1 = std::min(rows.end - 1, Ceil(bottom));
    for (int y = y0; y <= y1; ++y) {
        const float py = static_cast<float>(y) + 0.5f - a.y;
        // The part of the row that the triangle covers: where all three shares are above 0.
        float from = static_cast<float>(x0), to = static_cast<float>(x1) + 1;
        auto limit = [&](float atZero, float perPixel) {
            if (std::abs(perPixel) < 1e-9f) {
                if (atZero < 0) to = from - 1;
            } else if (perPixel > 0) {
                from = std::max(from, -atZero / perPixel);
            } else {
                to = std::min(to, -atZero / perPixel);
            }
        };
        const float start = 0.5f - a.x;
        const float v0 = (start * ac.y - py * ac.x) / twice, vStep = ac.y / twice;
        const float w0 = (ab.x * py - ab.y * start) / twice, wStep = -ab.y / twice;
        limit(v0, vStep);
        limit(w0, wStep);
        limit(1 - v0 - w0, -vStep - wStep);
        for (int x = Ceil(from - 1e-3f); x <= std::min(Floor(to + 1e-3f), x1); ++x) {
            const float v = v0 + vStep * static_cast<float>(x), w = w0 + wStep * static_cast<float>(x);
            pixel(x, y, 1 - v - w, v, w);
        }
    }
}

// Which face is seen in each pixel of a picture, and how far away.
struct Sight {
    Sight(int width, int height)
        : width(width),
          height(height),
          faces(static_cast<size_t>(width) * static_cast<size_t>(height)),
          depths(faces.size()) {}

    static constexpr uint32_t None = 0xFFFFFFFF;
    int width, height;
    std::vector<uint32_t, InPictureMemory<uint32_t>> faces;
    std::vector<float, InPictureMemory<float>> depths;

    size_t At(int x, int y) const {
        return static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x);
    }
    // `add` is called with each face's number, and gives it to Add if it can be seen. Rows are drawn by themselves, so
    // that all processors can help.
    void Look(size_t count, bool isShared, auto add) {
        constexpr int Many = 24;
        const int parts = isShared ? Many : 1;
        Share(static_cast<size_t>(parts), [&](size_t part) {
            const int number = static_cast<int>(part);
            const Rows rows{height * number / parts, height * (number + 1) / parts};
            std::fill(faces.begin() + At(0, rows.first), faces.begin() + At(0, rows.end), None);
            std::fill(depths.begin() + At(0, rows.first), depths.begin() + At(0, rows.end), 1e9f);
            for (uint32_t i = 0; i < count; ++i) {
                HelpOthers();
                add(i, rows);
            }
        });
    }
    void Add(uint32_t face, const std::array<Vector2, 3>& at, const std::array<float, 3>& depth, Rows rows) {
        Fill(at[0], at[1], at[2], width, rows, [&](int x, int y, float u, float v, float w) {
            const float here = depth[0] * u + depth[1] * v + depth[2] * w;
            if (here >= depths[At(x, y)]) return;
            depths[At(x, y)] = here;
            faces[At(x, y)] = face;
        });
    }
};

// Light spreads a little around what shines.
void AddBloom(Bitmap& light, int reach) {
    const Bitmap sharp = light;
    Bitmap soft = light.Resized(std::max(1, light.width / reach), std::max(1, light.height / reach));
    soft = soft.Resized(light.width, light.height);
    Brush(light).Shine(soft, 0, 0, 0.6f);
}

class SolidPainter {
public:
    SolidPainter(const Mesh& mesh, float turn, const View& view, const Finish& finish) : view(view), finish(finish) {
        const float turnCos = Cos(turn * DegreesToRadians), turnSin = Sin(turn * DegreesToRadians);
        faces.reserve(mesh.triangles.size());
        for (const Mesh::Triangle& triangle : mesh.triangles) {
            Face face{.its = &triangle};
            for (size_t i = 0; i < 3; ++i) {
                const Vector3 p = triangle.corners[i];
                face.corners[i] = {p.x * turnCos + p.z * turnSin, p.y, p.z * turnCos - p.x * turnSin};
            }
            face.normal = Cross(face.corners[1] - face.corners[0], face.corners[2] - face.corners[0]).Normalized();
            if (Dot(face.normal, view.forward) > 0) face.normal = -face.normal;
            if (triangle.isRound) {
                for (size_t i = 0; i < 3; ++i) {
                    const Vector3 n = triangle.normals[i];
                    face.normals[i] = {n.x * turnCos + n.z * turnSin, n.y, n.z * turnCos - n.x * turnSin};
                }
                const auto all = [&face](auto test) {
                    return test(face.normals[0]) && test(face.normals[1]) && test(face.normals[2]);
                };
                face.isHidden = all([&](Vector3 n) { return Dot(n, view.forward) > 0.02f; });
                face.isDark = all([](Vector3 n) { return Dot(n, ToSun) < -0.02f; });
            }
            face.seen = {Dot(face.normal, view.right), Dot(face.normal, view.up), Dot(face.normal, view.forward)};
            const bool isLevel = std::abs(face.normal.y) > 0.98f;
            face.across = isLevel ? Vector3{1, 0, 0} : Cross({0, 1, 0}, face.normal).Normalized();
            face.along = isLevel ? Vector3{0, 0, 1} : Cross(face.normal, face.across);
            hasLight = hasLight || triangle.light.a > 0;
            faces.push_back(face);
        }
    }

    SolidPicture Draw() {
        SolidPicture result{.scale = view.scale};
        if (faces.empty()) return result;
        const auto prepare = [&](size_t part) {
            if (part == 0) LookFromSun();
            if (part == 1) MakeRoom(result);
            if (part == 2 && finish.hasShadow) DrawShadow(result);
            if (part == 3 && hasLight) DrawPool(result);
        };
        if (finish.isAlone) Share(4, prepare);
        else
            for (size_t part : {0, 1, 2, 3}) prepare(part);
        DrawBody(result);
        return result;
    }

private:
    struct Face {
        std::array<Vector3, 3> corners;
        Vector3 normal, seen;                   // in the world; to the right, up and away from the eye
        Vector3 across, along;                  // on the face: level, and up
        std::array<Vector3, 3> normals;         // of a round one, at its corners
        bool isHidden = false, isDark = false;  // a round one that looks away from the eye, and from the sun
        const Mesh::Triangle* its;

        Vector3 NormalAt(Vector3 p) const {
            if (!its->isRound) return normal;
            const Vector3 a = corners[1] - corners[0], b = corners[2] - corners[0], way = p - corners[0];
            const float aa = Dot(a, a), ab = Dot(a, b), bb = Dot(b, b), wa = Dot(way, a), wb = Dot(way, b);
            const float area = std::max(aa * bb - ab * ab, 1e-12f);
            const float v = Clamp01((bb * wa - ab * wb) / area), w = Clamp01((aa * wb - ab * wa) / area);
            return (normals[0] * std::max(1 - v - w, 0.0f) + normals[1] * v + normals[2] * w).Normalized();
        }
        // One surface, as far as the eye can tell.
        bool IsLike(const Face& other) const {
            return its->isRound && other.its->isRound && its->color == other.its->color &&
                   Dot(normal, other.normal) > 0.5f;
        }
    };

    // Which parts lie in the shadow of others.
    void LookFromSun() {
        Frame2D frame;
        for (const Face& face : faces) {
            for (Vector3 p : face.corners) frame.Add(FromSun(p));
        }
        sunCorner = frame.low - Vector2{2, 2};
        sun.emplace(Ceil(frame.high.x - sunCorner.x) + 2, Ceil(frame.high.y - sunCorner.y) + 2);
        sun->Look(faces.size(), finish.isAlone, [&](uint32_t i, Rows rows) {
            if (faces[i].isDark) return;
            std::array<Vector2, 3> at;
            std::array<float, 3> depth;
            for (size_t k = 0; k < 3; ++k) {
                at[k] = FromSun(faces[i].corners[k]) - sunCorner;
                depth[k] = -Dot(faces[i].corners[k], ToSun);
            }
            sun->Add(i, at, depth, rows);
        });
    }
    Vector2 FromSun(Vector3 p) const { return Vector2{Dot(p, SunRight), -Dot(p, SunUp)} * view.scale; }

    // 0 in the shadow, 1 in the sun. Seen from near, shadows are soft.
    float SunOn(Vector3 p) const {
        const float soft = view.scale * finish.reach * 0.05f;
        if (finish.reach > 1 || soft < 1.5f) return SunAt(p);
        static constexpr Vector2 around[] = {{0, 0},         {0.9f, 0.3f},    {-0.3f, 0.9f},
                                             {-0.9f, -0.3f}, {0.3f, -0.9f},   {0.45f, 0.6f},
                                             {-0.6f, 0.45f}, {-0.45f, -0.6f}, {0.6f, -0.45f}};
        float sum = 0;
        for (Vector2 to : around) sum += SunAt(p + (SunRight * to.x + SunUp * to.y) * (finish.reach * 0.05f));
        return sum / static_cast<float>(std::size(around));
    }
    float SunAt(Vector3 p) const {
        const Vector2 at = FromSun(p) - sunCorner - Vector2{0.5f, 0.5f};
        const int x = Floor(at.x), y = Floor(at.y);
        if (x < 0 || y < 0 || x + 1 >= sun->width || y + 1 >= sun->height) return 1;
        const float depth = -Dot(p, ToSun) - bias * 0.8f, u = at.x - static_cast<float>(x),
                    v = at.y - static_cast<float>(y);
        auto lit = [&](int px, int py) { return sun->depths[sun->At(px, py)] >= depth ? 1.0f : 0.0f; };
        return (lit(x, y) * (1 - u) + lit(x + 1, y) * u) * (1 - v) +
               (lit(x, y + 1) * (1 - u) + lit(x + 1, y + 1) * u) * v;
    }

    // How much of the sky is hidden from a place by what stands around it.
    float Hidden(const Sight& sight, Vector3 normal, int x, int y) const {
        const float Reach = finish.reach;
        const Vector3 facing{Dot(normal, view.right), Dot(normal, view.up), Dot(normal, view.forward)};
        const float pixel = 1 / (view.scale * Fine), depth = sight.depths[sight.At(x, y)];
        float hidden = 0;
        for (Vector2 to : HidesSky) {
            const int dx = RoundToPixel(to.x * Reach / pixel), dy = RoundToPixel(to.y * Reach / pixel);
            if (x + dx < 0 || y + dy < 0 || x + dx >= sight.width || y + dy >= sight.height) continue;
            const float there = sight.depths[sight.At(x + dx, y + dy)];
            if (there > 1e8f) continue;
            const Vector3 way{static_cast<float>(dx) * pixel, -static_cast<float>(dy) * pixel, there - depth};
            const float distance = way.Length() + 1e-4f;
            if (distance > 2 * Reach) continue;
            hidden += std::max(0.0f, Dot(way, facing) / distance - 0.08f) * (1 - distance / (2 * Reach));
        }
        return std::min(1.0f, hidden * 3.2f / static_cast<float>(std::size(HidesSky)));
    }
    static int RoundToPixel(float value) { return Floor(value + 0.5f); }

    Color ColorAt(const Sight& sight, int x, int y, Vector2 corner) const {
        const Face& face = faces[sight.faces[sight.At(x, y)]];
        const Vector2 seen =
            (Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} / Fine + corner) / view.scale;
        const Vector3 p = view.right * seen.x - view.up * seen.y + view.forward * sight.depths[sight.At(x, y)];
        const Vector3 normal = face.NormalAt(p);
        const Color& own = face.its->color;
        const Vector2 at = face.its->surface == Surface::Plain && std::abs(face.normal.y) < 0.98f
                               ? Vector2{p.x + p.z, p.y}
                               : Vector2{Dot(p, face.across), Dot(p, face.along)};
        const float shade = ShadeOf(face.its->surface, at);
        const float sun = Dot(normal, ToSun) > 0 ? SunOn(p + normal * bias) : 0;
        return InLight({own.r * shade, own.g * shade, own.b * shade, own.a}, normal, p.y, sun,
                       Hidden(sight, normal, x, y));
    }

    void MakeRoom(SolidPicture& result) const {
        Frame2D frame;
        for (const Face& face : faces) {
            for (Vector3 p : face.corners) frame.Add(view.Project(p));
        }
        const int margin = hasLight ? RoundToPixel(view.scale * 0.8f) + 1 : 1;
        const Area area = Area{Even(Floor(frame.low.x) - margin), Even(Floor(frame.low.y) - margin),
                               Ceil(frame.high.x) + margin, Ceil(frame.high.y) + margin}
                              .And(finish.window);
        if (area.IsEmpty()) return;
        result.bodyX = area.left;
        result.bodyY = area.top;
        result.body = Bitmap(area.Width(), area.Height());
        if (hasLight) result.light = Bitmap(area.Width(), area.Height());
    }

    // What can be seen there, and which faces fill each pixel.
    Sight LookFromEye(const Area& area) const {
        const Vector2 corner{static_cast<float>(area.left), static_cast<float>(area.top)};
        Sight sight(area.Width() * Fine, area.Height() * Fine);
        sight.Look(faces.size(), finish.isAlone, [&](uint32_t i, Rows rows) {
            if (faces[i].isHidden) return;
            std::array<Vector2, 3> at;
            std::array<float, 3> depth;
            for (size_t k = 0; k < 3; ++k) {
                at[k] = (view.Project(faces[i].corners[k]) - corner) * Fine;
                depth[k] = Dot(faces[i].corners[k], view.forward);
            }
            sight.Add(i, at, depth, rows);
        });
        return sight;
    }

    // A large one band by band: what is known of each pixel takes many times the memory of its colour.
    void DrawBody(SolidPicture& result) const {
        constexpr int MostAtOnce = 1 << 18;  // pixels
        const int width = result.body.width, height = result.body.height;
        if (result.body.IsEmpty()) return;
        const int around = CeilToInt(finish.reach * view.scale) + 1;  // darkens it
        const int most = width * height <= MostAtOnce ? height : std::max(MostAtOnce / width - 2 * around, 2 * around);
        for (int top = 0; top < height; top += most) {
            const Rows rows{top, std::min(top + most, height)};
            DrawBand(result, rows, {std::max(0, rows.first - around), std::min(height, rows.end + around)});
        }
        if (hasLight) AddBloom(result.light, std::max(2, RoundToPixel(view.scale * 0.35f)));
    }
    void DrawBand(SolidPicture& result, Rows rows, Rows seen) const {
        const Area area{result.bodyX, result.bodyY + seen.first, result.bodyX + result.body.width,
                        result.bodyY + seen.end};
        const Sight sight = LookFromEye(area);
        const Vector2 corner{static_cast<float>(area.left), static_cast<float>(area.top)};
        const auto drawRow = [&](int y) {
            HelpOthers();
            uint32_t* light = hasLight ? result.light.Row(y) : nullptr;
            for (int x = 0; x < result.body.width; ++x)
                DrawPixel(sight, x, y - seen.first, corner, result.body.Row(y)[x], light ? light + x : nullptr);
        };
        if (finish.isAlone)
            Share(static_cast<size_t>(rows.end - rows.first),
                  [&](size_t i) { drawRow(rows.first + static_cast<int>(i)); });
        else
            for (int y = rows.first; y < rows.end; ++y) drawRow(y);
    }

    // Each face is coloured once, and counts as far as it fills the pixel.
    void DrawPixel(const Sight& sight, int x, int y, Vector2 corner, uint32_t& body, uint32_t* its) const {
        constexpr int All = Fine * Fine;
        std::array<uint32_t, All> found;
        std::array<Color, All> colors;
        size_t count = 0;
        Color sum, light;
        float most = -1e9f, least = 1e9f;
        for (int i = 0; i < All; ++i) {
            const int px = x * Fine + i % Fine, py = y * Fine + i / Fine;
            const uint32_t face = sight.faces[sight.At(px, py)];
            if (face == Sight::None) continue;
            size_t k = 0;
            while (k < count && found[k] != face && !faces[found[k]].IsLike(faces[face])) ++k;
            if (k == count) {
                found[count] = face;
                colors[count++] = ColorAt(sight, px, py, corner);
            }
            const float depth = sight.depths[sight.At(px, py)];
            most = std::max(most, depth);
            least = std::min(least, depth);
            auto add = [](Color& to, const Color& color) {
                to = {to.r + color.r * color.a, to.g + color.g * color.a, to.b + color.b * color.a, to.a + color.a};
            };
            add(sum, colors[k]);
            add(light, faces[face].its->light);
        }
        if (count == 0) return;
        const float edge = count > 1 && most - least < 0.3f ? EdgeLight(found, count) : 1;
        auto mean = [](const Color& c, float by) {
            const float a = std::max(c.a, 1e-6f);
            return Color{c.r / a * by, c.g / a * by, c.b / a * by, c.a / All};
        };
        body = ToPixel(mean(sum, edge));
        if (light.a > 0) *its = ToPixel(mean(light, 1));
    }

    // Where two faces meet in an edge that stands out, it catches the light.
    template <class Found>
    float EdgeLight(const Found& found, size_t count) const {
        for (size_t i = 1; i < count; ++i) {
            const Face &a = faces[found[0]], &b = faces[found[i]];
            if (a.its->isRound || b.its->isRound || Dot(a.normal, b.normal) > 0.8f) continue;
            const Vector3 middle = (b.corners[0] + b.corners[1] + b.corners[2]) / 3;
            if (Dot(middle - a.corners[0], a.normal) < -0.01f) return 1.16f;
        }
        return 1;
    }

    void DrawShadow(SolidPicture& result) const {
        auto cast = [](Vector3 p) { return p - ToSun * (p.y / ToSun.y); };
        auto below = [](Vector3 p) { return Vector3{p.x, 0, p.z}; };
        float tall = 0;
        for (const Face& face : faces) tall = std::max(tall, face.corners[0].y);
        // Seen from near it is so soft that a quarter of its pixels in each direction does.
        constexpr int Quarter = 4;
        const int by = view.scale > 80 ? Quarter : 1;
        View rough = view;
        rough.scale /= static_cast<float>(by);
        const int soft = std::max(1, RoundToPixel(rough.scale * 0.14f));
        const int wide = std::max(1, RoundToPixel(rough.scale * std::min(0.1f + tall * 0.15f, 0.6f)));
        Frame2D frame;
        for (const Face& face : faces) {
            for (Vector3 p : face.corners) {
                frame.Add(rough.Project(cast(p)));
                frame.Add(rough.Project(below(p)));
            }
        }
        const int margin = std::max(soft, wide) + 2;
        result.shadowX = Even(Floor(frame.low.x) - margin);
        result.shadowY = Even(Floor(frame.low.y) - margin);
        const Vector2 corner{static_cast<float>(result.shadowX), static_cast<float>(result.shadowY)};
        const int width = Ceil(frame.high.x - corner.x) + margin, height = Ceil(frame.high.y - corner.y) + margin;
        Bitmap falls(width, height), stands(width, height);
        for (const Face& face : faces) {
            if (face.isDark) continue;
            HelpOthers();
            const bool isLow = std::min({face.corners[0].y, face.corners[1].y, face.corners[2].y}) < 0.6f;
            std::array<Vector2, 3> far, near;
            for (size_t i = 0; i < 3; ++i) {
                far[i] = rough.Project(cast(face.corners[i])) - corner;
                near[i] = rough.Project(below(face.corners[i])) - corner;
            }
            Fill(far[0], far[1], far[2], width, {0, height},
                 [&](int x, int y, float, float, float) { falls.Row(y)[x] = 0xFF000000; });
            if (!isLow) continue;
            Fill(near[0], near[1], near[2], width, {0, height},
                 [&](int x, int y, float, float, float) { stands.Row(y)[x] = 0xFF000000; });
        }
        result.shadow = falls.Silhouette(Color::Hex(0x1C1530, 0.44f), soft);
        Brush(result.shadow).Draw(stands.Silhouette(Color::Hex(0x1C1420, 0.4f), wide), 0, 0);
        if (by == 1) return;
        result.shadow = result.shadow.Resized(width * by, height * by);
        result.shadowX *= by;
        result.shadowY *= by;
    }

    // The light that lamps and windows throw on the ground.
    void DrawPool(SolidPicture& result) const {
        constexpr float Reach = 4.5f, Grid = 3;  // metres, and pixels a metre at first
        const View rough{view.right, view.up, view.forward, Grid};
        struct Source {
            Vector2 at;
            Color color;
            float strength;
        };
        std::vector<Source> sources;
        Frame2D frame;
        for (const Face& face : faces) {
            const Color& light = face.its->light;
            if (light.a <= 0) continue;
            const Vector3 middle = (face.corners[0] + face.corners[1] + face.corners[2]) / 3;
            const float size = Cross(face.corners[1] - face.corners[0], face.corners[2] - face.corners[0]).Length() / 2;
            const Vector3 falls = middle + Vector3{face.normal.x, 0, face.normal.z} * (0.6f + middle.y * 0.35f);
            sources.push_back({rough.Project({falls.x, 0, falls.z}), light,
                               (face.its->isRound ? size * 2 : std::min(0.12f + size * 0.3f, 0.4f)) /
                                   (1 + middle.y * middle.y * 0.03f)});
            frame.Add(sources.back().at);
        }
        const Vector2 reach = Vector2{1, 0.6f} * (Reach * Grid), low = frame.low - reach;
        const int width = Ceil(frame.high.x + reach.x - low.x), height = Ceil(frame.high.y + reach.y - low.y);
        Bitmap pool(width, height);
        for (int y = 0; y < height; ++y) {
            HelpOthers();
            for (int x = 0; x < width; ++x) {
                Color sum;
                for (const Source& source : sources) {
                    const Vector2 way =
                        Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} + low - source.at;
                    const float part = 1 - Vector2{way.x / reach.x, way.y / reach.y}.SquaredLength();
                    if (part <= 0) continue;
                    const float much = part * part * source.strength * source.color.a;
                    sum = {sum.r + source.color.r * much, sum.g + source.color.g * much, sum.b + source.color.b * much,
                           0};
                }
                // Many lamps together don't burn the ground white.
                const float over = 1 / (1 + 1.7f * std::max({sum.r, sum.g, sum.b}));
                pool.Row(y)[x] = ToPixel({sum.r * over, sum.g * over, sum.b * over, 1});
            }
        }
        const float grown = view.scale / Grid;
        result.poolX = Floor(low.x * grown);
        result.poolY = Floor(low.y * grown);
        result.pool = pool.Resized(RoundToPixel(static_cast<float>(width) * grown),
                                   RoundToPixel(static_cast<float>(height) * grown));
    }

    const View view;
    const Finish finish;
    const float bias = std::min(0.05f, finish.reach * 0.05f);  // so that nothing shades itself
    std::vector<Face> faces;
    bool hasLight = false;
    std::optional<Sight> sun;
    Vector2 sunCorner;
};

}  // namespace

SolidPicture DrawSolid(const Mesh& mesh, float turn, const View& view, const Finish& finish) {
    return SolidPainter(mesh, turn, view, finish).Draw();
}

Bitmap DrawThing(const Mesh& mesh, int width, int height, bool isAwaited) {
    const Quaternion eye = Quaternion::Euler({28, 45, 0});
    View view{eye * Vector3{1, 0, 0}, eye * Vector3{0, 1, 0}, eye * Vector3{0, 0, 1}, 1};
    Frame2D frame;
    for (const Mesh::Triangle& triangle : mesh.triangles) {
        for (Vector3 p : triangle.corners) frame.Add(view.Project(p));
    }
    const Vector2 size = frame.Size();
    const auto wide = static_cast<float>(width), tall = static_cast<float>(height);
    view.scale = std::min(wide / size.x, tall / size.y) * 0.97f;
    const SolidPicture picture = DrawSolid(mesh, 0, view, {.reach = 0.4f, .hasShadow = false, .isAlone = isAwaited});
    Bitmap result(width, height);
    const Vector2 middle = (frame.low + frame.high) * (view.scale / 2);
    const int x = picture.bodyX - Floor(middle.x - wide / 2), y = picture.bodyY - Floor(middle.y - tall / 2);
    Brush brush(result);
    brush.Draw(picture.body, x, y);
    if (!picture.light.IsEmpty()) brush.Draw(picture.light, x, y, Color::White().WithAlpha(0.5f));
    return result;
}

}  // namespace dawn
