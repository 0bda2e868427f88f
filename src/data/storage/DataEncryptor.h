#pragma once
#include "data/storage/ConversionMode.h"

// Saved bytes, encrypted with a pass phrase: salt, initial vector, and the text under a key made from both.
namespace DataEncryptor {
constexpr size_t Keysize = 256;
constexpr int DerivationIterations = 1000;

std::string EncryptToBytes(std::string_view plain, std::string_view passPhrase);
std::string EncryptToBase64String(std::string_view plain, std::string_view passPhrase);
// The filling with zeros stays on. None when it is no such block.
std::optional<std::string> Decrypt(std::string_view block, std::string_view passPhrase);
std::optional<std::string> DecryptFromBase64(std::string_view text, std::string_view passPhrase);
std::string_view RemoveZeroes(std::string_view bytes);  // at the end; one byte stays

std::string Plain2CryptedAndZipped(std::string_view plain);
std::optional<std::string> CryptedAndZipped2Plain(std::string_view stored);

// A record's JSON in one of the stored forms, and back. None when the bytes are not in that form.
std::string Convert(std::string_view json, ConversionMode mode);
std::optional<std::string> ConvertToPlainTest(std::string_view stored, ConversionMode mode);
// Takes the text if it is such a record; otherwise says why not.
using Reader = std::function<bool(const std::string& json, std::string* error)>;
// Tries the likely form first, then every other. The name is for the log.
bool ConvertWithAnyMethod(std::string_view stored, ConversionMode likely, const std::string& name, const Reader& read);
}  // namespace DataEncryptor
