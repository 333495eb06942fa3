/*
 * Runs the alchemy game's rules: its items and recipes, the fuel, the cooking and the counts for
 * analytics. SetEntity comes first, as it binds the saved status and builds items and then recipes
 * from the config; Activate then sets up when fuel is added. For cooking, CalculateEquation looks
 * up the recipe of two items and ResolveRecipe pays its reward, saves the discovery and shows the
 * result. Enter resets the session's counters, ResolveRecipe raises them and Exit reports them.
 */
#include "game/minigames/alchemy/Alchemy.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageService.h"
#include "game/city/CenterOfflineController.h"
#include "game/modes/GameMode.h"
#include "game/modules/Module.h"
#include "game/modules/Places.h"
#include "game/resources/CurrencyProviders.h"
#include "game/rewards/Reward.h"

namespace dawn {

void AlchemyItemData::Describe(Fields& fields) { FIELDS(id, name, description, spriteSource, flags); }
void AlchemyRecipeData::Describe(Fields& fields) {
    FIELDS(id, firstItemId, secondItemId, resultItemId);
    FIELD(foodReward, AtLeast(0));
    FIELDS(text);
}
void AlchemyConfig::Describe(Fields& fields) { FIELDS(items, recipes); }

// One routine both saves and loads, so the order of the calls is the format. The count comes
// before the ids, since loading needs it to know how many to read.
void AlchemyStatus::Save(SaveStream& s) {
    int count = static_cast<int>(receivedRecipes.size());
    s(fuelCount, count);
    if (s.IsLoading()) receivedRecipes.clear();
    for (int i = 0; i < count; ++i) {
        int id = s.IsLoading() ? 0 : receivedRecipes[static_cast<size_t>(i)];
        s(id);
        if (s.IsLoading()) receivedRecipes.push_back(id);
    }
    s(totalTries);
    // Older saves lack this number; reading it regardless would shift what follows.
    if (s.Since(1900)) s(sessionCount);
}

// ---- items and recipes ----

const LocalizableText* AlchemyRecipe::Replica() const {
    // Gives null for an empty text and for the marker that says there is nothing to tell.
    const std::string written = data.text.Written();
    return written.empty() || written == "{ignore}" ? nullptr : &data.text;
}

const std::vector<AlchemyItem*>& AlchemySection::Items() {
    // The exchange makes later calls skip the sorting while `ordered` stays set.
    if (!std::exchange(ordered, true)) {
        std::ranges::stable_sort(items, {}, [](const AlchemyItem* item) {
            // The group counts before the id: basic item 9 comes before trash item 2, and that
            // before ordinary item 1.
            const int group = Includes(item->Flags(), AlchemyItemFlags::Basic) ? 0 : IsTrash(item->Flags()) ? 1 : 2;
            return std::pair(group, item->Id());
        });
    }
    return items;
}

AlchemyItem* AlchemyService::FindItem(int id) const {
    const auto found = std::ranges::find_if(items, [id](const auto& item) { return item->Id() == id; });
    return found == items.end() ? nullptr : found->get();
}

// The order of the two items doesn't matter. Addresses are compared, not ids, so both must be
// items of this service.
AlchemyRecipe* AlchemyService::FindRecipe(const AlchemyItem& first, const AlchemyItem& second) const {
    const auto found = std::ranges::find_if(recipes, [&](const auto& recipe) {
        return (&recipe->first == &first && &recipe->second == &second) ||
               (&recipe->first == &second && &recipe->second == &first);
    });
    return found == recipes.end() ? nullptr : found->get();
}

int AlchemyService::RevealedRecipesCount() const {
    return static_cast<int>(std::ranges::count_if(recipes, [](const auto& recipe) { return recipe->resolved; }));
}
// Sets the flags alone; the saved list and the items' visibility stay as they are.
void AlchemyService::CheatResolveAllRecipes() {
    for (const auto& recipe : recipes) recipe->resolved = true;
}
int AlchemyService::RevealedItemsCount() const {
    return static_cast<int>(std::ranges::count_if(items, [](const auto& item) {
        return item->isDisplayable && !Includes(item->Flags(), AlchemyItemFlags::Basic);
    }));
}

void AlchemyService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<AlchemySettings>();
    status = &e.GetOrAddComponent<AlchemyStatus>();
    registered.Renew();
    ServicesRegistry::Register(registered, *this);
    // Sends the loaded number through the clamp and fills `availableFuel` from it. It needs
    // `status`, so it comes after that is bound.
    SetFuel(status->fuelCount);
    // Without a config there are no items or recipes, but the service is registered and has its
    // fuel.
    if (!settings || !settings->config) return;
    for (const AlchemyItemData& data : settings->config->items) {
        items.push_back(std::make_unique<AlchemyItem>(data));
        itemSection.Register(*items.back());
    }
    for (const AlchemyRecipeData& data : settings->config->recipes) {
        // Recipes hold references to items, so all items must exist by now. A recipe with an
        // unknown id is logged and left out, and the rest still load.
        AlchemyItem *first = FindItem(data.firstItemId), *second = FindItem(data.secondItemId),
                    *result = FindItem(data.resultItemId);
        if (!first || !second || !result) {
            LogError(Format("recipe {0} is made of something that there isn't", data.id));
            continue;
        }
        recipes.push_back(std::make_unique<AlchemyRecipe>(data, *first, *second, *result));
        AlchemyRecipe& recipe = *recipes.back();
        result->recipes.push_back(&recipe);
        recipe.resolved = std::ranges::find(status->receivedRecipes, data.id) != status->receivedRecipes.end();
        // One resolved recipe is enough to show an item; an unresolved one that comes later must
        // not hide it again.
        result->isDisplayable |= recipe.resolved;
    }
}

void AlchemyService::Disable() {
    subs.Renew();
    registered.Renew();
}

// ---- fuel ----

void AlchemyService::SetFuel(int fuel) {
    // The saved status and the observable value are set together, so they agree, within 0 and
    // MaxFuel.
    status->fuelCount = std::clamp(fuel, 0, MaxFuel);
    availableFuel = status->fuelCount;
}

void AlchemyService::Activate() {
    ICenter& city = *ICenter::Current();
    // For a city with an event id nothing is set up, and earlier subscriptions stay untouched.
    if (city.EventId()) return;
    subs.Renew();
    // Asks whether the game is open when fuel is due, not when this is subscribed, as it may open
    // in between.
    const auto refuel = [this] {
        if (IsOpen()) AddFuel();
    };
    if (settings && !IsOpen() && city.Index() >= settings->opensInCity) {
        const ModuleController* generator = city.FindModule(Places::Module_Main);
        // The level counts only in the opening city. With city 3 and level 20 set, city 3 waits
        // for level 20, city 5 asks for level 0, and city 2 doesn't get here.
        const int level = city.Index() == settings->opensInCity ? settings->opensAtLevel : 0;
        if (generator)
            generator->Level().Stream().First([level](int now) { return now >= level; }).Subscribe(subs, [this] {
                AddFuel();
            });
    }
    city.TimeController().Schedule(subs, {6, 0}, refuel);
    const auto* offline = city.CenterEntity().GetExistingController<CenterOfflineController>();
    // Time spent away is answered at once with a single refuel, however long it was.
    if (offline && offline->AwayTime() > 0) refuel();
    Message::Receive<CenterCompletingMessage>().First().Subscribe(subs, refuel);
}

// ---- cooking ----

void AlchemyService::CalculateEquation(AlchemyEquation& equation) const {
    // Both fields are written each time, so a missing item or an unknown pair clears an earlier
    // match to null.
    equation.recipe = equation.first && equation.second ? FindRecipe(*equation.first, *equation.second) : nullptr;
    equation.result = equation.recipe ? &equation.recipe->result : nullptr;
}

// The equation must have a recipe, so a match from CalculateEquation has to come first.
void AlchemyService::ResolveRecipe(const AlchemyEquation& equation) {
    AlchemyRecipe& recipe = *equation.recipe;
    recipe.resolved = true;
    const SingleCurrencyInstance food(Currency::CenterFood, recipe.FoodReward());
    if (ICurrencyData* store = Data(Currency::CenterFood)) store->Add(food.amount);
    Message::Publish(RewardsClaimedMessage(nullptr, {ClaimedSkinOf(food)}));
    // The saved list decides, not `resolved`, which the cheat sets too. Cooking a known recipe
    // again still pays food and counts as a try, but is not new.
    if (std::ranges::find(status->receivedRecipes, recipe.Id()) == status->receivedRecipes.end()) {
        status->receivedRecipes.push_back(recipe.Id());
        ++newRecipesCount;
    }
    ++status->totalTries;
    AlchemyItem& result = recipe.result;
    // Tested before the flag is set below, or no item would ever count as new.
    if (!result.isDisplayable) {
        ++newItemsCount;
        Message::Publish(
            AnalyticsEvent("minigame_alchemy_reveal", {{"index", status->sessionCount}, {"item_id", result.Id()}}));
    }
    // The old mark is cleared before the new one is set. The other way round, serving the same
    // item twice would leave it unmarked.
    if (lastServedItem) lastServedItem->isLastServed = false;
    result.isDisplayable = result.isLastServed = true;
    lastServedItem = &result;
}

void AlchemyService::Enter() {
    Message::Publish(AnalyticsEvent(
        "alchemy_game_start",
        {{"index", status->sessionCount}, {"recipes", RevealedRecipesCount()}, {"items", RevealedItemsCount()}}));
    ++status->sessionCount;
    // Unscaled, so that slowing or pausing the game's time does not change the playtime reported
    // at the exit.
    enterTime = Frame::Get().UnscaledTime();
    newItemsCount = newRecipesCount = 0;
}

// This event has the name of the start, too. What it says tells them apart.
void AlchemyService::Exit() {
    Message::Publish(AnalyticsEvent("alchemy_game_start", {{"index", status->sessionCount},
                                                           {"playtime", Frame::Get().UnscaledTime() - enterTime},
                                                           {"tries", status->totalTries},
                                                           {"new_items", newItemsCount},
                                                           {"new_recipes", newRecipesCount}}));
}

}  // namespace dawn
