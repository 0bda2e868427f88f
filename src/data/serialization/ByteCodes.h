#pragma once
#include "engine/standard.h"

// One-byte codes for the texts that recur in a save; the tables are in assets/ByteCodes. The codes are in stored saves:
// add at the end, change none. A text without a code gives 255, or 0 where the table says so; a code without a text
// gives the empty one.
struct ByteCodes {
#define BYTE_CODES(ToCode, ToText)              \
  static uint8_t ToCode(std::string_view text); \
  static std::string ToText(uint8_t code);

  BYTE_CODES(GetUniqueItemLookupId, GetItemPath)  // 0: none
  BYTE_CODES(GetByteCodeForPath, GetPathForByteCode)
  BYTE_CODES(GetByteCodeForWord, GetWordForByteCode)
  BYTE_CODES(BuildingPrefabToByte, BuildingByteToPrefab)
  BYTE_CODES(GetByteCodeForStat, GetStatForByteCode)
  BYTE_CODES(StatueKeyToByte, StatueByteToKey)  // 0: the bronze one
  BYTE_CODES(TutorialTypeToByte, TutorialByteToString)
  BYTE_CODES(GetFolderCodeForHairOrBeard, GetPathForHairOrBeard)
  BYTE_CODES(GetByteCodeForTattoo, GetTattooForByteCode)
  BYTE_CODES(GetByteCodeForGladiatorPrefab, GetGladiatorPrefab)
  BYTE_CODES(GetByteCodeForSkill, GetSkillForByteCode)
  BYTE_CODES(GetByteCodeForName, GetNameForByteCode)
  BYTE_CODES(GetByteCodeForTask, GetTaskForByteCode)
  BYTE_CODES(GetByteCodeForPurchase, GetPurchaseForByteCode)
  BYTE_CODES(GetByteCodeForPurchaseID, GetPurchaseIDForByteCode)
  BYTE_CODES(GetByteCodeForChestPath, GetChestPathForByteCode)
  BYTE_CODES(GetByteCodeForRewardType, GetRewardTypeForByteCode)
  BYTE_CODES(GetByteCodeForRewardKey, GetRewardKeyForByteCode)
  BYTE_CODES(GetByteCodeForTint, GetTintForByteCode)
  BYTE_CODES(GetByteCodeForAchievement, GetAchievementForByteCode)
#undef BYTE_CODES

  static uint8_t GetPathCodeForHairOrBeard(std::string_view name);  // of its first folder
  static uint8_t GetByteCodeForHairOrBeard(std::string_view name);  // the number of its last part
  // What a building keeps besides its place follows from its name.
  static bool BuildingHasLevel(uint8_t code);
  static bool IsSculptorStatue(uint8_t code);
  static bool IsDecoration(uint8_t code);
};
