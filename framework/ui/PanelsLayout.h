#pragma once

#include "framework/ui/UIElement.h"

namespace dawn {

// A list of panels, one for each thing in a list. Panels are kept and filled anew; those that are too many hide.
//
//     Handle<PanelsLayout<QuestPanel>> quests;
//
//     quests->ShowAll(service.Quests());        // any list of what a QuestPanel shows
class PanelsLayoutBase : public UIElement<std::vector<Value>> {
public:
    template <class List>
    void ShowAll(const List& items) {
        std::vector<Value> values;
        for (const auto& item : items) values.emplace_back(item);
        Show(std::move(values));
    }

protected:
    void OnShow(const std::vector<Value>& items) override;
    void OnHide() override;
    virtual std::shared_ptr<UIElementBase> Make() const = 0;

    std::vector<Handle<UIElementBase>> panels;  // also those that are hidden
};

template <class T>
class PanelsLayout : public PanelsLayoutBase {
public:
    // Those that are shown, in order.
    std::vector<T*> Panels() const {
        std::vector<T*> shown;
        for (const auto& panel : panels) {
            if (panel && panel->IsShowing()) shown.push_back(static_cast<T*>(panel.Get()));
        }
        return shown;
    }

protected:
    std::shared_ptr<UIElementBase> Make() const override { return std::make_shared<T>(); }
};

// The same in rows, each panel in a cell of one size.
template <class T>
class PanelsGrid : public PanelsLayout<T> {};

}  // namespace dawn
