/*
 * Shows the cities of the map, what was made in the earlier ones, and the stores of the city where
 * the player is. MapCityData carries what is known of a city, real or told of, to its sign, and a
 * tap on the sign passes a copy on to the popup. The supply indicators serve both sign and popup
 * and hear of each gathering by message, so they agree. Gathering moves a supply into the store at
 * home, and the popup's button sends the wish to travel back through the object on the map.
 */
#include "game/screens/map/MapCities.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/core/MessageService.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/effects/RewardFlight.h"
#include "game/rewards/Reward.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// Keeps the order of the centers and leaves out those that are no CenterController.
std::vector<CenterController*> AllCities() {
    std::vector<CenterController*> cities;
    for (const auto& center : VirodaMode::Get()->Centers()) {
        if (auto* city = dynamic_cast<CenterController*>(center.Get())) cities.push_back(city);
    }
    return cities;
}
// The supply of that city; none where it makes nothing for the player.
static SupplyController* FindSupply(const CenterController& city, SupplyId id) {
    auto* supplies = city.GetEntity().GetExistingController<SuppliesController>();
    SupplyController* supply = supplies ? &supplies->GetSupply(id) : nullptr;
    return supply && supply->IsAvailable() ? supply : nullptr;
}

// ---- the supplies of one city ----

void WaterSuppliesCityIndicator::OnShow(CenterController& city) {
    SupplyController* supply = FindSupply(city, supplyId);
    if (!supply) return Owner().SetActive(false);
    // The amount is brought up to date before the first drawing, which goes without animation;
    // later gatherings animate.
    supply->UpdateCurrent();
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(Icon(ToResource(supplyId)));
    UpdateValues(*supply, false);
    // Here, or in the window that shows the same ones.
    Message::Receive<SupplyGatheredMessage>().Subscribe(showing, [this, supply] { UpdateValues(*supply, true); });
    button->Clicks().Subscribe(showing, [this, supply] { Gather(*supply); });
}

void WaterSuppliesCityIndicator::UpdateValues(const SupplyController& supply, bool animate) {
    // What was taken just now leaves its place empty: the button beside it would slip under the finger.
    auto& group = Owner().GetOrAdd<CanvasGroup>();
    // At the first showing an empty one is switched off altogether. This returns early, so the
    // text and the bar keep their old values while hidden.
    if (hideIfEmpty && !supply.HasAny()) return animate ? group.Hide() : Owner().SetActive(false);
    group.Show();
    skinSwitcher->ActivateSkin(supply.IsFull() ? 1 : 0);
    progressBar->SetValue(supply.Progress(), animate);
    const std::string amount = WholePieces(supply.Current()).ToString();
    // A full supply shows its amount alone, as "40"; otherwise the limit stands behind it, as
    // "12/40".
    waterText->SetText(supply.IsFull() ? amount : Format("{0}/{1}", amount, supply.limit.CorrectGrade()));
    button->SetInteractable(supply.HasAny());
}

void WaterSuppliesCityIndicator::Gather(SupplyController& supply) const {
    ISupplyReceiver* store = ISupplyReceiver::GetAtHome(supplyId);
    // The button may have been drawn before the supply was emptied elsewhere, so this asks again.
    if (!supply.HasAny() || !store) return;
    // The store says how much it took in. Nothing taken, though the supply has some, means that
    // there is no room, and the player is told so without sound or flight.
    const BigNumber taken = store->AddFromSupplies(supply);
    if (taken <= 0) return ShowWarning(notEnoughSpace.Localize());
    Message::Publish(RewardsClaimedMessage(&Owner(), {ClaimedSkinOf({store->StoredCurrency(), taken})}, true));
    clickSound.Play();
}

void WaterSuppliesCityIndicator::Describe(Fields& fields) {
    FIELDS(supplyId, hideIfEmpty, button, icon, progressBar, waterText, skinSwitcher, notEnoughSpace, clickSound);
}

// ---- the stores here ----

void SupplyMapIndicator::OnShow() {
    const ISupplyReceiver* store = ISupplyReceiver::GetAtHome(supplyId);
    if (!store) return Owner().SetActive(false);
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(Icon(store->StoredCurrency()));
    FlyRewardsTo(showing, store->StoredCurrency(), icon->Owner());
    // StartWith runs the handler once right away, so bar and text are filled before the store
    // first changes.
    store->ResourceChanged().StartWith({}).Subscribe(showing, [this, store] {
        progressBar->SetValue(store->Ratio(), true);
        waterText->SetText(Format("{0}/{1}", WholePieces(store->Stored()), store->Cap()));
    });
}

void SupplyMapIndicator::Describe(Fields& fields) { FIELDS(supplyId, icon, progressBar, waterText); }

bool IsSupplyWaiting(SupplyId id) {
    const ISupplyReceiver* store = ISupplyReceiver::GetAtHome(id);
    // At least a tenth of the store must be free. With a cap of 1000, room for 99 gives 990 and
    // fails, while room for 100 passes.
    if (!store || store->TillCap() * 10 < store->Cap()) return false;  // a few drops are not worth a way
    return std::ranges::any_of(AllCities(),
                               [id, store, home = VirodaMode::Get()->Home().Index()](const CenterController* city) {
                                   // Only cities with a lower index than home count; home itself
                                   // does not.
                                   SupplyController* supply = city->Index() < home ? FindSupply(*city, id) : nullptr;
                                   // IsFull and Current are read below, so the supply has to be
                                   // brought up to date first. It must also hold a hundredth of
                                   // the store here: 500 for a cap of 50000.
                                   if (supply) supply->UpdateCurrent();
                                   // What a young city sends is soon a drop in the tank of an old one.
                                   return supply && supply->IsFull() && supply->Current() * 100 >= store->Cap();
                               });
}

// ---- what is known of them ----

CenterController* MapCityData::Center() const {
    return dynamic_cast<CenterController*>(VirodaMode::Get()->GetCenter(Index));
}

MapCityData MapCityData::FromCenter(const CenterController& center) {
    const CenterCommonSettings& settings = center.CommonSettings();
    // Being long ago goes before being here when the skin is chosen. If the last unlocked number
    // is 10, the indices up to 7 get that skin. State still holds the real state.
    const bool isLongAgo = center.Index() < VirodaMode::Get()->LastUnlockedCenterNumber() - 2;
    const bool isHere = &center == &VirodaMode::Get()->Here();
    return {
        .SkinId = isLongAgo ? CompletedLongTimeAgo : static_cast<int>(isHere ? CenterState::Active : center.State()),
        .Index = center.Index(),
        .State = center.State(),
        .Title = settings.name,
        .Description = settings.description,
        .Picture = center.State() == CenterState::Locked ? settings.lockedPicture : settings.unlockedPicture};
}

MapCityData FakeCitiesData::GetData(int firstIndex, int currentIndex) const {
    // If the told cities begin at index 20 and there are three entries, 21 finds the second, and
    // 30 finds the third. At least one entry is needed, which Describe demands.
    const Entry& entry = fakeCities.at(
        static_cast<size_t>(std::clamp(currentIndex - firstIndex, 0, static_cast<int>(fakeCities.size()) - 1)));
    // State is not set and so stays Locked, which makes a tap on the sign give the warning instead
    // of the popup.
    return {.SkinId = MapCityData::FakeState,
            .Index = currentIndex,
            .Title = entry.title,
            .Description = entry.description,
            .Picture = entry.picture};
}
void FakeCitiesData::Entry::Describe(Fields& fields) { FIELDS(title, description, picture); }

// ---- the cities ----

void MapCity::OnShow(const MapCityData& city) {
    title->SetText(city.Title.Localize());
    number->SetText(city.SkinId == MapCityData::FakeState ? "?" : Format("{0}", city.Number()));
    skinSwitcher->ActivateSkin(city.SkinId);
    // A city without a center has nothing to gather, so both indicators are switched off.
    for (const auto& supplies : {waterSupplies, oilSupplies}) {
        if (CenterController* center = city.Center()) supplies->Show(center);
        else supplies->Owner().SetActive(false);
    }
}
void MapCity::OnPointerClick(PointerEvent&) {
    if (!IsShowing()) return;
    if (Context().Get<MapCityData>().State == CenterState::Locked)
        return ShowWarning(lockedNotificationLabel.Localize());
    MapCityData tapped = Context().Get<MapCityData>();
    // The popup gets a copy that knows this object, because its travel message has to start from
    // here.
    tapped.OnMap = &Owner();
    UiManager::Get().ShowUiElement(UiElementInfo::Of<MapCityPopup>(), tapped, {.force = true});
}
void MapCity::Describe(Fields& fields) {
    FIELDS(number, title, waterSupplies, oilSupplies, skinSwitcher, lockedNotificationLabel);
}

void MapCityPopup::OnShow(const MapCityData& city) {
    titleText->SetText(city.Title.Localize());
    // Whoever comes back finds a city that begins anew.
    const bool isLeft = city.State == CenterState::Completed;
    descriptionText->SetText(city.Description.Localize() +
                             (isLeft ? "\n" + LocalizableText{"{map.cityLeft}"}.Localize() : ""));
    render.LoadImmediate(city.Picture);
    // The center is used below without a check, so the popup needs a real city. MapCity keeps the
    // locked ones away, told ones among them.
    CenterController* center = city.Center();
    const auto showSupply = [&](WaterSuppliesCityIndicator& indicator, Label& speed) {
        const SupplyController* supply = FindSupply(*center, indicator.supplyId);
        // The speed goes away together with its supply; the indicator switches itself off in its
        // own OnShow.
        speed.Owner().SetActive(supply != nullptr);
        if (supply) speed.SetText(Format("{0}/{1}", supply->perHour, UnitWords::Current().hoursShort));
        indicator.Show(center);
    };
    showSupply(*waterIndicator, *waterSuppliesSpeed);
    showSupply(*oilIndicator, *oilSuppliesSpeed);
    visitButton->Owner().SetActive(city.State != CenterState::Active);
    // The object and the index are copied, as the click comes long after this call. The message
    // starts at the sign on the map, since the map is what receives it and the popup does not
    // belong to its hierarchy.
    visitButton->Clicks().Subscribe(showing, [this, onMap = city.OnMap, index = city.Index] {
        Hide();
        SendHierarchyFrom(onMap.Get(), RelocationIntentionMessage{index});
    });
}
void MapCityPopup::Describe(Fields& fields) {
    FIELDS(titleText, render, descriptionText, waterIndicator, waterSuppliesSpeed, oilIndicator, oilSuppliesSpeed,
           visitButton);
}

}  // namespace dawn
