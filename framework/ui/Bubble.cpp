/*
 * Fills a bubble with its texts and opens it through the UiManager, aligned to a control. A click
 * on a BubbleInvoker collects the data and calls ShowBubble; the data comes back in OnShow, which
 * also keeps the callback for a later tap on the bubble.
 */
#include "framework/ui/Bubble.h"

#include "engine/base/Fields.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void Bubble::OnShow(const BubbleData& data) {
    title->Owner().SetActive(data.mode != BubbleMode::MessageOnly);
    title->SetText(data.title);
    message->SetText(data.message);
    onClick = data.onClick;
    goText->Owner().SetActive(data.mode == BubbleMode::TitleMessageButton);
    goText->SetText("<b>" + LocalizableText{"{ui.go}"}.Localize() + " ›</b>");
    goText->color = Color::Hex(0xFFD36B);
    HideOnAnyClick(*this);
}

void Bubble::OnPointerDown(PointerEvent&) {
    // Calls a copy, since the callback may show this bubble anew and OnShow would then overwrite
    // `onClick` while it runs.
    if (const Callback<void()> called = IsShowing() ? onClick : nullptr) called();
}

void Bubble::Describe(Fields& fields) {
    fields.Add("title", title);
    fields.Add("message", message);
    fields.Add("goText", goText);
}

void ShowBubble(BubbleData data, AlignSettings settings, Callback<void(UIElementBase*)> callback) {
    UiManager::Get().ShowUiElement(UiElementInfo::Of<Bubble>(), std::move(data),
                                   {.force = true, .callback = std::move(callback), .align = std::move(settings)});
}

void BubbleInvoker::OnPointerClick(PointerEvent&) {
    // Data from the context takes precedence over the texts set here.
    if (IsShowing()) return ShowBubble(Context().Get<BubbleData>(), AlignSettings(*this));
    // A title alone opens nothing.
    if (message.IsEmpty()) return;
    const std::string text = message.Localize();
    ShowBubble(title.IsEmpty() ? BubbleData::MessageOnly(text) : BubbleData::TitleMessage(title.Localize(), text),
               AlignSettings(*this));
}

void BubbleInvoker::Describe(Fields& fields) {
    fields.Add("title", title);
    fields.Add("message", message);
}

}  // namespace dawn
