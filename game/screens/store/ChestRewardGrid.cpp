/*
 * Lays rewards out in lines, all at one scale. OnShow takes the line lengths from LinesFor, works
 * out the scale from the longest line and the number of lines, then builds a place and a panel for
 * each reward in order. The lines stay until OnHide, which OnShow calls first so that a second
 * showing doesn't add to the old one.
 */
#include "game/screens/store/ChestRewardGrid.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/base/Fields.h"
#include "engine/canvas/Widgets.h"
#include "framework/ui/ScreenParts.h"

namespace dawn {

std::vector<int> ChestRewardGrid::LinesFor(int count) const {
    const std::vector<int>* variant = positionVariants.Find(count);
    // OnShow steps through the rewards by these numbers, so a variant that doesn't add up to count
    // would run past the end or drop some.
    if (variant && std::reduce(variant->begin(), variant->end()) == count) return *variant;
    // Ten rewards: the root rounds up to 4, which needs 3 lines, and the first ones take the
    // remainder: 4, 3, 3.
    const int longest = std::clamp(static_cast<int>(std::ceil(std::sqrt(count))), 3, 6);
    const int number = (count + longest - 1) / longest;
    std::vector<int> even;
    for (int i = 0; i < number; ++i) even.push_back(count / number + (i < count % number ? 1 : 0));
    return even;
}

// How many there are. A whole hero stands among shards of others, and is told from them.
static std::string CountOf(const IRewardInfo& reward) {
    if (dynamic_cast<const FullCardRewardInfo*>(&reward)) return LocalizableText{"{chest.joined}"}.Localize();
    return "×" + reward.Amount();
}

void ChestRewardGrid::OnShow(const RewardInfos& rewards) {
    OnHide();
    if (rewards.empty()) return;
    const std::vector<int> counts = LinesFor(static_cast<int>(rewards.size()));
    const auto longest = static_cast<float>(std::ranges::max(counts));
    const auto number = static_cast<float>(counts.size());
    const Vector2 place{Owner().MakeRect().Size().x, Owner().Parent()->MakeRect().Size().y - around};
    const Vector2 room{(place.x - space.x * (longest - 1)) / longest, (place.y - space.y * (number - 1)) / number};
    // Cards only shrink: four in a width of 1000 with gaps of 16 get 238 each, so at most 238 /
    // 320, about 0.74.
    const float scale = std::min({1.0f, room.x / maxElementSize.x, room.y / maxElementSize.y});
    auto reward = rewards.begin();
    for (int count : counts) {
        SceneObject& line = Widgets::Row("line", Owner());
        line.Get<LayoutGroup>()->SetPadding(0);
        line.Get<LayoutGroup>()->spacing = space;
        lines.emplace_back(&line);
        for (int i = 0; i < count; ++i) {
            SceneObject& place = SceneObject::Create("place", &line);
            // The place has the scaled size, for the line to go by; the panel keeps its full size
            // and shrinks through its local scale.
            Widgets::SetSize(place, maxElementSize * scale);
            panels.emplace_back(&place);
            auto& panel = static_cast<BigRewardPanel&>(BuildPanel(std::make_shared<BigRewardPanel>(), place));
            Widgets::Float(panel.Owner(), {0.5f, 0.5f}, {}, maxElementSize);
            panel.Owner().SetLocalScale({scale, scale, 1});
            panel.Show(*reward);
            panel.label->SetText(CountOf(**reward++));
        }
    }
}

void ChestRewardGrid::OnHide() {
    for (const auto& line : lines) Destroy(line);
    lines.clear();
    panels.clear();
}

void ChestRewardGrid::Describe(Fields& fields) { FIELDS(positionVariants, space, maxElementSize, around); }

}  // namespace dawn
