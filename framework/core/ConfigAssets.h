#pragma once

#include "engine/content/Asset.h"
#include "engine/motion/Curve.h"

// Small assets that several libraries read.
namespace dawn {

class Types;

// One curve that many settings share.
class AnimationCurveSource : public Asset {
public:
    Curve curve;

    void Describe(Fields& fields) override;
};

// How stores and services know the game.
class CredentialsConfig : public Asset {
public:
    int64_t appStoreId = 111;

    // The game's page in the store of the phone it was made for.
    static std::string StoreURL();

    void Describe(Fields& fields) override;
};

// Registers these assets, and the behaviours of this library that content can name.
void RegisterConfigAssets(Types& types);

}  // namespace dawn
