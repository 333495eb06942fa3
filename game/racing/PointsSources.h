#pragma once

#include "engine/reactive/Stream.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/localization/LocalizableText.h"

// What brings a racer forward: things that players do in their city.
namespace dawn {

class ModuleController;
class Types;

class IPointsSource {
public:
    virtual ~IPointsSource() = default;
    virtual int Amount() const = 0;  // how many points it brings each time
    virtual const SpriteSource& Icon() const = 0;
    virtual const LocalizableText& Description() const = 0;
    // Whether it brings anything where the player is.
    virtual bool CountsHere() const = 0;
    virtual Stream<Unit> OnTriggered() const = 0;
    // Leads the player to where he can do it.
    virtual Callback<void()> HelperAction() const = 0;
};

class PointsSource : public Object, public IPointsSource {
public:
    int Amount() const override { return amount; }
    const SpriteSource& Icon() const override { return icon; }
    const LocalizableText& Description() const override { return description; }
    bool CountsHere() const override { return true; }
    void Describe(Fields& fields) override;

private:
    int amount = 1;
    SpriteSource icon;
    LocalizableText description;
};

// Something that is done in the city. A completed one begins anew with each visit, and what is done there has counted
// before.
struct CityPointsSource : PointsSource {
    bool CountsHere() const override;
};

struct HeroLevelPointsSource : PointsSource {
    Stream<Unit> OnTriggered() const override;
    Callback<void()> HelperAction() const override;
};
struct HeroStarLevelPointsSource : PointsSource {
    Stream<Unit> OnTriggered() const override;
    Callback<void()> HelperAction() const override;
};
struct QuestCompletedPointsSource : CityPointsSource {
    Stream<Unit> OnTriggered() const override;
    Callback<void()> HelperAction() const override;
};
struct TruckUpgradePointsSource : CityPointsSource {
    Stream<Unit> OnTriggered() const override;
    Callback<void()> HelperAction() const override;
};
// Gives points for a level of a piece of equipment.
struct FacilityUpgradePointsSource : CityPointsSource {
    Stream<Unit> OnTriggered() const override;
    Callback<void()> HelperAction() const override;
};
// Gives points for a construction: once when it begins, and once when it is done.
struct ModuleUpgradePointsSource : CityPointsSource {
    Stream<Unit> OnTriggered() const override;
    Callback<void()> HelperAction() const override;
};

void RegisterPointsSources(Types& types);

}  // namespace dawn
