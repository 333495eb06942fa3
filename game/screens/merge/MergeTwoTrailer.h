#pragma once

#include "engine/models/SolidModel.h"

namespace dawn {

// The trailer in the city. Whoever taps it stands before the merge board.
class MergeTwoTrailerBehaviour : public Behaviour {
public:
    Handle<Sprite> openSign, closedSign;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    Handle<BuildingModel> model;
};

}  // namespace dawn
