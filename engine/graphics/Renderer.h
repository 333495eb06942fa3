#pragma once

#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/content/Asset.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// How a surface looks, in values that have names. Whoever draws it knows these:
//
//     _TintColor   a colour that everything is multiplied by: the light of the hour
//     _Saturation  1 as it was made, 0 without colours
//     _Brightness  added to every colour, -1 to 1
//     _Glow        windows and lamps: 0 dark to 1 lit. Without it they are lit as far as it is dark
//     _Dissolve    0 not there yet, 0.5 there, 1 gone
//     _OutlineWidth, _OutlineColor   a line around a figure, in metres
//     _FogYStartPos, _FogHeight   fog that is thick at one height, and gone so much higher
struct SurfaceValues {
    OrderedMap<std::string, float> numbers;
    OrderedMap<std::string, Color> colors;

    void Describe(Fields& fields);
};

// Shared by all renderers that name it: what is written here changes all of them, until it is written again.
class Material : public Asset {
public:
    SurfaceValues values;

    float Number(const std::string& name, float otherwise = 0) const;
    Color GetColor(const std::string& name, Color otherwise = Color::White()) const;
    bool Has(const std::string& name) const;

    void Describe(Fields& fields) override;
};

// Something that can be seen in the world.
class Renderer : public Behaviour {
public:
    // A renderer without any wears "Outdoors", which changes with the hour of the day.
    std::vector<Handle<Material>> materials;
    // Values of this renderer alone. They come before those of its materials.
    SurfaceValues own;

    float Number(const std::string& name, float otherwise = 0) const;
    // The values of all materials together.
    Color GetColor(const std::string& name) const;

    // The box that it fills in the world.
    virtual Bounds WorldBounds() const = 0;
    // The bounds of all that can be seen on an object and below it; an empty box at the origin where there is nothing.
    static Bounds BoundsBelow(const SceneObject& object);

    // Gives all renderers that are active at present, in any order, for whoever draws them.
    static const std::vector<Renderer*>& All();

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    size_t place = 0;  // among all
};

}  // namespace dawn
