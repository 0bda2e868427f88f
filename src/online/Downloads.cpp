#include "data/player/CurrentGame.h"
#include "data/player/LiveData.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "engine/files/codec/data_compressor.h"
#include "engine/files/codec/text_codes.h"
#include "engine/files/json.h"
#include "online/PfLeaderboard.h"
#include "online/QevOnlineManager.h"
#include "online/RemoteConfiguration.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/TitleRequests.h"

namespace {
constexpr const char* DELTA_KEY = "LocalizationDelta";
constexpr size_t MOST_TEXT = 16 << 20;

struct LocalizationPlayFab {
  std::string _base64;
  DESCRIBED(LocalizationPlayFab)
};
DESCRIBE(LocalizationPlayFab) { FIELDS(_base64); }

std::string UnpackTexts(const std::string& json) {
  LocalizationPlayFab delta;
  std::string fault;
  if (!FromJson(json, delta, &fault)) return Log::Error("[ERROR] Failed to read localization: {0}", fault), "";
  auto bytes = FromBase64(delta._base64);
  auto text = bytes ? DataCompressor::LZ4Decompress(*bytes, &fault, MOST_TEXT) : std::nullopt;
  if (!text) Log::Error("[ERROR] Failed to read localization: {0}", bytes ? fault : "no Base64");
  return text.value_or("");
}
}  // namespace

void QevOnlineManager::DownloadRemoteConfiguration(Reply<bool> answer) {
  Services::Get().backend.Ask(GetTitleData{RemoteConfiguration::KEYS},
                              {this, [answer](const auto& result) {
                                 if (result.IsSuccess()) RemoteConfiguration::Take(result.answer.data);
                                 answer(result.IsSuccess());
                               }});
}

void QevOnlineManager::DownloadLocalizationDelta(Reply<const std::string&> answer) {
  Services::Get().backend.Ask(GetTitleData{{DELTA_KEY}},
                              {this, [answer](const auto& result) {
                                 auto found = result.answer.data.find(DELTA_KEY);
                                 if (found == result.answer.data.end()) return answer("");
                                 auto text = std::make_shared<std::string>();
                                 Background::Run([text, packed = found->second] { *text = UnpackTexts(packed); },
                                                 [text, answer] { answer(*text); });
                               }});
}

void QevOnlineManager::DownloadSeason(Reply<bool> answer) {
  PfLeaderboard::GetLeaderboardRemainingTime(LEAGUE_SCORES, {this, [answer](const auto& season) {
                                                               if (season.IsSuccess && CurrentGame::liveData) {
                                                                 CurrentGame::liveData->seasonIndex = season.Version;
                                                                 CurrentGame::liveData->seasonEnd = season.NextReset;
                                                               }
                                                               answer(season.IsSuccess);
                                                             }});
}
