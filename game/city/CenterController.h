#pragma once

#include "game/city/CenterSettings.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"
#include "game/modules/IVirodaAgent.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/resources/FakeProduction.h"
#include "game/rewards/RewardDisplay.h"

namespace dawn {

class CenterOfflineController;
class IBalanceModifierService;

#define CENTER_STATES(X) X(Locked, 0) X(Active, 1) X(Available, 2) X(Completed, 3)
NAMED_ENUM(CenterState, int32_t, CENTER_STATES)

// Marks the object in a city's scene that holds everything else.
class CenterBehaviour : public Behaviour {};

// One of the cities. It has its modules, and features, which are controllers of its entity (PartsOfCities in the .cpp
// names them in their order). All cities are there from the beginning of a game; one at most is loaded, and then this
// is the ICenter that everybody finds.
class CenterController : public ICenterController,
                         public ICenter,
                         public ICityStores,
                         public ICurrencyIncomeSubProvider,
                         public ICurrencyFakeProductionInfo,
                         public IAgentSpeedMechanic {
public:
    CenterController();
    ~CenterController() override;
    void SetEntity(Entity& e) override;
    // Raises UnusableBlueprint when no city could be made from it, for those who offer one long before it is made.
    static void Require(const EntityBuilder& city);

    // ---- what it is ----

    void SetIndex(int newIndex, int newAnalyticsNumber) override;
    int Index() const override { return index; }
    int UniqueID() const override { return analyticsNumber; }
    std::optional<EventID> EventId() const override;
    bool IsRegular() const { return !EventId(); }
    CenterState State() const { return state; }
    std::string SceneName() const override { return Format("Center{0}", Number()); }
    std::string Name() const override { return commonSettings->name.Localize(); }
    const CenterCommonSettings& CommonSettings() const { return *commonSettings; }
    const CenterCameraInitialSettings& CameraInitialSettings() const { return *cameraSettings; }
    // Days of the city since the player first came, the one that has begun included.
    int PlayTime() const;
    int SandstormsCount() const { return status->sandstormsCount; }
    bool HasManager(CardID hero) const override;

    // ---- coming and going ----

    Task<> Load() override;
    void Unload() override;
    StackState SwitchTo() override;
    void ShowWelcomeBack() override;
    // Opens the city, once the welcome-back screen is closed or was not needed.
    StackState Open();

    bool IsCompleted() const override { return status->completed; }
    void OnCompleted() override;
    void SetCompleted(bool isCompleted) override;
    void BeginAnew() override;
    // The player goes on to the next city.
    void ProcceedCompleting();

    // ---- while it is loaded ----

    Entity& CenterEntity() const override { return GetEntity(); }
    SceneObject* CenterObject() const override { return GameObject(); }
    IntradayTimeController& TimeController() const override;
    ModuleController* FindModule(dawn::RefContext context) const override;
    std::vector<ModuleController*> Modules() const override;
    ISurvivors* Survivors() const override;
    float SpeedPercentValue() const override;

    ICurrencyData* GetStore(Currency currency) const override;
    const ResourceSkin* GetResourceSkin(Currency currency) const override;
    bool Get(Currency id, CurrencyIncomeInfo& value) override;
    bool Get(Currency id, CurrencyFakeProductionInfo& value) override;

    const ICenter& Farthest() const override;

protected:
    void PrimeInitialization() override;

private:
    std::vector<ICenterPart*> Parts() const;
    void RegisterServices();
    void PayBackClosedModules();
    void KeepHomeOpen();
    void CreateModules();
    void DestroyModules();
    void StartRoadChase();

    int index = 0, analyticsNumber = 0;
    CenterState state = CenterState::Locked;
    const CenterCommonSettings* commonSettings = nullptr;
    const CenterModulesSettings* modulesSettings = nullptr;
    const CenterCameraInitialSettings* cameraSettings = nullptr;
    const ResourcesSkinSettings* skinSettings = nullptr;
    CenterStatus* status = nullptr;
    LocalCurrencyStatus* localCurrency = nullptr;
    std::vector<Handle<ModuleController>> modules;  // sorted by their OrderInCity
    mutable std::vector<CardID> managers;           // of all that it may have; read when somebody asks
    std::unique_ptr<IBalanceModifierService> balanceModifier;
    bool isFirstLoad = false;
    Lifetime whileLoaded;
};

struct CenterPreLoadMessage {
    std::optional<EventID> eventId;
};

// All parts of the city are there, but nothing in it moves yet.
struct CenterLoadedMessage {
    CenterController* center;
};

// Flies to the place that its settings name.
void PrepareCamera(const CenterController& center);

void RegisterCity(Types& types);

}  // namespace dawn
