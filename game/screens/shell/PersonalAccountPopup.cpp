#include "game/screens/shell/PersonalAccountPopup.h"

#include "engine/base/Fields.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/localization/LocalizableText.h"
#include "game/account/PersonalAccountController.h"
#include "game/screens/clans/ClanParts.h"

namespace dawn {

void AvatarCard::OnShow(const Avatar& avatar) {
    icon.LoadImmediate(avatar.picture);
    selectedOutline->SetActive(avatar.isSelected);
    button->Clicks().Subscribe(showing, avatar.onChosen);
}

void AvatarCard::Describe(Fields& fields) { FIELDS(icon, button, selectedOutline); }

static PersonalAccountController& Account() { return *ServicesRegistry::Get<PersonalAccountController>(); }

void PersonalAccountPopup::OnShow() {
    Choose(Account().PlayerName(), Account().PlayerPortraitIndex());
    playerName->limit = 2 * PersonalAccountController::LongestName;  // some characters count twice there
    playerName->Ended().Subscribe(showing, [this](const std::string& typed) {
        const std::string name = PersonalAccountController::AsName(typed);
        Choose(name.empty() ? Account().PlayerName().Get() : name, chosenAvatar);
    });
    playerName->Confirmed().Subscribe(showing, [this] { confirmButton->Click(); });
    confirmButton->Clicks().Subscribe(
        showing, [this] { Start(showing, [this](CancellationToken cancel) { return Confirm(cancel); }); });
}

// The default portrait is the last one.
void PersonalAccountPopup::Choose(std::string name, int avatarIndex) {
    chosenName = std::move(name);
    chosenAvatar = avatarIndex;
    messageText->SetText("");
    playerName->SetSilently(chosenName);
    playerIcon.LoadImmediate(Account().GetPortraitAtIndex(avatarIndex));
    confirmButton->SetInteractable(chosenName != Account().PlayerName().Get() ||
                                   chosenAvatar != Account().PlayerPortraitIndex().Get());
    std::vector<Avatar> all;
    const int count = static_cast<int>(Account().Settings().portraits.size());
    for (int i = 0; i <= count; ++i) {
        const int index = i < count ? i : PersonalAccountController::DefaultAvatarIndex;
        all.push_back({Account().GetPortraitAtIndex(index), index, index == chosenAvatar,
                       [this, index] { Choose(chosenName, index); }});
    }
    avatars->ShowAll(all);
}

Task<> PersonalAccountPopup::Confirm(CancellationToken cancel) {
    confirmButton->SetInteractable(false);
    messageText->SetText(LocalizableText{"{profile.saving}"}.Localize());
    const int error = co_await WaitFor(Account().UpdateProfile(chosenName, chosenAvatar), cancel);
    Choose(chosenName, chosenAvatar);
    messageText->SetText(error == 0 ? LocalizableText{"{profile.saved}"}.Localize() : ServerErrorText(error));
}

void PersonalAccountPopup::Describe(Fields& fields) {
    FIELDS(playerIcon, playerName, avatars, messageText, confirmButton);
}

}  // namespace dawn
