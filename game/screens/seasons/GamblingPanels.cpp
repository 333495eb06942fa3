/*
 * Runs the season's gambling board: a ring of slots, buttons to play and reroll, and a main reward
 * paid for with the event's currency. A play takes the winner from the model at once, then builds
 * a sequence of lights that leads to it, and the prize is claimed when that sequence ends.
 * GamblingPanel holds the board and the sequence, shows the other panels and blocks its buttons
 * while the light runs. Hiding it or quitting the game kills the sequence, which brings the claim
 * forward.
 */
#include "game/screens/seasons/GamblingPanels.h"

#include "engine/canvas/Layout.h"
#include "engine/frame/Frame.h"
#include "engine/random/Picks.h"
#include "framework/core/MessageService.h"
#include "framework/session/IGameCycle.h"
#include "framework/ui/UiManager.h"
#include "game/offers/OfferScreenIds.h"
#include "game/seasons/SeasonSkins.h"

namespace dawn {

// ---- the ring ----

void GamblingSlotPanel::OnShow(SlotModel& slot) {
    slot.OnRewardInfo().Subscribe(showing, [this, &slot] { rewardPanel->Show(slot.RewardInfo().AsRewardInfo()); });
    SetClaimed(slot.Claimed());
    DressForSeason(Owner(), showing);
    selected->Owner().SetActive(false);
}

// Lets the light come and go.
void GamblingSlotPanel::TriggerSelection(float seconds, bool playSound) {
    if (playSound) selectSound.Play();
    // The light may come back while an earlier tween is still fading it. That tween would fight
    // over the alpha and switch the image off on completing, so it goes first. SetTarget below is
    // what lets it be found here.
    KillTweensOf(*selected);
    selected->Owner().SetActive(true);
    selected->color = selected->color.WithAlpha(0);
    // The seconds are those of one way, and the two loops go up and back: 0.1 keeps the light on
    // for 0.2.
    To([this] { return selected->color.a; }, [this](float alpha) { selected->color.a = alpha; }, 1, seconds)
        .SetEase(Ease::OutQuad)
        .SetLoops(2, LoopMode::BackAndForth)
        .SetTime(TimeKind::Unscaled)
        .SetTarget(Handle<Mortal>(selected.Get()))
        .OnComplete([this] { selected->Owner().SetActive(false); })
        .Play(showing);
}

void GamblingSlotPanel::Describe(Fields& fields) { FIELDS(rewardPanel, skinSwitcher, selected, selectSound); }

void GamblingSlotPanelsLayout::OnShow(const ItemsToShow& shown) {
    // The base has to run first, since it provides the panels that are placed below.
    PanelsLayout::OnShow(shown);
    // Along the edge of a square, from its upper left corner on.
    const std::vector<GamblingSlotPanel*> panels = Panels();
    const auto count = static_cast<float>(panels.size());
    // A side holds a quarter of the slots, rounded up, plus the corner that begins the next side.
    // With 12 slots a cell is 1/4 wide and the lower anchors range over 3/4, so neighbours just
    // touch.
    const float cell = 1 / (std::ceil(count / 4) + 1), length = 1 - cell;
    for (size_t i = 0; i < panels.size(); ++i) {
        // The whole part of the way is the side, the rest is how far along it. Of 12 slots, number
        // 4 has way 1.33: a third down the right side. The way stays below 4, so side + 1 reaches
        // at most the fifth corner, which repeats the first and closes the ring.
        const float way = 4 * static_cast<float>(i) / count, along = way - std::floor(way);
        const Vector2 corners[] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}, {0, 1}};
        const auto side = static_cast<size_t>(way);
        const Vector2 at = corners[side] * (1 - along) + corners[side + 1] * along;
        // Takes the panel out of the automatic layout, which would otherwise compete with the
        // anchors set here.
        panels[i]->Owner().GetOrAdd<LayoutElement>().ignored = true;
        RectTransform& rect = panels[i]->Owner().MakeRect();
        rect.anchorMin = at * length;
        rect.anchorMax = rect.anchorMin + Vector2{cell, cell};
        rect.pivot = {0.5f, 0.5f};
        rect.anchoredPosition = {};
        // The anchors already span the cell, so this is relative to it: 8 less in width and
        // height, a margin of 4 on each edge.
        rect.sizeDelta = {-8, -8};
    }
}

// ---- the main rewards ----

void GamblingRewardPanel::OnShow(GamblingModel& board) {
    Data(Currency::EventGamblingResource)->Amount().Subscribe(showing, [this, &board] { Refresh(board); });
    // A claim can bring up another main reward, so the picture, the price and the drop rate button
    // are set anew with the count. A change of the currency alone needs only Refresh.
    board.ClaimedRewardsCount().Subscribe(showing, [this, &board] {
        const auto info = board.CurrentReward().rewardInfo.AsRewardInfo();
        reward->Show(info);
        dropRateButton->Owner().SetActive(dynamic_cast<const ChestRewardInfo*>(info.get()) != nullptr);
        claimButton->Show(PriceInfo(board.ClaimRewardCost(), [this, &board] { board.ClaimReward(&reward->Owner()); })
                              .WithSpendContext(CurrencySpendContext::Ignore())
                              .WithNotEnoughAction([] {}));
        Refresh(board);
    });
    dropRateButton->Clicks().Subscribe(showing, [&board] {
        // Asked for at the click, not captured, because the current reward changes with each
        // claim.
        const auto info = board.CurrentReward().rewardInfo.AsRewardInfo();
        if (const auto* chest = dynamic_cast<const ChestRewardInfo*>(info.get())) {
            UiManager::Get().ShowUiElement(UiElementInfo::Of<GamblingChestDropRateScreen>(),
                                           const_cast<ChestConfig*>(chest->config.Get()), {.force = true});
        }
    });
}

void GamblingRewardPanel::Refresh(const GamblingModel& board) {
    const BigNumber amount = Data(Currency::EventGamblingResource)->Amount(), cost(board.CurrentReward().cost);
    resourceText->SetText(Format("{0}/{1}", amount, cost));
    // With 30 of 40 the bar gets 0.75; whatever is owned beyond the cost is held at 1.
    progressBar->SetValue(Clamp01((amount / cost).AsFloat()), progressBar->Value() > 0);
}

void GamblingRewardPanel::Describe(Fields& fields) {
    FIELDS(reward, progressBar, resourceText, claimButton, dropRateButton);
}

// ---- all of it ----

void GamblingPanel::OnShow() {
    const auto* service = EventGamblingService::Get();
    board = service ? service->Model().Get() : nullptr;
    // ShowSlots, Block and Play use the board without a check, so nothing that leads to them may
    // be set up before this return.
    if (!board) return Hide();
    // Listens to changes only; the first drawing is made by the call below, without the sound and
    // the flash of a reroll.
    board->AllSlots().Changes().Subscribe(showing, [this] { ShowSlots(true); });
    ShowSlots(false);
    rerollButton->Show(PriceInfo(board->RerollCost(), [this] {
                           board->Reroll(true);
                       }).WithSpendContext(CurrencySpendContext("skinable_event_reset_gamble_game")));
    playButton->Show(PriceInfo(board->PlayCost(), [this] {
                         Play();
                     }).WithSpendContext(CurrencySpendContext("skinable_event_spin_gamble_game")));
    Block(false);
    rewardPanel->Show(board);
    battlePassProgress->Show();
    ShowOffer();
    // What was won is given before the game is saved for the last time.
    ServicesRegistry::Get<IGameCycle>()->OnApplicationQuit().Subscribe(showing, [this] { sequence.Kill(); });
}

void GamblingPanel::OnHide() {
    // Comes before the panels are hidden, because ending the sequence claims the prize and hands
    // over the winning slot's object.
    sequence.Kill();
    slotPanelsLayout->Hide();
    playButton->Hide();
    rerollButton->Hide();
    rewardPanel->Hide();
    battlePassProgress->Hide();
}

void GamblingPanel::ShowSlots(bool isRedrawn) {
    slotPanelsLayout->ShowAll(board->AllSlots().Get());
    if (!isRedrawn) return;
    rerollSound.Play();
    // The slots flash silently, as the reroll sound is already played once for all of them.
    for (GamblingSlotPanel* panel : slotPanelsLayout->Panels()) panel->TriggerSelection(rerollDuration, false);
}

void GamblingPanel::ShowOffer() {
    const auto* offers = InAppsController::Current();
    const auto offer = offers && offerConfig ? offers->GetOffer(offerConfig->ProductId()) : nullptr;
    // An offer is found only where offerConfig is set, so testing the offer first also guards the
    // last condition.
    offerButton->Owner().SetActive(offer && offer->IsActive() && offer->LimitLeft() > 0 &&
                                   !offerConfig->BringsInTime().IsNothing());
    if (!offer) return;
    offer->OnFinished().Subscribe(showing, [this] { offerButton->Owner().SetActive(false); });
    offerButton->Clicks().Subscribe(
        showing, [offer] { UiManager::Get().ShowUiElement(Screens::InAppOfferPopup, offer, {.force = true}); });
}

void GamblingPanel::Block(bool isBlocked) {
    // Play needs at least one open slot to draw from, so its button stays blocked on an emptied
    // board even after the light has stopped. A reroll remains possible then.
    playButton->SetBlocked(isBlocked || board->OpenSlots().empty());
    rerollButton->SetBlocked(isBlocked);
}

// The winner is drawn first, and the light only shows it: some steps, then on to the winner, then some rounds, slower
// and slower.
void GamblingPanel::Play() {
    // The open panels are gathered before the draw, so the winner is among them whether or not the
    // draw changes its state. The light skips claimed slots.
    std::vector<Handle<GamblingSlotPanel>> panels;
    for (GamblingSlotPanel* panel : slotPanelsLayout->Panels()) {
        if (!panel->Model()->Claimed()) panels.emplace_back(panel);
    }
    const auto slot = board->Play();
    Block(true);
    // The drawn slot has to be one of these panels, since its place among them is used as an index
    // below.
    const auto shown = std::ranges::find(panels, slot.get(), [](const auto& panel) { return panel->Model().get(); });
    const size_t count = panels.size(), winner = static_cast<size_t>(shown - panels.begin());
    size_t position = 0;
    sequence = Sequence();
    // Called only while the sequence is being built, so it may refer to locals. The callback
    // inside runs later and therefore takes its own handle to the panel, which may be gone by
    // then.
    const auto light = [&](float seconds, float wait) {
        sequence.AppendCallback([panel = panels[position], seconds] {
            if (panel) panel->TriggerSelection(seconds, true);
        });
        sequence.AppendInterval(wait);
    };
    if (count > 1) {
        // Few open slots get slower and fewer first steps. By default two slots start at 0.4,
        // three at 0.2 and more at 0.1, and minIterations 1 divided by 4 or 2 leaves no first step
        // at all.
        const int hurry = count == 2 ? 4 : count == 3 ? 2 : 1;
        float interval = startInterval * static_cast<float>(hurry);
        const auto next = [&] { position = (position + 1) % count; };
        for (int i = 0; i < minIterations / hurry; ++i, next()) light(interval, interval);
        while (position != winner) {
            light(interval, interval);
            next();
        }
        // Whole rounds, so the position ends on the winner again. Each wait is one increment
        // longer than the light before it: five slots and two rounds make ten steps, with waits
        // from 0.2 up to 1.1.
        for (size_t i = 0; i < static_cast<size_t>(addCycles) * count; ++i, next()) {
            const float now = interval;
            interval += intervalIncrement;
            light(now, interval);
        }
    }
    // The last light rests on the winner, and is the only one where a single slot is open. Its
    // wait equals the way up, so the result sounds at its brightest.
    light(1, 1);
    const Handle<GamblingSlotPanel> won = panels[winner];
    sequence.AppendCallback([this, won] {
        resultSound.Play();
        if (won) won->SetClaimed(true);
    });
    // Also reached when the sequence is killed, so the prize is claimed even if the light never
    // arrives. The slot and the board are held by copies that outlast the panel's own, and the
    // buttons are freed only while the panel is showing.
    sequence.OnEnded([this, won, slot, board = board] {
        board->ClaimWon(slot, won ? &won->Owner() : nullptr);
        if (IsShowing()) Block(false);
    });
    sequence.SetTime(TimeKind::Unscaled).Play(showing);
}

void GamblingPanel::Describe(Fields& fields) {
    FIELDS(battlePassProgress, slotPanelsLayout, rewardPanel, playButton, rerollButton, offerButton, offerConfig,
           resultSound, rerollSound, rerollDuration, startInterval, intervalIncrement, minIterations, addCycles);
}

}  // namespace dawn
