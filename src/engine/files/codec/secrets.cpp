#include "engine/files/codec/secrets.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <stdexcept>

namespace {
uint8_t* Raw(std::string& s) { return reinterpret_cast<uint8_t*>(s.data()); }
const uint8_t* Raw(std::string_view s) { return reinterpret_cast<const uint8_t*>(s.data()); }

// These fail only when the machine is out of memory or entropy; going on with weak bytes would be worse.
void Require(bool done, const char* what) {
  if (!done) throw std::runtime_error(std::string(what) + " failed");
}

std::optional<std::string> RunAes(std::string_view input, std::string_view key, std::string_view iv, bool encrypt) {
  if (key.size() != 16 || iv.size() != 16) return std::nullopt;
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  std::string output(input.size() + 16, '\0');
  int length = 0, rest = 0;
  bool done = context &&
              EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, Raw(key), Raw(iv), encrypt) == 1 &&
              EVP_CipherUpdate(context.get(), Raw(output), &length, Raw(input), int(input.size())) == 1 &&
              EVP_CipherFinal_ex(context.get(), Raw(output) + length, &rest) == 1;
  if (!done) return std::nullopt;
  output.resize(size_t(length + rest));
  return output;
}
}  // namespace

std::string RandomBytes(size_t count) {
  std::string bytes(count, '\0');
  Require(RAND_bytes(Raw(bytes), int(count)) == 1, "Drawing random bytes");
  return bytes;
}

std::string DeriveKey(std::string_view passPhrase, std::string_view salt, int iterations, size_t bytes) {
  std::string key(bytes, '\0');
  Require(PKCS5_PBKDF2_HMAC_SHA1(passPhrase.data(), int(passPhrase.size()), Raw(salt), int(salt.size()), iterations,
                                 int(bytes), Raw(key)) == 1,
          "Deriving a key");
  return key;
}

std::string Sha256(std::string_view bytes) {
  std::string digest(32, '\0');
  Require(EVP_Digest(bytes.data(), bytes.size(), Raw(digest), nullptr, EVP_sha256(), nullptr) == 1, "Hashing");
  return digest;
}

std::string EncryptAes(std::string_view plain, std::string_view key, std::string_view iv) {
  auto cipher = RunAes(plain, key, iv, true);
  Require(cipher.has_value(), "Encrypting");
  return *cipher;
}
std::optional<std::string> DecryptAes(std::string_view cipher, std::string_view key, std::string_view iv) {
  return RunAes(cipher, key, iv, false);
}
