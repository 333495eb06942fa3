#pragma once

#include <vector>

#include "engine/scene/Behaviour.h"
#include "framework/ui/skins/Appearance.h"

namespace dawn {

// A panel with a few numbered looks: done or open, affordable or not. Code only says the number, and all that is below
// the panel follows, except what has a switcher of its own.
class SkinSwitcher : public Behaviour {
public:
    void ActivateSkin(int index);
    int Index() const { return current; }

private:
    int current = -1;
};

// How one object looks under each number. Under one that it doesn't have, it stays as it is:
//
//     { class: "SkinReactor", skins: [{ color: "#FFFFFF", text: "{quests.open}" }, { look: "Done", isActive: false }] }
class SkinReactor : public Behaviour {
public:
    std::vector<Appearance> skins;

    void ActivateSkin(int index);
    void Describe(Fields& fields) override;
};

// Lets a switcher follow the control that its object is, or lies on. A number that is left out changes nothing.
class SkinTransition : public Behaviour {
public:
    Handle<SkinSwitcher> target;  // left out: the one on its own object
    int normalSkin = 0;
    std::optional<int> pressedSkin, disabledSkin;

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

}  // namespace dawn
