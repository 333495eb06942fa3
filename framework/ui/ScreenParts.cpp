#include "framework/ui/ScreenParts.h"

#include "engine/canvas/Binding.h"
#include "engine/canvas/Canvas.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/ScreenTransition.h"

namespace dawn {

void HideIntentionHandler::OnMessage(const HideIntentionMessage& message) {
    if (auto* element = Owner().Get<UIElementBase>()) element->Hide(message.mode);
}

void Purger::OnWake() {
    auto* element = Owner().Get<UIElementBase>();
    if (!element) return;
    element->Purges().Subscribe(UntilDestroyed(), [this](bool isShown) {
        const bool wasWaiting = !waiting.IsIdle();
        waiting.Renew();
        if (!isShown) Frame::Get().After(waiting, 0.3, [this] { pictures.Renew(); });
        else if (wasWaiting) pictures.Renew();
    });
}

void BuildScreen(SceneObject& object, std::shared_ptr<UIElementBase> element) {
    object.SetActive(false);
    object.MakeRect().Stretch();
    object.Add<Canvas>([](Canvas& canvas) { canvas.overridesOrder = true; });
    object.Add<CanvasGroup>();
    UIElementBase& screen = *element;
    object.Add(std::move(element));
    BindWidgets(screen);
    for (auto* part : object.GetAllHereAndBelow<UIElementBase>(true)) {
        if (part != &screen) part->Owner().SetActive(false);
    }
    object.Add<Purger>();
    if (!object.Get<IHierarchyHandler<HideIntentionMessage>>()) object.Add<HideIntentionHandler>();
    if (!object.Get<IElementHideHandler>()) object.Add<ScreenTransition>();
}

}  // namespace dawn
