#include "game/screens/shell/SettingsScreen.h"

#include "engine/base/Fields.h"
#include "engine/text/Format.h"
#include "engine/text/Markup.h"
#include "framework/audio/AudioService.h"
#include "framework/core/VersionsController.h"
#include "framework/localization/Localization.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/TemperatureSettings.h"
#include "game/account/AccountScreenIds.h"
#include "game/account/PersonalAccountController.h"
#include "game/notifications/LocalNotifications.h"

namespace dawn {

void SettingsScreen::Describe(Fields& fields) {
    FIELDS(playerAvatar, playerName, customUsernameIndicator, profileButton, musicToggle, soundsToggle,
           temperatureToggle, notificationToggle, languageDropdown, restorePurchaseButton, myClanInfoElem, versionText);
}

void SettingsScreen::OnWake() {
    const VersionsController version;
    versionText->SetText(Format("v{0}.{1}.{2}", version.Major(), version.Minor(), version.Build()));
}

static void ShowGroup(Lifetime& showing, Toggle& toggle, SettingsGroupId id) {
    auto* audio = ServicesRegistry::Get<AudioService>();
    if (!audio) return toggle.SetInteractable(false);
    SettingsGroup& group = audio->GetGroup(id);
    toggle.SetSilently(!group.IsMuted());
    toggle.Changes().Subscribe(showing, [&group](bool isOn) { group.SetVolumeEnabled(isOn); });
}

void SettingsScreen::OnShow() {
    if (auto* account = ServicesRegistry::Get<PersonalAccountController>()) {
        account->PlayerName().Subscribe(showing,
                                        [this](const std::string& name) { playerName->SetText(Literal(name)); });
        account->PlayerPortraitIndex().Subscribe(
            showing, [this, account](int index) { playerAvatar.LoadImmediate(account->GetPortraitAtIndex(index)); });
        account->CustomPlayerName().Subscribe(showing,
                                              [this](bool isChosen) { customUsernameIndicator->SetActive(!isChosen); });
    }
    profileButton->Clicks().Subscribe(
        showing, [] { UiManager::Get().ShowUiElement(Screens::PersonalAccountPopup, {}, {.force = true}); });

    restorePurchaseButton->Show();
    myClanInfoElem->Show();

    ShowGroup(showing, *musicToggle, SettingsGroupId::Music);
    ShowGroup(showing, *soundsToggle, SettingsGroupId::Sounds);

    temperatureToggle->SetSilently(TemperatureSettings::Mode() == TemperatureMode::Celsius);
    temperatureToggle->Changes().Subscribe(showing, [](bool isOn) {
        TemperatureSettings::SetMode(isOn ? TemperatureMode::Celsius : TemperatureMode::Fahrenheit);
    });

    auto* notifications = ServicesRegistry::Get<LocalNotificationsController>();
    notificationToggle->Owner().SetActive(notifications && LocalNotificationsController::IsPossible());
    if (notifications) {
        notificationToggle->SetSilently(notifications->IsEnable());
        notificationToggle->Changes().Subscribe(showing,
                                                [notifications](bool isOn) { notifications->SetEnable(isOn); });
    }

    auto& localization = Localization::Get();
    languageDropdown->options.clear();
    int spoken = 0;
    for (const auto& [id, name] : localization.Languages()) {
        if (id == localization.Language().Get()) spoken = static_cast<int>(languageDropdown->options.size());
        languageDropdown->options.push_back(name);
    }
    languageDropdown->SetSilently(spoken);
    languageDropdown->Changes().Subscribe(showing, [&localization](int chosen) {
        localization.SetLanguage(localization.Languages().At(static_cast<size_t>(chosen)).first);
    });
}

}  // namespace dawn
