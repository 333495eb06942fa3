/*
 * Pins the exact texts that UIHelper writes, above all at the edges: halves, shares beyond 0 and
 * 1, times just below the next unit, and amounts that round to nothing. The temperature test also
 * covers the stored unit and its stream, and needs a settings folder of its own.
 */
#include "framework/ui/values/UIHelper.h"

#include <gtest/gtest.h>

#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "framework/ui/values/TemperatureSettings.h"

namespace dawn::UIHelper {

TEST(UIHelper, FormatsNumbers) {
    EXPECT_EQ(FormatNumber(1234567), "1,234,567");
    // Zero counts as a gain here, unlike in PerMinute, which writes it without a sign.
    EXPECT_EQ(FormatNumber(0, true), "+0");
    EXPECT_EQ(FormatNumber(-5, true), "-5");
    EXPECT_EQ(FormatMultiplierFloat(1.2345, "0.##"), "×1.23");
    EXPECT_EQ(FormatRaiting(3), "#3");
}

TEST(UIHelper, FormatsPercents) {
    struct Case {
        float chance;
        const char* text;
    };
    // 12.5 and 0.5 go down and 37.5 goes up, since halves round to the even number. The last two
    // cases lie outside 0 to 1 and are held at the ends.
    for (auto [chance, text] : {Case{0.125f, "12%"}, {0.375f, "38%"}, {0.005f, "0%"}, {1.5f, "100%"}, {-1, "0%"}}) {
        EXPECT_EQ(AsIntPercent(chance), text) << chance;
    }
    EXPECT_EQ(AsIntPercent(150), "100%");
    EXPECT_EQ(AsIntPercent(-3), "0%");
    // The share is clamped before it is written, so 150 never reaches the pattern.
    EXPECT_EQ(AsFloatPercent(1.5f, "0"), "100%");
    EXPECT_EQ(AsFloatPercent(0.1234f, "0.#"), "12.3%");
}

TEST(UIHelper, ColoursTexts) {
    EXPECT_EQ(Colorize("x", "#B9FF72"), "<color=#B9FF72>x</color>");
    EXPECT_EQ(Colorize("x", ""), "x");
    EXPECT_EQ(FormatColor("x", false), "<color=#F83D3D>x</color>");
}

TEST(UIHelper, FormatsTimes) {
    struct Case {
        TimeSpan time;
        const char *text, *withFraction, *inOneUnit;
    };
    // Each row holds a time, then its text without fractions, with them, and in one unit. The pair
    // at 4:00:00 and 3:59:59 shows where the single unit changes from hours to minutes, and the
    // fraction changes nothing from a minute upwards.
    for (const Case& c : {
             Case{{1, 3, 0, 0}, "1d 3h", "1d 3h", "1 d"},
             {{0, 4, 0, 0}, "4h 00m", "4h 00m", "4 h"},
             {{0, 3, 59, 59}, "3h 59m", "3h 59m", "239 min"},
             {{0, 2, 5, 0}, "2h 05m", "2h 05m", "125 min"},
             {{0, 0, 1, 7}, "1m 07s", "1m 07s", "1 min"},
             {TimeSpan::FromSeconds(59.5), "59s", "59.5s", "59.5 s"},
             {TimeSpan::FromSeconds(30.456), "30s", "30.5s", "30.46 s"},
             {TimeSpan::FromSeconds(9.876), "9s", "9.88s", "9.88 s"},
             {TimeSpan::FromSeconds(-5), "-5s", "-5s", "-5 s"},
         }) {
        EXPECT_EQ(FormatTime(c.time), c.text);
        EXPECT_EQ(FormatTime(c.time, true), c.withFraction);
        EXPECT_EQ(FormatWeightedTime(c.time), c.inOneUnit);
    }
}

TEST(UIHelper, FormatsRates) {
    EXPECT_EQ(PerMinute(12.5f, true, "0.#"), "+12.5/m");
    EXPECT_EQ(PerMinute(0, true, "0.#"), "0/m");
    // The minus comes from WithSign, as the amount is formatted from its absolute value.
    EXPECT_EQ(PerMinute(-2, true, "0.#"), "-2/m");
    EXPECT_EQ(PerMinute(0.3f, true, "N0"), "0/m") << "nobody sees that it is more than nothing";
    EXPECT_EQ(PerMinute(-0.3f, true, "N0"), "0/m");
}

TEST(UIHelper, ShowsTemperaturesInThePlayersUnit) {
    const std::string folder = testing::TempDir() + "temperatures";
    // Removes what an earlier run stored, for the first expectations rely on the default,
    // Fahrenheit.
    DeleteFile(folder + "/settings.txt");
    Device device(folder);
    Lifetime life;
    int choices = 0;
    // The subject is static and outlasts the test, while the callback refers to a local counter.
    // The subscription therefore has to end with `life`.
    TemperatureSettings::OnModeChanged().Subscribe(life, [&] { ++choices; });
    // 20 * 1.8 + 32 = 68.
    EXPECT_EQ(ToDegrees(20), 68);
    EXPECT_EQ(DegreesSymbol(), "°F");
    TemperatureSettings::SetMode(TemperatureMode::Celsius);
    TemperatureSettings::SetMode(TemperatureMode::Celsius);
    EXPECT_EQ(ToDegrees(20), 20);
    EXPECT_EQ(DegreesSymbol(), "°C");
    // The same unit was set twice, and both times were announced.
    EXPECT_EQ(choices, 2);
}

}  // namespace dawn::UIHelper
