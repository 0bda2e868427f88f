#include "data/storage/DataEncryptor.h"

#include "data/storage/SaveSettings.h"
#include "engine/files/codec/data_compressor.h"
#include "engine/files/codec/rijndael.h"
#include "engine/files/codec/secrets.h"
#include "engine/files/codec/text_codes.h"

namespace {
constexpr size_t SALT = 32;
constexpr size_t HEAD = SALT + Rijndael256::BLOCK;

Rijndael256 CipherFor(std::string_view passPhrase, std::string_view salt) {
  return Rijndael256(DeriveKey(passPhrase, salt, DataEncryptor::DerivationIterations, DataEncryptor::Keysize / 8));
}

ConversionMode Actual(ConversionMode mode) { return mode == ConversionMode::None ? SaveSettings::writeMode : mode; }
}  // namespace

std::string DataEncryptor::EncryptToBytes(std::string_view plain, std::string_view passPhrase) {
  std::string head = RandomBytes(HEAD);
  std::string_view salt = std::string_view(head).substr(0, SALT), vector = std::string_view(head).substr(SALT);
  return head + CipherFor(passPhrase, salt).Encrypt(plain, vector);
}

std::string DataEncryptor::EncryptToBase64String(std::string_view plain, std::string_view passPhrase) {
  return ToBase64(EncryptToBytes(plain, passPhrase));
}

std::optional<std::string> DataEncryptor::Decrypt(std::string_view block, std::string_view passPhrase) {
  if (block.size() < HEAD) return std::nullopt;
  return CipherFor(passPhrase, block.substr(0, SALT)).Decrypt(block.substr(HEAD), block.substr(SALT, HEAD - SALT));
}

std::optional<std::string> DataEncryptor::DecryptFromBase64(std::string_view text, std::string_view passPhrase) {
  auto block = FromBase64(text);
  return block ? Decrypt(*block, passPhrase) : std::nullopt;
}

std::string_view DataEncryptor::RemoveZeroes(std::string_view bytes) {
  while (bytes.size() > 1 && bytes.back() == '\0') bytes.remove_suffix(1);
  return bytes;
}

std::string DataEncryptor::Convert(std::string_view json, ConversionMode mode) {
  mode = Actual(mode);
  if (mode == ConversionMode::Plain) return std::string(json);
  std::string packed = DataCompressor::LZ4Compress(json);
  return mode == ConversionMode::Compressed ? packed : EncryptToBytes(packed, SaveSettings::gamePWD);
}

std::optional<std::string> DataEncryptor::ConvertToPlainTest(std::string_view stored, ConversionMode mode) {
  mode = Actual(mode);
  if (mode == ConversionMode::Plain) return std::string(stored);
  if (mode == ConversionMode::Compressed) return DataCompressor::LZ4Decompress(stored);
  auto packed = Decrypt(stored, SaveSettings::gamePWD);
  return packed ? DataCompressor::LZ4Decompress(RemoveZeroes(*packed)) : std::nullopt;
}

bool DataEncryptor::ConvertWithAnyMethod(std::string_view stored, ConversionMode likely,
                                         const std::function<bool(const std::string& json)>& read) {
  std::vector<ConversionMode> modes{Actual(likely), ConversionMode::Plain, ConversionMode::Compressed,
                                    ConversionMode::CompressedAndEncrypted};
  for (size_t i = 0; i < modes.size(); ++i) {
    if (i > 0 && modes[i] == modes[0]) continue;
    auto json = ConvertToPlainTest(stored, modes[i]);
    if (json && read(*json)) return true;
  }
  return false;
}
