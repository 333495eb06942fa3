/*
 * Runs two screens: one takes a building with a story through its levels, the other lets the
 * player try on and choose the looks of a module. The story screen is laid out for the state found
 * in OnShow and closes at the first change of that state, while ShowConstruction handles the part
 * where costs are handed over one by one. On the skin screen a tapped tile sends a
 * ModuleSkinChosen message up to the screen, which previews the look and rebuilds its tiles in
 * Refresh. Both screens focus on the module when shown and leave it when hidden.
 */
#include "game/screens/modules/NarrativeScreen.h"

#include "engine/frame/Timing.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/Center.h"
#include "game/modules/WhatIsLeft.h"
#include "game/screens/modules/ConstructionPanels.h"
#include "game/screens/modules/FocusOnModule.h"

namespace dawn {

// ---- a building with a story ----

void NarrativeModuleCostPanel::OnShow(const NarrativeModuleCostContext& cost) {
    costPanel->Show(PriceAmount{cost.currency});
    // May be null for a currency without a skin, and then the paid panel has an empty name.
    const IResourceSkin* made = ProductionOrResourceSkin(cost.currency->type);
    paidPanel->Show(Figure{Icon(cost.currency->type), "✔️ " + cost.currency->amount.ToString(), ResourceBubble(made),
                           made ? made->Name() : ""});
    // The cost is copied into the lambda, so its shared pointer keeps the currency alive for the
    // later calls. Each call sets both panels, the skin and the button together, so that either
    // the price or the paid mark shows, never both.
    const auto refresh = [this, cost] {
        const bool isThere = cost.controller && cost.controller->HasResource(*cost.currency);
        costPanel->Owner().SetActive(!isThere);
        paidPanel->Owner().SetActive(isThere);
        skin->ActivateSkin(isThere ? 1 : 0);
        // The button is there only while this part is still owed and the player can pay it.
        spendButton->Owner().SetActive(!isThere && cost.currency->CanSpend());
    };
    // Two things can change the panel: what the player owns and what the module has already
    // received.
    cost.currency->CurrencyChangedSub().Subscribe(showing, refresh);
    cost.controller->OnSpendResource().Subscribe(showing, refresh);
    refresh();
    spendButton->Clicks().Subscribe(showing, [cost] {
        // Only a refusal is handled here, by announcing the type and amount that were lacking.
        // Showing the part as paid is left to refresh.
        if (cost.controller && !cost.controller->SpendResource(*cost.currency)) {
            Message::Publish(NotEnoughResourceMessage{cost.currency->type, cost.currency->amount});
        }
    });
}

void NarrativeModuleCostPanel::Describe(Fields& fields) { FIELDS(costPanel, paidPanel, spendButton, skin); }

void NarrativeModuleUpgradeScreen::OnShow(NarrativeModuleController& module) {
    // At the last level there is no next one to preview or pay for, so the screen closes before
    // anything is subscribed.
    if (module.IsMaxLevel()) return Hide();
    // What follows reads the state just once, so a change of either value makes the screen
    // outdated. First() lets only the earliest change close it, even if both values change
    // together.
    Merge(module.IsConstructing().Changes().AsUnit(), module.NarrativeState().Changes().AsUnit())
        .First()
        .Subscribe(showing, [this] { Hide(); });
    FocusOnModule(showing, module);
    titleText->SetText(module.Name());
    // Shows what is to come: at level 2 it is the picture of level 3.
    modulePreview.LoadImmediate(module.GetPreviewPicture(module.Level() + 1));
    const bool isWaiting = module.NarrativeState() != ENarrativeState::Construction;
    // Outside the construction state the story of the current step is told; during it the module's
    // description is enough.
    story->SetText(isWaiting ? module.CurrentInfo().story.Localize() : module.Description());
    const RewardInfos rewards = AsRewardInfos(module.CurrentRewards());
    if (rewards.empty()) rewardLayout->Hide(TransitionMode::Force);
    else rewardLayout->ShowAll(rewards);

    // Each of the two buttons belongs to one state, so at most one is visible, and neither while
    // the building is to be constructed.
    claimButton->Owner().SetActive(module.NarrativeState() == ENarrativeState::ClaimReward);
    startScenarioButton->Owner().SetActive(module.NarrativeState() == ENarrativeState::StartScenario);
    // IsTelling() is polled here. Unscaled time keeps the check running even when game time is
    // slowed or stopped.
    NowAndEvery(1, TimeKind::Unscaled).Subscribe(showing, [this, &module] {
        startScenarioButton->SetInteractable(!module.IsTelling());
        tellingText->Owner().SetActive(module.IsTelling());
    });
    claimButton->Clicks().Subscribe(showing, [&module] { module.ClaimRewardAndNextLevel(); });
    // The module is held by a handle that is tested after Hide(), so the scenario starts only if
    // the module is still there by then.
    startScenarioButton->Clicks().Subscribe(showing, [this, target = Handle<NarrativeModuleController>(&module)] {
        Hide();
        if (target) target->StartScenario();
    });
    ShowConstruction(module);
}

void NarrativeModuleUpgradeScreen::ShowConstruction(NarrativeModuleController& module) {
    // There are three cases: nothing to build hides this whole part, a running construction shows
    // its own panel, and otherwise the costs are laid out for paying.
    const bool isToBuild = module.NarrativeState() == ENarrativeState::Construction;
    const bool isPaying = isToBuild && !module.IsConstructing();
    if (isToBuild && module.IsConstructing()) underConstructionPanel->Show(&module);
    else underConstructionPanel->Hide(TransitionMode::Force);
    build->Owner().SetActive(isPaying);
    timeText->Owner().SetActive(isPaying);
    // Null when no other module is required, and also when nothing is being paid for; the panel is
    // hidden in both cases.
    ModuleController* required = isPaying ? module.RequiredForNextLevel() : nullptr;
    if (!required) requiredModulePanel->Hide(TransitionMode::Force);
    // Everything below, subscriptions included, is for the paying case only.
    if (!isPaying) return costs->Hide(TransitionMode::Force);

    std::vector<NarrativeModuleCostContext> parts;
    const CurrencyInstance cost = module.ConstructionCost();
    // A cost of two currencies gives two panels, and each is paid for by its own button.
    for (const auto& one : cost.Currencies()) parts.push_back({one, &module});
    costs->ShowAll(parts);
    const auto refresh = [this, &module, cost, required] {
        if (required) requiredModulePanel->Show(RequiredModule{required, module.NextLevel().level});
        std::string left;  // each part is brought by itself
        for (const auto& one : cost.Currencies()) {
            // Parts already handed over are skipped, and the first one that yields a text wins. If
            // the first part is paid and the second is not, the line speaks of the second.
            if (left.empty() && !module.HasResource(*one)) left = WhatIsLeftAfter(*one);
        }
        timeText->SetText(LocalizableText{"{modules.buildTime}"}.Localize({Tokens::Time(BuildTimeText(module))}) +
                          (left.empty() ? "" : "\n" + left));
        build->SetInteractable(module.CanStartConstruction(true));
    };
    // The same refresh serves parts handed over, currencies gained or spent, and changes in what
    // the level requires.
    module.OnSpendResource().Subscribe(showing, refresh);
    Merge(cost.CurrencyChangedSub(), module.RequirementChanged()).Subscribe(showing, refresh);
    refresh();
    build->Clicks().Subscribe(showing, [this, &module] {
        // A successful start only plays the sound here; the screen closes through the
        // IsConstructing() subscription made in OnShow. Without a free builder the queue popup
        // opens, and other results do nothing.
        switch (module.TryStartConstruction()) {
            case ConstructionResult::NotEnoughBuilders:
                return UiManager::Get().ShowUiElement(UiElementInfo::Of<ConstructionQueuePopup>(), {}, {.force = true});
            case ConstructionResult::ConstructionStarted: return constructionStartedSound.Play();
            default: return;
        }
    });
}

void NarrativeModuleUpgradeScreen::OnHide() {
    if (Context().Is<NarrativeModuleController>()) LeaveModule(Context().Get<NarrativeModuleController>());
}

void NarrativeModuleUpgradeScreen::Describe(Fields& fields) {
    FIELDS(titleText, modulePreview, story, rewardLayout, costs, requiredModulePanel, timeText, underConstructionPanel,
           build, claimButton, tellingText, startScenarioButton, constructionStartedSound);
}

// ---- looks ----

void ModuleSkinPanel::OnShow(const ModuleSkinTile& tile) {
    selectedOutline->SetActive(tile.isSelected);
    // A tile without a config stands for looks still to come. It must return here, because the
    // lines below read the config.
    if (!tile.config) {
        title->SetText(LocalizableText{"{skins.soon}"}.Localize());
        picture.LoadImmediate(comingSoon);
        skin->ActivateSkin(0);
        button->Clicks().Subscribe(showing, [] { ShowWarning(LocalizableText{"{skins.soon.about}"}.Localize()); });
        return;
    }
    title->SetText(tile.config->title.Localize());
    picture.LoadImmediate(tile.config->picture);
    // Being worn is tested before being unlocked, so the worn look gets 2, another unlocked one 1
    // and a locked one 0.
    skin->ActivateSkin(tile.isActive ? 2 : tile.isUnlocked ? 1 : 0);
    // The panel does not mark itself as selected. It reports the choice, and the screen's Refresh
    // shows all tiles anew.
    button->Clicks().Subscribe(showing,
                               [this, config = tile.config] { SendHierarchy(*this, ModuleSkinChosen{config}); });
}

void ModuleSkinPanel::Describe(Fields& fields) { FIELDS(picture, title, button, skin, selectedOutline, comingSoon); }

void ModuleSkinScreen::OnShow(ModuleController& module) {
    auto* service = ServicesRegistry::Get<ModuleSkinService>();
    // Refresh dereferences the service and the module's skins without a check, so the screen must
    // not go on without them.
    if (!service || !service->SkinsOf(module)) return Hide();
    FocusOnModule(showing, module);
    selected = service->ActiveSkin(module);
    useButton->Clicks().Subscribe(showing, [this, service] {
        // The tiles are redrawn only if the look was really applied, since that changes which one
        // is worn.
        if (selected && service->TryApply(*selected)) Refresh();
    });
    Refresh();
}

void ModuleSkinScreen::OnMessage(const ModuleSkinChosen& message) {
    // A second tap on the selected look would only repeat the preview.
    if (selected == message.config) return;
    selected = message.config;
    // A preview does not make the look the active one; that takes the use button and TryApply.
    if (auto* service = ServicesRegistry::Get<ModuleSkinService>()) service->Preview(selected.Get());
    Refresh();
}

void ModuleSkinScreen::Refresh() {
    const auto& module = *Context().Get<ModuleController>();
    const auto& service = *ServicesRegistry::Get<ModuleSkinService>();
    const ModuleSkinConfig* active = service.ActiveSkin(module);
    std::vector<ModuleSkinTile> tiles;
    for (const auto& config : service.SkinsOf(module)->skinConfigs) {
        // Empty entries in the config list are skipped.
        if (config) tiles.push_back({config, config == selected, config == active, service.IsUnlocked(*config)});
    }
    // A tile without a config closes the list, so three looks give four tiles, the last announcing
    // that more will come.
    tiles.emplace_back();
    layout->ShowAll(tiles);
    const bool isUnlocked = selected && service.IsUnlocked(*selected);
    // Locked looks can be selected and previewed but not used, and the one already worn needs no
    // applying.
    useButton->SetInteractable(isUnlocked && selected != active);
    aboutText->SetText(LocalizableText{isUnlocked ? "{skins.about}" : "{skins.locked}", ""}.Localize());
}

// What was only tried on comes off.
void ModuleSkinScreen::OnHide() {
    if (auto* service = ServicesRegistry::Get<ModuleSkinService>()) service->Preview(nullptr);
    if (Context().Is<ModuleController>()) LeaveModule(Context().Get<ModuleController>());
}

void ModuleSkinScreen::Describe(Fields& fields) { FIELDS(layout, aboutText, useButton); }

}  // namespace dawn
