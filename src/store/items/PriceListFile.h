// The price list that was downloaded last, for when the server does not answer. "purchases.txt" in the data folder is
// enciphered with AES-128 in CBC mode, BuildSettings::PriceListFileCryptoKey being both key and vector. It holds
//   2 bytes   the low 16 bits of the text's length, big-endian; not read
//   then      the text
//
// Nothing here throws: failures are logged, and what cannot be read is empty.
#pragma once

#include <string>
#include <string_view>

namespace PriceListFile {

// The stored text. Where there is no file, the built-in one, which is then stored.
std::string LoadPriceList();

std::string DecryptPriceListFile();
// Replaces the file as a whole.
void RewritePriceList(std::string_view text);

}  // namespace PriceListFile
