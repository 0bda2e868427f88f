// What the server tells every player at his next start.
#include "data/migrations/VersionText.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameVars.h"
#include "devtools/staff/CorrectedTexts.h"
#include "devtools/staff/ServerList.h"
#include "online/RemoteConfiguration.h"

namespace {
template <class Record>
void Open(const char* title, const char* key, typename ServerList<Record>::Check check) {
  std::make_shared<ServerList<Record>>(title, key, std::move(check))->Open();
}

// A version that does not exist yet would lock out everybody.
void SetForceUpdate() {
  Open<PlayFabRemoteConfigVersions>(
      "Oldest version that plays", PlayFabRemoteConfigVersions::KEY, [](auto& now, auto&) {
        const std::string& oldest = now.minPlayFabVersionAndroid;
        if (now.forcedUpdateAndroid && VersionText::IsVersionGreater(oldest, CurrentGame::gameVersion))
          throw Cheats::Fault{"there is no version " + oldest + " yet: this is " + CurrentGame::gameVersion};
      });
}

void WriteNews() {
  Open<NewsItem>("News", "News", [](NewsItem& now, auto&) {
    if (now.id.empty() || !now.title.contains("EN") || !now.body.contains("EN"))
      throw Cheats::Fault{"news have an id, and a title and a body in English (EN)"};
  });
}

PANEL("For all players") {
  return {{"Oldest version that plays", {}, {{"Open", SetForceUpdate}}},
          {"News", {}, {{"Open", WriteNews}}},
          {"Variables of the game",
           {},
           {{"Open", [] { Open<GameVars>("Variables of the game", "GAMEVARS", [](auto&, auto&) {}); }}}},
          {"Corrected texts", {}, {{"Open", CorrectedTexts::Open}}}};
}
}  // namespace
