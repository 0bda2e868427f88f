/*
 * Follows bans from the staff's form to the player's game or account record, and back again. The
 * tests press rows by their labels, let time run with Pass or Sleep, and then read a row or ask
 * the server what stands there now. A press only sends a deed on its way, so a wait stands between
 * it and what is expected of it.
 */
#include "devtools/staff/UsersMaintenanceBanMenu.h"
#include "devtools/staff/staff_fixture.h"

namespace {
TEST_F(StaffTest, ABanHasAnEnd) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  PressIn("Banned", "Ban menu");
  Row("Ban minutes").write("90");
  PressIn("", "Ban");
  Pass(1);
  Panel::Back();
  ASSERT_TRUE(PassUntil([] { return Row("Banned").value().starts_with("until "); }));
  Start();
  ASSERT_TRUE(PassUntil([] { return CurrentGame::userSaveGame && CurrentGame::userSaveGame->banInfo; }));
  Pass(3);
  EXPECT_FALSE(IsInCity());
  // The ban lasts 90 minutes, so a sleep of 91 puts its end one minute into the past.
  game->Sleep(91 * 60);
  ASSERT_TRUE(ComesToCity());
  StaffDesk::Get().SignIn("a long key");
  ASSERT_TRUE(PassUntil([] { return StaffDesk::Get().IsSignedIn(); }) && OpensFile());
  EXPECT_EQ(Row("Banned").value(), "") << "it is over";
  ChangesHardCoins();
  SendsIt();
  Pass(2);
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(HardCoins(), 777) << "he gets what others get, too";
}

TEST_F(StaffTest, ManyAreBannedAtOnceAndTheStaffNever) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId(), staff = StaffDesk::Get().Id();
  BanInfo ban{.banReason = BanReason::BAN_REASON_HACK, .banMinutes = 5};
  std::map<std::string, std::string> bans;
  auto reads = [&] {
    // Answers of an earlier reading would meet the wait at once. An empty ban makes an entry, too,
    // so a size of 2 means that both have answered.
    bans.clear();
    for (const std::string& id : {player, staff})
      StaffDesk::Get().Ask(GetPlayerAccount{id}, [&bans, id](const auto& answer) { bans[id] = answer.standing.ban; });
    return PassUntil([&] { return bans.size() == 2; });
  };
  // The id that nobody has stands in the middle, so that one unknown name does not keep the others
  // from their ban.
  UsersMaintenanceBanMenu::BanUser({player, "nobody", staff}, ban);
  Pass(1);
  ASSERT_TRUE(reads());
  EXPECT_FALSE(bans[player].empty());
  EXPECT_TRUE(bans[staff].empty());
  UsersMaintenanceBanMenu::UnbanUser({player});
  Pass(1);
  ASSERT_TRUE(reads());
  EXPECT_TRUE(bans[player].empty());
}

TEST_F(StaffTest, ABanWithoutAnEndTakesAnyMinutesButWaitsForSome) {
  ASSERT_TRUE(BothAreThere() && OpensFile());
  PressIn("Banned", "Ban menu");
  Row("Ban minutes").write("0");
  EXPECT_THROW(PressIn("", "Ban"), Cheats::Fault) << "it would be over at once";
  // The minutes are emptied before the type changes, so the second refusal comes from the missing
  // number and not from the type. A written 0 is then enough.
  Row("Ban minutes").write("");
  PressIn("Ban type", "Choose");
  PressIn("BAN_TYPE_UNDEFINED", "Take");
  EXPECT_THROW(PressIn("", "Ban"), Cheats::Fault);
  Row("Ban minutes").write("0");
  PressIn("", "Ban");
  Pass(1);
  Panel::Back();
  EXPECT_TRUE(PassUntil([] { return Row("Banned").value() == "without an end"; }));
}

TEST_F(StaffTest, ABanThatIsWrittenIsNotReplacedByOneThatWasAskedForBefore) {
  ASSERT_TRUE(BothAreThere());
  std::string player = CurrentGame::UserId(), other = SecondPlayer();
  UsersMaintenanceBanMenu::BanUser({player}, {.banReason = BanReason::BAN_REASON_HACK, .banMinutes = 9000});
  Pass(1);
  UsersMaintenanceBanMenu::Open(player);
  // The answer about the first player is still on its way while another id and 60 minutes are
  // written. The four seconds outlast it, so an answer that overwrote the form would show about
  // 9000 here.
  StaffsWay().delay = 2;
  PressIn("", "Get ban info");
  Row("Player IDs").write(other);
  Row("Ban minutes").write("60");
  Pass(4);
  EXPECT_EQ(Row("Ban minutes").value(), "60");
  Row("Player IDs").write(player);
  PressIn("", "Get ban info");
  Pass(4);
  // Of 9000 minutes a few seconds are gone, which leaves a number such as 8999.9; a whole one
  // would mean that the rest was rounded away.
  double left = std::stod(Row("Ban minutes").value());
  EXPECT_GT(left, 8000);
  EXPECT_NE(left, std::floor(left)) << "to the second";
}
}  // namespace
