#pragma once

#include "framework/core/SequenceSSM.h"
#include "game/analytics/AnalyticsMessages.h"

// What the store and a social network do while the program starts.
namespace dawn {

struct InAppUpdateMessage : IAnalyticsMessage {
    InAppUpdateMessage(std::string flow, std::string status) : flow(std::move(flow)), status(std::move(status)) {}
    const std::string flow, status;
};

// A newer version replaces this one before the game loads. Whatever goes wrong, the game starts as it is.
StackState InAppUpdateState();

// Reports that the player came, and each time that he comes back.
void ActivateSocial();

}  // namespace dawn
