/*
 * Tells the time and the named texts, and lets staff replace the texts. A text is looked for in
 * the titleData table first and among the game's own after that, so a row hides what came with the
 * game until it is deleted. Set reads the present text through the same ReadValue as the players'
 * requests, so what it compares with is what a device would be given now.
 */
#include "services/backend/TitleRequests.h"

#include "engine/files/assets.h"
#include "services/backend/BackendServer.h"
#include "services/backend/Repeats.h"

DESCRIBE(GetServerTime) {}
DESCRIBE(GetServerTime::Answer) { FIELDS(time); }
DESCRIBE(GetTitleData) { FIELDS(keys); }
DESCRIBE(GetTitleData::Answer) { FIELDS(data); }
DESCRIBE(SetTitleData) { FIELDS(key, value, known, versionKey); }
DESCRIBE(SetTitleData::Answer) {}

namespace {
const BackendTable titleData("CREATE TABLE IF NOT EXISTS titleData (key TEXT PRIMARY KEY, value TEXT NOT NULL)");

// The key becomes part of a path: without slashes and dots it can only name a file directly in the
// title folder. An empty key is refused too.
bool IsFileName(const std::string& key) {
  return !key.empty() &&
         std::all_of(key.begin(), key.end(), [](unsigned char c) { return std::isalnum(c) || c == '_'; });
}

// When cities are dressed up, as months and days; it may go over the new year.
struct SkinDays {
  std::string skin;
  int fromMonth = 1, fromDay = 1, toMonth = 1, toDay = 1;
  DESCRIBED(SkinDays)
  bool Has(DateTime now) const {
    // Days compare as month * 100 + day, both ends included. From 20 December to 6 January gives
    // 1220 and 106, which goes over the new year: 3 January (103) is in by the second half of the
    // test, 30 November (1130) by neither.
    int from = fromMonth * 100 + fromDay, to = toMonth * 100 + toDay, day = now.Month() * 100 + now.Day();
    return from <= to ? from <= day && day <= to : from <= day || day <= to;
  }
};
DESCRIBE(SkinDays) { FIELDS(skin, fromMonth, fromDay, toMonth, toDay); }

// How the switches stand today. Whatever the staff has written goes before it, each switch for itself.
constexpr const char* SWITCHES_OF_TODAY = "SwitchesOfToday";
// Every skin of the table is listed, with false outside its days, as in
// {"skins":{"winter":true,"spring":false},"corvessaAvailable":true}.
std::string SwitchesOf(DateTime now) {
  std::string skins;
  for (const SkinDays& days : Assets::LoadTable<SkinDays>("backend/CitySkins"))
    skins += (skins.empty() ? "\"" : ",\"") + days.skin + (days.Has(now) ? "\":true" : "\":false");
  return "{\"skins\":{" + skins + "},\"corvessaAvailable\":true}";
}

const BackendRow<GetServerTime> tellTime([](BackendCall& call,
                                            const GetServerTime&) { return GetServerTime::Answer{call.server.Now()}; },
                                         BackendRow<GetServerTime>::Anybody);

// What came with the game.
std::optional<std::string> OwnValue(const std::string& key, DateTime now) {
  if (key == SWITCHES_OF_TODAY) return SwitchesOf(now);
  if (!IsFileName(key)) return std::nullopt;
  auto value = Assets::ReadText("backend/title/" + key + ".json");
  // Only the game's own files pass through WithRepeats; a text from the table does not.
  if (value) value = WithRepeats(*value, now);
  return value;
}

std::optional<std::string> ReadValue(BackendCall& call, const std::string& key) {
  std::optional<std::string> value;
  call.data.Each("SELECT value FROM titleData WHERE key = ?", {key},
                 [&](const Database::Row& row) { value = row.Text(0); });
  if (!value) value = OwnValue(key, call.server.Now());
  if (value) value = WithoutEnded(*value, call.server.Now());
  return value;
}

const BackendRow<GetTitleData> get(
    [](BackendCall& call, const GetTitleData& request) {
      GetTitleData::Answer answer;
      for (const std::string& key : request.keys)
        if (auto value = ReadValue(call, key)) answer.data[key] = std::move(*value);
      return answer;
    },
    BackendRow<GetTitleData>::Anybody);

SetTitleData::Answer Set(BackendCall& call, const SetTitleData& request) {
  // A key without any text counts as the empty text, so a sender who found nothing can list that
  // in known.
  std::string now = ReadValue(call, request.key).value_or("");
  DateTime today = call.server.Now();
  std::string wanted =
      WithoutEnded(request.value.empty() ? OwnValue(request.key, today).value_or("") : request.value, today);
  // An empty known turns the check off. Otherwise a stranger's change is refused, unless the
  // present text is already the wanted one: a request that is sent again after it was carried out
  // does not fail over its own change.
  bool isKnown = request.known.empty() || std::ranges::find(request.known, now) != request.known.end();
  if (!isKnown && wanted != now)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "Somebody else has changed it meanwhile; open it again"};
  // Stores the text as it was sent, not the wanted one from above, since ReadValue applies
  // WithoutEnded at each reading.
  if (request.value.empty())
    call.data.Run("DELETE FROM titleData WHERE key = ?", {request.key});
  else
    call.data.Run("INSERT OR REPLACE INTO titleData VALUES (?, ?)", {request.key, request.value});
  // The first change writes 1, each further one adds 1. It comes after the check, so a refused
  // request leaves the version alone.
  if (!request.versionKey.empty())
    call.data.Run("INSERT INTO titleData VALUES (?, 1) ON CONFLICT (key) DO UPDATE SET value = value + 1",
                  {request.versionKey});
  return {};
}
const BackendRow<SetTitleData> set(Set, BackendRow<SetTitleData>::StaffOnly);
}  // namespace
