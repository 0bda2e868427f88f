/*
 * Turns JSON into the text of a table and back. Packing deflates before encrypting, then puts the
 * random start in front, because unpacking needs it both to derive the key and to decrypt.
 */
#include "data/clans/PlayFabDataModule.h"

#include "data/storage/SaveSettings.h"
#include "engine/files/codec/compression.h"
#include "engine/files/codec/secrets.h"
#include "engine/files/codec/text_codes.h"

namespace {
constexpr size_t START = 16;  // the first value of the cipher, which salts the key too
constexpr int ROUNDS = 100;

std::string KeyFor(const std::string& passPhrase, std::string_view start) {
  return DeriveKey(passPhrase, start, ROUNDS, START);
}
}  // namespace

std::string PlayFabDataModule::PrepareSaveData(std::string_view json) {
  std::string start = RandomBytes(START);
  return ToBase64(start + EncryptAes(Deflate(json), KeyFor(SaveSettings::gamePWD, start), start));
}

std::string PlayFabDataModule::Unpack(std::string_view text) {
  auto stored = FromBase64(text);
  // Text that isn't Base64, or has nothing after the start, can't be a packed record.
  if (!stored || stored->size() <= START) return std::string(text);
  std::string_view start = std::string_view(*stored).substr(0, START);
  auto json = SaveSettings::Open([&](const std::string& passPhrase) {
    auto packed = DecryptAes(std::string_view(*stored).substr(START), KeyFor(passPhrase, start), start);
    auto unpacked = packed ? Gunzip(*packed) : std::nullopt;
    // Gunzip goes first; Inflate handles what PrepareSaveData deflated.
    return packed && !unpacked ? Inflate(*packed) : unpacked;
  });
  return json.value_or(std::string(text));
}
