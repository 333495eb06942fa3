/*
 * Creates a clan or changes the player's own on one screen, and lets him put a banner together in
 * a popup. The inputs write to the cache fields as they change; ConfirmCreate and ConfirmChange
 * check those fields and hand a request to Send, which waits for the server and shows an error or
 * moves on. The popup works on its own copy of the banner and gives it back through a callback
 * when confirmed.
 */
#include "game/screens/clans/CreateOrChangeClanScreen.h"

#include <algorithm>

#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "game/clans/ClanScreenIds.h"

namespace dawn {

// ---- the banner ----

void PartBannerCard::OnShow(const BannerChoice& choice) {
    picture.LoadImmediate(choice.settings.sprite);
    selectedOutline->SetActive(choice.isSelected);
    button->Clicks().Subscribe(showing, choice.onChosen);
}
void PartBannerCard::Describe(Fields& fields) { FIELDS(picture, button, selectedOutline); }

void ClanBannerPopup::OnShow(const BannerToChange& given) {
    Choose(given.banner);
    confirm->Clicks().Subscribe(showing, [this, onChanged = given.onChanged] {
        onChanged(chosen);
        Hide();
    });
}

// Both the opening and each click on a card come through here. It settles the banner, shows it and
// builds both lists anew, which is how the outline moves to the new choice. The banner comes by
// value, since unknown names are replaced in it before it is kept.
void ClanBannerPopup::Choose(ClanBanner banner) {
    const ClanSettings& settings = ClanController::Get()->Settings();
    // A name that this game doesn't know shows as the usual one, and that is chosen then.
    const auto known = [](const std::vector<BannerSpriteSettings>& all, std::string& name, const std::string& usual) {
        // If the banner's icon is "owl" and bannerIcons has no such type, it becomes defaultIcon;
        // a listed name stays as it is.
        if (!std::ranges::count(all, name, &BannerSpriteSettings::type)) name = usual;
    };
    known(settings.bannerIcons, banner.icon, settings.defaultIcon);
    known(settings.bannerBackgrounds, banner.background, settings.defaultBackground);
    chosen = banner;
    clanBanner->Show(banner);
    // Serves both lists: `part` points to the member of ClanBanner that the list decides, the icon
    // or the background.
    const auto show = [&](PanelsLayoutBase& list, const std::vector<BannerSpriteSettings>& all,
                          std::string ClanBanner::* part) {
        std::vector<BannerChoice> choices;
        for (const BannerSpriteSettings& each : all) {
            choices.push_back({each, each.type == banner.*part, [this, part, name = each.type] {
                                   // Starts from what is chosen at the moment of the click and
                                   // replaces one part, so picking a background keeps the icon
                                   // picked before.
                                   ClanBanner other = chosen;
                                   other.*part = name;
                                   Choose(other);
                               }});
        }
        list.ShowAll(choices);
    };
    show(*icons, settings.bannerIcons, &ClanBanner::icon);
    show(*backgrounds, settings.bannerBackgrounds, &ClanBanner::background);
}
void ClanBannerPopup::Describe(Fields& fields) { FIELDS(clanBanner, icons, backgrounds, confirm); }

// ---- the clan ----

void CreateOrChangeClanScreen::OnShow(EChangeClanScreenMode mode) {
    const ClanController& clan = *ClanController::Get();
    const ClanSettings& settings = clan.Settings();
    const bool isNew = mode == EChangeClanScreenMode::Create;
    title->SetText(LocalizableText{isNew ? "{clans.createTitle}" : "{clans.changeTitle}"}.Localize());
    createButton->Owner().SetActive(isNew);
    saveUpdateButton->Owner().SetActive(!isNew);
    // Send kills the buttons while it waits. If the screen was hidden during that time, they may
    // still be dead from then.
    SetAsking(false);
    HideAllErrors();

    // These subscriptions come before the inputs are shown below, so that a starting text they
    // report gets into the caches. The confirm methods read the caches and not the inputs.
    clanName->OnTextChanged().Subscribe(showing, [this](const std::string& text) { cacheName = text; });
    clanDescription->OnTextChanged().Subscribe(showing, [this](const std::string& text) { cacheDescription = text; });
    recruitmentOptions->OnOptionSelected().Subscribe(showing, [this, &settings](int index) {
        // The index counts within settings.recruitmentOptions, so the texts below must be built in
        // the same order. The option's value is cached, not its index, and at() throws if the
        // index is out of range.
        cacheRecruitmentOption = static_cast<int>(settings.recruitmentOptions.at(static_cast<size_t>(index)));
    });
    changeBannerButton->Clicks().Subscribe(showing, [this] {
        BannerToChange banner{cacheClanBanner,
                              [self = Handle<CreateOrChangeClanScreen>(this)](const ClanBanner& changed) {
                                  // The popup may outlast this screen, so the handle is tested
                                  // before the banner is taken over.
                                  if (self) self->ShowBanner(changed);
                              }};
        UiManager::Get().ShowUiElement(UiElementInfo::Of<ClanBannerPopup>(), std::move(banner), {.force = true});
    });
    createButton->Clicks().Subscribe(showing, [this] { ConfirmCreate(); });
    saveUpdateButton->Clicks().Subscribe(showing, [this] { confirmation.Show([this] { ConfirmChange(); }); });

    ShowBanner(isNew ? ClanBanner::Parse("") : clan.Banner().Get());
    clanName->Show(TextInputParam{settings.nameCharacterLimit, settings.allowedNameCharactersMask,
                                  isNew ? settings.defaultName : clan.Name().Get()});
    clanDescription->Show(TextInputParam{settings.descriptionCharacterLimit, settings.allowedDescriptionCharactersMask,
                                         isNew ? settings.defaultDescription : clan.Description().Get()});
    // IndexOfOption turns a level into its place in the list. A new clan begins at the option for
    // 1, an existing one at its own level.
    ArrowOptions options{.startIndex = settings.IndexOfOption(isNew ? 1 : clan.RecruireLevel().Get())};
    for (ERecruitmentOption option : settings.recruitmentOptions) {
        // Options other than Closed and City1 share one text and differ by the level token: an
        // option of value 7 passes 7.
        const char* text = option == ERecruitmentOption::Closed  ? "{clans.closed}"
                           : option == ERecruitmentOption::City1 ? "{clans.openToAll}"
                                                                 : "{clans.fromCity}";
        options.options.push_back(LocalizableText{text}.Localize({Tokens::Level(static_cast<int>(option))}));
    }
    recruitmentOptions->Show(std::move(options));
}

// Cache and picture change together here, so the banner that is sent is the one in sight.
void CreateOrChangeClanScreen::ShowBanner(const ClanBanner& banner) {
    cacheClanBanner = banner;
    clanBanner->Show(banner);
}

void CreateOrChangeClanScreen::HideAllErrors() {
    for (Label* error : {nameError.Get(), descriptionError.Get(), joinError.Get(), otherError.Get()}) {
        error->Owner().SetActive(false);
    }
}

// Hides the other errors first, so that one reason is in sight at a time. The wait is passed as a
// token for the texts that tell how long is left.
void CreateOrChangeClanScreen::ShowRefusal(Label& beside, const LocalizableText& text, TimeSpan wait) {
    HideAllErrors();
    beside.Owner().SetActive(true);
    beside.SetText(text.Localize({Tokens::Time(TwoSectionsTime(wait))}));
}

void CreateOrChangeClanScreen::SetAsking(bool isAsking) {
    createButton->SetInteractable(!isAsking);
    saveUpdateButton->SetInteractable(!isAsking);
}

// Common end of creating and changing. The buttons are dead while the request runs, so a second
// press can't send another, and they come back with the answer, whether it is good or bad.
template <class T>
Task<> CreateOrChangeClanScreen::Send(Task<ResponseData<T>> request, CancellationToken cancel) {
    HideAllErrors();
    SetAsking(true);
    const auto response = co_await WaitFor(request, cancel);
    SetAsking(false);
    if (!response.isValid) {
        const int code = response.errorCode;
        // The code decides where the error stands. The name's list is looked up first, so a code
        // in both lists shows at the name, and one in neither goes to otherError.
        Label& beside = std::ranges::count(nameErrorCodes, code)   ? *nameError
                        : std::ranges::count(joinErrorCodes, code) ? *joinError
                                                                   : *otherError;
        beside.Owner().SetActive(true);
        beside.SetText(ServerErrorText(code));
        co_return;
    }
    // A change only closes this screen. After a creation the clan screens are closed and the
    // player's new clan is shown instead.
    if (Context().Get<EChangeClanScreenMode>() == EChangeClanScreenMode::Change) {
        Hide();
        co_return;
    }
    CloseAllClanScreens();
    UiManager::Get().ShowUiElement(Screens::MyClanInfoScreen, {}, {.force = true});
}

// The first check that fails shows its reason, and nothing is sent. The default texts are refused
// so that the player has to choose his own; an empty description passes unless it is the default.
void CreateOrChangeClanScreen::ConfirmCreate() {
    const ClanSettings& settings = ClanController::Get()->Settings();
    const TimeSpan wait = ClanController::Get()->CanCreateOrJoinClanIn();
    if (cacheName == settings.defaultName) return ShowRefusal(*nameError, {"{clans.chooseName}"});
    if (cacheDescription == settings.defaultDescription)
        return ShowRefusal(*descriptionError, {"{clans.chooseDescription}"});
    if (cacheName.empty()) return ShowRefusal(*nameError, {"{clans.emptyName}"});
    if (wait > TimeSpan()) return ShowRefusal(*otherError, {"{clans.waitToCreate}"}, wait);
    Start(showing, [this](CancellationToken cancel) {
        return Send(ClanController::Get()->CreateClan(cacheName, cacheClanBanner.ToString(), cacheDescription,
                                                      cacheRecruitmentOption),
                    cancel);
    });
}

// Unlike in ConfirmCreate, default texts aren't refused, so a clan that bears them can still be
// changed. The wait is also a different one, for updates: with an hour left it refuses, at zero it
// goes on.
void CreateOrChangeClanScreen::ConfirmChange() {
    const TimeSpan wait = ClanController::Get()->CanUpdateClanIn();
    if (cacheName.empty()) return ShowRefusal(*nameError, {"{clans.emptyName}"});
    if (wait > TimeSpan()) return ShowRefusal(*otherError, {"{clans.waitToChange}"}, wait);
    Start(showing, [this](CancellationToken cancel) {
        return Send(ClanController::Get()->UpdateClan(cacheName, cacheClanBanner.ToString(), cacheDescription,
                                                      cacheRecruitmentOption),
                    cancel);
    });
}

void CreateOrChangeClanScreen::Describe(Fields& fields) {
    FIELDS(title, clanBanner, changeBannerButton, clanName, nameError, clanDescription, descriptionError,
           recruitmentOptions, joinError, otherError, createButton, saveUpdateButton, confirmation, nameErrorCodes,
           joinErrorCodes);
}

}  // namespace dawn
