/*
 * Makes screens that come by themselves wait until the town has been quiet, and lets one through a
 * visit. `ShowUnasked` with a screen type wraps the caller's condition and callback in its own
 * watch for the screen being seen; both overloads then pass through `OnceAVisit`, which adds the
 * rules that all requests share. These rest on one `Visit` and one `Permission` that the frame
 * owns, and a session start resets the visit. A setting per screen type holds 1 from when its
 * request is due until it is seen, so that a later visit can ask again.
 */
#include "framework/scenarios/Unasked.h"

#include "engine/canvas/Canvas.h"
#include "engine/frame/Frame.h"
#include "engine/system/Device.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"

namespace dawn {

namespace {

double Now() { return Frame::Get().Time(TimeKind::Unscaled); }

std::string KeyOf(UiElementType screen) { return "HeldBack" + std::string(NameOf(screen)); }

struct Visit {
    Visit() {
        ServicesRegistry::Get<IGameCycle>()->OnSessionStart().Subscribe(life, [this] {
            hadScreen = false;
            townSeconds = 0;
        });
        UiManager::Get().OnAfterShow().Subscribe(life, [this](const Handle<UIElementBase>& shown) {
            lastChange = Now();
            if (shown && WasHeldBack(shown->Type())) Device::Get().settings.Set(KeyOf(shown->Type()), 0);
        });
        UiManager::Get().OnAfterHide().Subscribe(life, [this] { lastChange = Now(); });
    }
    // Asked in each frame in which something waits and the player is free: at first the town belongs to him.
    bool IsQuiet() {
        const double now = Now(), step = now - std::exchange(lastLook, now);
        // A long step means that nobody asked in between, so it isn't counted: after 20 s inside
        // another screen, 0 is added. Storing `lastLook` each time keeps several waiting requests
        // from counting the same moment twice.
        if (step < 0.5) townSeconds += step;
        return townSeconds >= 5 && now - lastChange >= 1;
    }
    bool hadScreen = false;
    double lastChange = Now(), lastLook = 0, townSeconds = 0;
    Lifetime life;
};
Visit& This() { return Frame::Get().Own<Visit>(); }

struct Permission {
    bool isGiven = true;
};

UiCommand OnceAVisit(UiCommand command) {
    command.persistent = true;
    command.condition = [&visit = This(), isDue = std::move(command.condition)] {
        // The caller's condition is asked before `hadScreen`, so a request that comes too late for
        // this visit is still noted as held back. `IsQuiet` comes last, as asking it counts time.
        return IsUnaskedAllowed() && (!isDue || isDue()) && !visit.hadScreen && IsPlayerFree() && visit.IsQuiet();
    };
    command.callback = [&visit = This(), answer = std::move(command.callback)](UIElementBase* shown) {
        if (shown) {
            visit.hadScreen = true;
            IgnoreFirstTaps(*shown);
        }
        if (answer) answer(shown);
    };
    return command;
}

}  // namespace

void ShowUnasked(UiElementType screen, Value context, UiCommand command) {
    struct Waiting {
        bool isSeen = false;
        Lifetime life;
    };
    // The condition below shares ownership. The subscription gets a bare pointer, since a shared
    // one inside its own `life` would keep both alive for good.
    const auto waiting = std::make_shared<Waiting>();
    UiManager::Get().OnAfterShow().Subscribe(
        waiting->life, [waiting = waiting.get(), screen, context](const Handle<UIElementBase>& shown) {
            // An object counts on whichever screen shows it; any other context is ignored and the
            // type decides.
            if (!shown || !(context.Is<Object>() ? shown->Context() == context : shown->Type() == screen)) return;
            waiting->isSeen = true;
            Device::Get().settings.Set(KeyOf(screen), 0);
        });
    // The request gets its own token below, so the caller's is chained to it: cancelling either
    // ends `life`.
    if (command.cancel) {
        command.cancel->Add(Subscription([waiting = std::weak_ptr(waiting)] {
            if (const auto request = waiting.lock()) request->life.End();
        }));
    }
    command.cancel = CancellationToken(waiting->life);
    command.condition = [screen, waiting, isDue = std::move(command.condition), answer = command.callback] {
        if (waiting->isSeen) {
            waiting->life.End();
            if (answer) answer(nullptr);
            return false;
        }
        if (isDue && !isDue()) return false;
        if (!WasHeldBack(screen)) Device::Get().settings.Set(KeyOf(screen), 1);
        return true;
    };
    UiManager::Get().ShowUiElement(screen, std::move(context), OnceAVisit(std::move(command)));
}
void ShowUnasked(UiElementInfo screen, Value context, UiCommand command) {
    UiManager::Get().ShowUiElement(std::move(screen), std::move(context), OnceAVisit(std::move(command)));
}

void IgnoreFirstTaps(UIElementBase& shown) {
    constexpr float Glance = 0.4f;
    CanvasGroup& group = shown.Owner().GetOrAdd<CanvasGroup>();
    group.interactable = false;
    Frame::Get().After(shown.UntilDestroyed(), Glance, [&group] { group.interactable = true; }, TimeKind::Unscaled);
}

void AllowUnasked(bool isAllowed) { Frame::Get().Own<Permission>().isGiven = isAllowed; }
bool IsUnaskedAllowed() { return Frame::Get().Own<Permission>().isGiven; }
bool CanShowUnasked() { return !This().hadScreen && IsUnaskedAllowed(); }
bool WasHeldBack(UiElementType screen) { return Device::Get().settings.Get(KeyOf(screen), 0) == 1; }

}  // namespace dawn
