/*
 * Accompanies the construction of a module from its price to its end. Before the start a panel
 * shows costs, time and the module required, and StartConstruction turns the result of the attempt
 * into closing, the queue of builders or nothing. While construction runs, panels read the
 * module's timer ten times a second and offer to shorten it for a price or with tickets.
 * ConstructionFinishedMessage comes for any module, so those who follow a single one compare it
 * with their own, while the queue just fills its list again.
 */
#include "game/screens/modules/ConstructionPanels.h"

#include "engine/frame/Timing.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/Center.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/Production.h"
#include "game/modules/WhatIsLeft.h"

namespace dawn {

// ---- before ----

void RequiredModulePanel::OnShow(const RequiredModule& required) {
    ModuleController& module = *required.module;
    icon.LoadImmediate(module.GetPreviewPicture(required.level));
    // A higher level than required also meets it. The picture above shows the module at the
    // required level, not at its present one.
    const bool isMet = module.Level() >= required.level;
    const LocalizableText sentence{isMet ? "{modules.requiredAndMet}" : "{modules.required}"};
    requirementText->SetText(sentence.Localize({Tokens::Module(module.Name()), Tokens::Level(required.level)}));
    skinSwitcher->ActivateSkin(isMet ? 1 : 0);
    bubbleInvoker->Show(BubbleData::TitleMessage(module.Name(), module.Description()));
    // A way there is offered only while the requirement is open and there is something to go to: a
    // module that stands, or one that can be seen for construction.
    redirectButton->Owner().SetActive(!isMet && (module.IsBuilt() || module.VisibleForConstruction()));
    redirectButton->Clicks().Subscribe(showing, [required] { GoToModule(required.module.Get()); });
}

void RequiredModulePanel::Describe(Fields& fields) {
    FIELDS(icon, requirementText, skinSwitcher, redirectButton, bubbleInvoker);
}

void ModuleConstructionPanel::OnShow(ModuleController& module) {
    const CurrencyInstance price = module.ConstructionCost();
    // Has to come before UpdateState, which goes through the cost panels on show and takes the
    // redirect button away from some of them.
    ShowCosts(price);
    buildButton->Show(PriceInfo(price, [this, &module] { StartConstruction(module); }, PaidByController).WithHelp());
    // The price is taken once for the whole showing and copied into the callbacks; only the time
    // and the state are worked out again when currencies or requirements change.
    Merge(price.CurrencyChangedSub(), module.RequirementChanged()).Subscribe(showing, [this, &module, price] {
        ShowTime(module, price);
        UpdateState(module);
    });
    UpdateState(module);
}

std::string BuildTimeText(const ModuleController& module) {
    // Rounds to whole seconds but never below one: 89.6 becomes 90, and 0.3 would round to 0 and
    // becomes 1.
    return TwoSectionsTime(TimeSpan::FromSeconds(std::max(1.0f, std::round(module.ConstructionTime()))), false);
}

void ModuleConstructionPanel::ShowTime(const ModuleController& module, const CurrencyInstance& price) {
    const std::string time = BuildTimeText(module),
                      left = WhatIsLeftAfter(price, &module, module.CanStartConstruction(false));
    // A module that is not built and yet at its highest level has no next level to take a time
    // from, so the text says that it is unknown.
    const bool isUnknown = !module.IsBuilt() && module.IsMaxLevel();
    timeText->SetText(
        LocalizableText{isUnknown ? "{modules.unknown}" : "{modules.buildTime}"}.Localize({Tokens::Time(time)}) +
        (left.empty() ? "" : "\n" + left));
}

void ModuleConstructionPanel::ShowCosts(const CurrencyInstance& price) {
    const auto& amounts = price.Currencies();
    // Goes over the panels and not the currencies, so that those left from a longer price are
    // hidden. With four panels and two currencies the last two go.
    for (size_t i = 0; i < costs.size(); ++i) {
        if (i < amounts.size()) costs[i]->Show(PriceAmount{amounts[i]});
        else costs[i]->Hide();
    }
}

void ModuleConstructionPanel::UpdateState(ModuleController& module) {
    buildButton->SetBlocked(!module.CanStartConstruction(false));
    // The way to what the module makes itself would lead in a circle.
    for (const auto& cost : costs) {
        // Only a panel on show is asked for its price, since a hidden one has none from this
        // module. The lookup may also find no producer, and then the redirect button stays as it
        // is.
        const auto* made =
            cost->IsShowing()
                ? ProductionController::Current()->TryGetResource(cost->Context().Get<PriceAmount>().price->type)
                : nullptr;
        if (made && made->Module() == &module) cost->redirectButton->Owner().SetActive(false);
    }
    ModuleController* required = module.RequiredForNextLevel();
    // The check for the highest level guards NextLevel, which is read only when there is one.
    if (required && !module.IsMaxLevel()) requiredModulePanel->Show(RequiredModule{required, module.NextLevel().level});
    else requiredModulePanel->Hide();
}

void ModuleConstructionPanel::StartConstruction(ModuleController& module) {
    // Asked again at the click, because things may have changed since the button was last drawn.
    if (!module.CanStartConstruction(false)) return;
    switch (module.TryStartConstruction()) {
        // A module already under construction is treated like one just started: the surrounding
        // screen is asked to close and the sound plays.
        case ConstructionResult::AlreadyConstructing:
        case ConstructionResult::ConstructionStarted:
            SendHierarchy(*this, HideIntentionMessage{});
            constructionStartedSound.Play();
            break;
        case ConstructionResult::NotEnoughBuilders:
            // This panel stays open beneath, so the player can try again when a builder is free.
            UiManager::Get().ShowUiElement(UiElementInfo::Of<ConstructionQueuePopup>(), {}, {.force = true});
            break;
        default: break;
    }
}

void ModuleConstructionPanel::Describe(Fields& fields) {
    FIELDS(timeText);
    FIELD(costs, AtLeast(4));
    FIELDS(requiredModulePanel, buildButton, constructionStartedSound);
}

// ---- meanwhile ----

static constexpr Currency Tickets[] = {Currency::ConstructionTicketsSmall, Currency::ConstructionTicketsMedium,
                                       Currency::ConstructionTicketsBig};
// One ticket of any size is enough.
static bool HasTickets() {
    return std::ranges::any_of(Tickets, [](Currency ticket) { return Data(ticket)->Amount() > 0; });
}

void ModuleUnderConstructionPanel::OnShow(ModuleController& module) {
    // Hidden first so that ShowSpeedUp finds it not showing and sets it up for this module.
    // Otherwise an equal price left from another module would keep the button, with its old
    // action, as it was.
    speedUpButton->Hide();
    // The first city is too short for tickets.
    const ICenter* center = ICenter::Current();
    // Tickets are offered in any event, and outside events once the farthest city is past index 0.
    useTicketButton->Owner().SetActive(center->EventId() || center->Farthest().Index() > 0);
    useTicketButton->Clicks().Subscribe(showing, [&module] {
        UiManager::Get().ShowUiElement(Screens::SpeedUpConstructionPopup, &module, {.force = true});
    });
    if (center->EventId()) supportRequestPanel->Hide();
    else supportRequestPanel->Show(MySupportRequest::Create(module));
    for (Currency ticket : Tickets) {
        // Each of the three amounts is watched, but each change looks at all of them, so using up
        // one kind does not disable the button while another is left.
        Data(ticket)->Amount().Subscribe(showing, [this] { useTicketButton->SetInteractable(HasTickets()); });
    }
    // The derived panel decides whether it closes by itself; the progress is followed either way.
    if (ClosesWhenFinished()) {
        Message::Receive<ConstructionFinishedMessage>().Subscribe(showing, [this, &module](const auto& message) {
            if (message.Constructable == &module) SendHierarchy(*this, HideIntentionMessage{});
        });
    }
    // Runs on unscaled time, so progress and price stay current even if the game's own time stands
    // still.
    NowAndEvery(0.1, TimeKind::Unscaled).Subscribe(showing, [this, &module] { ShowSpeedUp(module); });
}

void ModuleUnderConstructionPanel::ShowSpeedUp(ModuleController& module) {
    const auto timer = module.ConstructionTimer();
    // Once construction has ended there may be no timer, and the last values simply stay.
    if (!timer || !module.IsConstructing()) return;
    progress->SetValue(timer->Progress());
    progressTime->SetText(UIHelper::FormatTime(timer->TimeLeft(), true));
    const SingleCurrencyInstance price = ConstructionController::Get().SpeedUpCost(module);
    // The button is set up again only when its price moves. If it stays at 12 for many ticks,
    // nothing is done until it falls to 11; only the bar and the time change at each tick.
    if (speedUpButton->IsShowing() && price.amount == speedUpPrice) return;
    speedUpPrice = price.amount;
    speedUpButton->Show(PriceInfo(price, [&module] { module.TrySpeedUpConstruction(); }, PaidByController));
}

void ModuleUnderConstructionPanel::Describe(Fields& fields) {
    FIELDS(progress, progressTime, speedUpButton, useTicketButton, supportRequestPanel);
}

static std::string LevelsOfConstruction(const ModuleController& module) {
    // The level counts as the one before construction, so a module at level 3 reads 3 › 4.
    return Format("{0} {1} › {2}", UnitWords::Current().levelShort, module.Level().Get(), module.Level() + 1);
}

void ModuleConstructingPanel::OnShow(ModuleController& module) {
    preview.LoadImmediate(module.GetPreviewPicture(module.Level()));
    nameText->SetText(module.Name());
    levelText->SetText(LevelsOfConstruction(module));
    ModuleUnderConstructionPanel::OnShow(module);
}

void ModuleConstructingPanel::Describe(Fields& fields) {
    FIELDS(preview, nameText, levelText);
    ModuleUnderConstructionPanel::Describe(fields);
}

void ConstructionQueuePopup::OnShow() {
    notSubscribedPanel->Show();
    // Captures nothing but the popup and asks the controller afresh at each run, so the copy kept
    // by the subscription never shows an old queue. The explanation appears only while no further
    // construction can start.
    auto update = [this] {
        const ConstructionController& builders = ConstructionController::Get();
        const auto& constructing = builders.ModulesConstructing();
        explanationText->Owner().SetActive(!builders.CanStartConstruction());
        emptyState->SetActive(constructing.empty());
        constructionState->ShowAll(constructing);
    };
    update();
    Message::Receive<ConstructionFinishedMessage>().Subscribe(showing, [update](const auto&) { update(); });
}

void ConstructionQueuePopup::Describe(Fields& fields) {
    FIELDS(explanationText, notSubscribedPanel, constructionState, emptyState);
}

// ---- tickets ----

void ConstructionTicketPanel::OnShow(ModuleController&) {
    // The panel depends on its ticket and not on the module it is given, so ticketCurrency must be
    // set before it is shown.
    icon.LoadImmediate(Icon(ticketCurrency));
    const int minutes = ConstructionController::Get().TicketTimeInMinutes(ticketCurrency);
    // The minus shows the time as taken off: a ticket of 30 minutes reads -30.
    timeValue->SetText(Format("{0} {1}", -minutes, UnitWords::Current().minutesPlural));
    Data(ticketCurrency)->Amount().Subscribe(showing, [this](BigNumber amount) {
        amountText->SetText("×" + amount.ToString());
        skinSwitcher->ActivateSkin(amount > 0 ? 1 : 0);
    });
}

void ConstructionTicketPanel::Describe(Fields& fields) {
    FIELDS(ticketCurrency, icon, timeValue, amountText, skinSwitcher, button);
}

void SpeedUpConstructionPopup::OnWake() {
    // Pairs panels and tickets by position, from small to big. OnShow copies these currencies into
    // its click callbacks, so they have to be in place by then.
    for (size_t i = 0; i < ticketPanels.size(); ++i) ticketPanels[i]->ticketCurrency = Tickets[i];
}

void SpeedUpConstructionPopup::OnShow(ModuleController& module) {
    preview.LoadImmediate(module.GetPreviewPicture(module.Level()));
    nameText->SetText(module.Name());
    levelText->SetText(LevelsOfConstruction(module));
    // Shared by the regular tick and by the clicks on tickets, so that a used ticket moves the bar
    // at once and not at the next tick.
    auto update = [this, &module] {
        const auto timer = module.ConstructionTimer();
        if (!timer) return;
        progress->SetValue(timer->Progress());
        progressTime->SetText(UIHelper::FormatTime(timer->TimeLeft(), true));
    };
    NowAndEvery(0.1, TimeKind::Unscaled).Subscribe(showing, update);
    Message::Receive<ConstructionFinishedMessage>().Subscribe(showing, [this, &module](const auto& message) {
        if (message.Constructable == &module) Hide();
    });
    for (const auto& panel : ticketPanels) {
        // The ticket is copied for each panel, so each button spends its own kind.
        panel->button->Clicks().Subscribe(showing, [this, &module, update, ticket = panel->ticketCurrency] {
            module.TryUseConstructionTicket(ticket);
            update();
            // Closes only when no ticket of any kind is left; while some remain, the player can go
            // on using them.
            if (!HasTickets()) Hide();
        });
    }
}

std::vector<Handle<UIElementBase>> SpeedUpConstructionPopup::Children() const {
    return {ticketPanels.begin(), ticketPanels.end()};
}

void SpeedUpConstructionPopup::Describe(Fields& fields) {
    FIELDS(preview, nameText, levelText, progress, progressTime);
    FIELD(ticketPanels, AtLeast(std::size(Tickets)));
}

}  // namespace dawn
