#pragma once
#include "engine/standard.h"

// From the system's cryptographic source.
std::string RandomBytes(size_t count);

// PBKDF2 with HMAC-SHA1.
std::string DeriveKey(std::string_view passPhrase, std::string_view salt, int iterations, size_t bytes);
std::string Sha256(std::string_view bytes);

// AES with a 128-bit key in CBC mode, padded as PKCS#7 has it. A wrong key or damaged bytes mostly decrypt to none.
std::string EncryptAes(std::string_view plain, std::string_view key, std::string_view iv);
std::optional<std::string> DecryptAes(std::string_view cipher, std::string_view key, std::string_view iv);
