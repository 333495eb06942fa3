/*
 * Stands in for a city and has nothing to load, show or remove; its few lasting facts are kept in
 * a CenterStatus on its entity.
 */
#pragma once

#include "game/modes/VirodaMode.h"

namespace dawn {

struct CenterStatus : Component {
    bool everLoaded = false, completed = false;
    int sandstormsCount = 0;
    DateTime startTime;
    void Save(SaveStream& s) override { s(everLoaded, completed, sandstormsCount, startTime); }
};

// A city with nothing in it, as long as there is no other.
class PlainCenterController : public ICenterController {
public:
    void SetIndex(int newIndex, int newAnalyticsNumber) override {
        index = newIndex;
        analyticsNumber = newAnalyticsNumber;
    }
    int Index() const override { return index; }
    int UniqueID() const override { return analyticsNumber; }
    // Indices count from 0 and scene names from 1, so index 0 gives "Center1".
    std::string SceneName() const override { return Format("Center{0}", index + 1); }

    Task<> Load() override {
        // Set at once, as the task returned below is already finished.
        Status().everLoaded = true;
        return Task<>::From();
    }
    void Unload() override {}
    StackState SwitchTo() override { return SetSessionState(SessionState::InGame); }
    void ShowWelcomeBack() override {}

    bool IsCompleted() const override { return Status().completed; }
    void OnCompleted() override { SetCompleted(); }
    void SetCompleted() override { Status().completed = true; }

private:
    // The first call makes the component, so it doesn't matter which method needs it first. Even
    // IsCompleted may add one.
    CenterStatus& Status() const { return GetEntity().GetOrAddComponent<CenterStatus>(); }
    int index = 0, analyticsNumber = 0;
};

}  // namespace dawn
