#pragma once

#include "framework/ui/lists/TabScroll.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/city/GameView.h"
#include "game/screens/store/ChestPanels.h"
#include "game/screens/store/OfferPanels.h"
#include "game/screens/store/StoreTabs.h"

namespace dawn {

// What is sold in one section. Features add theirs; each decides when it is shown whether there is anything to sell:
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

// The first of them, before whoever sells it: where a wide window has room beside the shelves.
class TodaysOfferPanel : public InAppOfferPanel {};

// Opens at the section that it is shown with.
class StoreScreen : public UIElement<>, public IQuestHelper, public IHierarchyHandler<StoreScrollToTab> {
public:
    Handle<RadioButtonsGroup> tabs;
    Handle<CurrencyInfoPanel> gemsPanel;
    Handle<TodaysOfferPanel> today;
    OrderedMap<StoreTab, std::string> pictures;  // beside the words on the tabs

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
    Handle<TabScroll> tabScroll;
    std::vector<Section> all;
    std::optional<double> openedAt;
};

class FreeChestAvailableIndicator : public AttentionIndicator {
protected:
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

}  // namespace dawn
