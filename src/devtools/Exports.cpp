// What designers take out of the game into their tables.
#include "devtools/Cheats.h"
#include "engine/base/log.h"
#include "engine/files/files.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/definitions/CombatModeSO.h"

namespace {
template <class Skills>
std::string SkillNames(const Skills& skills) {
  std::string names;
  for (auto& entry : skills)
    if (entry.skill) names += (names.empty() ? "" : " ") + entry.skill->nameKey;
  return names;
}

std::string Cell(const std::optional<int>& value) { return value ? std::to_string(*value) : ""; }

std::string EnemyLine(const std::string& start, const CombatLevelPreset::FighterPosition& place) {
  const FighterPresetSO* preset = place.fighterPreset.Get();
  std::string line = start + "," + (preset ? preset->name : place.nameOverride);
  line += preset ? "," + Cell(preset->power) + "," + Cell(preset->rank) + "," + Cell(preset->level) : ",,,";
  return line + "," + EnumName(preset ? preset->type.value_or(place.type) : place.type) + "," +
         SkillNames(place.activeSkills) + "," + SkillNames(place.passiveSkills) + "\n";
}

// A line for each enemy of each mission; what a preset leaves open is empty.
std::string CampaignTable() {
  std::string table = "mission,power 1,power 2,power 3,enemy,power,rank,level,class,active skills,passive skills\n";
  for (const CampaignMatch* match : CampaignMatch::All()) {
    std::string start = match->name;
    for (size_t i = 0; i < 3; ++i) start += "," + (i < match->powers.size() ? std::to_string(match->powers[i]) : "");
    const auto* mode = dynamic_cast<const DefaultCombatMode*>(match->combatModeSO.Get());
    const CombatLevelPreset* enemies = mode ? mode->enemiesPreset.Get() : nullptr;
    if (!enemies) table += start + ",in rounds or up to chance,,,,,,\n";
    if (enemies)
      for (auto& place : enemies->fighterPositions) table += EnemyLine(start, place);
  }
  return table;
}

CHEAT("Export missions", "FILE") {
  std::string path = words.Text("file"), error;
  if (!Files::Write(path, CampaignTable(), &error)) throw Cheats::Fault{error};
}
}  // namespace
