#pragma once

#include "game/modules/ModuleProperty.h"

namespace dawn {

// A module that needs no rules of its own.
class GenericModuleController : public ModuleController {
public:
    const IResourceSkin& ResourceSkin() const override { return skin; }

protected:
    std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int) override {
        return std::make_shared<SimpleEffectInfo>(PropertyEffectType::Rest);
    }

private:
    const DummyResourceSkin skin;
};

// Survivors hurry more when it is well equipped.
class WatchtowerModuleController : public ModuleController {
public:
    // The share by which they run faster than without it.
    float SpeedPercent() const;
    void SetEntity(Entity& e) override;
    const IResourceSkin& ResourceSkin() const override { return Property0()->EffectSkin(); }

protected:
    void PrimeInitialization() override;
    std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int index) override;

private:
    float SpeedFactor() const;
    CanvasEffectInstance wallDefenceInfo;
};

}  // namespace dawn
