// The encryption of the save file: AES-128 in CBC mode. The key and the first block (initialisation vector) are
// settings of the build, the same for every player, so that any player's file can be read.
#pragma once
#include <string>

namespace Crypt {
/// Encrypts a text. It's filled up with zero bytes to a multiple of 16, the block size.
std::string EncryptB(const std::string& text);
/// Decrypts a text, which keeps the zero bytes at its end. Empty when the length isn't a multiple of 16.
std::string DecryptB(const std::string& bytes);
}  // namespace Crypt
