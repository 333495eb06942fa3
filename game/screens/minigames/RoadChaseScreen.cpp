/*
 * Runs a road chase from showing to leaving. OnShow takes the context and starts Play, which
 * brings up the scene of the target center, ties the truck's health to the screen and then awaits
 * the run. A RoadChaseFinishedMessage hides the screen; if none came, OnLeft may have to publish
 * one. Both go by hasResult, so that the end isn't told twice.
 */
#include "game/screens/minigames/RoadChaseScreen.h"

#include "engine/frame/Seen.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/Scenario.h"
#include "framework/ui/popups/Notifications.h"
#include "game/city/CenterController.h"
#include "game/minigames/road/RoadChaseBehaviour.h"
#include "game/minigames/road/RoadChaseService.h"

namespace dawn {

void RoadChaseScreen::OnShow() {
    context =
        Context().Is<RoadChaseScreenContext>() ? Context().Get<RoadChaseScreenContext>() : RoadChaseScreenContext();
    if (!context.targetCenter) context.targetCenter = As<CenterController>(ICenter::Current());
    hasResult = false;
    MiniGameScreen::OnShow();
    // Subscribed before Play starts, so that no end of the run is missed.
    Message::Receive<RoadChaseFinishedMessage>().Subscribe(showing, [this] {
        hasResult = true;
        Hide();
    });
    Start(showing, [this](CancellationToken cancel) { return Play(cancel); });
}

Task<> RoadChaseScreen::Play(CancellationToken cancel) {
    auto* road = context.targetCenter
                     ? context.targetCenter->GetEntity().GetExistingController<CenterRoadChaseController>()
                     : nullptr;
    const CenterRoadChaseSettings* settings = road ? road->Settings() : nullptr;
    const Handle<SceneObject> scene = co_await ShowScene(settings ? &settings->sceneTemplate : nullptr, cancel);
    auto* run = scene ? scene->Get<RoadChaseBehaviour>() : nullptr;
    // Without a scene or waves the screen closes again, and OnLeft still tells whoever waits.
    if (!run || !settings->waves) co_return Hide();
    if (ICenter::Current()->IsCompleted()) WaitWhileUnseen();
    run->truck->CurrentHealth().Subscribe(showing, [this, run](float now) {
        ShowHealth(now, run->truck->MaxHealth());
        if (now > 0) return;
        if (!context.isImmortal) return run->FinishGame();
        ShowSuccess(LocalizableText{"{road.patched}"}.Localize());
        // The refill waits for the next frame, because this code runs inside the notification of
        // the very health it would change.
        Frame::Get().Next(showing, [run] { run->truck->health->Setup(run->truck->maxHealth); });
    });
    // Who can't lose can't stay there for ever, either.
    if (IAutoPilot::IsActive()) run->PlayAutomatically();
    else if (context.isImmortal) run->PlayAutomatically(8);
    Reveal();
    co_await run->Activate(*settings->waves, settings->startDialogue.Get(), *controlArea, cancel);
}

// Nobody lives behind him any more, so all time may stand still. A city that goes on doesn't wait for a chase.
void RoadChaseScreen::WaitWhileUnseen() {
    IsSeen().Subscribe(showing, [](bool isSeen) { Frame::Get().SetTimeScale(isSeen ? 1 : 0); });
    // If the showing ended while nobody was looking, the scale would stay at 0 and hold up the
    // whole game.
    showing.Add(Subscription([] { Frame::Get().SetTimeScale(1); }));
}

// The way to the next city must go on, whatever has ended the chase.
void RoadChaseScreen::OnLeft() {
    const bool isAwaited = !context.canExitManually && !std::exchange(hasResult, true);
    // Cleared before the message goes out, so that a listener who opens another chase at once
    // doesn't get its context wiped.
    context = {};
    if (isAwaited) Message::Publish(RoadChaseFinishedMessage(-1, -1));
}

}  // namespace dawn
