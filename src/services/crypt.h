// The cipher of the save file: AES-128 in CBC mode. The key and the first block are settings of the build, the same for
// every player, so that any file can be read back.
#pragma once
#include <string>

namespace Crypt {
/// Pads with zero bytes to whole blocks of 16; a text that fills its blocks gets none.
std::string EncryptB(const std::string& text);
/// The text with its padding; empty when the bytes are no whole blocks.
std::string DecryptB(const std::string& bytes);
}  // namespace Crypt
