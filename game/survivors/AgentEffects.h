#pragma once

#include "framework/presentation/Effects.h"
#include "game/modules/IVirodaAgent.h"
#include "game/resources/CurrencyInstance.h"

// What one sees over survivors, their equipment and their homes.
namespace dawn {

class VirodaAgentController;

// Shows "+12" with the resource's picture, rising from that place.
void ShowReceivedResource(Lifetime& life, EffectTarget place, const SingleCurrencyInstance& received, float delay);
void ShowReceivedStat(Lifetime& life, EffectTarget place, const StatAmount& received, float delay);

// Shows, while he eats or rests, which needs are being met, and how far. The signs go with the instances.
std::vector<CanvasEffectInstance> ShowStatChanges(VirodaAgentController& agent, const std::vector<StatAmount>& needs,
                                                  float seconds);
struct StatChangeInfo {
    StatType type = StatType::Temperature;
    float from = 0, to = 0;  // of 100
};

}  // namespace dawn
