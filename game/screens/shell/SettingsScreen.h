#pragma once

#include "engine/canvas/Controls.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/purchases/PurchaseButton.h"
#include "framework/ui/UIElement.h"
#include "game/screens/clans/ClanParts.h"

namespace dawn {

class SettingsScreen : public UIElement<> {
public:
    SpriteLoader playerAvatar;
    Handle<Label> playerName;
    Handle<SceneObject> customUsernameIndicator;  // shown until he has chosen a name
    Handle<Button> profileButton;
    Handle<Toggle> musicToggle, soundsToggle, temperatureToggle, notificationToggle;
    Handle<Dropdown> languageDropdown;
    Handle<RestorePurchasesButton> restorePurchaseButton;
    Handle<MyClanInfoElem> myClanInfoElem;
    Handle<Label> versionText;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;
};

}  // namespace dawn
