#pragma once

#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

// Shows all that was in a chest, in lines that stand in the middle. Cards are as large as the longest line and the
// height of what it stands in let them be.
class ChestRewardGrid : public UIElement<RewardInfos> {
public:
    // How many stand in each line, from the top, for a number of rewards. For others, lines are as even as can be.
    OrderedMap<int, std::vector<int>> positionVariants;
    Vector2 space{16, 16}, maxElementSize{320, 300};
    float around = 0;  // how much of that height is left to others

    // The panels come in the order of the rewards; code may scale and fade them.
    const std::vector<Handle<SceneObject>>& Panels() const { return panels; }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RewardInfos& rewards) override;
    void OnHide() override;

private:
    std::vector<int> LinesFor(int count) const;
    std::vector<Handle<SceneObject>> lines, panels;
};

}  // namespace dawn
