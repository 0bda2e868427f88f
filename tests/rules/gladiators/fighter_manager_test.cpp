/*
 * Exercises how gladiators are made and changed: recruits from statues, generated enemies, heroes,
 * and fighters from old saves. A typical test takes a FighterData from the recruits or bots part
 * of the one FighterManager, changes a field, and asks another part, such as skills, stats or
 * models, what follows from it. Stats are not kept in step with the fighter by themselves; they
 * are filled from him by InitializeFighterStats. Several tests end by counting logged errors, so a
 * problem that was only logged fails them too.
 */
#include <gtest/gtest.h>

#include "data/migrations/GladiatorRepairs.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/render/figure_view.h"
#include "engine/world/world.h"
#include "flow/GameMigrationRules.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/rewards/StatueSO.h"

namespace {
class FighterManagerTest : public testing::Test {
 protected:
  FighterManagerTest() {
    CurrentGame::gameData = std::make_shared<GameData>();
    CurrentGame::gameData->AddBuilding("1", std::make_shared<BuildingData>(0, 0, 0, 15, GameData::HEADQUARTER_NAME));
    Random::General().Seed(11);
    statue.minRarity = Rarity::R1;
    statue.maxRarity = Rarity::R5;
  }
  // These three are static, so whatever a test puts there would still hold in the next one, where
  // a tutorial stage or a full city changes what recruits are like.
  ~FighterManagerTest() override {
    CurrentGame::gameData = nullptr;
    FighterSurroundings::activeTutorialStage = nullptr;
    FighterSurroundings::gladiatorsInCity = nullptr;
  }
  void PutInCity(std::initializer_list<int> levels) {
    std::vector<std::shared_ptr<FighterData>> all;
    for (int level : levels)
      all.push_back(std::make_shared<FighterData>(FighterLevels::GetLevelDataFromMetaLevel(level)));
    // The list is captured by value because the function is called after the local vector is gone.
    FighterSurroundings::gladiatorsInCity = [all] { return all; };
  }
  int PowerOf(const FighterData& fighter) {
    // InitializeFighterStats writes into the object it is given, so a clone takes the numbers and
    // the stats of the type stay as they were.
    auto stats = FighterClasses::GetFighterStats(fighter.type)->Clone();
    FighterStatsSetUp::InitializeFighterStats(*stats, fighter, nullptr);
    return stats->GetPower(false);
  }

  World world;
  FighterManager& manager = FighterManager::Instance();
  StatueSO statue;
  Log::Capture log;
};

TEST_F(FighterManagerTest, StatuesGiveWholeGladiators) {
  // The levels average 15, halfway between rank 1 at level 10 and rank 2 at level 20. Over the
  // draws bare statues therefore have to show both ranks, while equipped ones give rank 2 each
  // time.
  PutInCity({10, 15, 20});
  std::set<FighterTypes> types;
  std::set<int> ranks;
  for (int i = 0; i < 200; ++i) {
    statue.equipedStatue = i % 2;
    auto recruit = manager.recruits.GetRandomStatueFighter(statue, 15);
    ASSERT_TRUE(recruit);
    types.insert(recruit->type);
    EXPECT_NE(recruit->type, FighterTypes::HERO);
    EXPECT_TRUE(FighterClasses::GetFighterInfo(*recruit)->GetConfigForRarity(recruit->rarity, false));
    EXPECT_EQ(recruit->fixedActiveSkills.size(), 4u);
    EXPECT_EQ(recruit->fixedPassiveSkills.size(), 6u);
    std::set<std::string> skills(recruit->fixedActiveSkills.begin(), recruit->fixedActiveSkills.end());
    EXPECT_EQ(skills.size(), 4u) << "four different ones to choose from";
    EXPECT_FALSE(recruit->name.empty());
    EXPECT_EQ(FighterLevels::GetExpProgress(*recruit), 0);
    EXPECT_EQ(recruit->GetItem(SlotType::RightWeapon) != nullptr, statue.equipedStatue);
    // Only SWORD_SHIELD has something in the left slot; DUAL_WEAPON leaves it empty even when the
    // statue is equipped.
    EXPECT_EQ(recruit->GetItem(SlotType::LeftWeapon) != nullptr,
              statue.equipedStatue && recruit->type == FighterTypes::SWORD_SHIELD);
    for (auto& item : recruit->GetAllItems())
      EXPECT_EQ(QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath)->equipmentInfo.canBeUsedBy,
                recruit->type);
    if (statue.equipedStatue)
      EXPECT_EQ(recruit->lvlData.rank, 2);
    else
      ranks.insert(recruit->lvlData.rank);
  }
  EXPECT_EQ(types.size(), 4u);
  EXPECT_EQ(ranks, (std::set{1, 2}));
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

// Also at the level that first unlocks a place for it.
TEST_F(FighterManagerTest, EverythingThatIsWornIsMadeInEveryRarity) {
  for (FighterTypes type :
       {FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR, FighterTypes::TWO_HANDED})
    for (int level = 0; level < FighterLevels::GetMaxMetalevel(false); ++level)
      for (Rarity rarity : {Rarity::R1, Rarity::R2, Rarity::R3, Rarity::R4, Rarity::R5}) {
        FighterStatueEquipmentOptions worn;
        worn.rightItemRarity = worn.leftItemRarity = worn.util1Rarity = worn.util2Rarity = worn.helmetRarity = rarity;
        // A new fighter for each combination keeps the items of one round out of the next. His
        // inventory is set up before the customization that puts items into it.
        FighterData fighter(FighterLevels::GetLevelDataFromMetaLevel(level));
        fighter.InitializeInventory();
        fighter.type = type;
        manager.customization.RandomCustomizationForFighterData(fighter, {.options = worn});
        for (auto& item : fighter.GetAllItems())
          EXPECT_EQ(QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath)->equipmentInfo.rarity,
                    rarity);
      }
  // The loop sees only items that were made, so an empty place would pass it unnoticed; the count
  // of warnings is the second half of the check.
  EXPECT_EQ(log.Count(LogLevel::Warning), 0);
}

TEST_F(FighterManagerTest, ABoughtGroupWaitsUntilItsGladiatorIsThere) {
  GameData& game = *CurrentGame::gameData;
  game.buildings.begin()->second->level = 1;
  game.RegisterNewFighterUnlocked(int(UnlockGroup::SS_MALE));
  // SS_MALE has been registered as unlocked as well, yet the group that was bought has to decide
  // the type of the next recruit.
  FighterTypeUnlockSO::Get().UnlockByInApp(UnlockGroup::SP_MALE);
  auto recruit = manager.recruits.GetRandomStatueFighter(statue, 1);
  ASSERT_TRUE(recruit);
  EXPECT_EQ(recruit->type, FighterTypes::SPEAR);
  EXPECT_FALSE(game.ThereIsNewFighterTypeUnlockByInApp());
}

TEST_F(FighterManagerTest, AGladiatorIsOfferedTheSameSkillsAgain) {
  auto recruit = manager.recruits.GetRandomStatueFighter(statue, 15);
  CurrentGame::gameData->AddFighter(recruit);
  EXPECT_FALSE(manager.skills.GenerateRandomSetOfSkillsToSelect(*recruit, false))
      << "the first slot opens at the next level";
  // With no slot open the call above returned nothing. One level more opens the first active slot,
  // and its choice starts with fixedActiveSkills[0].
  manager.levels.ForceLevelUp(*recruit);
  auto choice = manager.skills.GenerateRandomSetOfSkillsToSelect(*recruit, false);
  ASSERT_TRUE(choice);
  EXPECT_TRUE(choice->active);
  ASSERT_EQ(choice->skills.size(), 2u);
  EXPECT_EQ(choice->skills[0]->ID(), recruit->fixedActiveSkills[0]);
  EXPECT_TRUE(CurrentGame::gameData->FighterHasPendingSkills(recruit->id));

  // Another gladiator's later choice does not change the level of this one's.
  CurrentGame::gameData->pendingSkillsLevel = 3;
  auto again = manager.skills.GenerateRandomSetOfSkillsToSelect(*recruit, true);
  // The choice is stored for the gladiator, so asking again brings back the same skills instead of
  // new ones.
  EXPECT_EQ(again->skills, choice->skills);
  EXPECT_EQ(again->level, 0);

  FighterUnlockTables::UnlockEntry later{UnlockTypes::PassiveSkill2, 1};
  auto preview = manager.skills.GenerateRandomSetOfSkillsToSelect(*recruit, false, &later);
  ASSERT_TRUE(preview);
  // Each slot offers two neighbours from the fixed list. PassiveSkill2 is the second passive slot,
  // so its pair sits at indexes 2 and 3, and skills[1] is the one at 3.
  EXPECT_EQ(preview->skills[1]->ID(), recruit->fixedPassiveSkills[3]);
  // Asking with an entry of one's own is only a preview: it adds nothing to the pending choices.
  EXPECT_EQ(CurrentGame::gameData->pendingSkillsToSelect.size(), 1u);
}

TEST_F(FighterManagerTest, SkillDrawsLeaveOtherChanceAlone) {
  auto recruit = manager.recruits.GetRandomStatueFighter(statue, 15);
  recruit->fixedActiveSkills.clear();
  Random::General().Seed(3);
  // Notes the first number that follows seed 3. If either skill draw below took a number from the
  // general stream, the last Range would already be further along and return another one.
  int expected = Random::General().Range(0, 1000);
  Random::General().Seed(3);
  auto first = manager.skills.GetRandomSkills(false, *recruit, 2, false);
  EXPECT_EQ(manager.skills.GetRandomSkills(false, *recruit, 2, false), first);
  EXPECT_EQ(Random::General().Range(0, 1000), expected);
  recruit->visualPrefab = recruit->cityPrefab = "nobody";
  // With prefabs that belong to no known body there is nothing to draw from, and the answer is an
  // empty list.
  EXPECT_TRUE(manager.skills.GetRandomSkills(false, *recruit, 2, false).empty());
}

TEST_F(FighterManagerTest, TheFirstLessonsOfferTheirOwnSkillsOnce) {
  FighterSurroundings::activeTutorialStage = [] { return "StatueTutorial"; };
  // The order matters: if an enemy could use up the skills of the lesson, the recruit made after
  // him would go without them.
  manager.bots.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = 300});  // enemies learn elsewhere
  auto recruit = manager.recruits.GetRandomStatueFighter(statue, 15);
  EXPECT_EQ(recruit->rarity, Rarity::R2);
  EXPECT_EQ(recruit->fixedActiveSkills[0], "ChargeSkill");
  EXPECT_EQ(recruit->fixedActiveSkills[1], "BlockNextAttackSkill");
}

TEST_F(FighterManagerTest, EnemiesHaveThePowerThatTheMatchAsksFor) {
  for (FighterTypes type :
       {FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR, FighterTypes::TWO_HANDED})
    for (int power : {100, 250, 620, 1200}) {
      auto enemy = manager.bots.GenerateAIFighterData(type, 0, {.value = power});
      EXPECT_TRUE(enemy->isAI);
      // The tolerance grows with the power in whole numbers: 100 allows 6 + 2 = 8, 620 allows 6 +
      // 12 = 18 and 1200 allows 6 + 24 = 30.
      EXPECT_NEAR(PowerOf(*enemy), power, 6 + power / 50) << EnumName(type);
    }
  // A power too small to be met ends at the lowest level instead of failing.
  EXPECT_EQ(manager.bots.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = 1})->GetMetaLevel(false), 0);
  // A bunch cannot be made of ALL and comes back empty, whereas a single enemy can be asked for
  // with ALL if a preset goes with it.
  EXPECT_TRUE(manager.bots.GenerateBunchOfAIFighterData(FighterTypes::ALL, 100, 0, 1).empty());
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(FighterManagerTest, PresetsAndPlacesSettleWhatTheyName) {
  FighterPresetSO preset;
  preset.rank = 2;
  preset.level = 3;
  preset.unlocks[UnlockTypes::ActiveSkill1] = 2;
  preset.unlocks[UnlockTypes::ActiveSkill2] = 1;
  // A level of -1 leaves it to the slot's entry in unlocks. The 5 asks for a level outright and is
  // cut to 3, the highest there is.
  preset.activeSkills = {{std::string("Skills/Active/ChargeSkill"), -1}, {std::string("Skills/Active/TauntSkill"), 5}};
  FighterGenerationOverrideFields place;
  place.fighterName = "Gate Keeper";
  // Replaces the first skill only: ShockwaveSkill takes the place of ChargeSkill and gets level 2
  // from ActiveSkill1, while TauntSkill stays second.
  place.activeSkills = {{std::string("Skills/Active/ShockwaveSkill"), -1}};
  place.skinConfigColorOverride.emplace().colorMask1 = vec4(1);
  auto enemy = manager.bots.GenerateAIFighterData(FighterTypes::ALL, 0, {.value = 5000}, &preset, true, 0, &place);
  // Rank 2 and level 3 make 2 * 10 + 3 = 23; the preset overrules the power of 5000 that was asked
  // for.
  EXPECT_EQ(enemy->GetMetaLevel(false), 23);
  EXPECT_EQ(enemy->name, "Gate Keeper");
  EXPECT_NE(enemy->type, FighterTypes::HERO);
  ASSERT_EQ(enemy->activeSkills.size(), 2u);
  EXPECT_EQ(enemy->GetSkillAtIndex(0, false), "ShockwaveSkill");
  EXPECT_EQ(enemy->GetSkillLevel("ShockwaveSkill", false, false), 2) << "the slot's level";
  EXPECT_EQ(enemy->GetSkillLevel("TauntSkill", false, false), 3) << "there are no higher levels";
  EXPECT_TRUE(enemy->savableSkinConfig->endConfigurationNeeded);
  EXPECT_EQ(enemy->savableSkinConfig->colorMask1, vec4(1));
}

TEST_F(FighterManagerTest, EveryPresetMakesAGladiatorThatCanFight) {
  for (auto* preset : Assets::LoadAll<FighterPresetSO>("Fighter Presets")) {
    auto fighter = manager.bots.GenerateAIFighterData(FighterTypes::ALL, 12, {.value = 300}, preset);
    Object& made = manager.models.InstantiateFighter(
        fighter, true, nullptr, {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::STATS, FIGHTER_PREFABS::COMBAT});
    auto* inCombat = made.Get<AbstractFighter>();
    ASSERT_TRUE(inCombat) << preset->name;
    if (auto* pack = preset->premiumSkinConfigsPack.Get()) {
      // A skin is recognised by colorMask1 alone. It may come from the first or the last group of
      // the pack, which are the same if there is only one.
      auto isWorn = [&](auto& skin) { return skin->skinConfig.colorMask1 == fighter->savableSkinConfig->colorMask1; };
      EXPECT_TRUE(std::ranges::any_of(pack->skinsForVisualFighters.front().availableSkins, isWorn) ||
                  std::ranges::any_of(pack->skinsForVisualFighters.back().availableSkins, isWorn))
          << preset->name;
    }
    EXPECT_EQ(inCombat->type, fighter->type) << preset->name;
    EXPECT_EQ(inCombat->Data, fighter);
    EXPECT_TRUE(made.Get<Animator>()->HasState("Movement")) << preset->name;
    auto* figure = made.GetInChildren<FigureView>();
    ASSERT_TRUE(figure) << preset->name;
    EXPECT_FALSE(figure->GetBounds().IsEmpty()) << preset->name;
    // The model's name ends at the first blank. Without a blank, find returns npos and substr
    // takes the whole string.
    EXPECT_TRUE(Assets::Exists("models/" + figure->right.substr(0, figure->right.find(' ')))) << figure->right;
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

// A rarer weapon of another kind is worth less to whoever has learnt to use his own.
TEST_F(FighterManagerTest, WeaponsAreComparedWithTheSkillForTheirKind) {
  auto fighter = manager.bots.GenerateAIFighterData(FighterTypes::TWO_HANDED, 0, {.value = 46, .isMetaLevel = true},
                                                    nullptr, false);
  // Takes away what the bot was given, so that only the hammer and the skills added below decide
  // the comparison.
  fighter->inventory = {};
  fighter->InitializeInventory();
  fighter->passiveSkills.clear();
  fighter->AddItem(std::make_shared<EquipableItemData>("EquipableItems/TWOHANDS/TwoHandedHammer Wood RK5"));
  std::string axe = "EquipableItems/TWOHANDS/TwoHandedAxe Normal RK5";
  // Takes the fighter's stats anew on each call, so a skill learnt or cleared in between is
  // counted.
  auto gainByAxe = [&] {
    auto& info = QevEquipableItemManager::Instance().GetItemPrefabObjectData(axe)->equipmentInfo;
    return FighterStatsSetUp::IsFighterBetterEquipped(*fighter, *GladiatorStats::Of(*fighter), info,
                                                      std::make_shared<EquipableItemData>(axe));
  };
  EXPECT_GT(gainByAxe(), 0);
  fighter->AddNewSkill("WeaponSpecializationHammersPassiveSkill", true, 3);
  EXPECT_LT(gainByAxe(), 0);
  // Without this the hammer skill would still weigh against the axe in the last comparison.
  fighter->passiveSkills.clear();
  fighter->AddNewSkill("WeaponSpecializationAxesPassiveSkill", true, 3);
  EXPECT_GT(gainByAxe(), 40);
}

TEST_F(FighterManagerTest, StatsComeFromAllThatAGladiatorIsAndHas) {
  auto fighter =
      manager.bots.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = 20, .isMetaLevel = true}, nullptr, false);
  fighter->inventory = {};
  fighter->InitializeInventory();
  auto stats = FighterClasses::GetFighterStats(fighter->type)->Clone();
  // Each call refills the one stats object from the fighter as he is now. After a change to the
  // fighter, stats holds old numbers until this runs again.
  auto attack = [&](const FighterStatsSetUp::StatBonus* bonus = nullptr) {
    FighterStatsSetUp::InitializeFighterStats(*stats, *fighter, bonus);
    return stats->GetStat(StatType::ATTACK)->GetTotalValue();
  };
  float plain = attack();
  fighter->training = 10;
  EXPECT_NEAR(attack() / plain, 1.06f, 0.005f);
  fighter->training = 0;
  OrderedMap<StatType, float> bonus = {{StatType::ATTACK, 0.25f}, {StatType::DEFENSE, 0}};
  EXPECT_FLOAT_EQ(attack(&bonus), plain * 1.25f);
  fighter->rarity = Rarity::R5;
  EXPECT_GT(attack(), plain * 1.1f);
  fighter->rarity = Rarity::R1;

  std::string spear = "EquipableItems/SPEAR/Spear Wood RK1";
  auto& info = QevEquipableItemManager::Instance().GetItemPrefabObjectData(spear)->equipmentInfo;
  // Called only for its effect: stats still holds the numbers of R5, and the comparison below
  // reads them.
  attack();
  auto item = std::make_shared<EquipableItemData>(spear);
  EXPECT_GT(FighterStatsSetUp::IsFighterBetterEquipped(*fighter, *stats, info, item), 0);
  // Comparing must not leave the item on the fighter.
  EXPECT_FALSE(fighter->GetItem(SlotType::RightWeapon));
  fighter->AddItem(item);
  // At R1 and without training, the weapon adds its base value unscaled.
  EXPECT_FLOAT_EQ(attack(), plain + info.GetStat(StatType::ATTACK)->baseValue);
  EXPECT_EQ(FighterStatsSetUp::IsFighterBetterEquipped(*fighter, *stats, info, item), 0);

  fighter->m_eloModifier = 1.2f;
  // The comma operator runs attack first, which refills stats with the new factor, and then reads
  // the power from them.
  int power = (attack(), stats->GetPower(false));
  fighter->m_eloModifier = 1;
  EXPECT_NEAR((attack(), stats->GetPower(false)), power, 4) << "the shown power leaves the match's factor out";
}

TEST_F(FighterManagerTest, HeroesAreOwnedOnceAndAscend) {
  auto& heroes = HeroFightersUnlocks::Get();
  auto* hero = heroes.GetHeroByName("VIZUDAZOD_NAME");
  ASSERT_TRUE(hero);
  EXPECT_TRUE(heroes.CanReceiveMoreTokensOfType(HeroTokenType::MINOTAUR_TOKEN));
  PutInCity({30});
  hero->Unlock();
  ASSERT_TRUE(hero->isUnlocked());
  FighterData& owned = *CurrentGame::gameData->fighters.back();
  // The hero arrives at the level of the only gladiator in the city.
  EXPECT_EQ(owned.GetMetaLevel(false), 30);
  EXPECT_EQ(owned.activeSkills.size(), 2u);
  EXPECT_TRUE(owned.GetAllItems().empty());

  auto stats = FighterManager::GetHeroStats(owned.name)->Clone();
  FighterStatsSetUp::InitializeFighterStats(*stats, owned, nullptr);
  int before = stats->GetPower(false);
  EXPECT_EQ(heroes.GetAscensionCost(owned)->type, ResourceTypes::VIZUDAZOD_HERO_TOKEN);
  // Changes both the hero and the stats passed in. Stats filled afresh from the hero must then
  // give the same power, or the number shown would change at the next look.
  FighterManager::HeroAscensionLevelUp(owned, *stats);
  int after = stats->GetPower(false);
  EXPECT_GT(after, before);
  FighterStatsSetUp::InitializeFighterStats(*stats, owned, nullptr);
  EXPECT_EQ(stats->GetPower(false), after) << "the next look shows the same";
  // Tokens are refused already at one level below the constant.
  owned.heroAscensionLevel = FighterData::MAX_HERO_ASCENSION_LEVEL - 1;
  EXPECT_FALSE(heroes.CanReceiveMoreTokensOfType(HeroTokenType::MINOTAUR_TOKEN));

  auto tokens = heroes.GetAllHerosResources();
  EXPECT_EQ(std::count(tokens.begin(), tokens.end(), ResourceTypes::CORVESSA_TOKEN), 0);
  CurrentGame::gameData->isCorvessaAvailable = true;
  tokens = heroes.GetAllHerosResources();
  // Counting instead of searching also catches a token that is listed twice.
  EXPECT_EQ(std::count(tokens.begin(), tokens.end(), ResourceTypes::CORVESSA_TOKEN), 1);
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(FighterManagerTest, AHeroComesAsStrongAsHeWasShown) {
  auto* hero = HeroFightersUnlocks::Get().GetHeroByName("VIZUDAZOD_NAME");
  std::set<int> ranks;
  // Every pair averages 15, as near to rank 1 as to rank 2. Chance may pick either, but the pick
  // must hold for the same city: eight more calls have to repeat it, while the six cities together
  // have to show both ranks.
  for (auto& school : {std::pair(10, 20), {11, 19}, {12, 18}, {13, 17}, {14, 16}, {15, 15}}) {
    PutInCity({school.first, school.second});
    int shown = hero->GetFighterData()->initialRank;
    ranks.insert(shown);
    for (int i = 0; i < 8; ++i) EXPECT_EQ(hero->GetFighterData()->initialRank, shown) << school.first;
  }
  EXPECT_EQ(ranks, (std::set{1, 2})) << "halfway between two ranks chance has its say";
}

TEST_F(FighterManagerTest, GladiatorsOfOldSavesKeepTheirTauntAndTheirBody) {
  GameMigrationRules rules;
  for (auto [type, visual, combat] : {std::tuple{FighterTypes::TWO_HANDED, "Dumb_Visual_1", "Dumb_0_TH_Combat"},
                                      {FighterTypes::SWORD_SHIELD, "Normal_Visual_1", "Normal_0_SS_Combat"}}) {
    auto old = std::make_shared<FighterData>();
    old->type = type;
    // The city prefab is not set here, although a CITY body is asked for at the end, so the
    // repairs have to provide for it.
    old->visualPrefab = visual, old->combatPrefab = combat;
    old->activeSkills = {{"TauntSkill", 2}, {"RestSkill", 1}};
    CurrentGame::gameData->SetFighters({old});
    GladiatorRepairs repairs(*CurrentGame::gameData, rules);
    repairs.NameCityTemplates();
    repairs.ReplaceTaunt();
    // The first entry is where TauntSkill stood. Its replacement must be found there, before
    // RestSkill, and not be appended at the end.
    auto& [taunt, level] = *old->activeSkills.begin();
    EXPECT_TRUE(FighterSkills::LoadSkill(taunt, false)) << taunt;
    EXPECT_EQ(level, 2) << "in the place that it had";
    EXPECT_TRUE(FighterClasses::GetFighterInfo(*old)) << "he learns what suits him";
    Object& body =
        FighterModels::InstantiateFighter(old, true, nullptr, {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY});
    EXPECT_TRUE(body.GetInChildren<FigureView>()) << visual;
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(FighterManagerTest, ModelsCanBeAskedForAndCalledOff) {
  auto fighter = manager.recruits.GetRandomStatueFighter(statue, 15);
  FighterModels::Kinds kinds = {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY};
  std::string made;
  auto ask = [&](const std::string& id, const char* mark, std::function<bool()> isWanted = nullptr) {
    // The callback runs in a later frame, after ask has returned, so mark is captured by value;
    // made is captured by reference and has to outlive the requests.
    manager.models.InstantiateAsyncFighter(
        id, fighter, true, [&made, mark](Object& object, const auto&) { made += object.IsActive() ? mark : "?"; }, {},
        kinds, isWanted);
  };
  ask("a", "1");
  for (const char* hidden : {"d", "e", "f"}) ask(hidden, "-", [] { return false; });
  ask("b", "2");
  // A second request under the same id replaces the first and goes to the back of the queue, so
  // "1" never appears and "3" comes after the "2" of b.
  ask("a", "3");
  ask("c", "4");
  EXPECT_TRUE(manager.models.IsRequesting("a"));
  EXPECT_EQ(made, "");
  manager.models.RemoveAsyncRequest("c");
  // Two frames are enough for b and a. The three hidden requests stand before them and would use
  // up both frames if an unwanted one took a frame of its own.
  for (int i = 0; i < 2; ++i) world.Frame(1.0 / 60);
  EXPECT_EQ(made, "23") << "nobody waits for what is wanted no more";
  EXPECT_FALSE(manager.models.IsRequesting("a"));
  EXPECT_EQ(FighterModels::GetAsyncId("x", kinds), "x-VISUAL-CITY");
}
}  // namespace
