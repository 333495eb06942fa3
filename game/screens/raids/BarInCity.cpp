#include "framework/core/MessageService.h"
#include "framework/input/Clicks.h"
#include "framework/presentation/Effects.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/account/GameInstanceController.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/raids/RaidScreenIds.h"
#include "game/raids/RaidTutorials.h"
#include "game/screens/raids/BarScreens.h"

// The bar as it stands in a city. Only content names these classes.
namespace dawn {

// The bar's building, which opens the bar. The motorcycles of those who raid stand before it.
class BarModuleBehaviour : public Behaviour {
public:
    Handle<SceneObject> bikes;
    Vector3 size{11, 7, 7};  // of the part that can be tapped

    void Describe(Fields& fields) override { FIELDS(bikes, size); }

protected:
    void OnWake() override {
        MakeSolid(Owner(), size);
        OnClickWithinThresholdAsObservable(&Owner(), 0.02f).Subscribe(UntilDestroyed(), [] {
            if (!RaidMechanic::Get()) return;
            GiveWay();
            UiManager::Get().ShowUiElement(Screens::BarScreen);
        });
    }
    void OnEnable() override {
        ServicesRegistry::Get<GameInstanceController>()
            ->OnSessionState(SessionState::InGame, true)
            .First()
            .Subscribe(WhileEnabled(), [this] { Begin(); });
    }
    void OnDisable() override { info.Hide(); }

private:
    void Begin() {
        info = CanvasEffectInstance(EffectsDatabase::Get().barInfo, &Owner());
        info.Show();
        if (!bikes) return;
        auto* tutorial = ServicesRegistry::Get<Tutorial>();
        const bool isKnown =
            ICenter::Current()->Index() > 2 || !tutorial || tutorial->IsCompleted(Tutorials::C3_RaidTroops);
        bikes->SetActive(isKnown);
        if (!isKnown) {
            tutorial->OnScenarioCompleted(Tutorials::C3_RaidTroops).Subscribe(WhileEnabled(), [this] {
                bikes->SetActive(true);
            });
        }
    }
    CanvasEffectInstance info;
};

// The sign over the bar. It looks different as long as a raid waits for the player.
class BarIndicatorHandler : public VisualEffectHandler {
public:
    Handle<SkinSwitcher> skinSwitcher;

    void OnPlay(const IContext&) override {
        playing.Renew();
        playing.EndWith(UntilDestroyed());
        Message::Receive<RaidStatusMessage>().AsUnit().StartWith({}).Subscribe(playing, [this] {
            const RaidMechanic* raids = RaidMechanic::Get();
            skinSwitcher->ActivateSkin(raids && raids->IsAnyRaidFinished() ? 1 : 0);
        });
    }
    void OnRelease() override { playing.Renew(); }
    void Describe(Fields& fields) override { FIELDS(skinSwitcher); }

private:
    Lifetime playing;
};

void RegisterBarInCity(Types& types) {
    types.Add<BarModuleBehaviour>();
    types.Add<BarIndicatorHandler>();
}

}  // namespace dawn
