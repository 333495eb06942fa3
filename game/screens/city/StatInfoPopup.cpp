/*
 * Fills the pages that explain the survivors' needs and the list of moods. StatInfoPopup makes one
 * StatInfoPanel for each need, and that one shows the city's average and a row of NeedLevelPanels
 * for its configured levels. Averages are read again at an interval, while the present mood and
 * the subscription follow their streams until the panel hides.
 */
#include "game/screens/city/StatInfoPopup.h"

#include "engine/base/Fields.h"
#include "engine/frame/Timing.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/LivingModule.h"
#include "game/purchases/GamePurchases.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

void HappyRangePanel::OnShow(const HappyRangeData& range) {
    icon.LoadImmediate(range.Icon);
    productionText->SetText(UIHelper::FormatNumber(range.Percent(), true) + "%");
    // The id is copied because the handler outlives this call. Without a present mood the skin
    // stays at 0.
    HappyController::Current()->HappyData().Subscribe(showing, [this, id = range.Id](const HappyRangeData* current) {
        skin->ActivateSkin(current && current->Id == id ? 1 : 0);
    });
}

void HappyRangePanel::Describe(Fields& fields) { FIELDS(icon, productionText, skin); }

static void Tint(const ProgressBar& bar, Color color) {
    if (auto* image = bar.filled ? bar.filled->Get<Image>() : nullptr) image->color = color;
}

void NeedLevel::Describe(Fields& fields) {
    FIELDS(icon);
    FIELD(value, Between(0, 1));
    FIELDS(text);
}

void NeedLevelPanel::OnShow(const NeedLevel& level) {
    icon.LoadImmediate(level.icon);
    progressBar->SetValue(level.value);
    text->SetText(level.text.Localize());
}

void NeedLevelPanel::Describe(Fields& fields) { FIELDS(icon, progressBar, text); }

void StatInfoPanel::OnShow(StatType need) {
    const StatSkin& skin = StatSkins::Of(need);
    icon.LoadImmediate(skin.Icon());
    name->SetText(skin.Name());
    descriptionText->SetText(skin.Description());
    const auto average = [need] {
        // Without a service that knows the averages, the need counts as fully met.
        const auto* survivors = ServicesRegistry::Get<IAverageNeeds>();
        return survivors ? survivors->AveragePercent(need) : 1;
    };
    Tint(*progressBar, skin.color);
    // The third value lies 0.2 below the average but not under 0: an average of 0.7 gives 0.5, and
    // 0.1 gives 0.
    progressBar->SetValue(average(), true, std::max(0.0f, average() - 0.2f));
    NowAndEvery(1, TimeKind::Unscaled).Subscribe(showing, [this, average] {
        progressBar->SetValue(average(), true);
        percentText->SetText(UIHelper::AsIntPercent(average()));
    });
    bars->ShowAll(levels);
    // Has to follow ShowAll, which sets up the panels that are coloured here.
    for (const NeedLevelPanel* bar : bars->Panels()) Tint(*bar->progressBar, skin.color);
}

void StatInfoPanel::Describe(Fields& fields) {
    FIELDS(icon, name, descriptionText, progressBar, percentText, bars, levels);
}

// The pages are tied to the tabs once, before OnShow uses `scroll` to pick one.
void StatInfoPopup::OnWake() { scroll = &MakePages(*panels, tabs); }

void StatInfoPopup::OnShow() {
    premiumPanel->Show();
    // StartWith lets the handler run once right away, so the state is correct before a purchase is
    // made.
    Message::Receive<AnyInAppPurchaseCompleted>().AsUnit().StartWith({}).Subscribe(
        showing, [this] { subscribedState->SetActive(AgentsController::IsPremium()); });
    if (const auto* happiness = HappyController::Current()) moods->ShowAll(happiness->HappyRanges());
    // Captions and pages come from this one list, so a tab and its page share an index.
    const std::vector<StatType> needs = ValuesOf<StatType>();
    std::vector<std::string> captions;
    for (StatType need : needs) captions.push_back(StatSkins::Of(need).Name());
    tabs->SetCaptions(captions);
    panels->ShowAll(needs);
    const int wanted = Context().Is<int>() ? Context().Get<int>() : 0;
    // Comes after the pages are filled. A number outside the list goes to the nearest page: with
    // four needs, 9 opens index 3 and -1 opens index 0.
    scroll->SetTab(std::clamp(wanted, 0, static_cast<int>(needs.size()) - 1));
}

void StatInfoPopup::Describe(Fields& fields) { FIELDS(moods, premiumPanel, subscribedState, tabs, panels); }

void StatInfoEventScreen::OnShow() {
    if (const auto* happiness = HappyController::Current()) moods->ShowAll(happiness->HappyRanges());
}

void StatInfoEventScreen::Describe(Fields& fields) { FIELDS(moods); }

}  // namespace dawn
