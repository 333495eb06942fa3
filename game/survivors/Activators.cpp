/*
 * Brings figures to life at a module while they are wanted there, and lets them hang around.
 * Initialize listens to the activity status, and the first true starts Activate, which builds the
 * figure, places it and hands it to the brain. Deactivate ends all that and removes the figure.
 * ModuleManagerActivator uses this path for the hero who manages a module: he appears once his
 * card has a level and the module is built.
 */
#include "game/survivors/Activators.h"

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "engine/models/figures/FigureModel.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/movement/Doors.h"
#include "game/cards/CharacterCard.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/survivors/HangAround.h"
#include "game/survivors/VirodaAgent.h"

namespace dawn {

void AgentActivator::Describe(Fields& fields) {
    EntityBehaviour::Describe(fields);
    FIELDS(agentConfig, outdoors, hangAroundBehaviour);
}

// Places set in content win; otherwise those of the module are looked up on first use and kept.
HangAroundBehaviour& AgentActivator::Places() {
    if (!hangAroundBehaviour)
        hangAroundBehaviour = PlacesOf<HangAroundBehaviour>(*GetEntity().MainController<ModuleController>());
    return *hangAroundBehaviour;
}

Task<bool> AgentActivator::Initialize(CancellationToken) {
    enabled.Renew();
    ActivityStatus().Subscribe(enabled, [this](bool isWanted) {
        // Only the first true builds a figure. A later false does not remove it; that takes
        // Deactivate, which also resets `isActive`.
        if (isWanted && !std::exchange(isActive, true)) (void)Activate(enabled);
    });
    return Task<bool>::From(true);
}

Task<> AgentActivator::Activate(CancellationToken whileEnabled) {
    const EntityBuilder* blueprint = EntityBuilder::Find(agentConfig);
    if (!blueprint) co_return;
    (void)blueprint->Settings<InitializedComponent>();  // without it nobody is to be seen
    Entity* entity = DimensionsUtility::GetDimension(DimensionName::GameTemp).CreateEntity(blueprint);
    const Handle<CommonAgentController> figure = entity->MainController<CommonAgentController>();
    if (!figure) throw InvalidCast(entity->ToString() + " is no CommonAgentController");
    figure->SetInitialPosition({Places().ArrivalPoint(), {}, ICenter::Current()->CenterObject()});
    co_await figure->Initialize(whileEnabled);
    // The figure may have been destroyed during the wait, which leaves the handle empty.
    if (!figure) co_return;
    // Deactivate cannot remove this figure, as `agent` is not set yet, so it is destroyed here.
    if (whileEnabled.IsCancelled()) {
        EntityDisableUtility::DisableAndDestroy(*figure);
        co_return;
    }
    agent = figure;
    if (auto* handler = figure->GameObject()->Get<BaseOutdoorsHandler>()) handler->SetOutdoors(outdoors);
    OnAgentActivated(*figure);
    // Applies the wish that ToggleAgentActivation noted while there was no figure.
    ToggleAgentActivation(hangsAround);
}

void AgentActivator::Deactivate() {
    // Cancels an Activate that is still waiting, and ends the listening to the status. Initialize
    // has to be called again for a new figure.
    enabled.Renew();
    isActive = false;
    if (agent) EntityDisableUtility::DisableAndDestroy(*agent);
}

void AgentActivator::ToggleAgentActivation(bool activate) {
    hangsAround = activate;
    if (!agent) return;
    if (!activate) return agent->Brain().StopBrain();
    agent->Brain().StartBrain();
    agent->Brain().ReviewTask(std::make_shared<HangAroundTask>(Places(), 9999));
}

// ---- heroes ----

void ModuleManagerActivator::AddWhereMissing(ModuleController& module) {
    SceneObject* scene = module.GameObject();
    const ICharacterCard* manager = module.ManagerInfo().Manager();
    if (!scene || !manager || scene->Get<ModuleManagerActivator>()) return;
    // Who manages several is at the first of them.
    if (ModuleManagersUIConfig::FindModule(manager->ID()) != &module) return;
    const auto* figure = Assets::Get().Find<EntityBuilder>("HeroFigure");
    if (!figure) return;
    // The config is set while the activator is being added, as Initialize below may need it for
    // the figure at once.
    auto& added = scene->Add<ModuleManagerActivator>(
        [figure](ModuleManagerActivator& activator) { activator.agentConfig = AssetId(figure->Id()); });
    added.SetEntity(module.GetEntity());
    module.GetEntity().LinkController(added.shared_from_this());
    (void)added.Initialize({});
}

Stream<bool> ModuleManagerActivator::ActivityStatus() {
    const auto& module = *GetEntity().MainController<ModuleController>();
    // A new manager or a new level of the module prompts a fresh look at all the conditions.
    return Merge(module.ManagerInfo().ManagerChanged(), module.Level().Stream().AsUnit()).Select([&module](Unit) {
        const ICharacterCard* manager = module.ManagerInfo().Manager();
        return manager && manager->Level() >= 1 && module.IsBuilt();
    });
}

void ModuleManagerActivator::OnAgentActivated(CommonAgentController& figure) {
    auto& module = *GetEntity().MainController<ModuleController>();
    const auto* card = dynamic_cast<const CharacterCard*>(module.ManagerInfo().Manager());
    auto* model = figure.GameObject()->GetHereOrBelow<FigureModel>(true);
    if (card && model) {
        model->picture = Assets::Get().Find<Sprite>(card->Config().picture.guid);
        // At home nobody needs a weapon, but a claw is a hand.
        model->isArmed = ICenter::Current()->EventId() || model->Look().tool == FigureTool::Claw;
    }
    // The module hears of the figure even when there was no card or model to dress it with.
    module.OnManagerActivated(figure);
}

}  // namespace dawn
