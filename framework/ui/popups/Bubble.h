#pragma once

#include "engine/canvas/Controls.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/Aligners.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// How much of a bubble's data it shows.
#define BUBBLE_MODES(X) X(MessageOnly, 0) X(TitleMessage, 1) X(TitleMessageButton, 2)
NAMED_ENUM(BubbleMode, int32_t, BUBBLE_MODES)

struct BubbleData {
    BubbleMode mode = BubbleMode::MessageOnly;
    std::string title, message;
    Callback<void()> onClick;

    static BubbleData MessageOnly(std::string message) { return {.message = std::move(message)}; }
    static BubbleData TitleMessage(std::string title, std::string message) {
        return {BubbleMode::TitleMessage, std::move(title), std::move(message), {}};
    }
    static BubbleData TitleMessageButton(std::string title, std::string message, Callback<void()> onClick) {
        return {BubbleMode::TitleMessageButton, std::move(title), std::move(message), std::move(onClick)};
    }
};

// Explains the control next to it, until the next tap:
//
//     ShowBubble(BubbleData::MessageOnly(text), AlignSettings(*button));
class Bubble : public UIElement<BubbleData>, public IPointerDownHandler, public IElementAligner {
public:
    Handle<Label> title, message;
    Handle<Label> goText;  // says that a tap leads somewhere

    void OnPointerDown(PointerEvent& event) override;
    // Places it beside the control, with an arrow that points at it.
    void Align(const AlignSettings& settings) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const BubbleData& data) override;

private:
    void PointAt(Vector2 control, AlignMode side);

    Callback<void()> onClick;
};

void ShowBubble(BubbleData data, AlignSettings settings, Callback<void(UIElementBase*)> callback = {});

// Shows a bubble when its object is tapped: what it was shown with last, or what content wrote.
class BubbleInvoker : public UIElement<BubbleData>, public IPointerClickHandler {
public:
    LocalizableText title, message;

    bool ShowsByItself() const override { return !message.IsEmpty(); }
    void OnPointerClick(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const BubbleData&) override {}
};

}  // namespace dawn
