#include "engine/models/Surface.h"

#include "engine/models/Grain.h"

namespace dawn {

namespace {

// Where in its cell a place lies, 0 to 1.
float Within(float value) { return value - static_cast<float>(CellOf(value)); }

// Rows of equal pieces, each a little different, with dark joints. Every second row is moved by half a piece.
float Rows(Vector2 at, Vector2 piece, float joint, float difference) {
    const float row = at.y / piece.y;
    const float along = at.x / piece.x + (CellOf(row) % 2 ? 0.5f : 0.0f);
    const bool isJoint = Within(row) * piece.y < joint || Within(along) * piece.x < joint;
    return (isJoint ? 0.84f : 1.0f) + (Grain(CellOf(along), CellOf(row)) - 0.5f) * difference;
}

}  // namespace

float ShadeOf(Surface surface, Vector2 at) {
    const float stains = (Noise(at * 0.55f) - 0.5f) * 0.1f;
    switch (surface) {
        case Surface::Plain: return 1 + stains * 0.6f;
        case Surface::Plaster: return 1 + stains + (Noise({at.x * 2.6f, at.y * 0.5f}) - 0.5f) * 0.09f;
        case Surface::Bricks: return Rows(at, {0.72f, 0.34f}, 0.07f, 0.16f) + stains;
        case Surface::Planks: return Rows({at.y, at.x}, {3.1f, 0.42f}, 0.07f, 0.2f) + stains;
        case Surface::Sheet: {
            const float wave = Within(at.x / 0.5f);
            return 0.93f + 0.14f * (wave < 0.5f ? wave * 2 : 2 - wave * 2) + stains;
        }
        case Surface::Tiles: return Rows(at, {0.55f, 0.46f}, 0.09f, 0.2f) + stains;
        case Surface::Glass: return Within((at.x + at.y * 0.8f) / 2.3f) < 0.3f ? 1.14f : 1.0f;
    }
    return 1;
}

}  // namespace dawn
