/*
 * Keeps the player's state in one event, with the open-ended part (password digest, scores, last
 * position) as JSON values under string keys in extraData. Reads go through GetText and GetScore,
 * which turn a missing key into an empty text or 0, so a fresh record needs no set-up. Writers
 * replace the value under their key.
 */
#include "data/pvp_events/MultiplayerEventData.h"

#include <charconv>

#include "engine/base/log.h"
#include "engine/files/codec/secrets.h"
#include "engine/files/codec/text_codes.h"

DESCRIBE(MultiplayerEventData::FighterEventConfig) {
  type.Name("MultiplayerEventData.FighterEventConfig");
  FIELDS(fighterId, fighterPosition, fighterYRotation);
}

DESCRIBE(MultiplayerEventData) {
  FIELDS(eventId, uploadedDate, seasonIndex, fightersConfig, winCount, lostCounts, extraData);
}

void MultiplayerEventData::CopyExtraDataAndStatsFrom(const MultiplayerEventData& other) {
  extraData = other.extraData;
  winCount = other.winCount;
  lostCounts = other.lostCounts;
}

// The unset date alone makes IsOutdated true, even if the current season were -1 as well.
void MultiplayerEventData::ForceOutdate() {
  uploadedDate = {};
  seasonIndex = -1;
}

void MultiplayerEventData::SavePassword(const std::string& text) {
  extraData[PASSWORD_KEY] = AnyJson::From(ToHex(Sha256(text)));
}

std::string MultiplayerEventData::GetText(const std::string& key) const {
  std::string text;
  if (auto found = extraData.find(key); found != extraData.end()) found->second.To(text);
  return text;
}

bool MultiplayerEventData::HasPassword(const std::string& ofEvent) const {
  std::string saved = GetSavedPassword();
  // 64 digits of lower-case hex are taken for a digest, so ofEvent is hashed before the
  // comparison; anything else is compared as plain text.
  bool isDigest = saved.size() == 64 && saved.find_first_not_of("0123456789abcdef") == std::string::npos;
  return !saved.empty() && saved == (isDigest ? ToHex(Sha256(ofEvent)) : ofEvent);
}

void MultiplayerEventData::RegisterScore(const std::string& sumKey, const std::string& lastKey, int amount) {
  int current = GetScore(sumKey);
  Log::Info("REGISTERING SCORE: {0} {1} {2} CURRENT: {3}", amount, sumKey, lastKey, current);
  // With a sum of 10 and an amount of 5, sumKey becomes 15 and lastKey 5.
  extraData[sumKey] = AnyJson::From(current + amount);
  extraData[lastKey] = AnyJson::From(amount);
}

int MultiplayerEventData::GetScore(const std::string& key) const {
  auto found = extraData.find(key);
  // Read as a double and clamped, because converting a number beyond the range of int would be
  // undefined.
  double score = 0;
  if (found != extraData.end()) found->second.To(score);
  return int(std::clamp<double>(score, INT32_MIN, INT32_MAX));
}

void MultiplayerEventData::CacheGpsCoordinates(float x, float y, DateTime serverTime) {
  extraData[CACHED_GPS_KEY] = AnyJson::From(Log::ToText(x) + "," + Log::ToText(y));
  extraData[CACHED_GPS_DATE_KEY] = AnyJson::From(serverTime.ToIso());
}

bool MultiplayerEventData::GetCachedGpsCoordinates(vec2& coordinates, DateTime& date) const {
  std::string text = GetText(CACHED_GPS_KEY);
  coordinates = GetGpsCoordinatesFromString(text);
  auto cached = DateTime::FromIso(GetText(CACHED_GPS_DATE_KEY));
  date = cached.value_or(DateTime());
  // Both outputs have been written by now, even when the result is false; date is then a default
  // DateTime if none could be read.
  return !text.empty() && cached;
}

vec2 MultiplayerEventData::GetGpsCoordinatesFromString(const std::string& text) {
  // "12.5,3" gives 12.5 and 3. Without a comma the whole text is x, and y stays 0. No blank may
  // follow the comma, since from_chars doesn't skip it.
  size_t comma = std::min(text.find(','), text.size());
  auto number = [](std::string_view part) {
    float value = 0;
    std::from_chars(part.data(), part.data() + part.size(), value);
    return value;
  };
  return {number(std::string_view(text).substr(0, comma)),
          number(std::string_view(text).substr(std::min(comma + 1, text.size())))};
}
