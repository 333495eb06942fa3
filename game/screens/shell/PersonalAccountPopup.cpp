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

// Makes a name of what was typed, as nobody is without one.
static std::string NameFrom(const std::string& typed) {
    const std::string name = PersonalAccountController::AsName(typed);
    return name.empty() ? Account().PlayerName().Get() : name;
}

void PersonalAccountPopup::OnShow() {
    Choose(Account().PlayerName(), Account().PlayerPortraitIndex());
    playerName->limit = PersonalAccountController::LongestName;
    playerName->countsEmojiOnce = true;
    playerName->Changes().Subscribe(showing, [this](const std::string& typed) { AllowConfirming(NameFrom(typed)); });
    playerName->Ended().Subscribe(showing, [this](const std::string& typed) { Choose(NameFrom(typed), chosenAvatar); });
    playerName->Confirmed().Subscribe(showing, [this] { confirmButton->Click(); });
    confirmButton->Clicks().Subscribe(
        showing, [this] { Start(showing, [this](CancellationToken cancel) { return Confirm(cancel); }); });
}

void PersonalAccountPopup::AllowConfirming(const std::string& name) {
    confirmButton->SetInteractable(name != Account().PlayerName().Get() ||
                                   chosenAvatar != Account().PlayerPortraitIndex().Get());
}

// The default portrait is the last one.
void PersonalAccountPopup::Choose(std::string name, int avatarIndex) {
    chosenName = std::move(name);
    chosenAvatar = avatarIndex;
    messageText->SetText("");
    playerName->SetSilently(chosenName);
    playerIcon.LoadImmediate(Account().GetPortraitAtIndex(avatarIndex));
    AllowConfirming(chosenName);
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
