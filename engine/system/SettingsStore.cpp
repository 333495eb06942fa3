#include "engine/system/SettingsStore.h"

#include <algorithm>

#include "engine/system/Encoding.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"

namespace dawn {

SettingsStore::SettingsStore(std::string path) : path(std::move(path)) {
    std::string text = ReadFile(this->path).value_or("");
    for (std::string_view rest = text; !rest.empty();) {
        std::string_view line = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
        size_t sign = line.find('=');
        if (sign != line.npos) values[FormDecode(line.substr(0, sign))] = FormDecode(line.substr(sign + 1));
    }
}

const std::string* SettingsStore::Find(std::string_view key) const {
    auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second;
}

int SettingsStore::Get(std::string_view key, int fallback) const {
    const std::string* value = Find(key);
    return value ? ParseInt(*value).value_or(fallback) : fallback;
}

float SettingsStore::Get(std::string_view key, float fallback) const {
    const std::string* value = Find(key);
    return value ? ParseFloat(*value).value_or(fallback) : fallback;
}

std::string SettingsStore::Get(std::string_view key, std::string_view fallback) const {
    const std::string* value = Find(key);
    return value ? *value : std::string(fallback);
}

void SettingsStore::Set(std::string_view key, int value) { Set(key, ToText(value)); }
void SettingsStore::Set(std::string_view key, float value) { Set(key, ToText(value)); }

void SettingsStore::Set(std::string_view key, std::string_view value) {
    auto [place, added] = values.try_emplace(std::string(key));
    if (!added && place->second == value) return;
    place->second = value;

    std::string text;
    for (const auto& [name, content] : values) text += FormEncode(name) + "=" + FormEncode(content) + "\n";
    (void)ReplaceFile(path, text);  // a failure is in the log, and the value holds until the program ends
}

}  // namespace dawn
