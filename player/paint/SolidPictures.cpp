#include "player/paint/SolidPictures.h"

#include <cmath>

#include "engine/models/SolidModel.h"
#include "engine/scene/SceneObject.h"
#include "player/paint/PictureStore.h"

namespace dawn {

namespace {

constexpr size_t Crowd = 12;  // so many new ones are drawn roughly first

// Small things may turn in larger steps.
float TurnOf(const SolidModel& model) {
    const Vector3 ahead = model.Owner().Forward();
    const float step = model.Size().Length() < 3 ? 6 : 1;
    return std::round(std::atan2(ahead.x, ahead.z) * RadiansToDegrees / step) * step;
}

PictureKey KeyOf(const SolidModel& model, float turn, const View& view) {
    return PictureKey(model.LookId(), turn, model.Owner().WorldScale(), view.right, view.up);
}

Mesh MeshOf(const SolidModel& model) {
    Mesh mesh = model.Build();
    const Vector3 grown = model.Owner().WorldScale();
    for (Mesh::Triangle& triangle : mesh.triangles) {
        for (Vector3& p : triangle.corners) p = {p.x * grown.x, p.y * grown.y, p.z * grown.z};
    }
    return mesh;
}

}  // namespace

void SolidPictures::Prepare(const std::vector<const SolidModel*>& seen, const View& view, bool isSharp, bool isResting) {
    if (++frame % 60 == 0) {
        std::erase_if(all, [this](const auto& entry) {
            const bool isLarge = entry.second.picture.body.pixels.size() > 100'000;  // there may be one for each degree
            return frame - entry.second.lastUse > (isLarge ? 300 : 1200);
        });
    }
    struct Missing {
        const SolidModel* model;
        Entry* entry;
        float turn;
        Mesh mesh;
    };
    std::vector<Missing> missing;
    std::unordered_map<const SolidModel*, uint64_t> next;
    for (const SolidModel* model : seen) {
        const float turn = TurnOf(*model);
        const uint64_t key = KeyOf(*model, turn, view).value;
        Entry& entry = all[key];
        if (entry.lastUse != frame) {
            entry.lastUse = frame;
            if (std::optional<SolidPicture> made = entry.coming.Take()) entry.picture = std::move(*made);
            const bool isNew = entry.picture.scale == 0;
            const bool isComing = entry.coming && (isNew || entry.comingScale == view.scale);
            if (entry.picture.scale != view.scale && (isSharp || (!isComing && (isNew || isResting)))) {
                missing.push_back({model, &entry, turn, {}});
            }
        }
        // Until the new look is there, the old one stays.
        auto before = shown.find(model);
        const bool isThere = entry.picture.scale > 0 || isSharp;
        if (isThere) next[model] = key;
        else if (before != shown.end() && all.contains(before->second)) {
            next[model] = before->second;
            all[before->second].lastUse = frame;
        }
    }
    shown = std::move(next);

    const bool isCrowd = missing.size() > Crowd;
    Share(missing.size(), [&](size_t i) {
        Missing& one = missing[i];
        one.mesh = MeshOf(*one.model);
        if (!isSharp) return;
        one.entry->coming.Forget();
        one.entry->picture = DrawSolid(one.mesh, one.turn, view);
    });
    if (isSharp) return;
    for (Missing& one : missing) {
        // A large thing that turns looks different in each frame: it gets sharp when it rests.
        const bool isLarge = one.model->Size().Length() * view.scale > 600;
        View its = view;
        const PictureKey look = KeyOf(*one.model, one.turn, view);
        const auto keyIn = [&look](const View& in) { return PictureKey(look.value, in.scale); };
        if (one.entry->picture.scale == 0 && (isCrowd || isLarge) && !PictureStore::Get().Has(keyIn(view))) its.scale /= 2;
        one.entry->comingScale = its.scale;
        one.entry->coming.Begin([mesh = std::move(one.mesh), turn = one.turn, its, key = keyIn(its)] {
            return PictureStore::Get().Kept(key, [&] { return DrawSolid(mesh, turn, its); });
        });
    }
}

const SolidPicture& SolidPictures::Of(const SolidModel& model) const {
    static const SolidPicture none{.scale = 1};
    auto key = shown.find(&model);
    auto found = key == shown.end() ? all.end() : all.find(key->second);
    return found == all.end() ? none : found->second.picture;
}

}  // namespace dawn
