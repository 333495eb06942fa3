/*
 * Puts a badge on a button while something behind it waits for the player. ShowAt gives Follow a
 * callback that draws the badge, and the indicator calls it with each new answer. AnyIndicator
 * follows its children in the same way and merges their answers.
 */
#include "game/screens/city/AttentionIndicator.h"

#include <algorithm>

#include "framework/ui/ScreenParts.h"
#include "game/city/CenterController.h"
#include "game/quests/QuestsController.h"

namespace dawn {

void AttentionIndicator::ShowAt(SceneObject& button, Lifetime& showing) const {
    if (!ICenter::Current()) return;  // nothing to look after
    Follow(showing, [button = Handle<SceneObject>(&button)](bool isOn) {
        if (button) ShowBadge(*button, isOn);
    });
}

void CenterCompletedIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    Message::Receive<AllQuestCompleted>().AsUnit().StartWith({}).Subscribe(showing, [tell] {
        const VirodaMode* cities = VirodaMode::Get();
        const ICenterController* city = cities ? cities->CurrentCenter() : nullptr;
        const auto quests = QuestsController::Current();
        tell(city && quests && cities->GetCenter(city->Index() + 1) && !city->IsCompleted() &&
             quests->Quests().AllQuestsCompleted());
    });
}

void AnyIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    // Shared by the callbacks, which outlive this call. With two children of which only the second
    // waits, tell hears false first, then true.
    auto waiting = std::make_shared<std::vector<bool>>(of.size());
    for (size_t i = 0; i < of.size(); ++i) {
        of[i]->Follow(showing, [waiting, tell, i](bool isOn) {
            (*waiting)[i] = isOn;
            tell(std::ranges::find(*waiting, true) != waiting->end());
        });
    }
}

void AnyIndicator::Describe(Fields& fields) { FIELDS(of); }

}  // namespace dawn
