#include "framework/ui/ScreenParts.h"

#include <algorithm>
#include <ranges>

#include "engine/base/Types.h"
#include "engine/binding/Binding.h"
#include "engine/binding/PanelItems.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Widgets.h"
#include "engine/frame/Frame.h"
#include "engine/input/StandsStill.h"
#include "engine/scene/RectTransform.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/ui/Companions.h"
#include "framework/ui/ElementTransition.h"
#include "framework/ui/TakenPlaces.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/WindowTransition.h"

namespace dawn {

void HideIntentionHandler::OnMessage(const HideIntentionMessage& message) {
    auto* element = Owner().Get<UIElementBase>();
    if (auto* own = As<IBackButtonHandler>(element)) own->OnBackButton();
    else if (element) element->Hide(message.mode);
}

void Purger::OnWake() {
    auto* element = Owner().Get<UIElementBase>();
    if (!element) return;
    element->Purges().Subscribe(UntilDestroyed(), [this](bool isShown) {
        const bool wasWaiting = !waiting.IsIdle();
        waiting.Renew();
        if (isShown && wasWaiting) pictures.Renew();
        if (!isShown) Frame::Get().After(waiting, 0.3, [this] { PurgeWhenGone(); });
    });
}

void ShowBadge(SceneObject& button, bool isOn) {
    SceneObject* icon = button.FindBelow("icon");
    for (const SceneObject* one = icon; icon && one != &button; one = one->Parent()) {
        if (!one->IsActiveSelf()) icon = nullptr;  // some show something else instead
    }
    SceneObject& corner = icon ? *icon : button;
    SceneObject* badge = corner.FindChild("badge");
    if (!badge && isOn) {
        badge = &Widgets::Box("badge", corner, "Badge");
        Widgets::Float(*badge, {1, 1}, icon ? Vector2{-10, -4} : Vector2{-8, -8}, {34, 34});
    }
    if (badge) badge->SetActive(isOn);
}

// Some take their time.
void Purger::PurgeWhenGone() {
    if (!Owner().IsActive()) return pictures.Renew();
    Owner().ActiveChanges().First().Subscribe(waiting, [this] { pictures.Renew(); });
}

void HideOnBackButton::ComeToTheTop() {
    auto* input = ServicesRegistry::Get<InputController>();
    if (!input) return;
    input->RemoveBackButtonHandler(*this);
    input->AddBackButtonHandler(*this);
}

void HideOnBackButton::OnElementHidden(UIElementBase&, TransitionMode) {
    if (auto* input = ServicesRegistry::Get<InputController>()) input->RemoveBackButtonHandler(*this);
}

// As long as it stays, the next press is meant for it as well.
void HideOnBackButton::OnBackButton() {
    auto& element = *Owner().Get<UIElementBase>();
    if (auto* own = As<IBackButtonHandler>(&element); own && element.Info()->ClosesOnBack()) own->OnBackButton();
    else if (element.Info()->ClosesOnBack()) SendHierarchyFrom(&Owner(), HideIntentionMessage{});
    if (element.IsShowing()) ComeToTheTop();
}

// What leaves the back button to others, such as a notification or what a lesson says, leaves them taps as well.
bool HideOnTapBeside::IsCovered() const {
    for (const auto& open : UiManager::Get().ActiveElements() | std::views::reverse) {
        if (open.Get() == Owner().Get<UIElementBase>()) return false;
        if (!open->Info()->allowOther || open->Info()->ClosesOnBack()) return true;
    }
    return false;
}

// What lies over the window when it is pressed, such as a bubble, goes first. And whoever presses in the moment in
// which it comes, or turns to something else, has not seen that yet, and means what was there before.
void HideOnTapBeside::OnEnable() {
    const auto isNew = [this] {
        constexpr double Moment = 0.4;
        seenAt = Frame::Get().UnscaledTime() + Moment;
    };
    isNew();
    if (auto* screen = Owner().Get<UIElementBase>()) screen->Purges().Subscribe(WhileEnabled(), isNew);
    wasCovered = true;  // a quick tap is over before the next update
    Frame::Get().On(FrameStep::Update).Subscribe(WhileEnabled(), [this] {
        const bool isUnseen = Frame::Get().UnscaledTime() < seenAt;
        if (Input::Get().DidPointerGoDown()) wasCovered = IsCovered() || isUnseen;
        if (!Input::Get().IsPointerDown()) wasCovered = isUnseen;
    });
}

// Who swipes there, or taps what a lesson says, means something else. The city's own words are out of focus.
void HideOnTapBeside::OnPointerClick(PointerEvent& event) {
    const Canvas* canvas = Owner().Get<Canvas>();
    const SceneObject* cover = canvas && canvas->ShowsWorldBehind() ? &Owner() : nullptr;
    const bool isSwipe = Distance(event.position, event.pressPosition) > 2 * Input::Get().DragThreshold();
    if (isSwipe || LiesUnderWords(Screen::Get().FromPixel(event.position), cover)) return;
    if (wasCovered || IsCovered() || event.under != &Owner()) return;
    SendHierarchyFrom(&Owner(), HideIntentionMessage{});
}

// What answers a tap at the press of this frame, if there was one.
static const Behaviour* PressedPart() {
    const SceneObject* pressed = Input::Get().JustPressed();
    return pressed ? As<const Behaviour>(pressed->GetHereOrAbove<IPointerClickHandler>()) : nullptr;
}

// Whoever has opened one wants to go on: a tap beside it closes it, unless it goes by itself.
static bool ClosesOnAnyClick(UIElementBase& screen) {
    return ShapeOf(screen) == PanelShape::Bubble && !screen.Owner().Get<AutoHide>();
}

// One that explains what lies in another goes first, unless the press is for something beside them all.
static bool StaysForTheNextPress(const UIElementBase& element, const Behaviour* pressed) {
    const auto open = UiManager::Get().ActiveElements();
    if (open.empty() || open.back().Get() == &element || !ClosesOnAnyClick(*open.back())) return false;
    return !pressed || As<const HideOnTapBeside>(pressed) || std::ranges::any_of(open, [pressed](const auto& one) {
        return ClosesOnAnyClick(*one) && pressed->Owner().IsBelow(one->Owner());
    });
}

void HideOnAnyClick(UIElementBase& element) {
    Frame::Get().On(FrameStep::Update).Subscribe(element.Showing(), [&element] {
        if (!Input::Get().DidAnythingGoDown()) return;
        const Behaviour* pressed = PressedPart();
        const bool isOwn = pressed && pressed->Owner().IsBelow(element.Owner());
        if (!isOwn && !StaysForTheNextPress(element, pressed)) element.Hide();
    });
}

// The parts of an element appear when they are shown, unless they need nobody for that.
static void Bind(UIElementBase& element) {
    BindWidgets(element);
    for (auto* part : element.Owner().GetAllHereAndBelow<UIElementBase>(true)) {
        if (part != &element && !part->ShowsByItself()) part->Owner().SetActive(false);
    }
}

UIElementBase& BuildPanel(std::shared_ptr<UIElementBase> panel, SceneObject& parent) {
    SceneObject& object = SceneObject::Create(Types::NameFor(typeid(*panel)), &parent);
    object.SetActive(false);
    object.MakeRect();
    UIElementBase& added = *panel;
    object.Add(std::move(panel));
    Bind(added);
    return added;
}

void BuildScreen(SceneObject& object, std::shared_ptr<UIElementBase> element) {
    object.SetActive(false);
    object.MakeRect().Stretch();
    object.Add<Canvas>([](Canvas& canvas) { canvas.overridesOrder = true; });
    object.Add<CanvasGroup>();
    object.Add<StandsStill>();
    UIElementBase& screen = *element;
    object.Add(std::move(element));
    Bind(screen);
    // Its own, or the one that its frame has.
    for (Button* button : object.GetAllHereAndBelow<Button>(true)) {
        const std::string& name = button->Owner().Name();
        if (name != "close" && name != "closeButton") continue;
        const bool canClose = screen.Info()->closesOnBack.value_or(true);
        button->Owner().SetActive(canClose);
        // Beside a sheet, a wide window has the world, which gets the tap itself.
        const bool isWindow = object.FindChild("window") != nullptr;
        const bool hasUseForTaps = As<IPointerClickHandler>(&screen);
        if (canClose && isWindow && !hasUseForTaps) object.GetOrAdd<HideOnTapBeside>();
        button->Clicks().Subscribe(button->UntilDestroyed(),
                                   [button] { SendHierarchy(*button, HideIntentionMessage{}); });
    }
    if (ClosesOnAnyClick(screen)) {
        screen.Purges().Subscribe(screen.UntilDestroyed(), [&screen](bool isShown) {
            if (isShown) HideOnAnyClick(screen);
        });
    }
    object.Add<Purger>();
    if (!object.Get<IHierarchyHandler<HideIntentionMessage>>()) object.Add<HideIntentionHandler>();
    if (!screen.Info()->allowOther || screen.Info()->ClosesOnBack()) object.Add<HideOnBackButton>();
    const auto own = object.GetAll<ElementTransition>();
    if (std::ranges::any_of(own, [](const ElementTransition* one) { return one->SwitchesOff(); })) return;
    if (object.FindChild("window")) object.Add<WindowTransition>();
    else object.Add<ElementTransition>();
}

}  // namespace dawn
