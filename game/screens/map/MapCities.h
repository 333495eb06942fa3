#pragma once

#include "engine/canvas/Controls.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/city/CenterController.h"
#include "game/city/Supplies.h"

// The cities on the map, and what is made in those that the player has left.
namespace dawn {

struct MapCityData {
    static constexpr int FakeState = 4, CompletedLongTimeAgo = 5;

    int SkinId = 0;  // the value of a CenterState, or of one of the above
    int Index = 0;
    CenterState State = CenterState::Locked;
    LocalizableText Title, Description;
    SpriteSource Picture;
    Handle<SceneObject> OnMap;  // the object that was tapped there

    int Number() const { return Index + 1; }
    CenterController* Center() const;  // none for a city that is only a rumour
    static MapCityData FromCenter(const CenterController& center);
};

// The player wants to go to that city. The map receives this.
struct RelocationIntentionMessage {
    int centerIndex = -1;
};

// Describes cities that people talk about. Nobody can go there yet.
class FakeCitiesData : public Asset {
public:
    struct Entry {
        LocalizableText title, description;
        SpriteSource picture;
        void Describe(Fields& fields);
    };
    std::vector<Entry> fakeCities;

    // Finds what is told of a city. The last entry stands for all that come after it.
    MapCityData GetData(int firstIndex, int currentIndex) const;
    void Describe(Fields& fields) override { FIELD(fakeCities, AtLeast(1)); }
};

// Shows what an earlier city has made since the player was there. A tap takes it to the city where he is now.
class WaterSuppliesCityIndicator : public UIElement<CenterController> {
public:
    SupplyId supplyId = SupplyId::Water;
    bool hideIfEmpty = false;
    Handle<Button> button;
    Handle<Image> icon;
    Handle<ProgressBar> progressBar;
    Handle<Label> waterText;
    Handle<SkinSwitcher> skinSwitcher;  // 1: full
    LocalizableText notEnoughSpace;
    AudioClipPlayback clickSound;

    void Describe(Fields& fields) override;

protected:
    void OnShow(CenterController& city) override;

private:
    void UpdateValues(const SupplyController& supply, bool animate);
    void Gather(SupplyController& supply) const;
    SpriteLoader iconLoader;
};

// Shows the store in the city where the player is.
class SupplyMapIndicator : public UIElement<> {
public:
    SupplyId supplyId = SupplyId::Water;
    Handle<Image> icon;
    Handle<ProgressBar> progressBar;
    Handle<Label> waterText;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    SpriteLoader iconLoader;
};

// The sign beside a city on the map. A tap tells more.
class MapCity : public UIElement<MapCityData>, public IPointerClickHandler {
public:
    Handle<Label> number, title;
    Handle<WaterSuppliesCityIndicator> waterSupplies, oilSupplies;
    Handle<SkinSwitcher> skinSwitcher;
    LocalizableText lockedNotificationLabel{"{map.cityLocked}"};

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const MapCityData& city) override;
};

class MapCityPopup : public UIElement<MapCityData> {
public:
    Handle<Label> titleText, descriptionText, waterSuppliesSpeed, oilSuppliesSpeed;
    SpriteLoader render;
    Handle<WaterSuppliesCityIndicator> waterIndicator, oilIndicator;
    Handle<Button> visitButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const MapCityData& city) override;
};

std::vector<CenterController*> AllCities();
// Whether an earlier city's supply of that is full, and there is room for it here.
bool IsSupplyWaiting(SupplyId id);

}  // namespace dawn
