/*
 * Checks hashing, AES-256 in CBC mode and Base64 against known values, round trips and malformed
 * input. Binary values are written as Base64, so the cipher test leans on the decoder, too.
 */
#include "engine/platform/Crypto.h"

#include <gtest/gtest.h>

#include <string_view>

#include "engine/Errors.h"

namespace {

Bytes AsBytes(std::string_view text) {
  auto bytes = std::as_bytes(std::span(text));
  return {bytes.begin(), bytes.end()};
}

}  // namespace

TEST(Crypto, MatchesPublishedValues) {
  EXPECT_EQ(Crypto::ToBase64(Crypto::Sha1(AsBytes("abc"))), "qZk+NkcGgWq6PiVxeFDCbJzQ2J0=");

  // The first block of the standard's AES-256 example in CBC mode.
  Crypto::Aes256Key key;
  Crypto::AesVector vector;
  const Bytes keyBytes = Crypto::FromBase64("YD3rEBXKcb4rc67whX13gR81LAc7YQjXLZgQowkU3/Q=");
  std::copy(keyBytes.begin(), keyBytes.end(), key.begin());
  for (int i = 0; i < 16; ++i) vector[i] = std::byte(i);
  const Bytes plain = Crypto::FromBase64("a8G+4i5An5bpPX4Rc5MXKg==");
  Bytes cipher = Crypto::EncryptAes256Cbc(plain, key, vector);
  // The plain text fills one block of 16 bytes, and padding adds another; only the first can be
  // compared with the example.
  EXPECT_EQ(Crypto::ToBase64(std::span(cipher).first(16)), "9YxMBNbl8bp3nqv7X3v71g==");

  EXPECT_EQ(Crypto::DecryptAes256Cbc(cipher, key, vector), plain);
  // A changed last byte garbles the whole last block, and with it the padding that decryption
  // checks.
  cipher.back() ^= std::byte(1);
  EXPECT_THROW(Crypto::DecryptAes256Cbc(cipher, key, vector), ArgumentError);
  EXPECT_THROW(Crypto::DecryptAes256Cbc(AsBytes("short"), key, vector), ArgumentError);
  EXPECT_THROW(Crypto::DecryptAes256Cbc({}, key, vector), ArgumentError);
  // Even nothing is padded, to one full block.
  EXPECT_EQ(Crypto::EncryptAes256Cbc({}, key, vector).size(), 16);
}

TEST(Crypto, ReadsBase64AndNothingElse) {
  // Lengths 0 to 4 meet each kind of ending: "a" needs two equals signs, "ab" one and "abc" none.
  for (const char* text : {"", "a", "ab", "abc", "abcd"}) {
    EXPECT_EQ(Crypto::FromBase64(Crypto::ToBase64(AsBytes(text))), AsBytes(text)) << text;
  }
  for (const char* text : {"YQ", "YQ=", "Y===", "YQ==YQ==", "Y Q=", "\nYQ==\n\n\n", "YQ*=", "===="}) {
    EXPECT_THROW(Crypto::FromBase64(text), ArgumentError) << text;
  }
}
