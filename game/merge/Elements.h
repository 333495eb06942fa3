#pragma once

#include <optional>
#include <set>

#include "engine/reactive/Collections.h"
#include "framework/localization/LocalizableText.h"
#include "game/rewards/RewardInfo.h"

// What lies on the merge board. Things come in groups, and two of one grade make one of the next.
//
// A model is what all things of one group and grade have in common, an instance is one of them.
namespace dawn {

class ElementDataConfig;
class ElementGroupConfig;
class ElementModel;
class ElementModelInstance;
class LevelModel;
struct ElementData;
using ElementPtr = std::shared_ptr<ElementModelInstance>;

// Saves hold these numbers.
#define ELEMENT_GROUPS(X)                                                                                             \
    X(None, 0) X(Seeds, 1) X(SeedsContainer, 2) X(Bike, 3) X(Water, 4) X(Gem, 5) X(LootCrate, 6) X(Skull, 7)          \
    X(Pomegranate, 8) X(Wildlife, 9) X(MechanicTools, 10) X(BuilderTools, 11) X(Toolbox, 12) X(Energy, 13)            \
    X(RareCard, 14) X(EpicCard, 15) X(WildCard, 16) X(Separator, 17) X(ScrapPile, 18) X(Temp19, 19)
NAMED_ENUM(ElementGroupUid, uint16_t, ELEMENT_GROUPS)
void HasUnnamedValues(ElementGroupUid);  // content may have more of them, or have had

#define ELEMENT_TYPES(X)                                                                            \
    X(Common, 0) X(Bubble, 1) X(Spawner, 2) X(Consumable, 3)                                        \
    X(Merger, 4)    /* lifts whatever can be sold by a grade */                                     \
    X(Separator, 5) /* makes two of the grade below */
NAMED_ENUM(ElementType, uint8_t, ELEMENT_TYPES)

// In content: ["Bike", 3].
struct ElementInfoConfig {
    ElementGroupUid groupUid = ElementGroupUid::None;
    int grade = 0;

    bool operator==(const ElementInfoConfig&) const = default;
    void Describe(Fields& fields);
};

struct PurchaseData {
    SingleCurrencyInstance purchasePrice{Currency::Gems, 0};
    uint8_t limit = 1;  // how often it can be bought until the store has other things
    void Describe(Fields& fields);
};

#define SPAWN_ON_MERGE_MODES(X)                                          \
    X(None, 0) X(Element, 1) X(Bubble, 2) /* with another of its kind */
NAMED_ENUM(SpawnOnMergeMode, uint8_t, SPAWN_ON_MERGE_MODES)

// One grade, as designers set it. Derived classes are for what does more than lie there.
class ElementDataConfig : public Object {
public:
    LocalizableText name;
    LocalizableText description;        // a thing without one has that of its group
    LocalizableText virodaDescription;  // where it is seen outside of the board; none: that of its group, or the same
    SpriteSource icon, boardIcon;       // boardIcon: none where it is the same
    bool canSell = false;
    std::optional<ManagedCurrencyInfo> sellPrice;
    std::optional<PurchaseData> purchaseData;  // the store may have it
    SpawnOnMergeMode spawnOnMergeMode = SpawnOnMergeMode::None;
    float spawnOnMergeChance = 0;
    int bubbleSkipPrice = 0;
    ElementInfoConfig spawnedElement;
    ElementType type = ElementType::Common;  // mergers and separators are the other types

    virtual std::shared_ptr<ElementModel> CreateModel(int grade, class ElementGroupModel& group) const;
    void Describe(Fields& fields) override;
};

// A thing that a second tap uses up, which gives its reward.
class ConsumableElementDataConfig : public ElementDataConfig {
public:
    int energyCount = 0;
    std::optional<RewardInfo> reward;  // none: it gives energy

    std::shared_ptr<ElementModel> CreateModel(int grade, ElementGroupModel& group) const override;
    void Describe(Fields& fields) override;
};

class ElementGroupConfig : public Asset {
public:
    ElementGroupUid id = ElementGroupUid::None;
    LocalizableText description, virodaDescription;
    Color color = Color::Hex(0x8A7A66);  // behind its things on the board
    std::vector<std::shared_ptr<ElementDataConfig>> grades;
    void Describe(Fields& fields) override;
};

// What a merge may bring besides its result.
struct BonusSpawnInfo {
    ElementInfoConfig element;
    float chance = 0;
    bool bubbled = false;
};

class ElementGroupModel {
public:
    explicit ElementGroupModel(const ElementGroupConfig& config);

    const ElementGroupConfig& Config() const { return config; }
    ElementGroupUid ID() const { return config.id; }
    const std::vector<std::shared_ptr<ElementModel>>& Elements() const { return elements; }
    int MaxGrade() const { return static_cast<int>(elements.size()) - 1; }

    std::set<uint8_t> reachedGrades;  // the grades that the player has seen

private:
    const ElementGroupConfig& config;
    std::vector<std::shared_ptr<ElementModel>> elements;
};

class ElementModel : public Mortal {
public:
    ElementModel(int grade, ElementGroupModel& group, const ElementDataConfig& config)
        : config(config), grade(grade), group(group) {}

    virtual ElementType Type() const { return config.type; }
    int Grade() const { return grade; }
    bool IsMaxGrade() const { return grade == group.MaxGrade(); }
    ElementGroupModel& Group() const { return group; }
    ElementInfoConfig Info() const { return {group.ID(), grade}; }

    // Whether the player has seen such a thing.
    bool IsReached() const { return group.reachedGrades.contains(static_cast<uint8_t>(grade)); }
    void Reach() { group.reachedGrades.insert(static_cast<uint8_t>(grade)); }

    std::string Name() const { return config.name.Localize(); }
    std::string Description(const TokenList& tokens = {}) const;
    std::string VirodaDescription(const TokenList& tokens = {}) const;
    const SpriteSource& IconSource() const { return config.icon; }
    const SpriteSource& BoardIconSource() const { return config.boardIcon.IsEmpty() ? config.icon : config.boardIcon; }

    bool CanSell() const { return config.canSell; }
    const ManagedCurrencyInfo* SellPrice() const {
        return config.canSell && config.sellPrice ? &*config.sellPrice : nullptr;
    }
    const PurchaseData* Purchase() const { return config.purchaseData ? &*config.purchaseData : nullptr; }
    std::optional<BonusSpawnInfo> BonusSpawn() const;
    int BubbleSkipPrice() const { return BonusSpawn() ? config.bubbleSkipPrice : 0; }

    // Whether some order asks for it.
    bool IsGoalTarget() const { return goalTargetCount > 0; }
    int goalTargetCount = 0;

    // The spawners that it comes from, or that a lower grade of it comes from.
    const std::vector<Handle<ElementModel>>& Sources() const { return sources; }
    void AddSource(ElementModel& spawner);
    // The things of this kind that lie on open tiles, bubbles too.
    ObservableList<ElementPtr>& AvailableInstances() { return availableInstances; }
    const ObservableList<ElementPtr>& AvailableInstances() const { return availableInstances; }
    // Counts the available ones that are no bubbles.
    int CountAvailable() const;

    virtual ElementPtr CreateInstance();
    ElementPtr CreateBubble(const class MergeTwoBubblesConfig& bubbles);

protected:
    const ElementDataConfig& config;

private:
    const int grade;
    ElementGroupModel& group;
    std::vector<Handle<ElementModel>> sources;
    ObservableList<ElementPtr> availableInstances;
};

class ConsumableModel : public ElementModel {
public:
    ConsumableModel(int grade, ElementGroupModel& group, const ConsumableElementDataConfig& config);
    ElementType Type() const override { return ElementType::Consumable; }
    BigNumber Amount() const { return reward.GetAmount(); }
    void Consume() const;

private:
    const RewardInfo reward;
};

struct Cell {
    int x = -1, y = -1;  // from the lower left corner
    bool operator==(const Cell&) const = default;
};

class ElementModelInstance : public Object, public std::enable_shared_from_this<ElementModelInstance> {
public:
    explicit ElementModelInstance(ElementModel& model) : model(model) {}

    virtual ElementType Type() const { return model.Type(); }
    // The model of the thing. A bubble has that of what is in it.
    ElementModel& Model() const { return model; }
    Cell CurrentPosition() const { return position; }
    // Asked by who is dragged, and by who lies there: one of them must agree. Bubbles are never asked.
    virtual bool CanMergeWith(const ElementModelInstance& other) const;

    virtual std::shared_ptr<ElementData> ToData() const;
    // Takes over what the thing was when the game was saved. Data of another kind change nothing.
    virtual void LoadFromData(const ElementData& data) {}

protected:
    ElementModel& model;

private:
    friend class TileModel;
    friend class LevelModel;
    Cell position;
};

}  // namespace dawn
