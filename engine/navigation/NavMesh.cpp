/*
 * Keeps a walkable mesh made of flat grounds and box-shaped obstacles, and answers queries for the
 * nearest point, a path or a slide along it. Components put themselves on its lists and mark it
 * stale, but nothing is rebuilt until a query calls Refresh. That compares the present outlines
 * with those of the last build, finds the tiles a difference touches, has Make build them with
 * Recast or take them from its cache, and swaps them into the Detour mesh. Queries then look up
 * the polygon nearest to a point, filtered by area, and go on from there.
 */
#include "engine/navigation/NavMesh.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <map>
#include <set>
#include <unordered_map>

#include "engine/base/Errors.h"
#include "engine/base/Fields.h"
#include "engine/base/Frame2D.h"
#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "engine/frame/Frame.h"
#include "engine/workers/Workers.h"

namespace dawn {

namespace {

// The mesh is cut from a grid, tile by tile.
constexpr float CellSize = 0.15f, CellHeight = 0.0625f;
constexpr float WalkerRadius = 0.3f, WalkerHeight = 1.8f, HighestStep = 0.4f;
constexpr int TileCells = 128;
// 128 cells of 0.15 make a tile 19.2 wide.
constexpr float TileSize = TileCells * CellSize;
// WalkerRadius in cells, 0.3 / 0.15; the three numbers have to change together.
constexpr int RadiusCells = 2;
// A tile is built with this margin around it, so that erosion at its edge sees the ground and
// obstacles next door and does not cut a gap along the seam.
constexpr int BorderCells = RadiusCells + 3;
// In Detour's 32-bit references 1024 tiles take 10 bits and 4096 polygons 12, which leaves 10 for
// the salt, the fewest that dtNavMesh::init accepts. So neither number can grow by itself.
constexpr int MaxTiles = 1024, MaxPolygonsInTile = 4096, LongestPath = 512;
// How far beside the mesh the ends of a path may lie.
constexpr float EndTolerance = 1;

using TilePlace = std::pair<int, int>;

// The outline of ground or of an obstacle as it was when the mesh was made.
struct Piece {
    std::array<Vector3, 4> corners;
    float low, high;  // heights
    int area;         // -1: an obstacle

    // Refresh compares with this, exactly: the slightest movement has the tiles of a piece made
    // again.
    bool operator==(const Piece&) const = default;
};

// The size lies flat, its y running along the owner's z. The corners must keep this order round
// the outline, since IsPlain tells inside from outside by the side of each edge a point is on.
Piece PieceOf(const NavMeshSource& source) {
    Piece piece{.area = source.area};
    const float x = source.size.x / 2, z = source.size.y / 2;
    const std::array<Vector3, 4> corners{Vector3{-x, 0, -z}, {-x, 0, z}, {x, 0, z}, {x, 0, -z}};
    for (int i = 0; i < 4; ++i) piece.corners[i] = source.Owner().ToWorld(corners[i]);
    const auto [low, high] =
        std::minmax({piece.corners[0].y, piece.corners[1].y, piece.corners[2].y, piece.corners[3].y});
    piece.low = low;
    piece.high = high;
    return piece;
}

// Recast uses an obstacle's corners as an outline seen from above and takes its heights from low
// and high, so these are measured separately, through the middle of the box.
Piece PieceOf(const NavMeshObstacle& obstacle) {
    Piece piece{.area = -1};
    const Vector3 c = obstacle.center, half = obstacle.size * 0.5f;
    const std::array<Vector2, 4> corners{
        Vector2{-half.x, -half.z}, {-half.x, half.z}, {half.x, half.z}, {half.x, -half.z}};
    for (int i = 0; i < 4; ++i) {
        piece.corners[i] = obstacle.Owner().ToWorld({c.x + corners[i].x, c.y, c.z + corners[i].y});
    }
    piece.low = obstacle.Owner().ToWorld({c.x, c.y - half.y, c.z}).y;
    piece.high = obstacle.Owner().ToWorld({c.x, c.y + half.y, c.z}).y;
    return piece;
}

template <class Visit>
void EachTileOf(const Piece& piece, Visit visit) {
    Frame2D frame;
    for (const Vector3& corner : piece.corners) frame.Add({corner.x, corner.z});
    // A piece also counts for tiles whose margin it touches. One that spans 19 to 19.1 in x lies
    // in tile 0, but with 0.75 added it reaches 19.85 and so tile 1 as well.
    constexpr float Reach = BorderCells * CellSize;
    const int lastX = FloorToInt((frame.high.x + Reach) / TileSize),
              lastY = FloorToInt((frame.high.y + Reach) / TileSize);
    for (int y = FloorToInt((frame.low.y - Reach) / TileSize); y <= lastY; ++y) {
        for (int x = FloorToInt((frame.low.x - Reach) / TileSize); x <= lastX; ++x) visit(TilePlace(x, y));
    }
}

// Lets unique_ptr give Recast and Detour objects back through the library's own free functions.
template <class T, void (*Free)(T*)>
struct Freed {
    void operator()(T* object) const { Free(object); }
};
template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, Freed<T, Free>>;

// The bit of an area in the mask is the flag that Build and BuildPlain give its polygons, 1 <<
// area. A polygon passes when its bit is in the mask.
dtQueryFilter FilterFor(AreaMask areas) {
    dtQueryFilter filter;
    filter.setIncludeFlags(static_cast<unsigned short>(areas));
    return filter;
}

// One tile, from the pieces that touch it.
class TileBuilder {
public:
    TileBuilder(TilePlace place, std::vector<Piece> pieces) : place(place), pieces(std::move(pieces)) {}

    // The data of a Detour tile; none where nobody can walk.
    std::string Build() {
        // Only ground sets the range of heights. Where there is none, low stays above high and the
        // tile is empty, however many obstacles stand there.
        float low = INFINITY, high = -INFINITY;
        for (const Piece& piece : pieces) {
            if (piece.area < 0) continue;
            low = std::min(low, piece.low);
            high = std::max(high, piece.high);
        }
        if (low > high) return {};
        if (IsPlain()) return BuildPlain();
        const float border = BorderCells * CellSize;
        // Sixteen cells of 0.0625 make one unit of height, so a bottom at a whole number gives the
        // height levels of neighbouring tiles the same steps.
        const float bottom = std::floor(low - 1), x = place.first * TileSize, z = place.second * TileSize;
        const float from[] = {x - border, bottom, z - border};
        const float to[] = {x + TileSize + border, high + WalkerHeight + 1, z + TileSize + border};
        const int size = TileCells + 2 * BorderCells;

        Owned<rcHeightfield, rcFreeHeightField> grid(rcAllocHeightfield());
        Check(rcCreateHeightfield(&context, *grid, size, size, from, to, CellSize, CellHeight));
        // Both are rounded down: 0.4 / 0.0625 = 6.4 gives 6 levels of climb, and 1.8 / 0.0625 =
        // 28.8 gives 28 of headroom.
        const int climb = static_cast<int>(HighestStep / CellHeight),
                  height = static_cast<int>(WalkerHeight / CellHeight);
        for (const Piece& piece : pieces) {
            if (piece.area < 0) continue;
            const int triangles[] = {0, 1, 2, 0, 2, 3};
            // Shifted by one because Recast takes 0 for unwalkable; the shift is undone once the
            // polygons are made. Where two grounds lie within one climb of each other, Recast
            // keeps the higher area number.
            const unsigned char area = static_cast<unsigned char>(piece.area + 1);  // 0 is closed ground
            const unsigned char areas[] = {area, area};
            Check(rcRasterizeTriangles(&context, &piece.corners[0].x, 4, triangles, areas, 2, *grid, climb));
        }
        rcFilterWalkableLowHeightSpans(&context, height, *grid);

        Owned<rcCompactHeightfield, rcFreeCompactHeightfield> ground(rcAllocCompactHeightfield());
        Check(rcBuildCompactHeightfield(&context, height, climb, *grid, *ground));
        for (const Piece& piece : pieces) {
            if (piece.area >= 0) continue;
            // Must come before the erosion below, so that walkers keep their radius away from
            // obstacles as they do from the edge of the ground.
            rcMarkConvexPolyArea(&context, &piece.corners[0].x, 4, piece.low, piece.high, RC_NULL_AREA, *ground);
        }
        Check(rcErodeWalkableArea(&context, RadiusCells, *ground));
        // Unlike Recast's watershed partitioning, the monotone one needs no distance field built
        // first.
        Check(rcBuildRegionsMonotone(&context, *ground, BorderCells, 8, 400));

        Owned<rcContourSet, rcFreeContourSet> outlines(rcAllocContourSet());
        Check(rcBuildContours(&context, *ground, 1.0f, static_cast<int>(12 / CellSize), *outlines));
        Owned<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
        Check(rcBuildPolyMesh(&context, *outlines, DT_VERTS_PER_POLYGON, *mesh));
        if (mesh->npolys == 0) return {};
        for (int i = 0; i < mesh->npolys; ++i) {
            mesh->areas[i] = static_cast<unsigned char>(mesh->areas[i] - 1);
            // Detour's filter looks at flags, not at areas. They have 16 bits, which is just
            // enough for areas 0 to 15.
            mesh->flags[i] = static_cast<unsigned short>(1u << mesh->areas[i]);
        }

        // The grid holds the upper end of each cell; walkers shall stand on the ground itself.
        mesh->bmin[1] -= CellHeight;
        return Pack(*mesh);
    }

private:
    // Nothing but one flat piece of ground, as most of the land is: that needs no grid.
    bool IsPlain() const {
        // Build has already left if there was no ground, so a single piece here is ground and not
        // an obstacle.
        const Piece& ground = pieces[0];
        if (pieces.size() != 1 || ground.high - ground.low > 0.001f) return false;
        constexpr float Reach = BorderCells * CellSize;
        const float left = place.first * TileSize - Reach, near = place.second * TileSize - Reach;
        const float right = left + TileSize + 2 * Reach, far = near + TileSize + 2 * Reach;
        for (int i = 0; i < 4; ++i) {
            const Vector3 a = ground.corners[i], b = ground.corners[(i + 1) % 4];
            // The piece has four straight sides and bulges outward, so it covers the tile with its
            // margin when the four corners of that square are on the inner side of each edge.
            for (const auto& [x, z] : {std::pair{left, near}, {left, far}, {right, far}, {right, near}}) {
                if ((b.x - a.x) * (z - a.z) - (b.z - a.z) * (x - a.x) > 0) return false;
            }
        }
        return true;
    }

    std::string BuildPlain() {
        // Corners are counted in cells, from 0 to 128. A polygon has room for six corners and then
        // six neighbours. Beyond marks a side on the tile's border, with its direction in the low
        // bits: 0 for -x, 1 for +z, 2 for +x and 3 for -z, in step with the order of the corners.
        constexpr unsigned short End = TileCells, None = RC_MESH_NULL_IDX, Beyond = 0x8000;
        unsigned short corners[] = {0, 0, 0, 0, 0, End, End, 0, End, End, 0, 0};
        // Its corners, and which sides lead to other tiles.
        unsigned short square[] = {0, 1, 2, 3, None, None, Beyond, Beyond | 1, Beyond | 2, Beyond | 3, None, None};
        unsigned char area = static_cast<unsigned char>(pieces[0].area);
        unsigned short flag = static_cast<unsigned short>(1u << area);
        const float x = place.first * TileSize, y = pieces[0].low, z = place.second * TileSize;
        rcPolyMesh mesh;
        mesh.verts = corners;
        mesh.nverts = 4;
        mesh.polys = square;
        mesh.areas = &area;
        mesh.flags = &flag;
        mesh.npolys = 1;
        mesh.nvp = DT_VERTS_PER_POLYGON;
        const Vector3 low{x, y, z}, high{x + TileSize, y + WalkerHeight, z + TileSize};
        std::memcpy(mesh.bmin, &low, sizeof mesh.bmin);
        std::memcpy(mesh.bmax, &high, sizeof mesh.bmax);
        std::string packed = Pack(mesh);
        mesh.verts = mesh.polys = mesh.flags = nullptr;  // they are not its own
        mesh.areas = nullptr;
        return packed;
    }

    // Hands the polygons over without a detail mesh, so Detour takes heights from the polygons
    // themselves. The layer stays 0, which is where Replace looks for the tile.
    std::string Pack(const rcPolyMesh& mesh) const {
        dtNavMeshCreateParams params{};
        params.verts = mesh.verts;
        params.vertCount = mesh.nverts;
        params.polys = mesh.polys;
        params.polyAreas = mesh.areas;
        params.polyFlags = mesh.flags;
        params.polyCount = mesh.npolys;
        params.nvp = mesh.nvp;
        params.tileX = place.first;
        params.tileY = place.second;
        std::memcpy(params.bmin, mesh.bmin, sizeof params.bmin);
        std::memcpy(params.bmax, mesh.bmax, sizeof params.bmax);
        params.walkableHeight = WalkerHeight;
        params.walkableRadius = WalkerRadius;
        params.walkableClimb = HighestStep;
        params.cs = CellSize;
        params.ch = CellHeight;
        params.buildBvTree = true;
        unsigned char* data = nullptr;
        int bytes = 0;
        Check(dtCreateNavMeshData(&params, &data, &bytes));
        // Copied into a string that the cache can keep, after which Detour's own buffer is freed.
        std::string packed(reinterpret_cast<const char*>(data), static_cast<size_t>(bytes));
        dtFree(data);
        return packed;
    }

    // The exception is caught per tile in Make and thrown again when that tile is put into the
    // mesh.
    static void Check(bool worked) {
        if (!worked) throw InvalidOperation("a part of the navigation mesh could not be made");
    }

    TilePlace place;
    std::vector<Piece> pieces;
    rcContext context{false};
};

struct Tile {
    TilePlace place;
    std::vector<Piece> pieces;
    std::string data{};  // none where nobody can walk
    std::exception_ptr error{};
};

// Cities are left and come back as they were, so what was made lately is kept, by what it was made of.
void Make(std::vector<Tile>& tiles) {
    constexpr size_t MostBytes = 16 << 20;
    static std::unordered_map<std::string, std::string> known;
    static size_t knownBytes = 0;
    // Looked at before anything is added, so one call may go past the 16 MiB; the next one then
    // drops the whole cache at once.
    if (knownBytes > MostBytes) {
        known.clear();
        knownBytes = 0;
    }
    const auto keyOf = [](const Tile& tile) {
        // The bytes of the pieces are the key, so there must be no padding of unknown content in
        // them: twelve floats of corners, two heights and the area make 15 times 4 bytes.
        static_assert(sizeof(TilePlace) == 2 * sizeof(int) && sizeof(Piece) == 15 * sizeof(float));
        std::string key(reinterpret_cast<const char*>(&tile.place), sizeof tile.place);
        return key.append(reinterpret_cast<const char*>(tile.pieces.data()), tile.pieces.size() * sizeof(Piece));
    };
    std::vector<std::string> keys;
    std::ranges::transform(tiles, std::back_inserter(keys), keyOf);
    // The shared work just reads the cache and writes to its own tile. New entries are added in
    // the loop after it, from one place.
    Share(tiles.size(), [&](size_t i) {
        try {
            const auto found = known.find(keys[i]);
            tiles[i].data = found != known.end() ? found->second : TileBuilder(tiles[i].place, tiles[i].pieces).Build();
        } catch (...) {
            tiles[i].error = std::current_exception();
        }
    });
    for (size_t i = 0; i < tiles.size(); ++i) {
        // A failed tile isn't remembered, so it is tried again the next time it is needed.
        if (tiles[i].error || known.contains(keys[i])) continue;
        // Has to come before the key is moved away.
        knownBytes += keys[i].size() + tiles[i].data.size();
        known.emplace(std::move(keys[i]), tiles[i].data);
    }
}

}  // namespace

struct NavMesh::Built {
    Owned<dtNavMesh, dtFreeNavMesh> mesh{dtAllocNavMesh()};
    // Declared after the mesh, so it is destroyed first; it holds a pointer to the mesh.
    Owned<dtNavMeshQuery, dtFreeNavMeshQuery> query{dtAllocNavMeshQuery()};
    // The outlines the present mesh was made from. They outlast a component that has gone, so
    // Refresh still knows which tiles it leaves.
    std::map<const Mortal*, Piece> pieces;
    bool isStale = false;  // something came, went or may have moved
    int version = 0;

    Built() {
        // The origin stays at zero, in agreement with EachTileOf, which divides world positions by
        // TileSize.
        dtNavMeshParams params{};
        params.tileWidth = params.tileHeight = TileSize;
        params.maxTiles = MaxTiles;
        params.maxPolys = MaxPolygonsInTile;
        mesh->init(&params);
        query->init(mesh.get(), 2048);
    }

    // Takes the old tile out first, so a tile that is now empty or could not be built leaves a
    // hole rather than outdated ground.
    void Replace(const Tile& tile) {
        const dtTileRef old = mesh->getTileRefAt(tile.place.first, tile.place.second, 0);
        if (old) mesh->removeTile(old, nullptr, nullptr);
        if (tile.error) std::rethrow_exception(tile.error);
        if (tile.data.empty()) return;
        // Detour writes its links into the data of a tile, so it gets a copy and the cached string
        // stays as it was. With DT_TILE_FREE_DATA the mesh owns the copy once addTile has worked;
        // until then it must be freed here.
        auto* data = static_cast<unsigned char*>(dtAlloc(tile.data.size(), DT_ALLOC_PERM));
        std::memcpy(data, tile.data.data(), tile.data.size());
        const int bytes = static_cast<int>(tile.data.size());
        if (dtStatusSucceed(mesh->addTile(data, bytes, DT_TILE_FREE_DATA, 0, nullptr))) return;
        dtFree(data);
        throw InvalidOperation("the navigation mesh is full");
    }

    struct Place {
        dtPolyRef polygon = 0;
        Vector3 point;
        explicit operator bool() const { return polygon != 0; }
    };
    Place Find(Vector3 point, float radius, const dtQueryFilter& filter) const {
        const float reach[] = {radius, radius, radius};
        Place place;
        query->findNearestPoly(&point.x, reach, &filter, &place.polygon, &place.point.x);
        // Detour searches a box, whose corners are about 1.73 times the radius away; this cuts it
        // down to a ball.
        if (place && Distance(point, place.point) > radius) place.polygon = 0;
        return place;
    }
};

NavMesh& NavMesh::Get() { return Frame::Get().Own<NavMesh>(); }
// The timer merely marks the mesh as stale. The comparison waits for the next query, which may
// come much later.
NavMesh::NavMesh() : built(std::make_unique<Built>()) {
    // What it is made of may move, too.
    Frame::Get().Every(life, 0.5, [this] { built->isStale = true; });
}
NavMesh::~NavMesh() = default;

// Runs at the start of each query and returns at once unless something was marked. Compares
// outlines, collects the pieces of the tiles concerned, builds those and swaps them in.
void NavMesh::Refresh() {
    if (!std::exchange(built->isStale, false)) return;
    std::map<const Mortal*, Piece> now;
    for (const auto& source : sources) now[source.Get()] = PieceOf(*source);
    for (const auto& obstacle : obstacles) now[obstacle.Get()] = PieceOf(*obstacle);

    std::set<TilePlace> changed;
    const auto noteChanges = [&](const auto& some, const auto& others) {
        for (const auto& [owner, piece] : some) {
            const auto other = others.find(owner);
            if (other != others.end() && other->second == piece) continue;
            EachTileOf(piece, [&](TilePlace place) { changed.insert(place); });
        }
    };
    // Looked at from both sides, so both the former and the new place of a piece are redone. An
    // obstacle that moves from one tile to another changes the two of them; one that came or went
    // is found in one direction alone.
    noteChanges(now, built->pieces);
    noteChanges(built->pieces, now);
    built->pieces = std::move(now);
    if (changed.empty()) return;
    ++built->version;

    std::map<TilePlace, std::vector<Piece>> piecesOf;
    const auto collect = [&](const auto& all) {
        // Goes through the lists and not the map, whose order depends on addresses. The order of
        // the pieces is part of the key in Make, and another order would miss the cache.
        for (const auto& each : all) {
            const Piece& piece = built->pieces[each.Get()];
            EachTileOf(piece, [&](TilePlace place) {
                if (changed.contains(place)) piecesOf[place].push_back(piece);
            });
        }
    };
    collect(sources);
    collect(obstacles);
    std::vector<Tile> tiles;
    // A tile that nothing touches any more gets an empty list here, builds to no data and is
    // thereby removed.
    for (const TilePlace& place : changed) tiles.push_back({place, std::move(piecesOf[place])});
    Make(tiles);
    for (const Tile& tile : tiles) Guarded("navigation", [&] { built->Replace(tile); });
}

int NavMesh::Version() {
    Refresh();
    return built->version;
}

std::optional<Vector3> NavMesh::Nearest(Vector3 point, float radius, AreaMask areas) {
    Refresh();
    const Built::Place place = built->Find(point, radius, FilterFor(areas));
    return place ? std::optional(place.point) : std::nullopt;
}

// Gives an empty path when either end is more than EndTolerance away from ground the mask allows.
// Otherwise Detour first finds a chain of polygons and then pulls a line tight through it.
NavPath NavMesh::FindPath(Vector3 from, Vector3 to, AreaMask areas) {
    Refresh();
    const dtQueryFilter filter = FilterFor(areas);
    const Built::Place start = built->Find(from, EndTolerance, filter), end = built->Find(to, EndTolerance, filter);
    if (!start || !end) return {};

    std::array<dtPolyRef, LongestPath> polygons;
    int count = 0;
    built->query->findPath(start.polygon, end.polygon, &start.point.x, &end.point.x, &filter, polygons.data(), &count,
                           LongestPath);
    if (count == 0) return {};
    NavPath path;
    Vector3 last = end.point;
    // If the goal can't be reached, or the chain is longer than LongestPath, the chain ends at
    // another polygon. The path then leads to the point of that polygon closest to the goal.
    path.isPartial = polygons[count - 1] != end.polygon;
    if (path.isPartial) built->query->closestPointOnPoly(polygons[count - 1], &end.point.x, &last.x, nullptr);

    // Made as long as possible first, because Detour writes the corners straight into it, and cut
    // to the real count afterwards.
    path.corners.resize(LongestPath);
    int corners = 0;
    built->query->findStraightPath(&start.point.x, &last.x, polygons.data(), count, &path.corners[0].x, nullptr,
                                   nullptr, &corners, LongestPath);
    path.corners.resize(corners);
    path.corners.shrink_to_fit();
    return path;
}

// Moves from one point towards another and slides along the edges of the mesh instead of crossing
// them. Off the mesh it returns the starting point unchanged.
Vector3 NavMesh::Slide(Vector3 from, Vector3 to, AreaMask areas) {
    Refresh();
    const dtQueryFilter filter = FilterFor(areas);
    const Built::Place start = built->Find(from, EndTolerance, filter);
    if (!start) return from;
    std::array<dtPolyRef, 16> visited;
    int count = 0;
    Vector3 end = start.point;
    built->query->moveAlongSurface(start.polygon, &start.point.x, &to.x, &filter, &end.x, visited.data(), &count, 16);
    // moveAlongSurface doesn't bring its result to the height of the ground, so the height is read
    // from the last polygon visited.
    if (count > 0) built->query->getPolyHeight(visited[count - 1], &end.x, &end.y);
    return end;
}

float NavPath::Length() const {
    float length = 0;
    // Starting at 1 makes an empty path and one of a single corner come out as 0.
    for (size_t i = 1; i < corners.size(); ++i) length += Distance(corners[i - 1], corners[i]);
    return length;
}

// ---- what it is made of ----

void NavMeshSource::Describe(Fields& fields) {
    FIELDS(size);
    // The upper bound comes from the 16 flag bits of a polygon, one for each area.
    FIELD(area, Between(0, 15));
}
void NavMeshSource::OnEnable() {
    NavMesh::Get().sources.emplace_back(this);
    NavMesh::Get().built->isStale = true;
}
void NavMeshSource::OnDisable() {
    // Refresh dereferences what is on the list, so the component has to leave it here. Its tiles
    // are still found, through the outline kept from the last build.
    std::erase(NavMesh::Get().sources, this);
    NavMesh::Get().built->isStale = true;
}

void NavMeshObstacle::Describe(Fields& fields) { FIELDS(center, size); }
void NavMeshObstacle::OnEnable() {
    // An obstacle takes the same way as ground; collecting it after the sources keeps ground first
    // in the pieces of a tile.
    NavMesh::Get().obstacles.emplace_back(this);
    NavMesh::Get().built->isStale = true;
}
void NavMeshObstacle::OnDisable() {
    std::erase(NavMesh::Get().obstacles, this);
    NavMesh::Get().built->isStale = true;
}

}  // namespace dawn
