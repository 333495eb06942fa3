#pragma once

#include "engine/input/Handlers.h"
#include "engine/motion/Curve.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/modules/StorageModules.h"
#include "game/resources/ResourceSkin.h"

// What the game view tells of the city. A panel without anything to tell hides itself.
namespace dawn {

// How much the player has of one currency. A tap explains it.
class CurrencyInfoPanel : public UIElement<Currency>, public IPointerClickHandler {
public:
    Handle<Image> icon;
    Handle<Label> text;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(Currency type) override;

private:
    SpriteLoader iconLoader;
};

// Shows gems, and what the city makes so far.
class CurrenciesPanel : public UIElement<> {
public:
    Handle<PanelsLayout<CurrencyInfoPanel>> currencies;
    void Describe(Fields& fields) override { FIELDS(currencies); }

protected:
    void OnShow() override;

private:
    void Refresh();
};

// Shows the player's gems beside windows that ask for some. Their layouts bring it along as a LinkedScreen.
class WalletView : public UIElement<> {
public:
    Handle<CurrencyInfoPanel> gems;
    void Describe(Fields& fields) override { FIELDS(gems); }

protected:
    void OnShow() override { gems->Show(Currency::Gems); }
    void OnHide() override { gems->Hide(); }
};

// Shows the time of day, and how far its present phase is. A tap shows all phases.
class CenterTimePanel : public UIElement<>, public IPointerClickHandler {
public:
    SpriteLoader phaseIcon;
    Handle<Label> timeText;
    Handle<ProgressBar> phaseProgress;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// Shows how hot the city is. A tap leads to the generator.
class CenterTemperaturePanel : public UIElement<>, public IPointerClickHandler {
public:
    Handle<Image> temperatureBackground;
    Handle<Label> temperatureValue;
    Gradient gradient;  // from comfortable to the hottest

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// Water or oil: how much there is, or that there is none or no room for more, and whether it gets more or less. A tap
// leads to where it comes from.
class SupplyGameViewPanel : public UIElement<>, public IPointerClickHandler {
public:
    SupplyId supply = SupplyId::Water;
    Handle<Image> icon;
    Handle<Label> fillText, balanceText;
    Handle<SkinSwitcher> consumptionSkin;  // 0: it gets less

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    SpriteLoader iconLoader;
};

}  // namespace dawn
