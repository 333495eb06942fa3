/*
 * Greets the player after an absence with what the city made or used up, the news, and what is
 * worth doing now. OnShow takes a picture of the city, fetches the news and calls Refresh, which
 * has the offline controller count again and fills the lists and times; each completed purchase
 * repeats that. Nothing is handed out until Continue, which collects the income, hides the screen,
 * opens the city and then takes the news. NewsPopup tells such news alone and takes it on hiding.
 */
#include "game/screens/city/WelcomeBackScreen.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Widgets.h"
#include "engine/random/Random.h"
#include "engine/scene/RectTransform.h"
#include "framework/camera/CameraController.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/session/RunningGame.h"
#include "framework/ui/values/UIHelper.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/city/CenterOfflineController.h"
#include "game/modules/Module.h"
#include "game/purchases/GamePurchases.h"
#include "game/rewards/Reward.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

void OfflineResourcePanel::OnShow(const OfflineIncome& income) {
    // Zero counts as a gain. Both labels are switched each time, so that none stays on from an
    // earlier income with the other sign.
    const bool isGain = income.amount >= BigNumber::Zero;
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(Icon(income.type));
    positiveValue->Owner().SetActive(isGain);
    negativeValue->Owner().SetActive(!isGain);
    (isGain ? positiveValue : negativeValue)->SetText(UIHelper::FormatNumberDelta(WholePieces(income.amount)));
}

void OfflineResourcePanel::Describe(Fields& fields) { FIELDS(icon, positiveValue, negativeValue); }

// Sets how far the bar may go and covers the remainder with a box for those who have not
// subscribed. The box is made on the first call and used again after that.
void OfflineProgressBar::SetSubscribed(bool isSubscribed) {
    most = isSubscribed ? subscribedProgressMax : notSubscribedProgressMax;
    if (!rest) {
        rest = &Widgets::Box("rest", Owner(), "Golden");
        // Layout must not place the box, as it is stretched over the bar by hand below.
        rest->Add<LayoutElement>().ignored = true;
    }
    rest->SetActive(!isSubscribed);
    RectTransform& rect = *rest->Rect();
    rect.Stretch(5);
    // Comes after Stretch to have the last word on the left anchor. With a limit of 0.5 the box
    // covers the right half.
    rect.anchorMin.x = most;
}

void OfflineProgressBar::Describe(Fields& fields) {
    ProgressBar::Describe(fields);
    FIELD(notSubscribedProgressMax, Between(0, 1));
    FIELD(subscribedProgressMax, Between(0, 1));
}

void NewsPanel::OnShow(const AbsenceNews& news) {
    who->ShowAll(news.who);
    what->SetText(news.what);
    brings->ShowAll(news.brings);
    brings->Owner().SetActive(!news.brings.empty());
    // The words have all the room that the amounts leave.
    constexpr float AnAmount = 166;
    // Two amounts take 332 of the width. Five take three columns, 498 wide, and go on in a second
    // row.
    const int columns = std::clamp(static_cast<int>(news.brings.size()), 1, 3);
    brings->Owner().GetOrAdd<LayoutGroup>().columns = columns;
    brings->Owner().GetOrAdd<LayoutElement>().preferred.x = AnAmount * static_cast<float>(columns);
}

void NewsPopup::OnShow() {
    news = TakeUntoldNews();
    newsLayout->ShowAll(news);
    okButton->Clicks().Subscribe(showing, [this] { Hide(); });
}

void NewsPopup::OnHide() {
    // The member is emptied before the calls, so hiding again can't take the same news twice.
    for (const AbsenceNews& one : std::exchange(news, {})) one.take();
}

// ---- the screen ----

static CenterOfflineController& OfflineOf(CenterController& center) {
    return *center.GetEntity().GetExistingController<CenterOfflineController>();
}

// These subscriptions last until the screen is destroyed and are made once, unlike those in
// OnShow, which end with each showing.
void WelcomeBackScreen::OnWake() {
    portraitLoader.image = heroPortrait.Get();
    continueButton->Clicks().Subscribe(UntilDestroyed(), [this] { Continue(); });
    Application::Get().windowSize.Subscribe(UntilDestroyed(), [this] { LeaveRoomForTheHero(); });
}

// The hero looks over the sign, unless the window is wide.
void WelcomeBackScreen::LeaveRoomForTheHero() {
    // On a screen 1920 high that isn't wide, the window gets at most 1490 and moves down by 190.
    // If centered, that leaves 405 above it for the hero and 25 below. A wide screen leaves 25 on
    // both sides.
    constexpr float HisHead = 380, Edges = 50;
    SceneObject& window = *Owner().FindBelow("window");
    const float above = Screen::Get().IsWide() ? 0 : HisHead;
    window.Get<SizeFitter>()->most.y = Screen::Get().Size().y - above - Edges;
    window.MakeRect().anchoredPosition.y = -above / 2;
}

void WelcomeBackScreen::OnShow(CenterController& center) {
    // The zoom goes to its start without any duration, and before ShowPlace, which takes its
    // picture with this camera.
    if (auto* camera = ServicesRegistry::Get<ICameraController>()) {
        camera->Zoom().SetZoomDurationBased(center.CameraInitialSettings().startZoom, 0);
    }
    ShowPlace(center);
    CenterOfflineController& offline = OfflineOf(center);
    // Has to come before the subscription below, because StartWith runs Refresh at once and that
    // reads the news for the button's words.
    news = TakeUntoldNews();
    Message::Publish(WelcomeBackMessage{news});
    newsLayout->ShowAll(news);
    // What he buys here can make more of the absence count.
    Message::Receive<AnyInAppPurchaseCompleted>().AsUnit().StartWith({}).Subscribe(
        showing, [this, &offline] { Refresh(offline); });
    advPanel->Show();

    populationValue->SetText(std::to_string(center.Survivors() ? center.Survivors()->Count() : 0));
    // Hides the label's parent at 0, so that whatever stands beside the number goes too.
    const auto tell = [](Label& label, int count) {
        label.SetText(std::to_string(count));
        label.Owner().Parent()->SetActive(count > 0);
    };
    tell(*fakeEscapedAgents, offline.FakeEscapedAgents());
    tell(*fakeDiedAgents, center.IsRegular() ? offline.FakeDiedAgents() : 0);

    if (const auto* heroes = ServicesRegistry::Get<ICardCollection>(); heroes && !heroes->All().empty()) {
        const int drawn = Random::Engine().Int(0, static_cast<int>(heroes->All().size()));
        portraitLoader.LoadImmediate(heroes->All()[static_cast<size_t>(drawn)]->Config().picture);
    }
}

// Borrows the city's camera for a single picture and gives it back as it was. Without a camera the
// billboard hides.
void WelcomeBackScreen::ShowPlace(const CenterController& center) {
    auto* city = ServicesRegistry::Get<ICameraController>();
    billboard->Owner().SetActive(city != nullptr);
    if (!city) return;
    constexpr float Nearer = 0.15f;  // than one begins there: it is a low picture
    PrepareCamera(center);
    billboard->target = "Billboard";
    Camera& eye = city->Camera();
    // The usual size is kept for the end: a size of 20 becomes 3 for the picture, then 20 again.
    // It is read after PrepareCamera so that it includes what that sets.
    const float usual = std::exchange(eye.orthographicSize, eye.orthographicSize * Nearer);
    eye.target = billboard->target;
    eye.targetSize = {1000, 250};
    eye.TakePicture(eye.target);
    // Without this the camera would go on drawing into the billboard's picture.
    eye.target.clear();
    eye.orthographicSize = usual;
}

// Recalculate comes first, as all below reads its results. Losses stay in the list, but amounts
// without a whole piece are left out.
void WelcomeBackScreen::Refresh(CenterOfflineController& offline) {
    offline.Recalculate();
    std::vector<OfflineIncome> income;
    for (const auto& [currency, amount] : offline.OfflineIncome()) {
        if (WholePieces(amount) != BigNumber::Zero) income.push_back({currency, amount});  // the tank was full
    }
    resources->ShowAll(income);
    worked->SetActive(!income.empty());
    noResourcesLabel->SetActive(income.empty());
    ShowTimes(offline);
    // The button speaks of taking only if there is something to take. If the city just used up
    // oil, the list isn't empty, yet the button only offers to enter.
    const bool isThereAny =
        std::ranges::any_of(income, [](const OfflineIncome& one) { return one.amount > BigNumber::Zero; }) ||
        std::ranges::any_of(news, [](const AbsenceNews& one) { return !one.brings.empty(); });
    continueButton->SetText(LocalizableText{isThereAny ? "{back.take}" : "{back.enter}"}.Localize());
    const std::vector<WorthDoing> worth = WhatIsWorthDoing(*Context().Get<CenterController>());
    worthDoing->ShowAll(worth);
    worthText->Owner().SetActive(!worth.empty());
}

void WelcomeBackScreen::ShowTimes(const CenterOfflineController& offline) {
    offlineProgress->SetSubscribed(AgentsController::IsPremium() || ICenter::Current()->EventId());
    // With a limit of two hours, 1.5 hours give 0.75 and the bar gets 0.35 as its start; three
    // hours are cut to 1. The limit must not be 0.
    const float counted = std::min(offline.OfflineTime() / offline.OfflineLimit(), 1.0f);
    offlineProgress->SetValue(counted, true, std::max(counted - 0.4f, 0.0f));
    // Cuts off parts of an hour, so a limit of 2.5 hours reads as 2.
    const std::string limit =
        std::to_string(static_cast<int>(offline.OfflineLimitHours())) + UnitWords::Current().hoursShort;
    offlineLimit->SetText(offlineLimitText.Localize({Tokens::OfflineLimit(limit)}));
    offlineTime->SetText(TwoSectionsTime(TimeSpan::FromSeconds(offline.OfflineTime()), false));

    auto colored = [](const std::string& time) { return UIHelper::Colorize(time, "#8BD65C"); };
    // Several absences that he wasn't paid for yet count longer than the limit together.
    const bool isCapped = offline.AwayTime() > offline.OfflineLimit();
    // Asked before isCapped, since both can be true. With a limit of two hours, an absence of five
    // that counts as two is capped, while a counted time of three means several, however long the
    // last absence was.
    const bool areSeveral = offline.OfflineTime() > offline.OfflineLimit();
    offlineTimeDescription->SetText(
        (areSeveral ? offlineTimeSeveralText
         : isCapped ? offlineTimeCappedText
                    : offlineTimeNotCappedText)
            .Localize({
                Tokens::AwayTime(colored(TwoSectionsTime(TimeSpan::FromSeconds(offline.AwayTime()), false))),
                Tokens::OfflineTime(colored(TwoSectionsTime(TimeSpan::FromSeconds(offline.OfflineTime()), false))),
                Tokens::OfflineLimit(colored(limit)),
            }));
}

// The guard makes a second tap do nothing once the screen is hidden, so the income is collected
// once. The optional callback runs last, after the city has opened and the news is taken.
void WelcomeBackScreen::Continue(Callback<void()> then) {
    if (!IsShowing()) return;
    auto* center = Context().Get<CenterController>();
    CenterOfflineController& offline = OfflineOf(*center);
    // Gathered before Collect, from the income as it stood on the screen. Losses don't fly.
    RewardClaimedSkins flying;
    for (const auto& [currency, amount] : offline.OfflineIncome()) {
        if (amount > BigNumber::Zero) flying.push_back(ClaimedSkinOf({currency, amount}));
    }
    // Reports the whole time away, not the time that counted, which can differ from it.
    Message::Publish(BackOnlineAnalyticMessage(offline.AwayTime(), offline.OfflineLimit()));
    offline.Collect();
    Hide();
    RunningGame::Get().Run({
        center->Open(),
        [flying, then, news = std::exchange(news, {})] {
            Message::Publish(RewardsClaimedMessage(nullptr, flying));
            for (const AbsenceNews& one : news) one.take();
            if (then) then();
        },
    });
}

void WelcomeBackScreen::Describe(Fields& fields) {
    FIELDS(heroPortrait, billboard, offlineTime, offlineProgress, offlineLimit, offlineTimeDescription, resources,
           worked, noResourcesLabel, newsLayout, populationValue, fakeEscapedAgents, fakeDiedAgents, advPanel,
           worthText, worthDoing, continueButton, offlineLimitText, offlineTimeNotCappedText, offlineTimeCappedText,
           offlineTimeSeveralText);
}

void BackOnlineAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("offline", Offline);
    parameters.Add("max_offline", MaxOffline);
}

}  // namespace dawn
