#include "store/items/PriceListFile.h"

#include <cstring>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "engine/Errors.h"
#include "engine/platform/Crypto.h"

namespace {

constexpr std::string_view kBuiltIn = "purchases.txt";
constexpr size_t kLengthBytes = 2;

Crypto::Aes128Key Key() {
  Crypto::Aes128Key key;
  static_assert(BuildSettings::PriceListFileCryptoKey.size() == sizeof key);
  std::memcpy(key.data(), BuildSettings::PriceListFileCryptoKey.data(), key.size());
  return key;
}

std::string AsText(const Bytes& bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace

std::string PriceListFile::LoadPriceList() {
  std::error_code error;  // in doubt there is one, which must not be replaced
  if (std::filesystem::exists(Constants::PriceListFilePath(), error) || error) return DecryptPriceListFile();
  if (!Folders::HasAsset(kBuiltIn)) return "";
  std::string text = AsText(Folders::ReadAsset(kBuiltIn));
  RewritePriceList(text);
  return text;
}

std::string PriceListFile::DecryptPriceListFile() try {
  const Bytes cipher = Folders::ReadFile(Constants::PriceListFilePath());
  std::string text = AsText(Crypto::DecryptAes128Cbc(cipher, Key(), Key())).erase(0, kLengthBytes);
  SLogger::Log(LogComponents::Store, "Successfully decrypted file");
  return text;
} catch (const std::exception& error) {
  SLogger::LogError(std::string("FileHelper DecryptPriceListFile error: ") + error.what());
  return "";
}

void PriceListFile::RewritePriceList(std::string_view text) try {
  std::string plain{static_cast<char>(text.size() >> 8), static_cast<char>(text.size())};
  plain += text;
  const std::filesystem::path file = Constants::PriceListFilePath();
  std::filesystem::create_directories(file.parent_path());
  Folders::ReplaceFile(file, Crypto::EncryptAes128Cbc(std::as_bytes(std::span(plain)), Key(), Key()));
} catch (const std::exception& error) {
  SLogger::Log(LogComponents::Store, "Error encrypting " + Describe(error));
}
