#pragma once

#include "engine/canvas/Controls.h"
#include "engine/motion/Ease.h"
#include "framework/ui/skins/Appearance.h"

namespace dawn {

// How an object looks in each state of the control that it is, or lies on. A look that is left out changes nothing:
//
//     icon: { with: [{ class: "ControlSkins", normal: { scale: 1 }, pressed: { scale: 0.95 }, duration: 0.1 }] }
class ControlSkins : public Behaviour {
public:
    std::optional<Appearance> normal, pressed, disabled;
    std::optional<Appearance> selected;  // what is chosen; left out: as normal
    // Colours, sizes and places take that long, the rest changes at once.
    float duration = 0;
    Ease ease = Ease::OutQuad;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    const std::optional<Appearance>& For(ControlState state) const;
    void Wear(const Appearance& skin);

    Lifetime changing;
};

}  // namespace dawn
