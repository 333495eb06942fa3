#pragma once

#include "engine/canvas/Controls.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/PanelsLayout.h"
#include "framework/ui/ProgressBar.h"
#include "framework/ui/SkinSwitcher.h"
#include "game/city/CenterController.h"
#include "game/city/Supplies.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/city/GameView.h"

namespace dawn {

class Types;

// What an earlier city has made since the player was there. A tap takes it to the city where he is now.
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
    void Gather(SupplyController& supply);
    SpriteLoader iconLoader;
};

// The store in the city where the player is.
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

class MapCity : public UIElement<CenterController> {
public:
    Handle<Image> picture;
    Handle<Label> number, title, description;
    Handle<WaterSuppliesCityIndicator> waterSupplies, oilSupplies;
    Handle<SkinSwitcher> skinSwitcher;  // by the city's state

    void Describe(Fields& fields) override;

protected:
    void OnShow(CenterController& city) override;

private:
    SpriteLoader pictureLoader;
};

// All cities, in the order in which they are played.
class MapScreen : public UIElement<>, public IQuestHelper {
public:
    Handle<SupplyMapIndicator> waterMapIndicator, oilMapIndicator;
    Handle<PanelsLayout<MapCity>> cities;

    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// Some city's supply is full, and there is room for it here.
class WaterSuppliesTabIndicator : public AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

void RegisterMapScreens(Types& types);

}  // namespace dawn
