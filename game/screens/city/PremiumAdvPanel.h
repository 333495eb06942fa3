#pragma once

#include "game/screens/city/GameView.h"

namespace dawn {

// What the premium subscription would do for the player here, for those who don't have it. Leads to the store.
class PremiumAdvPanel : public UIElement<> {
public:
    LocalizableText promise;
    CenterCondition condition;  // the store's condition
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Refresh();
    bool isStoreOpen = false;
};

}  // namespace dawn
