#pragma once

#include <vector>

#include "engine/content/AssetReference.h"
#include "engine/templates/Template.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

// What stands in the world as long as the program runs, whatever scenes come and go.
class ProjectScene : public Asset {
public:
    std::vector<AssetReference> assets;  // templates; one that is named twice is there twice
    void Describe(Fields& fields) override { FIELDS(assets); }
};

// A step of start-up that makes all of it.
StackState PrepareProjectScene();

void RegisterLoading(Types& types);

}  // namespace dawn
