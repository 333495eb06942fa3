#pragma once

#include "framework/ui/Bubble.h"
#include "framework/ui/SkinSwitcher.h"
#include "game/resources/CurrencyInstance.h"
#include "game/resources/ResourceSkin.h"

// Amounts of currencies, as all screens show them. A tap on one explains it.
namespace dawn {

// A BubbleInvoker or ShowBubble takes it. Its button leads to where the resource comes from.
BubbleData ResourceBubble(const IResourceSkin* resource);

// Something that a few letters say: "+12", "3/4".
struct Figure {
    SpriteSource icon;
    std::string text;
    BubbleData explanation;
};

class FigurePanel : public UIElement<Figure> {
public:
    SpriteLoader icon;
    Handle<Label> valueText;
    Handle<BubbleInvoker> bubbleInvoker;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const Figure& figure) override;
};

// What the panels below are shown with.
struct CurrencyAmount {
    Currency type = Currency::Gems;
    BigNumber amount;

    CurrencyAmount() = default;
    CurrencyAmount(Currency type, BigNumber amount) : type(type), amount(amount) {}
    CurrencyAmount(const SingleCurrencyInstance& of) : type(of.type), amount(of.amount) {}
};

class ResourceCostPanel : public UIElement<CurrencyAmount> {
public:
    SpriteLoader icon;
    Handle<Label> amountText;
    Handle<BubbleInvoker> bubbleInvoker;
    bool showZeroAmount = false;  // else nothing is "—"

    void Describe(Fields& fields) override;

protected:
    void OnShow(const CurrencyAmount& shown) override;
};

// What the player has of it beside what he needs: "120/400". While that is too little, it shows the way to more.
class RequiredResourcePanel : public UIElement<CurrencyAmount> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, amountText;
    Handle<Button> redirectButton;
    Handle<BubbleInvoker> bubbleInvoker;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const CurrencyAmount& required) override;
};

}  // namespace dawn
