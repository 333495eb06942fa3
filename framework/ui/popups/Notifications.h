#pragma once

#include <string>

#include "framework/assets/SpriteLoader.h"

// A short word over whatever is open: that something worked, or why it can't be done. It goes by itself.
//
//     ShowWarning(notEnoughWorkers.Localize());
namespace dawn {

void ShowSuccess(std::string message);
void ShowWarning(std::string message);
void ShowError(std::string message);
void ShowNotification(SpriteSource icon, std::string message);

}  // namespace dawn
