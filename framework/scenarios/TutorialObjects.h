#pragma once

#include "engine/scene/Behaviour.h"
#include "framework/assets/GameObjectSource.h"

namespace dawn {

// Changes how something looks or behaves while a scenario wants it so: a hand over a button, a panel that moves into
// view, a camera that stays near. Designers put one on the thing, and steps switch all of a tag on and off:
//
//     with: [{ class: "PointerTutorialObject", tutorialObjectTag: "Stove", pointerPrefab: "Hand" }]  // the stove
//     steps: [{ class: "EnableTutorialObjectStep", tutorialObjectTag: "Stove" }, ...]                // a scenario
class TutorialObject : public Behaviour {
public:
    std::string tutorialObjectTag;

    // The context is a number that the step brings, -1 where it has none. Either may come twice in a row.
    virtual void EnableObject(int context) = 0;
    virtual void DisableObject() = 0;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;  // a scenario may begin in the frame in which its place is built
};

// Knows the tutorial objects in the scene and on screens that were opened, in the order in which they came.
class TutorialManager {
public:
    static TutorialManager& Get();
    void AddTutorialObject(TutorialObject& object) {
        std::erase(tutorialObjects, nullptr);  // those of cities that were left
        tutorialObjects.emplace_back(&object);
    }
    std::vector<Handle<TutorialObject>> GetTutorialObjects(std::string_view tag);
    // Gives the first of them, or none: a place in the scene to stand at, for instance.
    TutorialObject* Find(std::string_view tag);

    void Enable(std::string_view tag, int context = -1);
    void Disable(std::string_view tag);

private:
    std::vector<Handle<TutorialObject>> tutorialObjects;
};

// A hand, or whatever else points.
class PointerTutorialObject : public TutorialObject {
public:
    Handle<SceneObject> pointerRoot;  // its own object, unless another is set
    GameObjectSource pointerPrefab;
    float delay = -1;

    void EnableObject(int context) override;
    void DisableObject() override { pointing.Renew(); }
    void Describe(Fields& fields) override;

protected:
    void OnDisable() override { pointing.Renew(); }

private:
    Lifetime pointing;
};

}  // namespace dawn
