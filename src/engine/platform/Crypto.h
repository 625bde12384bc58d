// The few ciphers and digests that files, servers and the wallet ask for.
#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>

#include "engine/platform/Folders.h"

namespace Crypto {

using Sha1Digest = std::array<std::byte, 20>;
Sha1Digest Sha1(std::span<const std::byte> data);

// AES-256 in CBC mode with PKCS#7 padding. Deciphering what was not enciphered with this key and vector, or was
// damaged, is an ArgumentError whenever the padding shows it.
using Aes256Key = std::array<std::byte, 32>;
using AesVector = std::array<std::byte, 16>;
Bytes EncryptAes256Cbc(std::span<const std::byte> plain, const Aes256Key& key, const AesVector& vector);
Bytes DecryptAes256Cbc(std::span<const std::byte> cipher, const Aes256Key& key, const AesVector& vector);

// The same with the shorter key.
using Aes128Key = std::array<std::byte, 16>;
Bytes EncryptAes128Cbc(std::span<const std::byte> plain, const Aes128Key& key, const AesVector& vector);
Bytes DecryptAes128Cbc(std::span<const std::byte> cipher, const Aes128Key& key, const AesVector& vector);

// Standard Base64 with "=" padding, without line breaks. Anything else is an ArgumentError.
std::string ToBase64(std::span<const std::byte> data);
Bytes FromBase64(std::string_view text);

}  // namespace Crypto
