#include "engine/system/Signature.h"

#include <nettle/eddsa.h>

#include <charconv>

#include "engine/base/Errors.h"

namespace dawn {

namespace {

template <size_t Size>
std::string ToHex(const std::array<uint8_t, Size>& bytes) {
    std::string text;
    for (const uint8_t byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

template <size_t Size>
bool FromHex(std::string_view text, std::array<uint8_t, Size>& bytes) {
    if (text.size() != 2 * Size) return false;
    for (size_t i = 0; i < Size; ++i) {
        const char* digits = text.data() + 2 * i;
        if (std::from_chars(digits, digits + 2, bytes[i], 16).ptr != digits + 2) return false;
    }
    return true;
}

const uint8_t* Bytes(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }

}  // namespace

SigningKey::SigningKey(std::string_view secret) {
    if (!FromHex(secret, privateKey)) throw FormatError("a key has 64 hexadecimal digits");
    ed25519_sha512_public_key(publicKey.data(), privateKey.data());
    publicText = ToHex(publicKey);
}

std::string SigningKey::Sign(std::string_view text) const {
    std::array<uint8_t, ED25519_SIGNATURE_SIZE> signature;
    ed25519_sha512_sign(publicKey.data(), privateKey.data(), text.size(), Bytes(text), signature.data());
    return ToHex(signature);
}

bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature) {
    std::array<uint8_t, ED25519_KEY_SIZE> key;
    std::array<uint8_t, ED25519_SIGNATURE_SIZE> signedWith;
    return FromHex(publicKey, key) && FromHex(signature, signedWith) &&
           ed25519_sha512_verify(key.data(), text.size(), Bytes(text), signedWith.data()) == 1;
}

}  // namespace dawn
