#pragma once

#include <string>

#include "engine/base/Callback.h"

namespace dawn {

// What stands behind the keys that content writes on its screens, such as "{settings.music}". The game's texts answer.
class KeyedTexts {
public:
    static KeyedTexts& Get();  // of the running game

    // Is to be called again when the language changes: what is on the screen then follows.
    void Use(Callback<std::string(const std::string& written)> reader);
    std::string Read(const std::string& written) const;
    int Changes() const { return changes; }

private:
    Callback<std::string(const std::string&)> read;
    int changes = 1;
};

}  // namespace dawn
