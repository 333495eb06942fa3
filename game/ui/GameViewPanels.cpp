/*
 * Holds the one list that AddGameViewPanel() fills, created on the first call.
 */
#include "game/ui/GameViewPanels.h"

namespace dawn {

std::vector<GameViewPanel>& GameViewPanels() {
    static std::vector<GameViewPanel> panels;
    return panels;
}

}  // namespace dawn
