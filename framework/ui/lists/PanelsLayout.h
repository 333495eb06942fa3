#pragma once

#include <functional>

#include "engine/binding/PanelClasses.h"
#include "framework/ui/UIElement.h"

namespace dawn {

class LayoutGroup;
class ScrollView;

// What a list shows. Its items are kept as they were, and boxed when their turn comes.
struct ItemsToShow {
    size_t count = 0;
    std::function<Value(size_t)> at;
};

// A list of panels, one for each thing in a list. Panels are kept and filled anew; those that are too many hide.
//
//     Handle<PanelsLayout<QuestPanel>> quests;
//
//     quests->ShowAll(service.Quests());        // any list of what a QuestPanel shows
//
// In a view that scrolls, a long list has panels only for what can be seen. They move on to other things as the player
// scrolls, so what a panel shows must follow from its thing alone.
class PanelsLayoutBase : public UIElement<ItemsToShow>, public IMakesPanels {
public:
    template <class List>
    void ShowAll(const List& items) {
        using Item = std::decay_t<decltype(*std::begin(items))>;
        using Kept = std::conditional_t<std::is_pointer_v<Item>, Value, Item>;
        auto kept = std::make_shared<const std::vector<Kept>>(std::begin(items), std::end(items));
        Show(ItemsToShow{kept->size(), [kept](size_t index) { return Value((*kept)[index]); }});
    }

    // Shows nothing until others come, and keeps its room, so that what stands around it does not move.
    void Empty();

    // Scrolls to that thing. None if there is no such.
    UIElementBase* Reveal(size_t index);

protected:
    void OnShow(const ItemsToShow& shown) override;
    void OnHide() override;
    virtual std::shared_ptr<UIElementBase> Make() const = 0;

    std::vector<Handle<UIElementBase>> panels;  // also those that are hidden

private:
    // A line is one thing of a column or row, and as many of a grid as stand side by side.
    struct Lines {
        size_t from = 0, to = 0;
        float start = 0;  // how far the first one is from the beginning
    };
    void Cover(size_t from, size_t to, bool isNew);
    void Follow();
    bool Measure();
    Lines InView() const;
    void Move(float way);
    float SizeOf(size_t line) const;
    float StartOf(size_t line) const;
    ScrollView* FindView() const;

    ItemsToShow items;
    size_t first = 0, end = 0;  // those that have panels
    // Of a long list: the view it lies in, and how much room each line takes with its gap. Where that isn't known yet,
    // the usual one.
    Handle<ScrollView> view;
    LayoutGroup* group = nullptr;
    size_t perLine = 1;
    std::vector<float> sizes;
    float usual = 0;
};

template <class T>
class PanelsLayout : public PanelsLayoutBase {
public:
    // The panels that are there, in order.
    std::vector<T*> Panels() const {
        std::vector<T*> shown;
        for (const auto& panel : panels) {
            if (panel && panel->IsShowing()) shown.push_back(static_cast<T*>(panel.Get()));
        }
        return shown;
    }

    const FieldType& MadePanels() const override { return FieldTypeOf<Handle<T>>(); }

protected:
    std::shared_ptr<UIElementBase> Make() const override { return std::make_shared<T>(); }
};

// A list in rows, each panel in a cell of one size.
template <class T>
class PanelsGrid : public PanelsLayout<T> {};

}  // namespace dawn
