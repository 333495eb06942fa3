#pragma once

#include "framework/ui/popups/Bubble.h"
#include "game/resources/ResourceSkin.h"
#include "game/ui/PriceButton.h"

// Amounts of currencies, as all screens show them. A tap on one explains it.
namespace dawn {

// What a bubble says of a resource: see BubbleInvoker and ShowBubble. Its button leads to where it comes from.
BubbleData ResourceBubble(const IResourceSkin* resource);

// Keeps the label at what the player has of a currency, in whole pieces: nobody takes a part of one.
void FollowStore(Lifetime& showing, Currency currency, Label& text);

// Something that a few letters say: "+12", "3/4".
struct Figure {
    SpriteSource icon;
    std::string text;
    BubbleData explanation;
    std::string name;  // shown below the figure
    bool LooksLike(const Figure& other) const { return text == other.text && name == other.name && icon == other.icon; }
};

class FigurePanel : public UIElement<Figure> {
public:
    SpriteLoader icon;
    Handle<Label> valueText, nameText;
    Handle<BubbleInvoker> bubbleInvoker;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const Figure& figure) override;
};

// What the player has of a currency or a thing, beside what he needs: "120/400". While that is too little, it shows the
// way to more.
class RequiredResourcePanel : public UIElement<PriceAmount> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, amountText;
    Handle<Button> redirectButton;
    Handle<BubbleInvoker> bubbleInvoker;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const PriceAmount& shown) override;

private:
    void ShowItem(std::shared_ptr<const PriceItem> item);
    // False where no way leads to more of it.
    bool LeadTo(const IResourceSkin* resource);
};

}  // namespace dawn
