/*
 * Runs one city from its creation to its end: restores its saved state, loads and unloads its
 * modules and features, offers its stores and rates to the rest of the game, and leads the player
 * on to the next city. Load registers the services, builds the modules, awaits them and the
 * features, and then starts the clock; Unload goes the other way. Services and subscriptions hang
 * on whileLoaded, so renewing it ends them together. SwitchTo comes after Load, since it needs the
 * absence worked out there.
 */
#include "game/city/CenterController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "framework/camera/CameraController.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/Messages.h"
#include "framework/core/SavedNumbers.h"
#include "framework/core/TypeAlias.h"
#include "framework/daynight/DayNight.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/input/InputController.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/UiStates.h"
#include "game/analytics/ShellEvents.h"
#include "game/city/CameraPerfectZoom.h"
#include "game/city/CenterOfflineController.h"
#include "game/city/CityEvents.h"
#include "game/city/CityScreenIds.h"
#include "game/city/MapScreenMode.h"
#include "game/city/RoadChaseContext.h"
#include "game/city/Supplies.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModulePlaces.h"
#include "game/modules/OtherModules.h"
#include "game/modules/Places.h"
#include "game/modules/ProductionModule.h"
#include "game/resources/BalanceModifier.h"

namespace dawn {

namespace {

// The features of a city, in the order in which they come. Each is there if the game has it, and some only where the
// city's blueprint has their settings.
constexpr EntityFeature PartsOfCities[] = {
    {"RogueliteCardCollectionController", "CharacterCardCollectionSettings"},  // heroes of its own
    {"SuppliesController", "SuppliesSettings"},
    {"TroopsProduction", "TroopsProductionSettings"},
    {"SandStormMechanicController", "SandStormMechanicSettings"},
    {"NightMechanicController", "NightMechanicSettings"},
    {"CenterTemporaryEffectsController"},
    {"ProductionController"},
    {"AgentsController"},
    {"QuestsController"},
    {"CenterOfflineController", "CenterOfflineSettings"},
    {"CenterTravelTruckController", "CenterTravelTruckSettings"},
    {"CenterClickablesController"},
    {"CenterWallDefenceController"},
    {"CenterRoadChaseController"},
    {"AdsOfferController"},
    {"DrifterCenterMechanic", "DrifterCenterSettings"},
    {"CenterFtueEventController", "CenterFtueEventSettings"},
};

// Real seconds that one hour of the city takes. A TimeSpeedFactor of 60, for example, would give
// 3600 / 60 = 60.
constexpr float SecondsPerHour = 3600.0f / IntradayTimeSettings::TimeSpeedFactor;  // of the city

}  // namespace

// Both are defined here because the header only declares the type that balanceModifier points to,
// and destroying a unique_ptr needs the full type.
CenterController::CenterController() = default;
CenterController::~CenterController() = default;

void CenterController::SetEntity(Entity& e) {
    ICenterController::SetEntity(e);
    commonSettings = &e.Settings<CenterCommonSettings>();
    modulesSettings = &e.Settings<CenterModulesSettings>();
    cameraSettings = e.GetStaticComponent<CenterCameraInitialSettings>();
    skinSettings = e.GetStaticComponent<ResourcesSkinSettings>();
    status = &e.GetOrAddComponent<CenterStatus>();
    localCurrency = &e.GetOrAddComponent<LocalCurrencyStatus>();
}

// The calls are made for the error that a missing component raises. Whatever SetEntity takes
// through Settings has to be asked for here too.
void CenterController::Require(const EntityBuilder& city) {
    (void)city.Settings<TypeComponent>();
    (void)city.Settings<CenterCommonSettings>();
    (void)city.Settings<CenterModulesSettings>();
}

void CenterController::SetIndex(int newIndex, int newAnalyticsNumber) {
    index = newIndex;
    analyticsNumber = newAnalyticsNumber;
}

// Analytics count events from 1001.
std::optional<EventID> CenterController::EventId() const {
    // The number decides whether this is an event, but the ID is the index. SetIndex(2, 1003)
    // gives event 2, and SetIndex(2, 3) gives none, which makes the city a regular one.
    if (analyticsNumber <= 1000) return {};
    return static_cast<EventID>(index);
}

int CenterController::PlayTime() const {
    if (!status->everLoaded) return 0;
    // A clock that reads earlier than startTime counts as no time, not as negative days. Rounding
    // up includes the day that has begun: 30 hours of the city are 30 / 24 = 1.25, so 2.
    const TimeSpan played = std::max(ServerTimeController::Now() - status->startTime, TimeSpan());
    return static_cast<int>(std::ceil(TimeController().GameHours(static_cast<float>(played.TotalHours())) / 24));
}

// Remembers the managers, as chests ask for many heroes.
bool CenterController::HasManager(CardID hero) const {
    // An empty list means "not read yet", so a city without managers is searched each time.
    // Blueprints are read, not modules, so the answer also holds for a city that isn't loaded.
    if (managers.empty()) {
        for (const auto& [place, info] : modulesSettings->modules) {
            const EntityBuilder* module = info.config ? EntityBuilder::Find(info.config.value) : nullptr;
            const auto* manager = module ? module->GetComponent<ModuleManagerSettings>() : nullptr;
            if (manager) managers.push_back(manager->managerID);
        }
    }
    return std::ranges::find(managers, hero) != managers.end();
}

const ICenter& CenterController::Farthest() const {
    const VirodaMode* cities = VirodaMode::Get();
    const auto* home = cities ? dynamic_cast<const ICenter*>(&cities->Home()) : nullptr;
    return home ? *home : *this;
}

IntradayTimeController& CenterController::TimeController() const {
    return GetEntity().GetOrCreateController<IntradayTimeController>();
}

void CenterController::PrimeInitialization() {
    ICenterController::PrimeInitialization();
    GetEntity().GetOrCreateController<IntradayTimeController>();
    GetEntity().CreateFeatures(PartsOfCities);
    // Completed is tested first, as a finished city has normally been loaded too and would
    // otherwise come back as Available. Active is not restored from a save: only Load sets it.
    state = status->completed    ? CenterState::Completed
            : status->everLoaded ? CenterState::Available
                                 : CenterState::Locked;
}

// Its own parts, and the features of the account that follow the player from city to city.
std::vector<ICenterPart*> CenterController::Parts() const {
    // The city's own come first, the account's after them. Load follows this order and Unload
    // reverses it. BeginAnew doesn't use this list, so the account's features are left alone
    // there.
    auto parts = GetEntity().GetControllersExceptMain<ICenterPart>();
    if (auto* account = dynamic_cast<MainController*>(ServicesRegistry::Get<IGameInstance>())) {
        const auto following = account->GetEntity().GetControllersExceptMain<ICenterPart>();
        parts.insert(parts.end(), following.begin(), following.end());
    }
    return parts;
}

// ---- coming ----

Task<> CenterController::Load() {
    whileLoaded.Renew();
    Message::Publish(CenterPreLoadMessage{EventId()});
    // exchange returns the old value, so this is true for the first visit only. It is kept in a
    // member because Open asks later, when everLoaded is already set.
    isFirstLoad = !std::exchange(status->everLoaded, true);
    if (isFirstLoad) {
        status->startTime = TimeSystem::Get().DateTimeNow();
        if (auto* tutorial = ServicesRegistry::Get<Tutorial>()) tutorial->CreateScenarios(GetEntity());
        Message::Publish(CenterFirstEnterAnalyticsMessage(analyticsNumber));
    } else if (auto* tutorial = ServicesRegistry::Get<Tutorial>()) {
        tutorial->CreateAddedScenarios(GetEntity());
    }
    RegisterServices();
    state = CenterState::Active;
    for (ICenterPart* part : Parts()) part->PrepareLoad(whileLoaded);
    Message::Receive<SandStormFinishedMessage>().Subscribe(whileLoaded, [this] { ++status->sandstormsCount; });

    // Linked before CreateModules, which searches below GameObject() for the scene's modules.
    // Without the link they would be built but get no behaviour from the scene.
    if (auto* behaviour = World::Get().Find<CenterBehaviour>()) GetEntity().LinkGameObject(behaviour->Owner());
    PayBackClosedModules();
    CreateModules();
    // Modules are awaited together, the parts below one after the other. A part can thus rely on
    // initialized modules and on the parts before it in the list.
    std::vector<Task<bool>> initializing;
    for (ModuleController* module : Modules()) initializing.push_back(module->Initialize());
    co_await WhenAll(std::move(initializing));
    for (ICenterPart* part : Parts()) co_await part->Load(isFirstLoad);
    Message::Publish(CenterLoadedMessage{this});

    // RunTime comes only when clock, parts and modules are active, so the city's time doesn't
    // start before something that depends on it.
    TimeController().Activate();
    for (ICenterPart* part : Parts()) part->Activate();
    for (ModuleController* module : Modules()) module->Activate();
    TimeController().RunTime();
    if (auto* light = ServicesRegistry::Get<DayNightMaterialsController>()) light->Activate();
}

void CenterController::RegisterServices() {
    ServicesRegistry::Register<ICenter>(whileLoaded, *this);
    ServicesRegistry::Register<CenterController>(whileLoaded, *this);
    PublishRegistered(*this);
    KeepHomeOpen();
    CurrencyProvider::Get().Register(whileLoaded, *localCurrency);
    ResourceSkinProvider::Get().Register(whileLoaded, skinSettings);
    CurrencyIncomeProvider::Get().Register(whileLoaded, *this);
    CurrencyFakeProductionProvider::Get().Register(whileLoaded, *this);

    ServicesRegistry::Register<IAgentSpeedMechanic>(whileLoaded, *this);
    // This may leave the method, so it has to stay behind the other registrations. In that case
    // balanceModifier stays empty.
    if (ServicesRegistry::Get<IBalanceModifierService>()) return;  // an event brings its own
    const auto* balance = GetEntity().GetStaticComponent<BalanceModifierSettings>();
    if (balance && balance->factors)
        balanceModifier = std::make_unique<FactorsBalanceModifierService>(*balance->factors);
    else balanceModifier = std::make_unique<IBalanceModifierService>();
    ServicesRegistry::Register<IBalanceModifierService>(whileLoaded, *balanceModifier);
}

// Those that the city had in an older version of the game, and has no more. All that went into them comes back.
void CenterController::PayBackClosedModules() {
    // Goes through the standard places, not the settings, because the settings no longer name what
    // is looked for. A place that they still have is left alone.
    for (const auto place : StandardModules()) {
        Entity* module = modulesSettings->modules.Find(place) ? nullptr : GetRef(GetEntity(), place);
        if (!module) continue;
        const auto& built = module->GetOrAddComponent<ModuleStatus>();
        CurrencyInstance paid;
        if (const auto* construction = module->GetStaticComponent<ModuleConstructionSettings>()) {
            // Entries count from 0: a module at level 2 gets back the costs of entries 0 and 1.
            // The first condition keeps a saved level above the blueprint's list from reading past
            // its end.
            for (size_t level = 0;
                 level < construction->levels.size() && level < static_cast<size_t>(built.level.Get()); ++level) {
                for (const SingleCurrencyInstance& part : construction->levels[level].cost) paid.Add(part);
            }
        }
        if (const auto* equipment = module->GetStaticComponent<ModulePropertiesSettings>()) {
            for (size_t i = 0; i < built.properties.size() && i < equipment->properties.size(); ++i) {
                // Level 1 costs nothing, so a property at level 3 gives back the costs of levels 2
                // and 3. The saved level is limited first, so that no price beyond MaxLevel is
                // asked for.
                LimitSaved(*built.properties[i], 1, equipment->properties[i].leveling.MaxLevel());
                for (int level = 2; level <= *built.properties[i]; ++level)
                    paid.Add(equipment->properties[i].cost->Get(level));
            }
        }
        // The player is paid while the module still exists. Then its reference goes, so the next
        // Load finds nothing at this place and doesn't pay again.
        paid.Grant();
        RemoveRef(GetEntity(), place);
        EntityDisableUtility::DestroyEntity(*module);
    }
}

// What others bring the player while he is elsewhere is for his own city. Those of events have neither water nor oil,
// so there he also pays from its stores.
void CenterController::KeepHomeOpen() {
    const VirodaMode* cities = VirodaMode::Get();
    auto* home = cities ? dynamic_cast<CenterController*>(&cities->Home()) : nullptr;
    auto* supplies = home && home != this ? home->GetEntity().GetExistingController<SuppliesController>() : nullptr;
    if (!supplies) return;
    supplies->AtHome().Open(whileLoaded, *home->localCurrency);
    if (EventId()) CurrencyProvider::Get().Register(whileLoaded, supplies->AtHome());
}

void CenterController::CreateModules() {
    std::vector<std::pair<dawn::RefContext, CenterModulesSettings::ModuleInfo>> places;
    for (const auto& [place, info] : modulesSettings->modules) places.emplace_back(place, info);
    std::ranges::sort(places, {}, [](const auto& place) { return OrderInCity(place.first); });
    std::vector<ModuleBehaviour*> inScene;
    if (SceneObject* scene = GameObject()) inScene = scene->GetAllHereAndBelow<ModuleBehaviour>(true);

    for (const auto& [place, info] : places) {
        // A module from an earlier stay is found by its reference and keeps its status. A new one
        // is made from the blueprint and referenced, so the next Load finds it.
        Entity* entity = GetRef(GetEntity(), place);
        const bool isNew = !entity;
        if (isNew) {
            entity = GetEntity().GetDimension().CreateEntity(info.config.value);
            if (!entity) continue;
            AddRef(GetEntity(), entity, place);
        }
        const bool isNeeded = place == dawn::Places::Module_Main;  // a city lives by its generator
        auto* module =
            isNeeded ? entity->MainController<ModuleController>() : entity->UsableController<ModuleController>();
        if (!module) continue;
        // For new modules only: setting it on each Load would throw away what the player has
        // built.
        if (isNew) module->SetLevel(info.isBuilt ? 1 : 0);
        module->SetRefContext(place);
        const auto behaviour = std::ranges::find(inScene, place, &ModuleBehaviour::place);
        if (behaviour != inScene.end()) module->SetBehaviour(**behaviour);
        modules.push_back(module);
    }
    // A scene may have room for what this city doesn't build.
    for (ModuleBehaviour* behaviour : inScene) {
        if (!modulesSettings->modules.Contains(behaviour->place)) behaviour->Remove();
    }
}

StackState CenterController::SwitchTo() {
    // An absence to be told shows the welcome-back screen, and Open follows once that is closed.
    // Another one is booked silently before the city opens. Without a calculated absence, as on
    // the first visit, it just opens.
    auto* offline = GetEntity().GetExistingController<CenterOfflineController>();
    if (offline && offline->Calculated()) {
        if (offline->TakeShowInfo()) {
            return StackStates{ShowUiElements(Screens::WelcomeBack, Value(this)),
                               SetSessionState(SessionState::WelcomeBack)};
        }
        // The amounts from Load were limited by the stores as they were then, so they are worked
        // out again before they are booked.
        offline->Recalculate();
        offline->Collect();
    }
    return Open();
}

StackState CenterController::Open() {
    // An event's city can have index 0 as well, so IsRegular is needed to tell it from the first
    // city.
    const bool showIntro = IsRegular() && index == 0 && isFirstLoad &&
                           !ServicesRegistry::Get<IGameCycle>()->SkipScenarios() && !IAutoPilot::IsActive();
    const bool showBattleMap = VirodaMode::Get() && VirodaMode::Get()->ReturnedFromBattleMode();
    return StackStates{
        [this] { PrepareCamera(*this); },
        showIntro ? ShowUiElements(Screens::IntroScreen, 0) : StackStates{},
        ShowUiElements(Screens::GameView, Value(this)),
        showBattleMap ? ShowUiElements(Screens::BattleMapScreen) : StackStates{},
        SetSessionState(SessionState::InGame),
        [] { Message::Publish(CenterOpenedMessage{}); },
    };
}

void CenterController::ShowWelcomeBack() {
    if (auto* offline = GetEntity().GetExistingController<CenterOfflineController>()) offline->SetShowInfo();
}

void PrepareCamera(const CenterController& center) {
    auto* camera = ServicesRegistry::Get<ICameraController>();
    const auto* settings = center.GetEntity().GetStaticComponent<CenterCameraInitialSettings>();
    if (!camera || !settings) return;
    const ModuleController* module = center.FindModule(settings->focusModule);
    if (module && module->InScene()) camera->Movement().FocusOnWorldPoint(module->InScene()->FocusPosition());
    // The jump to startZoom is completed at once, so the second tween starts from there and not
    // from wherever the camera was before.
    camera->Zoom().SetZoomDurationBased(settings->startZoom, 0).Complete(true);
    camera->Zoom().SetZoomDurationBased(settings->endZoom, settings->duration, settings->delay);
    if (auto* players = CameraPerfectZoomBehaviour::Get()) players->SetDefault(settings->endZoom);
}

// ---- going ----

void CenterController::Unload() {
    if (auto* light = ServicesRegistry::Get<DayNightMaterialsController>()) light->Deactivate();
    // Reversed, so that a part leaves before those that it was loaded after. All are deactivated
    // before the first is unloaded, so none is still active while another goes.
    auto parts = Parts();
    std::ranges::reverse(parts);
    // A feature that fails keeps no other from going.
    const auto guarded = [](auto leave) { Guarded("leaving a city", leave); };
    for (ICenterPart* part : parts) guarded([&] { part->Deactivate(); });
    state = status->completed ? CenterState::Completed : CenterState::Available;
    TimeController().PauseTime();
    TimeController().Deactivate();
    // Passes on whether the city is over. CenterOfflineController, for one, settles itself here
    // only if it isn't, since OnCompleted has already seen to it.
    for (ICenterPart* part : parts) guarded([&] { part->Unload(status->completed); });
    // The list is emptied first, so Modules() and FindModule() find nothing while modules are
    // being disabled. A handle is null when its module is already gone.
    for (const auto& module : std::exchange(modules, {})) {
        if (module) guarded([&] { module->Disable(); });
    }
    if (status->completed) DestroyModules();
    GetEntity().UnlinkGameObject();
    // Services and subscriptions end only now, so parts and modules can still use them while
    // leaving. balanceModifier is freed after its registration has ended.
    whileLoaded.Renew();
    balanceModifier.reset();
}

// The canteen stays.
void CenterController::DestroyModules() {
    // Goes by settings and references, not by the modules list, which Unload has emptied by the
    // time it calls this. The next Load makes new modules at their starting level.
    for (const auto& [place, info] : modulesSettings->modules) {
        Entity* module = GetRef(GetEntity(), place);
        if (!module || place == dawn::Places::Module_Canteen) continue;
        RemoveRef(GetEntity(), place);
        EntityDisableUtility::DestroyEntity(*module);
    }
}

void CenterController::SetCompleted(bool isCompleted) {
    status->completed = isCompleted;
    state = isCompleted ? CenterState::Completed : CenterState::Available;
}

void CenterController::BeginAnew() {
    for (ICenterPart* part : GetEntity().GetControllersExceptMain<ICenterPart>()) part->Unload(true);
    DestroyModules();
}

void CenterController::OnCompleted() {
    Message::Publish(CenterCompletingMessage{});
    if (auto* heroes = ServicesRegistry::Get<IManagerCards>()) heroes->ResetSkills();
    // Done here because Unload will pass isCompleted as true, and the offline feature then doesn't
    // record when the player left.
    if (auto* offline = GetEntity().GetExistingController<CenterOfflineController>()) offline->OnUnloaded();
    SetCompleted(true);
    if (auto* tutorial = ServicesRegistry::Get<Tutorial>()) tutorial->Reset();
    // After whatever that has brought him.
    UiManager::Get().ShowUiElement(Screens::CenterCompleted, this,
                                   {.persistent = true, .priority = UiPriorities::Default - 1});
}

// The way to the next city, on which the truck is chased. Each of these comes once. What is between them is seen on the
// map.
void CenterController::ProcceedCompleting() {
    // A chain of messages, set off by the publish at the end: CenterCompletedRoadChaseMessage
    // starts the chase, RoadChaseFinishedMessage opens the map again, and
    // CenterCompletedPreviewFinishedMessage loads the next city. Input is regular during the chase
    // and restricted around it.
    auto* input = ServicesRegistry::Get<InputController>();
    Message::Receive<CenterCompletedRoadChaseMessage>().First().Subscribe(whileLoaded, [this, input] {
        input->SwitchToRegular();
        UiManager::Get().HideUiElement(Screens::MapScreen);
        StartRoadChase();
    });
    Message::Receive<RoadChaseFinishedMessage>().First().Subscribe(whileLoaded, [this, input] {
        input->SwitchToRestricted();
        // The chase first fades out and gives back the camera.
        Frame::Get().After(whileLoaded, 0.3f, [] {
            // Where the map can't be shown, the message that the preview is over is sent from
            // here. Otherwise the journey would stop in this city with restricted input.
            if (!ShowWayOnMap(MapScreenMode::RelocationAfterRoadChase))
                Message::Publish(CenterCompletedPreviewFinishedMessage{});
        });
    });
    Message::Receive<CenterCompletedPreviewFinishedMessage>().First().Subscribe(whileLoaded, [this, input] {
        input->SwitchToRegular();
        UiManager::Get().HideUiElement(Screens::MapScreen);
        VirodaMode::Get()->LoadCenter(Index() + 1);
    });
    input->SwitchToRestricted();
    // Whatever ends the journey early, the player can touch the city again.
    whileLoaded.Add(Subscription([input = Handle(input)] {
        if (input) input->SwitchToRegular();
    }));
    // Published last, when the three subscriptions are in place; an answer that came at once would
    // otherwise go unheard.
    Message::Publish(CenterCompletedMessage{Index()});
}

void CenterController::StartRoadChase() {
    // Stands in for a chase that isn't played. ProcceedCompleting waits for this message, so each
    // shortcut below has to send it, or the next city would not be reached.
    const auto pass = [] { Message::Publish(RoadChaseFinishedMessage(-1, -1)); };
    if (!HasScreen(Screens::RoadChaseScreen)) return pass();
    if (IAutoPilot::IsActive()) {
        Frame::Get().After(whileLoaded, 1, pass);
        return;
    }
    auto* next = dynamic_cast<CenterController*>(VirodaMode::Get()->GetCenter(Index() + 1));
    UiManager::Get().ShowUiElement(Screens::RoadChaseScreen, RoadChaseScreenContext{next, true, false},
                                   {.force = true, .persistent = true});
}

// ---- while it is loaded ----

ModuleController* CenterController::FindModule(dawn::RefContext context) const {
    for (const auto& module : modules) {
        if (module && module->RefContext() == context) return module.Get();
    }
    return nullptr;
}

std::vector<ModuleController*> CenterController::Modules() const {
    std::vector<ModuleController*> all;
    for (const auto& module : modules) {
        if (module) all.push_back(module.Get());
    }
    return all;
}

float CenterController::SpeedPercentValue() const {
    const auto* settings = GetEntity().GetStaticComponent<CenterAgentSpeedSettings>();
    // A watchtower that is missing or not built adds nothing. With a speedPercent of 1.2 in the
    // settings and 0.25 from the tower, the result is 1.2 * 1.25 = 1.5; without settings the base
    // is 1.
    const auto* tower = dynamic_cast<const WatchtowerModuleController*>(FindModule(Places::Module_Watchtower));
    const float hurry = tower && tower->IsBuilt() ? tower->SpeedPercent() : 0;
    return (settings ? settings->speedPercent : 1) * (1 + hurry);
}

ISurvivors* CenterController::Survivors() const { return GetEntity().GetExistingController<ISurvivors>(); }

ICurrencyData* CenterController::GetStore(Currency currency) const {
    ICurrencyData* store = nullptr;
    return localCurrency->Get(currency, store) ? store : nullptr;
}

const ResourceSkin* CenterController::GetResourceSkin(Currency currency) const {
    const ResourceSkin* own = skinSettings ? skinSettings->Find(currency) : nullptr;
    return own || !IsWaterOrOil(currency) ? own : Skin(currency);
}

bool CenterController::Get(Currency id, CurrencyIncomeInfo& value) {
    value = {};
    const auto add = [id](BigNumber& to, const CurrencyAmounts& amounts, float seconds) {
        for (const auto& one : amounts) {
            if (one.type == id) to += one.amount / seconds;
        }
    };
    for (const ModuleController* module : Modules()) {
        if (const auto* generator = As<const MainModuleController>(module)) {
            add(value.expences, generator->ConsumptionResources(1), SecondsPerHour);
        }
        const auto* garden = id == Currency::CenterFood ? As<const FoodProductionModuleController>(module) : nullptr;
        const WorkModuleController* hall = garden;
        if (!hall) hall = As<const ProductionModuleController>(module);
        if (!hall) continue;
        int working = 0;
        for (const auto& worker : hall->Workers()) working += worker && worker->Working();
        // Workers who are assigned but not at work. With 3 workers of whom 2 work, 5 slots and 4
        // of them available, income counts 3 workers, maxIncome 5, and maxAvailableIncome 4 - 1 =
        // 3.
        const int idle = hall->Workers().Count() - working;
        const float time = garden ? SecondsPerHour * 12 : hall->ProductionTime();  // people gather food twice a day
        // The caps of stores don't count here: whoever asks knows best for how long, and how much there is room for.
        const auto produced = [&](int workers) {
            return hall->ProductionProvider().ProductionResources(workers, false);
        };
        add(value.expences, hall->ConsumptionProvider().ConsumptionResources(hall->Workers().Count()), time);
        add(value.income, produced(hall->Workers().Count()), time);
        add(value.maxIncome, produced(hall->WorkSlots().Count()), time);
        add(value.maxAvailableIncome, produced(hall->AvailableWorkSlots() - idle), time);
    }
    return id == Currency::CenterFood || IsCenterResource(id);
}

bool CenterController::Get(Currency id, CurrencyFakeProductionInfo& value) {
    value = {};
    for (const ModuleController* module : Modules()) {
        // Assumes full slots, or one where a module has none, regardless of who works there. A
        // hall adds a rate per second, a food module a plain amount, so they go into different
        // fields.
        const auto* hall = As<const ProductionModuleController>(module);
        const auto* garden = As<const FoodProductionModuleController>(module);
        const WorkModuleController* work = hall ? static_cast<const WorkModuleController*>(hall) : garden;
        if (!work) continue;
        for (const auto& one :
             work->ProductionProvider().ProductionResources(std::max(work->WorkSlots().Count(), 1), true)) {
            if (one.type != id) continue;
            // The limit of 1e9 keeps each amount within an int; converting a float that doesn't
            // fit would be undefined.
            if (hall) value.fakeIncome += (one.amount / hall->ProductionTime()).AsFloat();
            else value.fakeAmount += static_cast<int>(std::min(one.amount.AsFloat(), 1e9f));
        }
    }
    return id == Currency::CenterFood || IsCenterResource(id);
}

}  // namespace dawn
