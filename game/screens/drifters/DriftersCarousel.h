#pragma once

#include "game/drifters/Drifters.h"
#include "game/screens/store/AdsOfferScreens.h"
#include "game/screens/surveys/SurveyScreens.h"

namespace dawn {

// Shows a drifter who is in the city, and what he has.
class DrifterInvoker : public UIElement<DrifterController> {
public:
    Handle<Button> button;
    SpriteLoader picture, rewardIcon;
    Handle<Label> nameText, rewardText;
    Handle<Image> merchantIcon, rouletteIcon;  // shown when there is something to choose, or to win
    void Describe(Fields& fields) override;

protected:
    void OnShow(DrifterController& drifter) override;
};

// Everybody who wants something of the player takes turns in one place: drifters, water for a video, a survey.
class DriftersAdsSurveysCarousel : public UIElement<> {
public:
    Handle<DrifterInvoker> drifterPanel;
    Handle<AdsOfferViewPanel> adsPanel;
    Handle<SurveyGameViewElement> surveyPanel;
    Handle<Button> arrowLeft, arrowRight;
    float autoUpdateInterval = 5;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void Add(const Value& element);
    void Remove(const Value& element);
    // Turns to the next one, or to the one before.
    void Turn(int by);
    void ShowArrows();
    void ShowElement(const Value& element);
    std::vector<UIElementBase*> Cards() const;

    std::vector<Value> elements;
    Value current, adsOffer;
    Lifetime rotating;
};

void RegisterDriftersCarousel(Types& types);

}  // namespace dawn
