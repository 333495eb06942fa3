/*
 * Turns what designers set into models, and models into the things on the board. A group model
 * asks the config of each grade for its model, so the class of the config decides the class of the
 * model. Models keep references to their config and group, so both must outlive them. An instance
 * holds little of its own and judges a merge by its own type and the two models.
 */
#include "game/merge/Elements.h"

#include <algorithm>

#include "game/merge/LevelData.h"
#include "game/merge/MergeBubbles.h"

namespace dawn {

// ---- as designers set them ----

void ElementInfoConfig::Describe(Fields& fields) { FIELDS(groupUid, grade); }

void PurchaseData::Describe(Fields& fields) { FIELDS(purchasePrice, limit); }

void ElementDataConfig::Describe(Fields& fields) {
    FIELDS(icon, name, description, virodaDescription, boardIcon, type, canSell, sellPrice, purchaseData,
           spawnOnMergeMode, spawnOnMergeChance, bubbleSkipPrice, spawnedElement);
}

void ConsumableElementDataConfig::Describe(Fields& fields) {
    ElementDataConfig::Describe(fields);
    FIELDS(energyCount, reward);
}

void ElementGroupConfig::Describe(Fields& fields) {
    FIELDS(id, description, virodaDescription, color);
    // The code counts on at least one grade: without it MaxGrade would be -1, and a saved thing
    // would be looked up at that index.
    FIELD(grades, AtLeast(1));
}

std::shared_ptr<ElementModel> ElementDataConfig::CreateModel(int grade, ElementGroupModel& group) const {
    return std::make_shared<ElementModel>(grade, group, *this);
}
std::shared_ptr<ElementModel> ConsumableElementDataConfig::CreateModel(int grade, ElementGroupModel& group) const {
    return std::make_shared<ConsumableModel>(grade, group, *this);
}

// ---- models ----

ElementGroupModel::ElementGroupModel(const ElementGroupConfig& config) : config(config) {
    // The size before the push is the grade, so the first is 0 and an index in elements equals the
    // grade. MaxGrade still grows here and tells nothing to a model under construction.
    for (const auto& grade : config.grades)
        elements.push_back(grade->CreateModel(static_cast<int>(elements.size()), *this));
}

std::string ElementModel::Description(const TokenList& tokens) const {
    const LocalizableText& text = config.description.IsEmpty() ? group.Config().description : config.description;
    return text.Localize(tokens);
}
std::string ElementModel::VirodaDescription(const TokenList& tokens) const {
    const LocalizableText& text =
        config.virodaDescription.IsEmpty() ? group.Config().virodaDescription : config.virodaDescription;
    return text.IsEmpty() ? Description(tokens) : text.Localize(tokens);
}

std::optional<BonusSpawnInfo> ElementModel::BonusSpawn() const {
    switch (config.spawnOnMergeMode) {
        case SpawnOnMergeMode::Element: return BonusSpawnInfo{config.spawnedElement, config.spawnOnMergeChance, false};
        // The bonus is another thing of this very kind, inside a bubble; spawnedElement is not
        // looked at.
        case SpawnOnMergeMode::Bubble: return BonusSpawnInfo{Info(), config.spawnOnMergeChance, true};
        case SpawnOnMergeMode::None: break;
    }
    return {};
}

void ElementModel::AddSource(ElementModel& spawner) {
    if (std::ranges::find(sources, &spawner, &Handle<ElementModel>::Get) == sources.end())
        sources.emplace_back(&spawner);
}

int ElementModel::CountAvailable() const {
    // Asks the instance for its type and not the model, as a bubble shares the model of what is in
    // it. Two bikes and a bubbled one make 2.
    return static_cast<int>(std::ranges::count_if(
        availableInstances.Items(), [](const ElementPtr& one) { return one->Type() != ElementType::Bubble; }));
}

ElementPtr ElementModel::CreateInstance() { return std::make_shared<ElementModelInstance>(*this); }
ElementPtr ElementModel::CreateBubble(const MergeTwoBubblesConfig& bubbles) {
    return std::make_shared<BubbleModelInstance>(*this, bubbles);
}

ConsumableModel::ConsumableModel(int grade, ElementGroupModel& group, const ConsumableElementDataConfig& config)
    : ElementModel(grade, group, config),
      reward(config.reward ? *config.reward
                           : RewardInfo::AbsoluteResource(Currency::MergeTwoEnergy, config.energyCount, true)) {}

void ConsumableModel::Consume() const {
    const auto given = reward.CreateReward();
    given->Claim();
    given->OnAfterClaimed();
}

// ---- instances ----

bool ElementModelInstance::CanMergeWith(const ElementModelInstance& other) const {
    const ElementModel& partner = other.Model();
    switch (Type()) {
        case ElementType::Merger: return partner.CanSell() && !partner.IsMaxGrade();
        // Grade 0 has nothing below it to be made into.
        case ElementType::Separator: return partner.CanSell() && partner.Grade() > 0;
        case ElementType::Bubble: return false;
        // A group has one model for each grade, so the same model means the same group and grade.
        default: return !model.IsMaxGrade() && &partner == &model;
    }
}

std::shared_ptr<ElementData> ElementModelInstance::ToData() const {
    return std::make_shared<ElementData>(model.Info());
}

}  // namespace dawn
