/*
 * Declares the screen on which two items are combined into a dish. Taps and the bake order reach
 * it as hierarchy messages, and it passes the current equation on to the merge panel.
 */
#pragma once

#include "game/screens/alchemy/AlchemyPanels.h"

namespace dawn {

// The kitchen's board, and below it all that can go into the pot.
class AlchemyScreen : public UIElement<>,
                      public IHierarchyHandler<AlchemyItemTapped>,
                      public IHierarchyHandler<AlchemyMenuItemTapped>,
                      public IHierarchyHandler<AlchemyBakeMessage> {
public:
    Handle<Label> recipesText;
    Handle<AlchemyMergePanel> merger;
    Handle<Label> hint;
    Handle<ScrollView> scroll;
    // Its panels are looked up by the index of the item in the service's section.
    Handle<PanelsGrid<AlchemyItemPanel>> section;
    Handle<Button> infoButton;
    Handle<AlchemyNewItemScreen> newItemScreen;
    Handle<AlchemyItemInfoScreen> itemInfoScreen;
    Handle<AlchemyMenuScreen> menuScreen;
    Handle<AlchemyReplicaBubble> replicaBubble;

    void ShowReplica(const LocalizableText& text);
    // Gives none for an item that isn't there.
    AlchemyItemPanel* FindPanel(int itemId) const;

    void OnMessage(const AlchemyItemTapped& tapped) override;
    void OnMessage(const AlchemyMenuItemTapped& tapped) override;
    void OnMessage(const AlchemyBakeMessage&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void ShowContent();
    void ShowSection();

    // Exists from OnShow to OnHide. The merge panel holds a bare pointer to it, so show that panel
    // anew or keep the old equation alive when replacing it.
    std::unique_ptr<AlchemyEquation> equation;
    // True between the service's Enter and Exit.
    bool isOpen = false;
};

}  // namespace dawn
