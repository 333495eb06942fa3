#pragma once

#include <map>
#include <string>
#include <string_view>

namespace dawn {

// Small values that outlive the program: switches of the settings screen, the player's id. They stand in a text file of
// lines such as "Music=1", which is written anew at every change.
//
//     settings.Get("Music", 1)     1 until something else was set
class SettingsStore {
public:
    explicit SettingsStore(std::string path);

    bool Contains(std::string_view key) const { return Find(key) != nullptr; }
    // The fallback also stands in for a value of another kind.
    int Get(std::string_view key, int fallback) const;
    float Get(std::string_view key, float fallback) const;
    std::string Get(std::string_view key, std::string_view fallback) const;

    void Set(std::string_view key, int value);
    void Set(std::string_view key, float value);
    void Set(std::string_view key, std::string_view value);

private:
    const std::string* Find(std::string_view key) const;

    std::string path;
    std::map<std::string, std::string, std::less<>> values;
};

}  // namespace dawn
