#include "game/survivors/AgentEffects.h"

#include "game/effects/EffectsDatabase.h"
#include "game/modules/LivingModule.h"
#include "game/survivors/VirodaAgent.h"

namespace dawn {

void ShowReceivedResource(Lifetime& life, EffectTarget place, const SingleCurrencyInstance& received, float delay) {
    Frame::Get().After(life, delay, [place, received] {
        EffectsDatabase::Get().resourceReceived.Show(place, Context()
                                                                .Add(ContextProperty::BigNumber, received.amount)
                                                                .Add(ContextProperty::SpriteSource, Icon(received.type)));
    });
}

void ShowReceivedStat(Lifetime& life, EffectTarget place, const StatAmount& received, float delay) {
    Frame::Get().After(life, delay, [place, received] {
        const StatSkin& skin = StatSkins::Of(received.type);
        EffectsDatabase::Get().statReceived.Show(place, Context()
                                                            .Add(ContextProperty::BigNumber, received.amount)
                                                            .Add(ContextProperty::Color, skin.color)
                                                            .Add(ContextProperty::SpriteSource, skin.Icon()));
    });
}

std::vector<CanvasEffectInstance> ShowStatChanges(VirodaAgentController& agent, const std::vector<StatAmount>& needs, float seconds) {
    std::vector<CanvasEffectInstance> shown;
    for (const StatAmount& need : needs) {
        if (need.amount <= 0) continue;
        CanvasEffectInstance effect(EffectsDatabase::Get().agentStatChangeInfo, agent.GameObject());
        effect.Show(Context().Add(ContextProperty::StatChange, need.type).Add(ContextProperty::Duration, seconds));
        shown.push_back(effect);
    }
    return shown;
}

}  // namespace dawn
