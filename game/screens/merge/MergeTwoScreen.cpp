/*
 * Runs the merge board's screen and its energy display. Showing the screen needs the service and
 * its energy; without either it hides again at once. The visit begins before the panels are shown,
 * and these then get the service, the board or the store to work on. What is subscribed through
 * showing lasts only until the element hides, so a new show sets it up afresh. The back button
 * closes the curtain first, and the screen hides behind it.
 */
#include "game/screens/merge/MergeTwoScreen.h"

#include "engine/canvas/Canvas.h"
#include "engine/frame/Timing.h"
#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/effects/RewardFlight.h"
#include "game/merge/MergeMessages.h"
#include "game/ui/Pointer.h"

namespace dawn {

void MergeTwoEnergyPanel::OnShow(MergeTwoService& service) {
    const MergeTwoEnergy& energy = *service.Energy();
    // The cap is read once per show and only the amount follows the stream: 30 with a cap of 100
    // gives "30/100".
    energy.Count().Subscribe(showing, [this, cap = energy.SoftCap()](BigNumber amount) {
        energyText->SetText(Format("{0}/{1}", amount, cap));
    });
    // The time left is polled four times a second, on a clock that doesn't depend on game time. At
    // zero the timer disappears.
    NowAndEvery(0.25, TimeKind::Unscaled).Subscribe(showing, [this, &energy] {
        const TimeSpan left = energy.TimeLeft();
        timerText->Owner().SetActive(left > TimeSpan());
        timerText->SetText(UIHelper::FormatTime(left, false));
    });
    FlyRewardsTo(showing, TargetType::MergeTwoEnergy, energyText->Owner());
    moreButton->Clicks().Subscribe(showing,
                                   [] { Message::Publish(NotEnoughResourceMessage{Currency::MergeTwoEnergy, 0}); });
}

void MergeTwoEnergyPanel::Describe(Fields& fields) { FIELDS(energyText, timerText, moreButton); }

MergeTwoScreen* MergeTwoScreen::Current() { return UiManager::Get().GetActiveUiElement<MergeTwoScreen>(); }

void MergeTwoScreen::OnShow() {
    MergeTwoService* service = MergeTwoService::Get();
    if (!service || !service->Energy()) return Hide();
    isLeaving = false;
    curtain.Change([] {});  // its layout lets the board appear in the dark
    service->BeginVisit();
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    gems->Show(Currency::Gems);
    energy->Show(service);
    RebuildLayout(Owner());
    board->Show(service);
    orders->Show(service);
    infoPanel->Show(board.Get());
    rewardPanel->Show(service);
    storage->Show(service);
    store->Show(&service->Level().Store());
    FlyRewardsTo(showing, TargetType::Inventory, rewardPanel->Owner());
}

void MergeTwoScreen::OnHide() {
    for (UIElementBase* part :
         std::initializer_list<UIElementBase*>{energy.Get(), gems.Get(), orders.Get(), infoPanel.Get(),
                                               rewardPanel.Get(), storage.Get(), store.Get(), board.Get()}) {
        part->Hide(TransitionMode::Force);
    }
}

// A touch that neither the board nor a button has taken. What is said of the selected thing belongs to it.
void MergeTwoScreen::OnPointerDown(PointerEvent& event) {
    if (!board->IsShowing() || event.finger != 0 || board->AllowedTiles()) return;
    if (!event.under || !event.under->GetHereOrAbove<MergeTwoInfoPanel>()) board->Select({});
}

void MergeTwoScreen::OnBackButton() {
    // Only the first press gets through: another one while the curtain closes finds isLeaving set,
    // so neither the hiding nor the analytics message is doubled. OnShow clears the flag.
    if (!IsShowing() || std::exchange(isLeaving, true)) return;
    curtain.Change([this] { Hide(TransitionMode::Force); });
    Message::Publish(MergerExitAnalyticMessage());
}

void MergeTwoScreen::ForceUnlockStorage() {
    MergeTwoService::Get()->Level().Storage().ForceUnlockStorage();
    // Showing the button again lets it take up the changed storage. The service must exist here.
    storage->Show(MergeTwoService::Get());
}

void MergeTwoScreen::ShowHelper(QuestContext context) {
    if (context == QuestContext::MergeTwoOrders) PointAtControl(orders.Get());
}

void MergeTwoScreen::Describe(Fields& fields) {
    FIELDS(closeButton, energy, gems, orders, board, infoPanel, rewardPanel, storage, store);
    fields.Add("fadeTransitionTime", curtain.transitionTime);
}

}  // namespace dawn
