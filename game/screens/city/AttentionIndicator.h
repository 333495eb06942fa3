#pragma once

#include <memory>
#include <vector>

#include "engine/reactive/Lifetime.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

// A badge at the corner of a button of the game view, as long as something behind the button waits for the player:
//
//     storeButton: { set: { attention: { class: "FreeChestAvailableIndicator" } } }
class AttentionIndicator : public Object {
public:
    void ShowAt(SceneObject& button, Lifetime& showing) const;
    // Tells at once whether something waits, and whenever that may have changed.
    virtual void Follow(Lifetime& showing, Callback<void(bool)> tell) const = 0;
};

// Waits while all quests of the city are done, and there is a next one to go to.
struct CenterCompletedIndicator : AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

// Shows the badge of a button behind which several things may wait.
class AnyIndicator : public AttentionIndicator {
public:
    std::vector<std::shared_ptr<AttentionIndicator>> of;
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
