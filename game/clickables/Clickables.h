#pragma once

#include "framework/time/IntradayTime.h"
#include "game/modules/Center.h"
#include "game/resources/CurrencyInstance.h"

// Things in the city that give something when they are tapped: scrap that lies about from the start, and vultures that
// come again and again.
namespace dawn {

// Saves hold these numbers.
#define CLICKABLE_TYPES(X) X(Gems, 0) X(Supplies, 1) X(Scraps, 2) X(Vultures, 3)
NAMED_ENUM(ClickableType, int32_t, CLICKABLE_TYPES)

// Times of the vultures in seconds, each drawn anew.
struct ClickableShiftSettings {
    float cooldownMin = 60, cooldownMax = 120;  // from one vulture to the next
    float stayMin = 40, stayMax = 80;
    float sojournMin = 10, sojournMax = 20;  // around one place in the sky
    void Describe(Fields& fields);
};
struct ClickableSettings {
    ClickableType type = ClickableType::Scraps;
    int amount = 0;  // of the pieces of scrap
    ClickableShiftSettings dayShift, nightShift;
    ManagedCurrencyInfo reward;
    void Describe(Fields& fields);
};
struct CenterClickablesSettings : SettingsComponent {
    TimeRangeInfo nightRange{{23, 0}, {5, 0}};
    std::vector<ClickableSettings> options;
    const ClickableSettings* Find(ClickableType type) const;
    void Describe(Fields& fields) override;
};

// How much scrap was not collected yet.
struct CenterClickablesStatus : Component {
    OrderedMap<int32_t, int32_t> spawned;
    void Save(SaveStream& s) override { s.Dictionary(spawned); }
};

// In the city's scene: where scrap may lie, and around which places vultures circle.
class CenterClickableRoot : public Behaviour {
public:
    std::vector<Vector3> scraps, sojournPoints;
    Vector3 nest{-70, 30, 70};
    void Describe(Fields& fields) override;
};

struct VultureCollectedMessage {};

class Vulture;

class CenterClickablesController : public EntityController, public ICenterPart {
public:
    void SetEntity(Entity& e) override;
    Task<> Load(bool first) override;
    void Activate() override;
    void Deactivate() override;
    // Lets one vulture come at once. Later ones come more often from then on.
    void SpawnVultureManually() { Spawn(true); }
    // The vultures that can be seen now.
    std::vector<Handle<Vulture>> ActiveVultures() const;
    // Does what a tap on the vulture does.
    void Collect(Vulture& vulture);
    const ClickableShiftSettings& Shift() const;

private:
    friend class Vulture;
    void PlaceScrap();
    void WaitForVulture();
    void Spawn(bool isInSight = false);
    std::optional<size_t> TakeFreePoint();
    void Grant(const ClickableSettings& option, SceneObject& at) const;

    const CenterClickablesSettings* settings = nullptr;
    CenterClickablesStatus* status = nullptr;
    Handle<CenterClickableRoot> root;
    std::vector<bool> occupied;  // which places in the sky have a vulture
    std::vector<Handle<SceneObject>> things;
    std::vector<Handle<Vulture>> vultures;
    bool isFirstLoad = false;
    bool areVulturesHidden = false;  // true while a tutorial wants the player for itself
    Lifetime active;
};

// Flies in, circles over one place after the other, and goes home.
class Vulture : public Behaviour, public IUpdated {
public:
    Handle<CenterClickablesController> controller;
    bool startsInSight = false;  // it begins over the city, and not far away
    void Update() override;
    void SetVisible(bool isVisible);

protected:
    void OnWake() override;
    void OnDestroy() override { Leave(); }

private:
    void Next();
    void Leave();
    Vector3 Point() const;

    std::optional<size_t> point;  // the place that it circles over; none on its way home
    float stay = 0, sojourn = 0;  // what is left of its time in the city, and over this place
    bool isCircling = false;
    float angle = 0;
};

}  // namespace dawn
