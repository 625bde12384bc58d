// Makes texts in the preferences hard to read and to change by hand. The key is part of the program, so this is no
// protection against anyone who looks for it.
#pragma once

#include <string>
#include <string_view>

namespace CryptoUtils {

// Base64. Deciphering what was not enciphered here, or was damaged, is an ArgumentError.
std::string EncryptString(std::string_view plainText);
std::string DecryptString(std::string_view cipherText);

}  // namespace CryptoUtils
