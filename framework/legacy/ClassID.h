#pragma once

#include <memory>
#include <string>

#include "engine/base/Enums.h"
#include "engine/base/Errors.h"
#include "engine/base/Types.h"

namespace dawn {
class SaveStream;
}

// What is left of an older generation of the framework: a few features still run on it, and saves hold its records.
namespace dawn::utilities {

// The number of a class in those records, which have it in front where others have a TypeAlias. It never changes. Both
// share the table of types:
//
//     AddClass<InAppReviewStatus>(types, ClassID::InAppReviewStatus);
#define CLASS_IDS(X)                                                                                        \
    X(SerializationContext, -900) X(Entity, -899) X(BattlePassController, -898) X(BattlePassStatus, -897)   \
    X(IntQuestController, -896) X(IntQuestCommonStatus, -895) X(BigNumberQuestController, -894)             \
    X(BigNumberQuestCommonStatus, -893) X(QuestsController, -892) X(QuestsStatus, -891)                     \
    X(PeriodicQuestsController, -890) X(PeriodicQuestsStatus, -889) X(InAppReviewController, -888)          \
    X(InAppReviewStatus, -887) X(QuillonInAppReviewStatus, -886)
NAMED_ENUM(ClassID, int32_t, CLASS_IDS)

template <class T>
void AddClass(Types& types, ClassID id) {
    types.Add<T>(static_cast<uint16_t>(id), "utilities." + NameOf(id));
}

// A new object of the class tied to it. Raises when there is none.
std::shared_ptr<Object> Make(ClassID id);
// Writes or reads an object after its number. It must exist.
void SaveObject(SaveStream& s, std::shared_ptr<Object>& object);

// One object with all that it holds, as a file of its own. An error in the log and false when it cannot be written.
[[nodiscard]] bool SerializeToFile(const std::string& path, std::shared_ptr<Object> object);
// Gives nothing when there is no such file.
std::shared_ptr<Object> DeserializeFromFile(const std::string& path);

template <class T>
std::shared_ptr<T> Make(ClassID id) {
    auto made = std::dynamic_pointer_cast<T>(Make(id));
    if (!made) throw InvalidCast(NameOf(id) + " is of another class than expected");
    return made;
}

template <class T>
void SaveObject(SaveStream& s, std::shared_ptr<T>& object) {
    std::shared_ptr<Object> any = object;
    SaveObject(s, any);
    object = std::dynamic_pointer_cast<T>(any);
    if (!object) throw InvalidCast("an object of another class was saved");
}

}  // namespace dawn::utilities
