/*
 * Runs the screens that open on a module: one to build or upgrade it, one for a module that is
 * built, and the generator's variant of the latter. ModuleScreen::OnShow does the common part, so
 * the derived screens call it first and then fill in their own panels. Subscriptions made in
 * OnShow are tied to `showing`, while the arrows and the upgrade button are wired once in OnWake
 * and ask for the current module at each tap. Quest help goes from ShowHelper to the virtual
 * ControlFor, where a derived screen answers its own contexts and leaves the rest to its base.
 * RegisterModuleScreens pairs the classes with the ids by which UiManager opens them.
 */
#include "game/screens/modules/ModuleScreens.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/ScrollView.h"
#include "engine/input/Handlers.h"
#include "engine/input/QuickTaps.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/buttons/ButtonActions.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/ModulesLoop.h"
#include "game/screens/modules/CenterManagementScreen.h"
#include "game/screens/modules/ConstructionPanels.h"
#include "game/screens/modules/FocusOnModule.h"
#include "game/screens/modules/ManagerPanel.h"
#include "game/screens/modules/NarrativeScreen.h"
#include "game/screens/modules/NuancesPanel.h"
#include "game/screens/modules/ResidentsPanels.h"
#include "game/ui/Pointer.h"

namespace dawn {

// ---- the head of all of them ----

static float UpgradeProgress(const ModuleController& module) {
    // The property that is furthest along decides, because a single one at its cap or last level
    // is enough to fill the bar. With 0.4 and 0.7 the result is 0.7; once either is capped it is
    // 1.
    float most = 0;
    const auto properties = module.PropertiesForUpgraded();
    for (const auto& property : properties) {
        if (property->IsCappedLevel() || property->IsMaxLevel()) return 1;
        most = std::max(most, property->CapProgress());
    }
    // With no property left to raise, nothing holds the module back, so the bar is full.
    return properties.empty() ? 1 : most;
}

void ModuleHeaderPanel::OnShow(ModuleController& module) {
    icon.LoadImmediate(module.CommonSettings().icon);
    nameText->SetText(module.Name());
    bubbleInvoker->Show(BubbleData::TitleMessage(module.Name(), module.Description()));
    // Level 0 leaves the text empty. The wording is picked anew on each call, so reaching the last
    // level changes the phrase and not just the number.
    module.Level().Subscribe(showing, [this, &module](int level) {
        const LocalizableText text{module.IsMaxLevel() ? "{modules.lastLevel}" : "{modules.level}"};
        levelText->SetText(level > 0 ? text.Localize({Tokens::Level(level)}) : "");
    });
    // Before the module is built and after its last level there is no next level to fill towards.
    progress->Owner().SetActive(module.IsBuilt() && !module.IsMaxLevel());
    bool isFirst = true;
    // StartWith makes the bar fill at once, without waiting for a property to be upgraded. The
    // second argument of SetValue is false on that first run and true on later ones; the lambda is
    // mutable because it flips its own copy of isFirst.
    module.PropertiesUpgraded().StartWith({}).Subscribe(showing, [this, &module, isFirst]() mutable {
        progress->SetValue(UpgradeProgress(module), !std::exchange(isFirst, false));
    });
}

void ModuleHeaderPanel::Describe(Fields& fields) { FIELDS(icon, nameText, levelText, progress, bubbleInvoker); }

void ModuleScreen::OnShow(ModuleController& module) {
    // While the screen shows, it is the quest helper that others find in the registry, and their
    // requests arrive in ShowHelper.
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    // The last module may have been read to its end.
    if (auto* body = Owner().GetHereOrBelow<ScrollView>()) {
        // Stopped first, because a scroll that is still gliding would carry the body away from the
        // position set next.
        body->Stop();
        body->SetNormalizedPosition({0, 1});
    }
    // Only a change closes the screen, not the state it opens with. That is why a module already
    // under construction can be shown, and why derived screens may read IsConstructing() once in
    // OnShow.
    module.IsConstructing().Changes().Subscribe(showing, [this] { Hide(); });
    FocusOnModule(showing, module);
}

void ModuleScreen::OnHide() {
    // When one module screen gives way to another, the focus on the city must stay. It is given up
    // only when no module screen is showing any more.
    if (!UiManager::Get().IsShowing<ModuleScreen>()) LeaveModule(Module());
}

void ModuleScreen::ShowHelper(QuestContext context) { PointAtControl(ControlFor(context)); }

// The last resort of the overrides in the derived screens. Null means that the context has no
// control here.
Behaviour* ModuleScreen::ControlFor(QuestContext context) const {
    return context == QuestContext::VirodaSkill ? manager->skillPanel.Get() : nullptr;
}

void ModuleScreen::Describe(Fields& fields) { FIELDS(header, manager); }

// ---- to build and to upgrade ----

static std::string WhatNextLevelBrings(const ModuleController& module) {
    // A module at level 3 is asked for the caps of level 4. A property whose cap goes from 10 to
    // 15 gives a line with 15; one whose cap stays at 10 is left out.
    const int next = module.Level() + 1;
    std::string lines;
    for (const auto& property : module.Properties()) {
        const int most = property->LevelCapAt(next);
        if (most <= property->LevelCap()) continue;
        // A property may have no name for its present level, and then the name of its effect
        // stands in. `name` can refer to this string, so it has to live as long.
        const std::string equipment = property->Name(property->Level());
        const std::string& name = equipment.empty() ? property->EffectSkin().Name() : equipment;
        lines += "\n" + LocalizableText{"{modules.upTo}"}.Localize({Tokens::Name(name), Tokens::Level(most)});
    }
    // Without any raised cap even the heading is dropped, and the caller takes the empty result as
    // a sign to show the plain description.
    return lines.empty() ? "" : LocalizableText{"{modules.levelBrings}"}.Localize({Tokens::Level(next)}) + lines;
}

void ModuleScreen_NotBuilt::OnShow(ModuleController& module) {
    ModuleScreen::OnShow(module);
    // Gains are listed only for a built module with a level still to come. A new module, a
    // finished one and a level that raises no cap all show the module's description.
    const std::string brings = module.IsBuilt() && !module.IsMaxLevel() ? WhatNextLevelBrings(module) : "";
    description->SetText(brings.empty() ? module.Description() : brings);
    // The cast gives null for a module that is not a work module. Such modules, and work modules
    // that are already built, show no product.
    const auto* work = dynamic_cast<const WorkModuleController*>(&module);
    if (work && !module.IsBuilt()) {
        const IResourceSkin& made = work->ResourceSkin();
        const LocalizableText makes{"{modules.makes}"};
        product->Show(Figure{made.Icon(), makes.Localize({Tokens::Name(made.Name())}), ResourceBubble(&made, module)});
    } else {
        product->Hide();
    }
    const bool isConstructing = module.IsConstructing();
    // Both panels are forced away first, so that nothing from the previous showing stays beside
    // the one chosen below.
    constructionPanel->Hide(TransitionMode::Force);
    underConstructionPanel->Hide(TransitionMode::Force);
    if (isConstructing) underConstructionPanel->Show(&module);
    else constructionPanel->Show(&module);
    if (auto* generator = dynamic_cast<MainModuleController*>(&module)) unlockedModules->Show(generator);
    else unlockedModules->Hide();
}

void ModuleScreen_NotBuilt::Describe(Fields& fields) {
    ModuleScreen::Describe(fields);
    FIELDS(description, product, unlockedModules, constructionPanel, underConstructionPanel);
}

// ---- a module that is built ----

// The equipment that keeps the module from growing: the piece that is nearest to its last level in this one.
static const ModulePropertyController& NearestProperty(const ModuleController& module) {
    // The list must not be empty, since the iterator found is dereferenced straight away. Of two
    // properties with equal progress the earlier one is taken.
    const auto properties = module.PropertiesForUpgraded();
    return **std::ranges::max_element(properties, {}, [](const auto& one) { return one->CapProgress(); });
}

namespace {
// Also hears of taps on a button that is off.
struct TapListener : Behaviour, IPointerClickHandler {
    // Set while the component is being added, so that it is in place before the first tap.
    Callback<void()> onTap;
    void OnPointerClick(PointerEvent&) override { onTap(); }
};
}  // namespace

void ModuleScreen_Built::OnWake() {
    // The lambdas call Module() at the tap and don't keep a module, because the same screen is
    // shown again for its neighbours.
    previousButton->Clicks().Subscribe(UntilDestroyed(), [this] { ShowNeighbour(ModulesLoop::Previous(Module())); });
    nextButton->Clicks().Subscribe(UntilDestroyed(), [this] { ShowNeighbour(ModulesLoop::Next(Module())); });
    for (const auto& arrow : {previousButton, nextButton}) arrow->Owner().Add<QuickTaps>();
    moduleUpgrade->Clicks().Subscribe(UntilDestroyed(), [this] { OpenModuleUpgrade(*Module()); });
    moduleUpgrade->Owner().Add<TapListener>([this](TapListener& listener) {
        listener.onTap = [this] {
            // A button that is on is served by its Clicks() handler above. Without this return one
            // tap would both open the upgrade and move the pointer.
            if (moduleUpgrade->IsInteractable()) return;
            // Relies on OnShow giving panel i the property i. The size is checked later because a
            // module may have more properties than the screen has panels.
            const auto index = static_cast<size_t>(NearestProperty(*Module()).Index());
            // This tap would end it again.
            Frame::Get().Next(showing, [this, index] {
                if (index < properties.size()) PointAtControl(properties[index]->upgradeButton.Get());
            });
        };
    });
}

void ModuleScreen_Built::ShowNeighbour(ModuleController* neighbour) {
    // Null and the module itself are ignored, so a lone module is not shown over again.
    if (neighbour && neighbour != Module()) Show(neighbour);
}

void ModuleScreen_Built::OnShow(ModuleController& module) {
    ModuleScreen::OnShow(module);
    const bool hasNeighbour = ModulesLoop::HasAdjacentModule(&module);
    previousButton->Owner().SetActive(hasNeighbour);
    nextButton->Owner().SetActive(hasNeighbour);

    const auto& all = module.Properties();
    // With three panels and two properties the third panel is hidden. Properties beyond the last
    // panel are not shown.
    for (size_t i = 0; i < properties.size(); ++i) {
        if (i < all.size()) properties[i]->Show(all[i]);
        else properties[i]->Hide(TransitionMode::Force);
    }
    // The button depends on the level, on whether an upgrade is allowed and on the currencies it
    // costs. A change in any of them redraws the whole button.
    Merge(module.Level().Stream().AsUnit(), module.CanBeUpgraded().Stream().AsUnit(),
          module.ConstructionCost().CurrencyChangedSub())
        .Subscribe(showing, [this, &module] { ShowUpgradeButton(module); });
    const auto& settings = module.CommonSettings();
    if (settings.playSoundWhenScreenOpened) settings.moduleSound.Play();
    if (!module.IsConstructing()) return;
    // An upgrade that runs is what he came for, unless he has gone on to the next building by then.
    const bool isMain = Type() == Screens::MainModule_Built;
    // The token ends with this showing, so a request still waiting is dropped when the screen is
    // closed or moves on.
    UiManager::Get().ShowUiElement(isMain ? Screens::MainModule_Upgrade : Screens::ModuleScreen_NotBuilt, &module,
                                   {.force = true, .persistent = true, .cancel = CancellationToken(showing)});
}

void ModuleScreen_Built::OnHide() {
    ModuleScreen::OnHide();
    // The property panels are not among Children(), and OnShow shows them one by one, so they are
    // hidden by hand here.
    for (const auto& panel : properties) panel->Hide();
}

// Names the same property that a tap on the disabled button points at, so text and pointer agree.
// With a level cap of 10 it asks for level 10.
static std::string WhatIsMissing(const ModuleController& module) {
    const ModulePropertyController& nearest = NearestProperty(module);
    const std::string name = nearest.Name(nearest.Level());
    return LocalizableText{"{modules.firstUpgrade}"}.Localize(
        {Tokens::Facility(name.empty() ? nearest.EffectSkin().Name() : name), Tokens::Level(nearest.LevelCap())});
}

void ModuleScreen_Built::ShowUpgradeButton(ModuleController& module) {
    moduleUpgrade->Owner().SetActive(!module.IsMaxLevel());
    moduleUpgrade->SetInteractable(module.CanBeUpgraded());
    const bool isConstructing = module.IsConstructing();
    // The badge asks for more than the button does: no construction may be running, and the module
    // must be able to start one now.
    ShowBadge(moduleUpgrade->Owner(), module.CanBeUpgraded() && !isConstructing && module.CanStartConstruction(true));
    // A running construction is tested first and so hides the other two texts. What is missing is
    // worked out only when an upgrade is not allowed.
    moduleUpgrade->SetText(isConstructing           ? LocalizableText{"{modules.buildersAtWork}"}.Localize()
                           : module.CanBeUpgraded() ? LocalizableText{"{modules.nextLevel}"}.Localize()
                                                    : WhatIsMissing(module));
}

std::vector<Handle<UIElementBase>> ModuleScreen_Built::Children() const {
    return {header, stats, kitchen, storage, workers, totemsPanel, dorm, extraWork, nuances, manager};
}

// Whatever else a quest needs of the module, it must be there first.
Behaviour* ModuleScreen_NotBuilt::ControlFor(QuestContext context) const {
    // Points at the first visible cost that is an item. If there is none, the search goes on below
    // as for other contexts.
    if (context == QuestContext::MergeTwoRequirement) {
        for (const auto& cost : constructionPanel->costs) {
            if (cost->IsShowing() && cost->Context().Get<PriceAmount>().Item()) return cost.Get();
        }
    }
    Behaviour* other = ModuleScreen::ControlFor(context);
    return other ? other : constructionPanel->buildButton.Get();
}

Behaviour* ModuleScreen_Built::ControlFor(QuestContext context) const {
    switch (context) {
        case QuestContext::UpgradeModule: return moduleUpgrade.Get();
        // Shares the button of the first property.
        case QuestContext::EventStars:
        case QuestContext::Property1: return properties[0]->upgradeButton.Get();
        case QuestContext::Property2: return properties[1]->upgradeButton.Get();
        case QuestContext::AssignWorker: return workers->assignButton.Get();
        case QuestContext::HydrateAgents: return dorm.Get();
        case QuestContext::Alchemy: return kitchen->alchemyButton.Get();
        default: return ModuleScreen::ControlFor(context);
    }
}

void ModuleScreen_Built::Describe(Fields& fields) {
    FIELDS(previousButton, nextButton, header, stats, kitchen, storage);
    // ControlFor reads the first two panels without checking the size, so there must be at least
    // two.
    FIELD(properties, AtLeast(2));
    FIELDS(workers, dorm, extraWork, nuances, totemsPanel, manager, moduleUpgrade);
}

std::vector<Handle<UIElementBase>> ModuleScreen_Oil_Built::Children() const {
    auto all = ModuleScreen_Built::Children();
    // These go right after the header, which the base list has to keep in first place.
    all.insert(all.begin() + 1, {vent, temperature});
    return all;
}

void ModuleScreen_Oil_Built::OnShow(ModuleController& module) {
    ModuleScreen_Built::OnShow(module);
    const auto* skins = ServicesRegistry::Get<ModuleSkinService>();
    // The button needs both a registered service and skins for this module.
    skinsButton->Owner().SetActive(skins && skins->SkinsOf(module));
    skinsButton->Clicks().Subscribe(showing, [this, &module] {
        Hide();
        UiManager::Get().ShowUiElement(Screens::ModuleSkinScreen, &module);
    });
}

void ModuleScreen_Oil_Built::Describe(Fields& fields) {
    FIELDS(skinsButton, vent, temperature);
    ModuleScreen_Built::Describe(fields);
}

// Opens a module of the loaded city, as a tap on its building does.
class ShowModuleButton : public ButtonAction {
public:
    dawn::RefContext moduleRefContext{};

    void Describe(Fields& fields) override {
        ButtonAction::Describe(fields);
        FIELDS(moduleRefContext);
    }

private:
    void OnClick() override {
        const ICenter* city = ICenter::Current();
        // The module is looked up at each tap. With no city loaded, or no such module in it, the
        // tap does nothing.
        if (ModuleController* module = city ? city->FindModule(moduleRefContext) : nullptr) OnBuildingTapped(*module);
    }
};

void RegisterModuleScreens(Types& types) {
    types.Add<CardSkillPopup>();
    types.Add<ConstructionQueuePopup>();
    types.Add<HospitalPopup>();
    types.Add<KitchenNuancesPopup>();
    types.Add<ShowModuleButton>();
    RegisterModuleSteps(types);
    AddScreen<ModuleScreen_NotBuilt>(types, Screens::ModuleScreen_NotBuilt);
    AddScreen<ModuleScreen_Built>(types, Screens::ModuleScreen_Built);
    // ModuleScreen_Built::OnShow compares its own type with this id to choose which upgrade screen
    // to open, so the generator has to stay registered under it.
    AddScreen<ModuleScreen_Oil_Built>(types, Screens::MainModule_Built);
    AddScreen<MainModuleUpgradeScreen>(types, Screens::MainModule_Upgrade);
    AddScreen<NarrativeModuleUpgradeScreen>(types, Screens::NarrativeModule_Upgrade);
    AddScreen<ModuleSkinScreen>(types, Screens::ModuleSkinScreen);
    types.Add<CenterManagementIndicator>();
    AddScreen<CenterManagementScreen>(types, Screens::CenterManagement);
    AddScreen<SpeedUpConstructionPopup>(types, Screens::SpeedUpConstructionPopup);
}

}  // namespace dawn
