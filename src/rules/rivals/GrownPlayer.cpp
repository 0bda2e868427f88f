/*
 * Makes a whole game for a player who never played, from a growth that says how far he has come.
 * Grow builds the city first, because beds, stores and armory are sized by its buildings, then
 * adds gladiators, goods, won missions and the user's own data. While it runs, the new game stands
 * in as CurrentGame::gameData and the former one returns at the end. The public Make methods
 * choose the growth, and the one for a rival then writes the server's data over what was drawn.
 */
#include "rules/rivals/GrownPlayer.h"

#include <numeric>

#include "core/experience/ExperienceModuleGeneric.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/NewPlayer.h"
#include "data/player/UserInfo.h"
#include "engine/base/random.h"
#include "rules/city/levels/BuildingSheet.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/rivals/GrownCity.h"
#include "rules/rivals/GrownGladiators.h"
#include "services/backend/RivalGrowth.h"
#include "services/backend/StatisticRequests.h"

namespace {
constexpr int MOST_STARS = 3;

// What a column of the level sheet adds up to over all buildings of that kind, or what the highest level says.
int Sum(const GameData& game, const std::string& kind, const char* column) {
  // Row 0 belongs to level 1. Levels of 0 or beyond the sheet add nothing: with values 2, 4, 6 and
  // buildings at levels 1 and 3 the sum is 8.
  auto values = BuildingSheet::Of(kind).Column(column);
  int sum = 0;
  for (int level : game.GetBuildingLevels(kind))
    if (level > 0 && level <= int(values.size())) sum += values[size_t(level - 1)];
  return sum;
}
int Places(const GameData& game, const std::string& kind) {
  // Here each row is what its level adds, so the rows up to the highest level are summed on top of
  // FIRST. Rows 5, 5, 10 at level 2 give 15, and without a building it stays at 5.
  constexpr int FIRST = 5;
  auto values = BuildingSheet::Of(kind).Column("MAX_ITEMS");
  int level = std::min(GrownCity::LevelOf(game, kind), int(values.size()));
  return std::accumulate(values.begin(), values.begin() + level, FIRST);
}

void FillStores(GameData& game, Random& chance) {
  // Counts as capacity even without a store, so no resource is empty. With stores for 1000 more,
  // the stock is between 500 and 2250.
  constexpr int WITHOUT_STORES = 1500;
  for (auto [resource, column, store] : {std::tuple("GOLD", "CAPACITY_GOLD", "GoldWarehouse"),
                                         {"WOOD", "CAPACITY_WOOD", "WoodWarehouse"},
                                         {"STONE", "CAPACITY_STONE", "StoneWarehouse"},
                                         {"IRON", "CAPACITY_IRON", "IronWarehouse"}})
    game.resources[resource] = int(float(WITHOUT_STORES + Sum(game, store, column)) * chance.Range(0.2f, 0.9f));
  game.resources[EnumName(ResourceTypes::HARD_COIN)] = chance.Range(5, 150);
}

// Items of gladiators who never were: what is left over fits the school.
void FillArmory(GameData& game, int hqLevel, int metaLevel, uint32_t seed, Random& chance) {
  // Comes first, as the number of spare items is half the places made here.
  game.InitArmory(Places(game, "Armory"), true);
  game.InitInventoryConsumable(Places(game, "Storehouse"), true);
  int spare = int(game.armory.standardInventory.size()) / 2;
  // Ends when the spare places are used up or after 20 gladiators, whichever is sooner. Their
  // seeds are 40 to 59 of the block of 64 that Make numbers from 0, so they stay apart from a
  // school of up to 40.
  for (uint32_t i = 0; spare > 0 && i < 20; ++i) {
    auto former =
        GrownGladiators::MakeOne(hqLevel, metaLevel, chance.Value() * float(metaLevel) / 49, seed * 64 + 40 + i);
    if (!former) return;
    for (auto& item : former->GetAllItems())
      if (spare-- > 0) game.AddArmoryItem(item, false);
  }
}

// A star needs more power than its entry, not as much: entries 100, 200, 300 give 2 stars at 250
// but only 1 at 200.
void WinMissions(GameData& game, int power) {
  for (auto* mission : CampaignMatch::All()) {
    int stars = 0;
    while (stars < std::min(MOST_STARS, int(mission->powers.size())) && mission->powers[size_t(stars)] < power) ++stars;
    if (!stars) return;  // the next one opens only then
    game.progress.campaignProgress[mission->campaignId].UnlockPathIfNeeded(mission->pathId);
    game.progress.SetCampaignResultStars(mission->campaignId, mission->pathId, mission->name, stars);
  }
}

std::string DrawName(Random& chance) {
  static const CsvTable names = CsvTable::Load("backend/RivalNames");
  // The max keeps the range from being empty when the table has no rows.
  return names.At(size_t(chance.Range(0, std::max(1, int(names.Rows())))), "name");
}

// Rules that ask for the player's own game find the one that is being made.
class AsCurrentGame {
 public:
  // Keeps the former game alive and puts it back in the destructor, so every way out of the scope
  // restores it.
  explicit AsCurrentGame(const std::shared_ptr<GameData>& game) : before_(CurrentGame::gameData) {
    CurrentGame::gameData = game;
  }
  ~AsCurrentGame() { CurrentGame::gameData = before_; }
  // A copy would put the former game back a second time.
  AsCurrentGame(const AsCurrentGame&) = delete;

 private:
  std::shared_ptr<GameData> before_;
};

GrownPlayer Grow(const RivalGrowth& growth, uint32_t seed) {
  SeededDraws own(seed);
  // Passed by reference through all the steps: a draw added or moved in one changes everything
  // drawn after it.
  Random chance(seed);
  int hqLevel = std::max(1, int(growth.HqLevel));
  GrownPlayer player{MakeNewGame(), std::make_shared<UserInfo>()};
  GameData& game = *player.game;
  // From here to the return. It must come before the first step that builds, since rules called
  // there may look at the current game.
  AsCurrentGame made(player.game);
  int xp = GrownCity::Build(game, hqLevel, int(growth.CityLevel), chance);
  int beds = Sum(game, "GladiatorResidence", "MAX_GLADIATORS");
  // At least three are asked for even with fewer beds, as a defence is made of the best three.
  game.SetFighters(GrownGladiators::Make(std::max(3, beds), hqLevel, int(growth.Power), seed));
  game.OrderPlayerFightersByPower();
  game.SetFightersName();
  FillStores(game, chance);
  FillArmory(game, hqLevel, int(growth.metaLevel), seed, chance);
  WinMissions(game, int(growth.Power));
  game.gameVersion = CurrentGame::gameVersion;

  UserInfo& user = *player.user;
  user.customUsername = DrawName(chance);
  user.lvl = int(growth.CityLevel);
  const ExperienceModuleGeneric& levels = *ExperienceModuleGeneric::City();
  int begins = int(std::ceil(levels.GetLevelTotalExp(user.lvl)));
  // Keeps experience and level in agreement: if the level runs from 1000 to 1500, then 1700
  // becomes 1499 and 900 becomes 1000. The inner max keeps the upper bound from falling below the
  // lower one.
  user.xp = std::clamp(xp, begins, std::max(begins, int(levels.GetLevelTotalExp(user.lvl + 1)) - 1));
  user.fame = int(growth.Fame);
  user.division = int(growth.Division);
  // Taken from the gladiators as they turned out, which may differ from the power asked for.
  user.playerPower = game.GetBestFightersPower(false);
  user.UpdateGameVersion();
  return player;
}
}  // namespace

// Gladiators are named by id, so a defence makes sense only beside the game it was made from.
MultiplayerEventData GrownPlayer::DefenceOf(const GameData& game, const std::string& eventId) {
  MultiplayerEventData defence;
  defence.eventId = eventId;
  for (auto& fighter : game.GetBest3Fighters(false)) defence.fightersConfig.push_back({fighter->id, {}, 0});
  return defence;
}

GrownPlayer GrownPlayer::Make(int cityLevel, uint32_t seed) { return Grow(RivalGrowth::OfCityLevel(cityLevel), seed); }

GrownPlayer GrownPlayer::Make(const PlayerProfile& rival) {
  RivalGrowth growth = RivalGrowth::OfPower(rival.power);
  // As rankings show them. No answer, however damaged, makes a city that would be built for ever.
  const RivalGrowth most = RivalGrowth::OfPower(std::numeric_limits<double>::max());
  // Power alone decides what the server leaves at 0. A level that it sends replaces that one, but
  // no higher than the growth of the greatest power.
  if (rival.cityLevel > 0) growth.CityLevel = std::min<double>(rival.cityLevel, most.CityLevel);
  if (rival.hqLevel > 0) growth.HqLevel = std::min<double>(rival.hqLevel, most.HqLevel);
  GrownPlayer player = Grow(growth, uint32_t(rival.seed));
  UserInfo& user = *player.user;
  // Comes after Grow, which has drawn a name and set fame and division of its own.
  user.userID = user.gameDataUploadId = player.game->uploadId = rival.playerId;
  user.customUsername = rival.name;
  user.country = rival.country;
  user.fame = rival.fame;
  user.division = rival.division;
  player.game->clanName = rival.clanName;
  player.game->bannerBase64 = rival.clanBanner;
  player.game->multiplayerEvents = {std::make_shared<MultiplayerEventData>(DefenceOf(*player.game, "League"))};
  return player;
}
