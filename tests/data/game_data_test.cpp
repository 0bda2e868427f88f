/*
 * Checks the player's record and what hangs on it: buildings, bonuses, fighters, waiting rewards,
 * subscription, events, campaign progress, seasons and cached thumbnails. Most tests fill a fresh
 * record through its own methods and then ask it for sums, counts or states. Time is passed in as
 * an argument where the method allows it. The subscription test instead replaces the clock hooks
 * of CurrentGame, which are shared by the whole program and have to be put back.
 */
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "engine/base/log.h"
#include "engine/files/json.h"

namespace {
TEST(GameData, ANewRecordIsWrittenWithItsDefaultsAndWithoutWhatIsAbsent) {
  GameData game;
  EXPECT_TRUE(game.IsNew());
  std::string json = ToJson(game, {.typeTags = true});
  // Searching backwards from position 0 can match at the start alone, so this tests the beginning
  // of the text, including the order of the first fields.
  EXPECT_EQ(json.rfind(R"({"$type":"GameData","gameVersion":"0","resources":{)", 0), 0u) << json.substr(0, 200);
  for (const char* present : {R"("lastDailyCollectIndex":-1)", R"("isSecurityOfferActivate":true)"})
    EXPECT_NE(json.find(present), std::string::npos) << present;
  // Fields without a value are left out altogether and not written as null.
  for (const char* absent :
       {"pendingFighterToHire", "liveEventData", "dateToOpenFreeVipChest", "m_extraData", "lastAvailableStoryMission"})
    EXPECT_EQ(json.find(absent), std::string::npos) << absent;

  GameData read;
  // An empty object changes nothing, so the defaults must come from the record itself and not from
  // the reader.
  EXPECT_TRUE(FromJson("{}", read));
  EXPECT_TRUE(SameFields(read, game));
}

TEST(GameData, BuildingsAreFoundByTheirExactTemplate) {
  GameData game;
  EXPECT_EQ(game.GetHqLevel(), 0);
  // The first entry differs in its capital letter alone; its level 9 must not show up anywhere
  // below.
  for (auto [id, name, level] :
       {std::tuple{"a", "headquarters", 9}, {"b", "Headquarters", 3}, {"c", "Headquarters", 5}}) {
    auto building = std::make_shared<BuildingData>(0, 0, 0, level, name);
    game.AddBuilding(id, building);
  }
  EXPECT_EQ(game.GetHqLevel(), 3);
  EXPECT_EQ(game.GetBuildingLevels("Headquarters"), (std::vector{3, 5}));
  EXPECT_FALSE(game.IsNew());
}

TEST(GameData, BonusesAddUpOrMultiplyWhatTheyLeave) {
  GameData game;
  // The value is set before both calls: one stores the statue's bonus, the other adds it to the
  // global sums.
  auto add = [&](std::string statue, BonusTypes type, std::string property, float value) {
    auto bonus = std::make_shared<BonusData>(statue, type, 0, property);
    bonus->cachedValue = value;
    game.AddSculptorStatueBonus(bonus);
    game.RegisterGlobalStatueBonus(*bonus);
  };
  add("Venus", BonusTypes::BUILD_TIME, "", 0.2f);
  add("Mars", BonusTypes::BUILD_TIME, "", 0.5f);
  add("Minerva", BonusTypes::FIGHTER_STATS, "ATTACK", 0.1f);
  // With true the bonuses are added: 0.2 + 0.5. With false the result is what remains after each
  // has taken its part: 0.8 * 0.5 = 0.4.
  EXPECT_FLOAT_EQ(game.GetGlobalAccumulatedBonus(BonusTypes::BUILD_TIME, true), 0.7f);
  EXPECT_FLOAT_EQ(game.GetGlobalAccumulatedBonus(BonusTypes::BUILD_TIME, false), 0.4f);
  // The bonus belongs to ATTACK and is not counted when no property is asked for.
  EXPECT_EQ(game.GetGlobalAccumulatedBonus(BonusTypes::FIGHTER_STATS, true), 0);
  game.AddDonationsBonus(std::make_shared<BonusData>("ClanBuilding", BonusTypes::FIGHTER_STATS, 0, "ATTACK"), "gift",
                         0.25f, ResourceTypes::GOLD, DateTime(2030, 1, 1));
  EXPECT_FLOAT_EQ(game.GetAccumulatedDonationsBonuses(BonusTypes::FIGHTER_STATS, true), 0.25f);
  // The statue's 0.1 and the donated 0.25 come together as 0.35. DEFENSE has no bonus and gets no
  // entry, not a zero.
  auto stats = game.GetGlobalAccumulatedStatsBonus({{StatType::DEFENSE, "DEFENSE"}, {StatType::ATTACK, "ATTACK"}});
  ASSERT_EQ(stats.size(), 1u);
  EXPECT_FLOAT_EQ(stats.at(StatType::ATTACK), 0.35f);

  game.RemoveGlobalStatueBonus(game.GetStatueBonusData("Mars").get());
  EXPECT_FLOAT_EQ(game.GetGlobalAccumulatedBonus(BonusTypes::BUILD_TIME, true), 0.2f);
}

TEST(GameData, MoreStatuesThanOwnedAreNotUsed) {
  GameData game;
  game.AddStatue("Gold", 2);
  // Asking for more than there are takes none, not the two that exist.
  game.UseStatue("Gold", 3);
  EXPECT_EQ(game.GetOwnedStatues("Gold"), 2u);
  game.UseStatue("Gold", 2);
  EXPECT_EQ(game.GetOwnedStatues("Gold"), 0u);
}

// Makes a fighter with just the values that count for strength.
std::shared_ptr<FighterData> Fighter(int metaLevel, int power, FighterTypes type = FighterTypes::SPEAR) {
  auto fighter = std::make_shared<FighterData>();
  fighter->lvlData.metaLvl = metaLevel;
  fighter->power = power;
  fighter->type = type;
  return fighter;
}

TEST(GameData, StrengthIsThatOfTheBestThreeRoundedToEven) {
  GameData game;
  EXPECT_EQ(game.GetFightersAverageMetalevel(), 0);
  game.AddFighter(Fighter(2, 10));
  game.AddFighter(Fighter(5, 30));
  // (2 + 5) / 2 = 3.5 becomes 4. The best-three average divides the same sum by three: 7 / 3 =
  // 2.33 becomes 2.
  EXPECT_EQ(game.GetFightersAverageMetalevel(), 4);
  EXPECT_EQ(game.GetBestFightersAverageMetalevel(), 2) << "always over three";
  EXPECT_EQ(game.GetFightersTweakedMetalevel(), 3);
  game.AddFighter(Fighter(20, 500, FighterTypes::HERO));
  game.AddFighter(Fighter(1, 5));
  EXPECT_EQ(game.GetBestFighterMetalevel(), 5) << "heroes do not count";
  // Power does count the hero: 500 + 30 + 10 = 540, and the weakest with 5 is left out. The
  // average below is 540 / 3.
  EXPECT_EQ(game.GetBestFightersPower(false), 540);
  EXPECT_EQ(game.GetBestFightersPower(true), 180);
  game.AddFighter(game.fighters[0]);
  EXPECT_EQ(game.fighters.size(), 4u) << "nobody twice";
}

TEST(GameData, WhenTooManyRewardsWaitTheOldestGoButNothingThatWasPaidFor) {
  GameData game;
  std::vector<bool> events;
  Scope scope;
  // The handler writes to the local events, so it may run just as long as that vector exists.
  game.OnPendingRewardsModified.Add(&scope, [&](bool removed) { events.push_back(removed); });
  // Stores a bundle under the given id and returns it, so that a test can change it afterwards.
  // The one with id "0" counts as paid.
  auto store = [&](std::string id, bool gift) {
    auto bundle = std::make_shared<SaveableRegistry>();
    bundle->id = id;
    bundle->isAGift = gift;
    bundle->isPayment = id == "0";
    game.StorePendingReward(bundle, true);
    return bundle;
  };
  for (int i = 0; i < 100; ++i) store(std::to_string(i), false), store("gift " + std::to_string(i), true);
  // The hundredth reward pushes one out. "0" is the oldest but was paid for, so "1" goes. Gifts
  // wait in a list of their own and do not take up places here.
  EXPECT_EQ(game.pendingRewards.size(), 99u);
  EXPECT_EQ(game.pendingRewards[0]->id, "0");
  EXPECT_EQ(game.pendingRewards[1]->id, "2");
  EXPECT_EQ(game.pendingRewardsFromGifts.size(), 100u);
  // An id that is waiting already replaces its bundle. With "1" gone, "50" stands at index 49. The
  // text is set after storing and still shows, so the list holds this very object.
  store("50", false)->msg = "again";
  EXPECT_EQ(game.pendingRewards[49]->msg, "again") << "in its old place";
  // An empty id is replaced by a new one of 36 characters.
  EXPECT_EQ(store("", true)->id.size(), 36u);
  game.RemoveRewardsReigstry("50", false);
  EXPECT_TRUE(events.back());
  EXPECT_EQ(game.pendingRewards.size(), 98u);
}

TEST(GameData, TintsAndWildcards) {
  GameData game;
  game.AddTintToInventory("red", 3, TintType::Basic);
  // Taking away a tint that is not there creates no entry, and one that falls to 0 is removed.
  game.AddTintToInventory("blue", -1, TintType::Basic);
  game.AddTintToInventory("red", -3, TintType::Basic);
  EXPECT_TRUE(game.inventoryOfTints.empty());
  for (int i = 0; i < 3; ++i)
    game.AddForgeWildcard(std::make_shared<EquipableItemData>("wild"), SlotType::Generic, false);
  // Equal wildcards are not merged into one.
  EXPECT_EQ(game.forgeWildcards.standardInventory.size(), 3u);
}

TEST(GameData, VipFollowsTheEndOfTheSubscription) {
  GameData game;
  int told = 0;
  Scope scope;
  // This event is shared by every GameData, and the handler refers to the local counter, so it
  // must not be called once this test is over.
  GameData::OnVIPSuscriptionChange.Add(&scope, [&](bool) { ++told; });
  DateTime end(2026, 5, 1);
  EXPECT_TRUE(game.UpdateSubscriptionExpirationDate(end));
  // An earlier end does not shorten the subscription.
  EXPECT_FALSE(game.UpdateSubscriptionExpirationDate(end.AddDays(-3)));
  EXPECT_TRUE(game.SetVip(end.AddSeconds(-1)));
  EXPECT_TRUE(game.SetVip(end.AddSeconds(-1)));
  // Being told twice that he is VIP must not give the player the bonus twice.
  EXPECT_EQ(game.generalBonuses.size(), 1u);
  // The end itself is already outside the subscription.
  EXPECT_FALSE(game.SetVip(end));
  EXPECT_TRUE(game.generalBonuses.empty());
  EXPECT_EQ(told, 3);
}

TEST(GameData, ASubscriptionBeginsAndEndsByTheServersTime) {
  for (bool isOnline : {true, false}) {
    GameData game;
    // Copies the flag, because the hook is a stored function and must not refer to the loop's
    // variable.
    CurrentGame::hasServerTime = [=] { return isOnline; };
    game.UpdateSubscriptionExpirationDate(DeviceClock::UtcNow().AddDays(30));
    EXPECT_EQ(game.GetImVIP(), isOnline);
    CurrentGame::serverClock = [] { return DeviceClock::UtcNow().AddDays(31); };
    // The clock now stands a day past the 30 that were bought. An empty date cannot extend them,
    // so the call merely has the state judged anew.
    game.UpdateSubscriptionExpirationDate(DateTime());
    EXPECT_FALSE(game.GetImVIP());
    // Both hooks outlive the test, and later ones would go on using this false time.
    CurrentGame::hasServerTime = nullptr;
    CurrentGame::serverClock = nullptr;
  }
}

TEST(GameData, DaysAreCountedWhenTheGameIsOpened) {
  GameData game;
  // An opening of the game, with the days expected before it is counted.
  struct Case {
    DateTime now;
    int offline, playing;
  };
  // Days offline are full spans of 24 hours since the last opening: 2 March 1:00 to 3 March 7:00
  // is 30 hours, so 1. Days of playing rise by one with each new date on which the game is opened:
  // two hours over midnight are enough, and twelve days away add no more than one.
  for (auto [now, offline, playing] : {Case{DateTime(2026, 3, 1, 12), 0, 1}, Case{DateTime(2026, 3, 1, 23), 0, 1},
                                       Case{DateTime(2026, 3, 2, 1), 0, 2}, Case{DateTime(2026, 3, 3, 7), 1, 3},
                                       Case{DateTime(2026, 3, 15, 8), 12, 4}, Case{DateTime(2026, 3, 15, 9), 0, 4}}) {
    int days = -1, total = -1;
    game.GetOfflineDaysAndTotalDaysPlaying(now, days, total);
    // Has to follow the question, since it makes this moment the last opening.
    game.CountDay(now);
    EXPECT_EQ(days, offline) << now.ToIso();
    EXPECT_EQ(total, playing) << now.ToIso();
  }
}

TEST(GameData, AnUnclaimedRewardOutlivesItsEvent) {
  GameData game;
  game.AddNewEvent("saturnalia", 3);
  game.MarkSpecialRewardToBeClaimed(std::make_shared<SaveableRegistry>());
  game.AddNewEvent("saturnalia", 5);
  // Naming the running event again does not refill its lives.
  EXPECT_EQ(game.liveEventData->livesLeft, 3) << "known already";
  game.AddNewEvent("lupercalia", 5);
  // The new event replaces the old one, whose unclaimed reward moves to the pending rewards.
  EXPECT_EQ(game.pendingRewards.size(), 1u);
  EXPECT_TRUE(game.EventIsNew("lupercalia"));
}

TEST(GameData, MessagesLeaveWhenTheyExpiredAndWereUsed) {
  GameData game;
  DateTime now = DeviceClock::UtcNow();
  for (auto [id, expires, used] : {std::tuple{"old", -1, true}, {"unused", -1, false}, {"fresh", 1, true}}) {
    auto message = std::make_shared<OnlineMessage>();
    message->id = id;
    message->dateOfExpiry = now.AddDays(expires);
    // Each message is dated before those already in the log. The size is unsigned and has to
    // become a double before the minus, or it would wrap around.
    message->deliveryDate = now.AddSeconds(-double(game.onlineMessagesLog.size()));
    message->actionPerformed = used;
    game.RegisterSingleOnlineMessageInLog(message);
  }
  auto log = game.GetOnlineMessagesLog();
  ASSERT_EQ(log.size(), 2u);
  // Expiry alone does not remove a message, nor does use alone. The latest delivery comes first,
  // so "unused" stands before "fresh".
  EXPECT_EQ(log[0]->id, "unused");
}

TEST(GameData, LastFightsKeepTheFirstDate) {
  GameData game;
  DateTime first(2026, 1, 1);
  game.AddPlayerToLastFightList("league", "Gaius", first);
  game.AddPlayerToLastFightList("league", "Gaius", first.AddSeconds(1000));
  // An hour from the first date; had the second entry replaced it, 2600 seconds would remain.
  EXPECT_EQ(game.CheckLastFight("league", "Gaius", first.AddSeconds(3600)).TotalHours(), 1);
  // An opponent never met counts as fought at the earliest date, some 2025 years before.
  EXPECT_GT(game.CheckLastFight("league", "Livia", first).TotalDays(), 700000);
  // An entry goes when its age reaches the limit: at 3600 seconds it survives 3601 but not 3600.
  game.ClearLastFights("league", 3601, first.AddSeconds(3600));
  EXPECT_EQ(game.listOfLastFightsInEvents["league"].size(), 1u);
  game.ClearLastFights("league", 3600, first.AddSeconds(3600));
  EXPECT_TRUE(game.listOfLastFightsInEvents["league"].empty());
}

TEST(GameProgress, StarsDecideWhichDifficultyIsOffered) {
  GameProgress progress;
  // While the path is locked there is no result to fetch, and none is created.
  EXPECT_FALSE(progress.CreateOrGetCampaignResult("Default", "Path 0", "m"));
  progress.campaignProgress["Default"].UnlockPathIfNeeded("Path 0");
  // Gives the first letter of each state's name, in the order normal, hard, epic, so that one text
  // shows all three.
  auto states = [&] {
    std::string text;
    for (auto d : {MatchDifficulties::NORMAL, MatchDifficulties::HARD, MatchDifficulties::EPIC})
      text += EnumName(progress.IsDifficultyUnlocked("Default", "Path 0", "m", d))[0];
    return text;
  };
  EXPECT_EQ(states(), "ADD");
  progress.SetCampaignResultStars("Default", "Path 0", "m", 1);
  EXPECT_EQ(states(), "AAD");
  progress.SetCampaignResultStars("Default", "Path 0", "m", 3);
  EXPECT_EQ(states(), "AAA");
  Log::Capture log;
  progress.DecreaseChallengesToGenerate(MatchDifficulties::HARD);
  // The counter stops at 0, and the attempt to go below it is logged.
  EXPECT_EQ(progress.GetChallengesToGenerate(MatchDifficulties::HARD), 0);
  EXPECT_TRUE(log.Has("Fixing it"));
}

TEST(UserInfo, FameAboveTheCapBecomesPrestigeAtASeasonsEnd) {
  struct Case {
    int division, season, fame, newFame, newPrestige;
  };
  // Fame turns into prestige in the first case alone: 500 above the cap leave the fame and make
  // 100 + 500 = 600. The others are exactly at the cap, below the top division 9, or without an
  // earlier season (-1).
  for (Case c : {Case{9, 4, 31500, 31000, 600},
                 {9, 4, 31000, 31000, 100},
                 {8, 4, 31500, 31500, 100},
                 {9, -1, 31500, 31500, 100}}) {
    UserInfo user;
    user.division = c.division, user.seasonIndex = c.season, user.fame = c.fame, user.prestige = 100;
    // Season -1 is no change. Season 5 is one in all four cases, even where nothing is converted,
    // and it is remembered, so the same call returns false the second time.
    EXPECT_FALSE(user.CheckSeasonChangeOperations(9, -1, 31000));
    EXPECT_TRUE(user.CheckSeasonChangeOperations(9, 5, 31000));
    EXPECT_FALSE(user.CheckSeasonChangeOperations(9, 5, 31000));
    EXPECT_EQ(user.fame, c.newFame);
    EXPECT_EQ(user.prestige, c.newPrestige);
  }
}

TEST(UserLocalData, AThumbnailKeepsItsSlotWhenItIsOutdated) {
  UserLocalData device;
  FighterData fighter;
  // A fighter without a slot counts as outdated, so his picture gets made.
  EXPECT_TRUE(device.IsCachedThumbnailOutdated(fighter));
  // A negative index is not stored as a slot.
  device.SetNewThumbnailCacheSlotIndex(-1, fighter);
  EXPECT_FALSE(device.HasThumbnailCacheSlotAssigned(fighter));
  device.SetNewThumbnailCacheSlotIndex(4, fighter);
  EXPECT_FALSE(device.IsCachedThumbnailOutdated(fighter));
  device.OutdateFighterThumbnail(fighter);
  EXPECT_TRUE(device.IsCachedThumbnailOutdated(fighter));
  // The slot survives, so a new picture can take the place of the old one.
  EXPECT_EQ(device.GetThumbnailCacheSlotIndex(fighter), 4);
}
}  // namespace
