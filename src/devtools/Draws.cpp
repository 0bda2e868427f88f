// What chance brings, counted over many draws. Nothing of it is given.
#include "devtools/Panel.h"
#include "devtools/ThePlayer.h"
#include "rules/rewards/RandomReward.h"
#include "rules/rewards/RewardSO.h"

namespace {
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
CHEAT("Draw", "LOOT TABLE [TIMES] [LOOT LEVEL]") {
  ThePlayer::Game();
  std::string table = words.Text("table");
  int rolls = words.Number("times", 1, 100'000, 1000);
  int level = words.Number("loot level", 0, 1000, CurrentGame::gameData->GetFightersAverageMetalevel());
  RandomReward reward;
  reward.table = AssetRef<DataAsset>("LootTables/" + table);
  if (!reward.table) throw Cheats::Fault{"there is no table \"" + table + "\""};
  std::map<std::string, Tally> tallies;
  auto before = CurrentGame::gameData->lootItemsHaveBeenChosen;  // tables remember what was drawn
  for (int i = 0; i < rolls; ++i) {
    RandomReward::Drawn drawn = reward.GetReward(level);
    const RewardSO* kind = drawn ? RewardSO::Of(drawn->reward) : nullptr;
    std::string name = kind ? kind->GetLocalizedName() + ", " + EnumName(drawn->reward.rarity) : "Nothing";
    ++tallies[name].draws;
    tallies[name].things += drawn ? drawn->reward.quantity : 0;
  }
  CurrentGame::gameData->lootItemsHaveBeenChosen = before;
  Panel::Open(TalliesPage(table, std::move(tallies), rolls));
}
}  // namespace
