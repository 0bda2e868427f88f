#pragma once
#include "engine/base/date.h"
#include "engine/base/event.h"
#include "rules/gladiators/classes/CharacterInfo.h"

// When each group of looks can be recruited: from a level of the headquarters on, or once it was bought.
class FighterTypeUnlockSO {
 public:
  using UnlockGroup = ::UnlockGroup;
  static constexpr int NEVER = std::numeric_limits<int>::max();

  struct UnlockGroupSerializableContent {
    UnlockGroup unlockGroup = UnlockGroup::NONE;
    UnlockGroup unlockGroupForUnlockByInApp = UnlockGroup::NONE;  // must be available before this one is for sale
    int hqLevel = NEVER;
    std::string sprite;
    std::string pathFullBody;
    FighterTypes fighterType = FighterTypes::SWORD_SHIELD;
    bool comingSoon = false;
    bool giveToUrserWhenAvailable = false;  // the next plain statue gives one of this group
    float previewLifeStat = 0;              // bars, 0 to 1
    float previewAgility = 0;
    float previewOffensive = 0;
    float previewDefensive = 0;
    std::string bestStatSprite, bestStatKey, worstStatSprite, worstStatKey;
    DESCRIBED(UnlockGroupSerializableContent)
  };
  using Group = UnlockGroupSerializableContent;
  using Groups = std::vector<const Group*>;
  using SerializableContent = CharacterInfo;  // a look with its group
  using Looks = std::vector<const CharacterInfo*>;

  static const FighterTypeUnlockSO& Get();
  static Event<> OnUnlocked;        // a group was bought, or came out of its statue
  std::vector<Group> unlockGroups;  // the first available come first

  const Group* SearchUnlockGroup(UnlockGroup group) const;
  const Group* SearchUnlockGroup(const std::string& name) const;
  const std::vector<Group>& GetUnlocksGroups() const { return unlockGroups; }
  Groups GetUnlocksGroups(int hqLevel) const;
  int RequiredHqLevel(UnlockGroup group) const;
  bool IsComingSoon(UnlockGroup group) const;
  bool IsUnlockByInApp(UnlockGroup group) const;
  bool IsTypeUnlock(UnlockGroup group) const;  // at the headquarters' present level
  bool IsAvailable(UnlockGroup group, int hqLevel) const;

  const CharacterInfo* SearchFighterUnlock(const std::string& visualPrefab) const;
  Looks GetUnlockedFighters(UnlockGroup group) const;
  // Rarity NONE, class ALL and group NONE leave that open.
  Looks GetUnlockedFighters(int hqLevel, FighterTypes type, Rarity rarity, UnlockGroup group) const;
  std::vector<FighterTypes> GetFighterTypesAtHqLevel(int hqLevel, bool ignoreComingSoonFighters) const;
  int GetFirstHqLevelForFighterType(FighterTypes type) const;

  static std::string GetSpriteFullBody(const Group& group);  // a path; nothing, with an error, when it is missing
  static std::string GetSpriteFullBodyByName(const Group& group);

  void UnlockByInApp(UnlockGroup group) const;
  // What a purchase would unlock: the next one, or one that stays the same for a seed.
  const Group* SearchNextGroupToBeUnlockeByInApp(int hqLevel) const;
  const Group* RandomGroupToBeUnlockeByInApp(int hqLevel, int seed) const;

  int GetNumberOfUnlockClassUnlocked() const;
  std::vector<UnlockGroup> GetAllUnlocksGroupsToShopOffer() const;  // NONE first
  std::vector<UnlockGroup> GetAllTypesToShopOffer(const std::string& groupName) const;
  UnlockGroup GetRandomUnlockGroupForOffer(DateTime expiryDate) const;

 private:
  Groups Locked() const;
  Groups ForSale(int hqLevel) const;
};
