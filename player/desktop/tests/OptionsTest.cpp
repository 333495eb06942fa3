/*
 * Checks how Options::Read turns command line words into values, and that it throws ArgumentError
 * for words it can't use. Each call starts from its own list, so no case depends on another.
 */
#include "player/desktop/Options.h"

#include <gtest/gtest.h>

#include "engine/base/Errors.h"

namespace dawn {

TEST(Options, AreReadAsPeopleWriteThem) {
    const Options options = Options::Read(
        {"--unseen", "--for", "10m", "--data", "saves/", "--seed", "7", "--picture", "a.png", "--server", "http://a/"});
    EXPECT_TRUE(options.isUnseen);
    // Ten minutes of 60 seconds. Further down, 1.5h gives 1.5 times 3600, which is 5400, and a
    // number without a unit counts as seconds.
    EXPECT_EQ(options.seconds, 600);
    EXPECT_EQ(options.dataFolder, "saves");
    EXPECT_EQ(options.seed, 7u);
    EXPECT_EQ(options.picture, "a.png");
    EXPECT_EQ(options.server, "http://a/");
    EXPECT_EQ(Options::Read({"--server", "10.0.0.2:4747"}).server, "http://10.0.0.2:4747/");
    EXPECT_EQ(Options::Read({"--for", "1.5h"}).seconds, 5400);
    EXPECT_EQ(Options::Read({"--size", "1920x1080"}).size, Vector2(1920, 1080));
    EXPECT_EQ(Options::Read({"--for", "30"}).seconds, 30);
}

TEST(Options, MistakesAreNamed) {
    // An unknown name, a missing value, values that can't be read or are out of range, and options
    // that exclude each other. In 800x600px a readable start isn't enough: the rest counts too.
    for (const std::vector<std::string>& wrong : std::vector<std::vector<std::string>>{{"--fast"},
                                                                                       {"--for"},
                                                                                       {"--for", "soon"},
                                                                                       {"--for", "5w"},
                                                                                       {"--for", "-3"},
                                                                                       {"--seed", "x"},
                                                                                       {"--size", "10x10"},
                                                                                       {"--size", "big"},
                                                                                       {"--size", "800x600px"},
                                                                                       {"--seed", ""},
                                                                                       {"--server", "ftp://a/"},
                                                                                       {"--server", "a", "--invite"},
                                                                                       {"--days", "3", "--invite"}}) {
        // Only the first word is printed on failure, so cases that share it look alike there.
        EXPECT_THROW(Options::Read(wrong), ArgumentError) << wrong.front();
    }
}

}  // namespace dawn
