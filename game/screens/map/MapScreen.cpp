#include "game/screens/map/MapScreen.h"

#include <algorithm>

#include "framework/ui/Notifications.h"
#include "framework/ui/UiManager.h"
#include "game/rewards/Reward.h"
#include "game/ui/Pointer.h"

namespace dawn {

static std::vector<CenterController*> AllCities() {
    std::vector<CenterController*> cities;
    for (const auto& center : VirodaMode::Get()->Centers()) {
        if (auto* city = dynamic_cast<CenterController*>(center.Get())) cities.push_back(city);
    }
    return cities;
}
// None where it makes nothing for the player.
static SupplyController* FindSupply(const CenterController& city, SupplyId id) {
    auto* supplies = city.GetEntity().GetExistingController<SuppliesController>();
    SupplyController* supply = supplies ? &supplies->GetSupply(id) : nullptr;
    return supply && supply->IsAvailable() ? supply : nullptr;
}

// ---- the supplies of one city ----

void WaterSuppliesCityIndicator::OnShow(CenterController& city) {
    SupplyController* supply = FindSupply(city, supplyId);
    if (!supply) return Owner().SetActive(false);
    supply->UpdateCurrent();
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(Icon(ToResource(supplyId)));
    UpdateValues(*supply, false);
    button->Clicks().Subscribe(showing, [this, supply] { Gather(*supply); });
}

void WaterSuppliesCityIndicator::UpdateValues(const SupplyController& supply, bool animate) {
    if (hideIfEmpty && !supply.HasAny()) return Owner().SetActive(false);
    skinSwitcher->ActivateSkin(supply.IsFull() ? 1 : 0);
    progressBar->SetValue(supply.Progress(), animate);
    waterText->SetText(Format("{0}/{1}", supply.Current(), supply.limit));
    button->SetInteractable(supply.HasAny());
}

void WaterSuppliesCityIndicator::Gather(SupplyController& supply) {
    ISupplyReceiver* store = ISupplyReceiver::GetSupplyReceiver(supplyId);
    if (!supply.HasAny() || !store) return;
    const BigNumber taken = store->AddFromSupplies(supply);
    if (taken <= 0) return ShowWarning(notEnoughSpace.Localize());
    UpdateValues(supply, true);
    Message::Publish(RewardsClaimedMessage(&Owner(), {ClaimedSkinOf({store->StoredCurrency(), taken})}, true));
    clickSound.Play();
}

void WaterSuppliesCityIndicator::Describe(Fields& fields) {
    fields.Add("supplyId", supplyId);
    fields.Add("hideIfEmpty", hideIfEmpty);
    fields.Add("button", button);
    fields.Add("icon", icon);
    fields.Add("progressBar", progressBar);
    fields.Add("waterText", waterText);
    fields.Add("skinSwitcher", skinSwitcher);
    fields.Add("notEnoughSpace", notEnoughSpace);
    fields.Add("clickSound", clickSound);
}

// ---- the stores here ----

void SupplyMapIndicator::OnShow() {
    const ISupplyReceiver* store = ISupplyReceiver::GetSupplyReceiver(supplyId);
    if (!store) return Owner().SetActive(false);
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(Icon(store->StoredCurrency()));
    store->ResourceChanged().StartWith({}).Subscribe(showing, [this, store] {
        progressBar->SetValue(store->Ratio(), true);
        waterText->SetText(Format("{0}/{1}", store->Stored(), store->Cap()));
    });
}

void SupplyMapIndicator::Describe(Fields& fields) {
    fields.Add("supplyId", supplyId);
    fields.Add("icon", icon);
    fields.Add("progressBar", progressBar);
    fields.Add("waterText", waterText);
}

// ---- the cities ----

void MapCity::OnShow(CenterController& city) {
    const CenterCommonSettings& settings = city.CommonSettings();
    const bool isLocked = city.State() == CenterState::Locked;
    pictureLoader.image = picture.Get();
    pictureLoader.LoadImmediate(isLocked ? settings.lockedPicture : settings.unlockedPicture);
    number->SetText(Format("{0}", city.Number()));
    title->SetText(city.Name());
    description->SetText(settings.description.Localize());
    skinSwitcher->ActivateSkin(static_cast<int>(city.State()));
    waterSupplies->Show(&city);
    oilSupplies->Show(&city);
}

void MapCity::Describe(Fields& fields) {
    fields.Add("picture", picture);
    fields.Add("number", number);
    fields.Add("title", title);
    fields.Add("description", description);
    fields.Add("waterSupplies", waterSupplies);
    fields.Add("oilSupplies", oilSupplies);
    fields.Add("skinSwitcher", skinSwitcher);
}

void MapScreen::OnShow() {
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    waterMapIndicator->Show();
    oilMapIndicator->Show();
    cities->ShowAll(AllCities());
}

// The first city that has some.
void MapScreen::ShowHelper(QuestContext context) {
    for (const auto& city : cities->Panels()) {
        const auto& supplies = context == QuestContext::OilSupply ? city->oilSupplies : city->waterSupplies;
        if (supplies->Owner().IsActive()) return PointAtControl(supplies->button.Get());
    }
}

void MapScreen::Describe(Fields& fields) {
    fields.Add("waterMapIndicator", waterMapIndicator);
    fields.Add("oilMapIndicator", oilMapIndicator);
    fields.Add("cities", cities);
}

// ---- its tab ----

static bool IsSupplyWaiting(SupplyId id) {
    const ISupplyReceiver* store = ISupplyReceiver::GetSupplyReceiver(id);
    if (!store || store->IsFull()) return false;
    return std::ranges::any_of(AllCities(), [id](const CenterController* city) {
        SupplyController* supply = FindSupply(*city, id);
        if (supply) supply->UpdateCurrent();
        return supply && supply->IsFull();
    });
}

void WaterSuppliesTabIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    Message::Receive<SupplyGatheredMessage>().AsUnit().StartWith({}).Subscribe(showing, [tell] {
        tell(IsSupplyWaiting(SupplyId::Water) || IsSupplyWaiting(SupplyId::Oil));
    });
}

void RegisterMapScreens(Types& types) {
    AddScreen<MapScreen>(types, UiElementType::MapScreen);
    types.Add<WaterSuppliesTabIndicator>();
}

}  // namespace dawn
