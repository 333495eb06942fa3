#include "game/totems/TotemsMechanic.h"

#include <gtest/gtest.h>

#include "engine/content/Assets.h"
#include "framework/core/MessageService.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityRx.h"
#include "game/totems/TotemRewards.h"
#include "game/totems/TotemsModuleController.h"

namespace dawn {
namespace {

struct TotemsTest : testing::Test {
    Frame frame;
    Lifetime life;
    VersionsController versions{"0.26.3"};
    MessageService messages;
    Dimension general{DimensionName::General};

    TotemsTest() {
        Types& types = Types::Get();
        types.Clear();
        RegisterEntities(types);
        RegisterTotems(types);
        ServicesRegistry::Register(life, versions);
        ServicesRegistry::Register(life, messages);
    }
    ~TotemsTest() override { Types::Get().Clear(); }
};

}  // namespace

TEST_F(TotemsTest, OldSavesHadNoRarities) {
    const std::string old = SaveStream::Write(2399, [](SaveStream& s) {
        int count = 1, id = 77, total = 5;
        s(count, id, total);
    });
    TotemsStatusComponent status;
    SaveStream::Read(old, 2399, [&](SaveStream& s) { status.Save(s); });
    ASSERT_EQ(status.totems.size(), 1u);
    EXPECT_EQ(status.totems[0]->ID, (TotemID{77, TotemRarity::Default}));
    EXPECT_EQ(status.totems[0]->TotalAmount, 5);
}

TEST(TotemRarityTest, EverySecondStepTakesWhatIsAlike) {
    EXPECT_EQ(GetUpgradeRules(TotemRarity::Common), TotemUpgradeRules::Strict);
    EXPECT_EQ(GetUpgradeRules(TotemRarity::EpicPlus), TotemUpgradeRules::Typed);
    EXPECT_EQ(GetNextRarity(TotemRarity::EpicPlus), TotemRarity::Legendary);
    EXPECT_EQ(ToAnalyticsName(TotemRarity::CommonPlus), "common_plus");
    EXPECT_THROW(GetNextRarity(TotemRarity::Default), ArgumentOutOfRange);
}

}  // namespace dawn
