/*
 * Sets a match up and starts its fights, and answers questions about the fighters and rounds.
 * OnCreate wires the arena, the state machine and the skill rules together; Initialize or
 * InitializeForReplay then takes a snapshot and starts the routine that brings the fighters in;
 * StartCombat seeds the random streams and switches to the combat state. The snapshot in Arena is
 * the shared record: a live fight writes its placement and power there, while a replay leaves them
 * as recorded. Whether ReplayMatchResult is set decides between the two throughout.
 */
#include "rules/matches/CombatManager.h"

#include "core/chance/DependentRandom.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/SkillsAIDirector.h"
#include "rules/fight/skills/SkillsManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/matches/EntryCost.h"
#include "rules/matches/definitions/BaseMatch.h"

Event<CombatManager&> CombatManager::OnCombatStarted;
Event<CombatManager&> CombatManager::OnAllEnemiesInitialized;

DESCRIBE(CombatManager) {
  type.Base<Component>();
  FIELDS(playerTag, enemyTag, autoMode, defaultTimeScale, placeFighterSecurityMargin, mainMusic,
         musicForDefensiveConfig, healthStat);
}

namespace {
// All are seeded alike when a fight starts; the order is part of no rule, the list is.
constexpr const char* STREAMS[] = {"Combat",
                                   "NewFighterAI",
                                   "SkillAIDirector",
                                   "SkillsDirectorDefenderTimer",
                                   "SkillsDirectorAttackerTimer",
                                   "SkillsAIEvaluatorAttacker",
                                   "SkillsAIEvaluatorDefender",
                                   "AbstractFighter",
                                   "DamageCondition",
                                   "CombatManagerSeedId",
                                   "AnimatorRandomAnimSelector",
                                   "DashAction",
                                   "GetHealthOnAttackAction"};
}  // namespace

void CombatManager::OnCreate() {
  Instance = *this;
  World& world = World::Get();
  Arena.Grid = world.Find<QevGrid>();
  if (!Arena.Grid) Log::Error("[ERROR] Can't find the grid");
  Arena.TurnsManager = world.Find<::TurnsManager>();
  Arena.SoftOrderSystem = world.Find<::SoftOrderSystem>();
  if (Arena.Grid) Arena.Grid->MyArena = Arena;
  if (Arena.SoftOrderSystem) Arena.SoftOrderSystem->Enter(Arena);
  CombatTimeController = Get<::CombatTimeController>();
  Fsm = FSM::CreateFSM(*this);
  Fsm->AddFSMState({&introState, &idleState, &placeFighterState, &lastDeathState, &showingResultsState, &combatState,
                    &showingChestState, &nextRoundState, &selectPowerUpState});
  Arena.Follow(*Fsm, combatState, lastDeathState);
  // Rolls of attacks draw from a stream of their own that every fight seeds.
  Zuv::DependentRandom::RandFloat = [](const std::string&, std::string_view context) {
    // The stream name the caller passes is ignored. This one is listed in STREAMS, so SetSeeds
    // restarts it with each fight and attack rolls repeat for the same seed and the same course of
    // calls.
    return CombatRandom::RandFloat("CombatManagerSeedId", context);
  };
  AddSkillRules();
}

// Without the template the skill references stay null, which StartSkillsAI checks for. The points
// are subscribed here, before any fight, because StartCombat raises OnSkillPointsNeeded to have
// them set.
void CombatManager::AddSkillRules() {
  Object* rules = Assets::Template("Skills/CombatSkills");
  if (!rules) return;
  Object& skills = World::Get().Instantiate(*rules, object);
  ::SkillsManager& manager = *skills.Get<::SkillsManager>();
  Arena.SkillsManager = manager;
  manager.OnSkillUsed.Add(this, [this](const ActiveSkillSO& skill, const AbstractFighter& fighter, auto*, vec3) {
    if (fighter.IsPlayer()) Stats.IncreaseSkillUses(skill);
  });
  skillPointsManagerPlayer = skills.Find("PlayerPoints")->Get<SkillPointsManager>();
  skillPointsManagerEnemy = skills.Find("EnemyPoints")->Get<SkillPointsManager>();
  manager.Enter(Arena, *skillPointsManagerPlayer, *skillPointsManagerEnemy);
  OnSkillPointsNeeded.Add(&manager, &::SkillsManager::SetPoints);
  OnNewRound.Add(&manager, &::SkillsManager::AddPointsForNewRound);
  skillsAIDirector = skills.Get<SkillsAIDirector>();
  skillsAIDirector->Enter(Arena);
  OnAutoModeModified.Add(skillsAIDirector.Get(), &SkillsAIDirector::AutoModeModified);
}

void CombatManager::StartSkillsAI() {
  if (!skillsAIDirector) return;
  bool attacks = PlayerIsAttacker();
  float mine = Match ? Match->skillsAIDifficultyForPlayer : skillsAIDirector->skillsAIDifficultyForPlayer;
  float theirs = Match ? Match->skillsAIDifficultyForEnemy : skillsAIDirector->skillsAIDifficultyForEnemy;
  if (autoModeOn_) mine = 1;
  skillsAIDirector->Initialize(attacks ? mine : theirs, attacks ? theirs : mine, attacks);
}

void CombatManager::OnDestroy() { Arena.Close(); }

// The snapshot has to be in place first, since the match, the reference health and the traps are
// all read from it. Stats start afresh except that an auto mode already switched on counts as
// used.
void CombatManager::Initialize(std::shared_ptr<::MatchSnapshot> match, bool exploreMode) {
  Arena.MatchSnapshot = std::move(match);
  // A replay keeps the rules number it was recorded with; only a live match is stamped with the
  // current one.
  if (!IsReplayAvailable()) Arena.MatchSnapshot->rules = ::MatchSnapshot::RULES;
  ExploreMode = exploreMode;
  Stats = {.autoModeUsed = autoModeOn_};
  Match = BaseMatch::Find(*Arena.MatchSnapshot);
  if (Match) ClassRestrictions = Match->InitializeRestrictions();
  Arena.ReferenceHealth = GetReferenceHealth();
  bool hasOrders = FighterSurroundings::HasOrders() || IsReplayAvailable();  // those of a film were given
  if (Arena.SoftOrderSystem)
    Arena.SoftOrderSystem->ChangeMode(hasOrders ? OrderSystemMode::DragAndTap : OrderSystemMode::None);
  ScenarioTrapPreset::LoadPreset(Arena.MatchSnapshot->trapsConfis);
  StartRoutine(FightersInitialization());
}

// The result is stored before Initialize, which already asks IsReplayAvailable for the rules
// number and the order mode.
void CombatManager::InitializeForReplay(std::shared_ptr<MatchResult> result) {
  ReplayMatchResult = result;
  Initialize(result->matchSnapshot);
}

void CombatManager::SetSeeds(uint32_t seed) {
  for (const char* stream : STREAMS) CombatRandom::SetSeed(stream, seed, "CombatManager");
}

// DEFINED_BY_STATE leaves the fighters as they are. PLAYER_MANUAL gives the player's side manual
// control and the others full auto; any other mode is applied to both sides alike.
void CombatManager::SetControlMode(const Fighters& fighters) {
  if (autoMode == ::AUTO_MODE::DEFINED_BY_STATE) return;
  for (AbstractFighter* f : fighters)
    f->SetAutoMode(autoMode != ::AUTO_MODE::PLAYER_MANUAL ? autoMode
                   : f->IsPlayer()                        ? ::AUTO_MODE::MANUAL
                                                          : ::AUTO_MODE::FULL_AUTO);
}

void CombatManager::StartCombat() {
  ::MatchSnapshot& match = *Arena.MatchSnapshot;
  // In a replay the snapshot already holds placement and power, and writing them again would alter
  // the record.
  if (!IsReplayAvailable()) {
    int power[2] = {};
    for (AbstractFighter* f : GetFighters()) {
      if (!f->HasData()) continue;
      vec3 at = f->object->Position();
      if (f->IsPlayer())
        match.AddFighter(*f->Data, at, f->object->Rotation(), 1, Arena.RoundIndex, true);
      else
        match.UpdateFighterPosition(f->GetFighterId(), at, f->object->Rotation(), Arena.RoundIndex, false);
      // The bool serves as index: 1 is the player's side, 0 the enemy's. With 300 and 200 against
      // 450, the round gets 500 and a totalPower still at 0 becomes 450.
      power[f->IsPlayer()] += f->InitialPower;
    }
    if (RoundSnapshot* round = match.GetRoundSnapshot(Arena.RoundIndex, true)) round->UpdatePower(power[true]);
    // Filled only while it is 0, so a value from the match or an earlier round stays, and
    // GetCombatPower returns it from then on.
    if (match.totalPower == 0) match.totalPower = power[false];
  }
  OnPreparingCombat.Raise(*this);
  // After OnPreparingCombat, whose listeners may rely on nothing being drawn yet, and before
  // BeginFight and the turns, so that what they draw from these streams comes from the match's
  // seed.
  SetSeeds(uint32_t(match.randomSeed));
  Arena.BeginFight();
  SetControlMode(GetFighters());
  std::vector<ITurnTarget*> targets;
  for (AbstractFighter* f : GetFighters())
    if (!f->m_isBanner) targets.push_back(f);
  Arena.TurnsManager->Initialize(std::move(targets));
  OnSkillPointsNeeded.Raise(IsRoundRetry);
  if (Arena.SoftOrderSystem) Arena.SoftOrderSystem->ResetOrderCounters(!IsReplayAvailable());
  Fsm->ChangeState(&combatState);
  // The entry cost is due once per match: not in later rounds, not when a round is tried again,
  // and not for a replay.
  if (Arena.RoundIndex == 0 && !IsRoundRetry && !IsReplayAvailable()) EntryCost::OnFirstRound(match);
  StartSkillsAI();
  Arena.OnCombatStarted.Raise(Arena);
  OnCombatStarted.Raise(*this);
}

// GetFighters(true) returns a list of its own, so burying fighters does not disturb the loop.
void CombatManager::Surrender() {
  for (AbstractFighter* f : GetFighters(true)) {
    f->ChangeStatusToSurrender();
    Arena.Bury(*f);
  }
  CombatFeedback::PlaySound.Raise("surrender");
  Fsm->ChangeState(&lastDeathState, {.gameOver = true, .surrender = true});
}

// autoModeUsed stays true once the mode has been on, even if it is switched off again. The event
// is raised only on a real change, so repeated calls are harmless.
void CombatManager::ToggleAutoMode(bool on) {
  Stats.autoModeUsed |= on;
  if (std::exchange(autoModeOn_, on) != on) OnAutoModeModified.Raise(on);
}

void CombatManager::TogglePause(bool pause) { CombatTimeController->Pause(pause); }

CombatManager::Fighters CombatManager::GetFighters(bool isPlayer, FighterTypes type) const {
  Fighters found = GetFighters(isPlayer);
  if (type != FighterTypes::ALL) std::erase_if(found, [&](AbstractFighter* f) { return f->type != type; });
  return found;
}

void CombatManager::BuryTheDead() {
  for (AbstractFighter* f : GetFighters())
    if (f->IsDead()) {
      Arena.Bury(*f);
      f->ToDissapearState(false);
    }
}

// Also who has fallen since the round was decided.
bool CombatManager::IsFighterDead(const std::string& id, bool isAttacker) const {
  // The living state is asked first because the maps may not have this death yet. The side is
  // compared too, so an id found on the other side does not count.
  const AbstractFighter* fighter = GetFighter(id, true);
  if (fighter && fighter->IsPlayer() == isAttacker && fighter->IsDead()) return true;
  return (isAttacker ? deadAttackerFighters : deadDefenderFighters).contains(id);
}

// With offset the question is about the round after this one. At RoundIndex 2 of 3 rounds, false
// gives 2 < 3 and true, true gives 3 < 3 and false. A horde has no last round.
bool CombatManager::ThereAreMoreRounds(bool offset) const {
  if (!Arena.MatchSnapshot) return false;
  switch (Arena.MatchSnapshot->mode) {
    case MatchMode::ROUNDS_HORDE:
      return true;
    case MatchMode::ROUNDS:
    case MatchMode::ROUNDS_SURVIVAL:
      return Arena.RoundIndex + offset < Arena.MatchSnapshot->maxRounds;
    default:
      return false;
  }
}

// A totalPower of 0 means not set yet; then the initial power of the enemies is summed, without
// banners.
int CombatManager::GetCombatPower() const {
  if (Arena.MatchSnapshot->totalPower != 0) return Arena.MatchSnapshot->totalPower;
  int power = 0;
  for (AbstractFighter* f : GetFighters(false, nullptr, true, false)) power += f->InitialPower;
  return power;
}

// Life is pooled over the team, not averaged per fighter: 50 of 100 and 300 of 300 give 350 / 400
// = 0.875. An empty team gives 0 instead of a division by zero.
float CombatManager::GetTeamNormalizeLife(bool isPlayer) const {
  float life = 0, most = 0;
  for (AbstractFighter* f : GetFighters(isPlayer, nullptr, true, false)) {
    life += f->MyLifeModule->GetCurrentLife();
    most += f->MyLifeModule->GetMaxLife();
  }
  return most > 0 ? std::clamp(life / most, 0.0f, 1.0f) : 0;
}

FighterClassRestrictionsSV* CombatManager::GetFighterClassRestriction(FighterTypes type) const {
  for (auto& restriction : ClassRestrictions)
    if (restriction->fighterType == type) return restriction.get();
  Log::Error("[ERROR] No restriction found for type: {0} ", EnumName(type));
  return nullptr;
}

// The level is clamped to the list: with 5 levels, 7 reads the last entry, index 4, and a negative
// one the first. Without the stat or its levels the result is 0.
float CombatManager::GetReferenceHealth() const {
  FighterStatSO* health = FighterStatSO::LoadStat(healthStat);
  if (!health || health->levels.empty()) return 0;
  int level = Arena.MatchSnapshot ? Arena.MatchSnapshot->lootMetaLevel : 0;
  return health->levels[std::clamp(level, 0, int(health->levels.size()) - 1)].minValue;
}
