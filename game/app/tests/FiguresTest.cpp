/*
 * Checks that the configured heroes have figures that can be told apart and animated. Looks are
 * found by name, the card's name followed by "Figure".
 */
#include <set>

#include "engine/models/figures/FigureLook.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCard.h"

namespace dawn {

using FiguresTest = CityTest;

TEST_F(FiguresTest, EachHeroHasALookOfHisOwnAndTheClipsThatTheGameAsksFor) {
    std::set<uint64_t> looks;
    for (const auto* hero : Assets::Get().FindAll<CharacterCardConfig>()) {
        const CardID id = hero->cardID;
        const auto* look = Assets::Get().Find<FigureLook>(NameOf(id) + "Figure");
        ASSERT_TRUE(look) << NameOf(id);
        // Inserting fails if the id is in the set already, so the later of two equal heroes is
        // reported.
        EXPECT_TRUE(looks.insert(look->LookId()).second) << NameOf(id) << " looks like somebody else";
        for (const char* clip : {"Idle", "Walk", "Run", "Happy", "Fall", "Action"})
            EXPECT_TRUE(look->Moves()->Find(clip)) << clip;
    }
}

}  // namespace dawn
