#include "framework/ui/RegisterUi.h"

#include "engine/base/Types.h"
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

void RegisterUi(Types& types) {
    types.Add<AnyClickAtAllReactor>();
    types.Add<BubbleInvoker>();
    types.Add<ButtonMessageSender>();
    types.Add<CircleGraphic>();
    types.Add<ElementTransition>();
    types.Add<GradientGraphic>();
    types.Add<LoopingMotion>();
    types.Add<ProgressBar>();
    types.Add<RadioButton>();
    types.Add<RadioButtonsGroup>();
    types.Add<SafeAreaExtender>();
    types.Add<SafeAreaFitter>();
    types.Add<SkinReactor>();
    types.Add<SkinSwitcher>();
    types.Add<TabScroll>();
    types.Add<TimerText>();
    RegisterConfirmations(types);
    RegisterTechMessages(types);
}

}  // namespace dawn
