#include "engine/models/SolidModel.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/models/PropPicture.h"
#include "engine/models/Things.h"

namespace dawn {

Bounds SolidModel::WorldBounds() const {
    const Vector3 scale = Owner().WorldScale(), half = Size() * 0.5f;
    return {Owner().Position() + Vector3{0, half.y * scale.y, 0},
            {half.x * scale.x, half.y * scale.y, half.z * scale.z}};
}

namespace {

// Makes a number of plain ones, by their bytes.
template <class... Values>
uint64_t Hash(const Values&... values) {
    uint64_t hash = 0xCBF29CE484222325;
    auto add = [&hash](const void* value, size_t size) {
        for (size_t i = 0; i < size; ++i) hash = (hash ^ static_cast<const uint8_t*>(value)[i]) * 0x100000001B3;
    };
    (add(&values, sizeof(values)), ...);
    return hash;
}

}  // namespace

uint64_t BuildingModel::LookId() const {
    return Hash('b', shape, size, tier, style, walls, roof, scaffolding, damage, isDark);
}
uint64_t PropModel::LookId() const {
    if (shape == PropShape::Picture) return Hash('t', picture ? picture->LookId() : 0, ThingHeight());
    return Hash('p', shape, size, color, variant);
}

std::function<Mesh()> BuildingModel::Plan() const {
    return PlanWith(&BuildingModel::shape, &BuildingModel::size, &BuildingModel::tier, &BuildingModel::style,
                    &BuildingModel::walls, &BuildingModel::roof, &BuildingModel::scaffolding, &BuildingModel::damage,
                    &BuildingModel::isDark);
}
std::function<Mesh()> PropModel::Plan() const {
    if (shape != PropShape::Picture)
        return PlanWith(&PropModel::shape, &PropModel::size, &PropModel::color, &PropModel::variant);
    return [glyph = picture ? picture->glyph : "", height = ThingHeight()] { return BuildThing(glyph, height); };
}

float PropModel::ThingHeight() const {
    const float step = size.y < 1.5f ? 0.1f : 0.4f;
    return std::max(step, std::round(size.y / step) * step);
}

bool PropModel::IsModelled() const { return shape != PropShape::Picture || (picture && IsThing(picture->glyph)); }

void BuildingModel::Describe(Fields& fields) {
    Renderer::Describe(fields);
    FIELDS(shape, size);
    FIELD(tier, Between(1, MaxTier));
    FIELDS(style, walls, roof);
    FIELD(scaffolding, Between(0, 1));
    FIELD(damage, Between(0, 1));
    FIELDS(isDark, sign);
}

void PropModel::Describe(Fields& fields) {
    Renderer::Describe(fields);
    FIELDS(shape, picture, size, color, variant, leans);
}

void RegisterModels(Types& types) {
    types.Add<BuildingModel>();
    types.Add<PropModel>();
    types.Add<PropPicture>();
}

}  // namespace dawn
