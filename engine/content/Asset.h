#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Object.h"

namespace dawn {

// Something that designers set and name: a blueprint, a quest, a sprite, a table. There is one of each name, which many
// share, so most are given out as const. Its fields are those that the class describes.
class Asset : public Mortal {
public:
    const std::string& Name() const { return name; }
    // The hash of the name. Saves hold it.
    int32_t Id() const { return id; }

    // For designers, when all content is checked: what is wrong with it among the others that there are. "" for
    // nothing.
    virtual std::string Mistake() const { return ""; }

protected:
    // Is called when its fields are set and the assets they name are there.
    virtual void OnLoaded() {}
    virtual void OnDestroyed() {}

private:
    friend class Assets;
    std::string name;
    int32_t id = 0;
    std::vector<std::string> labels;
};

}  // namespace dawn
