#include <gtest/gtest.h>

#include <filesystem>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/system/Device.h"
#include "engine/system/Encoding.h"
#include "engine/system/Files.h"
#include "engine/system/Hash.h"

namespace dawn {
namespace {

TEST(Hash, NamesKeepTheirNumbers) {
    EXPECT_EQ(NameHash("abc"), 1099313834);
    EXPECT_EQ(NameHash(""), 371857150);
    EXPECT_NE(NameHash("Пустошь"), NameHash("Пустошъ"));
}

TEST(Hash, Md5ReadsTheAsciiForm) {
    EXPECT_EQ(Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Md5("ёж"), Md5("??"));
}

TEST(Encoding, FormValues) {
    EXPECT_EQ(FormEncode("a b&c=1 (ё)!~"), "a+b%26c%3d1+(%d1%91)!%7e");
    EXPECT_EQ(FormDecode("a+b%26c%3D1+(%d1%91)!"), "a b&c=1 (ё)!");
    EXPECT_EQ(FormDecode("100%,%4"), "100%,%4");
}

TEST(Encoding, Base64) {
    for (auto [bytes, text] :
         {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xFF", "+/8="}}) {
        EXPECT_EQ(Base64Encode(bytes), text);
        EXPECT_EQ(Base64Decode(text), bytes);
    }
    for (const char* wrong : {"Zg=", "Zg", "====", "Z===", "Zm 9", "=Zm9"}) {
        EXPECT_THROW(Base64Decode(wrong), FormatError) << wrong;
    }
}

class Folder : public testing::Test {
protected:
    void SetUp() override {
        std::string name = "/tmp/dawn.XXXXXX";
        folder = mkdtemp(name.data());
    }
    void TearDown() override { std::filesystem::remove_all(folder); }
    std::string folder;
};

using Files = Folder;

TEST_F(Files, AreReplacedListedAndDeleted) {
    std::string save = folder + "/Saves/autosave.sve", bytes("a\0\r\nb", 5);
    EXPECT_EQ(ReadFile(save), std::nullopt);
    EXPECT_TRUE(ReplaceFile(save, "old and longer"));
    EXPECT_TRUE(ReplaceFile(save, bytes));
    EXPECT_EQ(ReadFile(save), bytes);

    EXPECT_TRUE(AppendLine(folder + "/Saves/old/report.csv", "a;b"));
    EXPECT_TRUE(AppendLine(folder + "/Saves/old/report.csv", "c;d"));
    EXPECT_EQ(ReadFile(folder + "/Saves/old/report.csv"), "a;b\nc;d\n");
    EXPECT_TRUE(ReplaceFile(folder + "/Saves/old/1.sve", ""));
    EXPECT_EQ(ListFiles(folder + "/Saves/", ".sve"), (std::vector{save, folder + "/Saves/old/1.sve"}));
    EXPECT_EQ(ListFiles(folder).size(), 3) << "nothing temporary stays";

    EXPECT_TRUE(DeleteFile(save));
    EXPECT_TRUE(DeleteFile(save));
    EXPECT_FALSE(FileExists(save));
    EXPECT_TRUE(ListFiles(folder + "/none").empty());
}

TEST_F(Files, WhatAKilledGameLeftHalfWrittenGoesWithTheNextWrite) {
    const struct {
        const char* name;
        int secondsOld;
        bool stays;
    } cases[] = {
        {"/save.77.new", 3600, false},  {"/save.78.new", 5, true},  // another game is writing
        {"/save.mine.new", 3600, true}, {"/save.79", 3600, true},  {"/notes.77.new", 3600, true},
    };
    for (const auto& each : cases) {
        ASSERT_TRUE(AppendLine(folder + each.name, "half"));
        const auto written = std::filesystem::last_write_time(folder + each.name);
        std::filesystem::last_write_time(folder + each.name, written - std::chrono::seconds(each.secondsOld));
    }
    ASSERT_TRUE(ReplaceFile(folder + "/save", "whole"));
    for (const auto& each : cases) EXPECT_EQ(FileExists(folder + each.name), each.stays) << each.name;
}

TEST_F(Files, AFailedWriteSaysSoAndKeepsTheOldFile) {
    std::string path = folder + "/full";
    std::filesystem::create_directories(path + "/folder");
    std::string logged;
    LogReader before = SetLogReader([&logged](LogLevel, const std::string& text) { logged = text; });
    EXPECT_FALSE(ReplaceFile(path, "new"));
    EXPECT_EQ(logged, "can't write " + path + ": Is a directory");
    EXPECT_TRUE(std::filesystem::exists(path + "/folder"));
    EXPECT_FALSE(AppendLine("/dev/full", "x"));
    EXPECT_EQ(logged, "can't write /dev/full: No space left on device");
    SetLogReader(before);
}

using Devices = Folder;

TEST_F(Devices, SettingsOutliveTheProgram) {
    {
        Device device(folder);
        SettingsStore& settings = Device::Get().settings;
        EXPECT_EQ(settings.Get("Music", 1), 1);
        settings.Set("Music", 0);
        settings.Set("ShiftLastSeen", 0.1f);
        settings.Set("timeServer", "wKgB=\nё");
        settings.Set("atdats", "");
    }
    EXPECT_EQ(ReadFile(folder + "/settings.txt"), "Music=0\nShiftLastSeen=0.1\natdats=\ntimeServer=wKgB%3d%0a%d1%91\n");
    Device device(folder);
    EXPECT_EQ(device.settings.Get("Music", 1), 0);
    EXPECT_EQ(device.settings.Get("ShiftLastSeen", 0.0f), 0.1f);
    EXPECT_EQ(device.settings.Get("timeServer", ""), "wKgB=\nё");
    EXPECT_EQ(device.settings.Get("timeServer", 5), 5) << "no number";
    EXPECT_TRUE(device.settings.Contains("atdats"));
    EXPECT_FALSE(device.settings.Contains("Sounds"));
}

TEST_F(Devices, LocalTimeFollowsTheZoneOfThatDay) {
    Device device(folder);
    device.utcTime = [] { return DateTime(2025, 7, 1, 22, 30); };
    device.timeZone = [](DateTime utc) { return TimeSpan::FromHours(utc.Month() == 7 ? 2 : 1); };
    EXPECT_EQ(device.LocalTime(), DateTime(2025, 7, 2, 0, 30));
    EXPECT_EQ(device.ToLocal(DateTime(2025, 1, 1)), DateTime(2025, 1, 1, 1));
}

TEST_F(Devices, TheSystemTellsZoneAndLanguage) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    setenv("LC_ALL", "ru_RU.UTF-8", 1);
    tzset();
    Device device(folder);
    device.FollowSystem();
    EXPECT_EQ(device.ToLocal(DateTime(2025, 7, 1)).Hour(), 2);
    EXPECT_EQ(device.ToLocal(DateTime(2025, 1, 1)).Hour(), 1);
    EXPECT_EQ(device.language, "ru");
    EXPECT_GT(device.utcTime(), DateTime(2024, 1, 1));
    unsetenv("TZ");
    unsetenv("LC_ALL");
    tzset();
}

TEST_F(Devices, ALinkIsOneArgumentOfTheBrowser) {
    // A browser that notes what it was given.
    std::string browser = folder + "/xdg-open", path = std::getenv("PATH");
    ASSERT_TRUE(ReplaceFile(browser, "#!/bin/sh\ncd " + folder + "\nprintf '%s|' \"$@\" > got.new\nmv got.new got\n"));
    std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
    setenv("PATH", (folder + ":" + path).c_str(), 1);
    Device device(folder);
    device.FollowSystem();
    const auto got = [&](const char* link) {
        std::filesystem::remove(folder + "/got");
        device.openLink(link);
        for (int i = 0; i < 500 && !FileExists(folder + "/got"); ++i) usleep(10000);
        return ReadFile(folder + "/got");
    };
    EXPECT_EQ(got("https://example.org/?a=1&b=$(date); ls"), "https://example.org/?a=1&b=$(date); ls|");
    EXPECT_EQ(got("market://details?id=a.b"), "https://play.google.com/store/apps/details?id=a.b|");
    setenv("PATH", path.c_str(), 1);
}

}  // namespace
}  // namespace dawn
