/*
 * Wraps OpenSSL's digest, AES and Base64 calls, and turns their failures into exceptions. The four
 * AES functions share AesCbc, which tells the ciphers apart by the key's length. Results are
 * written into buffers made large enough beforehand, then cut to what was really filled.
 */
#include "engine/platform/Crypto.h"

#include <openssl/evp.h>

#include <memory>

#include "engine/Errors.h"

namespace Crypto {
namespace {

constexpr size_t kAesBlock = 16;

const unsigned char* Raw(const std::byte* data) {
  return reinterpret_cast<const unsigned char*>(data);
}
unsigned char* Raw(std::byte* data) {
  return reinterpret_cast<unsigned char*>(data);
}

Bytes AesCbc(std::span<const std::byte> data, std::span<const std::byte> key, const AesVector& vector, bool encrypt) {
  // Even an empty text is enciphered to one block of padding, so nothing at all can't be a cipher.
  if (!encrypt && (data.empty() || data.size() % kAesBlock != 0)) {
    throw ArgumentError("cipher", "An enciphered text is a whole number of blocks of 16 bytes");
  }
  // Every length but 16 is taken for AES-256, which reads 32 bytes of key. The callers' array
  // types see to that.
  const EVP_CIPHER* kind = key.size() == sizeof(Aes128Key) ? EVP_aes_128_cbc() : EVP_aes_256_cbc();
  std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  // Padding adds 1 to 16 bytes: 5 bytes become 16, and 16 become 32.
  Bytes result(data.size() + kAesBlock);
  int length = 0, rest = 0;
  if (!context || !EVP_CipherInit_ex(context.get(), kind, nullptr, Raw(key.data()), Raw(vector.data()), encrypt) ||
      !EVP_CipherUpdate(context.get(), Raw(result.data()), &length, Raw(data.data()), int(data.size()))) {
    throw NotSupportedError("This machine offers no AES");
  }
  // When deciphering, this checks and removes the padding; when enciphering, it writes the last
  // block.
  if (!EVP_CipherFinal_ex(context.get(), Raw(result.data()) + length, &rest)) {
    throw ArgumentError("cipher", "This was not enciphered with the given key");
  }
  result.resize(length + rest);
  return result;
}

}  // namespace

Sha1Digest Sha1(std::span<const std::byte> data) {
  Sha1Digest digest;
  if (!EVP_Digest(data.data(), data.size(), Raw(digest.data()), nullptr, EVP_sha1(), nullptr)) {
    throw NotSupportedError("This machine offers no SHA-1");
  }
  return digest;
}

Bytes EncryptAes256Cbc(std::span<const std::byte> plain, const Aes256Key& key, const AesVector& vector) {
  return AesCbc(plain, key, vector, true);
}

Bytes DecryptAes256Cbc(std::span<const std::byte> cipher, const Aes256Key& key, const AesVector& vector) {
  return AesCbc(cipher, key, vector, false);
}

Bytes EncryptAes128Cbc(std::span<const std::byte> plain, const Aes128Key& key, const AesVector& vector) {
  return AesCbc(plain, key, vector, true);
}

Bytes DecryptAes128Cbc(std::span<const std::byte> cipher, const Aes128Key& key, const AesVector& vector) {
  return AesCbc(cipher, key, vector, false);
}

std::string ToBase64(std::span<const std::byte> data) {
  // Each begun group of 3 bytes takes 4 characters, so 4 bytes give 8. The library also writes a
  // closing zero, which falls on the string's own.
  std::string text((data.size() + 2) / 3 * 4, '\0');
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), Raw(data.data()), int(data.size()));
  return text;
}

Bytes FromBase64(std::string_view text) {
  size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
  Bytes data(text.size() / 4 * 3);
  // "=" may stand only in the padding at the end. Without any, `find` answers npos, which passes
  // the comparison.
  bool isWhole = text.size() % 4 == 0 && text.find('=') >= text.size() - padding &&
                 text.find_first_of(" \t\r\n") == text.npos;  // the library skips white space at both ends
  // The library counts padding as zero bytes, so the full length is expected here and the padding
  // is cut off below: "TQ==" gives 3 bytes, of which 1 stays.
  if (!isWhole || EVP_DecodeBlock(Raw(data.data()), reinterpret_cast<const unsigned char*>(text.data()),
                                  int(text.size())) != int(data.size())) {
    throw ArgumentError("text", "Not a Base64 text");
  }
  data.resize(data.size() - padding);
  return data;
}

}  // namespace Crypto
