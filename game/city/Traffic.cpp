/*
 * Moves a row of things along a path. Only the place of the first is kept; the others follow from
 * it, each a gap further back. On a ring they go round, elsewhere the row turns when its first
 * reaches the end or its last the beginning.
 */
#include "game/city/Traffic.h"

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

void Traffic::OnWake() {
    path = Path::Through(points);
    isRing = points.size() > 2 && Distance(points.front(), points.back()) < 0.1f;
    for (const auto& thing : things) {
        if (thing) moving.emplace_back(&thing->Instantiate(&Owner()));
    }
    at = gap * static_cast<float>(moving.size());
}

void Traffic::Update() {
    const float step = Frame::Get().Step(), length = path.Length(), first = gap * static_cast<float>(moving.size() - 1);
    if ((waits -= step) > 0) return;
    at += way * speed * step;
    if (!isRing && (at > length || at < first)) {
        // Two things with a gap of 4.4 turn back at 4.4, where the second stands at 0.
        at = Clamp(at, first, length);
        way = -way;
        waits = rest;
    }
    for (size_t i = 0; i < moving.size(); ++i) {
        // An empty handle keeps its place in the row; those behind don't close up.
        if (!moving[i]) continue;
        const float place = at - gap * static_cast<float>(i);
        const PathEnd end = isRing ? PathEnd::Loop : PathEnd::Stop;
        moving[i]->SetLocalPosition(path.PointAt(place, end));
        // The direction of travel plays no part, so on the way back they go backwards.
        moving[i]->SetLocalRotation(path.RotationAt(place, end));
    }
}

void Traffic::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(things, points, speed, gap, rest);
}

}  // namespace dawn
