/*
 * Shows one hero with his strength and the ways to improve him, and a popup that compares his
 * present star with the next. OnShow fills what is fixed for the hero, then subscribes Refresh to
 * his level, stars, shards and costs. The buttons only change the card; the streams carry the
 * change back into the texts, so the handlers don't redraw anything themselves. Browsing shows the
 * same screen again with a neighbour as its context.
 */
#include "game/screens/heroes/CardInfoScreen.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/input/QuickTaps.h"
#include "engine/motion/SceneTweens.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/core/ArrayExtensions.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Bubble.h"
#include "framework/ui/popups/Notifications.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/JokerCards.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleManagers.h"
#include "game/offers/Offers.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/ui/Pointer.h"

namespace dawn {

static void GoToStore() {
    CloseWindows();
    UiManager::Get().ShowUiElement(Screens::Store, {}, {.force = true});
}

static void Play(const char* sound) { AudioClipPlayback{Assets::Get().Find<AudioClipConfig>(sound)}.Play(); }

// ---- parts ----

void StatInfoRow::OnShow(const StatInfo& stat) {
    nameText->SetText(stat.name);
    currentValue->SetText(stat.currentValue);
    nextValue->SetText(stat.nextValue);
}

void StatInfoRow::Describe(Fields& fields) { FIELDS(nameText, currentValue, nextValue); }

// ---- the hero ----

bool CardInfoScreen::CanShow(const Value& context) const {
    // Checks the type first, as the context can hold any value, then that there is a card. OnShow
    // relies on this and uses the card without a check.
    return context.Is<CardInfoScreenContext>() && context.Get<CardInfoScreenContext>().card;
}

void CardInfoScreen::OnShow(const CardInfoScreenContext& context) {
    // Registered only while the screen is shown. Quests reach ShowHelper through this.
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    CharacterCard& card = *context.card;
    // The order is taken on opening and kept while browsing. Otherwise a level-up could sort the
    // heroes anew and the arrows would skip some or come back to others.
    if (!IsShowing()) {
        const auto all = ServicesRegistry::Get<ICardCollection>()->GetSortedAllCards();
        inOrder.assign(all.begin(), all.end());
    }
    ShowHero(card);
    Merge(card.Level().Stream().AsUnit(), card.StarLevel().Stream().AsUnit(), card.Shards().Stream().AsUnit(),
          card.LevelCost().CurrencyChangedSub())
        .Subscribe(showing, [this, &card] { Refresh(card); });
    previousButton->Clicks().Subscribe(showing, [this] { Browse(-1); });
    nextButton->Clicks().Subscribe(showing, [this] { Browse(1); });
    for (const auto& arrow : {previousButton, nextButton}) arrow->Owner().GetOrAdd<QuickTaps>();
    starLevelButton->Clicks().Subscribe(showing, [&card] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<CardUpgradeInfoPopup>(), &card, {.force = true});
    });
    // Joining uses the same call as a further star. The panel for the new hero is asked for before
    // the card changes.
    unlockButton->Clicks().Subscribe(showing, [&card] {
        UiManager::Get().ShowUiElement(Screens::NewHeroStatePanel, &card, {.force = true});
        card.StarLevelUp();
    });
    storeButton->Clicks().Subscribe(showing, GoToStore);
    // The first value is the number of stars he already has, so without the skip the effect would
    // play on every opening.
    card.StarLevel().Stream().Skip(1).Subscribe(showing, [this] { levelUpEffects->Get<ParticleSystem>()->Play(); });
    // Only the star stream is skipped, so the check runs once on opening, through the level, and
    // again after each new level or star.
    if (context.mode == CardInfoScreenMode::Default) {
        Merge(card.Level().Stream(), card.StarLevel().Stream().Skip(1)).Subscribe(showing, [this, &card] {
            TellWhatIsMissing(card);
        });
    }
}

void CardInfoScreen::ShowHero(CharacterCard& card) {
    const CharacterCardConfig& hero = card.Config();
    titleText->SetText(hero.name.Localize());
    rarity->ActivateSkin(static_cast<int>(card.Rarity()));
    place->Show(card);
    icon.LoadImmediate(hero.picture);
    faction.Show(card);
    aboutText->SetText(hero.about.Localize());
    starsProgress->Show(&card);
    // The neighbours depend on the context, which is already that of the hero being shown.
    if (const CharacterCard* previous = Neighbour(-1)) previousIcon.LoadImmediate(previous->Config().portrait);
    if (const CharacterCard* next = Neighbour(1)) nextIcon.LoadImmediate(next->Config().portrait);
}

void CardInfoScreen::Refresh(CharacterCard& card) {
    const bool isThere = card.IsUnlocked();
    // A locked hero is shown at his best: the stars are set to the maximum, and the level used for
    // his stats to the highest one which those stars allow. An unlocked hero at level 12, with a
    // limit of 20 for his stars, reads 12/20 with the bar at 0.6 and has the stats of level 12.
    // The text and the bar use the current level in both cases.
    const int stars = isThere ? card.StarLevel().Get() : CharacterCard::MaxStarLevel, highest = card.MaxLevel(stars);
    levelText->SetText(
        LocalizableText{"{modules.level}"}.Localize({Tokens::Level(Format("{0}/{1}", card.CurrentLevel(), highest))}));
    levelBar->SetValue(static_cast<float>(card.CurrentLevel()) / static_cast<float>(highest));
    powerText->SetText(card.Power().ToStatFormat());
    const CharacterCardConfig& hero = card.Config();
    const int level = isThere ? card.Level().Get() : highest;
    bestState->SetActive(!isThere);
    attackText->SetText(hero.Attack(stars, level).ToStatFormat());
    defenceText->SetText(hero.Defence(stars, level).ToStatFormat());
    healthText->SetText(hero.Health(stars, level).ToStatFormat());
    professionText->SetText(Profession(card));
    skills->Show(&card);
    if (card.IsMaxLevel()) shardsPanel->Hide(TransitionMode::Force);
    else shardsPanel->Show(&card);
    RefreshButtons(card);
}

void CardInfoScreen::RefreshButtons(CharacterCard& card) {
    // In the other modes the hero is only looked at, so each button that changes him or leads to
    // the store stays hidden.
    const bool isOwn = Context().Get<CardInfoScreenContext>().mode == CardInfoScreenMode::Default,
               isUnlocked = card.IsUnlocked();
    unlockButton->Owner().SetActive(isOwn && !isUnlocked);
    unlockButton->SetInteractable(card.NeedUnlockOrUpgrade());
    const auto* offers = InAppsController::Current();
    // Offered only for a hero who is still missing and is part of an active offer. There may be no
    // controller for offers at all.
    storeButton->Owner().SetActive(isOwn && !isUnlocked && offers && offers->GetActiveOfferWithCard(card.ID()));
    starLevelButton->Owner().SetActive(isOwn && isUnlocked && !card.IsMaxLevel());
    starLevelIndicator->SetActive(isOwn && isUnlocked && IsReadyForStar(card));

    // Compares with the limit at the most stars, not at his present ones. A hero at level 20 of
    // 20, who could reach 100 with more stars, can still grow and therefore goes on to the choice
    // below.
    const bool canGrow = isOwn && isUnlocked && card.CurrentLevel() != card.MaxLevel(CharacterCard::MaxStarLevel);
    if (!canGrow) {
        costs->Hide(TransitionMode::Force);
        return levelButton->Hide(TransitionMode::Force);
    }
    // Only one of the two is the way on.
    const bool needsStar = !card.CanLevelUp();
    Widgets::SetLook(starLevelButton->Owner(), needsStar ? "ButtonGreen" : "Button");
    Widgets::SetLook(levelButton->button->Owner(), needsStar ? "Button" : "ButtonGreen");
    levelButton->button->label->SetText(
        LocalizableText{needsStar ? "{heroes.needsStars}" : "{heroes.levelUp}"}.Localize());
    if (needsStar) {
        costs->Hide(TransitionMode::Force);
        // An empty price keeps the button open to a tap even though no level can be bought. The
        // tap goes to LevelUp, which then explains that a star is needed.
        PriceInfo free(CurrencyInstance(), [this, &card] { LevelUp(card); }, PaidByController);
        // Without the action it would look as the last price has left it.
        return levelButton->Show(free.WithNotEnoughAction([] {}));
    }
    const CurrencyInstance cost = card.LevelCost();
    std::vector<PriceAmount> amounts;
    for (const auto& one : cost.Currencies()) amounts.push_back({one});
    costs->ShowAll(amounts);
    // PaidByController leaves the payment to the card: TryLevelUp is what spends the currencies,
    // so the button must not take them as well.
    levelButton->Show(
        PriceInfo(cost, [this, &card] { LevelUp(card); }, PaidByController).WithHelp(PriceInfo::Part::FirstMissing));
}

// Tells what is missing without a tap, so that offers can answer.
void CardInfoScreen::TellWhatIsMissing(const CharacterCard& card) const {
    // Nothing is missing for a hero who isn't there yet or who has reached his last level.
    if (!card.IsUnlocked() || card.CurrentLevel() == card.MaxLevel(CharacterCard::MaxStarLevel)) return;
    // At the limit of his present stars the next step is a star, so its lack is reported even if
    // the currencies for a level are there.
    if (!card.CanLevelUp() && !IsReadyForStar(card)) Message::Publish(NotEnoughStarLevelResourceMessage{});
    const CurrencyInstance cost = card.LevelCost();
    for (const auto& one : cost.Currencies()) {
        // Each currency that falls short sends its own message, so one call can publish several.
        if (one->CanSpend()) continue;
        if (one->type == Currency::CardStarLevelResource) Message::Publish(NotEnoughStarLevelResourceMessage{});
        else Message::Publish(NotEnoughNitroMessage{});
    }
}

void CardInfoScreen::LevelUp(CharacterCard& card) {
    // Reached through the empty price in RefreshButtons. It points at the star button instead of
    // failing silently.
    if (!card.CanLevelUp()) {
        ShowWarning(LocalizableText{"{heroes.needsStars}"}.Localize());
        return PointAtControl(starLevelButton.Get());
    }
    // Sound and effects come only after the level was really gained. The numbers follow by
    // themselves, as the level stream calls Refresh.
    if (!card.TryLevelUp()) return;
    Play("LevelUpSound");
    levelUpEffects->Get<ParticleSystem>()->Play();
    SceneObject& picture = As<Behaviour>(icon.image.Get())->Owner();
    // Starts from a fixed size, so that quick taps don't make the picture grow further with each
    // level.
    picture.SetLocalScale({1.15f, 1.15f, 1});
    ScaleTo(&picture, 1, 0.35f).SetEase(Ease::OutBack).Play(showing);
}

// Goes around at both ends: after the last hero comes the first, and before the first the last.
// The callers check for null.
CharacterCard* CardInfoScreen::Neighbour(int step) const {
    const Handle<CharacterCard>& card = Context().Get<CardInfoScreenContext>().card;
    return (step > 0 ? NextOrFirst(inOrder, card) : PreviousOrLast(inOrder, card)).Get();
}

void CardInfoScreen::Browse(int step) {
    // Passes the mode on, so a hero opened without buttons has neighbours without buttons too. The
    // screen is already showing at this point, which is why OnShow keeps its order.
    if (CharacterCard* next = Neighbour(step))
        Show(CardInfoScreenContext{next, Context().Get<CardInfoScreenContext>().mode});
}

void CardInfoScreen::ShowHelper(QuestContext context) {
    // Other quest contexts are ignored, as this screen has a control to point at for this one
    // only.
    if (context == QuestContext::UpgradeCard) PointAtControl(levelButton.Get());
}

void CardInfoScreen::Describe(Fields& fields) {
    FIELDS(titleText, rarity, closeButton, place, icon, previousButton, nextButton, previousIcon, nextIcon,
           levelUpEffects, aboutText, starsProgress, levelText, levelBar, powerText, attackText, defenceText,
           healthText, bestState);
    // The faction isn't a single field; it adds its own ones to this screen.
    faction.AddTo(fields);
    FIELDS(shardsPanel, professionText, skills, costs, starLevelButton, starLevelIndicator, levelButton, unlockButton,
           storeButton);
}

// ---- one star more ----

void CardUpgradeInfoPopup::OnShow(CharacterCard& card) {
    currentStarsProgress->Show(&card);
    // Has to be set before Show, so that the second row of stars is drawn with one more than he
    // has.
    nextStarsProgress->incremectFakeLevel = true;
    nextStarsProgress->Show(&card);
    shardsPanel->Show(&card);
    Merge(card.StarLevel().Stream().AsUnit(), card.Shards().Stream().AsUnit(),
          card.AdditionalResourcesToLevel().CurrencyChangedSub())
        .Subscribe(showing, [this, &card] { Refresh(card); });
    upgradeButton->Clicks().Subscribe(showing, [this, &card] {
        // Tested again at the tap, because the button's visibility follows a different check,
        // NeedUnlockOrUpgrade.
        if (!card.CanStarLevelUp()) return;
        Hide();
        card.StarLevelUp();
        Play("StarSound");
    });
    // Jokers go by rarity, so the button to exchange them appears only if the player has some of
    // this hero's rarity.
    const Currency joker = ToJoker(card.Rarity());
    Data(joker)->Amount().Subscribe(showing,
                                    [this](BigNumber jokers) { convertJokerButton->Owner().SetActive(jokers > 0); });
    convertJokerButton->Clicks().Subscribe(showing, [joker, &card] {
        UiManager::Get().ShowUiElement(Screens::JokerExchangePopup, JokerExchange{joker, card.ID()}, {.force = true});
    });
    storeButton->Clicks().Subscribe(showing, GoToStore);
}

void CardUpgradeInfoPopup::Refresh(CharacterCard& card) {
    const int star = card.StarLevel(), level = card.Level();
    const CharacterCardConfig& hero = card.Config();
    // Works out one value twice, for the present star and the next, so both columns come from the
    // same formula. At star 2 the row for the level limit holds MaxLevel(2) and MaxLevel(3).
    auto row = [&](const char* name, auto value) {
        return StatInfo{LocalizableText{name}.Localize(), value(star), value(star + 1)};
    };
    // The level is the same in both columns, so the difference in attack, defence and health comes
    // from the star alone.
    stats->ShowAll(std::vector<StatInfo>{
        row("{heroes.levelCap}", [&](int stars) { return std::to_string(card.MaxLevel(stars)); }),
        row("{heroes.attack}", [&](int stars) { return hero.Attack(stars, level).ToStatFormat(); }),
        row("{heroes.defence}", [&](int stars) { return hero.Defence(stars, level).ToStatFormat(); }),
        row("{heroes.health}", [&](int stars) { return hero.Health(stars, level).ToStatFormat(); }),
    });

    // Either button is shown, never both: the upgrade when the shards are there, otherwise the
    // offer to pay for those that are missing.
    const bool hasShards = card.NeedUnlockOrUpgrade();
    upgradeButton->Owner().SetActive(hasShards);
    if (hasShards) return buyButton->Hide(TransitionMode::Force);
    const auto buy = [this, &card] {
        Hide();
        // The purchase can fail, and the sound is played only if it didn't. The popup is hidden in
        // either case.
        if (card.TryBuyStarLevel()) Play("StarSound");
    };
    buyButton->Show(PriceInfo(card.MissingShardsCost(), buy, PaidByController));
}

void CardUpgradeInfoPopup::Describe(Fields& fields) {
    FIELDS(currentStarsProgress, nextStarsProgress, stats, shardsPanel, convertJokerButton, storeButton, upgradeButton,
           buyButton);
}

}  // namespace dawn
