/*
 * Makes the battle screens, a button action, an indicator and some helpers known to the type
 * registry, and ties each screen class to its id. The small behaviours defined here connect
 * elements of the interface with battles: they ask for the mode, controller or service when they
 * are used, and do without it where there is none.
 */
#include "engine/frame/Timing.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/buttons/ButtonActions.h"
#include "game/battles/campaign/BattlerOfflineController.h"
#include "game/modes/AdventureMode.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modes/Game.h"
#include "game/modes/VirodaMode.h"
#include "game/screens/battles/ArenaScreens.h"
#include "game/screens/battles/BattlerHubScreen.h"
#include "game/screens/battles/BattlerViewScreen.h"
#include "game/screens/city/AttentionIndicator.h"

namespace dawn {

// Defined in ScenarioSteps.cpp, as the step types stand in an unnamed namespace there and can't be
// named here.
void RegisterBattleSteps(Types& types);

// Waits when battles have brought all that they can while the player was away.
struct BattlerOfflineIndicator : AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override {
        const BattlerMode* battles = BattlerMode::Get();
        const auto* income = battles ? battles->GetEntity().GetExistingController<BattlerOfflineController>() : nullptr;
        // Without the controller the answer is no, and it isn't asked again during this showing.
        if (!income) return tell(false);
        // Looks once per second in real time, so a paused or faster battle makes no difference.
        // The controller is captured as a plain pointer and has to outlive the showing.
        NowAndEvery(1, TimeKind::Unscaled).Subscribe(showing, [income, tell] {
            tell(income->Active() && income->IsFull());
        });
    }
};

#define GAME_MODES(X) X(Viroda, 0) X(Battler, 1) X(Adventure, 2)
NAMED_ENUM(GameMode, int32_t, GAME_MODES)

// Takes the player to his city, to the next battle or to the arena.
struct LoadGameModeButton : ButtonAction {
    GameMode mode = GameMode::Viroda;

    void OnClick() override {
        // The city is the target unless one of the other two modes is chosen. A mode that isn't
        // there gives null, and the click does nothing.
        IGameMode* target = VirodaMode::Get();
        if (mode == GameMode::Battler) target = BattlerMode::Get();
        else if (mode == GameMode::Adventure) target = AdventureMode::Get();
        if (target) Game::LoadGameMode(*target);
    }
    void Describe(Fields& fields) override {
        ButtonAction::Describe(fields);
        // Lets a template set the target by its name, as in mode: "Battler".
        FIELDS(mode);
    }
};

// Stands on a window: the battle below it waits until it is closed.
struct TimescaleShowHideHandler : Behaviour, IElementShowHandler, IElementHideHandler {
    void OnElementShown(UIElementBase&, TransitionMode) override { Pause(true); }
    void OnElementHidden(UIElementBase&, TransitionMode) override { Pause(false); }

private:
    // Passes on the wanted state instead of flipping the present one. Where no battle is
    // registered, the window opens and closes without any effect on time.
    static void Pause(bool isPause) {
        if (auto* battle = ServicesRegistry::Get<IBattleController>()) battle->ToggleRealPause(isPause);
    }
};

void RegisterBattleScreens(Types& types) {
    types.Add<TimescaleShowHideHandler>();
    types.Add<BattlerOfflineIndicator>();
    types.Add<LoadGameModeButton>();
    RegisterBattleSteps(types);
    AddScreen<BattlerHubScreen>(types, Screens::BattleMapScreen);
    AddScreen<BattlerOfflineScreen>(types, Screens::BattlerOfflineScreen);
    AddScreen<BattlerViewScreen>(types, Screens::BattlerView, {.allowOther = true, .closesOnBack = true});
    AddScreen<BattlerVictoryScreen>(types, Screens::BattlerVictory);
    AddScreen<BattlerDefeatScreen>(types, Screens::BattlerDefeat);
    AddScreen<AdventureViewScreen>(types, Screens::AdventureView, {.allowOther = true, .closesOnBack = true});
    AddScreen<UnitRewardSelectorScreen>(types, Screens::UnitRewardSelector);
    AddScreen<AdventureRewardsPopup>(types, Screens::AdventureRewardsPopup);
    AddScreen<ArenaStoreScreen>(types, Screens::ArenaStoreScreen);
    types.Add<BattlerConditionalPanel>();
    types.Add<WayOfBattles>();
}

}  // namespace dawn
