#include "framework/core/TypeAlias.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/narrative/NarrativeModule.h"

namespace dawn {

// Such a building in the city's scene. Its scaffolding may stand until the player has taken what the level brings, and
// no sign asks for a building: the story does.
class NarrativeConstructionBehaviour : public ModuleBehaviour {
public:
    struct ConstructingState {
        bool hideBuiltState = false;            // behind the scaffolding, when the player saw it put up
        bool visibleAfterConstructing = false;  // until the level rises
        void Describe(Fields& fields) { FIELDS(hideBuiltState, visibleAfterConstructing); }
    };
    std::vector<ConstructingState> constructing;  // by level; the last one goes on

    Task<bool> Initialize(CancellationToken cancel) override {
        isHidden = false;
        const auto& module = Story();
        auto initializing = ModuleBehaviour::Initialize(cancel);
        module.IsConstructing().Changes().Subscribe(initialized, [this](bool isConstructing) {
            isHidden = isConstructing && State().hideBuiltState;
            UpdateLook();
        });
        return initializing;
    }
    void Describe(Fields& fields) override {
        ModuleBehaviour::Describe(fields);
        FIELDS(constructing);
    }

protected:
    float Scaffolding() const override {
        const auto& module = Story();
        const bool isWaiting = !module.IsConstructing() && module.NarrativeState() != ENarrativeState::Construction;
        return isWaiting && State().visibleAfterConstructing ? 0.2f : ModuleBehaviour::Scaffolding();
    }
    bool IsBuildingHidden() const override { return isHidden; }
    Sprite* SignOfSite() const override { return nullptr; }

private:
    NarrativeModuleController& Story() const { return *GetEntity().MainController<NarrativeModuleController>(); }
    ConstructingState State() const {
        if (constructing.empty()) return {};
        const int level = Story().VisualLevel();
        return constructing[static_cast<size_t>(std::clamp(level, 0, static_cast<int>(constructing.size()) - 1))];
    }
    bool isHidden = false;
};

void RegisterNarrativeConstruction(Types& types) { types.Add<NarrativeConstructionBehaviour>(45022); }

}  // namespace dawn
