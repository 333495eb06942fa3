/*
 * Fills the panels that show heroes, sorts those panels into the collection screen, and decides
 * when the heroes tab asks for attention. The screen takes three sorted lists from the current
 * ICardCollection and gives each to its own grid; a panel then follows the streams of its card for
 * as long as it is shown. Panels update themselves while a hero stays in his list, and the screen
 * rebuilds all lists on messages after which he may belong elsewhere.
 */
#include "game/screens/heroes/CardCollectionScreen.h"

#include "engine/base/Fields.h"
#include "engine/canvas/ScrollView.h"
#include "framework/core/MessageService.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "game/cards/BattleRowsUIConfig.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/modes/EventsMode.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleManagers.h"
#include "game/modules/ModuleMessages.h"
#include "game/screens/heroes/CardInfoScreen.h"
#include "game/screens/heroes/HeroSkills.h"
#include "game/screens/heroes/NewHeroStatePanel.h"
#include "game/screens/heroes/RaidSkillPanels.h"

namespace dawn {

// ---- one hero ----

static int CurrentCity() {
    // Gives 0 without the service. When no city is loaded, the last unlocked one stands in, so the
    // comparison in OnShow still has a city to work with.
    const auto* places = ServicesRegistry::Get<IHeroPlaces>();
    if (!places) return 0;
    const int loaded = places->CurrentCenterNumber();  // none during a battle
    return loaded > 0 ? loaded : places->LastUnlockedCenterNumber();
}

void BaseCardPanel::OnShow(CharacterCard& card) {
    agentPicture.LoadImmediate(card.Config().picture);
    nameText->SetText(card.Config().name.Localize());
    skinSwitcher->ActivateSkin(static_cast<int>(card.Rarity()));
    const IEventController* event = Game::IsIn<EventsMode>() ? EventsMode::Get()->CurrentEvent() : nullptr;
    // The Roguelite event counts as having no skin, so its index never reaches the skin switcher.
    const bool hasSkin = event && event->Index() != static_cast<int>(EventID::Roguelite);
    eventIcon->Owner().SetActive(hasSkin);
    if (hasSkin) eventSkinSwitcher->ActivateSkin(event->Index());
    const ModuleCommonSettings* module = ModuleOf(card);
    // An empty picture is loaded where there is no module or faction, instead of skipping the
    // call, since the same panel can be shown again for another hero.
    professionIcon.LoadImmediate(module ? module->icon : SpriteSource());
    factionIcon.LoadImmediate(card.Config().faction ? card.Config().faction->icon : SpriteSource());
    roleIcon.LoadImmediate(BattleRowsUIConfig::GetBattleRowIcon(card.Config().possibleRow));
    // The city is named for a locked hero who belongs to one, and for an unlocked hero only if it
    // lies ahead. With the player in city 3, an unlocked hero of city 4 gets the text and one of
    // city 2 doesn't, while a locked hero of city 2 does.
    const LockedMode place = card.GetLockedMode();
    const bool isElsewhere =
        place.mode == LockedMode::Center && (!card.IsUnlocked() || place.centerIndex > CurrentCity());
    cityText->SetText(isElsewhere ? LocalizableText{"{heroes.city}"}.Localize({Tokens::Amount(place.centerIndex)})
                                  : "");
    button->Clicks().Subscribe(showing, [&card] {
        UiManager::Get().ShowUiElement(Screens::CardInfo, CardInfoScreenContext::DefaultOpen(card), {.force = true});
    });
}

void BaseCardPanel::Describe(Fields& fields) {
    FIELDS(agentPicture, professionIcon, nameText, button, skinSwitcher, eventIcon, eventSkinSwitcher, factionIcon,
           roleIcon, cityText);
}

void UnlockedCardPanel::OnShow(CharacterCard& card) {
    BaseCardPanel::OnShow(card);
    starsProgress->Show(&card);
    // The signs depend on levels, stars, shards and both currencies, so a change in one of these
    // works all of them out again.
    Merge(card.Level().Stream().AsUnit(), card.StarLevel().Stream().AsUnit(), card.Shards().Stream().AsUnit(),
          card.ResourcesToLevel().CurrencyChangedSub(),
          Data(Currency::CardStarLevelResource)->Amount().Stream().AsUnit())
        .Subscribe(showing, [this, &card] {
            level->SetText(LocalizableText{"{modules.level}"}.Localize({Tokens::Level(card.Level().Get())}));
            // A star comes first: while one is ready, the sign for a level stays off, so the two
            // are never lit together.
            rankPromotionSign->SetActive(IsReadyForStar(card));
            levelUpSign->SetActive(!IsReadyForStar(card) && card.CanLevelUp() && card.ResourcesToLevel().CanSpend());
            statusPanel->SetActive(card.IsWorking());
        });
}

void UnlockedCardPanel::Describe(Fields& fields) {
    BaseCardPanel::Describe(fields);
    FIELDS(starsProgress, level, levelUpSign, rankPromotionSign, statusPanel);
}

void LockedCardPanel::OnShow(CharacterCard& card) {
    BaseCardPanel::OnShow(card);
    shardUnlockProgressBar->Show(&card);
    card.Shards().Subscribe(showing, [this, &card] { indicator->SetActive(card.NeedUnlockOrUpgrade()); });
}

void LockedCardPanel::Describe(Fields& fields) {
    BaseCardPanel::Describe(fields);
    FIELDS(shardUnlockProgressBar, indicator);
}

// ---- all of them ----

void CardCollectionScreen::OnShow() {
    const auto* heroes = ServicesRegistry::Get<ICardCollection>();
    // Takes the currency from the first hero, which relies on the collection having at least one
    // hero and on all of them levelling up with the same currency.
    levelCurrencyPanel->Show(heroes->All().front()->ResourcesToLevel().type);
    // The star currency is shown only for the account's own collection. Any other collection hides
    // the panel.
    if (heroes != ICardCollection::OfAccount()) starLevelCurrencyPanel->Hide(TransitionMode::Force);
    else starLevelCurrencyPanel->Show(Currency::CardStarLevelResource);
    ShowAll();
    Merge(Message::Receive<LevelUpMessage>().AsUnit(), Message::Receive<ModuleBuiltMessage>().AsUnit())
        .Subscribe(showing, [this] { ShowAll(); });
    // Scrolls to the top on opening only. ShowAll leaves the position alone, so a level-up doesn't
    // throw the player back to the start.
    if (auto* view = unlockedCollection->Owner().GetAbove<ScrollView>()) view->SetNormalizedPosition({0, 1});
}

void CardCollectionScreen::ShowAll() {
    const ICardCollection& heroes = *ServicesRegistry::Get<ICardCollection>();
    // These two lists are kept because their labels disappear when they are empty. The unlocked
    // heroes have no label to hide.
    const auto inProcess = heroes.GetSortedInProgressCards(), locked = heroes.GetSortedLockedCards();
    unlockedCollection->ShowAll(heroes.GetSortedUnlockedCards());
    inProcessCollection->ShowAll(inProcess);
    lockedCollection->ShowAll(locked);
    inProcessLabel->Owner().SetActive(!inProcess.empty());
    lockedLabel->Owner().SetActive(!locked.empty());
}

void CardCollectionScreen::Describe(Fields& fields) {
    FIELDS(levelCurrencyPanel, starLevelCurrencyPanel, unlockedCollection, inProcessLabel, inProcessCollection,
           lockedLabel, lockedCollection);
}

// ---- in the city's view ----

void HeroesTabIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    const auto heroes = ServicesRegistry::Get<ICardCollection>()->GetSortedAllCards();
    // Shared, because every subscription below holds its own copy of `refresh` and all of them
    // must see the same flag. It starts as false with each Follow and, once set, stays so until
    // the next one.
    const auto wereSeen = std::make_shared<bool>(false);
    auto refresh = [heroes, wereSeen, tell] {
        // A star or a new hero counts at all times, training only until the collection was opened.
        // If one hero can merely be trained, opening the screen turns the indicator off; if
        // another can get a star, it stays on.
        tell(std::ranges::any_of(heroes, [&](const CharacterCard* hero) {
            const bool canTrain = hero->IsUnlocked() && hero->CanLevelUp() && hero->LevelCost().CanSpend();
            return hero->CanStarLevelUp() || (canTrain && !*wereSeen);
        }));
    };
    for (const CharacterCard* hero : heroes) {
        // Both streams begin with their present value. Skipping these two avoids one full check
        // per hero at the start.
        Merge(hero->Shards().Stream(), hero->Level().Stream()).Skip(2).Subscribe(showing, refresh);
    }
    // Nothing is skipped here, so the first values of the currencies bring the first answer.
    Merge(Data(Currency::CardLevelResource)->Amount().Stream(),
          Data(Currency::CardStarLevelResource)->Amount().Stream())
        .Subscribe(showing, refresh);
    UiManager::Get().OnAfterShow().Subscribe(showing, [wereSeen, refresh](const auto& element) {
        // Other elements that are shown must not count as a look at the heroes.
        if (element->Type() != Screens::CardCollection) return;
        *wereSeen = true;
        refresh();
    });
}

// Looks through the grids one after the other and gives null if the hero is in none. It sees only
// what the last ShowAll put there.
BaseCardPanel* CardCollectionScreen::GetCardPanel(CardID id) const {
    // Generic, since the grids hold different panel types. The result type is spelled out so that
    // a panel of either type and the null convert to the common base.
    const auto find = [id](const auto& panels) -> BaseCardPanel* {
        for (auto* panel : panels) {
            if (panel->Context().template Get<CharacterCard>()->ID() == id) return panel;
        }
        return nullptr;
    };
    if (auto* panel = find(unlockedCollection->Panels())) return panel;
    if (auto* panel = find(inProcessCollection->Panels())) return panel;
    return find(lockedCollection->Panels());
}

void RegisterHeroScreens(Types& types) {
    // Added by type alone. CardInfoScreen opens the upgrade popup in that way, through
    // UiElementInfo::Of, while the screens below are opened by id.
    types.Add<CardUpgradeInfoPopup>();
    types.Add<SkillInfoBubble>();
    types.Add<VirodaSkillInfoBubble>();
    types.Add<RaidSkillInfoBubble>();
    types.Add<HeroesTabIndicator>();
    RegisterHeroSteps(types);
    AddScreen<CardCollectionScreen>(types, Screens::CardCollection);
    AddScreen<CardInfoScreen>(types, Screens::CardInfo);
    AddScreen<NewHeroStatePanel>(types, Screens::NewHeroStatePanel);
}

}  // namespace dawn
