#include "framework/ui/RegisterUi.h"

#include "engine/base/Types.h"
#include "framework/ui/ElementTransition.h"
#include "framework/ui/SafeArea.h"

namespace dawn {

void RegisterUi(Types& types) {
    types.Add<ElementTransition>();
    types.Add<SafeAreaExtender>();
    types.Add<SafeAreaFitter>();
}

}  // namespace dawn
