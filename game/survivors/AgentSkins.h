#pragma once

#include "engine/models/figures/FigureLook.h"
#include "framework/assets/GameObjectSource.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/entities/Component.h"

namespace dawn {

// What somebody looks like.
struct AgentSkin {
    Handle<Sprite> picture;   // for his figure, where the template leaves that open
    GameObjectSource figure;  // none: the one that most people have
    bool female = false;
    std::optional<SpriteSource> portrait;  // none: the common one

    void Describe(Fields& fields);
};

// All skins. The city's blueprint has them, or else the mode of all cities.
struct AgentSkinSettings : SettingsComponent {
    GameObjectSource defaultFigure;
    std::vector<AgentSkin> agentSkins;  // new ones are added at the end: saves know them by number
    SpriteSource defaultMalePortrait, defaultFemalePortrait;
    int firstSkinsToIgnoreInRandomization = 0;  // so many of the first skins belong to people of the story

    // The settings that count in the loaded city.
    static const AgentSkinSettings& Current();

    // Finds a skin by its number. One that is no more gives the first one.
    const AgentSkin& GetSkin(int id) const;
    SpriteSource GetPortrait(int id) const;
    int RandomizeSkin() const;
    // Makes a figure that wears that skin.
    Task<Handle<SceneObject>> CreateFigure(int id, Handle<SceneObject> parent, CancellationToken cancel) const;

    void Describe(Fields& fields) override;
};

struct AgentSkinStatus : Component {
    int id = 0;
    void Save(SaveStream& s) override { s(id); }
};

#define SKIN_TYPES(X)                                                                                         \
    X(Default, 1) X(Patient_Dirty, 2) X(Patient_Sick_Hard, 4) X(Patient_Sick_Medium, 8) X(Patient_Sick_Light, 16) \
    X(Patient_Sick_Any, 28) X(Patient_Cured, 32)                                                                \
    X(Technician_Studio, 64) X(Technician_Troll, 128) X(Technician_Ammo, 256) X(Technician_Any, 448)
NAMED_ENUM(SkinType, int32_t, SKIN_TYPES)

// Stands on figures with several outfits, and changes them.
class SkinController : public Behaviour {
public:
    // An outfit. What it leaves out stays as it is on the figure.
    struct SkinEntry {
        SkinType skinType = SkinType::Default;
        std::optional<FigureHat> hat;
        std::optional<FigureClothes> clothes;
        std::optional<Color> hatColor, top, trousers, skin;
        void Describe(Fields& fields);
    };
    std::vector<SkinEntry> skins;

    // Puts on the first outfit that is one of these. Without one, nothing changes.
    void SetSkin(SkinType mask);
    void Describe(Fields& fields) override;

private:
    Handle<Sprite> own;  // what he looks like without an outfit
    std::shared_ptr<FigureLook> worn;
};

}  // namespace dawn
