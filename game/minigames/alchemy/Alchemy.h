#pragma once

#include <memory>
#include <set>
#include <vector>

#include "engine/content/Asset.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/entities/EntityController.h"
#include "framework/localization/LocalizableText.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/modules/Center.h"
#include "game/resources/CurrencyInstance.h"

// What the kitchen finds out by putting two things into one pot.
namespace dawn {

#define ALCHEMY_ITEM_FLAGS(X) X(None, 0) X(Basic, 1) X(TrashSlurry, 2) X(TrashEdible, 4) X(TrashFood, 8) X(Trash, 14)
NAMED_ENUM(AlchemyItemFlags, int32_t, ALCHEMY_ITEM_FLAGS)
inline bool Includes(AlchemyItemFlags flags, AlchemyItemFlags any) {
    return (static_cast<int>(flags) & static_cast<int>(any)) != 0;
}
inline bool IsTrash(AlchemyItemFlags flags) { return Includes(flags, AlchemyItemFlags::Trash); }

struct AlchemyItemData {
    int id = 0;
    LocalizableText name, description;
    dawn::SpriteSource spriteSource;
    AlchemyItemFlags flags = AlchemyItemFlags::None;
    void Describe(Fields& fields);
};
struct AlchemyRecipeData {
    int id = 0, firstItemId = 0, secondItemId = 0, resultItemId = 0;
    int foodReward = 0;
    LocalizableText text;  // what somebody says when it is found; none, or "{ignore}"
    void Describe(Fields& fields);
};
class AlchemyConfig : public Asset {
public:
    std::vector<AlchemyItemData> items;
    std::vector<AlchemyRecipeData> recipes;
    void Describe(Fields& fields) override;
};

struct AlchemySettings : SettingsComponent {
    Handle<AlchemyConfig> config;
    // The generator's level there brings the book, and so does a later city.
    int opensInCity = 0, opensAtLevel = 0;
    void Describe(Fields& fields) override {
        FIELD(config, Required());
        FIELDS(opensInCity, opensAtLevel);
    }
};
struct AlchemyStatus : Component {
    int fuelCount = 0, totalTries = 0, sessionCount = 0;
    std::vector<int> receivedRecipes;
    void Save(SaveStream& s) override;
};

// ---- at run time ----

class AlchemyRecipe;

class AlchemyItem : public Mortal {
public:
    explicit AlchemyItem(const AlchemyItemData& data)
        : isDisplayable(Includes(data.flags, AlchemyItemFlags::Basic)), data(data) {}

    int Id() const { return data.id; }
    std::string Name() const { return data.name.Localize(); }
    std::string Description() const { return data.description.Localize(); }
    const dawn::SpriteSource& SpriteSource() const { return data.spriteSource; }
    AlchemyItemFlags Flags() const { return data.flags; }

    bool isDisplayable;                   // known: it has a picture, and can be used
    bool isLastServed = false;            // true for what came out of the pot last
    std::vector<AlchemyRecipe*> recipes;  // the recipes that lead to it

private:
    const AlchemyItemData& data;
};

class AlchemyRecipe : public Mortal {
public:
    AlchemyRecipe(const AlchemyRecipeData& data, AlchemyItem& first, AlchemyItem& second, AlchemyItem& result)
        : first(first), second(second), result(result), data(data) {}

    int Id() const { return data.id; }
    int FoodReward() const { return data.foodReward; }
    // What is said when it is cooked; most recipes have no such words.
    const LocalizableText* Replica() const;

    AlchemyItem &first, &second, &result;
    bool resolved = false;

private:
    const AlchemyRecipeData& data;
};

// What lies on the board.
struct AlchemyEquation : Mortal {
    AlchemyItem *first = nullptr, *second = nullptr, *result = nullptr;
    AlchemyRecipe* recipe = nullptr;
    bool isCooked = false;  // it only shows what came of it
};

// All items as the player sees them: the basic ones first, then trash, then the rest.
class AlchemySection : public Mortal {
public:
    void Register(AlchemyItem& item) { items.push_back(&item), ordered = false; }
    const std::vector<AlchemyItem*>& Items();

private:
    std::vector<AlchemyItem*> items;
    bool ordered = false;
};

// Something was cooked.
struct AlchemyCookedMessage {};

// The kitchen's book. Each dish takes a unit of fuel, of which there are three at six in the morning, once the book
// has come, with the first three.
class AlchemyService : public EntityController, public ICenterPart {
public:
    static constexpr int MaxFuel = 3;
    static AlchemyService* Get() { return ServicesRegistry::Get<AlchemyService>(); }

    bool IsOpen() const { return status->fuelCount > 0 || status->totalTries > 0; }
    const Property<int>& AvailableFuel() const { return availableFuel; }
    void AddFuel() { SetFuel(availableFuel + MaxFuel); }
    void ConsumeFuel() { SetFuel(availableFuel - 1); }

    AlchemyItem* FindItem(int id) const;
    // Finds the recipe of these two items, in either order.
    AlchemyRecipe* FindRecipe(const AlchemyItem& first, const AlchemyItem& second) const;
    void CalculateEquation(AlchemyEquation& equation) const;
    // Cooks the dish and gives what it brings. The caller takes the fuel for it.
    void ResolveRecipe(const AlchemyEquation& equation);

    AlchemySection& GetSection() { return itemSection; }
    const std::vector<std::unique_ptr<AlchemyRecipe>>& Recipes() const { return recipes; }
    int RevealedRecipesCount() const;
    int RevealedItemsCount() const;
    // For developers: makes all recipes known until the game is loaded anew, without rewards.
    void CheatResolveAllRecipes();

    // A visit of the player's, from its beginning to its end.
    void Enter();
    void Exit();

    void SetEntity(Entity& e) override;
    void Disable() override;
    void Activate() override;
    void Deactivate() override { subs.Renew(); }

private:
    void SetFuel(int fuel);

    const AlchemySettings* settings = nullptr;
    AlchemyStatus* status = nullptr;
    Property<int> availableFuel{0};
    std::vector<std::unique_ptr<AlchemyItem>> items;
    std::vector<std::unique_ptr<AlchemyRecipe>> recipes;
    AlchemySection itemSection;
    AlchemyItem* lastServedItem = nullptr;
    int newRecipesCount = 0, newItemsCount = 0;
    double enterTime = 0;
    Lifetime subs, registered;
};

}  // namespace dawn
