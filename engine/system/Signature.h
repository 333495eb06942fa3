#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace dawn {

// Signs with a secret that nobody is told: whoever knows the public half can check a signature, and make none.
class SigningKey {
public:
    // The secret has 64 hexadecimal digits, such as Sha256 gives. The same one gives the same key.
    explicit SigningKey(std::string_view secret);

    // The public half in hexadecimal digits, in which signatures are written, too.
    const std::string& Public() const { return publicText; }
    std::string Sign(std::string_view text) const;

private:
    std::array<uint8_t, 32> privateKey{}, publicKey{};
    std::string publicText;
};

bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature);

}  // namespace dawn
