#pragma once

#include "framework/core/HierarchyMessage.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/roguelite/Technologies.h"
#include "game/screens/city/StatusPanels.h"
#include "game/screens/events/EventCity.h"

// The screens where technologies are learnt.
namespace dawn {

// Names the tiers by how much is known. Each name serves so many of them.
class TechnologiesUiConfig : public Asset {
public:
    int maxNumbersForTier = 10;
    std::vector<LocalizableText> tierNames;
    std::vector<SpriteSource> tierBackgrounds;
    SpriteSource roomsResourceIcon, plusIcon, upIcon;

    // A picture of what a technology is about: rooms, something more at the beginning, luck, or what its module makes.
    SpriteSource ResourceIcon(const TechnologyConfig& technology) const;
    std::string TierName(int tier) const;    // "Beachcomber IV"
    std::string TierNumber(int tier) const;  // "IV"
    SpriteSource TierBackground(int tier) const;
    void Describe(Fields& fields) override;
};

// Fills up towards the next tier.
class TechnologyTierPanel : public UIElement<> {
public:
    SpriteLoader tierIcon, nextTierIcon;
    Handle<Label> tierTitle, pointsText, tierNumber, nextTierNumber;
    Handle<ProgressBar> levelProgress;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void ShowTier();
    void ShowPoints(bool isAnimated);
    void Grow();
    void Divide(int points);
    int tier = 0;  // the tier that is shown
    std::vector<Handle<SceneObject>> separators;
};

struct TechnologyChosen {
    std::shared_ptr<TechnologyController> technology;
};

// The line that leads here from the required technology, which stands next to it.
class TechnologyLinkRoute : public UIElement<bool> {
public:
    Handle<SkinSwitcher> skin;  // 1: it is lit
    void Describe(Fields& fields) override { FIELDS(skin); }

protected:
    void OnShow(bool isActive) override { skin->ActivateSkin(isActive ? 1 : 0); }
};

class TechnologyInfoMiniPanel : public UIElement<TechnologyController> {
public:
    Handle<TechnologyLinkRoute> input;
    Handle<SceneObject> selectedState;
    SpriteLoader picture, resourcePicture;
    Handle<Label> nameText, level;
    Handle<Button> button;
    Handle<SkinSwitcher> skin;  // 0: locked, 1: can be learnt, 2: too dear, 3: fully known
    void OnSelected(bool selected);
    void Describe(Fields& fields) override;

protected:
    void OnShow(TechnologyController& technology) override;

private:
    // Draws the line to the required technology. False where they don't stand side by side.
    bool PlaceRoute(const TechnologyController& technology) const;
    bool hasRoute = false;
};

// Something that one level more changes.
struct TechnologyChange {
    std::string name, current, next;  // `next` is empty where nothing changes
};
class TechnologyChangePanel : public UIElement<TechnologyChange> {
public:
    Handle<Label> nameText, current, arrow, next;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TechnologyChange& change) override;
};

// Shows how far a module is at the beginning of a run, and how far it can grow, as points: reached (1), possible (2),
// and what the next level adds to either, which blinks (3, 4).
class TechnologyLevelPointPanel : public UIElement<int> {
public:
    Handle<SkinSwitcher> skin;
    void Describe(Fields& fields) override { FIELDS(skin); }

protected:
    void OnShow(int state) override;
};

class TechnologyInfoPanel : public UIElement<TechnologyController> {
public:
    SpriteLoader modulePicture, heroPicture;
    Handle<Label> title, level, heroText, requirementLabel, bestText;
    Handle<PanelsGrid<TechnologyLevelPointPanel>> firstPoints, secondPoints;
    Handle<PanelsLayout<TechnologyChangePanel>> changes;
    Handle<EventSkillUpgradeButton> upgradeButton;
    LocalizableText requirementText, startText, maxText, secondStartText, secondMaxText, amountText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(TechnologyController& technology) override;

private:
    void Refresh(TechnologyController& technology);
    void ShowModule(const ModuleTechnologyConfig& config, int level);
    std::vector<TechnologyChange> ChangesOf(const TechnologyConfig& config, int level) const;
};

class EventTechnologiesScreen : public UIElement<>, public IHierarchyHandler<TechnologyChosen> {
public:
    Handle<TechnologyTierPanel> tierPanel;
    Handle<CurrencyInfoPanel> cash;
    Handle<TechnologyInfoPanel> infoPanel;
    Handle<PanelsGrid<TechnologyInfoMiniPanel>> buttons;
    // Gives none past the end of the list.
    TechnologyInfoMiniPanel* GetPanel(int index) const;
    void OnMessage(const TechnologyChosen& message) override;
    const TechnologyController* Selected() const { return selected.get(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    std::shared_ptr<TechnologyController> selected;
};

}  // namespace dawn
