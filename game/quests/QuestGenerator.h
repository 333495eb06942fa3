#pragma once

#include "game/quests/Quest.h"

// For tools that write long lists of quests: numbered copies of a few templates, each asking for more than the last.
namespace dawn {

struct QuestGenEntry {
    Handle<const QuestInfo> source;
    // Copies of this entry begin once another one has made so many, and each next copy waits for so many more.
    int activatorNumber = 1;
    float activatorStep = 1;
    int lastInstanceNumber = 1;
    float modifier = 0;  // how much more each copy asks for
};

class QuestInstanceGenerator {
public:
    explicit QuestInstanceGenerator(QuestGenEntry entry)
        : entry(std::move(entry)), currentActivator(static_cast<float>(this->entry.activatorNumber)) {}
    void SetTrigger(const QuestInstanceGenerator& other) { trigger = &other; }

    int LastGeneratedNumber() const { return lastGeneratedNumber; }
    bool IsLastInstanceGenerated() const { return lastGeneratedNumber >= entry.lastInstanceNumber; }
    // Makes the next copy, such as "Patrol_007". None while it has to wait and after the last one, unless it is forced.
    std::shared_ptr<const QuestInfo> Generate(bool force = false);

private:
    const QuestGenEntry entry;
    const QuestInstanceGenerator* trigger = nullptr;
    int lastGeneratedNumber = 0;
    float currentActivator;
};

}  // namespace dawn
