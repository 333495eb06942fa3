#include "engine/system/Hash.h"

#include <md5.h>
#include <sha2.h>

#include "engine/text/Text.h"

namespace dawn {

int32_t NameHash(std::string_view name) {
    uint32_t even = 5381, odd = 5381;
    bool second = false;
    for (char16_t unit : ToUtf16(name)) {
        uint32_t& half = second ? odd : even;
        half = half * 33 ^ unit;
        second = !second;
    }
    return static_cast<int32_t>(even + odd * 1566083941);
}

std::string Md5(std::string_view text) {
    std::string ascii = ToAscii(text);
    char digits[MD5_DIGEST_STRING_LENGTH];
    return MD5Data(reinterpret_cast<const uint8_t*>(ascii.data()), ascii.size(), digits);
}

std::string Sha256(std::string_view bytes) {
    char digits[SHA256_DIGEST_STRING_LENGTH];
    return SHA256Data(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(), digits);
}

}  // namespace dawn
