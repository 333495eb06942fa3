#include "engine/frame/Timing.h"
#include "engine/models/figures/FigureModel.h"
#include "framework/core/TypeAlias.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/narrative/NarrativeModule.h"

namespace dawn {

// Such a building in the city's scene. Its scaffolding may stand until the player has taken what the level brings, and
// no sign asks for a building: the story does.
class NarrativeConstructionBehaviour : public ModuleBehaviour {
public:
    struct ConstructingState {
        bool hideBuiltState = false;            // hidden behind the scaffolding, when the player saw it put up
        bool visibleAfterConstructing = false;  // the scaffolding stays until the level rises
        void Describe(Fields& fields) { FIELDS(hideBuiltState, visibleAfterConstructing); }
    };
    std::vector<ConstructingState> constructing;  // by level; the last entry holds for all further ones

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

// A film in the dark. It flickers, and so do all who sit before it.
class FilmLight : public Behaviour {
public:
    float reach = 16;
    Color dark = Color::Hex(0x4A5488), bright{1.5f, 1.55f, 1.7f, 1};

    void Describe(Fields& fields) override {
        Behaviour::Describe(fields);
        FIELD(reach, AtLeast(0));
        FIELDS(dark, bright);
    }

protected:
    void OnEnable() override {
        NowAndEvery(0.12, TimeKind::Unscaled).Subscribe(WhileEnabled(), [this] { Flicker(); });
    }
    void OnDisable() override {
        for (const auto& one : std::exchange(lit, {})) {
            if (!one) continue;
            one->own.colors.Remove("_TintColor");
            one->own.numbers.Remove("_Glow");
        }
    }

private:
    void Flicker() {
        // Scenes of different length, and within them each picture a little different.
        const float scene = 0.5f + 0.5f * Sin(static_cast<float>(++pictures / 9) * 2.4f);
        const float strength = 0.55f + 0.3f * scene + 0.15f * Sin(static_cast<float>(pictures) * 1.9f);
        for (Renderer* renderer : Renderer::All()) {
            const bool isFilm = renderer->Owner().IsBelow(Owner());
            const float far = (renderer->Owner().Position() - Owner().Position()).Length() / reach;
            if (!isFilm && (far >= 1 || !dynamic_cast<FigureModel*>(renderer))) continue;
            if (std::ranges::find(lit, renderer) == lit.end()) lit.emplace_back(renderer);
            renderer->own.colors.Set("_TintColor", isFilm ? dark : Lerp(dark, bright, strength));
            if (isFilm) renderer->own.numbers.Set("_Glow", 0.6f + 0.4f * strength);
        }
    }

    std::vector<Handle<Renderer>> lit;
    int pictures = 0;
};

void RegisterNarrativeConstruction(Types& types) {
    types.Add<NarrativeConstructionBehaviour>(45022);
    types.Add<FilmLight>();
}

}  // namespace dawn
