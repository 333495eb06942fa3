/*
 * Shows drifters, an ads offer and a survey in turn, one card at a time. The sources report who
 * comes and goes through Add and Remove, and the arrows and a timer move on through Turn. All of
 * these lead to ShowElement, which swaps the card and starts the timer afresh. The list of
 * elements and the current one are shared by these methods: while the list is not empty, the
 * current element is in it. When the last one leaves, the whole object is switched off.
 */
#include "game/screens/drifters/DriftersCarousel.h"

#include <algorithm>

#include "engine/frame/Frame.h"
#include "framework/ui/motions/Motions.h"
#include "game/drifters/Bargains.h"
#include "game/drifters/DrifterCenter.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

void DrifterInvoker::OnShow(DrifterController& drifter) {
    picture.LoadImmediate(drifter.Config().picture);
    const auto exchange = drifter.SharedExchange();
    // Stays null unless there is exactly one thing to get: a present, or a trade with a single
    // option. A trade with three options leaves it null, so the merchant icon is shown in place of
    // a reward.
    std::shared_ptr<IRewardInfo> only;
    if (const auto free = As<FreeDrifterExchange>(exchange)) only = free->RewardInfo();
    if (const auto trade = As<TradeDrifterExchange>(exchange)) {
        const auto options = trade->ExchangeOptions();
        if (options.size() == 1) only = options[0]->RewardInfo();
    }
    const bool isRoulette = As<RouletteDrifterExchange>(exchange) != nullptr;
    nameText->SetText(drifter.Config().drifterName.Localize());
    Owner().FindBelow("offer")->SetActive(only != nullptr);
    if (only) {
        rewardIcon.LoadImmediate(only->Icon());
        rewardText->SetText(only->Amount());
    }
    rouletteIcon->Owner().SetActive(isRoulette);
    merchantIcon->Owner().SetActive(!only && !isRoulette);
    button->Clicks().Subscribe(showing, [&drifter] { drifter.StartInteraction(); });
}
void DrifterInvoker::Describe(Fields& fields) {
    FIELDS(button, picture, nameText, rewardIcon, rewardText, merchantIcon, rouletteIcon);
}

std::vector<UIElementBase*> DriftersAdsSurveysCarousel::Cards() const {
    return {drifterPanel.Get(), adsPanel.Get(), surveyPanel.Get()};
}

void DriftersAdsSurveysCarousel::OnShow() {
    // Showing starts from an empty list, as elements left from before would otherwise stay in the
    // rotation. The object then remains off until the first Add switches it on.
    OnHide();
    Owner().SetActive(false);
    const ICenter* city = ICenter::Current();
    if (!city || city->IsCompleted()) return;
    arrowLeft->Clicks().Subscribe(showing, [this] { Turn(-1); });
    arrowRight->Clicks().Subscribe(showing, [this] { Turn(1); });
    if (const auto* center = DrifterCenterMechanic::Current()) {
        // Those already present are added by hand, before the subscriptions that report later
        // changes. As Add shows whoever is new, the last of them ends up in front.
        for (const auto& drifter : center->PresentDrifters()) Add(drifter);
        center->PresentDrifters().Added().Subscribe(showing, [this](const auto& added) { Add(added.value); });
        center->PresentDrifters().Removed().Subscribe(showing, [this](const auto& removed) { Remove(removed.value); });
    }
    if (const auto* ads = AdsOfferController::Current()) {
        ads->Offer().Subscribe(showing, [this](const std::shared_ptr<AdsOffer>& offer) {
            Remove(std::exchange(adsOffer, offer));
            if (offer) Add(offer);
        });
    }
    if (auto* surveys = SurveyService::Get()) {
        surveys->Status().Subscribe(showing, [this, surveys](SurveyServiceStatus status) {
            if (status == SurveyServiceStatus::Available) Add(surveys);
            else Remove(surveys);
        });
    }
}

void DriftersAdsSurveysCarousel::OnHide() {
    // Renewing the lifetime stops the running timer. Remove also comes here when the list gets
    // empty, so this must work while the carousel is still showing.
    rotating.Renew();
    elements.clear();
    current = adsOffer = {};
    for (UIElementBase* card : Cards()) {
        if (card) card->Hide(TransitionMode::Force);
    }
}

// Adds somebody to those who take turns. Whoever is new comes first.
void DriftersAdsSurveysCarousel::Add(const Value& element) {
    // Erasing first keeps an element from being listed twice when it is reported again; it moves
    // to the end instead.
    std::erase(elements, element);
    elements.push_back(element);
    // The current element was in the list already, so the count and the arrows stay right, and its
    // card is not faded in again.
    if (current == element) return;
    ShowElement(element);
}

void DriftersAdsSurveysCarousel::Remove(const Value& element) {
    const auto found = std::ranges::find(elements, element);
    if (!element || found == elements.end()) return;
    const auto next = elements.erase(found);
    if (elements.empty()) {
        OnHide();
        Owner().SetActive(false);
    } else if (current == element) {
        // Its successor takes over, or the new last one if it stood at the end: from A, B, C,
        // removing B shows C and removing C shows B.
        ShowElement(next != elements.end() ? *next : elements.back());
    } else {
        ShowArrows();
    }
}

void DriftersAdsSurveysCarousel::Turn(int by) {
    if (elements.empty()) return;
    const int count = static_cast<int>(elements.size());
    const auto found = std::ranges::find(elements, current);
    // Adding the count keeps the sum from going below zero. Of three, turning back from 0 gives 0
    // - 1 + 3 = 2, and turning on from 2 gives 6, which the remainder makes 0. A single element
    // comes out as itself.
    const int next = found == elements.end() ? 0 : static_cast<int>(found - elements.begin()) + by + count;
    ShowElement(elements[static_cast<size_t>(next % count)]);
}

void DriftersAdsSurveysCarousel::ShowArrows() {
    arrowLeft->Owner().SetActive(elements.size() > 1);
    arrowRight->Owner().SetActive(elements.size() > 1);
}

// One that is alone blinks, and stays as it is under a finger.
void DriftersAdsSurveysCarousel::ShowElement(const Value& element) {
    Owner().SetActive(true);
    ShowArrows();
    // Ends the timer of the previous call, so timers do not pile up and a card chosen by arrow
    // gets its full interval.
    rotating.Renew();
    Frame::Get().Every(rotating, autoUpdateInterval, [this] { Turn(1); });
    // Swaps cards just when the element differs. For a lone element the timer merely repeats the
    // fade below.
    if (std::exchange(current, element) != element) {
        for (UIElementBase* card : Cards()) card->Hide(TransitionMode::Force);
        if (element.Is<DrifterController>()) drifterPanel->Show(element);
        else if (element.Is<AdsOffer>()) adsPanel->Show(element);
        else surveyPanel->Show(element);
    }

    CanvasGroup& group = Owner().GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    FadeTo(&group, 1, 0.25f).Play(showing);
}

void DriftersAdsSurveysCarousel::Describe(Fields& fields) {
    FIELDS(drifterPanel, adsPanel, surveyPanel, arrowLeft, arrowRight);
}

void RegisterDriftersCarousel(Types& types) {
    AddGameViewPanel<DriftersAdsSurveysCarousel>(types, GameViewPlace::Visitor, GameViewPriorities::City);
}

}  // namespace dawn
