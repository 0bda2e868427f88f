// What chance brings, counted over many draws. Nothing of it is given.
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/rewards/RandomReward.h"
#include "rules/rewards/StatueSO.h"
#include "windows/common/thumbnails/Thumbnail.h"

namespace {
constexpr int ENEMIES = 10;

struct Tally {
  int draws = 0, things = 0;
};

Panel TalliesPage(const std::string& title, std::map<std::string, Tally> tallies, int rolls) {
  std::vector<std::pair<std::string, Tally>> sorted(tallies.begin(), tallies.end());
  std::stable_sort(sorted.begin(), sorted.end(), [](auto& a, auto& b) { return a.second.draws > b.second.draws; });
  return {title, [sorted, rolls] {
            std::vector<Panel::Row> rows;
            for (auto& [name, tally] : sorted)
              rows.push_back({name, [tally = tally, rolls] {
                                return Log::Fill(
                                    "{0} times, {1}%, {2} in all",
                                    {std::to_string(tally.draws), Log::ToText(float(tally.draws * 1000 / rolls) / 10),
                                     std::to_string(tally.things)});
                              }});
            return rows;
          }};
}

// By the name of the table's file: "Draw" "InitialTable/StartTable" 1000 12
CHEAT("Draw", "LOOT TABLE [TIMES] [LOOT LEVEL] [RARITY] [TAG]") {
  ThePlayer::Game();
  std::string table = words.Text("table");
  int rolls = words.Number("times", 1, 100'000, 1000);
  int level = words.Number("loot level", 0, 1000, CurrentGame::gameData->GetFightersAverageMetalevel());
  RandomItemOptions options;
  options.rarity = words.Of("rarity", Rarity::NONE);
  options.itemsTag = words.Text("tag", "");
  RandomReward reward;
  reward.table = AssetRef<DataAsset>("LootTables/" + table);
  if (!reward.table) throw Cheats::Fault{"there is no table \"" + table + "\""};
  std::map<std::string, Tally> tallies;
  auto before = CurrentGame::gameData->lootItemsHaveBeenChosen;  // tables remember what was drawn
  for (int i = 0; i < rolls; ++i) {
    RandomReward::Drawn drawn = reward.GetReward(level, options);
    const RewardSO* kind = drawn ? RewardSO::Of(drawn->reward) : nullptr;
    std::string name = kind ? kind->GetLocalizedName() + ", " + EnumName(drawn->reward.rarity) : "Nothing";
    ++tallies[name].draws;
    tallies[name].things += drawn ? drawn->reward.quantity : 0;
  }
  CurrentGame::gameData->lootItemsHaveBeenChosen = before;
  Panel::Open(TalliesPage(table, std::move(tallies), rolls));
}

// Which of its own entries a table picks, whatever becomes of them: those of skills and levels are no rewards.
CHEAT("Entries", "LOOT TABLE [TIMES] [RARITY] [TAG]") {
  ThePlayer::Game();
  std::string name = words.Text("table");
  int rolls = words.Number("times", 1, 100'000, 1000);
  auto* table = Assets::Load<GenericLootTable>("LootTables/" + name);
  if (!table) throw Cheats::Fault{"\"" + name + "\" has no entries"};
  RandomItemOptions wanted;
  wanted.rarity = words.Of("rarity", Rarity::NONE);
  wanted.itemsTag = words.Text("tag", "");
  std::map<std::string, Tally> tallies;
  auto before = CurrentGame::gameData->lootItemsHaveBeenChosen;
  for (int i = 0; i < rolls; ++i) {
    RandomItemOptions options = wanted;
    const GenericLootInfo* drawn = table->RandomItem(options, -1, nullptr, true);
    Tally& tally = tallies[drawn ? drawn->CountedAs() + ", " + EnumName(drawn->GetRarity()) : "Nothing"];
    ++tally.draws, ++tally.things;
  }
  CurrentGame::gameData->lootItemsHaveBeenChosen = before;
  Panel::Open(TalliesPage(name, std::move(tallies), rolls));
}

PANEL("Loot tables") {
  std::vector<Panel::Row> rows;
  for (const std::string& path : Assets::List("LootTables", "json")) {
    std::string name = path.substr(path.find('/') + 1);
    rows.push_back({name, {}, {{"Draw 1000", [name] { Cheats::Must("Draw", {name}); }}}});
    if (dynamic_cast<GenericLootTable*>(Assets::Load<DataAsset>(path)))
      rows.back().buttons.push_back({"Entries", [name] { Cheats::Must("Entries", {name}); }});
  }
  return rows;
}

PANEL("Statues") {
  std::vector<Panel::Row> rows;
  for (const StatueSO* statue : Assets::LoadAll<StatueSO>("Statues"))
    rows.push_back({statue->name, {}, {{"Open 1000", [statue] { Cheats::Must("Recruits", {statue->name, "1000"}); }}}});
  return rows;
}

// Who comes out of a statue, by class and look.
CHEAT("Recruits", "STATUE [TIMES] [HEADQUARTERS]") {
  std::string name = words.Text("statue");
  int rolls = words.Number("times", 1, 10'000, 200);
  int level = words.Number("headquarters", 1, 99, std::max(1, ThePlayer::Game().GetHqLevel()));
  const auto* statue = Assets::Load<StatueSO>("Statues/" + name);
  if (!statue) throw Cheats::Fault{"there is no statue \"" + name + "\""};
  std::map<std::string, Tally> tallies;
  for (int i = 0; i < rolls; ++i)
    if (auto made = FighterManager::Instance().recruits.GetRandomStatueFighter(*statue, level))
      for (const std::string& what :
           {"Class " + EnumName(made->type), "Look " + made->visualPrefab, EnumName(made->rarity)})
        ++tallies[what].draws, ++tallies[what].things;
  Panel::Open(TalliesPage(name, std::move(tallies), rolls));
}

// Ten enemies as missions make them, from one power up to another.
CHEAT("Enemies", "FROM TO [CLASS]") {
  ThePlayer::Game();
  int from = words.Number("power", 1, 100'000), to = words.Number("power", from, 100'000);
  auto type = words.Of("class", FighterTypes::ALL);
  std::vector<std::shared_ptr<FighterData>> made;
  for (int i = 0; i < ENEMIES; ++i) {
    made.push_back(
        FighterManager::Instance().bots.GenerateAIFighterData(type, 0, {from + (to - from) * i / (ENEMIES - 1)}));
    FighterManager::RefreshPower(*made.back());
  }
  Panel::Open({"Enemies", [made] {
                 std::vector<Panel::Row> rows;
                 for (auto& fighter : made) {
                   std::string about = EnumName(fighter->type) + ", " +
                                       FighterLevels::GetReadableRankAndMetaLevel(fighter->GetMetaLevel(false)) +
                                       ", power " + std::to_string(fighter->power);
                   rows.push_back(
                       {fighter->name,
                        [about] { return about; },
                        {{"Open", [fighter] { Panel::Open(RecordForm::Page(fighter->name, Place::Of(fighter))); }}}});
                   rows.back().picture = [fighter](Thumbnail& place) {
                     FighterThumbnailsDrawerHelper::DrawThumbnail(place, fighter, "Developer");
                   };
                 }
                 return rows;
               }});
}
}  // namespace
