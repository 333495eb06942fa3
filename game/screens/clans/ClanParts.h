#pragma once

#include "engine/canvas/Controls.h"
#include "framework/core/MessageService.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "framework/ui/values/TimerText.h"
#include "game/clans/ClanController.h"

// What several screens of clans have in common.
namespace dawn {

// These two say why the server refuses. The text has the code as well: "There isn't a free chair left (9010)".
std::string ServerErrorDescription(int code);
std::string ServerErrorText(int code);
void CloseAllClanScreens();
// Counts down, in words and as a bar, to the end of whichever timer there is.
void ShowTimeLeft(Lifetime& life, TimerText& text, ProgressBar& bar, Callback<std::shared_ptr<SimpleTimer>()> timer);

// Shows how far a list or a page is that comes from the server.
#define LOAD_INDICATOR_STATES(X) X(None, 0) X(Loading, 1) X(Error, 2)
NAMED_ENUM(ELoadIndicatorState, int32_t, LOAD_INDICATOR_STATES)
class LoadIndicator : public UIElement<> {
public:
    Handle<Label> message;
    void SetState(ELoadIndicatorState state);
    void Describe(Fields& fields) override { FIELDS(message); }

protected:
    void OnShow() override { SetState(ELoadIndicatorState::None); }
};

class ClanBannerPanel : public UIElement<ClanBanner> {
public:
    SpriteLoader background, icon;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ClanBanner& banner) override;
};

// Shows a banner that is the main thing to look at.
class LargeClanBannerPanel : public ClanBannerPanel {};

// Shows who may join a clan, and whether the player can: looks 0 nobody, 1 everybody, 2 he can, 3 he can't yet.
class ClanCityRestrictionsPanel : public UIElement<int> {
public:
    Handle<Label> restrictionText;
    Handle<SkinSwitcher> restrictionsSkinSwitcher;
    int countTextCharacters = 40;  // a longer text is cut
    void SetRestrictionText(const std::string& text);
    void Describe(Fields& fields) override;

protected:
    void OnShow(int recruitmentLevel) override;
};

struct TextInputParam {
    int characterLimit = 0;
    std::string regexMask, defaultValue;
    LocalizableText hint;  // shown while nothing is written
};
// A field where the player writes a text. It counts when he is done with it, and at once when it is shown.
class TextInputPanel : public UIElement<TextInputParam> {
public:
    Handle<InputField> textField;
    Handle<Button> clearButton;
    Handle<Label> characterCounter;

    Stream<std::string> OnTextChanged() const { return textChanged.Stream(); }
    void SetInteractable(bool value) { textField->SetInteractable(value); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TextInputParam& param) override;

private:
    void Change(const std::string& text);
    void UpdateView();
    int limit = 0;
    Subject<std::string> textChanged;
};

// Shows which city the player has reached, and what he did for his clan. Only members see it.
class MyClanInfoElem : public UIElement<> {
public:
    Handle<Label> clanNameText, cityLevelText, clanPointsText;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
