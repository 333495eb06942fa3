#pragma once

#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

// What every chest of a kind has in it, and what only some of them have.
struct ChestContents {
    RewardInfos always, sometimes;
    static ChestContents Of(const ChestConfig& chest);
};

// Says in short what is in a chest.
class ChestContentBubble : public UIElement<ChestConfig> {
public:
    Handle<Label> title;
    Handle<RewardLayout> content;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ChestConfig& chest) override;
};

}  // namespace dawn
