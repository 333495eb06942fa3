#pragma once

#include "engine/base/Fields.h"
#include "framework/ui/ProgressBar.h"

namespace dawn {

// Fills up around its middle.
class RadialProgressBar : public ProgressBar {
public:
    Handle<Sprite> picture;
    void Describe(Fields& fields) override {
        ProgressBar::Describe(fields);
        fields.Add("picture", picture);
    }

protected:
    void OnWake() override {
        if (!filled) return;
        auto& image = filled->GetOrAdd<Image>();
        image.way = FillWay::Around;
        image.look = nullptr;
        image.sprite = picture;
        image.fill = Shown();
    }
};

}  // namespace dawn
