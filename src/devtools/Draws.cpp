// What chance brings, counted over many draws. Nothing of it is given.
#include "devtools/FighterDeveloperWindow.h"
#include "devtools/RecordForm.h"
#include "devtools/Stand.h"
#include "devtools/ThePlayer.h"
#include "engine/anim/animator.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/RandomReward.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/StatueSO.h"
#include "rules/rewards/TintReward.h"
#include "windows/common/thumbnails/Thumbnail.h"

namespace {
// At least 2, because the Enemies command divides by ENEMIES - 1 to spread the powers.
constexpr int ENEMIES = 10;
constexpr const char* RESOURCES_LINE = "----------------------------- Resources quantity-----------------------------";
constexpr const char* TINTS_LINE = "----------------------------- Tints quantity-----------------------------";

// How often each came, in the order of their first time.
struct Tally {
  // Keeps the order in which keys were first counted. Counting by 0 also makes an entry, which is
  // how TestStatues lists groups that never came.
  OrderedMap<std::string, int> times;
  // The divisor of every share, so it must not be 0; the commands take 1 as their least. It is the
  // number of trials, not the sum of the counts, so shares add up to less than 100 when some
  // trials count nothing.
  int rolls = 1;

  void Count(const std::string& what, int by = 1) { times[what] += by; }
  // Both numbers become floats first, since whole numbers would divide to 0: 25 of 1000 rolls come
  // to about 2.5.
  std::string Percentage(int count) const { return Log::ToText(float(count) / float(rolls) * 100); }
  // Both texts become part of the format: the start goes before the name, the percent text between
  // count and share. With "Item: " and 40 of 1000 rolls the line reads "Item: Nothing Times: 40
  // Porcentaje: 4%".
  void Print(const char* start, const char* percent = " Porcentaje: ") const {
    for (auto& [what, count] : times)
      Log::Info(start + what + " Times: {0}" + percent + "{1}%", count, Percentage(count));
  }
  // Adds the rows with the most frequent first, while Print keeps the order of the map. Texts and
  // shares are worked out here and held by the rows themselves, so the tally may be gone when the
  // panel asks for them.
  void AddTo(std::vector<Panel::Row>& rows) const {
    std::vector<std::pair<std::string, int>> sorted(times.begin(), times.end());
    // Stable, so that equal counts stay in the order of their first time.
    std::stable_sort(sorted.begin(), sorted.end(), [](auto& a, auto& b) { return a.second > b.second; });
    for (auto& [what, count] : sorted)
      rows.push_back({.label = what,
                      .value = [text = Log::Fill("Times: {0} Porcentaje: {1}%",
                                                 {std::to_string(count), Percentage(count)})] { return text; },
                      .progress = [share = float(count) / float(rolls)] { return share; }});
  }
};

// For sums of quantities, not for numbers of draws. The log gets the title even when there is
// nothing to list, the panel only when at least one total follows it.
void AddTotals(std::vector<Panel::Row>& rows, const char* title, const OrderedMap<std::string, int>& totals) {
  Log::Info(title);
  if (!totals.empty()) rows.push_back({title});
  for (auto& [what, total] : totals) {
    Log::Info("{0} : {1}", what, total);
    rows.push_back({what, [total = total] { return std::to_string(total); }});
  }
}

std::string NameOf(const RewardSO& kind) {
  // Keeps what follows the last slash. Without a slash rfind gives npos, npos + 1 wraps to 0, and
  // the whole path remains.
  std::string path = kind.GetResourcesPath();
  return path.substr(path.rfind('/') + 1);
}

struct TestLootTable {
  std::string table;
  // Only DoRandom reads rewardMetalevel; the Entries command leaves it at 0.
  int rolls = 1, rewardMetalevel = 0;
  Rarity rarity = Rarity::NONE;
  std::string itemsTag;
  bool tagOnly = false;

  RandomItemOptions Options() const {
    RandomItemOptions options;
    options.rarity = rarity;
    options.itemsTag = itemsTag;
    options.tagOnly = tagOnly;
    return options;
  }
  // Words are taken in the order in which they were typed, so a command must read its times and
  // loot level before it calls this. The last word counts only if it is exactly "only", and it
  // needs a tag before it.
  void ReadOptions(Cheats::Words& words) {
    rarity = words.Of("rarity", Rarity::NONE);
    itemsTag = words.Text("tag", "");
    tagOnly = words.Text("", "") == "only";
  }
  void DoRandom() const;
  void DoGetRandomItemFormTable() const;

  // Tables remember what was drawn: this was only a trial. Answers what it has drawn, by table.
  template <class Deed>
  static auto Forgetting(Deed deed) {
    // A copy of the whole record, both to put back after the deed and to compare with.
    auto before = ThePlayer::Game().lootItemsHaveBeenChosen;
    deed();
    // Puts the old record back into the game and keeps the one that the trial has changed. The
    // copy in "before" stays whole, as the subtraction below needs it.
    auto drawn = std::exchange(ThePlayer::Game().lootItemsHaveBeenChosen, before);
    // Takes away what had been drawn earlier: an item that stood at 3 and now stands at 5 leaves
    // 2. A missing key in "before" reads as 0, and the entry this creates stays in the local copy.
    // Items untouched by the trial remain in the answer with 0.
    for (auto& [table, items] : drawn)
      for (auto& [item, times] : items) times -= before[table][item];
    return drawn;
  }
};

// Rolls the table as a real reward would be rolled and counts each result by name and rarity. The
// tables behind the results are not told by the draw itself; they are read from the difference
// that Forgetting answers.
void TestLootTable::DoRandom() const {
  RandomReward lootTable;
  lootTable.table = AssetRef<DataAsset>("LootTables/" + table);
  if (!lootTable.table) throw Cheats::Fault{"there is no table \"" + table + "\""};
  Tally items{.rolls = rolls}, tables{.rolls = rolls};
  OrderedMap<std::string, int> resources, tints;
  auto drawn = Forgetting([&] {
    for (int i = 0; i < rolls; ++i) {
      RandomReward::Drawn reward = lootTable.GetReward(rewardMetalevel, Options());
      // Null when the roll gave no reward. The casts below then give null too, so such a roll
      // counts as "Nothing" and adds to no total.
      const RewardSO* kind = reward ? RewardSO::Of(reward->reward) : nullptr;
      // The rarity is part of the key, so one reward that came in two rarities makes two entries.
      items.Count(kind ? NameOf(*kind) + EnumName(reward->reward.rarity) : "Nothing");
      // Here quantities are summed: two draws of 50 add 100 to the total, but only 2 to the tally
      // of items.
      if (auto* resource = dynamic_cast<const ResourceReward*>(kind))
        resources[EnumName(resource->resourceType)] += reward->reward.quantity;
      if (dynamic_cast<const TintReward*>(kind)) tints[kind->name] += reward->reward.quantity;
      auto* item = dynamic_cast<const EquipableReward*>(kind);
      // Scrap is listed among the tables under a name of its own, counted straight from the reward
      // and not from the record of drawn items.
      if (item && item->itemPrefab->equipmentInfo.type == EquipableType::SCRAP) tables.Count("Scrap");
    }
  });
  // StartTable is left out of the list, and items with 0 are those that only earlier draws had
  // recorded. One table's items are added together under its name.
  for (auto& [name, picked] : drawn)
    for (auto& [item, times] : picked)
      if (name != "StartTable" && times > 0) tables.Count(name, times);
  items.Print("Item: ");
  tables.Print("******** Table: ");
  std::vector<Panel::Row> rows;
  items.AddTo(rows);
  if (!tables.times.empty()) rows.push_back({"Tables"});
  tables.AddTo(rows);
  AddTotals(rows, RESOURCES_LINE, resources);
  AddTotals(rows, TINTS_LINE, tints);
  // The panel holds a finished copy of the rows, so drawing it again shows the same results and
  // rolls nothing anew.
  Panel::Open({table, [rows] { return rows; }});
}

// Which of its own entries a table picks, whatever becomes of them: those of skills and levels are no rewards.
void TestLootTable::DoGetRandomItemFormTable() const {
  auto* known = Assets::Load<GenericLootTable>("LootTables/" + table);
  if (!known) throw Cheats::Fault{"\"" + table + "\" has no entries"};
  Tally entries{.rolls = rolls};
  Forgetting([&] {
    for (int i = 0; i < rolls; ++i) {
      // Made anew for each roll, so that nothing a draw may change in them reaches the next one.
      RandomItemOptions options = Options();
      // No filter is given here; TestStatues passes its own in the same place.
      const GenericLootInfo* drawn = known->RandomItem(options, -1, nullptr, true);
      entries.Count(drawn ? drawn->CountedAs() + " Rarity: " + EnumName(drawn->GetRarity()) : "Nothing");
    }
  });
  entries.Print("******** Table: ", " %: ");
  std::vector<Panel::Row> rows;
  entries.AddTo(rows);
  Panel::Open({table, [rows] { return rows; }});
}

// By the name of the table's file: "Draw" "InitialTable/StartTable" 1000 12
CHEAT("Draw", "LOOT TABLE [TIMES] [LOOT LEVEL] [RARITY] [TAG] [only]") {
  TestLootTable test{.table = words.Text("table")};
  // Without a number it rolls 1000 times, which is what the "Draw 1000" button relies on, since it
  // passes only the table.
  test.rolls = words.Number("times", 1, 100'000, 1000);
  // Without a loot level the average of the player's own gladiators is taken.
  test.rewardMetalevel = words.Number("loot level", 0, 1000, ThePlayer::Game().GetFightersAverageMetalevel());
  test.ReadOptions(words);
  test.DoRandom();
}
CHEAT("Entries", "LOOT TABLE [TIMES] [RARITY] [TAG] [only]") {
  ThePlayer::Game();
  TestLootTable test{.table = words.Text("table")};
  test.rolls = words.Number("times", 1, 100'000, 1000);
  test.ReadOptions(words);
  test.DoGetRandomItemFormTable();
}

PANEL("Loot tables") {
  std::vector<Panel::Row> rows;
  for (const std::string& path : Assets::List("LootTables", "json")) {
    // Cuts off only the first folder: "LootTables/InitialTable/StartTable" becomes
    // "InitialTable/StartTable". That is the form the commands expect, because they put
    // "LootTables/" in front again.
    std::string name = path.substr(path.find('/') + 1);
    rows.push_back({name, {}, {{"Draw 1000", [name] { Cheats::Must("Draw", {name}); }, "DoRandom"}}});
    // Entries can be drawn only from a GenericLootTable; for another kind the command would end in
    // a Fault, so that row gets no such button.
    if (dynamic_cast<GenericLootTable*>(Assets::Load<DataAsset>(path)))
      rows.back().buttons.push_back(
          {"Entries", [name] { Cheats::Must("Entries", {name}); }, "DoGetRandomItemFormTable"});
  }
  return rows;
}

// Who comes out of a statue, by class and look.
struct OpenStatueTester {
  // Only borrowed: the tester is used up within the command, and the panel it opens copies the
  // name and the rows.
  const StatueSO& statue;
  int hqLevel = 99, rolls = 1000;

  void TestStatuesOpen() const {
    Tally types{.rolls = rolls}, visuals{.rolls = rolls}, rarities{.rolls = rolls};
    // A roll that makes nobody is skipped but still belongs to the rolls, so the shares of a tally
    // may stay below 100 in sum.
    for (int i = 0; i < rolls; ++i)
      if (auto made = FighterManager::Instance().recruits.GetRandomStatueFighter(statue, hqLevel)) {
        types.Count(EnumName(made->type));
        visuals.Count(made->visualPrefab);
        // All three tallies end up in one list, where the prefix tells a rarity from a class or a
        // look.
        rarities.Count("Rarity " + EnumName(made->rarity));
      }
    for (auto& [type, quantity] : types.times) Log::Info("Fighter Type: {0} Quantity: {1}", type, quantity);
    for (auto& [visual, quantity] : visuals.times) Log::Info("Fighter Visual: {0} Quantity: {1}", visual, quantity);
    std::vector<Panel::Row> rows;
    for (const Tally* tally : {&types, &visuals, &rarities}) tally->AddTo(rows);
    Panel::Open({statue.name, [rows] { return rows; }});
  }
};

CHEAT("Recruits", "STATUE [TIMES] [HEADQUARTERS]") {
  ThePlayer::Game();
  std::string name = words.Text("statue");
  // The order of these two matters, since each takes the next word: first the times, then the
  // headquarters.
  int rolls = words.Number("times", 1, 10'000, 1000), level = words.Number("headquarters", 1, 99, 99);
  const auto* statue = Assets::Load<StatueSO>("Statues/" + name);
  if (!statue) throw Cheats::Fault{"there is no statue \"" + name + "\""};
  OpenStatueTester{*statue, level, rolls}.TestStatuesOpen();
}

// Which group of looks the class table gives at a headquarters.
struct TestStatues {
  static constexpr const char* FIGHTER_TYPES_TABLE_PATH = "LootTables/InitialTable/FighterClassTable";
  int testHqLevel = 1, numberOfIterations = 1000;

  void RunTest() const {
    // The names of these enum values must equal the IDs of the table's entries, because both the
    // filter and the count compare them as text. An entry with another ID may be drawn but shows
    // up in no row.
    static const std::pair<UnlockGroup, const char*> GROUPS[] = {{UnlockGroup::SS_MALE, "Sword and Shield Male"},
                                                                 {UnlockGroup::SS_FEMALE, "Sword and Shield Female"},
                                                                 {UnlockGroup::DW_FEMALE, "Dual Female"},
                                                                 {UnlockGroup::SP_MALE, "Spear Male"},
                                                                 {UnlockGroup::TH_DUMB, "Dumb Male"},
                                                                 {UnlockGroup::TH_MALE, "Two Hands Male"},
                                                                 {UnlockGroup::TH_FEMALE, "Two Hands Female"}};
    auto* table = Assets::Load<GenericLootTable>(FIGHTER_TYPES_TABLE_PATH);
    auto reached = FighterTypeUnlockSO::Get().GetUnlocksGroups(testHqLevel);
    // Lets through only entries whose group is unlocked at the tested headquarters, so the shares
    // are those a player of that level would meet.
    auto isReached = [&](const GenericLootInfo& info) {
      return std::any_of(reached.begin(), reached.end(),
                         [&](auto* group) { return EnumName(group->unlockGroup) == info.ID; });
    };
    std::map<std::string, int> drawn;
    TestLootTable::Forgetting([&] {
      for (int i = 0; i < numberOfIterations; ++i) {
        RandomItemOptions options;
        if (auto* info = table->RandomItem(options, -1, isReached, true)) ++drawn[info->ID];
      }
    });
    Tally groups{.rolls = numberOfIterations};
    // A group that was never drawn answers 0, as the map creates the missing entry.
    auto of = [&](UnlockGroup group) { return drawn[EnumName(group)]; };
    // Every group is counted, even with 0, so the panel also shows which ones cannot come yet or
    // had no luck. 150 of 1000 draws make 15%.
    for (auto [group, name] : GROUPS) groups.Count(name, of(group));
    using enum UnlockGroup;
    Log::Info(
        "El numero de ss_male:{0} ss_female :{1} dual_female:{2} spear_male:{3} th_dumb:{4} th_male:{5} "
        "th_female:{6}",
        of(SS_MALE), of(SS_FEMALE), of(DW_FEMALE), of(SP_MALE), of(TH_DUMB), of(TH_MALE), of(TH_FEMALE));
    for (auto& [name, count] : groups.times) Log::Info("El porcentaje de {0} es {1}", name, groups.Percentage(count));
    std::vector<Panel::Row> rows;
    groups.AddTo(rows);
    Panel::Open({"Headquarters " + std::to_string(testHqLevel), [rows] { return rows; }});
  }
};

CHEAT("Classes", "[HEADQUARTERS] [TIMES]") {
  // The default is raised to 1, the least that the command accepts, for a game whose headquarters
  // is still at 0.
  int level = words.Number("headquarters", 1, 99, std::max(1, ThePlayer::Game().GetHqLevel()));
  TestStatues{level, words.Number("times", 1, 100'000, 1000)}.RunTest();
}

PANEL("Statues") {
  std::vector<Panel::Row> rows{
      {"Classes of new gladiators", {}, {{"Draw 1000", [] { Cheats::Must("Classes"); }, "RunTest"}}}};
  // The button remembers the statue by pointer and asks for its name only when pressed.
  for (const StatueSO* statue : Assets::LoadAll<StatueSO>("Statues"))
    rows.push_back({statue->name, {}, {{"Test Statues Open", [statue] { Cheats::Must("Recruits", {statue->name}); }}}});
  return rows;
}

// A gladiator in one line.
struct FighterSelectorTest {
  std::string fighterName, rank, lvl;
  void Initialize(const FighterData& fighter) {
    fighterName = FighterDeveloperWindow::NameOf(fighter);
    rank = "Rk: " + std::to_string(fighter.GetCurrentRank(true));
    lvl = "Lvl: " + std::to_string(fighter.GetRelativeLevel(true));
  }
};

// Ten enemies as missions make them, from one power up to another.
struct FightersGeneratorTester {
  struct FighterGenerationInput {
    FighterTypes type = FighterTypes::ALL;
    int power = 0;
  };
  std::vector<FighterGenerationInput> fighterGenerationInput;
  std::string posePurchase = "Celebrate";

  // Everybody in the scene strikes it.
  void SetMenuPose() const {
    // The search covers the whole world, so animators without this state are passed over.
    for (auto* animator : World::Get().FindAll<Animator>())
      if (animator->HasState(posePurchase)) animator->Play(posePurchase);
  }
  // Makes the gladiators once, then opens a panel whose rows and models share them. Drawing the
  // panel again therefore shows the same ten and not new ones.
  void Generate() const {
    std::vector<std::shared_ptr<FighterData>> made;
    for (auto& [type, power] : fighterGenerationInput) {
      made.push_back(FighterManager::Instance().bots.GenerateAIFighterData(type, 0, {power}));
      // Row shows the power, so it is brought up to date before any row is made.
      FighterManager::RefreshPower(*made.back());
      Log::Info("Generated Fighter: {0} {1} MtLvl: {2}", made.back()->name,
                FighterLevels::GetReadableRankAndMetaLevel(made.back()->GetMetaLevel(false)),
                made.back()->GetMetaLevel(false));
    }
    // Shared by the button, which sets it, and by the drawing of the picture, which reads it. The
    // button cannot pose the models itself, as they are made only when the picture is drawn.
    auto poses = std::make_shared<bool>(false);  // as soon as they are seen
    auto rows = [made, poses] {
      std::vector<Panel::Row> all{{"All of them", {}, {{"Pose", [poses] { *poses = true; }, "SetMenuPose"}}}};
      for (auto& fighter : made) all.push_back(Row(fighter));
      return all;
    };
    // The tester is copied into the drawing function, because the command's own one is gone by the
    // time the panel draws.
    Panel::Open({"Generated fighters", rows, [made, poses, tester = *this](Image& in) {
                   std::vector<Object*> models;
                   for (auto& fighter : made)
                     models.push_back(&FighterModels::InstantiateFighter(
                         fighter, true, nullptr, {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY}));
                   Stand::Show(in, models);
                   // Comes after the models are made, or the search for animators would miss them.
                   // Reading the flag also clears it, so one press gives one pose.
                   if (std::exchange(*poses, false)) tester.SetMenuPose();
                 }});
  }
  static Panel::Row Row(const std::shared_ptr<FighterData>& fighter) {
    FighterSelectorTest line;
    line.Initialize(*fighter);
    std::string about =
        EnumName(fighter->type) + "  " + line.rank + "  " + line.lvl + "  power " + std::to_string(fighter->power);
    return {.label = line.fighterName,
            .value = [about] { return about; },
            .buttons = {{"Open", [fighter] { Panel::Open(RecordForm::Page(fighter->name, Place::Of(fighter))); }}},
            .picture = FighterDeveloperWindow::PictureOf(fighter)};
  }
};

CHEAT("Enemies", "FROM TO [CLASS]") {
  ThePlayer::Game();
  // The second number may not be below the first, so the powers never fall from one enemy to the
  // next.
  int from = words.Number("power", 1, 100'000), to = words.Number("power", from, 100'000);
  auto type = words.Of("class", FighterTypes::ALL);
  FightersGeneratorTester tester;
  // Whole steps from the first power to exactly the last: 100 and 1000 give 100, 200 and so on up
  // to 1000. Other ranges round down, and a narrow one repeats powers: 1 to 5 starts with 1, 1, 1,
  // 2. The product stays below a million, far within an int.
  for (int i = 0; i < ENEMIES; ++i)
    tester.fighterGenerationInput.push_back({type, from + (to - from) * i / (ENEMIES - 1)});
  tester.Generate();
}

PANEL("Generated fighters") {
  // Static, so the typed powers are still there when the panel is opened again.
  static std::string powers = "100 1000";
  return {{.label = "Ten enemies of these powers",
           .value = [] { return powers; },
           .buttons = {{"Generate",
                        [] {
                          // The words go to the command as they were typed, so a third one is
                          // taken as the class, and the command does the checking.
                          auto parts = SplitWords(powers);
                          Cheats::Must("Enemies", {parts.begin(), parts.end()});
                        }}},
           .write = [](const std::string& text) { powers = text; },
           .hint = "from to [class]",
           .name = "power"}};
}
}  // namespace
