/*
 * Turns a record's JSON into the bytes that are stored, and back. The way out packs the text with
 * LZ4 and then encrypts it; the way back decrypts, strips the filling of zeros and unpacks, so the
 * steps are mirrored. An encrypted block carries its own salt and initial vector in front, and the
 * pass phrase is all that has to be known besides. Nothing is kept between calls, and failure
 * travels as an empty optional.
 */
#include "data/storage/DataEncryptor.h"

#include "data/storage/SaveSettings.h"
#include "engine/base/log.h"
#include "engine/files/codec/data_compressor.h"
#include "engine/files/codec/rijndael.h"
#include "engine/files/codec/secrets.h"
#include "engine/files/codec/text_codes.h"

namespace {
constexpr size_t SALT = 32;
constexpr size_t HEAD = SALT + Rijndael256::BLOCK;

// The key depends on the salt too, so reading needs the very salt that stands in the block.
// Keysize counts bits: 256 / 8 asks for a key of 32 bytes.
Rijndael256 CipherFor(std::string_view passPhrase, std::string_view salt) {
  return Rijndael256(DeriveKey(passPhrase, salt, DataEncryptor::DerivationIterations, DataEncryptor::Keysize / 8));
}

ConversionMode Actual(ConversionMode mode) { return mode == ConversionMode::None ? SaveSettings::writeMode : mode; }
}  // namespace

std::string DataEncryptor::EncryptToBytes(std::string_view plain, std::string_view passPhrase) {
  std::string head = RandomBytes(HEAD);
  // Both are views into head, which has to live and stay unchanged until the cipher is done with
  // them.
  std::string_view salt = std::string_view(head).substr(0, SALT), vector = std::string_view(head).substr(SALT);
  return head + CipherFor(passPhrase, salt).Encrypt(plain, vector);
}

std::string DataEncryptor::EncryptToBase64String(std::string_view plain, std::string_view passPhrase) {
  return ToBase64(EncryptToBytes(plain, passPhrase));
}

std::optional<std::string> DataEncryptor::Decrypt(std::string_view block, std::string_view passPhrase) {
  // A shorter block has no room for salt and vector, and substr would throw for a start behind its
  // end.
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

std::string DataEncryptor::Plain2CryptedAndZipped(std::string_view plain) {
  return EncryptToBytes(DataCompressor::LZ4Compress(plain), SaveSettings::gamePWD);
}

std::optional<std::string> DataEncryptor::CryptedAndZipped2Plain(std::string_view stored) {
  return SaveSettings::Open([stored](const std::string& passPhrase) {
    auto packed = Decrypt(stored, passPhrase);
    return packed ? DataCompressor::LZ4Decompress(RemoveZeroes(*packed)) : std::nullopt;
  });
}

std::string DataEncryptor::Convert(std::string_view json, ConversionMode mode) {
  mode = Actual(mode);
  if (mode == ConversionMode::Plain) return std::string(json);
  return mode == ConversionMode::Compressed ? DataCompressor::LZ4Compress(json) : Plain2CryptedAndZipped(json);
}

std::optional<std::string> DataEncryptor::ConvertToPlainTest(std::string_view stored, ConversionMode mode) {
  mode = Actual(mode);
  if (mode == ConversionMode::Plain) return std::string(stored);
  return mode == ConversionMode::Compressed ? DataCompressor::LZ4Decompress(stored) : CryptedAndZipped2Plain(stored);
}

bool DataEncryptor::ConvertWithAnyMethod(std::string_view stored, ConversionMode likely, const std::string& name,
                                         const Reader& read) {
  std::vector<ConversionMode> modes{Actual(likely)};
  // The likely form isn't tried twice: with Compressed as the likely one the order is Compressed,
  // Plain, CompressedAndEncrypted.
  for (auto mode : {ConversionMode::Plain, ConversionMode::Compressed, ConversionMode::CompressedAndEncrypted})
    if (mode != modes[0]) modes.push_back(mode);
  for (ConversionMode mode : modes) {
    std::string error = "The bytes have another form";
    auto json = ConvertToPlainTest(stored, mode);
    // Plain bytes pass through ConvertToPlainTest unchecked, so there the reader alone decides
    // whether the form fits. It may be called once for each form and has to turn down text that is
    // no such record.
    if (json && read(*json, &error)) {
      if (mode != modes[0])
        Log::Info("<color=green> Deserialized {0} using {1} SUCCESFULL!!</color>", name, EnumName(mode));
      return true;
    }
    Log::Warning("[WARNING] Fail to deserialize: Type {0} Using Method: {1}. Exception {2}", name, EnumName(mode),
                 error);
  }
  Log::Error("[ERROR] Error to deserialize type {0} Using Method: {1} after trying all conversion methods", name,
             EnumName(modes[0]));
  return false;
}
