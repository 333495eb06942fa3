#include "framework/ui/RegisterUi.h"

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/Layout.h"
#include "framework/ui/Bubble.h"
#include "framework/ui/Confirmation.h"
#include "framework/ui/ElementTransition.h"
#include "framework/ui/MessageSenders.h"
#include "framework/ui/Motions.h"
#include "framework/ui/ProgressBar.h"
#include "framework/ui/RadioButtons.h"
#include "framework/ui/SafeArea.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/Shapes.h"
#include "framework/ui/SkinSwitcher.h"
#include "framework/ui/TabScroll.h"
#include "framework/ui/TechMessages.h"
#include "framework/ui/TimerText.h"

namespace dawn {

namespace {

// Gives the controls on its object more or less room: by skin, at the left, right, top and bottom. Others keep what
// there is.
class LayoutGroupSkinReactor : public Behaviour, public ISkinReactor {
public:
    struct Padding {
        float left = 0, right = 0, top = 0, bottom = 0;
        void Describe(Fields& fields) { FIELDS(left, right, top, bottom); }
    };
    std::vector<Padding> paddings;

    void ActivateSkin(int index) override {
        auto* group = Owner().Get<LayoutGroup>();
        if (!group || index < 0 || index >= static_cast<int>(paddings.size())) return;
        const Padding& room = paddings[static_cast<size_t>(index)];
        group->left = room.left, group->right = room.right, group->top = room.top, group->bottom = room.bottom;
    }
    void Describe(Fields& fields) override { FIELDS(paddings); }
};

}  // namespace

void RegisterUi(Types& types) {
    types.Add<AnyClickAtAllReactor>();
    types.Add<BubbleInvoker>();
    types.Add<ButtonMessageSender>();
    types.Add<CircleGraphic>();
    types.Add<ElementTransition>();
    types.Add<GradientGraphic>();
    types.Add<LoopingMotion>();
    types.Add<ProgressBar>();
    types.Add<RadialProgressBar>();
    types.Add<RadioButton>();
    types.Add<RadioButtonsGroup>();
    types.Add<SafeAreaExtender>();
    types.Add<SafeAreaFitter>();
    types.Add<SkinReactor>();
    types.Add<LayoutGroupSkinReactor>();
    types.Add<SkinSwitcher>();
    types.Add<TabScroll>();
    types.Add<TimerText>();
    RegisterConfirmations(types);
    RegisterTechMessages(types);
}

}  // namespace dawn
