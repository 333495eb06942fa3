#pragma once

#include <optional>

#include "engine/binding/WidgetMaker.h"

namespace dawn {

class ScrollView;

// What is around the widgets of a panel: a window with its sign, canvas and buttons, a card, a row, ...
class PanelFrame {
public:
    PanelFrame(BoundPanel& panel, WidgetMaker& maker);

    // The object into which the widgets of `arrangement.body` go. Those of a window's edges are made and taken out.
    SceneObject& Make(Arrangement& arrangement);
    // Makes what lies over the widgets, once they are there.
    void MakeFloating();

private:
    SceneObject& MakeScreen(Arrangement& arrangement);
    SceneObject& MakePopup(Arrangement& arrangement);
    SceneObject& MakeSheet(Arrangement& arrangement);
    SceneObject& MakeBubble();
    SceneObject& MakeCard();
    SceneObject& MakeButton();
    SceneObject& MakeGrid();
    SceneObject& MakePanel(const Arrangement& arrangement);

    SceneObject& MakeWindow(SceneObject& window, Arrangement& arrangement, float frame);
    void MakeScenery();
    void MakeHeader(SceneObject& window, Arrangement& arrangement);
    void MakeFooter(std::vector<Node>& buttons, SceneObject& canvas);
    void MakeClose(SceneObject& parent, Vector2 anchor, Vector2 by);
    void Round(WidgetField& item, SceneObject& parent, Vector2 anchor, Vector2 by, const char* text,
               std::string_view look = "Close");
    std::shared_ptr<ScrollView> TakeScroll();

    SceneObject& Group(LayoutKind kind, std::string_view look, float padding);
    bool IsOnPaper() const;
    void MakeFloating(SceneObject& parent, bool onlyBackgrounds = false);

    BoundPanel& panel;
    WidgetMaker& maker;
    std::vector<Node> floating;
    SceneObject* under = nullptr;  // the object that those lie over
};

// Makes a bar with the part of it that fills.
void MakeBar(BoundPanel& panel, const WidgetMaker& maker);

}  // namespace dawn
