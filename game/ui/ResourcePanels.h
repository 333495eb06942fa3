#pragma once

#include "framework/ui/popups/Bubble.h"
#include "game/resources/ResourceSkin.h"
#include "game/ui/PriceButton.h"

// Amounts of currencies, as all screens show them. A tap on one explains it.
namespace dawn {

// A BubbleInvoker or ShowBubble takes it. Its button leads to where the resource comes from.
BubbleData ResourceBubble(const IResourceSkin* resource);

// How much there is of it, in whole pieces: nobody takes a part of one.
void FollowStore(Lifetime& showing, Currency currency, Label& text);

// Something that a few letters say: "+12", "3/4".
struct Figure {
    SpriteSource icon;
    std::string text;
    BubbleData explanation;
    std::string name;  // below it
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

// What the player has of it beside what he needs: "120/400". While that is too little, it shows the way to more. The
// same for a thing that he needs.
class RequiredResourcePanel : public UIElement<PriceAmount> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, amountText;
    Handle<Button> redirectButton;
    Handle<BubbleInvoker> bubbleInvoker;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const PriceAmount& required) override;

private:
    void ShowItem(std::shared_ptr<const PriceItem> item);
};

}  // namespace dawn
