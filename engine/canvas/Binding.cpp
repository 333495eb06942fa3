#include "engine/canvas/Binding.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Widgets.h"

namespace dawn {

void BindWidgets(Behaviour& owner) {}

}  // namespace dawn
