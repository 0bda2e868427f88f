/*
 * Adds the score of processed matches to the player's part in the clan's running challenge, and
 * hands out the chest of one that has ended. Initialize posts the saved sum and asks for the
 * current state; Take stores the answer, sets the state and lets waiting points be counted.
 * PostClanChestScore writes to the saved game first and then goes through Initialize again.
 * FinishClanChest settles the ended challenge by removing the saved part, which is what keeps its
 * chest from being given twice.
 */
#include "rules/clans/ClanChestChallengeController.h"

#include "core/scenes/SceneSignals.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/ProgressRecords.h"
#include "data/player/RosterRecords.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/figures.h"
#include "rules/clans/Clan.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/messages/OnlineMessagesController.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "services/Backend.h"
#include "services/Services.h"

DESCRIBE(ClanChestChallengeController) { type.Base<Component>(); }

namespace {
constexpr const char* CHEST = "MerchantChest/Merchant_SpecialOffer_Chest_Prefab";

struct ClanChestChallengeTier {
  int m_minClanMembers = 0, m_maxClanMembers = 0;
  int m_chestTier1 = 0, m_chestTier2 = 0, m_chestTier3 = 0;
  DESCRIBED(ClanChestChallengeTier)
};
DESCRIBE(ClanChestChallengeTier) {
  FIELDS(m_minClanMembers, m_maxClanMembers, m_chestTier1, m_chestTier2, m_chestTier3);
}

// The part belongs to the saved game and can be replaced or removed there, so callers ask again
// after such a step instead of keeping the pointer.
ClanChestChallengeParticipation* TakenPart() {
  return CurrentGame::gameData && !CurrentGame::isSpectator ? CurrentGame::Progress().m_currentClanChestChallenge.get()
                                                            : nullptr;
}
}  // namespace

ClanChestChallengeController::Goals ClanChestChallengeController::GetGoals(int members) {
  static const auto table = Assets::LoadTable<ClanChestChallengeTier>("Balance/ClanChests");
  Goals goals{};
  for (const ClanChestChallengeTier& row : table)
    if (members >= row.m_minClanMembers && members <= row.m_maxClanMembers)
      goals = {row.m_chestTier1, row.m_chestTier2, row.m_chestTier3};
  return goals;
}
ClanChestChallengeController::Goals ClanChestChallengeController::GetGoals(const ClanChestChallenge& challenge) {
  // Goals that came with the challenge count if there are exactly three; else the table decides by
  // the number of members.
  const std::vector<int>& own = challenge.m_goals;
  return own.size() == Goals().size() ? Goals{own[0], own[1], own[2]} : GetGoals(challenge.m_members);
}
// Goals must rise, as the highest is tried first: with 100, 250 and 500, a score of 499 gives
// Tier2 and 99 gives NoReward.
ClanChestChallengeRewardTier ClanChestChallengeController::GetTierOfRewardFromScore(int score, const Goals& goals) {
  return score >= goals[2]   ? Tier::Tier3
         : score >= goals[1] ? Tier::Tier2
         : score >= goals[0] ? Tier::Tier1
                             : Tier::NoReward;
}
const ChestReward::ChestRewardInfo* ClanChestChallengeController::GetRecipe(Tier tier) {
  static const auto recipes = Assets::LoadTable<ChestReward::ChestRewardInfo>("Balance/ClanChestRewards");
  // Tier1 is row 0, and None falls to -1. NoReward follows Tier3 and so asks for row 3, which
  // gives null as long as the table has no more than three rows.
  int row = int(tier) - int(Tier::Tier1);
  return row >= 0 && row < int(recipes.size()) ? &recipes[size_t(row)] : nullptr;
}

void ClanChestChallengeController::OnCreate() {
  Instance = this;
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { Initialize(); });
  Clan::OnChanged.Add(this, &ClanChestChallengeController::Initialize);
  MatchResults::OnMatchProcessed.Add(this, [this](const MatchResult& result) { PostClanChestScore(result.m_score); });
}

void ClanChestChallengeController::SetState(State state) {
  m_state = state;
  onRefresChallenge.Raise();
}

void ClanChestChallengeController::Initialize() {
  if (!CurrentGame::gameData || CurrentGame::isSpectator) return;
  const ClanChestChallengeParticipation* own = TakenPart();
  // The saved sum goes out before the question, whose id tells the server which part is meant;
  // hasLeft in the answer is about that id.
  Tell();
  std::string id = own ? own->m_id : "";
  Services::Get().backend.Ask(GetClanChestChallengeData{id},
                              {this, [this, id](const BackendResult<GetClanChestChallengeData::Answer>& result) {
                                 if (!result.IsSuccess()) return;
                                 if (result.answer.hasLeft) Drop(id);
                                 Take(result.answer);
                               }});
}

// Whoever leaves a clan leaves his part in its chest there.
void ClanChestChallengeController::Drop(const std::string& id) {
  // He may have begun another part while the answer was under way; that one stays.
  if (!TakenPart() || TakenPart()->m_id != id) return;
  CurrentGame::Progress().ConsumeCurrentClanChestChallenge();
  SaveSoon();
}

void ClanChestChallengeController::Take(const GetClanChestChallengeData::Answer& answer) {
  running_ = answer.running;
  ended_ = answer.ended;
  isTold_ = true;
  // Counting can lead into FinishClanChest and Initialize, which rely on the state set below, so
  // it is left to After.
  After(0, [this] { CountWaitingPoints(); });
  // An ended challenge goes before a running one in the same answer, because its reward has to be
  // settled first.
  if (answer.ended) {
    Tier tier = GetTierOfRewardFromScore(answer.ended->GetChallengeScore(), GetGoals(*answer.ended));
    SetState(tier == Tier::NoReward ? State::NoRewardEarned : State::WaitingForConsume);
    // It is opened in the Arena, and wars fill it before there is one: until then it waits among the other rewards.
    if (!MultiplayerManager::HasArena()) FinishClanChest();
    return;
  }
  // Looks at the state from before this answer, so it must come before SetState.
  if (!answer.running && m_state == State::InProgress) Clan::GetMyClan();  // it has gone with his clan
  SetState(answer.running ? State::InProgress : Clan::HasClan() ? State::ClanWithInsufficientMembers : State::NoClan);
}

// The saved game has the player's sum, so that a lost message or a killed game costs nothing.
void ClanChestChallengeController::Tell() const {
  const ClanChestChallengeParticipation* own = TakenPart();
  if (own && own->m_score > 0) Services::Get().backend.Ask(PostClanChestLeaderBoard{own->m_id, own->m_score});
}

void ClanChestChallengeController::CountWaitingPoints() {
  if (!isTold_ || !CurrentGame::gameData || CurrentGame::isSpectator) return;
  // Without a challenge the waiting points lapse; past its end they go on waiting. They are set to
  // 0 before they are posted, because PostClanChestScore may add them to this same field again.
  int& waiting = CurrentGame::Progress().clanChestPoints;
  if (!running_)
    waiting = 0;
  else if (CurrentGame::ServerTime() < running_->m_endDate)
    PostClanChestScore(std::exchange(waiting, 0));
}

void ClanChestChallengeController::PostClanChestScore(int score) {
  if (score <= 0 || !CurrentGame::gameData || CurrentGame::isSpectator) return;
  if (isTold_ && !running_) return;
  // What comes too late counts for the one that the server tells of next.
  if (!isTold_ || CurrentGame::ServerTime() >= running_->m_endDate) {
    // With 40 waiting, 25 more make 65. Initialize asks the server, and a successful answer brings
    // them back through Take and CountWaitingPoints.
    CurrentGame::Progress().clanChestPoints += score;
    SaveSoon();
    return Initialize();
  }
  // Must come before the part is replaced: FinishClanChest compares the saved part's id with the
  // ended challenge and would give nothing afterwards.
  FinishClanChest();  // last week's waits among the rewards from now on
  if (!TakenPart() || TakenPart()->m_id != running_->m_id) {
    CurrentGame::Progress().SetCurrentChallengeId(running_->m_id);
    // Who has come back to a clan goes on from what he had won there.
    TakenPart()->m_score = running_->GetUserScore(CurrentGame::UserId());
  }
  CurrentGame::Progress().MarkCurrentChallengeAsPlayed();
  // Tell sends the whole sum and not the gain: from 120 known to the server, a match of 30 makes
  // it 150.
  TakenPart()->m_score += score;
  SaveSoon();
  Initialize();
}

// What everybody has brought stays in the player's letters.
void ClanChestChallengeController::CreateEndMessage(const ClanChestChallenge& ended) {
  constexpr double DAYS_KEPT = 15;
  auto letter = std::make_shared<OnlineMessage>();
  letter->id = ended.m_id;
  letter->titleKey = "CLAN_CHEST_MESSAGE_TITLE";
  letter->descriptionKey = "CLAN_CHEST_MESSAGE_BODY";
  for (auto& entry : ended.m_leaderBoard)
    letter->body += std::to_string(entry.m_position) + ".- " + entry.m_playerName + " " + Grouped(entry.m_score) + "\n";
  letter->source = Clan::HasClan() ? Clan::Current()->teamName : "";
  letter->deliveryDate = CurrentGame::ServerTime();
  letter->dateOfExpiry = letter->deliveryDate.AddDays(DAYS_KEPT);
  letter->messageTarget = OnlineMessageTarget::TARGET_INDIVIDUAL;
  letter->m_needToBeMarkAsReadOnServer = false;
  letter->hasToShowAutomatically = true;
  CurrentGame::Multiplayer().RegisterSingleOnlineMessageInLog(letter);
  OnlineMessagesController::OnMessagesChanged.Raise();
}

std::shared_ptr<RewardsRegistry> ClanChestChallengeController::FinishClanChest() {
  bool waits = m_state == State::WaitingForConsume || m_state == State::NoRewardEarned;
  // Take sets these two states only along with ended_, so it has a value here. Once the part is
  // consumed this test fails, and a second call gives nothing.
  if (!waits || !TakenPart() || TakenPart()->m_id != ended_->m_id) return nullptr;
  Tier tier = GetTierOfRewardFromScore(ended_->GetChallengeScore(), GetGoals(*ended_));
  auto* recipe = GetRecipe(tier);
  std::shared_ptr<RewardsRegistry> chest;
  // Without a recipe there is no chest, but the letter is still written and the part still closed.
  if (recipe) {
    chest = ChestRewardGenerator::GenerateReward(*recipe, CurrentGame::Roster().GetFightersTweakedMetalevel(), CHEST,
                                                 false, true);
    chest->isAGift = true;
    chest->msg = VeltrinLocalization::Get("PURCHASE_THANKS_MESSAGE");
    chest->StoreInPendingRewards(true);
  }
  CreateEndMessage(*ended_);
  CurrentGame::Progress().ConsumeCurrentClanChestChallenge();
  SaveSoon("Clan Chest");
  // Cleared before SetState, whose listeners may ask GetChallenge and should then get the running
  // one or none.
  ended_.reset();
  SetState(State::None);
  Initialize();
  return chest;
}
