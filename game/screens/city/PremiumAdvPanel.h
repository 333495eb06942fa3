#pragma once

#include "engine/canvas/Controls.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// What the premium subscription would do for the player here, for those who don't have it. Leads to the store.
class PremiumAdvPanel : public UIElement<> {
public:
    LocalizableText promise;
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
