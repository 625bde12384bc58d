#include "core/settings/CryptoUtils.h"

#include <algorithm>
#include <span>

#include "core/settings/BuildSettings.h"
#include "engine/platform/Crypto.h"

namespace {

std::span<const std::byte> BytesOf(std::string_view text) {
  return std::as_bytes(std::span(text));
}

// PBKDF1 of RFC 8018 with SHA-1, 100 rounds and no salt. It gives only 20 bytes; the others come from one more digest.
Crypto::Aes256Key DeriveKey() {
  Crypto::Sha1Digest digest = Crypto::Sha1(BytesOf(BuildSettings::CoinsPassPhrase));
  for (int round = 2; round < 100; ++round) digest = Crypto::Sha1(digest);

  Bytes numbered{std::byte{'1'}};
  numbered.insert(numbered.end(), digest.begin(), digest.end());
  Crypto::Sha1Digest first = Crypto::Sha1(digest), second = Crypto::Sha1(numbered);

  Crypto::Aes256Key key;
  auto rest = std::copy(first.begin(), first.end(), key.begin());
  std::copy_n(second.begin(), key.end() - rest, rest);
  return key;
}

Crypto::AesVector Vector() {
  Crypto::AesVector vector;
  static_assert(BuildSettings::PriceListFileCryptoKey.size() == vector.size());
  std::ranges::copy(BytesOf(BuildSettings::PriceListFileCryptoKey), vector.begin());
  return vector;
}

}  // namespace

std::string CryptoUtils::EncryptString(std::string_view plainText) {
  return Crypto::ToBase64(Crypto::EncryptAes256Cbc(BytesOf(plainText), DeriveKey(), Vector()));
}

std::string CryptoUtils::DecryptString(std::string_view cipherText) {
  const Bytes plain = Crypto::DecryptAes256Cbc(Crypto::FromBase64(cipherText), DeriveKey(), Vector());
  return std::string(reinterpret_cast<const char*>(plain.data()), plain.size());
}
