/*
 * Checks the compact save format from its smallest parts up to whole games. The first tests
 * compare code tables and the exact bytes of single sections, which must not change because stored
 * saves contain them. The others send a GameData through Serialize and Deserialize and compare
 * what returns, including games with unknown buildings or too many of them. The last ones cut,
 * flip or overwrite bytes. A whole save is Base64 text around a byte stream that ends in an
 * eight-byte sum.
 */
#include "data/player/UserInfo.h"
#include "data/serialization/ByteCodes.h"
#include "data/serialization/CompactSave.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/codec/text_codes.h"
#include "support/old_player.h"

namespace {
using namespace CompactSave;

// Runs one section writer on an empty stream and gives its bytes as hex, two digits per byte, so
// that expected values can be read byte by byte.
template <class Write>
std::string Bytes(Write write) {
  ByteWriter out;
  write(out);
  return ToHex(out.Result());
}

class CompactSaveTest : public testing::Test {
 protected:
  Log::Silence silence;
  GameData game;
};

TEST_F(CompactSaveTest, EveryCodeReadsBackAsItsText) {
  // One code table: the file with its rows and the two functions that must be inverse to each
  // other over those rows.
  struct Table {
    const char* file;
    uint8_t (*code)(std::string_view);
    std::string (*text)(uint8_t);
  };
  for (const Table& table : std::initializer_list<Table>{
           {"UniqueItems", &ByteCodes::GetUniqueItemLookupId, &ByteCodes::GetItemPath},
           {"ItemFolders", &ByteCodes::GetByteCodeForPath, &ByteCodes::GetPathForByteCode},
           {"ItemWords", &ByteCodes::GetByteCodeForWord, &ByteCodes::GetWordForByteCode},
           {"Buildings", &ByteCodes::BuildingPrefabToByte, &ByteCodes::BuildingByteToPrefab},
           {"Stats", &ByteCodes::GetByteCodeForStat, &ByteCodes::GetStatForByteCode},
           {"Statues", &ByteCodes::StatueKeyToByte, &ByteCodes::StatueByteToKey},
           {"TutorialStages", &ByteCodes::TutorialTypeToByte, &ByteCodes::TutorialByteToString},
           {"HairAndBeards", &ByteCodes::GetFolderCodeForHairOrBeard, &ByteCodes::GetPathForHairOrBeard},
           {"Tattoos", &ByteCodes::GetByteCodeForTattoo, &ByteCodes::GetTattooForByteCode},
           {"Gladiators", &ByteCodes::GetByteCodeForGladiatorPrefab, &ByteCodes::GetGladiatorPrefab},
           {"Skills", &ByteCodes::GetByteCodeForSkill, &ByteCodes::GetSkillForByteCode},
           {"Names", &ByteCodes::GetByteCodeForName, &ByteCodes::GetNameForByteCode},
           {"TaskProperties", &ByteCodes::GetByteCodeForTask, &ByteCodes::GetTaskForByteCode},
           {"Purchases", &ByteCodes::GetByteCodeForPurchase, &ByteCodes::GetPurchaseForByteCode},
           {"PurchaseIds", &ByteCodes::GetByteCodeForPurchaseID, &ByteCodes::GetPurchaseIDForByteCode},
           {"Chests", &ByteCodes::GetByteCodeForChestPath, &ByteCodes::GetChestPathForByteCode},
           {"RewardTypes", &ByteCodes::GetByteCodeForRewardType, &ByteCodes::GetRewardTypeForByteCode},
           {"Rewards", &ByteCodes::GetByteCodeForRewardKey, &ByteCodes::GetRewardKeyForByteCode},
           {"Tints", &ByteCodes::GetByteCodeForTint, &ByteCodes::GetTintForByteCode},
           {"Achievements", &ByteCodes::GetByteCodeForAchievement, &ByteCodes::GetAchievementForByteCode}}) {
    CsvTable rows = CsvTable::Load(std::string("ByteCodes/") + table.file);
    for (size_t row = 0; row < rows.Rows(); ++row) {
      // The code stays an int for the comparison, so a row above 255 would fail instead of
      // wrapping. Two rows with the same text or the same code fail as well, since one of them
      // could not read back.
      int code = std::stoi(rows.At(row, "code"));
      EXPECT_EQ(table.code(rows.At(row, "text")), code) << table.file;
      EXPECT_EQ(table.text(uint8_t(code)), rows.At(row, "text"));
    }
  }
}

TEST_F(CompactSaveTest, CodesAtTheEdgesOfTheirTables) {
  EXPECT_EQ(ByteCodes::GetByteCodeForWord(""), 78);
  EXPECT_EQ(ByteCodes::GetUniqueItemLookupId("EquipableItems/SCRAP/scrap Axe Gold"), 0);
  EXPECT_EQ(ByteCodes::GetByteCodeForPath("EquipableItems/Consumables"), 255);
  // An unknown statue byte falls back to the statue with code 0, while an unknown gladiator byte
  // gives an empty text.
  EXPECT_EQ(ByteCodes::StatueByteToKey(99), "Fighter_Statue_Bronze");
  EXPECT_EQ(ByteCodes::StatueKeyToByte("Fighter_Statue_Bronze"), 0);
  EXPECT_EQ(ByteCodes::GetByteCodeForTask("SculptorStatue_Big_Green"), 255) << "stored saves have it misspelt";
  EXPECT_EQ(ByteCodes::GetGladiatorPrefab(30), "");
  // The number at the end of a hair name is its code. Eyebrows have fixed codes near the top, 300
  // does not fit into a byte and becomes 255, and no name at all is 0.
  for (auto [name, code] : {std::pair{"NormalMisc/Hair12", 12},
                            {"NormalMisc/Eyebrows", 254},
                            {"VarnelMisc/Eyesbrows2", 253},
                            {"NormalMisc/Hair300", 255},
                            {"", 0}})
    EXPECT_EQ(ByteCodes::GetByteCodeForHairOrBeard(name), code) << name;
  // The capture receives the message although the fixture holds a Silence.
  Log::Capture log;
  EXPECT_EQ(ByteCodes::BuildingByteToPrefab(35), "");
  EXPECT_TRUE(log.Has("Unable to find prefab for byteCode 35"));
}

// As stored saves have them.
TEST_F(CompactSaveTest, SectionsHaveTheirBytes) {
  // The first byte counts the entries, the second is the resource code 4 with the width of the
  // amount in its top bits. 255 fits into one byte; 256 sets 0x80 (84) and takes two, low byte
  // first; 65536 sets 0xc0 (c4) and takes four. An amount of 0 is left out, so the count is 0.
  for (auto [amount, bytes] :
       {std::pair{255, "0104ff"}, {256, "01840001"}, {65535, "0184ffff"}, {65536, "01c400000100"}, {0, "00"}}) {
    game.resources = {{"HARD_COIN", amount}};
    EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeResources(out, game); }), bytes) << amount;
  }
  // 300 takes four bytes here (2c010000), unlike a resource amount, and the orb with amount 0 is
  // not written.
  game.orbs = {{"BLUE_BIG", 300}, {"GREEN_SMALL", 0}};
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeOrbs(out, game); }), "01a22c010000");
  // Of a position, x and z remain as signed bytes: 12 is 0c and -5 is fb. A text without three
  // coordinates becomes 8080 and still counts as an entry.
  game.removedObstacles = {{"(12.0, 0.0, -5.0)", 0}, {"(1.0, 2.0)", 0}};
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeObstacles(out, game); }), "020cfb8080");
  game.SetStatues("Fighter_Statue_Marble", 256);
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeFighterStatues(out, game); }), "01820001");
  // The low bits hold the code, 0x80 the first flag and 0x40 the second: code 5 with both flags is
  // c5, code 4 with the first alone is 84.
  game.AddTutorialStage("GearEquipTutorial", {true, true});
  game.AddTutorialStage("ForgeTutorial", {true, false});
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeTutorialStages(out, game); }), "02c584");
  // Two lists follow each other, each with its own count: 02 01 07, then 01 03.
  game.unlockedFighters = {1, 7}, game.unlockedGladiatorsByInApp = {3};
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeUnlockedFighters(out, game); }), "0201070103");
  game.purchases = {{"specialOfferAfterPack1", 300}};
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializePurchases(out, game); }), "01852c010000");
  auto& path = game.progress.campaignProgress["Default"].pathProgress["Path 2"];
  // The key is made before the entry is inserted, so the missions are named "0" to "4".
  for (int stars : {3, 2, 0, 1, 3}) path.missionsData[std::to_string(path.missionsData.size())].stars = stars;
  path.ClaimChest("Campaign_DEFAULT-2_4");
  // Stars take two bits each, the first mission lowest: 3, 2, 0, 1 give 01 00 10 11 in binary,
  // which is 4b, and the fifth mission starts the next byte with 03.
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeProgress(out, game); }), "01820501044b03");
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeSeasonPass(out, game); }), "ff0000000000000000");

  EquipableItemData axe("EquipableItems/SCRAP/Scrap Axe Gold");
  axe.level = 3, axe.xp = 40, axe.locked = true;
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeEquipmentItem(out, axe); }), "d0020328");
  // Experience over 255 sets the top bit of the level byte: level 2 becomes 82 and four bytes
  // follow, where 40 above took just one.
  axe.level = 2, axe.xp = 300;
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeEquipmentItem(out, axe); }), "d002822c010000");
  EXPECT_EQ(ToHex(*GetItemByteCodes("EquipableItems/SHIELD/Iron Shield")), "095d51");
  SaveableRegistry gift;
  gift.isAGift = true;
  auto reward = std::make_shared<RewardCollection>();
  reward->quantity = 5, reward->rarity = Rarity::R3;
  gift.saveableRewards["ResourceReward"]["Gold Reward"] = reward;
  EXPECT_EQ(Bytes([&](ByteWriter& out) { SerializeGift(out, gift); }), "400102010fc205");
  // The length is written in groups of seven bits, low group first: 200 = 72 + 128 gives c8 01.
  // Three bytes are enough to see it and the first letter.
  EXPECT_EQ(Bytes([&](ByteWriter& out) { out.Text(std::string(200, 'a')); }).substr(0, 6), "c80161");
  EXPECT_EQ(Bytes([&](ByteWriter& out) { out.Colour({1, 1, 1, 0}), out.Colour({0, 0.5f, 1, 1}); }), "ff007ffe");
}

// Adds a level 2 building at a position with a fraction, which the format does not keep.
std::shared_ptr<BuildingData> Build(GameData& game, const std::string& id, const std::string& kind, bool upgrading) {
  auto building = std::make_shared<BuildingData>(3.0f, 0, -3.7f, 2, kind);
  building->id = id;
  building->upgrading = upgrading;
  game.AddBuilding(id, building);
  return building;
}

// Tasks name their buildings by id, but the ids are new after reading. The gazebo has no code and
// is dropped, which must not shift the task to another building.
TEST_F(CompactSaveTest, TasksFindTheirBuildingsAgainAlsoWhenOneIsUnknown) {
  Build(game, "mystery", "Gazebo", false);
  Build(game, "forge", "Forge", false);
  Build(game, "mine", "Mine", true);
  auto task = std::make_shared<Veltrin::TaskManaging::Task>();
  task->sourceId = task->targetId = "forge";
  task->lengthInSeconds = 3600;
  task->creationDate = task->startDate = DateTime(2026, 5, 1);
  game.taskSaveGame.activeTasks["t"] = task;
  // This copy differs from the first task in its type alone, so the type decides that just one of
  // the two comes back.
  auto production = std::make_shared<Veltrin::TaskManaging::Task>(*task);
  production->type = TaskTypes::PRODUCTION;
  game.taskSaveGame.activeTasks["p"] = production;

  GameData read;
  std::string error;
  ASSERT_TRUE(Deserialize(Serialize(game), read, &error)) << error;
  ASSERT_EQ(read.buildings.size(), 2u);
  // The mine comes first after reading although it was added last: it is the one being upgraded.
  EXPECT_EQ(read.buildings.begin()->second->originalPrefab, "Mine");
  EXPECT_TRUE(read.buildings.begin()->second->upgrading);
  // The fraction is cut towards zero: -3.7 becomes -3, not -4.
  EXPECT_EQ(read.buildings.begin()->second->positionZ, -3);
  ASSERT_EQ(read.taskSaveGame.activeTasks.size(), 1u);
  // The forge is looked up in the game that was read, because "forge" is no longer its id.
  EXPECT_EQ(read.taskSaveGame.activeTasks.begin()->second->targetId, read.GetBuildingsByName("Forge")[0]->id);
}

TEST_F(CompactSaveTest, WhomNoByteCanNameLosesHisChoiceAndNothingElse) {
  // The buildings use up the numbers that a byte can give, so the pending skill cannot refer to
  // its fighter.
  for (int i = 0; i < 255; ++i) Build(game, std::to_string(i), "Forge", false);
  game.fighters.push_back(std::make_shared<FighterData>());
  game.AddPendingSkill(game.fighters[0]->id, {"RestSkill", "ChargeSkill"}, 1);
  game.hardCoinsSavings = 70;
  GameData read;
  ASSERT_TRUE(Deserialize(Serialize(game), read));
  // The savings are stored after most other sections, so reading 70 shows that the stream stayed
  // in step.
  EXPECT_EQ(read.hardCoinsSavings, 70);
}

TEST_F(CompactSaveTest, AWholeGameComesBackAndItsCopyLosesNothingMore) {
  auto old = MakeOldPlayer();
  for (auto& fighter : old->fighters) fighter->lvlData = {23, 3, 2}, fighter->initialRank = 1;
  // The part after the last slash is the lesson's name. Without a slash, npos + 1 is 0 and the
  // whole text is taken. Taking every lesson makes a stage without a code show up in the
  // comparison below.
  for (const std::string& lesson : Assets::List("Tutorials", "json"))
    old->AddTutorialStage(lesson.substr(lesson.rfind('/') + 1), {true, true});
  // This has to come before Serialize, which writes the record as it is at that moment.
  old->FillExtraData(UserInfo());
  GameData first, second;
  std::string error, text = Serialize(*old);
  ASSERT_TRUE(Deserialize(text, first, &error)) << error;
  EXPECT_EQ(first.resources, old->resources);
  EXPECT_EQ(first.purchases, old->purchases);
  EXPECT_EQ(ToJson(first.tutorialStages), ToJson(old->tutorialStages));
  EXPECT_EQ(first.pendingRewards.size(), 20u);
  ASSERT_EQ(first.fighters.size(), old->fighters.size());
  for (size_t i = 0; i < first.fighters.size(); ++i) {
    const FighterData &a = *first.fighters[i], &b = *old->fighters[i];
    EXPECT_EQ(std::tie(a.name, a.totalExperience, a.power, a.rarity, a.type, a.visualPrefab, a.lvlData.metaLvl),
              std::tie(b.name, b.totalExperience, b.power, b.rarity, b.type, b.visualPrefab, b.lvlData.metaLvl));
    EXPECT_EQ(a.GetAllItems().size(), b.GetAllItems().size());
  }
  // Colours and shares lose their last digits with every copy; nothing else may.
  ASSERT_TRUE(Deserialize(Serialize(first), second, &error)) << error;
  // Lengths are compared, not texts: rounding may alter a digit, but no field may appear or
  // vanish.
  EXPECT_EQ(Serialize(second).size(), Serialize(first).size());
  EXPECT_EQ(second.armory.standardInventory.size(), first.armory.standardInventory.size());
  EXPECT_EQ(second.buildings.size(), first.buildings.size());
  EXPECT_EQ(second.taskSaveGame.activeTasks.size(), first.taskSaveGame.activeTasks.size());
}

TEST_F(CompactSaveTest, LooksTravelAndWhoHasNoneYetGetsHisOwnLater) {
  for (int i = 0; i < 2; ++i) game.fighters.push_back(std::make_shared<FighterData>());
  auto& look = game.fighters[0]->savableSkinConfig.emplace();
  look.hairName = "items/hair_crop", look.tattooName = "thorns", look.detailIndex = 3;
  // Black with alpha 1 differs from the untouched mask with alpha 0, though their other channels
  // are equal. The reader has to keep the two apart.
  look.colorMask1 = {0, 0, 0, 1}, look.hairColor1 = {1, 0.5f, 0, 1};
  GameData read;
  ASSERT_TRUE(Deserialize(Serialize(game), read));
  auto& now = read.fighters[0]->savableSkinConfig;
  // The look is optional, so the test stops here if it is absent instead of reading through an
  // empty value.
  ASSERT_TRUE(now);
  EXPECT_EQ(std::tie(now->hairName, now->beardName, now->tattooName, now->detailIndex),
            std::tie(look.hairName, look.beardName, look.tattooName, look.detailIndex));
  EXPECT_EQ(now->colorMask1.a, 1) << "black is a colour";
  EXPECT_EQ(now->colorMask2.a, 0) << "where nothing is painted over, nothing is";
  EXPECT_NEAR(now->hairColor1.g, 0.5f, 0.01f);
  // The second fighter had no look, and reading must not invent a default one for him.
  EXPECT_FALSE(read.fighters[1]->savableSkinConfig);
}

TEST_F(CompactSaveTest, SkillsThatWerePaidToBeSeenBeforehandStaySeen) {
  for (int i = 0; i < 2; ++i) game.fighters.push_back(std::make_shared<FighterData>());
  game.fighters[0]->RevealSkill(1);
  GameData read;
  ASSERT_TRUE(Deserialize(Serialize(game), read));
  EXPECT_TRUE(read.fighters[0]->HasRevealedSkills()) << "and are not for sale again";
  EXPECT_FALSE(read.fighters[1]->HasRevealedSkills());
}

TEST_F(CompactSaveTest, WhatCannotBeReadChangesNothing) {
  game.resources = {{"GOLD", 500}};
  game.hardCoinsSavings = 7;
  std::string text = Serialize(*MakeOldPlayer()), error;
  std::string bytes = *FromBase64(text), oneBitOff = bytes;
  oneBitOff[bytes.size() / 3] ^= 1;
  // Five ways to fail: no text, no Base64, another first byte, half a stream and one flipped bit.
  // The third also drops the eight bytes of the sum, so that the first byte is refused for itself
  // and not because the sum does not match.
  for (const std::string& bad : {std::string(), std::string("?"), ToBase64("\x02" + bytes.substr(1, bytes.size() - 9)),
                                 ToBase64(bytes.substr(0, bytes.size() / 2)), ToBase64(oneBitOff)}) {
    EXPECT_FALSE(Deserialize(bad, game, &error));
    EXPECT_FALSE(error.empty());
    // A failed read leaves the target as it was, so nothing may be stored in it before the whole
    // text has been accepted.
    EXPECT_EQ(game.resources["GOLD"], 500);
  }
}

TEST_F(CompactSaveTest, AStreamMayEndBeforeItsLastSections) {
  // 7 differs from the default 0 and so shows whether the section with the savings was read.
  game.hardCoinsSavings = 7;
  GameData fresh;
  std::string bytes = *FromBase64(Serialize(fresh));
  bytes.resize(bytes.size() - 8);  // older texts have no sum
  // Writes the last nine sections of the same game just to learn their length, which tells where
  // to cut. A section added at the end of the format has to be added here too, or the cut falls
  // inside one.
  ByteWriter last;
  SerializeSpecialOffers(last, fresh), SerializePendingRewards(last, fresh), SerializeCustomization(last, fresh);
  SerializeAchievements(last, fresh), SerializeForgeWildCards(last, fresh), SerializeExtraData(last, fresh);
  SerializeDailyRewardsInfo(last, fresh), SerializeSeasonPass(last, fresh), SerializeGrantedTransactions(last, fresh);
  EXPECT_TRUE(Deserialize(ToBase64(bytes.substr(0, bytes.size() - last.Size())), game));
  // A section that is absent leaves the old value alone; the whole stream below overwrites it with
  // 0.
  EXPECT_EQ(game.hardCoinsSavings, 7);
  EXPECT_TRUE(Deserialize(ToBase64(bytes), game));
  EXPECT_EQ(game.hardCoinsSavings, 0);
  EXPECT_EQ(game.m_seasonPassData.m_seasonPassId, SeasonPassIds::None);
}

TEST_F(CompactSaveTest, DamagedBytesDoNoHarm) {
  std::string bytes = *FromBase64(Serialize(*MakeOldPlayer()));
  bytes.resize(bytes.size() - 8);  // without the sum, which would refuse them all
  // A fixed seed makes a failing round repeatable.
  Random random(5);
  for (int i = 0; i < 300; ++i) {
    std::string spoiled = bytes;
    // Spoils one to five bytes, from the third on: the start of the stream stays intact, so the
    // damage reaches the section readers.
    for (int n = random.Range(1, 6); n > 0; --n)
      spoiled[size_t(random.Range(2, int(spoiled.size())))] = char(random.Next());
    GameData read;
    // Either result is fine as long as nothing crashes. What was accepted must also be fit to be
    // written again.
    if (Deserialize(ToBase64(spoiled), read)) Serialize(read);
  }
}
}  // namespace
