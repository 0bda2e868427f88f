// What designers take out of the game into their tables.
#include "devtools/Panel.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/files/files.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/definitions/CombatModeSO.h"

namespace {
// The missions with their enemies, a line each: as a table, and as XML.
class MatchesXmlSaver {
 public:
  struct XmlData {
    std::vector<std::string> dataToSave;
  };
  std::string sep = ",";

  // The table beside the saves, unless another file is named, and the XML beside the game's own files.
  std::string ParseToCSV(const std::string& file = "") {
    // Rows are only ever appended, so a saver used twice would repeat the first export without
    // this. The header has to follow at once to stay on top.
    xmlData.dataToSave.clear();
    AddHeader();
    for (const CampaignMatch* match : CampaignMatch::All()) AddMatch(*match);
    // The same rows feed both outputs, and "file" moves only the table. Since a failed write
    // throws, the XML is not written when the table could not be.
    SaveToFile(xmlData.dataToSave, file.empty() ? Files::DataFolder() + "/ExportedCSV.csv" : file);
    std::string document = Assets::Root() + "/exportedMatches.csv";
    Write(document, Document());
    Log::Info("Exported matches to{0}", document);
    return document;
  }
  static void SaveToFile(const std::vector<std::string>& content, const std::string& path) {
    std::string text;
    for (const std::string& row : content) text += row + "\n";
    Write(path, text);
  }

 private:
  static void Write(const std::string& path, const std::string& text) {
    std::string error;
    if (!Files::Write(path, text, &error)) throw Cheats::Fault{error};
  }
  std::string Row(const std::vector<std::string>& cells) const {
    std::string row;
    // The separator follows the last cell too: the cells "A" and "1" become "A,1,".
    for (const std::string& cell : cells) row += cell + sep;
    return row;
  }
  void AddHeader() {
    xmlData.dataToSave.push_back(Row({"Campaigns number", "Power 1", "Power 2", "Power 3", "Number of Glad", "Power",
                                      "Rank", "Level", "Type", "Actives", "Passives"}));
  }
  void AddMatch(const CampaignMatch& match) {
    std::vector<std::string> cells{match.name};
    // A missing power leaves an empty cell, so that the number of gladiators stays in the fifth
    // column whatever the match holds.
    for (size_t i = 0; i < 3; ++i) cells.push_back(i < match.powers.size() ? std::to_string(match.powers[i]) : "");
    // For another mode the cast gives null and so does the preset. The match then keeps its own
    // line, with a hint instead of a count, and gets no enemy lines.
    const auto* mode = dynamic_cast<const DefaultCombatMode*>(match.combatModeSO.Get());
    const CombatLevelPreset* preset = mode ? mode->enemiesPreset.Get() : nullptr;
    cells.push_back(preset ? std::to_string(preset->fighterPositions.size()) : "Rounds combat, check in editor");
    xmlData.dataToSave.push_back(Row(cells));
    if (!preset) return;
    // Counts from 0 again in each match and keeps enemies of the same name apart.
    int number = 0;
    for (auto& place : preset->fighterPositions) xmlData.dataToSave.push_back(EnemyRow(place, number++));
  }
  std::string EnemyRow(const CombatLevelPreset::FighterPosition& place, int number) const {
    const FighterPresetSO* preset = place.fighterPreset.Get();
    // A value that the preset leaves unset becomes an empty cell, unlike "no", which tells that
    // the place has no preset at all.
    auto cell = [](const std::optional<int>& value) { return value ? std::to_string(*value) : ""; };
    std::string name = (preset ? preset->name : place.nameOverride) + "  " + std::to_string(number);
    // Four empty cells bring the enemy's name under "Number of Glad", the column in which the
    // match's own line has the count. The type comes from the preset if it sets one, otherwise
    // from the place.
    return Row({"", "", "", "", name, preset ? cell(preset->power) : "no preset", preset ? cell(preset->rank) : "no",
                preset ? cell(preset->level) : "no", EnumName(preset ? preset->type.value_or(place.type) : place.type),
                SkillNames(place.activeSkills), SkillNames(place.passiveSkills)});
  }
  template <class Skills>
  static std::string SkillNames(const Skills& skills) {
    // Entries without a skill are skipped. The keys "A" and "B" give " A- B-".
    std::string names;
    for (auto& entry : skills)
      if (entry.skill) names += " " + entry.skill->nameKey + "-";
    return names;
  }
  std::string Document() const {
    std::string text = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<XmlData>\n  <dataToSave>\n";
    for (const std::string& row : xmlData.dataToSave) {
      text += "    <string>";
      // Going character by character keeps the ampersands that the escaping itself brings in from
      // being escaped again.
      for (char c : row) text += c == '<' ? "&lt;" : c == '>' ? "&gt;" : c == '&' ? "&amp;" : std::string(1, c);
      text += "</string>\n";
    }
    return text + "  </dataToSave>\n</XmlData>\n";
  }
  XmlData xmlData;
};

CHEAT("Export missions", "[FILE]") {
  Panel::Tell("Exported matches to " + MatchesXmlSaver().ParseToCSV(words.Text("file", "")));
}
}  // namespace
