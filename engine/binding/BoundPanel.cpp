/*
 * Sets up the state for binding one panel and finds which of its widgets belong inside others.
 * Pairing goes over the fields by the words of their names and marks each text or price it puts
 * somewhere as placed, so that neither its own later steps nor the arranging takes it again. The
 * result is keyed by the address of the field that receives, and is valid only while the list of
 * fields stays as it is.
 */
#include "engine/binding/BoundPanel.h"

#include <algorithm>
#include <utility>

namespace dawn {

namespace {

// What would cover the canvas is a part like others when it lies in another panel.
PanelShape ShapeAt(int depth, Behaviour& owner) {
    const PanelShape shape = ShapeOf(owner);
    const bool isWhole = shape == PanelShape::Screen || shape == PanelShape::Popup || shape == PanelShape::Sheet ||
                         shape == PanelShape::View;
    // A Popup stays a Popup at depth 0 and becomes a Panel at depth 1; a Card keeps its shape at
    // any depth.
    return depth > 0 && isWhole ? PanelShape::Panel : shape;
}

class Pairing {
public:
    Pairing(std::vector<WidgetField>& items, PanelShape shape) : items(items), shape(shape) {}

    // Captions go first, so a text that belongs to a button is no longer free for the bar or as a
    // price. The result is moved out, so a Pairing can be asked once.
    InsideOthers Find() {
        PutCaptionsOnButtons();
        if (shape == PanelShape::Bar) return std::move(inside);
        PutProgressOnBar();
        PutPriceOnButton();
        return std::move(inside);
    }

private:
    // A text that a layout has a part for is left out too: pairing by name is only for what
    // layouts don't mention.
    static bool IsFree(const WidgetField& item) { return !item.isPlaced && !item.part; }
    void Put(WidgetField& item, const WidgetField& into) {
        inside[&into].push_back(&item);
        item.isPlaced = true;
    }

    void PutCaptionsOnButtons() {
        for (WidgetField& text : items) {
            if (text.kind != ItemKind::Text || !IsFree(text) || !text.words.EndsWith({"text", "label"})) continue;
            const std::string subject = text.words.Subject();
            const auto button = std::ranges::find_if(
                items, [&](const WidgetField& item) { return IsButton(item) && item.words.Subject() == subject; });
            // An empty subject would match any button without one, so such a text stays on its
            // own.
            if (!subject.empty() && button != items.end()) Put(text, *button);
        }
    }

    void PutProgressOnBar() {
        WidgetField* bar = nullptr;
        for (WidgetField& item : items) {
            if (item.kind == ItemKind::Panel && item.shape == PanelShape::Bar) bar = bar ? nullptr : &item;
        }
        if (!bar) return;
        for (WidgetField& text : items) {
            if (text.kind != ItemKind::Text || !IsFree(text)) continue;
            // A text fits by what it speaks of or by sharing the bar's first word, as healthText
            // does with healthBar. The first that fits ends the search.
            if (!text.words.Has({"progress", "percent", "xp", "experience"}) &&
                text.words.First() != bar->words.First()) {
                continue;
            }
            return Put(text, *bar);
        }
    }

    void PutPriceOnButton() {
        WidgetField* paying = nullptr;
        for (WidgetField& item : items) {
            const bool isThere = item.made && item.made->HasOwner();
            if (!IsButton(item) || isThere || LookOfButton(item.words) != "ButtonGreen") continue;
            // With two such buttons nothing tells which one a price belongs to, so prices stay
            // where they are.
            if (paying) return;
            paying = &item;
        }
        if (!paying) return;
        for (WidgetField& price : items) {
            const bool canBePrice =
                price.kind == ItemKind::Text || (price.kind == ItemKind::Panel && price.shape == PanelShape::Chip);
            if (canBePrice && IsFree(price) && price.words.Has({"cost", "price"})) Put(price, *paying);
        }
    }

    std::vector<WidgetField>& items;
    PanelShape shape;
    InsideOthers inside;
};

}  // namespace

InsideOthers FindInsideOthers(std::vector<WidgetField>& items, PanelShape shape) {
    return Pairing(items, shape).Find();
}

// The order of the members in the struct matters: layout fills items in its constructor and keeps
// a reference to it, so items and shape must be declared before layout.
BoundPanel::BoundPanel(Behaviour& owner, const WidgetField* outer, int depth)
    : owner(owner),
      root(owner.Owner()),
      outer(outer),
      depth(depth),
      shape(ShapeAt(depth, owner)),
      layout(owner, shape, items) {}

}  // namespace dawn
