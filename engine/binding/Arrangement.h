#pragma once

#include <string>
#include <vector>

#include "engine/binding/PanelItems.h"
#include "engine/canvas/Layout.h"

namespace dawn {

// A widget, or several side by side or below each other.
struct Node {
    WidgetField* item = nullptr;
    std::string name;
    LayoutSettings group;
    std::vector<Node> children;
    std::string look;
    float grow = -1;
    bool isSmall = false;  // a picture beside a number

    static Node Column(std::string name, std::vector<Node> children);
    static Node Row(std::string name, std::vector<Node> children);
    bool IsGroup() const { return !item || !children.empty(); }
};

// Where the widgets of a panel go, unless its layout says it.
struct Arrangement {
    WidgetField* title = nullptr;
    WidgetField* close = nullptr;
    WidgetField* help = nullptr;
    std::vector<Node> head, body, footer;  // all but windows have only a body
    bool canRefuse = false;                // one of its buttons closes the panel without a decision
};

Arrangement Arrange(std::vector<WidgetField>& items, PanelShape shape);
// Puts the widgets that no layout has placed one after the other: pairs stay together, buttons stand in rows.
std::vector<Node> Chain(std::vector<WidgetField>& items, PanelShape shape);
Node NodeOf(WidgetField& item);

// ---- what names mean ----

// The key of a widget's text, and what stands there without one: "{ui.restorePurchase} Restore purchase".
std::string CaptionOf(const Words& words);
Sprite* PictogramOf(const Words& words);
std::string_view LookOfButton(const Words& words);
std::string_view LettersOf(const Words& words, PanelShape shape);
bool IsButton(const WidgetField& item);
// Whether this widget makes its whole panel a button.
bool IsOwnButton(const WidgetField& item, PanelShape shape);
bool IsOverlay(const WidgetField& item);

}  // namespace dawn
