/*
 * Fills the panel that shows both sides before an attack on another player. Show takes names,
 * banners, divisions and rewards from one MatchSnapshot and passes the loaded rewards on to
 * ShowHeld, so the rows of what can be won and of what is already held rest on the same list.
 * Powers and fame come in through calls of their own, as plain numbers.
 */
#include "windows/fight/placing/OpponentPanel.h"

#include "data/matches/MatchSnapshot.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/figures.h"
#include "rules/league/LeagueEvent.h"
#include "rules/matches/MatchRewards.h"
#include "rules/rewards/ResourceReward.h"
#include "windows/clans/UIClan.h"
#include "windows/fight/placing/DifficultyBar.h"

DESCRIBE(OpponentPanel) {
  type.Base<Component>();
  FIELDS(nextButton, searches, difficultybar, playerDivision, divisionIcon, eventName, playerNameLabel, playerPower,
         enemyNameLabel, enemyPower, enemyFame, enemyCityLevel, enemyClanName, chestReward, fameGain, fameLoss,
         playerBanner, enemyBanner, sides, gains, fameParent, victoryRewards, ownResources, held);
}

namespace {
void ShowBanner(UIClanBanner& banner, const MatchPlayerInfo& side) {
  banner.object->SetActive(side.HasClan());
  UIClan::ShowBanner(banner, side.clanBanner, side.clanXP);
}
}  // namespace

// Either side may be missing from the snapshot, and its widgets then keep what they showed before.
// The event may be null too: chest and fame are hidden, and the early return keeps it from being
// dereferenced.
void OpponentPanel::Show(const MatchSnapshot& match, const MultiplayerEvent* event) {
  const LeagueEvent& league = LeagueEvent::Get();
  eventName->text = Words::Key(match.missionNameKey);
  if (const MatchPlayerInfo* player = match.playerInfo.get()) {
    playerNameLabel->text = player->name;
    ShowBanner(*playerBanner, *player);
    playerDivision->Initialize(league, player->division);
  }
  if (const MatchPlayerInfo* enemy = match.enemyInfo.get()) {
    enemyNameLabel->text = enemy->name;
    divisionIcon->Initialize(league, enemy->division);
    ShowBanner(*enemyBanner, *enemy);
    enemyClanName->object->SetActive(enemy->HasClan());
    enemyClanName->text = enemy->clanName;
    enemyFame->text = Grouped(enemy->fame);
    // One is added for display: a cityLevel of 4 reads 5.
    enemyCityLevel->text = std::to_string(enemy->cityLevel + 1);
  }
  auto rewards = MatchRewards::LoadAllFixedRewards(match);
  victoryRewards.Show(rewards->GetAllRewards(),
                      [](QevResourceIconPair& pair, const RewardsRegistry::Line& line) { pair.SetReward(*line); });
  ShowHeld(*rewards);
  chestReward->object->SetActive(event);
  fameParent->SetActive(event);
  if (!event) return;
  chestReward->text = event->GetLootMetaLevelQuality(match);
}

// How much of it the player has already.
void OpponentPanel::ShowHeld(const RewardsRegistry& rewards) {
  const QevResourcesManager* resources = QevResourcesManager::Instance;
  constexpr ResourceTypes STORED[] = {ResourceTypes::WOOD, ResourceTypes::GOLD, ResourceTypes::STONE,
                                      ResourceTypes::IRON};
  auto toWin = rewards.GetRegisteredRewardIfExist<ResourceReward>();
  // Only the four stored kinds stay in the list. If none of them can be won, the whole block is
  // hidden.
  std::erase_if(toWin, [&](auto& entry) { return std::ranges::count(STORED, entry.first->resourceType) == 0; });
  ownResources->SetActive(resources && !toWin.empty());
  if (!resources) return;
  held.Show(toWin, [](QevResourceIconPair& pair, const auto& entry) { pair.SetHeld(entry.first->resourceType); });
}

void OpponentPanel::ShowPowers(int player, int enemy) {
  playerPower->text = Grouped(player);
  enemyPower->text = Grouped(enemy);
}

void OpponentPanel::ShowFame(int gain, int loss) {
  fameGain->text = Signed(gain);
  fameLoss->text = Signed(loss);
}

// One of the two stands on the player's side of the screen, which changes with the language.
void OpponentPanel::StandBelow(float height) {
  constexpr float GAP = 10;
  Rect* part = Language::IsRightToLeft() ? ownResources->Get<Rect>() : nextButton->Get<Rect>();
  // The part is only ever moved up to the limit, never back: for a height of 200, one at 150 goes
  // to 210 and one at 250 stays.
  part->at.y = std::max(part->at.y, height + GAP);
  difficultybar->Get<Rect>()->at.y = nextButton->Get<Rect>()->at.y;
}
