/*
 * Plays a clan's war from its founding to the claimed prize, and then a player's return to a
 * finished war while the next one has begun. The device clock is pushed forward to reach each
 * phase, and PassUntil lets the game run until it has caught up or an answer has come. Both tests
 * are one long road: a step rests on the state that the steps before it left, so their order
 * matters, and what the rest depends on is an ASSERT.
 */
#include "data/resources/QevResourcesManager.h"
#include "devtools/Cheats.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/matches/MatchRewards.h"
#include "rules/rewards/RewardsRegistry.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "support/grown_game.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/clan_wars/CwRewardsPopup.h"

namespace {
class WarRoadTest : public GrownGame {
 protected:
  ClanWarsManager& War() { return *ClanWarsManager::Instance; }
  // Lets the game run until the war stands in this state, and is false if PassUntil gives up
  // first.
  bool IsAt(ClanWarState state) {
    return PassUntil([&] { return War().GetState() == state; });
  }
  // Moves the clock alone. The IsAt that follows gives the game the time to notice it.
  void Wait(double hours) { DeviceClock::Advance(TimeSpan::Hours(hours)); }
  int CountPrizesOnServer() {
    // -1 means that no answer has come yet, so that an answer without prizes, 0, ends the wait as
    // well.
    int count = -1;
    Services::Get().backend.Ask(GetClanWar{}, [&](const auto& result) { count = int(result.answer.prizes.size()); });
    PassUntil([&] { return count >= 0; });
    return count;
  }
};

TEST_F(WarRoadTest, AClansFounderFightsHisWarToItsEnd) {
  const auto& rules = ClanWarsRemoteProperties::Get();
  ASSERT_TRUE(ComesToCityGrown());
  EXPECT_EQ(War().WhyNotStart(), WarRefusals::NO_CLAN);
  Clan::CreateClan({.teamName = "The Third Legion"}, {});
  ASSERT_TRUE(PassUntil([] { return Clan::HasClan(); }));
  Pass(1);
  ASSERT_EQ(War().WhyNotStart(), "");
  War().TryToStartClanWars();
  ASSERT_TRUE(IsAt(ClanWarState::Searching));
  // 36 seconds: enough for the search to end, and little beside the preview.
  Wait(0.01);
  ASSERT_TRUE(IsAt(ClanWarState::InPreview));
  // Of a preview of P hours about P - 0.01 are left, so more than P - 1 must be shown.
  EXPECT_GT(War().TimePreviewLeftInSeconds(), (rules.clanWarPreviewDurationInHours - 1) * 3600);
  ClanWarsCapturePoint& base = *War().ClanWarGraph().GetCapturePointSeenAt(0);
  EXPECT_EQ(War().WhyNotAttack(base), WarRefusals::IN_PREVIEW);
  QevWindow::Of<ClanWarsInfoWindow>().Open();
  EXPECT_TRUE(War().HasNewWar()) << "it is announced to everybody, whatever he has seen";
  // The popup is looked for before the windows are closed, or the loop would shut the very one it
  // waits for.
  EXPECT_TRUE(PassUntil([] {
    if (QevWindow::Of<ClanWarStartedPopup>().IsOpened()) return true;
    QevWindow::CloseAll();  // whatever else the city tells first
    return false;
  }));
  EXPECT_FALSE(War().HasNewWar());
  QevWindow::CloseAll();
  // The full preview again, though 36 seconds of it are gone, so that the clock surely stands
  // behind its end.
  Wait(rules.clanWarPreviewDurationInHours);
  ASSERT_TRUE(IsAt(ClanWarState::InWar));

  ASSERT_EQ(War().WhyNotAttack(base), "");
  std::vector<ClanMember> theirs;
  Clan::FindClanById(War().EnemyTeam()->teamId, [&](bool, const auto& clans) { theirs = clans.at(0).members; });
  ASSERT_TRUE(PassUntil([&] { return !theirs.empty(); }));
  // The sign tells whose point it is: above zero it is team 1's, so a player of team 1 sets -1 for
  // his enemy.
  base.Score = War().IsTeam1() ? -1 : 1;  // the enemy has fought here
  War().StartClanWarMultiplayerMatch(base);
  ASSERT_TRUE(StandsInArena());
  const MatchPlayerInfo& enemy = *CombatManager::Instance->Arena.MatchSnapshot->enemyInfo;
  auto members = ClanWarsManager::GetParticipationDetails(*War().GetClanWarData(), false);
  bool isMember = std::any_of(members.begin(), members.end(), [&](auto& member) { return member.id == enemy.id; });
  int asked = War().LoadClanWarsMultiplayerEvent()->GetTotalPower(MatchDifficulties::NONE);
  // Within a fifth of the power asked for: for 1000, whoever has 800 to 1200. The enemy must be a
  // clan member exactly when such a one exists.
  bool hasEqual = std::any_of(theirs.begin(), theirs.end(),
                              [&](auto& member) { return std::abs(member.power - asked) <= asked / 5; });
  EXPECT_EQ(isMember, hasEqual) << "whoever of the enemy's clan is as strong as " << asked << " defends it, not "
                                << enemy.name;
  BeginFight();
  EXPECT_EQ(Cheats::Do("Win"), "");
  ASSERT_TRUE(PassUntil([&] { return base.GetScoreOf(true) > 0; }));
  // The first reading uses the score up, so the same question asked again must give 0.
  EXPECT_GT(base.GetLatestScoreAndConsume(600, true, false), 0);
  EXPECT_EQ(base.GetLatestScoreAndConsume(600, true, false), 0);
  EXPECT_EQ(War().GetWinningResources(ResourceTypes::TOKEN_MULTIPLAYER_WOOD), 2);
  MatchResult& won = *CombatManager::Instance->MatchResults;
  auto hasTokens = [](const RewardsRegistry& rewards) {
    return rewards.ToString().find("Multiplayer Wood Token") != std::string::npos;
  };
  RewardsRegistry paid;
  // The tokens stand in the match's stored registry, but must be missing from what the match
  // itself pays out.
  paid.Merge(*MatchRewards::GetLoadedFixedRewards(won));
  EXPECT_TRUE(hasTokens(RewardsRegistry::LoadRegistry(won.fixedRewardsRegistry)));
  EXPECT_FALSE(hasTokens(paid)) << "the war's end pays them";

  // The war's duration counts from the beginning of the preview, so that part is taken off.
  Wait(rules.clanWarDurationInHours - rules.clanWarPreviewDurationInHours);
  ASSERT_TRUE(IsAt(ClanWarState::Ended));
  ASSERT_TRUE(War().HasRewards());
  Clan::LeaveClan({});
  // Both are asked in one condition, as the prize must still be there once the clan is gone.
  ASSERT_TRUE(PassUntil([&] { return !Clan::HasClan() && War().HasRewards(); }))
      << "it is the player's, not the clan's";
  QevWindow::CloseAll();
  QevWindow::Of<CwRewardsPopup>().Open();
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("claimButton"));
  EXPECT_TRUE(ScreenReader::Find("note")) << "where the prize is from";
  EXPECT_FALSE(ScreenReader::Find("rankingButton")) << "of a war that he can't look at any more";
  // Without saving, the server's city stays as it was before the claim, and the server has to keep
  // the prize until a city with it arrives.
  SaveGameManager::Instance->ToggleSaving(false);
  auto tokens = [] { return QevResourcesManager::Instance->GetResource(ResourceTypes::TOKEN_MULTIPLAYER_WOOD); };
  // Read before the press, since a claim takes the reward away.
  int before = tokens(), prize = War().GetRewards().reward1;
  Press("claimButton");
  // A second claim right behind the button's. With 10 tokens and a prize of 4 there must be 14,
  // not 18.
  War().ClaimReward();
  EXPECT_GT(prize, 0);
  EXPECT_EQ(tokens(), before + prize) << "at once, and once";
  EXPECT_FALSE(War().HasRewards());
  EXPECT_EQ(CountPrizesOnServer(), 1) << "he may go on with the city that the server has";
  SaveGameManager::Instance->ToggleSaving(true);
  // This save brings the claimed tokens to the server, and with that the prize may go from its
  // list.
  SaveGameManager::Instance->SaveGame(true);
  EXPECT_TRUE(PassUntil([&] { return CountPrizesOnServer() == 0; }));
}

// Whoever was away for some days.
TEST_F(WarRoadTest, AWarIsToldToItsEndThoughTheNextHasBegun) {
  const auto& rules = ClanWarsRemoteProperties::Get();
  ASSERT_TRUE(ComesToCityGrown());
  Clan::CreateClan({.teamName = "The Third Legion"}, {});
  ASSERT_TRUE(PassUntil([] { return Clan::HasClan(); }));
  Pass(1);
  for (bool isNext : {false, true}) {
    // The second round first lets the whole first war and the cooldown pass, so that its result is
    // still untold when the next preview begins.
    if (isNext) Wait(rules.clanWarDurationInHours + rules.warCooldownHours);
    ASSERT_TRUE(PassUntil([&] { return War().WhyNotStart().empty(); }));
    War().TryToStartClanWars();
    ASSERT_TRUE(IsAt(ClanWarState::Searching));
    Wait(0.01);
    ASSERT_TRUE(IsAt(ClanWarState::InPreview));
  }
  ASSERT_TRUE(War().HasNewResult());
  QevWindow::CloseAll();
  QevWindow::Of<ClanWarsInfoWindow>().Open();
  Pass(1);
  EXPECT_FALSE(ScreenReader::Find("goldRewardText")) << "nothing is won before the fights begin";
  QevWindow::CloseAll();
  QevWindow::Of<CwRewardsPopup>().Open();
  Pass(1);
  // He is still in the clan here, so the finished war's ranking can be opened, unlike after
  // leaving it.
  Press("rankingButton");
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("warPoints"));
  EXPECT_FALSE(ScreenReader::Find("arenasAmount")) << "of the war that is over, and not of the one that runs";
}
}  // namespace
