#pragma once

#include "framework/presentation/DecorPreview.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/modules/ModuleProperty.h"
#include "game/ui/PriceButton.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// Shows a piece of equipment and what it yields. Each improvement is paid and done at once; the module's level says how
// far it can go.
class ModulePropertyPanel : public UIElement<ModulePropertyController> {
public:
    SpriteLoader effectIcon;
    Handle<TargetImage> objectPicture;  // shows the piece that comes next
    Handle<Label> objectName, levelText;
    Handle<Label> effectDelta;      // says what the next level adds
    Handle<ProgressBar> progress;   // fills on the way to the next piece of equipment
    Handle<Label> nextUpgradeText;  // names that piece
    Handle<BubbleInvoker> bubbleInvoker;
    Handle<StickyPriceButton> upgradeButton;
    Handle<Label> lockedText;  // says why it can't grow now

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModulePropertyController& property) override;

private:
    void UpdateInfo(ModulePropertyController& property);
    void ShowObject(const ModulePropertyController& property);
    void ShowWhatFollows(const ModulePropertyController& property);
    const VisualInfo::ElementInfo* shownObject = nullptr;
};

}  // namespace dawn
