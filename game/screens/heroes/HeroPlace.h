#pragma once

#include "engine/templates/Template.h"
#include "framework/presentation/DecorPreview.h"

namespace dawn {

class CharacterCard;

// What stands behind a hero, out of focus: the building in which he works, as it looks today, or else the truck.
class HeroPlace : public TargetImage {
public:
    Handle<Template> stage;  // has a Place for the building, and a camera

    void Show(const CharacterCard& card);
    void Describe(Fields& fields) override;
};

}  // namespace dawn
