/*
 * Lets the player use up items by number, and shows beforehand what that number would bring. The
 * popup for boxes and time skips keeps the result for the chosen count in a cache and consumes
 * just that. The joker popup also needs a hero: a tap on a JokerHeroPanel sends JokerHeroChosen up
 * the hierarchy, SelectCard takes it, and Refresh brings text and button in line with hero and
 * count. Both publish what was given as RewardsClaimedMessage and then hide.
 */
#include "game/screens/inventory/ConsumablePopups.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CardInfo.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/modules/Center.h"

namespace dawn {

// ---- boxes and time skips ----

void ConsumableItemPopup::OnShow(IConsumableItem& item) {
    const auto info = item.RewardInfo();
    itemIcon.LoadImmediate(info->Icon());
    titleText->SetText(info->Name());
    itemDescription->SetText(info->Description());
    count->Show(CountChoice{item.IntAmount(), [this, &item](int chosen) {
                                // The cache is filled before the contents are drawn from it, and
                                // the claim button later consumes the same cache, so the player
                                // gets what he has been shown.
                                cache = item.GetCache(chosen);
                                ShowContents(item, chosen);
                            }});
    claim->Clicks().Subscribe(showing, [this, &item] {
        const auto given = item.Consume(cache);
        // With nothing given there is no message, but the popup closes all the same.
        if (given && !given->empty()) Message::Publish(RewardsClaimedMessage(nullptr, *given));
        Hide();
    });
}

void ConsumableItemPopup::ShowContents(const IConsumableItem& item, int chosen) {
    RewardInfos infos;
    for (const SingleCurrencyInstance& currency : cache.currencies) {
        // An amount below zero is shown as zero.
        infos.push_back(
            std::make_shared<CurrencyRewardInfo>(currency.type, std::max(currency.amount, BigNumber::Zero).ToString()));
    }
    contents->ShowAll(infos);
    const Gain gain = item.Brings(chosen);
    std::string about = gain.Why();
    // True if one of the currencies would go into another store than the one Data names for its
    // type. The note about it then comes first, and the reason from the gain, if there is one, on
    // the line below.
    const bool goesHome = std::ranges::any_of(
        cache.currencies, [](const SingleCurrencyInstance& one) { return one.Store() != Data(one.type); });
    if (const auto* home = goesHome ? dynamic_cast<const ICityStores*>(&ICenter::Current()->Farthest()) : nullptr)
        about = LocalizableText{"{inventory.forHome}"}.Localize({Tokens::Center(home->Name())}) +
                (about.empty() ? "" : "\n" + about);
    gainText->SetText(about);
    gainText->Owner().SetActive(!about.empty());
    claim->SetInteractable(!gain.IsNothing());
}

void ConsumableItemPopup::Describe(Fields& fields) {
    FIELDS(titleText, itemIcon, itemDescription, contents, gainText, count, claim);
}

// ---- jokers ----

void JokerHeroPanel::OnShow(CharacterCard& card) {
    portrait.LoadImmediate(card.Config().portrait);
    nameText->SetText(card.Config().name.Localize());
    level->SetText(LocalizableText{"{modules.level}"}.Localize({Tokens::Level(card.CurrentLevel())}));
    factionIcon.LoadImmediate(card.Config().faction ? card.Config().faction->icon : SpriteSource());
    roleIcon.LoadImmediate(card.Config().Role() ? card.Config().Role()->icon : SpriteSource());
    skinSwitcher->ActivateSkin(static_cast<int>(card.Rarity()));
    selectedMark->SetActive(false);
    // A press ends with the showing, so a panel that goes away under the finger doesn't open the
    // card info later.
    pressed.EndWith(showing);
}
// Starts the wait for a long press. It runs on unscaled time, so a changed speed of the game
// doesn't alter how long the finger must stay.
void JokerHeroPanel::OnPointerDown(PointerEvent&) {
    pressed.Renew();
    isHeld = false;
    Frame::Get().After(
        pressed, holdInterval,
        [this] {
            isHeld = true;
            UiManager::Get().ShowUiElement(Screens::CardInfo,
                                           CardInfoScreenContext::PreviewOpen(*Context().Get<CharacterCard>()),
                                           {.force = true});
        },
        TimeKind::Unscaled);
}
void JokerHeroPanel::OnPointerUp(PointerEvent&) {
    // Stops the wait if the finger leaves early. isHeld is not cleared here but at the next press,
    // because a click that follows this release must still see that it was a long one.
    pressed.Renew();
    if (isHeld) UiManager::Get().HideUiElement(Screens::CardInfo);
}
void JokerHeroPanel::OnPointerClick(PointerEvent&) {
    const auto* card = Context().Get<CharacterCard>();
    if (card && !isHeld) SendHierarchy(*this, JokerHeroChosen{card->ID()});
}
void JokerHeroPanel::Describe(Fields& fields) {
    FIELDS(portrait, nameText, level, factionIcon, roleIcon, skinSwitcher, selectedMark, holdInterval);
}

static JokerConsumableItem* Jokers(Currency type) {
    return As<JokerConsumableItem>(InventoryService::Get()->GetItem(type));
}

void JokerConsumableItemPopup::OnShow(const JokerExchange& exchange) {
    JokerConsumableItem* item = Jokers(exchange.jokerType);
    if (!item) return Hide();
    std::vector<CharacterCard*> heroes;
    for (const auto& card : ICardCollection::OfAccount()->All()) {
        // The item answers for the card set last, so each hero has to be set before Brings is
        // asked. Offered are unlocked heroes of the joker's rarity to whom one joker would bring
        // something. The loop leaves the item at the last card; Refresh sets the selected one
        // again.
        item->SetCard(card->ID());
        if (card->IsUnlocked() && card->Rarity() == item->Rarity() && !item->Brings(1).IsNothing())
            heroes.push_back(card.get());
    }
    isAnybody = exchange.card != CardID::None || !heroes.empty();
    if (exchange.card == CardID::None) options->ShowAll(heroes);
    else options->Hide(TransitionMode::Force);
    switcher->ActivateSkin(static_cast<int>(item->Rarity()));
    picture.LoadImmediate(item->RewardInfo()->Icon());
    count->Show(CountChoice{item->IntAmount(), [this](int) { Refresh(); }});
    exchangeButton->Clicks().Subscribe(showing, [this, item] {
        // Taken from the count at the moment of the click, for the hero whom Refresh has set on
        // the item.
        const auto given = item->Consume(item->GetCache(count->Count()));
        if (given) Message::Publish(RewardsClaimedMessage(nullptr, *given));
        Hide();
    });
    // Comes last: it uses isAnybody for the question, marks panels in options and, through
    // Refresh, reads the count.
    SelectCard(exchange.card);
}

void JokerConsumableItemPopup::SelectCard(CardID id) {
    selected = id;
    for (JokerHeroPanel* panel : options->Panels())
        panel->selectedMark->SetActive(panel->Context().Get<CharacterCard>()->ID() == id);
    CharacterCard* hero = ICardCollection::OfAccount()->GetCard(id);
    const LocalizableText question{isAnybody ? "{joker.choose}" : "{joker.nobody}"};
    heroName->SetText(hero ? hero->Config().name.Localize() : question.Localize());
    if (hero) {
        picture.LoadImmediate(hero->Config().portrait);
        shards->Show(hero);
    } else {
        shards->Hide(TransitionMode::Force);
    }
    Refresh();
}

// Runs after each change of hero or count, and sets the card on the item first, as the gain
// depends on it.
void JokerConsumableItemPopup::Refresh() {
    JokerConsumableItem* item = Jokers(Context().Get<JokerExchange>().jokerType);
    item->SetCard(selected);
    const Gain gain = item->Brings(count->Count());
    const std::string shards = LocalizableText{"{joker.shards}"}.Localize({Tokens::Amount(count->Count())});
    // Without a hero there is no text. With one, a reason from the gain takes the place of the
    // number of shards, which equals the number of jokers.
    shardsText->SetText(selected == CardID::None ? "" : gain.Why().empty() ? shards : gain.Why());
    exchangeButton->SetInteractable(selected != CardID::None && count->Count() > 0 && !gain.IsNothing());
}

void JokerConsumableItemPopup::Describe(Fields& fields) {
    FIELDS(picture, switcher, heroName, shards, options, count, shardsText, exchangeButton);
}

void RegisterConsumablePopups(Types& types) {
    // These two share all their code and differ only in type, which lets each be shown as an
    // element of its own.
    types.Add<CurrencyConsumableItemPopup>();
    types.Add<TimeSkipConsumableItemPopup>();
    AddScreen<JokerConsumableItemPopup>(types, Screens::JokerExchangePopup);
}

}  // namespace dawn
