#include "services/crypt.h"

#include <openssl/evp.h>

#include <stdexcept>

namespace {
constexpr size_t block = 16;
static_assert(sizeof SAVE_KEY == block + 1 && sizeof SAVE_VECTOR == block + 1, "both are 16 letters long");

std::string run(const std::string& bytes, bool encrypt) {
    std::string result(bytes.size(), '\0');
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    auto letters = [](const char* text) { return reinterpret_cast<const unsigned char*>(text); };
    int done = 0;
    bool good = context &&
                EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, letters(SAVE_KEY), letters(SAVE_VECTOR),
                                  encrypt) &&
                EVP_CIPHER_CTX_set_padding(context.get(), 0) &&
                EVP_CipherUpdate(context.get(), reinterpret_cast<unsigned char*>(result.data()), &done,
                                 letters(bytes.data()), int(bytes.size()));
    if (!good || size_t(done) != bytes.size()) throw std::runtime_error("the cipher of the save file fails");
    return result;
}
}  // namespace

std::string Crypt::EncryptB(const std::string& text) {
    std::string padded = text;
    padded.resize((text.size() + block - 1) / block * block, '\0');
    return run(padded, true);
}

std::string Crypt::DecryptB(const std::string& bytes) { return bytes.size() % block ? "" : run(bytes, false); }
