#pragma once

#include "game/quests/QuestHelper.h"
#include "game/screens/city/GameView.h"
#include "game/screens/store/ChestPanels.h"

namespace dawn {

class StoreScreen : public UIElement<>, public IQuestHelper {
public:
    Handle<ChestCollectionPanel> chests;
    Handle<Button> dropRateButton;

    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    std::vector<Handle<UIElementBase>> Children() const override { return {chests}; }
    void OnShow() override;
};

class FreeChestAvailableIndicator : public AttentionIndicator {
protected:
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

}  // namespace dawn
