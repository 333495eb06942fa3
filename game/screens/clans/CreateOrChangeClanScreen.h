#pragma once

#include "framework/ui/buttons/ArrowOptionsPanel.h"
#include "framework/ui/popups/Confirmation.h"
#include "game/screens/clans/ClanParts.h"

namespace dawn {

#define CHANGE_CLAN_MODES(X) X(Create, 0) X(Change, 1)
NAMED_ENUM(EChangeClanScreenMode, int32_t, CHANGE_CLAN_MODES)

// One of the pictures that the player can choose from.
struct BannerChoice {
    BannerSpriteSettings settings;
    bool isSelected = false;
    Callback<void()> onChosen;
};
class PartBannerCard : public UIElement<BannerChoice> {
public:
    SpriteLoader picture;
    Handle<Button> button;
    Handle<SceneObject> selectedOutline;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const BannerChoice& choice) override;
};

// Changes a copy of the banner, and hands it back when the player is content.
struct BannerToChange {
    ClanBanner banner;
    Callback<void(const ClanBanner&)> onChanged;
};
class ClanBannerPopup : public UIElement<BannerToChange> {
public:
    Handle<LargeClanBannerPanel> clanBanner;
    Handle<PanelsGrid<PartBannerCard>> icons, backgrounds;
    Handle<Button> confirm;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const BannerToChange& given) override;

private:
    void Choose(ClanBanner banner);
    ClanBanner chosen;
};

// Founds a clan, or changes the player's own.
class CreateOrChangeClanScreen : public UIElement<EChangeClanScreenMode> {
public:
    Handle<Label> title;
    Handle<LargeClanBannerPanel> clanBanner;
    Handle<Button> changeBannerButton;
    Handle<TextInputPanel> clanName;
    Handle<Label> nameError;
    Handle<TextInputPanel> clanDescription;
    Handle<Label> descriptionError;
    Handle<ArrowOptionsPanel> recruitmentOptions;
    Handle<Label> joinError, otherError;
    Handle<Button> createButton, saveUpdateButton;
    ConfirmationScreenInfo confirmation;  // asks him before changes are saved
    // These codes of the server's refusals are shown beside the fields that they are about.
    std::vector<int> nameErrorCodes{9001}, joinErrorCodes{9003, 9005, 9006};
    void Describe(Fields& fields) override;

protected:
    void OnShow(EChangeClanScreenMode mode) override;

private:
    void ShowBanner(const ClanBanner& banner);
    void HideAllErrors();
    void SetAsking(bool isAsking);
    void ShowRefusal(Label& beside, const LocalizableText& text, TimeSpan wait = {});
    template <class T>
    Task<> Send(Task<ResponseData<T>> request, CancellationToken cancel);
    void ConfirmCreate();
    void ConfirmChange();

    std::string cacheName, cacheDescription;
    ClanBanner cacheClanBanner;
    int cacheRecruitmentOption = 1;
};

}  // namespace dawn
