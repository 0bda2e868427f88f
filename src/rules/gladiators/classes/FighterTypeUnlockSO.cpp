/*
 * Answers which groups of looks the player has, can get or can buy. The table is loaded from the
 * balance files and sorted by the headquarters level each group needs. A group is open once that
 * level is reached or once the roster has it as unlocked, and IsAvailable joins the two. Locked,
 * ForSale and the shop offers build on that answer, so a change there reaches them all. The groups
 * they return are pointers into the table.
 */
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"

#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/files/from_files.h"
#include "rules/gladiators/classes/FighterClasses.h"

DESCRIBE(FighterTypeUnlockSO::UnlockGroupSerializableContent) {
  FIELDS(unlockGroup, unlockGroupForUnlockByInApp, hqLevel, sprite, pathFullBody, fighterType, comingSoon,
         giveToUrserWhenAvailable, previewLifeStat, previewAgility, previewOffensive, previewDefensive);
  FIELDS(bestStatSprite, bestStatKey, worstStatSprite, worstStatKey);
}

// Carries no group, so listeners have to look up for themselves what is new.
Event<> FighterTypeUnlockSO::OnUnlocked;

namespace {
FighterTypeUnlockSO LoadGroups() {
  FighterTypeUnlockSO table;
  table.unlockGroups = Assets::LoadTable<FighterTypeUnlockSO::Group>("Balance/FighterUnlockGroups");
  // Stable, so groups of the same level keep their order from the file. Later lists and the choice
  // between equals depend on it.
  std::stable_sort(table.unlockGroups.begin(), table.unlockGroups.end(),
                   [](const auto& a, const auto& b) { return a.hqLevel < b.hqLevel; });
  return table;
}
}  // namespace

const FighterTypeUnlockSO& FighterTypeUnlockSO::Get() {
  static FromFiles<FighterTypeUnlockSO> table(LoadGroups);
  return *table;
}

const FighterTypeUnlockSO::Group* FighterTypeUnlockSO::SearchUnlockGroup(UnlockGroup group) const {
  // NONE never matches, even if a row of the table carries it, so it can stand for "no group" in
  // other fields.
  for (const Group& g : unlockGroups)
    if (g.unlockGroup == group && group != UnlockGroup::NONE) return &g;
  return nullptr;
}

const FighterTypeUnlockSO::Group* FighterTypeUnlockSO::SearchUnlockGroup(const std::string& name) const {
  // A name that is no value of the enum gives null, like a group without a row.
  auto group = EnumValue<UnlockGroup>(name);
  return group ? SearchUnlockGroup(*group) : nullptr;
}

FighterTypeUnlockSO::Groups FighterTypeUnlockSO::GetUnlocksGroups(int hqLevel) const {
  Groups available;
  for (const Group& g : unlockGroups)
    if (IsAvailable(g.unlockGroup, hqLevel)) available.push_back(&g);
  return available;
}

int FighterTypeUnlockSO::RequiredHqLevel(UnlockGroup group) const {
  const Group* found = SearchUnlockGroup(group);
  // A group without a row can't be reached by level; only an entry in the roster opens it.
  return found ? found->hqLevel : NEVER;
}

bool FighterTypeUnlockSO::IsComingSoon(UnlockGroup group) const {
  const Group* found = SearchUnlockGroup(group);
  return found && found->comingSoon;
}

bool FighterTypeUnlockSO::IsUnlockByInApp(UnlockGroup group) const {
  // Leaves the level aside and, unlike IsAvailable, also wants a row in the table.
  return SearchUnlockGroup(group) && CurrentGame::gameData && CurrentGame::Roster().IsFighterUnlocked(int(group));
}

bool FighterTypeUnlockSO::IsAvailable(UnlockGroup group, int hqLevel) const {
  // Either way is enough: a group for level 7 is open at level 5 if the roster lists it. Without a
  // loaded game only the level counts.
  return hqLevel >= RequiredHqLevel(group) ||
         (CurrentGame::gameData && CurrentGame::Roster().IsFighterUnlocked(int(group)));
}

bool FighterTypeUnlockSO::IsTypeUnlock(UnlockGroup group) const {
  // The loaded game is checked before the city is asked for its level.
  return group != UnlockGroup::NONE && CurrentGame::gameData && IsAvailable(group, CurrentGame::City().GetHqLevel());
}

const CharacterInfo* FighterTypeUnlockSO::SearchFighterUnlock(const std::string& visualPrefab) const {
  for (const CharacterInfo* look : FighterClasses::AllLooks())
    if (look->visualPrefab == visualPrefab) return look;
  return nullptr;
}

// Gives all looks of the group, whether or not the player has unlocked it.
FighterTypeUnlockSO::Looks FighterTypeUnlockSO::GetUnlockedFighters(UnlockGroup group) const {
  Looks found;
  for (const CharacterInfo* look : FighterClasses::AllLooks())
    if (look->unlockGroup == group) found.push_back(look);
  return found;
}

// NONE for the group or rarity and ALL for the type leave that filter out. Groups marked as coming
// soon are dropped here, though GetUnlocksGroups keeps them.
FighterTypeUnlockSO::Looks FighterTypeUnlockSO::GetUnlockedFighters(int hqLevel, FighterTypes type, Rarity rarity,
                                                                    UnlockGroup group) const {
  Looks found;
  for (const CharacterInfo* look : FighterClasses::AllLooks()) {
    if (group != UnlockGroup::NONE && look->unlockGroup != group) continue;
    if (rarity != Rarity::NONE && !look->raritySkinConfigs.contains(rarity)) continue;
    if (type != FighterTypes::ALL && look->gladiatorType != type) continue;
    if (!IsComingSoon(look->unlockGroup) && IsAvailable(look->unlockGroup, hqLevel)) found.push_back(look);
  }
  return found;
}

std::vector<FighterTypes> FighterTypeUnlockSO::GetFighterTypesAtHqLevel(int hqLevel,
                                                                        bool ignoreComingSoonFighters) const {
  std::vector<FighterTypes> types;
  // A type counts only through a group that has at least one look, and is listed once, at the
  // place of its lowest group.
  for (const Group* g : GetUnlocksGroups(hqLevel))
    if (!(ignoreComingSoonFighters && g->comingSoon) && !GetUnlockedFighters(g->unlockGroup).empty() &&
        std::find(types.begin(), types.end(), g->fighterType) == types.end())
      types.push_back(g->fighterType);
  return types;
}

int FighterTypeUnlockSO::GetFirstHqLevelForFighterType(FighterTypes type) const {
  // Stays NEVER if no group of this type has a look. Groups still to come count too.
  int first = NEVER;
  for (const Group& g : unlockGroups)
    if (g.fighterType == type && !GetUnlockedFighters(g.unlockGroup).empty()) first = std::min(first, g.hqLevel);
  return first;
}

std::string FighterTypeUnlockSO::GetSpriteFullBody(const Group& group) {
  // The result is the path itself, empty if there is no such asset.
  if (Assets::Exists(group.pathFullBody)) return group.pathFullBody;
  Log::Error("[ERROR] SpriteFullBody could not be loaded.");
  return "";
}

std::string FighterTypeUnlockSO::GetSpriteFullBodyByName(const Group& group) {
  // "a/b/c" gives "c". Without a slash rfind returns npos, which wraps to 0 when 1 is added, so
  // the whole text is kept.
  return group.pathFullBody.substr(group.pathFullBody.rfind('/') + 1);
}

// Needs a loaded game. The event comes last, when the roster has been told of both entries.
void FighterTypeUnlockSO::UnlockByInApp(UnlockGroup group) const {
  CurrentGame::Roster().RegisterNewFighterUnlockedByInApp(int(group));
  CurrentGame::Roster().RegisterNewFighterUnlocked(int(group));
  OnUnlocked.Raise();
}

FighterTypeUnlockSO::Groups FighterTypeUnlockSO::Locked() const {
  Groups locked;
  // Without a loaded game no group counts as unlocked, so the whole table is returned.
  for (const Group& g : unlockGroups)
    if (!IsTypeUnlock(g.unlockGroup)) locked.push_back(&g);
  return locked;
}

// Those whose way is open but that are not there yet.
FighterTypeUnlockSO::Groups FighterTypeUnlockSO::ForSale(int hqLevel) const {
  Groups groups;
  // Each group names another that must be open first: if that one needs level 5, this one is for
  // sale from level 5 on. A group that names none is never for sale.
  for (const Group* g : Locked())
    if (SearchUnlockGroup(g->unlockGroupForUnlockByInApp) && IsAvailable(g->unlockGroupForUnlockByInApp, hqLevel))
      groups.push_back(g);
  return groups;
}

const FighterTypeUnlockSO::Group* FighterTypeUnlockSO::SearchNextGroupToBeUnlockeByInApp(int hqLevel) const {
  Groups groups = ForSale(hqLevel);
  // Among equals the first wins, which is the earlier row of the file.
  auto next = std::min_element(groups.begin(), groups.end(), [](auto* a, auto* b) { return a->hqLevel < b->hqLevel; });
  return next == groups.end() ? nullptr : *next;
}

const FighterTypeUnlockSO::Group* FighterTypeUnlockSO::RandomGroupToBeUnlockeByInApp(int hqLevel, int seed) const {
  Groups candidates;
  int lowest = NEVER;
  for (const Group* g : ForSale(hqLevel)) {
    int level = RequiredHqLevel(g->unlockGroupForUnlockByInApp);
    if (level >= lowest) continue;
    candidates.push_back(g);
    lowest = level;
  }
  if (candidates.empty()) return nullptr;
  // Has to be a named variable, so that it still exists when the draw below is made.
  SeededDraws repeatable{uint32_t(seed)};
  return Random::General().Pick(candidates);
}

// Counts groups, not classes: 8 groups with 3 locked give 5. Locked is part of the same table, so
// the difference can't fall below 0.
int FighterTypeUnlockSO::GetNumberOfUnlockClassUnlocked() const { return int(unlockGroups.size() - Locked().size()); }

std::vector<UnlockGroup> FighterTypeUnlockSO::GetAllUnlocksGroupsToShopOffer() const {
  // NONE always leads the list, so it is never empty, even when nothing is locked.
  std::vector<UnlockGroup> groups = {UnlockGroup::NONE};
  for (const Group* g : Locked()) groups.push_back(g->unlockGroup);
  return groups;
}

std::vector<UnlockGroup> FighterTypeUnlockSO::GetAllTypesToShopOffer(const std::string& groupName) const {
  std::vector<UnlockGroup> groups;
  // The name must match the enum's exactly; an unknown one gives an empty list.
  for (const Group& g : unlockGroups)
    if (EnumName(g.unlockGroup) == groupName) groups.push_back(g.unlockGroup);
  return groups;
}

UnlockGroup FighterTypeUnlockSO::GetRandomUnlockGroupForOffer(DateTime expiryDate) const {
  Groups candidates = Locked();
  std::erase_if(candidates, [](const Group* g) { return g->comingSoon; });  // nobody would come for the money
  // With nothing left to unlock, the offer falls back on the whole table, including groups already
  // open or still to come.
  if (candidates.empty())
    for (const Group& g : unlockGroups) candidates.push_back(&g);
  if (candidates.empty()) return UnlockGroup::NONE;
  // The millisecond within the current second, 0 to 999: 12,345 ms give 345.
  int64_t milliseconds = CurrentGame::ServerTime().ticks / (TimeSpan::PER_SECOND / 1000) % 1000;
  // An offer that ends on 1 February has the seed 32 however often it is asked for, so the choice
  // holds as long as the candidates stay the same. Without an end date the clock decides.
  SeededDraws repeatable{uint32_t(expiryDate.IsSet() ? expiryDate.DayOfYear() : milliseconds)};
  return Random::General().Pick(candidates)->unlockGroup;
}
