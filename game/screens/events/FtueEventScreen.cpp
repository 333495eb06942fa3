#include "game/screens/events/FtueEventScreen.h"

#include "framework/ui/UiManager.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/city/WallDefenceContext.h"
#include "game/events/EventScreenIds.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleManagers.h"

namespace dawn {

static CharacterCard* FindCard(CardID id) {
    auto* collection = ServicesRegistry::Get<ICardCollection>();
    return collection ? collection->GetCard(id) : nullptr;
}

void FtueEventCardPanel::OnShow(CardID id) {
    const CharacterCard* card = FindCard(id);
    const auto* event = CenterFtueEventController::Current();
    if (!card || !event) return;
    const CharacterCardConfig& hero = card->Config();
    const ModuleController* module = ModuleManagersUIConfig::FindModule(id);
    agentPicture.LoadImmediate(hero.picture);
    professionIcon.LoadImmediate(module ? module->CommonSettings().icon : SpriteSource());
    factionIcon.LoadImmediate(hero.faction ? hero.faction->icon : SpriteSource());
    roleIcon.LoadImmediate(hero.Role() ? hero.Role()->icon : SpriteSource());
    nameText->SetText(hero.name.Localize());
    skin->ActivateSkin(card->IsUnlocked() ? static_cast<int>(card->Rarity()) : 2);
    newIndicator->SetActive(event->IsNewCard(id));
}

void FtueEventCardPanel::OnPointerClick(PointerEvent&) {
    if (CharacterCard* card = FindCard(Context().Get<CardID>())) ExplainHero(*card, false, *this);
}

void FtueEventCardPanel::Describe(Fields& fields) {
    FIELDS(agentPicture, professionIcon, factionIcon, roleIcon, nameText, skin);
    fields.Add("newState", newIndicator);
}

static void GoToTheWall(CenterFtueEventController& event) {
    // Without a wall there is nothing to defend.
    if (!HasScreen(Screens::WallDefenceScreen)) return event.ClaimReward();
    const auto tell = [](void (CenterFtueEventController::*what)()) {
        return [what] {
            if (auto* current = CenterFtueEventController::Current()) (current->*what)();
        };
    };
    UiManager::Get().ShowUiElement(
        Screens::WallDefenceScreen,
        WallDefenceScreenContext{.onGameWon = tell(&CenterFtueEventController::ClaimReward),
                                 .isImmortal = true,
                                 .canExitManually = false,
                                 .rewards = {std::make_shared<ChestRewardInfo>(event.Reward(), "")},
                                 .onLastEnemyBeaten = tell(&CenterFtueEventController::OnFightWon)});
}

// None in other cities.
static std::shared_ptr<const ITimer> TimeLeftToSearch() {
    const auto* event = CenterFtueEventController::Current();
    return event ? event->Timer().Get() : nullptr;
}

void FTUEEventScreen::OnShow() {
    auto* event = CenterFtueEventController::Current();
    if (!event) return Hide();
    requiredCards->ShowAll(event->RequiredCards());
    timer->Follow(showing, TimeLeftToSearch);
    event->Timer().Subscribe(showing, [this, event](const std::shared_ptr<SimpleTimer>& running) {
        timer->Owner().SetActive(running != nullptr);
        rewardChest->Show(std::make_shared<ChestRewardInfo>(event->Reward(), ""));
        goButton->Owner().SetActive(!running || event->AllCardsUnlocked());
    });
    goButton->Clicks().Subscribe(showing, [this, event] {
        Hide();
        GoToTheWall(*event);
    });
}

void FTUEEventScreen::Describe(Fields& fields) { FIELDS(timer, aboutText, requiredCards, rewardChest, goButton); }

void FtueEventGameViewPanel::OnShow() {
    auto* event = CenterFtueEventController::Current();
    Owner().SetActive(event != nullptr);
    if (!event) return;
    event->IsVisible().Subscribe(showing, [this](bool isVisible) { Owner().SetActive(isVisible); });
    timer->Follow(showing, TimeLeftToSearch);
    Merge(event->IsAnythingNew().Stream(), event->AllCardsUnlocked().Stream()).Subscribe(showing, [this](bool isOn) {
        newIndicator->SetActive(isOn);
    });
    button->Clicks().Subscribe(showing, [event] {
        if (!event->AllCardsUnlocked()) return UiManager::Get().ShowUiElement(Screens::FTUEEventScreen);
        Message::Publish(CenterFtueEventStartMessage{});
        GoToTheWall(*event);
    });
}

void FtueEventGameViewPanel::Describe(Fields& fields) {
    FIELDS(button, icon, timer);
    fields.Add("newState", newIndicator);
}

}  // namespace dawn
