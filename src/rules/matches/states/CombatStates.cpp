/*
 * Leads a match from its intro through placing, fighting and the end of each round to results and
 * chest. The states work on the CombatManager that owns them and hand over with ChangeState. How a
 * fight ended travels as a FightEnd from CombatState through LastDeathState and NextRoundState to
 * ShowingResultsState, and may be corrected on the way. NextRoundState either ends the match or
 * clears the field, brings the fighters and returns to idle. Handlers added on Enter are taken off
 * on Exit.
 */
#include "rules/matches/states/CombatStates.h"

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/base/log.h"
#include "rules/fight/TargetBanner.h"
#include "rules/fight/TurnsManager.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/PlayersReserve.h"

namespace CombatStates {

// The cast is unchecked: these states work only in a machine whose owner is a CombatManager.
void CommonCombatState::Init() { myOwner = static_cast<CombatManager*>(owner); }

void IntroState::Enter(const FSMParameters& parameters) {
  CommonCombatState::Enter(parameters);
  for (AbstractFighter* f : myOwner->GetFighters())
    if (!f->m_isBanner) f->ChangeStatusToIntro();
  // StartIntro tells how long it takes; with none set the wait is 0.
  float length = StartIntro ? StartIntro() : 0;
  myOwner->After(length, [this] { ChangeState(&myOwner->idleState); });
}

// Undoes the intro status on leaving, whatever the next state is.
void IntroState::Exit(FSMState* nextState) {
  CommonCombatState::Exit(nextState);
  for (AbstractFighter* f : myOwner->GetFighters())
    if (!f->m_isBanner) f->ChangeStateToIdle();
}

void PlaceFighterState::Enter(const FSMParameters& parameters) {
  CommonCombatState::Enter(parameters);
  fighterData_ = parameters.Get<Entry>().fighterData;
  // Without a fighter nothing listens for clicks, and the state waits until somebody else changes
  // it.
  if (!fighterData_) {
    Log::Error("[ERROR] Nobody was chosen to be placed");
    return;
  }
  myOwner->Arena.Grid->OnCellClicked.Add(this, &PlaceFighterState::OnCellClicked);
}

void PlaceFighterState::Exit(FSMState* nextState) {
  CommonCombatState::Exit(nextState);
  myOwner->Arena.Grid->OnCellClicked.Remove(this, &PlaceFighterState::OnCellClicked);
}

// Gives the first reason that applies. The missing cell has to be ruled out first, since the other
// checks read it.
std::string PlaceFighterState::WhyNotHere(HexCoord point) const {
  QevGridCell* cell = myOwner->Arena.Grid->GetCell(point);
  if (!cell) return "OUTISDE_GRID_ERROR";
  if (!cell->IsAccessible(nullptr)) return "OCCUPIED_CELL_ERROR";
  if (!cell->CanStay) return "OUTISDE_GRID_ERROR";
  if (cell->IsATrap()) return "TRAP_CELL_ERROR";
  for (AbstractFighter* enemy : myOwner->GetFighters(false))
    if (glm::distance(enemy->object->Position(), cell->Position()) <= myOwner->placeFighterSecurityMargin)
      return "MINIMUM_DISTANCE_ERROR";
  const ::MatchSnapshot& match = *myOwner->Arena.MatchSnapshot;
  if (match.type == MatchTypes::MULTIPLAYER_EVENT_CONFIG && match.TrapPreset &&
      !match.TrapPreset->IsSafeCell(cell->Position()))
    return "INVALID_CELL_ERROR";
  return "";
}

void PlaceFighterState::OnCellClicked(HexCoord point) {
  // While one fighter is on his way further clicks are ignored, so nobody is placed twice.
  if (FighterBeingPlaced || !fighterData_) return;
  if (std::string error = WhyNotHere(point); !error.empty()) {
    CombatFeedback::ShowError.Raise(error);
    return;
  }
  vec3 position = QevGrid::GetPosition(point);
  CombatFeedback::Effect.Raise("Placed", position + vec3(0, 0.1f, 0));
  // Set before the fighter is asked for, because the callback clears it; set later, it could stay
  // set after a callback that comes at once.
  FighterBeingPlaced = fighterData_;
  OnFighterPlaced.Raise(*fighterData_, true);
  // The middle cell has no direction towards the centre, so a fixed one is used there.
  quat towardsCentre = LookAlong(point == HexCoord() ? vec3(0, 0, 1) : -position);
  myOwner->AddPlayerFighterManually(
      *fighterData_, position, towardsCentre, isPlayer,
      [this](AbstractFighter& fighter) {
        FighterBeingPlaced = nullptr;
        AbstractFighter* enemy = QevGrid::GetNearestFighter(fighter.GetPoint(), myOwner->GetFighters(false));
        // Without an enemy he keeps the look he was placed with.
        if (!enemy) return;
        fighter.FighterMovementRotation->LookAtPoint(enemy->object->Position(), true);
        if (fighter.MyIk) fighter.MyIk->SetTarget(enemy->object, true);
      },
      true);
  ChangeState(&myOwner->idleState);
}

void CombatState::Enter(const FSMParameters& parameters) {
  CommonCombatState::Enter(parameters);
  // Counted anew at each start of fighting, from those on the field; the totals of killed fighters
  // are not reset here.
  RemainingPlayerFighters = RemainingEnemyFighters = 0;
  for (AbstractFighter* f : myOwner->GetFighters()) {
    ++(f->IsPlayer() ? RemainingPlayerFighters : RemainingEnemyFighters);
    f->MyLifeModule->OnKill.Add(this, &CombatState::FighterKilled);
    f->ChangeStateToIdle();
  }
  TurnsManager& turns = *myOwner->Arena.TurnsManager;
  // The delay belongs to the start of a step, so it must be set before StartNextStep below.
  if (!turns.GetListOfTurnTargets().empty())
    static_cast<AbstractFighter*>(turns.GetListOfTurnTargets().front())->SetDelayWhenStepStarts(INITIAL_DELAY);
  if (turns.autoStepsIncrease) turns.StartNextStep();
  myOwner->CombatTimeController->BlockTimeChanges(false);
}

// Keeps the counts and ends the fight when a side has nobody left. The round of death is entered
// with try_emplace, so a fighter who dies again later keeps his first.
void CombatState::FighterKilled(Object* who) {
  auto& fighter = *who->Get<AbstractFighter>();
  // Taken off at the first death, so a second kill in the same fight can't lower the count again.
  fighter.MyLifeModule->OnKill.Remove(this, &CombatState::FighterKilled);
  bool mine = fighter.IsPlayer();
  ++(mine ? TotalPlayerKilledFighters : TotalEnemyKilledFighters);
  --(mine ? RemainingPlayerFighters : RemainingEnemyFighters);
  CombatFeedback::PlaySound.Raise(mine ? "crowd-gasp" : "crowd-cheer");
  (mine ? myOwner->deadAttackerFighters : myOwner->deadDefenderFighters)
      .try_emplace(fighter.GetFighterId(), myOwner->Arena.RoundIndex);
  // The enemies are asked first: with both counts at 0 the fight is won.
  if (RemainingEnemyFighters <= 0)
    ChangeState(&myOwner->lastDeathState, {.gameOver = false});
  else if (RemainingPlayerFighters <= 0)
    ChangeState(&myOwner->lastDeathState, {.gameOver = true});
}

void CombatState::Exit(FSMState* nextState) {
  CommonCombatState::Exit(nextState);
  for (AbstractFighter* f : myOwner->GetFighters()) f->MyLifeModule->OnKill.Remove(this, &CombatState::FighterKilled);
}

namespace {
bool AreEnemiesDead(const CombatManager& combat) {
  // True as well when the list is empty.
  return std::ranges::all_of(combat.GetFighters(false, nullptr, true, false), [](auto* f) { return f->IsDead(); });
}

// Where both sides have fallen, only the record tells who has won: the defender may watch the film, and in older ones
// the attacker has lost.
bool IsRecordedAsLost(const CombatManager& combat) {
  if (!combat.IsReplayAvailable()) return false;
  const auto& me = combat.Arena.MatchSnapshot->Side(combat.PlayerIsAttacker())->id;
  return !combat.ReplayMatchResult->GetRoundResult(combat.Arena.RoundIndex).IAmTheWinner(me);
}
}  // namespace

void LastDeathState::Enter(const FSMParameters& parameters) {
  CommonCombatState::Enter(parameters);
  myOwner->StartRoutine(GoOn(parameters.Get<Entry>()));
}

// Settles who has won, lets the winners cheer and passes the corrected end to NextRoundState.
Routine LastDeathState::GoOn(FightEnd end) {
  if (end.gameOver && myOwner->Arena.BlowComesBack) {
    co_await EndOfFrame();  // the blow itself may still kill the last enemy: then the fight is won
    end.gameOver = !AreEnemiesDead(*myOwner);
  }
  // A record can turn a win into a loss, but not a loss into a win.
  end.gameOver = end.gameOver || IsRecordedAsLost(*myOwner);
  myOwner->CombatTimeController->GuaranteeNormalTimeAndBlock();
  bool more = myOwner->ThereAreMoreRounds(!end.gameOver);
  myOwner->Arena.OnLastDeathState.Raise(end.gameOver, end.surrender, more);
  // The side asked for is the winner's: the player's own unless the game is over.
  for (AbstractFighter* f : myOwner->GetFighters(!end.gameOver, nullptr, true, false))
    if (!f->Conditions.IsSomeConditionActive() && !f->IsDead()) f->MyAnimator->SetTrigger("win");
  co_await Seconds(!end.surrender && more ? 1.5f : 2.5f);
  ChangeState(&myOwner->nextRoundState, end);
}

// Who was healed or came home meanwhile counts, and so does a hero who is lent.
bool NextRoundState::AreAllPlayerFightersDead() const {
  // With no game loaded or an empty roster the answer is false, so a missing roster doesn't end
  // the match.
  bool hasOwn = CurrentGame::gameData && !CurrentGame::Roster().fighters.empty();
  return hasOwn && !PlayersReserve::IsAnybodyLeft(*myOwner);
}

// A lost round is fought again against those who are left: where the last of them has bled to death since, it is won.
bool NextRoundState::IsWonAfterAll() const { return myOwner->ThereAreMoreRounds(false) && AreEnemiesDead(*myOwner); }

// Decides between another round and the results. Surrender, nobody left to fight or no more rounds
// leads to the results; otherwise PrepareNextRound takes over.
void NextRoundState::Enter(const FSMParameters& parameters) {
  CommonCombatState::Enter(parameters);
  FightEnd end = parameters.Get<Entry>();
  bool allDead = AreAllPlayerFightersDead();
  Surrender = end.surrender;
  // A loss is lifted only if fighters are left, nobody surrendered and the enemies have died
  // since. Whether more rounds follow is therefore asked again below.
  GameOver = end.gameOver && (allDead || Surrender || !IsWonAfterAll());
  bool more = myOwner->ThereAreMoreRounds(!GameOver);
  bool endRoundsMatch = allDead || !more || Surrender;
  Log::Info("GameOver: {0} Surrender: {1} allFightersAreDead: {2} moreRounds: {3} endRoundsMatch: {4}", GameOver,
            Surrender, allDead, more, endRoundsMatch);
  // A lost round that will be fought again isn't reported as ended.
  if (!GameOver || endRoundsMatch) myOwner->OnRoundEnded.Raise(GameOver, Surrender);
  if (endRoundsMatch) {
    ChangeState(&myOwner->showingResultsState, {.gameOver = GameOver, .surrender = Surrender});
    return;
  }
  PrepareNextRound();
}

void NextRoundState::PrepareNextRound() {
  CombatManager& combat = *myOwner;
  // From here on GameOver means a retry: the index stays, and BringFighters passes on that the
  // round isn't new.
  combat.IsRoundRetry = GameOver;
  combat.BuryTheDead();
  if (!GameOver) {
    ++combat.Arena.RoundIndex;
    combat.OnNewRound.Raise(combat.Arena.RoundIndex);
  }
  combat.CombatTimeController->ChangeToState(CombatTimeControllerStates::NORMAL, true);
  combat.Arena.TurnsManager->Reset();
  combat.Arena.Grid->ResetForNewRound();
  combat.ToggleAutoMode(false);
  combat.Arena.ClearAllFighters();
  combat.StartRoutine(BringFighters());
}

Routine NextRoundState::BringFighters() {
  if (ResetView) co_await Seconds(ResetView());
  // Idle comes only after the fighters are set up and the listeners have been told.
  co_await myOwner->FightersInitializationForNewRound(!GameOver);
  myOwner->Arena.OnNextRoundConfigured.Raise(GameOver);
  ChangeState(&myOwner->idleState);
}

// Only raises the event, with the retry flag from PrepareNextRound; moving on is left to others.
void SelectPowerUpState::Enter(const FSMParameters& parameters) {
  CommonCombatState::Enter(parameters);
  myOwner->OnSkillPointsNeeded.Raise(myOwner->IsRoundRetry);
}

void ShowingResultsState::Enter(const FSMParameters& parameters) {
  CommonCombatState::Enter(parameters);
  FightEnd end = parameters.Get<Entry>();
  GameOver = end.gameOver;
  SoundManager& sound = *SoundManager::Instance();
  if (float volume = sound.GetMusicVolume(); volume > 0) sound.SetMusicVolume(volume / 2);  // until the next scene
  TurnsManager& turns = *myOwner->Arena.TurnsManager;
  // A step still running is broken off before the turns are switched off.
  if (turns.StepTarget) turns.InterruptCurrentStep(turns.StepTarget, "ShowingResultsState");
  turns.SetEnabled(false);
  // The end of the match is announced before the showing of results; keep this order for those who
  // listen to both.
  myOwner->OnMatchEnded.Raise(GameOver, end.surrender);
  myOwner->Arena.OnShowingResults.Raise();
}

void ShowingChestState::Enter(const FSMParameters& parameters) {
  CommonCombatState::Enter(parameters);
  // A replay counts as having no result, so it shows no chest and leaves the match. Several chests
  // go before a single one.
  const MatchResult* result = myOwner->IsReplayAvailable() ? nullptr : myOwner->MatchResults.get();
  if (result && result->multiChests)
    myOwner->OnShowingMultiChests.Raise();
  else if (result && result->BringsChest(CurrentGame::UserId()))
    myOwner->OnShowingChest.Raise();
  else
    myOwner->Exit(EXIT_REASON::MATCH_ENDED);
}

}  // namespace CombatStates
