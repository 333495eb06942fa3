/*
 * Presents offers as a single panel, a popup, a paged popup, a placement on other screens and a
 * button that turns through them. InAppOfferPanel draws one offer and is what both popups are
 * filled with. OfferCarouselInvoker registers itself while it is shown, so that a closing popup
 * can send the offer's picture flying to it. Most texts and pictures are set once in OnShow, while
 * times, limits and counts come through subscriptions that are tied to showing.
 */
#include "game/screens/store/OfferPanels.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/modes/EventsMode.h"
#include "game/offers/OfferScreenIds.h"
#include "game/screens/store/StoreScreen.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

void OfferHeroPanel::OnShow(CharacterCard& hero) {
    portrait.LoadImmediate(hero.Config().portrait);
    nameText->SetText(hero.Config().name.Localize());
}
void OfferHeroPanel::Describe(Fields& fields) { FIELDS(portrait, nameText); }

// ---- one offer ----

void ShowInFullRows(RewardLayout& layout, const RewardInfos& rewards) {
    // Four rewards make two rows of two, where three columns would leave one alone. Otherwise
    // there are as many columns as rewards, up to three: five stand as 3 and 2.
    layout.ShowAll(rewards);
    const int count = static_cast<int>(rewards.size());
    if (auto* grid = layout.Owner().Get<LayoutGroup>()) grid->columns = count == 4 ? 2 : std::clamp(count, 1, 3);
}

// Keeps the order of the rewards and passes over those that aren't cards or whose card isn't in
// the account's collection. A hero that comes in two rewards is listed twice.
static std::vector<CharacterCard*> HeroesIn(const RewardInfos& rewards) {
    std::vector<CharacterCard*> heroes;
    for (const auto& reward : rewards) {
        const auto* card = dynamic_cast<const CardRewardInfo*>(reward.get());
        CharacterCard* hero = card ? ICardCollection::OfAccount()->GetCard(card->id) : nullptr;
        if (hero) heroes.push_back(hero);
    }
    return heroes;
}

// Fills everything anew, as the panel may have shown another offer before; that is why parts that
// aren't needed are switched off rather than left alone. The subscriptions hold the offer by
// reference, so it has to live as long as this showing.
void InAppOfferPanel::OnShow(IOfferInstance& offer) {
    OfferConfig& config = offer.Config();
    const bool isInStore = Owner().GetAbove<StoreScreen>() != nullptr;
    title->SetText(config.title.Localize());
    // If there is a reason here, it takes the place of the offer's own description, and the label
    // is shown even when the config has none.
    const std::string less = config.Brings().Why();
    description->SetText(less.empty() ? config.description.Localize() : less);
    description->Owner().SetActive(!less.empty() || !config.description.IsEmpty());
    labelText->SetText(config.label.Localize());
    label->SetActive(!config.label.IsEmpty());
    profitText->SetText(LocalizableText{"{offer.profit}"}.Localize({Tokens::Amount(config.fakeProfit)}));
    profit->SetActive(config.fakeProfit > 0 && !isInStore);

    const RewardInfos infos = config.GetRewardInfos();
    ShowInFullRows(*rewards, infos);
    fillIcon.LoadImmediate(config.picture);
    if (auto* image = As<Behaviour>(fillIcon.image.Get()))
        image->Owner().SetActive(showFillIcon && infos.size() < 4 && !config.picture.IsEmpty());
    const auto portraits = HeroesIn(infos);
    // One to four heroes take the picture's place. With none, or with five and more, the picture
    // is shown instead.
    const bool isHeroOffer = !portraits.empty() && portraits.size() <= 4;
    if (isHeroOffer) heroes->ShowAll(portraits);
    else heroes->Hide(TransitionMode::Force);
    picture.LoadImmediate(config.picture);
    if (auto* image = As<Behaviour>(picture.image.Get()))
        image->Owner().SetActive(!isHeroOffer && !config.picture.IsEmpty());
    posterBackground.loadedColor = Color::White().WithAlpha(0.11f);
    posterBackground.LoadImmediate(config.poster.IsEmpty() ? defaultPoster : config.poster);
    // The looks of offers with heroes follow the others.
    constexpr int firstOfHeroes = static_cast<int>(OfferSkin::IndependenceDay) + 1;
    if (skinSwitcher)
        skinSwitcher->ActivateSkin(isHeroOffer ? firstOfHeroes + static_cast<int>(config.heroSkin)
                                               : static_cast<int>(config.skin));

    purchaseButton->offerContext = isInStore ? "store" : "outside_store";
    purchaseButton->Show(&config);
    // Ten times a second, so that the seconds don't visibly lag. The text is empty once no time is
    // left.
    NowAndEvery(0.1, TimeKind::Unscaled).Subscribe(showing, [this, &offer] {
        timer->SetText(offer.TimeLeft() > TimeSpan() ? UIHelper::FormatTime(offer.TimeLeft(), true) : "");
    });
    // StartWith fills the text at once; after that each purchase of a limited offer refreshes it.
    // Repeated limits come before the event wording, so an offer that repeats during an event
    // still uses the first key.
    Message::Receive<LimitedOfferPurchasedMessage>().AsUnit().StartWith({}).Subscribe(showing, [this, &offer] {
        const bool isRepeated = offer.Config().OfferLimitMode() == LimitMode::Repeated,
                   isInEvent = EventsMode::SkinOfPlace() > 0;
        const char* key = isRepeated ? "{offer.left}" : isInEvent ? "{offer.onceInEvent}" : "{offer.once}";
        limitText->SetText(LocalizableText{key}.Localize({Tokens::Amount(offer.LimitLeft())}));
    });
    offer.OnFinished().Subscribe(showing, [this] { Hide(); });
}

void InAppOfferPanel::Describe(Fields& fields) {
    FIELDS(title, description, label, labelText, profit, profitText, posterBackground, defaultPoster, picture, heroes,
           rewards, fillIcon, showFillIcon, limitText, timer, purchaseButton, skinSwitcher);
}

// Sends the offer's picture from the closing panel to where the offer can be found. The store is
// the target, unless the offer has a place in the carousel and its button is registered; then the
// picture goes to the button. Without an offer nothing flies.
static void FlyToItsPlace(const InAppsController::Offer& offer, SceneObject& from) {
    if (!offer) return;
    RewardsClaimedMessage flight(&from, {{.targetType = TargetType::Store, .sprite = offer->Config().picture}}, true);
    auto* carousel = ServicesRegistry::Get<OfferCarouselInvoker>();
    if (carousel && offer->Config().HasPlacement(PlacementMode::Carousel))
        flight.Add(ContextProperty::Destination, &carousel->Owner());
    Message::Publish(flight);
}

void InAppOfferPopup::OnShow(IOfferInstance& offer) {
    // Kept as a shared pointer, so that the offer is still there in OnHide, even if it has
    // finished and been dropped elsewhere.
    shown = Context().GetShared<IOfferInstance>();
    offer.OnFinished().Subscribe(showing, [this] { Hide(); });
}
// The exchange empties shown, so hiding again without a new showing sends nothing.
void InAppOfferPopup::OnHide() { FlyToItsPlace(std::exchange(shown, nullptr), offerPanel->Owner()); }

// ---- several ----

void OfferCarouselPopup::OnShow(IOfferInstance& chosen) {
    const auto* offers = InAppsController::Current();
    if (!offers) return Hide();
    // This fills the layout, so it has to stand before the search for the chosen page below. When
    // the last offer goes, the popup closes.
    offers->CarouselOffers().CountStream().Subscribe(showing, [this, offers](int count) {
        if (count > 0) offersLayout->ShowAll(offers->CarouselOffers().Items());
        else Hide();
    });
    const auto panels = offersLayout->Panels();
    // The panels are compared by the offer in their context. If the chosen one isn't among them,
    // the scroll stays where it is.
    const auto first = std::ranges::find(
        panels, &chosen, [](const InAppOfferPanel* panel) { return panel->Context().Get<IOfferInstance>(); });
    if (first != panels.end()) scroll->SetTab(static_cast<int>(first - panels.begin()));
}

void OfferCarouselPopup::OnHide() {
    const auto panels = offersLayout->Panels();
    // A negative index becomes a huge number here, so the one comparison below catches both ends.
    const auto seen = static_cast<size_t>(scroll->VisibleIndex().Get());
    if (seen < panels.size()) FlyToItsPlace(panels[seen]->Context().GetShared<IOfferInstance>(), panels[seen]->Owner());
}

void OfferAdditionalPlacement::OnShow() {
    const auto* offers = InAppsController::Current();
    const auto isKnown = [offers](const Handle<OfferConfig>& config) {
        return offers && offers->GetOffer(config->Name());
    };
    const auto known = std::ranges::find_if(configs, isKnown);
    // Without a controller isKnown is false for every config, so known is the end and offers isn't
    // touched.
    const auto offer = known == configs.end() ? nullptr : offers->GetOffer((*known)->Name());
    Owner().SetActive(offer && offer->IsActive());
    if (!offer || !offer->IsActive()) return;
    picture.LoadImmediate(offer->Config().picture);
    rewards->ShowAll(offer->Config().GetRewardInfos());
    openButton->Clicks().Subscribe(
        showing, [offer] { UiManager::Get().ShowUiElement(Screens::InAppOfferPopup, offer, {.force = true}); });
    offer->OnFinished().Subscribe(showing, [this] { Owner().SetActive(false); });
}
void OfferAdditionalPlacement::Describe(Fields& fields) { FIELDS(configs, picture, rewards, openButton); }

void OfferCarouselInvoker::OnShow() {
    const auto* offers = InAppsController::Current();
    if (!offers) return Owner().SetActive(false);
    ServicesRegistry::Register(showing, *this);
    button->Clicks().Subscribe(showing, [this] { UiManager::Get().ShowUiElement(Screens::OfferCarousel, current); });
    skinSwitcher->ActivateSkin(EventsMode::SkinOfPlace());
    // Turning lives inside showing: OnCountChanged can renew it alone, to stop the timer and the
    // scrolling, and it still ends when the button is hidden.
    turning.EndWith(showing);
    offers->CarouselOffers().CountStream().Subscribe(showing, [this] { OnCountChanged(); });
    // The timer is asked for through current, so it changes with each Turn.
    timerText->Follow(showing, [this] { return current ? current->Timer() : nullptr; });
}

void OfferCarouselInvoker::OnCountChanged() {
    // Ends the previous timer and any scroll under way, so that they don't run beside the new ones
    // or turn a list that has changed.
    turning.Renew();
    const auto& offers = InAppsController::Current()->CarouselOffers();
    Owner().SetActive(!offers.IsEmpty());
    if (offers.IsEmpty()) {
        current = nullptr;
        return;
    }
    // An offer that is still in the list stays on show at its new index. IndexOf gives a negative
    // number for one that is gone, and then the following index is taken, which Turn brings back
    // to 0 if it is past the end.
    const int found = current ? offers.IndexOf(current) : 0;
    Turn(found >= 0 ? found : currentIndex + 1);
    Every(InAppsController::Current()->CarouselOffersCooldown()).Subscribe(turning, [this] {
        if (InAppsController::Current()->CarouselOffers().Count() > 1) ScrollToNext();
    });
}

// One picture leaves to the left, and the next comes after it.
void OfferCarouselInvoker::ScrollToNext() {
    constexpr float way = 70, seconds = 0.2f;
    std::vector<std::pair<Handle<SceneObject>, Vector3>> moving;
    for (SceneObject* picture : {Owner().FindBelow("icon"), &compositeIcon->Owner()})
        moving.emplace_back(picture, picture->LocalPosition());
    // Moves both pictures by x from home and fades them with the distance: half visible at 35,
    // gone at 70.
    const auto place = [moving](float x) {
        for (const auto& [picture, home] : moving) {
            if (!picture) continue;
            picture->SetLocalPosition(home + Vector3{x, 0, 0});
            picture->GetOrAdd<CanvasGroup>().alpha = 1 - std::abs(x) / way;
        }
    };
    // Shared, because the tweens run on after this method has returned and all steps work on the
    // same value.
    const auto x = std::make_shared<float>(0.0f);
    const auto moveTo = [x, place](float end) {
        return To([x] { return *x; }, [x, place](float now) { place(*x = now); }, end, seconds);
    };
    Sequence scroll;
    scroll.Append(moveTo(-way));
    // At -70 nothing can be seen, so the offer is swapped here. Setting x to 70 lets the second
    // tween come in from the right.
    scroll.AppendCallback([this, x] {
        Turn(currentIndex + 1);
        *x = way;
    });
    scroll.Append(moveTo(0));
    // The pictures have to end exactly at home, since the next scroll takes their position then as
    // its home.
    scroll.SetTime(TimeKind::Unscaled).OnEnded([place] { place(0); }).Play(turning);
}

// Needs at least one offer, as it reads index 0 when it wraps. OnCountChanged returns early on an
// empty list, and the timer scrolls only with two or more.
void OfferCarouselInvoker::Turn(int index) {
    const auto& offers = InAppsController::Current()->CarouselOffers();
    currentIndex = index < offers.Count() ? index : 0;
    current = offers[currentIndex];
    const OfferConfig& config = current->Config();
    iconLabel->Show(config.labelType);
    icon.loadedColor = config.carouselIcon ? Color::Clear() : Color::White();  // it keeps the place
    icon.LoadImmediate(config.picture);
    if (config.carouselIcon) compositeIcon->Show(config.carouselIcon.Get());
    else compositeIcon->Hide(TransitionMode::Force);
}

void OfferCarouselInvoker::Describe(Fields& fields) {
    FIELDS(button, icon, compositeIcon, iconLabel, timerText, skinSwitcher);
}

void RegisterOfferPanels(Types& types) {
    AddScreen<InAppOfferPopup>(types, Screens::InAppOfferPopup);
    AddScreen<OfferCarouselPopup>(types, Screens::OfferCarousel);
    AddGameViewPanel<OfferCarouselInvoker>(types, GameViewPlace::Token, GameViewPriorities::Offer);
}

}  // namespace dawn
