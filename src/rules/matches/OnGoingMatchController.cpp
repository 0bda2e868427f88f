#include "rules/matches/OnGoingMatchController.h"

#include "core/CrashControl.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/files/assets.h"
#include "engine/files/json.h"
#include "engine/files/preferences.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/DecidedMatches.h"
#include "rules/matches/EntryCost.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/ReplayManager.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "rules/matches/definitions/MultiplayerEvent.h"
#include "rules/matches/factory/MatchResults.h"

DESCRIBE(OnGoingMatchController) {
  type.Base<Component>();
  FIELDS(matchTypeExceptions, concreteMatchsExceptions);
}

namespace {
constexpr const char* HEALING_LESSON = "HealGladiatorTutorial";
// In the preferences, beside what else the match costs.
constexpr const char* PRICE = "PRICE_PENALTY";
constexpr const char* MATCH = "MATCH_PENALTY";  // by this name the saved game knows whether it was settled

void ForgetMatch() {
  for (const char* key : {PRICE, MATCH}) Preferences::Delete(key);
  MultiplayerRecords::ClearFightersForOnGoingMatch();
}
}  // namespace

void OnGoingMatchController::OnCreate() {
  auto& combat = *Get<CombatManager>();
  combat.OnPreparingCombat.Add(this, &OnGoingMatchController::InitializeOnGoingMatch);
  // Between rounds the match still runs.
  combat.OnMatchEnded.Add(this, [this](bool, bool) {
    EndOnGoingMatch();
    if (!decided_.empty()) DecidedMatches::OnWrittenDown(std::exchange(decided_, ""));
  });
  combat.OnExit.Add(this, [this](EXIT_REASON reason) {
    if (reason != EXIT_REASON::TIME_OUT) EndOnGoingMatch();
  });
}

void OnGoingMatchController::InitializeOnGoingMatch(CombatManager& combat) {
  if (combat.IsReplayAvailable() || !CurrentGame::gameData) return;
  auto isListed = [](auto& list, auto& what) { return std::find(list.begin(), list.end(), what) != list.end(); };
  if (isListed(matchTypeExceptions, combat.Arena.MatchSnapshot->type)) return;
  for (auto& match : concreteMatchsExceptions)
    if (match.Get() == combat.Match) return;
  combatManager = combat;
  combat.Arena.OnLastDeathState.Add(this, &OnGoingMatchController::OnLastDeath);  // once for all rounds
  Preferences::SetText(MATCH, NewGuid());
  NoteMatch();  // a game that is killed has no time for it
  // Not before the device has its price paid: whose game breaks down gets it back.
  WhenSaved([] { Preferences::Flush(); });
}

// What is decided can no longer be left. Where a round may follow, somebody may still come to fight it.
void OnGoingMatchController::OnLastDeath(bool gameOver, bool surrender, bool more) {
  if (!combatManager || !combatManager->Match || CurrentGame::Roster().fighters.empty()) return;
  if (more && !surrender) return;
  const CombatManager& combat = *combatManager;
  auto rounds = combat.RoundResults;
  rounds.push_back(MatchResults::EndRound(combat, gameOver, surrender));
  auto result = MatchResults::SumUp(combat, gameOver, surrender, std::move(rounds));
  if (!gameOver && MatchResults::HasMultiChests) {
    SeededDraws apart(uint32_t(result->matchSnapshot->randomSeed));  // it will be asked again with the result
    result->multiChests = MatchResults::HasMultiChests(*combat.Match);
  }
  if (MatchBook* book = Get<MatchBook>()) result->SetReplayInfo(book->Replay->RecordSoFar());
  decided_ = DecidedMatches::Keep(std::move(result));
  combatManager = nullptr;
  ForgetMatch();
  Preferences::Flush();
}

void OnGoingMatchController::EndOnGoingMatch() {
  if (Get<CombatManager>()->IsReplayAvailable()) return;  // home may not have told yet of a fight that was left
  combatManager = nullptr;
  ForgetMatch();
  Preferences::Flush();
}

void OnGoingMatchController::OnQuit() {
  if (!combatManager) return;
  NoteMatch();
  Preferences::Flush();
}

void OnGoingMatchController::NoteMatch() {
  // Whoever has nobody yet is lent all who fight.
  if (!CurrentGame::gameData || CurrentGame::Roster().fighters.empty()) return;
  for (AbstractFighter* f : combatManager->GetFighters(true, nullptr, true, false))
    if (f->HasData() && CurrentGame::gameData->GetFighter(f->GetFighterId()))
      lives_[f->GetFighterId()] = f->MyLifeModule->GetPercentage();
  const MatchSnapshot& match = *combatManager->Arena.MatchSnapshot;
  int fame = match.type == MatchTypes::MULTIPLAYER ? FAME_PENALTY : 0;
  auto* event = dynamic_cast<const MultiplayerEvent*>(combatManager->Match);
  bool isCounted = event && event->combatsLimit;  // it allows so many fights, and this one is among them
  Preferences::SetText(PRICE, ToJson(EntryCost::Of(match).cost));
  MultiplayerRecords::SetFightersForOnGoingMatch(lives_, fame, isCounted ? event->GetName() : match.liveEventId);
}

bool OnGoingMatchPenalty::IsDue() {
  const CrashControl* last = CrashControl::Instance;
  return MultiplayerRecords::LastMultiplayerOverTimeOut() ||
         (MultiplayerRecords::ThereIsAnOnGoingMatch() && last && last->lastGameKilledOrQuit());
}

bool OnGoingMatchPenalty::IsSettled() {
  return Preferences::Has(MATCH) && DecidedMatches::IsWrittenDown(Preferences::GetText(MATCH));
}

bool OnGoingMatchPenalty::IsForgiven() {
  return FighterSurroundings::activeTutorialStage && !CurrentGame::gameData->IsTutorialCompleted(HEALING_LESSON);
}

QevResourcesCollection::List OnGoingMatchPenalty::GetPrice() {
  QevResourcesCollection::List price;
  std::string error;
  if (Preferences::Has(PRICE) && !FromJson(Preferences::GetText(PRICE), price, &error))
    Log::Error("[ERROR] The price of the unfinished match can't be read: {0}", error);
  return price;
}

void OnGoingMatchPenalty::Forgive() {
  Offer{.cost = GetPrice()}.PayOut();
  ResetData();
}

bool OnGoingMatchPenalty::Apply(const MultiplayerRecords::LifeByFighter& fighterIds, int famePenalty) {
  GameData& game = *CurrentGame::gameData;
  if (UserInfo* user = CurrentGame::User()) user->AddFame(famePenalty);
  for (auto& [id, life] : fighterIds)
    if (auto fighter = game.GetFighter(id)) FighterManager::Instance().levels.ModifyHealth(*fighter, 0);
  std::string event = MultiplayerRecords::GetLiveEventForPenalty();
  bool costsLife =
      !event.empty() && game.liveEventData && game.liveEventData->eventId == event && game.liveEventData->livesLeft > 0;
  if (costsLife) --game.liveEventData->livesLeft;
  if (auto record = CurrentGame::Multiplayer().SearchMultiplayerEvent(event)) record->IncreaseLosses();
  return costsLife;
}

void OnGoingMatchPenalty::ResetData() {
  if (Preferences::Has(MATCH)) DecidedMatches::OnWrittenDown(Preferences::GetText(MATCH));
  bool isClean = !MultiplayerRecords::ThereIsAnOnGoingMatch() && !MultiplayerRecords::LastMultiplayerOverTimeOut() &&
                 !Preferences::Has(PRICE);
  if (isClean) return;
  ForgetMatch();
  MultiplayerRecords::SetMultiplayerTimeOut(0);
  // Not before what it has cost is safe: a game that is killed just now must not bring it back.
  WhenSaved([] { Preferences::Flush(); });
}
