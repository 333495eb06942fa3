#pragma once

#include "engine/canvas/Layout.h"
#include "framework/ui/lists/TabScroll.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/city/AttentionIndicator.h"
#include "game/screens/city/StatusPanels.h"
#include "game/screens/store/ChestPanels.h"
#include "game/screens/store/StoreTabs.h"
#include "game/screens/store/TodayPanels.h"

namespace dawn {

// What is sold in one section. Features add theirs. Each decides when it is shown whether there is anything to sell:
// Owner().SetActive(false) if not.
//
//     AddStoreSection<ResourcesCollection>(types, StoreTab::Resources);
struct StoreSection {
    StoreTab tab;
    std::shared_ptr<UIElementBase> (*make)();
};
std::vector<StoreSection>& StoreSections();
template <class T>
void AddStoreSection(Types& types, StoreTab tab) {
    types.Add<T>();
    const StoreSection section{tab, []() -> std::shared_ptr<UIElementBase> { return std::make_shared<T>(); }};
    auto& all = StoreSections();
    if (std::ranges::none_of(all, [&](const StoreSection& known) { return known.make == section.make; }))
        all.push_back(section);
}

// Opens at the section that it is shown with, or at what is worth a look today. Where a wide window has room, that
// stands beside the shelves.
class StoreScreen : public UIElement<>, public IQuestHelper, public IHierarchyHandler<StoreScrollToTab> {
public:
    Handle<RadioButtonsGroup> tabs;
    Handle<CurrencyInfoPanel> gemsPanel;
    Handle<TodayPanel> today;
    OrderedMap<StoreTab, std::string> pictures;  // these stand beside the words on the tabs

    void ScrollToTab(StoreTab tab);
    void OnMessage(const StoreScrollToTab& message) override { ScrollToTab(message.tab); }
    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;
    void OnHide() override;

private:
    struct Section {
        StoreTab tab;
        Handle<UIElementBase> panel;
    };
    void Arrange();

    Handle<TabScroll> tabScroll;
    std::vector<Section> all, inOrder;
    LayoutSettings shelvesOnPhone;
    float widthOnPhone = 0;
    std::optional<double> openedAt;
};

class FreeChestAvailableIndicator : public AttentionIndicator {
protected:
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

}  // namespace dawn
