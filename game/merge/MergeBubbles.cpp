/*
 * Times the bubbles and tells what an unpopped one turns into. A bubble doesn't touch the board:
 * it signals the end of its timer or publishes a message when skipped, and whoever listens removes
 * it.
 */
#include "game/merge/MergeBubbles.h"

#include "framework/core/MessageService.h"
#include "framework/time/TimeSystem.h"
#include "game/merge/LevelData.h"
#include "game/merge/MergeMessages.h"

namespace dawn {

void MergeTwoBubblesConfig::Entry::Describe(Fields& fields) { FIELDS(totalPrice, element); }
void MergeTwoBubblesConfig::Describe(Fields& fields) {
    FIELDS(adsAvailableMaxPrice, timerDuration);
    // GetElement falls back on the last entry, so the list must not be empty.
    FIELD(entries, AtLeast(1));
}

ElementInfoConfig MergeTwoBubblesConfig::GetElement(int totalPrice) const {
    // Takes the first entry that reaches the price, so entries must ascend. With limits 10 and 20,
    // a price of 12 takes the second, and so does 30.
    const auto found =
        std::ranges::find_if(entries, [totalPrice](const Entry& entry) { return entry.totalPrice >= totalPrice; });
    return found == entries.end() ? entries.back().element : found->element;
}

BubbleModelInstance::BubbleModelInstance(ElementModel& inside, const MergeTwoBubblesConfig& config)
    : ElementModelInstance(inside), config(config) {
    timer = TimeSystem::Get().AddTimer(waiting, config.timerDuration, [this] { End(); });
}

void BubbleModelInstance::End() {
    // Listeners may drop the last pointer to this bubble while the signal is still running.
    const auto keep = shared_from_this();
    waiting.Renew();
    onTimerEnd.Emit();
}

void BubbleModelInstance::SkipTimer() {
    Message::Publish(PopBubbleMessage{std::static_pointer_cast<BubbleModelInstance>(shared_from_this())});
}

std::shared_ptr<ElementData> BubbleModelInstance::ToData() const {
    auto data = std::make_shared<BubbleElementData>(model.Info());
    data->timer = timer;
    return data;
}
void BubbleModelInstance::LoadFromData(const ElementData& data) {
    const auto* saved = As<const BubbleElementData>(&data);
    if (!saved) return;
    // Lets go of the timer begun in the constructor before the saved one takes over.
    waiting.Renew();
    timer = saved->timer;
    if (timer) timer->Restart(waiting, [this] { End(); });
}

}  // namespace dawn
