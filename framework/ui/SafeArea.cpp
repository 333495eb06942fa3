#include "framework/ui/SafeArea.h"

#include <cmath>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

static int InUnits(float pixels) {
    const float units = Canvas::Reference.x / Screen::Get().PixelSize().x * pixels;
    return units > 0.01f ? static_cast<int>(std::floor(units)) : 0;
}

int SafeAreaUtility::TopOffset() { return InUnits(Screen::Get().PixelSize().y - Screen::Get().SafeArea().Top()); }

static float Offset() { return static_cast<float>(SafeAreaUtility::TopOffset()); }

void SafeAreaRoot::OnWake() {
    RectTransform& rect = Owner().MakeRect();
    rect.pivot = {0.5f, 0};
    rect.Stretch();
    rect.SetHeight(rect.Size().y - Offset());
}

void SafeAreaExtender::OnWake() {
    RectTransform& rect = Owner().MakeRect();
    rect.SetHeight(rect.Size().y + Offset());
}

void PixelLine::OnWake() {
    const float height = static_cast<float>(pixels) / Screen::Get().PixelsPerUnit();
    Owner().MakeRect().SetHeight(height);
    auto& wishes = Owner().GetOrAdd<LayoutElement>();
    wishes.least.y = wishes.preferred.y = height;
}
void PixelLine::Describe(Fields& fields) { FIELDS(pixels); }

void SafeAreaFitter::OnWake() { Owner().MakeRect().anchoredPosition.y -= Offset(); }

}  // namespace dawn
