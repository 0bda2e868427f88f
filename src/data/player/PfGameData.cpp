/*
 * Translates a saved game between the current member names and the older ones on the server.
 * Reading goes from Join to SetGameDataFromPlayFab; writing starts from a copy of the game.
 */
#include "data/player/PfGameData.h"

#include <set>

#include "data/serialization/QevSerializator.h"

namespace {
// Of these the newer names begin with "m_".
const std::set<std::string> PREFIXED{
    "ExtraData",          "CreateUserDate",    "LastDayDate",   "TotalDaysGameWasOpened", "CurrentClanChestChallenge",
    "ClanChestChallenge", "UserCampaignsData", "SeasonPassData"};
const std::set<std::string> NOT_SENT{"FightersName", "SaveGameStats"};

// "CreateUserDate" becomes "m_createUserDate", and ToOldName turns it back.
std::string ToNewName(std::string name) {
  if (PREFIXED.contains(name)) name = "m_" + name;
  size_t letter = name.starts_with("m_") ? 2 : 0;
  if (letter < name.size()) name[letter] = char(std::tolower(static_cast<unsigned char>(name[letter])));
  return name;
}
std::string ToOldName(std::string name) {
  // This one name begins with a small letter in the old form too.
  if (name == "multiplayerEvents" || name.empty()) return name;
  if (name.starts_with("m_")) name = name.substr(2);
  name[0] = char(std::toupper(static_cast<unsigned char>(name[0])));
  return name;
}

using Members = OrderedMap<std::string, AnyJson>;
// Only the outermost names change; values are passed on as raw text. NOT_SENT holds old names, so
// each name is converted before the test, whichever way the renaming goes.
std::string Rename(const Members& members, std::string (*rename)(std::string)) {
  std::string text;
  for (auto& [name, value] : members)
    if (!NOT_SENT.contains(ToOldName(name))) text += (text.empty() ? "{\"" : ",\"") + rename(name) + "\":" + value.text;
  return text.empty() ? "{}" : text + "}";
}
}  // namespace

std::string PfGameData::Join(const std::map<std::string, std::string>& playerData) {
  std::string text;
  Members members;
  for (int piece = 0;; ++piece) {
    auto found = playerData.find(PIECE_PREFIX + std::to_string(piece));
    if (found == playerData.end()) break;
    text += found->second;
    // Stops at the first point where the pieces read as a complete record.
    if (FromJson(text, members)) return text;  // behind it, pieces of a longer one may be left
  }
  auto whole = playerData.find(KEY);
  // The whole text counts only when there is no piece at all.
  return text.empty() && whole != playerData.end() ? whole->second : text;
}

std::shared_ptr<GameData> PfGameData::SetGameDataFromPlayFab(const std::string& json) {
  Members members;
  if (!FromJson(json, members)) return nullptr;
  return QevSerializator<GameData>::Deserialize(Rename(members, ToNewName));
}

std::string PfGameData::SetGameDataToPlayFab(const GameData& game) {
  GameData record = game;
  // Of six events the first four are sent; the cut touches only the copy.
  if (record.multiplayerEvents.size() > MOST_EVENTS) record.multiplayerEvents.resize(MOST_EVENTS);
  Members members;
  FromJson(QevSerializator<GameData>::Serialize(record, TypeNameHandling::None), members);
  return Rename(members, ToOldName);
}
