/*
 * Turns the table "Balance/SeasonMissions" into mission objects and answers what they ask and pay.
 * Each row names its kind; an object of that type is made, then given the common values and its
 * own fields. The objects hold no progress: difficulty and quantity are looked up by id in the
 * current game's season, so the same object answers differently once its slot changes.
 */
#include "rules/season/SeasonPassMission.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/plain_text.h"
#include "engine/files/from_files.h"

DESCRIBE(SeasonPassMission) {
  FIELDS(m_uniqueId, m_titleKey, m_targetQuantities, m_scores, m_skipCost, m_category, m_minHqLevel, m_maxHqLevel,
         m_weights, m_enabledDifficulties);
}

namespace {
// A line of the table: what all missions have, and the fields of its own kind.
struct MissionRow : SeasonPassMission {
  std::string kind;
  std::vector<std::string> fields;  // "name value"; values may have blanks
  DESCRIBED_CLASS(MissionRow)

  std::unique_ptr<SeasonPassMission> Make() const {
    const Type* type = Type::Find(kind);
    // This must pass before the unchecked cast below, which relies on the created object being a
    // mission.
    if (!type || !type->Is(SeasonPassMission::StaticType()) || !type->create) {
      Log::Error("The season's mission {0} is of no known kind: {1}", m_uniqueId, kind);
      return nullptr;
    }
    std::unique_ptr<SeasonPassMission> mission(static_cast<SeasonPassMission*>(type->create().release()));
    // Assigned through the base type, so only the common values are copied; the row's kind and
    // fields stay behind.
    static_cast<SeasonPassMission&>(*mission) = *this;
    for (const std::string& entry : fields) {
      // Splits at the first blank only. An entry without one is all name, with an empty text.
      size_t blank = std::min(entry.find(' '), entry.size());
      std::string name = entry.substr(0, blank), text(Trim(entry.substr(blank)));
      const Field* field = type->FindField(name);
      if (!field || !ValueFromText(field->type(), field->In(mission->Start()), text))
        Log::Error("The season's mission {0} can't have {1} {2}", m_uniqueId, name, text);
    }
    return mission;
  }
};
DESCRIBE(MissionRow) {
  type.Base<SeasonPassMission>();
  FIELDS(kind, fields);
}

SeasonPassMission::List LoadMissions() {
  SeasonPassMission::List missions;
  for (const MissionRow& row : Assets::LoadTable<MissionRow>("Balance/SeasonMissions"))
    if (auto mission = row.Make(); mission && mission->IsWhole()) missions.push_back(std::move(mission));
  return missions;
}
}  // namespace

const SeasonPassMission::List& SeasonPassMission::GetAll() {
  static FromFiles<List> missions(LoadMissions);
  return *missions;
}
const SeasonPassMission* SeasonPassMission::Find(const std::string& id) {
  for (auto& mission : GetAll())
    if (mission->m_uniqueId == id) return mission.get();
  return nullptr;
}

bool SeasonPassMission::IsWhole() const {
  size_t count = m_targetQuantities.size();
  // Every list is read with the same difficulty as index, so three targets with two scores rule
  // the mission out, as do empty lists.
  for (size_t length : {m_scores.size(), m_skipCost.size(), m_minHqLevel.size(), m_maxHqLevel.size(), m_weights.size(),
                        m_enabledDifficulties.size()})
    if (length != count || count == 0) {
      Log::Error("[ERROR] Array length doesn't match in all arrays for difficulties in: {0}", m_uniqueId);
      return false;
    }
  return true;
}

const SeasonPassMissionData& SeasonPassMission::Record() const {
  static const SeasonPassMissionData none;
  if (CurrentGame::gameData)
    for (auto& slot : CurrentGame::gameData->m_seasonPassData.m_selectedMissions)
      if (slot && slot->m_id == m_uniqueId) return *slot;
  return none;
}

int SeasonPassMission::At(const std::vector<int>& values) const {
  // A recorded difficulty beyond the list falls back to the nearest one: 5 in a list of three
  // reads index 2. The list must not be empty, which IsWhole has seen to.
  return values[size_t(std::clamp(GetCurrentDifficulty(), 0, int(values.size()) - 1))];
}
bool SeasonPassMission::IsDifficultyEnabled(int difficulty) const {
  return difficulty >= 0 && difficulty < GetDifficultyCount() && m_enabledDifficulties[size_t(difficulty)];
}
bool SeasonPassMission::CanBeUsed(int userLevel, int difficulty) const {
  // The difficulty isn't checked here, so ask IsDifficultyEnabled first. With bounds 3 and 6,
  // level 7 is out; with 3 and 0 it is in.
  int least = m_minHqLevel[size_t(difficulty)], most = m_maxHqLevel[size_t(difficulty)];
  return userLevel >= least && (most == 0 || userLevel <= most);
}
std::string SeasonPassMission::GetLocalizedText() const { return VeltrinLocalization::Get(m_titleKey); }
