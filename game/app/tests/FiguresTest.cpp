#include <set>

#include "engine/models/FigureLook.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/interface/Cards.h"

namespace dawn {

using FiguresTest = CityTest;

TEST_F(FiguresTest, EachHeroHasALookOfHisOwnAndTheClipsThatTheGameAsksFor) {
    std::set<uint64_t> looks;
    for (CardID id : ValuesOf<CardID>()) {
        if (id == CardID::None) continue;
        const auto* look = Assets::Get().Find<FigureLook>(NameOf(id) + "Figure");
        ASSERT_TRUE(look) << NameOf(id);
        EXPECT_TRUE(looks.insert(look->LookId()).second) << NameOf(id) << " looks like somebody else";
        for (const char* clip : {"Idle", "Walk", "Run", "Happy", "Fall", "Action"})
            EXPECT_TRUE(look->Moves()->Find(clip)) << clip;
    }
}

}  // namespace dawn
