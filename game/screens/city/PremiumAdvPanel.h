#pragma once

#include "engine/canvas/Controls.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/UIElement.h"
#include "game/screens/city/CenterCondition.h"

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
