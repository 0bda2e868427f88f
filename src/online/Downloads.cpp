/*
 * Asks the server for title data, for packed text changes and for the season of the league, and
 * passes what comes back to the caller's answer. The configuration and the season are stored
 * before the answer is called, so a caller who hears of success can read the new values right
 * away. The text changes are unpacked in the background first and handed over as text.
 */
#include "core/texts/LocalizationDelta.h"
#include "data/player/CurrentGame.h"
#include "data/player/LiveData.h"
#include "engine/files/background.h"
#include "online/PfLeaderboard.h"
#include "online/QevOnlineManager.h"
#include "online/RemoteConfiguration.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/TitleRequests.h"

void QevOnlineManager::DownloadRemoteConfiguration(Reply<bool> answer) {
  Services::Get().backend.Ask(GetTitleData{RemoteConfiguration::KEYS},
                              {this, [answer](const auto& result) {
                                 // A failed request takes nothing over, so the earlier
                                 // configuration stays in force and the caller hears false.
                                 if (result.IsSuccess()) RemoteConfiguration::Take(result.answer.data);
                                 answer(result.IsSuccess());
                               }});
}

void QevOnlineManager::DownloadLocalizationDelta(Reply<const std::string&> answer) {
  Services::Get().backend.Ask(GetTitleData{{LocalizationDelta::TITLE_KEY}},
                              {this, [answer](const auto& result) {
                                 auto found = result.answer.data.find(LocalizationDelta::TITLE_KEY);
                                 // Without an entry under the key the caller gets an empty text at
                                 // once, and PassOver is not called.
                                 if (found == result.answer.data.end()) return answer("");
                                 // The first function fills this string and the second reads it,
                                 // so both share it; it lives until the last of them is gone.
                                 auto text = std::make_shared<std::string>();
                                 Background::Run(
                                     [text, packed = found->second] { *text = LocalizationDelta::Unpack(packed); },
                                     [text, answer] {
                                       // Empty here means that an entry was there but gave no
                                       // text. The live data is looked up now and not before the
                                       // unpacking, since it can have changed in between.
                                       if (text->empty() && CurrentGame::liveData)
                                         LocalizationDelta::PassOver(CurrentGame::liveData->localizationVersion);
                                       answer(*text);
                                     });
                               }});
}

void QevOnlineManager::DownloadSeason(Reply<bool> answer) {
  PfLeaderboard::GetLeaderboardRemainingTime(LEAGUE_SCORES, {this, [answer](const auto& season) {
                                                               // Index and end are replaced together or not at all;
                                                               // after a failure the season known so far stays.
                                                               if (season.IsSuccess && CurrentGame::liveData) {
                                                                 CurrentGame::liveData->seasonIndex = season.Version;
                                                                 CurrentGame::liveData->seasonEnd = season.NextReset;
                                                               }
                                                               answer(season.IsSuccess);
                                                             }});
}
