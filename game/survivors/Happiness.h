#pragma once

#include <string>

#include "engine/content/Asset.h"
#include "engine/graphics/Sprite.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/entities/EntityReferences.h"
#include "framework/localization/LocalizableText.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/modules/ModuleProduction.h"

// The mood of a city: how well all needs are met. It multiplies what modules make, and survivors speak of it.
namespace dawn {

class AgentsController;

#define REPLICA_TYPES(X) X(Positive, 0) X(Negative, 1)
NAMED_ENUM(EReplicaType, int32_t, REPLICA_TYPES)

struct HappyRangeData {
    std::string Id;
    int Min = 0;  // the range goes from this percentage up to the next one
    float Multiplier = 1;
    SpriteSource Icon;

    // How much more than usual modules make, or below 0 how much less.
    int Percent() const;
    void Describe(Fields& fields);
};

// A trigger whose reason may pass before anybody speaks of it.
struct IPassingReason {
    virtual ~IPassingReason() = default;
    virtual bool IsStillSo() const = 0;
};

// Something that survivors say now and then after one of its triggers has fired.
class HappyReplicaConfig : public Asset {
public:
    std::vector<std::shared_ptr<ScenarioTrigger>> triggers;
    std::vector<LocalizableText> texts;
    int weight = 1;
    EReplicaType type = EReplicaType::Positive;
    RefContext module = RefContext::None;  // nobody talks of this module before it is built

    void Describe(Fields& fields) override;
};

struct HappySettings : SettingsComponent {
    float MaxHappyPercent = 120;
    std::vector<HappyRangeData> HappyRanges;  // from the lowest
    float RandomReplicaInterval = 60;
    std::vector<Handle<HappyReplicaConfig>> replicaConfigs;
    float ReactionDelay = 0.2f;  // the time from one survivor to the next

    const HappyRangeData& GetHappyRange(float percent) const;
    void Describe(Fields& fields) override;
};

class HappyController : public EntityController, public IProductionModifier {
public:
    // The mood of the loaded city.
    static HappyController* Current() { return ServicesRegistry::Get<HappyController>(); }

    void SetEntity(Entity& e) override;
    void Load(AgentsController& agents);
    void Unload();
    void Disable() override { Unload(); }

    float MaxHappyPercent() const { return settings->MaxHappyPercent; }
    float CurrentHappyPercent() const { return happyProgress * MaxHappyPercent(); }
    const Property<float>& HappyProgress() const { return happyProgress; }
    const Property<const HappyRangeData*>& HappyData() const { return happyData; }
    const std::vector<HappyRangeData>& HappyRanges() const { return settings->HappyRanges; }
    BigNumber GetProductionAmount(BigNumber production) const override {
        return production * happyData.Get()->Multiplier;
    }

    // Lets all survivors react, those who are near first.
    void React(EReplicaType type, Vector3 source);

private:
    struct HappyReplica {
        const HappyReplicaConfig* config;
        std::vector<std::shared_ptr<ScenarioTrigger>> triggers;
        bool isCandidate = false;  // one of its triggers has fired
    };
    void UpdateHappy();
    void WaitForTriggers(HappyReplica& replica);
    void ShowReplica();
    void FollowSupplies();

    const HappySettings* settings = nullptr;
    AgentsController* agents = nullptr;
    Property<float> happyProgress{1};
    Property<const HappyRangeData*> happyData;
    std::vector<std::unique_ptr<HappyReplica>> replicas;
    Lifetime loaded, reaction;
};

}  // namespace dawn
