#include "player/paint/SolidPictures.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Spent.h"
#include "engine/models/SolidModel.h"
#include "engine/scene/SceneObject.h"
#include "player/paint/PictureStore.h"

namespace dawn {

namespace {

constexpr size_t Crowd = 12;                        // so many new ones are drawn roughly first
constexpr std::chrono::milliseconds TimeAFrame{3};  // to halve what is there

// Small things may turn in larger steps.
float TurnOf(const SolidModel& model) {
    const Vector3 ahead = model.Owner().Forward();
    const float size = model.Size().Length(), step = size < 3 ? 6 : size < 8 ? 4 : 1;
    return std::round(std::atan2(ahead.x, ahead.z) * RadiansToDegrees / step) * step;
}

// What is left of its rotation, in steps.
Vector3 LeanOf(const SolidModel& model) {
    constexpr float Step = 2;
    if (!model.Leans()) return {};
    const Vector3 angles = model.Owner().Rotation().EulerAngles();
    return {std::round(angles.x / Step) * Step, 0, std::round(angles.z / Step) * Step};
}

PictureKey KeyOf(const SolidModel& model, float turn, const View& view) {
    return PictureKey(model.LookId(), turn, LeanOf(model), model.Owner().WorldScale(), view.right, view.up);
}

// What draws it, with all that it needs. It has several processors when few are drawn at once.
auto PlanOf(const SolidModel& model, float turn, const View& view) {
    return [build = model.Plan(), grown = model.Owner().WorldScale(), lean = Quaternion::Euler(LeanOf(model)), turn,
            view](bool isAlone) {
        Mesh mesh = build();
        for (Mesh::Triangle& triangle : mesh.triangles) {
            for (Vector3& p : triangle.corners) p = lean * Vector3{p.x * grown.x, p.y * grown.y, p.z * grown.z};
            for (Vector3& normal : triangle.normals) normal = lean * normal;
        }
        return DrawSolid(mesh, turn, view, {.isAlone = isAlone});
    };
}

size_t BytesOf(const SolidPicture& picture) {
    return picture.body.Bytes() + picture.shadow.Bytes() + picture.light.Bytes() + picture.pool.Bytes();
}

uint32_t MeanOf(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    constexpr uint32_t Even = 0x00FF00FF, Half = 0x00020002;
    const uint32_t even = (a & Even) + (b & Even) + (c & Even) + (d & Even) + Half,
                   odd = (a >> 8 & Even) + (b >> 8 & Even) + (c >> 8 & Even) + (d >> 8 & Even) + Half;
    return (even >> 2 & Even) | (odd >> 2 & Even) << 8;
}

// Each pixel is the mean of four. All processors help with a large one: others wait for the frame.
Bitmap Halved(const Bitmap& picture) {
    constexpr int Rows = 64;
    if (picture.IsEmpty()) return {};
    Bitmap half((picture.width + 1) / 2, (picture.height + 1) / 2);
    Share(static_cast<size_t>((half.height + Rows - 1) / Rows), [&](size_t band) {
        const int first = static_cast<int>(band) * Rows;
        for (int y = first; y < std::min(first + Rows, half.height); ++y) {
            const uint32_t *upper = picture.Row(2 * y), *lower = picture.Row(std::min(2 * y + 1, picture.height - 1));
            uint32_t* row = half.Row(y);
            const int whole = picture.width / 2;
            for (int x = 0; x < whole; ++x)
                row[x] = MeanOf(upper[2 * x], upper[2 * x + 1], lower[2 * x], lower[2 * x + 1]);
            if (const int x = 2 * whole; x < picture.width) row[whole] = MeanOf(upper[x], upper[x], lower[x], lower[x]);
        }
    });
    return half;
}

SolidPicture Halved(const SolidPicture& picture) {
    return {.body = Halved(picture.body),
            .shadow = Halved(picture.shadow),
            .light = Halved(picture.light),
            .pool = Halved(picture.pool),
            .bodyX = picture.bodyX / 2,
            .bodyY = picture.bodyY / 2,
            .shadowX = picture.shadowX / 2,
            .shadowY = picture.shadowY / 2,
            .poolX = picture.poolX / 2,
            .poolY = picture.poolY / 2,
            .scale = picture.scale / 2};
}

}  // namespace

struct SolidPictures::Missing {
    const SolidModel* model;
    Look* look;
    PictureKey key;
    float turn, scale;
};

bool SolidPictures::Look::IsSharpIn(float scale) const {
    const auto size = sizes.find(scale);
    return size != sizes.end() && size->second.picture.scale == scale && !size->second.isMadeOfLarger;
}

std::map<float, SolidPictures::Size>::iterator SolidPictures::Look::Near(float scale) {
    const auto size = sizes.lower_bound(scale);
    return size == sizes.end() && !sizes.empty() ? std::prev(size) : size;
}

void SolidPictures::Forget(int64_t since, size_t most) {
    std::vector<std::pair<int64_t, size_t>> others;
    for (const auto& [key, look] : all) {
        for (const auto& [scale, size] : look.sizes) {
            if (size.lastUse < since) others.emplace_back(size.lastUse, BytesOf(size.picture));
        }
    }
    std::ranges::sort(others, std::greater());
    int64_t oldest = 0;
    size_t bytes = 0;
    for (const auto& [lastUse, its] : others) {
        bytes += its;
        if (bytes > most) {
            oldest = lastUse + 1;
            break;
        }
    }
    for (auto& [key, look] : all)
        std::erase_if(look.sizes, [oldest](const auto& size) { return size.second.lastUse < oldest; });
    std::erase_if(all, [since](const auto& entry) {
        const Look& look = entry.second;
        return look.sizes.empty() && !look.coming && look.lastUse < since;
    });
}

void SolidPictures::ForgetComing(int64_t since) {
    for (auto& [key, look] : all) {
        if (look.lastUse < since) look.coming.Forget();
    }
}

void SolidPictures::PutAside() {
    ForgetComing(frame);
    Forget(frame, 0);
}

bool SolidPictures::Prepare(const std::vector<Seen>& seen, const View& view, bool isSharp) {
    const Spent here("solids");
    // The player reads in a window, looks at his truck, and then sees the same again.
    constexpr size_t Unseen = 16 << 20;
    if (++frame % 20 == 0) ForgetComing(frame - 20);
    if (frame % 4 == 0) Forget(frame - 4, Unseen);  // a large thing that turns has a new look each time
    bool areAllThere = true;
    std::vector<std::pair<Look*, float>> looks;  // and in which size
    std::vector<uint64_t> keys;
    std::vector<Missing> missing;
    const bool isTurning = std::exchange(lastForward, view.forward) != view.forward && frame > 1;
    if (isTurning) ForgetComing(frame - 1);  // what can be seen now would have to wait for looks from other sides
    for (const auto& [model, scale, soon] : seen) {
        const float turn = TurnOf(*model);
        const PictureKey key = KeyOf(*model, turn, view);
        // The first look comes from where it was first seen: while the camera turns, the next ones come too late.
        const auto first = awaited.find(model);
        if (!isSharp && first != awaited.end() && first->second != key.value) {
            const auto its = all.find(first->second);
            if (its != all.end() && its->second.coming) {
                looks.emplace_back(&its->second, scale);
                keys.push_back(first->second);
                its->second.lastUse = frame;
                if (std::optional<SolidPicture> made = its->second.coming.Take())
                    its->second.sizes[its->second.comingFor] = {std::move(*made), frame};
                areAllThere = false;
                continue;
            }
        }
        Look& look = *looks.emplace_back(&all[key.value], scale).first;
        keys.push_back(key.value);
        if (look.lastUse == frame) continue;
        look.lastUse = frame;
        if (std::optional<SolidPicture> made = look.coming.Take())
            look.sizes[look.comingFor] = {std::move(*made), frame};
        const bool isNew = look.sizes.empty(), isRough = isNew || look.Near(scale)->second.picture.scale < scale;
        const float needed = soon > 0 ? soon : isRough ? scale : 0;
        if (look.comingFor != needed && !isNew) look.coming.Forget();  // any size is better than nothing
        if (needed == 0) continue;
        if (look.IsSharpIn(needed)) {
            look.sizes[needed].lastUse = frame;  // though it may be seen only later
            continue;
        }
        areAllThere &= isNew;  // what turns has a new look in each frame
        if (isSharp || !look.coming) missing.push_back({model, &look, key, turn, needed});
    }
    const bool isCrowd = missing.size() > Crowd;
    if (isSharp) {
        Share(missing.size(), [&](size_t i) {
            const Missing& one = missing[i];
            View its = view;
            its.scale = one.scale;
            one.look->sizes[one.scale] = {PlanOf(*one.model, one.turn, its)(true), frame};
        });
        missing.clear();
    }
    for (const Missing& one : missing) {
        // A large thing that turns looks different in each frame: it gets sharp when it rests.
        const bool isLarge = one.model->Size().Length() * one.scale > 600;
        View its = view;
        its.scale = one.scale;
        const auto keyIn = [&one](const View& in) { return PictureKey(one.key.value, in.scale); };
        if (one.look->sizes.empty() && (isCrowd || isLarge) && !PictureStore::Get().Has(keyIn(its))) its.scale /= 2;
        one.look->comingFor = one.scale;
        const bool isSeen = shown.contains(one.model);
        one.look->coming.Begin(
            [draw = PlanOf(*one.model, one.turn, its), key = keyIn(its)] {
                return PictureStore::Get().Kept(key, [&] { return draw(false); });
            },
            {isSeen ? Need::Finer : Need::World, one.model->Size().Length()});
    }
    MakeSmaller(looks);

    std::unordered_map<const SolidModel*, Size*> next;
    awaited.clear();
    for (size_t i = 0; i < seen.size(); ++i) {
        const auto size = looks[i].first->Near(looks[i].second);
        const auto before = shown.find(seen[i].model);
        // Until the new look is there, the old one stays.
        Size* its = size != looks[i].first->sizes.end() ? &size->second
                    : before != shown.end()             ? before->second
                                                        : nullptr;
        if (!its) {
            awaited[seen[i].model] = keys[i];
            continue;
        }
        its->lastUse = frame;
        next[seen[i].model] = its;
    }
    shown = std::move(next);
    return areAllThere;
}

// What is much too large for each picture is halved once, not all of it in the same frame.
void SolidPictures::MakeSmaller(std::vector<std::pair<Look*, float>> looks) {
    const Spent here("smaller ones");
    std::erase_if(looks, [](const auto& one) {
        const auto size = one.first->Near(one.second);
        return size == one.first->sizes.end() || size->first < 2 * one.second;
    });
    std::ranges::sort(looks);
    const auto isSame = [](const auto& one, const auto& other) { return one.first == other.first; };
    looks.erase(std::unique(looks.begin(), looks.end(), isSame), looks.end());
    ShareFor(TimeAFrame, looks.size(), [&](size_t i) {
        Look& look = *looks[i].first;
        const auto larger = look.Near(looks[i].second);
        look.sizes[larger->first / 2] = {Halved(larger->second.picture), frame, true};
    });
}

const SolidPicture& SolidPictures::Of(const SolidModel& model) const {
    static const SolidPicture none{.scale = 1};
    const auto size = shown.find(&model);
    return size == shown.end() ? none : size->second->picture;
}

}  // namespace dawn
