/*
 * Translates paths, names and other texts to single bytes and back, by tables loaded from CSV
 * files. Each TABLE line makes a pair of functions over one CodeTable, which is loaded at its
 * first use and then kept. Edges settles what a pair answers for empty, unknown or unassigned
 * input. Hair, beards and the building checks put rules of their own on top.
 */
#include "data/serialization/ByteCodes.h"

#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/assets.h"

namespace {
// What a table says at its edges.
struct Edges {
  const char* file;
  // Empty text becomes 0 without a look-up, and a code 0 without a text isn't logged.
  bool emptyIsZero = false;
  // No file can assign 255, so as an answer it can't be mistaken for a listed text.
  uint8_t unknownText = 255;
  // Null keeps the miss silent; unknownText is returned all the same.
  const char* logText = nullptr;  // in front of a text without a code
  const char* logCode = nullptr;  // in front of a code without a text
  // The answer for a code without a text, also for 0: the Statues table falls back to its bronze
  // statue this way.
  const char* unknownCode = "";
};

class CodeTable {
 public:
  explicit CodeTable(const Edges& edges) : edges_(edges) {
    CsvTable table = CsvTable::Load(std::string("ByteCodes/") + edges.file);
    for (size_t row = 0; row < table.Rows(); ++row) {
      int code = -1;
      // Skipping codes outside 0 to 254 keeps 255 free and the index inside the array.
      if (!ReadNumber(table.At(row, "code"), code) || code < 0 || code > 254) continue;
      // If a code stands twice, its last text wins here, while both texts still lead to the code.
      // If a text stands twice, emplace keeps its first code.
      texts_[size_t(code)] = table.At(row, "text");
      codes_.emplace(table.At(row, "text"), uint8_t(code));
    }
  }
  uint8_t CodeOf(std::string_view text) const {
    // Comes before the look-up, so 0 is the answer even if the file lists an empty text under
    // another code.
    if (text.empty() && edges_.emptyIsZero) return 0;
    auto found = codes_.find(std::string(text));
    if (found != codes_.end()) return found->second;
    if (edges_.logText) Log::Warning("{0}{1}", edges_.logText, text);
    return edges_.unknownText;
  }
  std::string TextOf(uint8_t code) const {
    // A text from the file goes before the edge rules, for code 0 too.
    if (texts_[code]) return *texts_[code];
    if (edges_.logCode && !(code == 0 && edges_.emptyIsZero)) Log::Error("{0}{1}", edges_.logCode, code);
    return edges_.unknownCode;
  }
  // False for a code without a text.
  bool Begins(uint8_t code, std::string_view start) const { return texts_[code] && texts_[code]->starts_with(start); }

 private:
  Edges edges_;
  std::unordered_map<std::string, uint8_t> codes_;
  // With 256 places each uint8_t is a valid index, and optional tells an unassigned code from one
  // whose text is empty.
  std::array<std::optional<std::string>, 256> texts_;
};

constexpr const char* NO_CODE = "Unable to generate a byte code for: ";
constexpr const char* NO_BYTE_CODE = "Unable to generate byte code for: ";
}  // namespace

// The static inside a function puts off loading until the first call, so no file is read while
// globals are being constructed. The arguments after the two names fill Edges in the order of its
// fields, and those left out keep their defaults; reordering the fields would change the meaning
// of the lines below.
#define TABLE(ToCode, ToText, ...)                                                          \
  namespace {                                                                               \
  const CodeTable& ToCode##Table() {                                                        \
    static const CodeTable table(Edges{__VA_ARGS__});                                       \
    return table;                                                                           \
  }                                                                                         \
  }                                                                                         \
  uint8_t ByteCodes::ToCode(std::string_view text) { return ToCode##Table().CodeOf(text); } \
  std::string ByteCodes::ToText(uint8_t code) { return ToCode##Table().TextOf(code); }

// Here true and 0 give empty and unknown texts the same code, without a log entry. The next two
// lines stop at the file name, so an unknown text silently gives 255 there.
TABLE(GetUniqueItemLookupId, GetItemPath, "UniqueItems", true, 0)
TABLE(GetByteCodeForPath, GetPathForByteCode, "ItemFolders")
TABLE(GetByteCodeForWord, GetWordForByteCode, "ItemWords")
TABLE(BuildingPrefabToByte, BuildingByteToPrefab, "Buildings", false, 255, "Unable to find byteCode for prefab ",
      "Unable to find prefab for byteCode ")
TABLE(GetByteCodeForStat, GetStatForByteCode, "Stats", true, 255, "Unable to find byteCode for string ",
      "Unable to find string for byteCode ")
TABLE(StatueKeyToByte, StatueByteToKey, "Statues", true, 0, nullptr, nullptr, "Fighter_Statue_Bronze")
TABLE(TutorialTypeToByte, TutorialByteToString, "TutorialStages", false, 255, "Unable to find byte code for ",
      "Unable to find tutorial type for byteCode")
TABLE(GetFolderCodeForHairOrBeard, GetPathForHairOrBeard, "HairAndBeards", true, 255, NO_CODE)
TABLE(GetByteCodeForTattoo, GetTattooForByteCode, "Tattoos", true, 255, NO_CODE)
TABLE(GetByteCodeForGladiatorPrefab, GetGladiatorPrefab, "Gladiators", false, 255, NO_CODE)
TABLE(GetByteCodeForSkill, GetSkillForByteCode, "Skills", false, 255, NO_CODE)
TABLE(GetByteCodeForName, GetNameForByteCode, "Names")
TABLE(GetByteCodeForTask, GetTaskForByteCode, "TaskProperties", true, 255, NO_CODE)
TABLE(GetByteCodeForPurchase, GetPurchaseForByteCode, "Purchases", false, 255, NO_BYTE_CODE)
TABLE(GetByteCodeForPurchaseID, GetPurchaseIDForByteCode, "PurchaseIds", false, 255, NO_BYTE_CODE)
TABLE(GetByteCodeForChestPath, GetChestPathForByteCode, "Chests", true, 255, NO_BYTE_CODE)
TABLE(GetByteCodeForRewardType, GetRewardTypeForByteCode, "RewardTypes", false, 255, NO_BYTE_CODE,
      "GetRewardTypeForByteCode ")
TABLE(GetByteCodeForRewardKey, GetRewardKeyForByteCode, "Rewards", false, 255, NO_BYTE_CODE)
TABLE(GetByteCodeForTint, GetTintForByteCode, "Tints", false, 255, NO_BYTE_CODE)
TABLE(GetByteCodeForAchievement, GetAchievementForByteCode, "Achievements", false, 255, NO_BYTE_CODE)

uint8_t ByteCodes::GetPathCodeForHairOrBeard(std::string_view name) {
  // Looks up what stands before the first slash; without a slash, substr takes the whole name.
  return GetFolderCodeForHairOrBeard(name.substr(0, name.find('/')));
}

uint8_t ByteCodes::GetByteCodeForHairOrBeard(std::string_view name) {
  if (name.empty()) return 0;
  // "Folder/Hair12" leaves "Hair12", which the loop cuts to "12", so the code is 12. Without a
  // slash rfind gives npos, and npos + 1 is 0, which keeps the whole name.
  std::string number(name.substr(name.rfind('/') + 1));
  // Each search starts at the front again, so repeated words go too.
  for (std::string_view word : {"Beard", "Hair"})
    for (size_t at; (at = number.find(word)) != std::string::npos;) number.erase(at, word.size());
  // These two names have fixed codes at the top of the range, so numbered items have to stay below
  // 253.
  if (number == "Eyebrows") return 254;
  if (number == "Eyesbrows2") return 253;
  uint8_t code = 0;
  if (ReadNumber(number, code)) return code;
  Log::Warning("{0}{1}", NO_CODE, name);
  return 255;
}

// Tests the text that the code stands for, so the answer depends on how the prefabs in the
// Buildings table are named.
bool ByteCodes::IsSculptorStatue(uint8_t code) { return BuildingPrefabToByteTable().Begins(code, "SculptorStatue_"); }
// The blank at the end is part of the prefix that a name must have.
bool ByteCodes::IsDecoration(uint8_t code) { return BuildingPrefabToByteTable().Begins(code, "Decoration "); }
// 255 is ruled out by itself, since a code without a text fails both prefix checks and would
// otherwise count as a building with a level.
bool ByteCodes::BuildingHasLevel(uint8_t code) { return code != 255 && !IsSculptorStatue(code) && !IsDecoration(code); }
