/*
 * Turns JSON into Base64 text by way of DataEncryptor, and back in the reverse order.
 */
#include "online/PackedSave.h"

#include "data/storage/DataEncryptor.h"
#include "engine/base/log.h"
#include "engine/files/codec/text_codes.h"

std::string PackedSave::Pack(const std::string& json) { return ToBase64(DataEncryptor::Plain2CryptedAndZipped(json)); }

std::string PackedSave::Unpack(const std::string& base64) {
  auto bytes = FromBase64(base64);
  // Bad Base64 and undecodable bytes both end as nullopt, so one check covers both.
  auto json = bytes ? DataEncryptor::CryptedAndZipped2Plain(*bytes) : std::nullopt;
  if (!json) Log::Error("[ERROR] What the server has packed can't be read");
  return json.value_or("");
}
