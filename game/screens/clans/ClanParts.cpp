/*
 * Gives the clan screens their common pieces: texts for server errors, a way to close them
 * together, a countdown, and small panels for states, banners, terms of joining, text input and
 * the player's own clan. The panels turn the value they are shown with into texts and looks. The
 * text field also reports back, through textChanged, once a text is finished.
 */
#include "game/screens/clans/ClanParts.h"

#include "engine/canvas/Widgets.h"
#include "engine/text/Markup.h"
#include "engine/text/Text.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "game/clans/ClanScreenIds.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

std::string ServerErrorDescription(int code) {
    // Without a registered provider there is a general error text, so callers get something to
    // show for any code.
    const auto* descriptions = ServicesRegistry::Get<const IErrorDescriptionsProvider>();
    return descriptions ? descriptions->GetErrorDescription(code) : LocalizableText{"{profile.error}"}.Localize();
}
std::string ServerErrorText(int code) { return Format("{0} ({1})", ServerErrorDescription(code), code); }

void CloseAllClanScreens() {
    // The list is fixed. A new clan screen stays open here until it is added.
    for (UiElementType screen :
         {Screens::MyClanSettings, Screens::ClanMembersScreen, Screens::ClanInfoScreen, Screens::SearchClansScreen,
          Screens::CreateOrChangeClanScreen, Screens::MyClanInfoScreen, Screens::WelcomeClansScreen}) {
        UiManager::Get().HideUiElement(screen);
    }
}

void ShowTimeLeft(Lifetime& life, TimerText& text, ProgressBar& bar, Callback<std::shared_ptr<SimpleTimer>()> timer) {
    text.Follow(life, timer);
    // The timer is asked for anew at each reading, so the bar follows a replaced timer. It stands
    // at 0 while there is none.
    bar.Follow(life, [timer] { return timer() ? timer()->Progress() : 0; });
}

void LoadIndicator::SetState(ELoadIndicatorState state) {
    Owner().SetActive(state != ELoadIndicatorState::None);
    message->SetText(
        LocalizableText{state == ELoadIndicatorState::Error ? "{clans.loadError}" : "{clans.loading}"}.Localize());
}

void ClanBannerPanel::OnShow(const ClanBanner& banner) {
    background.LoadImmediate(banner.Background());
    icon.LoadImmediate(banner.Icon());
}
void ClanBannerPanel::Describe(Fields& fields) { FIELDS(background, icon); }

void ClanCityRestrictionsPanel::OnShow(int level) {
    const bool isClosed = level == ClanController::ClanClosedRecruitmentLevel;
    const bool canJoin = VirodaMode::Get()->LastUnlockedCenterNumber() >= level;
    // The closed level is a special value, so it is tested before any comparison of levels. For
    // clans that aren't closed and a last unlocked center number of 5, level 1 gives look 1, level
    // 4 gives 2 and level 7 gives 3.
    restrictionsSkinSwitcher->ActivateSkin(isClosed ? 0 : level <= 1 ? 1 : canJoin ? 2 : 3);
    SetRestrictionText(LocalizableText{isClosed     ? "{clans.closed}"
                                       : level <= 1 ? "{clans.openToAll}"
                                                    : "{clans.fromCity}"}
                           .Localize({Tokens::Level(level)}));
}
void ClanCityRestrictionsPanel::SetRestrictionText(const std::string& text) {
    const auto most = static_cast<size_t>(countTextCharacters);
    // The dots come on top of the limit: with 40, a text of 40 characters stays whole, and one of
    // 41 becomes 40 characters and three dots.
    restrictionText->SetText(TextLength(text) > most ? Substring(text, 0, most) + "..." : text);
}
void ClanCityRestrictionsPanel::Describe(Fields& fields) {
    FIELDS(restrictionText, restrictionsSkinSwitcher);
    // A negative number would turn into a huge one when SetRestrictionText casts it to size_t, and
    // nothing would be cut.
    FIELD(countTextCharacters, AtLeast(1));
}

void TextInputPanel::OnShow(const TextInputParam& param) {
    limit = textField->limit = param.characterLimit;
    if (textField->hint) textField->hint->SetText(param.hint.Localize());
    textField->allowed = param.regexMask;
    // Typing only refreshes the counter and the clear button. Listeners of OnTextChanged hear of a
    // text when the input ends, when it is cleared, and when the panel is shown with its default
    // value.
    textField->Changes().Subscribe(showing, [this] { UpdateView(); });
    textField->Ended().Subscribe(showing, [this](const std::string& text) { Change(text); });
    clearButton->Clicks().Subscribe(showing, [this] {
        Change("");
        textField->Focus();
    });
    Change(param.defaultValue);
}
void TextInputPanel::Change(const std::string& text) {
    // A text that came from the field itself needn't be written back. A new one is set silently,
    // so the view is updated by hand below.
    if (textField->Text() != text) textField->SetSilently(text);
    UpdateView();
    textChanged.Emit(text);
}
void TextInputPanel::UpdateView() {
    clearButton->Owner().SetActive(!textField->Text().empty());
    characterCounter->SetText(Format("{0}/{1}", TextLength(textField->Text()), limit));
}
void TextInputPanel::Describe(Fields& fields) { FIELDS(textField, clearButton, characterCounter); }

void MyClanInfoElem::OnShow() {
    const ClanController* clan = ClanController::Get();
    if (!clan) return Owner().SetActive(false);
    // The role drives the whole panel: name, points and city are read whenever it is reported. The
    // city shown is one less than the last unlocked center number, so 5 shows as 4.
    clan->Role().Subscribe(showing, [this, clan](EClanRole role) {
        Owner().SetActive(role != EClanRole::None);
        clanNameText->SetText(Literal(clan->Name().Get()));
        clanPointsText->SetText(BigNumber(clan->AllPoints() + clan->GetEventLocalPoints()).ToString());
        cityLevelText->SetText(std::to_string(VirodaMode::Get()->LastUnlockedCenterNumber() - 1));
    });
}
void MyClanInfoElem::Describe(Fields& fields) { FIELDS(clanNameText, cityLevelText, clanPointsText); }

}  // namespace dawn
