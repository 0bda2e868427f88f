/*
 * Gathers the hero assets and the table of level costs behind Get(), and works out groups, tokens
 * and prices from them. An asset and the player's gladiator are tied together by the name key
 * alone, both in GetAscensionCost and in CanAscend. Groups follow the token that GetGroup()
 * returns, and costs are read through Level(), which accepts any number.
 */
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/base/log.h"
#include "engine/files/from_files.h"

DESCRIBE(HeroFightersUnlocks::LevelUpData) { FIELDS(costPerPackage, numberOfPackages, time, m_ascensionCosts); }

namespace {
HeroFightersUnlocks LoadHeroes() {
  HeroFightersUnlocks table;
  for (const HeroFigtherSO* hero : Assets::LoadAll<HeroFigtherSO>("Fighters/Heroes")) table.heroes.push_back(hero);
  table.levelUpData = Assets::LoadTable<HeroFightersUnlocks::LevelUpData>("Balance/HeroLevels");
  // Level() needs at least one row: with none its upper bound would be -1 and the index invalid.
  if (table.levelUpData.empty()) table.levelUpData.emplace_back();
  return table;
}

bool CanAscend(const HeroFigtherSO& hero) {
  auto& all = CurrentGame::Roster().fighters;
  // False as well for a hero that isn't owned, so callers have to ask isUnlocked() separately.
  return std::any_of(all.begin(), all.end(), [&](auto& fighter) {
    return fighter->type == FighterTypes::HERO && fighter->name == hero.m_name && !fighter->IsMaxHeroAscensionReached();
  });
}
}  // namespace

const HeroFightersUnlocks& HeroFightersUnlocks::Get() {
  static FromFiles<HeroFightersUnlocks> table(LoadHeroes);
  return *table;
}

const HeroFigtherSO* HeroFightersUnlocks::GetHeroByName(const std::string& name) const {
  for (const HeroFigtherSO* hero : heroes)
    if (hero->m_name == name) return hero;
  return nullptr;
}

const FighterStats* HeroFightersUnlocks::GetHeroStats(const std::string& name) const {
  const HeroFigtherSO* hero = GetHeroByName(name);
  return hero && hero->stats ? &hero->stats->fighterStats : nullptr;
}

const HeroFightersUnlocks::LevelUpData& HeroFightersUnlocks::Level(int level) const {
  // Out of range levels take the nearest row: of 10 rows, level 12 reads row 9 and level -1 reads
  // row 0.
  return levelUpData[size_t(std::clamp(level, 0, int(levelUpData.size()) - 1))];
}

HeroFightersUnlocks::Heroes HeroFightersUnlocks::GetGroup(ResourceTypes token) const {
  Heroes group;
  for (const HeroFigtherSO* hero : heroes)
    if (hero->GetGroup() == token) group.push_back(hero);
  return group;
}

bool HeroFightersUnlocks::CanReceiveMoreTokensOfType(HeroTokenType type) const {
  Heroes group = type == HeroTokenType::ASTORAN_TOKEN    ? GetAllHeroes()
                 : type == HeroTokenType::MINOTAUR_TOKEN ? GetAllCriatures()
                 : type == HeroTokenType::CORVESSA_TOKEN ? GetCorvessa()
                                                         : Heroes();
  // The order of the two tests matters: without a loaded game isUnlocked() is false, and the
  // roster isn't touched. An empty group can receive nothing.
  return std::any_of(group.begin(), group.end(), [](auto* hero) { return !hero->isUnlocked() || CanAscend(*hero); });
}

std::vector<ResourceTypes> HeroFightersUnlocks::GetAllHerosResources() const {
  std::vector<ResourceTypes> tokens;
  // Lists each token once, in the order of the heroes, and leaves out groups with no available
  // hero.
  for (const HeroFigtherSO* hero : heroes)
    if (hero->IsAvailable() && std::find(tokens.begin(), tokens.end(), hero->GetGroup()) == tokens.end())
      tokens.push_back(hero->GetGroup());
  return tokens;
}

std::optional<QevResourcesCollection> HeroFightersUnlocks::GetAscensionCost(const FighterData& fighter) const {
  const HeroFigtherSO* hero = fighter.type == FighterTypes::HERO ? GetHeroByName(fighter.name) : nullptr;
  if (!hero) {
    Log::Error("[ERROR] Fighter type should be Hero.");
    return std::nullopt;
  }
  // Ascension level 1 reads row 0, and so does 0 through the clamp. The price is in heroResource,
  // which can differ from the group's token.
  return QevResourcesCollection{hero->heroResource, Level(fighter.heroAscensionLevel - 1).m_ascensionCosts};
}
