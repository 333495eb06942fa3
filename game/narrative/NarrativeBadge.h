#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/effects/city/ModuleBadges.h"

namespace dawn {

class NarrativeModuleController;

// The sign over a building with a story. It stays to be seen: something can be brought, or a reward or a tale waits.
class NarrativeModuleInfoEffectHandler : public ModuleBadge {
public:
    enum Skin { Nothing, Waiting, CanBring, ToClaim };
    Handle<SkinSwitcher> skinSwitcher;
    Handle<ProgressBar> constructionProgress;
    Handle<Label> constructionTimeLeft;
    Handle<Button> bring, gift;  // open the building, too

    void OnRelease() override;
    void Describe(Fields& fields) override;

protected:
    void OnInGame(ModuleController& module) override;

private:
    static Skin SkinOf(const NarrativeModuleController& module);

    Lifetime level;
};

}  // namespace dawn
