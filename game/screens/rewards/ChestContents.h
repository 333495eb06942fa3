#pragma once

#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

// What is in each chest of a kind, and what is in some of them.
struct ChestContents {
    RewardInfos always, sometimes;
    static ChestContents Of(const ChestConfig& chest);
};

// The short answer to "what is in there?"
class ChestContentBubble : public UIElement<ChestConfig> {
public:
    Handle<Label> title;
    Handle<RewardLayout> content;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ChestConfig& chest) override;
};

}  // namespace dawn
